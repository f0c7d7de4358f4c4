/*
 * Passes brightness requests to the phone's plug-in and its news of changes to a single callback.
 * Registering gives the plug-in this component's name; the message it sends back carries no value,
 * so the handler asks for the brightness again.
 */
#include "render/BrightnessSetting.h"

#include "core/Classes.h"
#include "platform/object/scene_object.h"
#include "platform/phone/plugin.h"
#include "platform/registry/registry.h"

namespace client {

constexpr std::string_view kPlugin = "com.varnel.plugin.Brightness";

void BrightnessSetting::describe(ClassOf<BrightnessSetting>& c) {
  c.name("BrightnessSetting").base<Component>().msg("OnBrightnessChange", &BrightnessSetting::OnBrightnessChange);
  c.fn("Instance", +[] { return &Instance(); });
  FOR_SCRIPTS(SetApplicationBrightnessTo, GetBrightness, UnRegisterBrightnessChangeEvent);
}

BrightnessSetting& BrightnessSetting::Instance() {
  if (!s_instance) s_instance = &SceneObject::make("BrightnessSetting")->add<BrightnessSetting>();
  return *s_instance;
}

void BrightnessSetting::SetApplicationBrightnessTo(float value) {
  plugin::call(kPlugin, "setScreenBrightness", {double(value)});
}

float BrightnessSetting::GetBrightness() const {
  const auto ask = [](const char* method) {
    return float(plugin::call(kPlugin, method, {}, plugin::Result::Float).number(-1));
  };
  const float own = ask("getScreenBrightness");
  // Exactly -1 means that the app has none of its own. An own value of 0 is returned as it is,
  // without asking for the system's.
  return own == -1 ? ask("getSystemBrightness") : own;
}

void BrightnessSetting::RegisterBrightnessChangeEvent(OnBrightnessChangedEvent callback) {
  m_onBrightnessChanged = std::move(callback);
  plugin::call(kPlugin, "registerBrightnessChange", {name()});
}

void BrightnessSetting::UnRegisterBrightnessChangeEvent() {
  m_onBrightnessChanged = {};
  plugin::call(kPlugin, "unRegisterBirghtnessChange");
}

void BrightnessSetting::OnBrightnessChange() {
  // Called through a copy, so the callback may register another one or unregister itself while it
  // runs.
  if (const OnBrightnessChangedEvent callback = m_onBrightnessChanged) callback(GetBrightness());
}

}  // namespace client
