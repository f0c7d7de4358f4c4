/*
 * Owns the engine's managers and leads them from start to end. The constructor makes and registers
 * them, EndAddSingleton() settles the content server and starts them, and from then on the shell's
 * calls are passed to them through m_EngineSystems. The rest of the start is a chain of states
 * that OnFrame() moves along: load the resource table, load what everybody needs, then
 * engineReady(). Without the need for a runtime, Start() goes straight to the last of these.
 * OnExit() empties m_EngineSystems, and by that null pointer later calls know that the engine has
 * ended.
 */
#include "engine/EngineBridge.h"

#include <unistd.h>

#include <utility>

#include "app/telemetry/ClickStreamMgr.h"
#include "core/GF.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "core/frame/SingletonManager.h"
#include "core/pools/VectorCacheManager.h"
#include "core/streams/DataBlockFactoryManager.h"
#include "core/tables/CsvWrapperManager.h"
#include "cutscenes/CutScenesSingleton.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "engine/Classes.h"
#include "engine/lua/LuaSingleton.h"
#include "graphics/LightSingleton.h"
#include "graphics/ShaderManager.h"
#include "graphics/TextureManager.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/ObjectSingleton.h"
#include "objects/UIObjectFactory.h"
#include "objects/UIObjectSingleton.h"
#include "objects/equipment/EquipmentCombineManager.h"
#include "objects/photo/PhotoSingleton.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/video/VideoSingleton.h"
#include "platform/app/lifecycle.h"
#include "platform/app/paths.h"
#include "platform/app/screen.h"
#include "platform/app/system_info.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/object/collider.h"
#include "platform/registry/types.h"
#include "render/RenderSingleton.h"
#include "render/post/PostEffectSingleton.h"
#include "resources/LoadProcess.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/DownLoadHelperManager.h"
#include "resources/download/PackageManager.h"
#include "resources/types/CustomFontManager.h"
#include "resources/types/FontConfigResource.h"
#include "resources/update/VersionManager.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "scene/environment/EnvironmentSingleton.h"
#include "scene/environment/TerrainElementManagerSingleton.h"
#include "ui/events/TouchManager.h"
#include "ui/language/LanaguageLoadProcessSub.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/panels/UICaches.h"
#include "ui/panels/UIDrawCall.h"

