/*
 * Brings the game from its process settings to the scripts' login window, in steps that an
 * InitCommandQueue starts. A step's Start either ends the step itself or leaves that to a
 * coroutine, a task or a callback that calls Finish later and holds the step through me(this).
 * What runs after Start has returned is outside the queue's own Try, so the parts that make the
 * engine and start the scripts are wrapped in Try again. InitEngineStep makes Global::m_Engine,
 * which the script and table steps use, so it must have run before them.
 */
#include "app/startup/EngineSteps.h"

#include "app/Global.h"
#include "app/login/OriginSceneManager.h"
#include "app/phone/PhoneMsgReceiver.h"
#include "app/phone/SafeAreaUtils.h"
#include "app/sdk/SyloMsgReceiver.h"
#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/CPUUseManager.h"
#include "app/startup/Game.h"
#include "app/voice/VoiceSingleton.h"
#include "core/config/BuildConfig.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/ShaderIds.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "engine/EngineBridge.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaSingleton.h"
#include "graphics/ShaderManager.h"
#include "luabridge/system/BridgeDebuger.h"
#include "net/MessageManager.h"
#include "objects/animation/AnimationEventNode.h"
#include "objects/drops/DropItemHandler.h"
#include "platform/app/paths.h"
#include "platform/app/program.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/gfx/render/warm_up.h"
#include "platform/object/scene_object.h"
#include "resources/ResourceSingleton.h"
#include "resources/download/PackageManager.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "tools/qa/RuntimeRecorder.h"
#include "ui/language/LanguageSingleton.h"

