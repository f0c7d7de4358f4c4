/*
 * Maps the testers' cases to operations on the engine and keeps what they create, so that it can
 * be removed again. A case names its operation as text; TestCaseByID looks that up and passes the
 * optional parameter on. One figure is shared: touches and the way-back case move it, suits go
 * onto it and effects appear where it stands. Effects wait in a loading list until their resource
 * arrives, then move to a slot or the queue. The destructor undoes all of this.
 */
#include "tools/qa/TestCaseManager.h"

#include "core/LDebug.h"
#include "engine/EngineBridge.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "platform/app/input.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/main_queue.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"
#include "resources/ui/UIInfoCsv.h"
#include "scene/SceneSingleton.h"
#include "tools/qa/PathTrials.h"
#include "ui/events/TouchManager.h"

namespace client {
namespace {

using Param = TestCaseManager::Param;

constexpr TestCaseGroup kGroups[] = {{1, "地图"}, {2, "角色"}, {3, "特效"}, {4, "寻路"}, {5, "其他"}};

// The last text must equal the name of an operation listed in TestCaseByID, or running the case
// just logs a warning. The second number is a group of kGroups.
const TestCaseStruct kCases[] = {
    {10, 1, "加载全部配置", "LoadAllCsvCheck"},
    {11, 1, "加载地图1", "LoadScene1"},
    {12, 1, "加载地图2", "LoadScene2"},
    {13, 1, "弱网下换地图", "TestError"},
    {21, 2, "加载角色", "LoadRole"},
    {22, 2, "角色换装", "ChangeEquip"},
    {23, 2, "角色释放技能", "TestWait"},
    {24, 2, "删除角色", "DestroyRole"},
    {30, 3, "播放特效1", "PlayEffect1"},
    {31, 3, "播放特效2", "PlayEffect2"},
    {32, 3, "依次删除特效", "RemoveEffect"},
    {40, 4, "寻路折返", "FindPathBack"},
    {41, 4, "穿越阻挡", "FindPathCrossBlock"},
    {42, 4, "寻路到阻挡点", "FindPathBack"},
    {43, 4, "寻路卡顿", "FindPathLost"},
    {50, 5, "游戏正常退出对象的释放", "TestError"},
};

constexpr int32_t kStopEvent = 0, kRunEvent = 21;
constexpr float kRotateTime = 0.3f;

// An empty text counts as no parameter.
bool isGiven(const Param& param) { return param && !param->empty(); }
std::string textOr(const Param& param, const char* otherwise) { return isGiven(param) ? *param : otherwise; }
// A missing or empty text gives the default, but a text that isn't a number gives 0: with the
// default 10001, "" yields 10001, "2" yields 2 and "abc" yields 0.
int32_t wholeOr(const Param& param, int32_t otherwise) {
  return isGiven(param) ? parseInt32(*param).value_or(0) : otherwise;
}
void warnUnused(bool given) {
  if (given) logWarning("该方法对参数没有做任何处理");
}

// A table of the pack keeps only its records.
bool hasRows(int32_t id) {
  const auto table = CsvWrapperManager::Inst()->GetOrCreateCsv(id);
  // Either sign is enough: the table says that it is loaded, or it has files.
  return table && (table->IsLoaded() || table->GetFileNums() != 0);
}

// The random pick needs a loaded map, so without one there is no cell, and the callers do without.
std::optional<Vec3> freeCell() {
  return SceneSingleton::Inst()->IsCurActiveSceneLoaded() ? RandomReachableCell() : std::nullopt;
}

}  // namespace

std::span<const TestCaseGroup> TestCaseManager::GetAllCaseGroup() { return kGroups; }
std::span<const TestCaseStruct> TestCaseManager::GetAllCase() { return kCases; }

// The order matters: the touch handler goes first, so that it queues no further move, then a move
// already queued is dropped, and only then does the figure go.
TestCaseManager::~TestCaseManager() {
  TouchManager::Inst()->UnRegTouchState(m_touchHandle);
  removeFromMain(bind<&TestCaseManager::RoleMoveTo>(this));
  DestroyRole({});
  while (m_effect1 || m_effect2 || !m_effList.empty()) RemoveEffect({});
  // Effects still loading are in neither slot nor queue. Their callback goes along with the
  // resource, because it refers to this object.
  for (const Effect& one : m_loading) ResourceSingleton::Inst()->UnLoadResource(one.resource, one.onLoaded);
}

void TestCaseManager::PnEngineInitOK() {
  // A second call must not register a second handler.
  if (m_touchHandle) return;
  const auto touch = std::make_shared<TouchState>(eInputTouchState::eTC_Began);
  touch->m_touchEvent = [this](TouchState&, Vec3, Vec3 curPos, float, float) {
    // Only the latest position is kept, so touches that come before the queued move runs all lead
    // to the last one.
    m_touched = curPos;
    runOnMain(bind<&TestCaseManager::RoleMoveTo>(this));  // by then the gui knows whether it was meant
    return true;
  };
  m_touchHandle = TouchManager::Inst()->AutoRegTouchState("demo-touch", touch);
}

void TestCaseManager::TestCaseByID(const TestCaseStruct& tcs, const Param& param) {
  using T = TestCaseManager;
  // The macro makes the text and the member pointer from one name, so these two can't drift apart.
  // A new operation has to be added here before a case can name it.
  static constexpr std::pair<std::string_view, void (T::*)(const Param&)> operations[] = {
#define OPERATION(name) {#name, &T::name}
      OPERATION(LoadAllCsvCheck), OPERATION(LoadFloatString),    OPERATION(LoadScene1),  OPERATION(LoadScene2),
      OPERATION(TestError),       OPERATION(TestWait),           OPERATION(LoadRole),    OPERATION(ChangeEquip),
      OPERATION(DestroyRole),     OPERATION(PlayEffect1),        OPERATION(PlayEffect2), OPERATION(RemoveEffect),
      OPERATION(FindPathBack),    OPERATION(FindPathCrossBlock), OPERATION(FindPathLost)
#undef OPERATION
  };
  for (const auto& [name, operation] : operations)
    if (name == tcs.sMethod) return (this->*operation)(param);
  logWarning("没有找到处理方法" + tcs.sMethod);
}

void TestCaseManager::TestError(const Param&) { logWarning("请手动测试"); }
void TestCaseManager::TestWait(const Param&) { logWarning("接口还未实现，请补充"); }

// --- Tables and maps

void TestCaseManager::LoadAllCsvCheck(const Param& param) {
  warnUnused(param.has_value());
  std::string failed;
  // Goes through the members of the enum itself, so a table added there is checked without a
  // change here.
  for (const auto& [name, id] : enumOf<eAllCSV>().members)
    if (!hasRows(int32_t(id))) failed += name + ",";
  logWarning(failed.empty() ? "Csv全部加载成功!" : "Csv" + failed + "加载失败");
}

void TestCaseManager::LoadFloatString(const Param& param) {
  warnUnused(param.has_value());
  logWarning(hasRows(eAllCSV::eFloatString) ? "Csv FloatString加载成功" : "Csv FloatString加载失败");
}

void TestCaseManager::LoadScene1(const Param& param) { m_Engine.GoToMap(wholeOr(param, 10001), {50, 0, 50}); }
void TestCaseManager::LoadScene2(const Param& param) { m_Engine.Go(wholeOr(param, 10002)); }

// --- The figure

DisplayObjectVx* TestCaseManager::role() const { return m_Engine.GetDisplayObject(m_mainRolehandle); }

void TestCaseManager::LoadRole(const Param&) { InitRole(206001700); }

// Creates the figure unless one stands already or the display has no row; an id of 0 stands for
// the default display. To get another figure, DestroyRole must run first.
void TestCaseManager::InitRole(int32_t iId) {
  const auto row = DisplayConfigCsv::Table()->GetDisplayCSV(iId != 0 ? iId : 200200100);
  if (role() || !row) return;
  row->_nAnimTree = 1;
  // Without a loaded map or a free cell the figure starts at the origin.
  const Vec3 at = freeCell().value_or(Vec3());
  DisplayObjectInfo* info = DisplayObjectInfo::Take();
  info->_displayID = row->_uID;
  info->_ShaderID = 8;
  info->_vPos = {at.x, at.z};
  m_mainRolehandle = m_Engine.CreateDisplayObject(info, 0, {}, {}, {}, [this](Vec3, int32_t, const Value&) {
    // Looked up again through the handle, since the figure may be gone, or the handle not yet
    // stored, when this runs.
    if (role()) role()->animation().FastPassEvent(kStopEvent, {}, {}, 0);
  });
  if (!role()) return;
  role()->animation().SetUseAnimationEventTree(false, 0);
  role()->animation().SetUseAnimationEventTree(true, row->_nAnimTree);
  m_Engine.SetVIPObject(m_mainRolehandle);
}

// Runs from the main queue after a touch. A touch meant for the gui, or one without a figure, is
// ignored.
void TestCaseManager::RoleMoveTo() {
  if (input::guiInUse() || !role()) return;
  Vec3 to;
  Rect seen;
  // A touch that meets no ground sends the figure to the origin.
  if (!m_Engine.RayMap(m_touched.x, m_touched.y, to, seen)) to = {};
  role()->motion().StopMove();
  role()->motion().Go(to, 5.5f, kRotateTime);
  role()->animation().FastPassEvent(kRunEvent, {}, {}, 0);
}

void TestCaseManager::ChangeEquip(const Param& param) {
  using enum eBoneName;
  if (!role()) return;
  // One suit name goes onto all eight parts.
  for (const eBoneName part : {ePart_helmet, ePart_body, eBack, eHead, ePart_leg, ePart_shoes, ePart_hand, eWeapon})
    role()->equipment().ChangeEquipment(textOr(param, "pre_mg009_11_00"), part, true);
}

// The handle is 0 before the engine is asked to delete, so role() no longer looks up the old
// figure and LoadRole can make a new one.
void TestCaseManager::DestroyRole(const Param&) { m_Engine.DeleteDisplayObject(std::exchange(m_mainRolehandle, 0)); }

// --- Effects

void TestCaseManager::PlayEffect1(const Param& param) { playEffect(textOr(param, "fx_sparkle"), m_effect1); }
void TestCaseManager::PlayEffect2(const Param& param) { playEffect(textOr(param, "fireflies"), m_effect2); }

// Finds the resource by the name's row, loads it and shows it on arrival. The reference must be to
// a member, because the callback uses it after this call has returned.
void TestCaseManager::playEffect(const std::string& name, std::optional<Effect>& first) {
  const auto names = CsvWrapperManager::Inst()->GetOrCreateCsv<UIInfoCsv>(eAllCSV::eUIInfo);
  const UIINFO_STRUCT* row = names ? names->GetUICSV(name) : nullptr;
  if (!row) return LDebug::Error("ui对象名字无法查找到资源", name);
  if (row->iResId == 0) return logWarning("输入的特效名称有误，请重新输入");

  const OnResourceLoaded show = [this, &first](const ResourcePtr& resource) {
    // Expects an entry for this resource. If the same effect is loading twice, each arrival takes
    // out one of the two.
    m_loading.erase(std::ranges::find(m_loading, resource, &Effect::resource));
    Effect effect{resource, {}, resource->InstantiateGameObjectAndCombine(0)};
    // An instance that isn't a scene object is kept all the same, so that RemoveEffect can release
    // it.
    if (SceneObject* node = InstanceAs<SceneObject>(effect.instance)) {
      node->setActive(true);
      if (role()) node->transform().setPosition(role()->motion().GetPos());
    }
    // Playing case 1 twice puts the first effect into m_effect1 and the second at the end of
    // m_effList.
    first ? m_effList.push_back(std::move(effect)) : void(first = std::move(effect));
  };
  const ResourcePtr resource = ResourceSingleton::Inst()->LoadResourceByID(row->iResId, show, 1);
  if (!resource) return;
  m_loading.push_back({resource, show});
  // For a resource that is there already the callback is run by hand, after the entry it will
  // erase has been made.
  if (resource->IsLoaded()) show(resource);
}

// Removes one effect per call: first the queue from its oldest, then m_effect1, then m_effect2.
// With none left it does nothing, and effects still loading aren't touched.
void TestCaseManager::RemoveEffect(const Param&) {
  std::optional<Effect> effect;
  if (m_effList.empty()) {
    // The swap empties the slot; if both are empty, it exchanges nothing for nothing.
    effect.swap(m_effect1 ? m_effect1 : m_effect2);
  } else {
    effect = m_effList.front();
    m_effList.pop_front();
  }
  if (!effect) return;
  // The instance goes before the resource it was made from.
  effect->resource->DestroyGameObject(effect->instance);
  ResourceSingleton::Inst()->UnLoadResource(effect->resource);
}

// --- Ways

void TestCaseManager::FindPathBack(const Param& param) {
  const std::optional<Vec3> end = freeCell();
  if (!end || !role()) return;
  const auto text = [](Vec3 at) { return "(" + toText(at.x) + "," + toText(at.y) + "," + toText(at.z) + ")"; };
  // Read before Go, so that the log shows where the walk began.
  const Vec3 start = role()->motion().GetPos();
  // The parameter is the speed. Unlike in wholeOr, a text that isn't a number gives the default,
  // here 30.
  role()->motion().Go(*end, parseFloat(param.value_or("")).value_or(30), kRotateTime);
  logWarning("寻路折返测试：：： 起始点:" + text(start) + ",结束点" + text(*end));
}

void TestCaseManager::FindPathCrossBlock(const Param& param) {
  warnUnused(isGiven(param));
  if (const std::optional<Vec3> start = freeCell()) logWarning(ReportBlockedPaths(*start));
}

void TestCaseManager::FindPathLost(const Param& param) {
  warnUnused(isGiven(param));
  // Needs a map but no figure: the searches start from a random free cell.
  if (const std::optional<Vec3> start = freeCell()) logWarning(ReportSlowPaths(*start));
}

}  // namespace client
