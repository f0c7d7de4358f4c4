#include "tools/scenes/EngineDrivers.h"

#include "core/config/BuildConfig.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "engine/EngineBridge.h"
#include "graphics/ShaderManager.h"
#include "objects/UIObjectSingleton.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/GameObjectHelper.h"
#include "objects/equipment/EquipFeature.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "platform/app/input.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/primitives.h"
#include "platform/object/find.h"
#include "platform/object/routine.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "platform/startui/debug_gui.h"
#include "render/RenderSingleton.h"
#include "tools/qa/RuntimeRecorder.h"
#include "tools/qa/TestCaseManager.h"

namespace client {

// --- The engine

EngineDriver::EngineDriver() = default;
EngineDriver::~EngineDriver() = default;

void EngineDriver::onStarted() {
  EngineBridge::ChooseSwitches(false, UseDevelop);
  BuildConfig::isInnerNet = true;  // nothing is reported to the operator
  RuntimeRecorder::OnBeforeCreateEngine();
  m_Engine = std::make_unique<EngineBridge>(bind<&EngineDriver::OnEngineInitOK>(this));
  m_Engine->EndAddSingleton();
}

void EngineDriver::OnEngineInitOK() {
  RuntimeRecorder::OnAfterEngineInitOK();
  ShaderManager::Inst()->PreLoadShader();
  // Until a map or a main figure moves it, the camera shows what stands around the origin.
  m_Engine->SetFov(45);
  RenderSingleton::Inst()->SetLookAtPos({});
  RenderSingleton::Inst()->UpdateMainCameraPos();
  if (UseDevelop) return begin();
  m_Engine->PreLoadResources({DataConfig::s_LoadShaderID}, true, [this](const Value&) { begin(); }, {});
}

void EngineDriver::begin() {
  m_bEngineStart = true;
  logInfo("The test scene's engine is ready.");
  onEngineReady();
}

void EngineDriver::onUpdate() {
  if (m_Engine) m_Engine->OnFrame();
}

void EngineDriver::onLate() {
  if (m_Engine) m_Engine->OnLateFrame();
}

void EngineDriver::onDestroyed() {
  m_bEngineStart = false;
  m_Engine = nullptr;
}

void EngineDriver::describe(ClassOf<EngineDriver>& c) {
  // The managers' late update comes after everything else.
  c.name("EngineDriver").base<Component>().order(10000).save("UseDevelop", &EngineDriver::UseDevelop);
}

void EffectElementRunInGameMode::describe(ClassOf<EffectElementRunInGameMode>& c) {
  c.name("EffectElementRunInGameMode").base<EngineDriver>().order(10000);
}

// --- Figures

constexpr int32_t kMainRole = 80000, kNpc = 202100100, kSuitTest = 80801;
constexpr int32_t kOwnMaterials = 8;  // the number of no shader

void Release::onStarted() {
  EquipFeature::s_waitingTime = 0.5f;
  EngineDriver::onStarted();
}

void Release::onGui() {
  static constexpr Button buttons[] = {
      {50, "NPC", &Release::NPC},
      {10, "New Scene", &Release::NewScene},
      {170, "Delete NPC", &Release::DeleteDisplay},
      {205, "Visible Bound", &Release::ShowView},
      {280, "New Suit", &Release::NewSuit},
      {315, "ChangeBody", &Release::ChangeBody},
      {350, "ChangeHelmet", &Release::ChangeHair},
  };
  for (const Button& one : buttons)
    if (m_bEngineStart && gui::button({0, one.y, 100, 30}, one.label)) press(one);
}

uint32_t Release::create(int32_t displayId, Vec2 at, int32_t shaderId) {
  DisplayObjectInfo* info = DisplayObjectInfo::Take();
  info->_displayID = displayId;
  info->_ShaderID = shaderId;
  info->_vPos = at;
  const auto shown = [displayId](DisplayObjectVx&, int32_t, const Value&) {
    logInfo("The display " + std::to_string(displayId) + " is there.");
  };
  return m_Engine->CreateDisplayObject(info, 0, {}, shown, {}, [this](Vec3, int32_t, const Value&) {
    if (DisplayObjectVx* role = EngineBridge::GetDisplayObject(m_mainRole))
      role->animation().FastPassEvent(0, {}, {}, 0);
  });
}

void Release::NPC() {
  if (!m_npc) m_npc = create(kNpc, {-1, 1}, kOwnMaterials);
}

void Release::Display() {
  const auto row = DisplayConfigCsv::Table()->GetDisplayCSV(kMainRole);
  if (m_mainRole || !row) return;
  row->_nAnimTree = 1;
  m_mainRole = create(kMainRole, {0, 0}, kOwnMaterials);
  m_Engine->SetVIPObject(m_mainRole);
}

void Release::NewScene() {
  Display();
  NPC();
  makePrimitive(Shape::Cube, "Cube")->transform().setLocalScale({100, 0.1f, 100});
  m_Engine->GetMainCamera()->orthographic = false;
}

void Release::DeleteDisplay() { m_Engine->DeleteDisplayObject(std::exchange(m_npc, 0)); }

void Release::ShowView() {
  const auto show = [](SceneObject* view) {
    const SceneObject* root = findActive("UIRoot");
    if (!view || !root) return;
    view->transform().setParent(&root->transform(), Transform::Keep::Local);
    view->transform().setLocalScale({1, 1, 1});
  };
  show(UIObjectSingleton::Inst()->CreateUIByName(
      "winmainui", 0, {}, [show](const Value& view, int32_t, const Value&) { show(InstanceAs<SceneObject>(view)); },
      0));
}

void Release::ShowVisibleBound() {
  for (const uint32_t handle : {m_mainRole, m_npc})
    if (const DisplayObjectVx* display = handle ? EngineBridge::GetDisplayObject(handle) : nullptr)
      if (display->node()) GameObjectHelper::ShowVisibleBound(*display->node());
}

// --- Suits

bool Release::addSuitRow() {
  const auto table = CsvWrapperManager::Inst()->GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay);
  if (!table || table->GetDisplayCSV(kSuitTest)) return false;
  const auto row = std::make_shared<DISPLAYCONFIG>();
  row->_uID = kSuitTest;
  row->_uResID = 20000854;
  row->_strInfo = row->_strClass = "test";
  row->_sResName = "mg004";
  row->UpdateBoundingBox();
  table->AddDisplayCSV(row);
  return true;
}