namespace client {

void CenterDataStep::Start() {
  Game::Instance()->UseCenterData = false;
  Finish();
}

// --- The process

void InitGameStep::Start() {
  SafeAreaUtils::ResetResolution();
  Report(300);
  GlobalConfig::setTargetFPS(45);
  GlobalConfig::s_fMinFrameTime = 0.033f;
  GlobalConfig::s_bUseHalfLogicFrame = true;
  Game& game = *Game::Instance();
  // Start is called again when something in it throws, and findOrAdd then keeps the receivers from
  // being added twice.
  game.object().findOrAdd<PhoneMsgReceiver>();
  game.object().findOrAdd<SyloMsgReceiver>();
  game.start(DelayFinish(game, me(this)));
}

// Finish makes the queue start the next step inside the same call, so it is put off to a later
// frame than the one that adds the receivers.
Routine InitGameStep::DelayFinish(Game&, std::shared_ptr<InitGameStep> me) {
  co_await nextFrame();
  me->Finish();
}

// --- The engine

// The installation's, unless the server names another; a 3D game when neither does.
static void chooseGameType() {
  std::string named = StartConfig::Value("gameType");
  if (named.empty()) named = BuildConfig::GetArgsValue("gameType").value_or("");
  // Empty text, or text that isn't a number, becomes -1 and fails the range check, so s_GameType
  // keeps its value. Only a text that isn't empty is logged: "abc" leaves an error, a missing
  // setting leaves none.
  if (const int32_t type = parseInt32(named).value_or(-1); type >= 0 && type <= GlobalConfig::s_GamePelqPelq)
    GlobalConfig::s_GameType = type;
  else if (!named.empty())
    CLog::Error("there is no gameType " + named);
}

void InitEngineStep::Start() {
  chooseGameType();
  EngineBridge::ChooseSwitches(Game::Instance()->UseLuaScript, false);
  GlobalConfig::s_bUILabelBoldNotUseSystem = false;
  // A missing argument is an empty optional, which doesn't equal "true", so the flag then keeps
  // its value.
  if (BuildConfig::GetArgsValue("useCompanions") == "true") DataConfig::s_bStopPreLoadCCEventRes = false;
  BridgeDebuger::EnableLog = false;
  FirstMeet::Instance().ShowLoading("检查一下装备和药品是否齐全，战斗即将展开...", false, 5);
  Game::Instance()->start(AddEngineSingleton(*Game::Instance(), me(this)));
}

// The loading screen is drawn once before the engine takes its time.
Routine InitEngineStep::AddEngineSingleton(Game&, std::shared_ptr<InitEngineStep> me) {
  co_await nextFrame();
  // After the co_await the Try around Start is over, so MakeEngine needs one of its own. A retry
  // goes back to Start: the game type and the switches are chosen again, and a frame passes before
  // the next engine is made.
  me->Try(bind<&InitEngineStep::MakeEngine>(me), bind<&InitEngineStep::Start>(me));
}

// The one that was chosen before, or else the device's.
static void chooseLanguage(LanguageSingleton& languages) {
  languages.SetShowLangs(StartConfig::language);
  std::string code = SettingBridge::ReadValue("Language");
  // With nothing saved, the default language is stored as well as used, so the next run finds it
  // in the setting. If there is no default either, the current language is left as it is.
  if (code.empty())
    if (const std::string& other = languages.GetDefaultLanguage(); !other.empty())
      SettingBridge::SetValue("Language", code = other);
  if (code.empty()) return;
  CLog::Error("当前语言：" + code);
  languages.SetCurLanguage(code);
}

void InitEngineStep::MakeEngine() {
  engineInitTime = secondsSinceStart();
  Report(100);
  RuntimeRecorder::OnBeforeCreateEngine();
  // Without this line make_shared would build the new engine while the old one was still held
  // here.
  Global::m_Engine = nullptr;  // that of a first try
  // MakeEngine doesn't call Finish. The step stays unfinished until the engine calls
  // OnEngineInitOK, and the bound pointer keeps the step alive for that.
  Global::m_Engine = std::make_shared<EngineBridge>(bind<&InitEngineStep::OnEngineInitOK>(me(this)));
  // The retry runs the delegate that the engine passes in, not this step's Start.
  Global::m_Engine->m_ResinfoFailed = [](const Delegate<void()>& again) {
    FirstAlert::Retry("资源列表加载失败，请检查网络后重试。", again);
  };
  EngineBridge::BeginAddSingleton();
  EngineBridge::SetPhoneSafeArea(SafeAreaUtils::Get());
  if (OriginSceneManager& scenes = OriginSceneManager::GetIns(); !scenes.IsInited())  // as at a second try
    scenes.Init(Game::Instance()->owner());
  Global::m_Engine->AddSingleton(VoiceSingleton::Inst());
  if (!StartConfig::language.empty()) chooseLanguage(*LanguageSingleton::Inst());
  Report(200);
  Global::m_Engine->EndAddSingleton();
  MessageManager::Inst();
  Report(300);
}

void InitEngineStep::OnEngineInitOK() {
  RuntimeRecorder::OnAfterEngineInitOK();
  CLog::Info("引擎初始化耗时 " + millisecondsSince(engineInitTime) + "毫秒");
  Finish();
}

// --- The scripts

InitLuaStep::InitLuaStep()
    : InitProcessStep(eInitStep::InitLuaStep,
                      {eInitStep::InitEngineStep, eInitStep::LuaFirstUnPackStep,
                       Global::LowMemMode() ? eInitStep::LuaDiffFuHuaStep : eInitStep::LuaDiffFuHuaExStep}) {}

void InitLuaStep::Start() {
  // The queue goes on inside this call, so the Start of a following step can run before the next
  // line does. When Start is repeated after an error, Pass does nothing.
  Pass();
  FirstMeet::Instance().ShowLoading("吟游诗人正在调试他的琴弦...", false, 5);
  engineInitTime = secondsSinceStart();
  Do(&InitLuaStep::DoInitLua1);
}

// Queues one part as a task of its own. If the part throws, the retry queues that same part again:
// after an error in DoInitLua2, DoInitLua1 isn't repeated.
void InitLuaStep::Do(void (InitLuaStep::*part)()) {
  CPUUseManager::Instance()->AddTask(
      [self = me(this), part] { self->Try([&] { (self.get()->*part)(); }, [self, part] { self->Do(part); }); }, true);
}

// The times add up, as each is measured from Start and includes the wait between the tasks. Parts
// that take 40, 60 and 30 ms are logged as 40, 100 and 130.
void InitLuaStep::LogTime(int32_t part) const {
  CLog::Info("Lua引擎初始化耗时" + toText(part) + " " + millisecondsSince(engineInitTime) + "毫秒");
}

void InitLuaStep::DoInitLua1() {
  Global::Init();
  LuaSingleton::Inst()->ReBoot_Begin();
  LogTime(1);
  Do(&InitLuaStep::DoInitLua2);
}

void InitLuaStep::DoInitLua2() {
  CsCallLuaMgr::InitLuaTable();
  CsCallLuaMgr::LuaGlobalinit();
  LogTime(2);
  Do(&InitLuaStep::DoInitLua3);
}

// Closes what ReBoot_Begin opened in the first part; the table and the globals are set up between
// the two, here as in ReBootLua. Finish then lets a queue go on that waits for this stage, as it
// does before InitLazyCSVStep.
void InitLuaStep::DoInitLua3() {
  LuaSingleton::Inst()->ReBoot_End();
  LogTime(3);
  Global::m_Engine->AddSingleton(CallBackManager::Inst());
  LogTime(4);
  Finish();
}

bool ReBootLuaStep::IsLuaInitOk() {
  return !GlobalConfig::s_UseLuaScript || (LuaSingleton::Inst() && LuaSingleton::Inst()->lua());
}

void ReBootLuaStep::Start() {
  if (!GlobalConfig::s_UseLuaScript) return Finish();
  PackageManager::Inst()->CheckUnpackLua(BuildConfig::Is64(), bind<&ReBootLuaStep::OnUnpackCall>(me(this)));
}

void ReBootLuaStep::OnUnpackCall(bool ok) {
  if (!ok) return logError("解析Lua首包失败！");
  // This is a callback, so it brings its own Try. A retry begins with the unpacking check again,
  // not just with the scripts.
  Try(bind<&ReBootLuaStep::ReBootLua>(me(this)), bind<&ReBootLuaStep::Start>(me(this)));
}

// Does in one call what InitLuaStep spreads over three tasks. The table is made only if there is
// none yet, so the step also suits scripts that were started before.
void ReBootLuaStep::ReBootLua() {
  Global::m_Engine->EndAddSingleton();
  LuaSingleton::Inst()->ReBoot_Begin();
  if (!CsCallLuaMgr::IsInitedTable()) CsCallLuaMgr::InitLuaTable();  // this is their first start
  CsCallLuaMgr::LuaGlobalinit();
  LuaSingleton::Inst()->ReBoot_End();
  Global::m_Engine->AddSingleton(CallBackManager::Inst());
  MessageManager::Inst();
  Finish();
}

// --- Shaders

void InitShaderStep::Start() {
  ShaderManager::Inst()->PreLoadShader();
  // In this mode the shader pack isn't loaded and no programs are warmed up.
  if (GlobalConfig::UseDevelop()) return OnLoaded();
  CLog::Info("InitShaderStep start");
  Game::Instance()->start(Load(*Game::Instance(), me(this)));
}

// The driver makes the shaders' programs while the player logs in; his first map waits for what is left.
static Routine MakePrograms(Game&) {
  while (warmUp(0.005)) co_await nextFrame();
}

Routine InitShaderStep::Load(Game&, std::shared_ptr<InitShaderStep> me) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  resources.GetManager(eResType::eShader)->DropFailed(DataConfig::s_LoadShaderID);  // as at a second try
  const ResourcePtr pack = resources.LoadResourceByID(DataConfig::s_LoadShaderID, {}, 2, 0, 4);
  if (pack) co_await until(bind<&Resource::IsLoadEnd>(pack));
  // The wait ends for a failed load too, so the result is checked separately. A null pack skips
  // the wait and comes straight here. The retry calls Start, which begins a new coroutine, and
  // this one ends.
  if (!pack || !pack->IsLoaded()) {
    resources.UnLoadResource(pack);
    FirstAlert::Retry("着色器加载失败，请检查网络后重试。", bind<&InitShaderStep::Start>(me));
    co_return;
  }
  ShaderManager::Inst()->GetShader(ShaderIds::SHADER_OPAQUE_TEXTURE);  // the first one that is asked for brings all
  beginWarmUp(persistentFolder() + "/programs.tsv");
  // Nobody awaits this routine: the step finishes at once, while warmUp gets one slice in each
  // frame until it has nothing left. beginWarmUp has to come first.
  Game::Instance()->start(MakePrograms(*Game::Instance()));
  me->OnLoaded();
}

