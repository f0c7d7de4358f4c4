#include "core/Classes.h"

#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/config/HardwareConfig.h"
#include "core/config/RenderConfig.h"
#include "core/frame/CustomSingleton.h"

namespace client {

DESCRIBE(GF) {
  c.name("GF").open("Timer", &GF::Timer).open("MTimer", &GF::MTimer).open("RealTimer", &GF::RealTimer);
  c.open("RealtimeSinceStartup", &GF::RealtimeSinceStartup).fn("FloorDoubleUint", &GF::FloorDoubleUint);
  FOR_SCRIPTS(INT32_MAX_VALUE);
  c.fn(
      "GetClassName", +[](const Value& object) {
        const ClassInfo* type = actualClass(object);
        if (!type) throw NullReference("there is no object, or its class is unknown");
        return type->name();
      });
}

DESCRIBE(GlobalConfigIP) {
  using IP = GlobalConfigIP;
  c.name("GlobalConfigIP").fn("IsIP", &IP::IsIP);
  c.fn("GetHttpPort", &IP::GetHttpPort).fn("GetHttpsPort", &IP::GetHttpsPort);
  // FOR_SCRIPTS takes each script name from the C++ name, so renaming one of these variables
  // renames it for scripts too.
  FOR_SCRIPTS(s_IPScheme, s_IPAddress, s_IPPort, s_vIPAddress, s_vIPPort, s_ResCatalog, s_sourceAddress);
}

DESCRIBE(HardwareConfig) {
  using H = HardwareConfig;
  c.name("HardwareConfig").fn("GetPhoneLevel", &H::GetPhoneLevel).fn("GetSystemInfo", &H::GetSystemInfo);
  // The lambda has no parameters, so a script calls it without arguments, whatever the function
  // itself can take.
  c.fn("GetGraphicsDeviceLevel", +[] { return H::GetGraphicsDeviceLevel(); });
  c.fn("GetIOSDeviceLevel", +[] { return H::GetIOSDeviceLevel(); });
}

DESCRIBE(LDebug) {
  using Text = const std::string&;
  using Any = const Value&;
  c.name("LDebug").open("LogPassLevel", &LDebug::LogPassLevel, &LDebug::setLogPassLevel);
  // info may be any value, since text() turns it into a string first. Warning treats its end the
  // same way, while Log and Error want theirs as a string already.
  c.fn("Log", +[](Text pre, Any info, Text end, int32_t level) { LDebug::Log(pre, info.text(), end, level); });
  c.fn(
      "Warning",
      +[](Text pre, Any info, Any end, int32_t level) { LDebug::Warning(pre, info.text(), end.text(), level); });
  c.fn("Error", +[](Any info, Text end) { LDebug::Error(info.text(), end); });
  c.fn("EditorLog", +[](Text) {});  // for an editor alone
}

DESCRIBE(ProjectVx) {
  // Setting Project goes through setProject, so a script's change is logged too.
  c.name("ProjectVx").open("Project", &ProjectVx::Project, &ProjectVx::setProject).open("IsTrunk", &ProjectVx::IsTrunk);
  FOR_SCRIPTS(s_AllProject);
}

void CustomSingleton::describe(ClassOf<CustomSingleton>& c) {
  using S = CustomSingleton;
  c.name("Singleton").alias("CustomSingleton").var("s_CurFrameState", &s_CurFrameState);
  // These values have a getter and no setter, so scripts can only read them.
  c.open("SingletonType", &S::SingletonType).open("SingletonUpdateType", &S::SingletonUpdateType);
  c.open("FrameTimeOutTime", &S::FrameTimeOutTime).msg("IsAutoUpdate", &S::IsAutoUpdate);
  c.msg("InitSingleton", &S::InitSingleton).msg("UnInitSingleton", &S::UnInitSingleton);
  c.msg("QuestIOData", &S::QuestIOData).msg("UpdateForCreate", &S::UpdateForCreate);
  c.msg("SingletonUpdate", &S::SingletonUpdate).msg("UpdateForDestroy", &S::UpdateForDestroy);
  c.msg("WaitForSync", &S::WaitForSync).msg("PrepareRender", &S::PrepareRender).msg("OnRestTime", &S::OnRestTime);
  c.msg("OnFrameTimeOut", &S::OnFrameTimeOut).msg("OnCanStartRender", &S::OnCanStartRender);
  c.msg("OnEngineQualityLevelChange", &S::OnEngineQualityLevelChange).msg("OnReSize", &S::OnReSize);
  c.msg("OnEngineInitedAndProLoadResLoaded", &S::OnEngineInitedAndProLoadResLoaded);
  c.msg("PauseSingleton", &S::PauseSingleton).msg("FocusSingleton", &S::FocusSingleton);
  c.msg("OnLowMemoryCallback", &S::OnLowMemoryCallback);
}

void registerCoreClasses() {
  registerHelperClasses();
  // A DESCRIBE block alone registers nothing; its class must stand in this list too. The blocks
  // come above because a specialisation has to be declared before the use that would otherwise
  // instantiate it.
  registerStandIns<GF, GlobalConfigIP, HardwareConfig, LDebug, ProjectVx>();
  registerClass<CustomSingleton>();
  registerClass<DataConfig>();
  registerClass<EngineQualitySet>();
  registerClass<GlobalConfig>();
  registerClass<RenderConfig>();
}

}  // namespace client