void Release::NewSuit() {
  if (addSuitRow()) _suit_test = create(kSuitTest, {-1, 1}, DisplayRequest()._ShaderID);
}

void Release::ChangeBody() { changeSuit(eBoneName::ePart_body, bBody); }
void Release::ChangeHair() { changeSuit(eBoneName::ePart_helmet, hair); }

void Release::changeSuit(int32_t part, bool& toFirst) {
  if (DisplayObjectVx* display = m_Engine->GetDisplayObject(_suit_test))
    display->equipment().ChangeEquipment(std::exchange(toFirst, !toFirst) ? "mg000" : "mg004", eBoneName(part), true);
}

void Release::describe(ClassOf<Release>& c) {
  c.name("Release").base<EngineDriver>().order(10000).msg("ShowVisibleBound", &Release::ShowVisibleBound);
}

// --- In development mode

void demo::onStarted() {
  Release::onStarted();
  start(endFrames());
}

Routine demo::endFrames() {
  for (;;) {
    co_await endOfFrame();
    m_Engine->EndFrameCall();
    co_await nextFrame();
  }
}

void demo::onDisabled() { GlobalConfig::s_EngineInited = false; }

void demo::onGui() {
  if (!input::typedText().empty()) logInfo(toUtf8(input::typedText()));
  Release::onGui();
}

void demo::press(const Button& button) {
  if (button.action == &demo::NewSuit) addSuitRow();
}

void demo::describe(ClassOf<demo>& c) { c.name("demo").base<Release>().order(10000); }

// --- The testers' cases

TestCaseHarness::TestCaseHarness() = default;
TestCaseHarness::~TestCaseHarness() = default;

void TestCaseHarness::onEngineReady() {
  m_cases = std::make_unique<TestCaseManager>(*m_Engine);
  m_cases->PnEngineInitOK();
}

void TestCaseHarness::onGui() {
  if (!m_cases) return;
  constexpr float kTitle = 60, kButton = 150, kHeight = 30;
  gui::beginRow();
  gui::box("参数", {}, {kTitle});
  gui::textField(m_param, 2 * kButton + 4);
  gui::endRow();
  for (const TestCaseGroup& group : m_cases->GetAllCaseGroup()) {
    gui::beginRow();
    gui::box(group.sName, {}, {kTitle, kHeight});
    for (const TestCaseStruct& one : m_cases->GetAllCase())
      if (one.iGroup == group.iGroup && gui::button(one.sName, {.alignX = 0, .alignY = 0}, {kButton, kHeight}))
        m_cases->TestCaseByID(one, m_param.empty() ? TestCaseManager::Param() : m_param);
    gui::endRow();
  }
}

void TestCaseHarness::onDestroyed() {
  m_cases = nullptr;
  EngineDriver::onDestroyed();
}

void TestCaseHarness::describe(ClassOf<TestCaseHarness>& c) {
  c.name("TestCaseHarness").base<EngineDriver>().order(10000);
}

}  // namespace client