namespace client {

// --- The managers

template <class... T>
void EngineBridge::make() {
  (m_managers.push_back(std::make_unique<T>()), ...);
}

// Has to be called before an EngineBridge is built, since the constructor already decides by
// s_UseLuaScript whether there is a LuaSingleton.
void EngineBridge::ChooseSwitches(bool useLuaScript, bool useDevelop) {
  GlobalConfig::s_EngineMode = 0;
  GlobalConfig::setUseDevelop(useDevelop);
  GlobalConfig::s_UseLuaScript = useLuaScript;
  GlobalConfig::s_PlatformFlash = false;
  GlobalConfig::s_bOpenFastCsvRead = true;
  GlobalConfig::s_CsvDataLoadByMainThread = false;
  GlobalConfig::s_CsvDataLoadAndInit = false;  // the engine's own tables come with the resource table
  DataConfig::s_bStopPreLoadEnv = DataConfig::s_bStopPreLoadTerrainElementRes = false;  // so updates reload them, too
  RenderConfig::CameraHeight = 5;
}

EngineBridge::EngineBridge(OnEngineInited engineOK, bool bNeedRuntime)
    : m_EngineSystems(std::make_unique<SingletonManager>()),
      m_EngineStarted(std::move(engineOK)),
      m_bNeedRuntime(bNeedRuntime),
      m_InitLoadProcess(std::make_unique<LoadProcess>()) {
  // Comes before the managers are made, so that the classes can be found by name from their
  // constructors on.
  registerEngineClasses();
  GlobalConfig::s_MainThreadID = gettid();
  PlatformDefine::setEngineRuntimePlatform(EnginePlatform::GetEnginePlatformFromCorva(runtimePlatform()));
  // Both paths end in a slash, so a file name can be appended as it is.
  ResInfo::s_writablePath = persistentFolder() + "/";
  ResInfo::s_readonlyPath = assetsFolder() + "/";
  setGravity2D({GlobalConfig::v_gravity.x, GlobalConfig::v_gravity.y});
  SetPhoneSafeArea({0, 0, float(screenWidth()), float(screenHeight())});

  // The order counts twice: the managers are registered in it, and the destructor takes them down
  // in reverse. A manager may therefore still use those made before it when it is destroyed.
  make<TextureManager>();
  makeScene();
  make<RenderSingleton, DownLoadHelperManager, DataBlockFactoryManager, CsvWrapperManager, PackageManager,
       EquipmentCombineManager, TerrainAreaEffectManager, ResourceSingleton, ObjectSingleton, ShaderManager,
       VideoSingleton, VersionManager, VectorCacheManager, TouchManager>();
  if (GlobalConfig::Is3DGame()) make<LightSingleton>();
  make<ThreadPoolSingleton, SoundSingleton, ElementCombineSingleton, CutScenesSingleton, PostEffectSingleton,
       LanguageSingleton>();
  GlobalConfig::s_PhotoStageUseRenderTarget ? make<RenderTargetStageSingleton>() : make<BackRenderStageSingleton>();
  make<UIObjectFactory, UIObjectSingleton, FloatStringEffectManager>();
  if (GlobalConfig::s_UseLuaScript) make<LuaSingleton>();
  // A manager whose number is taken is reported and not registered, but m_managers still owns it
  // until the end.
  for (const auto& one : m_managers)
    if (!AddSingleton(one.get())) logError("two managers have the number " + toText(one->SingletonType()));
  make<CustomFontManager>();  // has nothing to do in a frame
}

EngineBridge::~EngineBridge() {
  // Does nothing if the shell has already ended the engine. The managers have to end before they
  // are destroyed, and they are popped one by one because a vector promises no order for
  // destroying its elements.
  OnExit();
  while (!m_managers.empty()) m_managers.pop_back();
}

void EngineBridge::BeginAddSingleton() { LDebug::Log("Engine AddSingleton..."); }

bool EngineBridge::AddSingleton(Singleton* sin) { return m_EngineSystems && m_EngineSystems->RegSingleton(sin); }

bool EngineBridge::RemoveSingleton(Singleton* sin) {
  if (m_EngineSystems) m_EngineSystems->UnRegSingleton(sin);
  return true;
}

// --- The start

// The first content server is the one that is used; without a list the present one becomes the list.
void EngineBridge::EndAddSingleton() {
  auto& addresses = GlobalConfigIP::s_vIPAddress;
  auto& ports = GlobalConfigIP::s_vIPPort;
  if (addresses.empty() || ports.empty()) {
    addresses.push_back(GlobalConfigIP::s_IPAddress);
    ports.push_back(GlobalConfigIP::s_IPPort);
  } else {
    GlobalConfigIP::s_IPAddress = addresses.front();
    GlobalConfigIP::s_IPPort = ports.front();
  }
  Start(GlobalConfigIP::s_IPAddress);
  LDebug::Warning(GlobalConfigIP::s_IPAddress, ":", GlobalConfigIP::s_IPPort);
}

void EngineBridge::Start(const std::string& strFileServerIP) {
  if (!m_EngineSystems) return;
  LDebug::Log("begin start time", GF::RealTimer(), "", 1);
  GlobalConfig::setTargetFPS(GlobalConfig::TargetFPS());
  SetFileServerIP(strFileServerIP);
  InitEngine();
  ClickStreamMgr::SendClickData(180511);
  ClickStreamMgr::SendClickData(180512);
  // The next frame finds this state and asks for the resource table. Without the runtime that
  // whole chain is left out and the engine counts as ready within this call.
  m_gameState = eGameState::eListenAdded;
  if (!m_bNeedRuntime) engineReady();
}

void EngineBridge::InitEngine() {
  const std::string& address = GlobalConfigIP::s_IPAddress;
  Resource::s_FilePath = (GlobalConfigIP::IsIP(address) ? "http" : GlobalConfigIP::s_IPScheme) + "://" + address + ":" +
                         GlobalConfigIP::s_IPPort;
  if (!GlobalConfigIP::s_ResCatalog.empty()) Resource::s_FilePath += "/" + GlobalConfigIP::s_ResCatalog;

  GlobalConfig::s_EngineIsRuning = true;
  GlobalConfig::s_UseCombineEquipment = false;
  m_EngineSystems->InitSingleton();
  if (paused()) OnPause(true);  // nobody was there to be told
  // Set last: OnFrame() and OnLateFrame() do nothing before it, and OnExit() takes it as the sign
  // that there are initialised managers to end.
  m_started = true;
}

static bool isOver(LoadProcess& process) {
  // The percentage isn't used, so the call matters only for what it does to the process; keep it
  // ahead of IsOver().
  process.GetPercent();
  return process.IsOver();
}

// At most one step a frame.
void EngineBridge::_UpdateGameState() {
  if (GlobalConfig::s_EngineInited) return;
  // Logs a state once, in the first frame that finds it: the exchange stores the present state and
  // returns the one logged before.
  if (std::exchange(m_LoggameState, m_gameState) != m_gameState)
    LDebug::Log("Engine Initing ", enumOf<eGameState>().text(m_gameState), " " + toText(GF::RealTimer()), 2);
  if (m_gameState == eGameState::eListenAdded) return loadResinfo();
  // Both loading states wait for the same process, which is reset before each of them.
  if (!isOver(*m_InitLoadProcess)) return;
  // Unlike for the resource table below, m_bDone isn't asked here: a resource that fails to load
  // ahead doesn't hold up the start.
  if (m_gameState == eGameState::eQuestProLoadResource) return engineReady();
  if (m_gameState != eGameState::eQuestDownLoadResinfo) return;
  if (m_InitLoadProcess->m_bDone) return preLoad();

  // Stands still until somebody tries again.
  LDebug::Error("the resource table can't be loaded");
  // This state matches none of the steps above, so frames pass without one. It is set before the
  // callback because that may try again at once, and loadResinfo() then sets the state that has to
  // stand.
  m_gameState = eGameState::eUnInit;
  m_ResinfoFailed([this] {
    // The retry may come after OnExit(), and then does nothing. It holds a plain this, so it must
    // not be called once the bridge is destroyed.
    if (m_EngineSystems) loadResinfo();
  });
}

void EngineBridge::loadResinfo() {
  LDebug::Log("begin InitLoadResinfo time", GF::RealTimer(), {}, 1);
  ClickStreamMgr::SendClickData(180513);
  // The process may still hold a failed attempt, as this is also the way in for a retry.
  m_InitLoadProcess->ResetLoadProcess();
  m_InitLoadProcess->QuestResFileDown("LoadResInfo");
  m_gameState = eGameState::eQuestDownLoadResinfo;
  LDebug::Log("Begin InitLoadResinfo");
}

// Fonts may come with a list of the characters that are needed from the first moment on. These are drawn at the start
// and not when a text first shows them.
constexpr int32_t kFonts = DataConfig::s_FontEnd - DataConfig::s_FontStart + 1;

static bool preparesFonts() { return !DataConfig::s_bStopPreLoadFontConfig && !GlobalConfig::UseDevelop(); }

static void prepareFonts() {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  // Font and character list belong together by their place in the two ranges: s_FontStart + 2 goes
  // with s_FontTexStart + 2. The ranges are filled from the front, so the first incomplete pair
  // ends the loop.
  for (int32_t i = 0; i < kFonts; ++i) {
    const ResourcePtr font = resources.GetResource(DataConfig::s_FontStart + i),
                      characters = resources.GetResource(DataConfig::s_FontTexStart + i);
    const bool both = font && characters;
    if (both) {
      // The instances serve only to get at the font and its list, and are given back as soon as
      // the characters are drawn.
      const Value to = font->InstantiateGameObjectAndCombine(0), list = characters->InstantiateGameObjectAndCombine(0);
      if (const auto configs = list.shared<FontConfigs>(); configs && InstanceAs<Font>(to))
        for (const FontConfigData& config : *configs) config.CacheFont(*InstanceAs<Font>(to));
      font->DestroyGameObject(to);
      characters->DestroyGameObject(list);
    }
    // Let go before the loop may end, so that half a pair doesn't stay held.
    resources.UnLoadResource(font);
    resources.UnLoadResource(characters);
    if (!both) return;
  }
}

// Some managers are only there when the game has their data.
template <class T>
void EngineBridge::makeFor(int32_t resource) {
  // Asks the resource table, so this works only once that is loaded. A manager that exists already
  // isn't made again.
  if (T::Inst() || !ResourceSingleton::Inst()->GetResInfo(resource)) return;
  make<T>();
  AddSingleton(m_managers.back().get());
}

// What everybody needs from the first moment on, in this order.
void EngineBridge::preLoad() {
  makeFor<EnvironmentSingleton>(DataConfig::s_EnvID);
  makeFor<TerrainElementManagerSingleton>(DataConfig::s_TerrainElementID);
  // The first call came in InitEngine(), before the two managers above could exist.
  m_EngineSystems->InitSingleton();

  LDebug::Log("begin InitPreLoadResource time", GF::RealTimer(), {}, 1);
  static constexpr struct {
    int32_t id, weight;
    const char* text;
    // The switch that takes an entry out, or null for one that has none. It is a pointer because
    // the table is fixed at compile time, while the switch is read when the loop below runs.
    const bool* stopped;
  } table[] = {
      {DataConfig::s_AnimEventID, 1, "LoadAnimationEvent", &DataConfig::s_bStopPreLoadAnimEvent},
      {DataConfig::s_ElementCombineResID, 1, "LoadElement", &DataConfig::s_bStopPreLoadElementCombineRes},
      {DataConfig::s_TerrainElementID, 1, "loadTerrainElement", &DataConfig::s_bStopPreLoadTerrainElementRes},
      {DataConfig::s_ConcomiID, 1, "LoadConcomitant", &DataConfig::s_bStopPreLoadCCEventRes},
      {DataConfig::s_SoundConfigID, 1, "LoadSoundConfig", &DataConfig::s_bStopPreLoadSoundConfigRes},
      {DataConfig::s_EnvID, 1, "LoadEnvironment", &DataConfig::s_bStopPreLoadEnv},
      {DataConfig::s_FloatString, 2, "LoadFloatString", nullptr},
  };
  ClickStreamMgr::SendClickData(180514);
  LoadProcess& process = *m_InitLoadProcess;
  process.ResetLoadProcess();
  const bool develop = GlobalConfig::UseDevelop();
  const auto load = [&](int32_t id, int32_t weight, const char* text) {
    // A small world does without some of them.
    if (ResourceSingleton::Inst()->GetResInfo(id)) process.AddNeedDownLoadResources(id, weight, false, {}, text);
    // Noted even when the game has no such resource now, since an update may bring it.
    VersionManager::Inst()->AddPreLoadResId(id);  // once more after an update
  };

  if (!GlobalConfig::s_UseLuaScript && GlobalConfig::s_CsvDataLoadAndInit) load(DataConfig::s_CsvDataID, 0, "LoadCsv");
  // A language brings its fonts with a process of its own, in develop mode too. Without one the
  // two fixed ranges are asked for, each up to its first missing id, unless preparesFonts() says
  // no.
  if (!DataConfig::s_bStopPreLoadFontConfig && !LanguageSingleton::Inst()->GetCurLanguage().empty()) {
    const auto language = std::make_shared<LanaguageLoadProcessSub>();  // it knows its fonts
    process.AddSubProcess(language);
    VersionManager::Inst()->AddPreLoadProcess(language);
  } else if (preparesFonts()) {
    for (const auto& [first, text] :
         {std::pair(DataConfig::s_FontStart, "LoadFont"), {DataConfig::s_FontTexStart, "LoadFontConfig"}})
      for (int32_t id = first; id < first + kFonts && ResourceSingleton::Inst()->GetResInfo(id); ++id)
        process.AddNeedDownLoadResources(id, 0, false, {}, text);
  }
  for (const auto& one : table) {
    const bool stopped = one.stopped && *one.stopped;
    // In develop mode the sound table is left out, whatever its switch says.
    if (!stopped && !(develop && one.id == DataConfig::s_SoundConfigID)) load(one.id, one.weight, one.text);
  }
  ClickStreamMgr::SendClickData(180515);
  // From the next frame on _UpdateGameState() waits for this process and then calls engineReady().
  m_gameState = eGameState::eQuestProLoadResource;
}

void EngineBridge::engineReady() {
  LDebug::Log("begin OnEngineInited time", GF::RealTimer(), {}, 1);
  ClickStreamMgr::SendClickData(180516);
  m_gameState = eGameState::eInited;
  // Marks and asks in one step. The flag is up before the managers are told, so they already find
  // the engine inited, and a second call goes no further.
  if (std::exchange(GlobalConfig::s_EngineInited, true)) return;
  m_EngineSystems->OnEngineInitedAndProLoadResLoaded();
  m_EngineSystems->OnReSize(float(screenWidth()), float(screenHeight()));
  LDebug::Log("Engine Started!", "", "", 3);
  SetEnegineQuality(GlobalConfig::s_DefaultEngineQuality);
  // Taken out of the member before it runs, so it is called once and what it captured is freed
  // afterwards.
  std::exchange(m_EngineStarted, {})();
  if (!m_EngineSystems) return;  // it has ended the engine
  // The callback uses m_EngineSystems without a check. That holds because it is added only while
  // the pointer is there, and OnExit() removes it before emptying the pointer.
  lowMemory().add(bind<&EngineBridge::OnLowMemoryCallback>(this));
  if (preparesFonts()) prepareFonts();
}

// --- The shell's calls

void EngineBridge::OnFrame() {
  if (!m_EngineSystems || !m_started) return;
  _UpdateGameState();
  m_EngineSystems->OnFrame();
  // After the managers' frame, so a callback finds them up to date for this frame.
  callWaiting();
  // Below the lowest quality more would be shown again.
  if (GlobalConfig::s_AutoUpdateQuality && EngineQualitySet::QLevel() > 0 &&
      EngineQualitySet::CheckEngineState(GlobalConfig::DTime()))
    m_EngineSystems->OnEngineQualityLevelChange(EngineQualitySet::QLevel());
}

void EngineBridge::OnLateFrame() {
  if (m_EngineSystems && m_started) m_EngineSystems->LateUpdate();
}

void EngineBridge::EndFrameCall() {
  if (m_EngineSystems) m_EngineSystems->OnEndFrame();
}

void EngineBridge::OnPause(bool pauseStatus) {
  if (m_EngineSystems) m_EngineSystems->PauseSingleton(pauseStatus);
}

void EngineBridge::OnFocus(bool hasFocus) {
  if (m_EngineSystems) m_EngineSystems->FocusSingleton(hasFocus);
}

void EngineBridge::OnDeviceReCreate(Stage3DProxy* stage) {
  if (!m_EngineSystems) return;
  const float begin = GF::RealTimer();
  m_EngineSystems->OnDeviceReCreate(stage);
  LDebug::Log("设备px重置耗时：", GF::RealTimer() - begin, "", 2);
}

void EngineBridge::OnLowMemoryCallback() {
  LDebug::Warning("OnLowMemory callback");
  m_EngineSystems->OnLowMemoryCallback();
  UIDrawCall::ReleaseInactive();  // each has kept the room of the largest mesh that it ever held
  UICacheGeometries::ClearAll();
  UIDrawCallMaterialCache::ClearAll();
  UIDrawCallCache::ClearAll();
}

// Whatever fails, everything else ends.
void EngineBridge::OnExit() {
  if (!m_EngineSystems) return;
  GlobalConfig::s_EngineInited = GlobalConfig::s_EngineIsRuning = false;
  lowMemory().remove(bind<&EngineBridge::OnLowMemoryCallback>(this));
  // Held locally from here on: a call that comes during the end, or a second OnExit(), finds null
  // and returns. The SingletonManager itself goes when this function is left.
  const std::unique_ptr<SingletonManager> systems = std::move(m_EngineSystems);
  // Without InitEngine() no manager was initialised, so there is nothing to end.
  if (!m_started) return;
  // The cut scenes go first, then the scripts, then the rest. A standard exception on the way is
  // logged, so that UnInitSingleton() below is still reached. The cut scenes have their turn there
  // as well and must bear a second call.
  try {
    // A cut holds displays, sounds and views of the scripts, which all end before its own turn would come.
    if (CutScenesSingleton* cutscenes = CutScenesSingleton::Inst()) cutscenes->UnInitSingleton();
    if (LuaSingleton* scripts = LuaSingleton::Inst()) scripts->LuaCustomEnd();
  } catch (const std::exception& e) {
    logException("the scripts' end", e);
  }
  systems->UnInitSingleton();
}

// --- Loading ahead, and tables

void EngineBridge::PreLoadResources(const std::vector<int32_t>& resIDs, bool bLockRes, const OnResLoaded& loadComCall,
                                    const Value& userData) {
  // One list can wait at a time: a new one resets the process and replaces the earlier callback,
  // which is then never called. An empty list calls back at once and leaves a waiting one alone.
  if (resIDs.empty()) return loadComCall(userData);
  if (!m_tryPreLoadProcess) m_tryPreLoadProcess = std::make_unique<LoadProcess>();
  m_tryPreLoadProcess->ResetLoadProcess();
  for (const int32_t id : resIDs) m_tryPreLoadProcess->AddNeedDownLoadResources(id, 2, bLockRes);
  // Dropped before the check below, or callWaiting() would report the earlier list as soon as the
  // process that was reset for this one is over.
  m_PreLoadProcessDownLoad = nullptr;
  // With nothing to download the callback runs before this function returns, so callers must be
  // ready for it by then.
  if (m_tryPreLoadProcess->m_TotleDownLoadResNumber == 0) return loadComCall(userData);
  m_PreLoadProcessDownLoad = loadComCall;
  m_preLoadUserData = userData;
}

// Takes back the locks that PreLoadResources() sets with bLockRes; ids that HasResource() doesn't
// know are passed over.
void EngineBridge::UnPreLoadResources(const std::vector<int32_t>& resIDs) {
  for (const int32_t id : resIDs)
    if (HasResource(id)) ResourceSingleton::Inst()->UnLockResource(id);
}

void EngineBridge::PreLoadElementsResource(const std::vector<int32_t>& elementIds, bool bLockRes,
                                           const OnResLoaded& onLoaded, const Value& userData) {
  // Elements share the one waiting place with plain resources, so either kind of request replaces
  // the other.
  PreLoadResources(ElementCombineSingleton::Inst()->GetElementsNeedResIDs(elementIds), bLockRes, onLoaded, userData);
}

void EngineBridge::UnLockPreLoadElementsResource(const std::vector<int32_t>& elementIds) {
  // The resource ids are worked out anew, so the same elements have to be named as when they were
  // loaded.
  UnPreLoadResources(ElementCombineSingleton::Inst()->GetElementsNeedResIDs(elementIds));
}

void EngineBridge::LazyLoadCsv(const OnLazyCsvLoaded& callback) {
  // Here preLoad() is in charge of the tables, and false tells the caller that this call has
  // loaded none. With scripts in use the callback isn't called at all, so nobody should wait for
  // it.
  if (GlobalConfig::s_CsvDataLoadAndInit) return callback(false);
  if (GlobalConfig::s_UseLuaScript) return;
  m_LazyCsvLoaded = callback;
  if (!m_csvProcess) m_csvProcess = std::make_unique<LoadProcess>();
  m_csvProcess->ResetLoadProcess();
  // A failure from an earlier attempt is dropped, so that the table is asked for once more.
  ResourceSingleton::Inst()->GetManager(eResType::eCsvList)->DropFailed(DataConfig::s_CsvDataID);
  m_csvProcess->AddNeedDownLoadResources(DataConfig::s_CsvDataID, 1, false);
}

// Each may start the next one from its callback.
void EngineBridge::callWaiting() {
  // Both members are emptied before the callback runs. If it calls PreLoadResources() again, the
  // new callback and its data stay and are looked at in the next frame.
  if (m_PreLoadProcessDownLoad && isOver(*m_tryPreLoadProcess))
    std::exchange(m_PreLoadProcessDownLoad, {})(std::exchange(m_preLoadUserData, {}));
  if (m_LazyCsvLoaded && isOver(*m_csvProcess)) {
    std::exchange(m_LazyCsvLoaded, {})(m_csvProcess->m_bDone);
    LDebug::Log("begin OnCsvLoaded time", GF::RealTimer(), "", 1);
  }
}

void EngineBridge::LazyInitCsv() { CsvWrapperManager::Inst()->LoadCsvByNames(); }
bool EngineBridge::LoadCsvByNames(const std::vector<std::string>& nameList) {
  return CsvWrapperManager::Inst()->LoadCsvByNames(nameList);
}

// --- Quality

void EngineBridge::SetEnegineQuality(int32_t val) {
  // A negative value counts as 0, while the shadow type doesn't go below 1: for -3 the setter gets
  // 0 and the shadow type is 1. The managers are told even when the level is the same as before.
  EngineQualitySet::setQLevel(std::max(val, 0));
  RenderConfig::s_nShadowType = std::max(EngineQualitySet::QLevel(), 1);
  OnQLevelChange(EngineQualitySet::QLevel());
}

void EngineBridge::OnQLevelChange(int32_t qLevel) {
  if (m_EngineSystems) m_EngineSystems->OnEngineQualityLevelChange(qLevel);
}

using Quality = EngineQualitySet;

static std::string list(int32_t a, int32_t b, int32_t c) { return toText(a) + " , " + toText(b) + " , " + toText(c); }

// Takes the three limits together or not at all. They come with the highest level first, must be
// above 0 and must differ: 30, 20, 10 is accepted, but 20, 20, 10 is logged as an error and the
// old limits stay.
static void setLimits(const char* name, int32_t& limit2, int32_t& limit1, int32_t& limit0, int32_t level2,
                      int32_t level1, int32_t level0) {
  if (!(0 < level0 && level0 < level1 && level1 < level2)) return logError("数据异常：" + list(level2, level1, level0));
  limit2 = level2;
  limit1 = level1;
  limit0 = level0;
  logInfo(name + list(level2, level1, level0));
}

// Sets just the limits by level. s_MaxShowComplexObjectNums itself stays as it is, unlike in
// Debug_SetMaxShowComplexObjectNum().
void EngineBridge::SetMaxShowComplexObjectNum(int32_t level2, int32_t level1, int32_t level0) {
  setLimits("SetMaxShowComplexObjectNum: ", Quality::s_MaxShowComplexObjectNums2, Quality::s_MaxShowComplexObjectNums1,
            Quality::s_MaxShowComplexObjectNums0, level2, level1, level0);
}
void EngineBridge::SetMaxSameTimeElementCombineNums(int32_t level2, int32_t level1, int32_t level0) {
  setLimits("SetMaxSameTimeElementCombineNums: ", Quality::s_MaxSameTimeElementCombineNums2,
            Quality::s_MaxSameTimeElementCombineNums1, Quality::s_MaxSameTimeElementCombineNums0, level2, level1,
            level0);
}
void EngineBridge::SetMaxSameTimeCreatedEleNums(int32_t level2, int32_t level1, int32_t level0) {
  setLimits("SetMaxSameTimeCreatedEleNums: ", Quality::s_MaxSameTimeCreatedEleNum2,
            Quality::s_MaxSameTimeCreatedEleNum1, Quality::s_MaxSameTimeCreatedEleNum0, level2, level1, level0);
}
void EngineBridge::SetMaxTrailBehaviour(int32_t level2, int32_t level1, int32_t level0) {
  setLimits("SetMaxTrailBehaviour: ", Quality::s_MaxTrailBehaviour2, Quality::s_MaxTrailBehaviour1,
            Quality::s_MaxTrailBehaviour0, level2, level1, level0);
}

// Gives all the limits one number, so a change of level makes no difference to them. Here 0 is
// accepted, unlike in setLimits(); a negative count changes nothing and is logged.
static void setAll(const char* name, int32_t count, std::initializer_list<int32_t*> limits) {
  if (count < 0) return logError("数据异常：" + toText(count));
  for (int32_t* limit : limits) *limit = count;
  logInfo(name + toText(count));
}

void EngineBridge::Debug_SetMaxShowComplexObjectNum(int32_t count) {
  setAll("Debug_SetMaxShowComplexObjectNum: ", count,
         {&Quality::s_MaxShowComplexObjectNums, &Quality::s_MaxShowComplexObjectNums2,
          &Quality::s_MaxShowComplexObjectNums1, &Quality::s_MaxShowComplexObjectNums0});
}
// Covers two groups, the combines at the same time and those created at the same time, each with
// its general limit and its three levels.
void EngineBridge::Debug_SetMaxShowElementNums(int32_t count) {
  setAll("Debug_SetMaxShowElementNums: ", count,
         {&Quality::s_MaxTheSameTimeElementCombineNums, &Quality::s_MaxSameTimeElementCombineNums2,
          &Quality::s_MaxSameTimeElementCombineNums1, &Quality::s_MaxSameTimeElementCombineNums0,
          &Quality::s_MaxSameTimeCreatedEleNum, &Quality::s_MaxSameTimeCreatedEleNum2,
          &Quality::s_MaxSameTimeCreatedEleNum1, &Quality::s_MaxSameTimeCreatedEleNum0});
}

void EngineBridge::SetInstObjectLimit(int32_t count) {
  // A count of 0 or less is ignored without a word in the log, and the former value stays.
  if (count > 0) Quality::s_InstObjectSpeed = count;
}

// --- What the managers offer

float EngineBridge::GetCameraFar(int32_t world) {
  const auto& found = RenderSingleton::Inst()->GetCameraWorld(world);
  // A world that isn't there answers with 20 instead of failing, so the result doesn't prove that
  // it exists.
  return found ? found->GetFar() : 20;
}
void EngineBridge::SetCameraFar(int32_t world, float fFar) {
  if (const auto& found = RenderSingleton::Inst()->GetCameraWorld(world)) found->SetFar(fFar);
}

void EngineBridge::OpenPostEffect(ePostEffectType et, eWorldType ew) {
  if (!PostEffectSingleton::Inst()->AddPostEffect(ew, et).PostEffectScript())
    LDebug::Warning("the post effect " + std::to_string(et) + " has no camera or no script in the world ", int32_t(ew));
  // The flag goes up only at level 2, but closing the effect takes it down at any level.
  if (et == ePostEffectType::eDistortion && Quality::QLevel() == 2) Quality::s_OpenRunTimerDistortion = true;
}
void EngineBridge::ClosePostEffect(ePostEffectType et, eWorldType ew) {
  PostEffectSingleton::Inst()->RemovePostEffect(ew, et);
  if (et == ePostEffectType::eDistortion) Quality::s_OpenRunTimerDistortion = false;
}

}  // namespace client