void InitShaderStep::OnLoaded() {
  DropItemHandler::Initialization();
  CLog::Info("ObjectSingleton: OnEngineInitedAndProLoadResLoaded");
  CLog::Info("InitShaderStep OnLoaded");
  Finish();
}

// --- Tables

void InitLazyCSVStep::Start() {
  FirstMeet::Instance().ShowLoading("推开酒馆的大门，伙伴们正在等您...", false, 3);
  engineInitTime = secondsSinceStart();
  // With scripts the engine's LazyLoadCsv isn't called, and the common ending runs at once as a
  // success.
  if (GlobalConfig::s_UseLuaScript) return OnResUpdateStepFinish(true);
  Global::m_Engine->LazyLoadCsv(bind<&InitLazyCSVStep::OnResUpdateStepFinish>(me(this)));
}

// Only noted: nothing reads these times.
static void SetSkillTime() {
  for (const auto& node : AnimationEventNode::s_AllAnimationNodes)
    if (node) Global::m_Engine->SetMinAnimationTimeByEvent(node->m_AnimEventID, 0.33f);
}

void InitLazyCSVStep::OnResUpdateStepFinish(bool val) {
  if (!val) {
    CLog::Error("LazyLoadCsv配置表加载失败！");
    return FirstAlert::Retry("配置表加载失败，请检查网络后重试。", bind<&InitLazyCSVStep::Start>(me(this)));
  }
  // The engine's tables are set up before the scripts are told of them, and the login window opens
  // only after both flags and the components are set.
  Global::m_Engine->LazyInitCsv();
  CsCallLuaMgr::LuaGlobalSetCSVInited(true);
  CLog::Info("配置表初始化耗时 " + millisecondsSince(engineInitTime) + "毫秒");
  BuildConfig::UpdateVersionStr();
  EngineBridge::UseLogicCheck(false);
  CsCallLuaMgr::LuaGlobalSetEngineInit(true);
  CsCallLuaMgr::LuaGlobalinitComponnent();
  CsCallLuaMgr::UIShowMgrInstOpenLogin();
  SetSkillTime();
  CsCallLuaMgr::LuaGlobalSetShouldLockMsg(false);
  Game::EngineStart = true;
  keepReplacement();
  Finish();
  // Finish may already have started the next step, or run the queue's OnComplete, before this line
  // is reached.
  TerrainAreaEffectManager::Inst()->TryCreateWorldCustomDepthTex(eWorldType::eTrueWorld);
}

}  // namespace client
