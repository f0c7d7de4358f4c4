// Dragging a node, turning a figure and turning a dial. Gestures.h tells how a gesture goes.
#include <algorithm>
#include <cmath>

#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Widgets.h"
#include "luabridge/input/Bridges.h"
#include "luabridge/input/Gestures.h"
#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/transform.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"

namespace client {

namespace {

// Drops the fraction towards zero: (3.9, -3.9) becomes (3, -3).
glm::ivec2 whole(Vec2 v) { return {truncate(v.x), truncate(v.y)}; }

// None for a component id that isn't bound.
SceneObject* nodeOf(int32_t fatherId, int32_t componentId) {
  requireInterface(fatherId);
  return uiDirectory().node(fatherId, componentId);
}

void report(int32_t callbackId) {
  // An id of 0 means that no callback was asked for. The id goes out twice, as the receiver and
  // inside the message.
  if (callbackId != 0) CallBackManager::CallVoidDelegate(callbackId, VoidDelegateVo{callbackId});
}

// --- Dragging: the target follows the pointer in steps, within limits

struct DragData {
  Ref<SceneObject> traggle, target;
  Vec4 rect;  // least x and y, greatest x and y of the target's local position; all 0: no limits
  // The key of this registration in dragDic, by which the active one is looked up in each step.
  int32_t idx = 0;
  int32_t callbackId = 0, offsetCallbackId = 0;  // told of each step, and of its length

  static void describe(ClassOf<DragData>& c) {
    c.name("DragData").open("traggle", &DragData::traggle).open("target", &DragData::target);
    c.open("rect", &DragData::rect).open("idx", &DragData::idx).open("callbackId", &DragData::callbackId);
    c.open("offsetCallbackId", &DragData::offsetCallbackId);
  }
};

struct DragBridgeManager {
  // How far the pointer must go on at least one axis, in the target's local units, before the
  // target moves. A way of (9, -9) does nothing; (10, 3) is applied in full on both axes.
  static constexpr int32_t kStep = 10;
  static constexpr float kFree = 2147483648.f;  // as both limits of an axis
  static inline Gestures<DragData> drags;
  // Written when a drag begins, for scripts to read; step works from the target's present position
  // instead.
  static inline int32_t beginTargetX = 0, beginTargetY = 0;

  // The ids are, in order, the trigger's interface and component, the target's interface and
  // component, the callback for each step and the callback for its length. The limits come as
  // least x, least y, greatest x, greatest y.
  static int32_t RegDrag(std::array<int32_t, 6> ids, std::array<float, 4> limits) {
    // Counted before the check, so a refused registration uses up an id: after 4, a missing
    // interface returns 0 and the next success returns 6.
    const int32_t id = ++drags.idx;
    if (!uiDirectory().exists(ids[0])) return 0;
    const DragData data{nodeOf(ids[0], ids[1]),
                        nodeOf(ids[2], ids[3]),
                        {limits[0], limits[1], limits[2], limits[3]},
                        id,
                        ids[4],
                        ids[5]};
    drags.dragDic[id] = std::make_shared<DragData>(data);
    UIEventListener::Get(*data.traggle).RegistOnPress(bind<&onPress>());
    return id;
  }

  static void UnregDrag(int32_t id) {
    // Ending comes first, while the id still leads to its entry. The press listener stays on the
    // trigger, but a later press finds no registration here and begin returns at once.
    if (id == drags.currentDragIdx) drags.end();
    drags.dragDic.erase(id);
  }

  static void StartDrag(int32_t fatherId, int32_t componentId) {
    const auto data = drags.triggeredBy(nodeOf(fatherId, componentId));
    // A node that triggers nothing restarts the active drag from where the pointer is now. If
    // there is none either, begin gets null and does nothing.
    begin(data ? data : drags.active());
  }

  static void onPress(SceneObject* node, bool pressed, int32_t) {
    if (pressed && drags.mayBegin()) begin(drags.triggeredBy(node));
  }

  // The pointer in the target's own space, so the result changes when the target moves as well as
  // when the finger does. step relies on this.
  static glm::ivec2 pointerIn(const Transform& target) {
    const Ref<Camera> camera = UICamera::mainCamera();
    const Vec2 place = target.toLocal(camera->screenToWorld(Vec3(drags.place(), 0)));
    // 11.995 becomes 12.005 and then 12, and -11.995 becomes -12. Truncation alone would give 11
    // and -11.
    return whole(place + glm::sign(place) * 0.01f);  // a whole unit that came out a hair short counts
  }

  static void begin(const std::shared_ptr<DragData>& data) {
    if (!data) return;
    if (!data->target) return drags.end();
    const Transform& target = data->target->transform();
    // Must come before pointerIn, which reads the place of the finger chosen here; otherwise the
    // start would be measured by the finger of the gesture before.
    drags.follow(*data);
    const glm::ivec2 pointer = pointerIn(target);
    beginTargetX = truncate(target.localPosition().x);
    beginTargetY = truncate(target.localPosition().y);
    drags.begin(*data, pointer, bind<&step>());
    // Only stores the starting place in lastMouseX and lastMouseY; the result isn't needed.
    drags.moveTo(pointer);
  }

  static void step() {
    const auto data = drags.active();
    // The entry can vanish during a drag, through Clear for instance, and so can the target.
    // Either way the loop stops here.
    if (!data || !data->target) return drags.end();
    Transform& target = data->target->transform();
    // The way still to go, not the way since the beginning. Say the drag began at local x 5 with
    // the target at 100, and the finger moves 12: the pointer reads 17, the way is 12 and the
    // target goes to 112. The pointer then reads 5 again, so the next way is 0. This holds for a
    // target that is neither scaled nor turned.
    const Vec2 pointer = pointerIn(target), way = pointer - Vec2(drags.beginX, drags.beginY);
    if (std::abs(way.x) < kStep && std::abs(way.y) < kStep) return;

    const Vec2 from = target.localPosition();
    Vec2 to = from + way;
    // Entries 0 and 2 limit x, 1 and 3 limit y. With {0, kFree, 200, kFree} an x of 230 becomes
    // 200 and y stays free. An axis is free only if both its limits are kFree. A rect of zeros
    // skips the loop, as it would otherwise pin the target to the origin.
    for (int axis = 0; axis < 2 && data->rect != Vec4(0); ++axis) {
      const float least = data->rect[axis], most = data->rect[axis + 2];
      if (least != kFree || most != kFree) to[axis] = to[axis] < least ? least : std::min(to[axis], most);
    }
    // Called before the target moves, but with lengths taken after the limits: pulled 30 with only
    // 12 left, x reports 12. The lengths carry no sign; the pointer's local place goes with them.
    if (data->offsetCallbackId != 0)
      CallBackManager::CallOnDragingNotification(data->offsetCallbackId, {std::abs(to.x - from.x), pointer.x},
                                                 {std::abs(to.y - from.y), pointer.y});
    target.setLocalPosition(Vec3(to, 0));
    report(data->callbackId);
  }
};

void describe(LuaClass<DragBridgeManager>& c) {
  using B = DragBridgeManager;
  c.name("luaBridge.manager.DragBridgeManager");
  c.fn("RegDrag", &B::RegDrag).fn("UnregDrag", &B::UnregDrag).fn("StartDrag", &B::StartDrag);
  // Clear doesn't stop a running drag itself; its next step finds no registration and ends it.
  c.fn("DoEndDragHandler", [] { B::drags.end(); }).fn("Clear", [] { B::drags.dragDic.clear(); });
  // step looks its data up by id in every frame, so replacing the active entry takes effect in the
  // middle of a drag.
  c.fn("UpdateDragDic", [](int32_t index, std::shared_ptr<DragData> data) { B::drags.dragDic[index] = data; });
  c.fn("EqualToZero", [](Vec4 vect) { return vect == Vec4(0); });
  B::drags.describeVariables(c);
  c.var("beginTargetX", &B::beginTargetX).var("beginTargetY", &B::beginTargetY);
}

// --- Turning a figure: a degree for each pixel sideways, which the scripts apply

struct RoleRotateData {
  Ref<SceneObject> traggle;
  int32_t idx = 0;

  static void describe(ClassOf<RoleRotateData>& c) {
    c.name("RoleRotateData").open("traggle", &RoleRotateData::traggle).open("idx", &RoleRotateData::idx);
  }
};

struct RoleRotateBridgeManager {
  static inline Gestures<RoleRotateData> turns;
  static inline float startAngle = 0;
  // The registration that the latest turn began with. step uses this instead of a lookup by id, so
  // changes to DragDic don't reach a running turn. It stays set after the turn has ended.
  static inline std::shared_ptr<RoleRotateData> curData;

  static int32_t RegDrag(int32_t traggleFatherId, int32_t traggleComponentId, float start) {
    const int32_t id = ++turns.idx;
    const Ref<SceneObject> trigger = nodeOf(traggleFatherId, traggleComponentId);
    turns.dragDic[id] = std::make_shared<RoleRotateData>(RoleRotateData{trigger, id});
    // All registrations share this one value, and onPress replaces it, so what is given here lasts
    // only until the next turn begins.
    startAngle = start;
    UIEventListener::Get(*trigger).RegistOnPress(bind<&onPress>());
    return id;
  }

  static void UnregDrag(int32_t id) {
    if (id == turns.currentDragIdx) turns.end();
    turns.dragDic.erase(id);
  }

  static void onPress(SceneObject* node, bool pressed, int32_t) {
    const auto data = pressed && turns.mayBegin() ? turns.triggeredBy(node) : nullptr;
    if (!data) return;
    curData = data;
    turns.follow(*data);
    turns.begin(*data, whole(turns.place()), bind<&step>());
    // Asked anew at each press, so a turn continues from the direction the scripts hold at that
    // moment.
    startAngle = CsCallLuaMgr::GetDirection(data->idx);
  }

  static void step() {
    const glm::ivec2 pointer = whole(turns.place());
    // Moving left raises the angle: from 90 degrees at x 400, a pointer at 370 gives 120 and one
    // at 430 gives 60. The sum isn't wrapped into a single turn. A purely vertical move counts as
    // a move too and sends the same angle again.
    if (curData && turns.moveTo(pointer))
      CsCallLuaMgr::RoleRotateMgrInstRotate(curData->idx, truncate(startAngle + float(turns.beginX - pointer.x)));
  }
};

void describe(LuaClass<RoleRotateBridgeManager>& c) {
  using B = RoleRotateBridgeManager;
  c.name("luaBridge.manager.RoleRotateBridgeManager");
  c.fn("RegDrag", &B::RegDrag).fn("UnregDrag", &B::UnregDrag).fn("DoEndDragHandler", [] { B::turns.end(); });
  B::turns.describeVariables(c);
  c.var("startAngle", &B::startAngle).var("curData", &B::curData);
}

// --- Turning a dial: the scripts are told how far the target has still to turn

struct RoundRotateData {
  Ref<SceneObject> traggle, target;
  float radius = 0;       // so many pixels are a quarter turn
  bool vertical = false;  // the pointer's y counts, not its x
  int32_t idx = 0;
  int32_t callbackId = 0, beginCallbackId = 0, endCallbackId = 0;

  static void describe(ClassOf<RoundRotateData>& c) {
    using D = RoundRotateData;
    c.name("RoundRotateData").open("traggle", &D::traggle).open("target", &D::target).open("radius", &D::radius);
    c.open("vertical", &D::vertical).open("idx", &D::idx).open("callbackId", &D::callbackId);
    c.open("beginCallbackId", &D::beginCallbackId).open("endCallbackId", &D::endCallbackId);
  }
};

struct RoundRotateBridgeManager {
  static inline Gestures<RoundRotateData> dials;
  // The target's turn about z, in degrees, when the dial began; the angles in step are added to
  // it.
  static inline float beginTargetRZ = 0;
  static inline std::shared_ptr<Float2DelegateVo> told;  // the latest report

  static int32_t RegDrag(int32_t traggleFatherId, int32_t traggleComponentId, int32_t targetFatherId,
                         int32_t targetComponentId, float radius, bool vertical, int32_t callbackId, int32_t onBegin,
                         int32_t onEnd) {
    const int32_t id = ++dials.idx;
    if (!uiDirectory().exists(traggleFatherId)) return 0;
    const Ref<SceneObject> trigger = nodeOf(traggleFatherId, traggleComponentId);
    const Ref<SceneObject> target = nodeOf(targetFatherId, targetComponentId);
    dials.dragDic[id] = std::make_shared<RoundRotateData>(
        RoundRotateData{trigger, target, radius, vertical, id, callbackId, onBegin, onEnd});
    // A dial listens for drags and not for presses, so touching the trigger without moving begins
    // nothing.
    UIEventListener::Get(*trigger).RegistOnDrag(bind<&onDrag>());
    return id;
  }

  // Other dials on the same trigger no longer begin either.
  static void UnregDrag(int32_t id) {
    // The bridge's own end and not that of dials, so that the script hears of it. It has to run
    // before the entry is erased, because it reads the end callback from there.
    if (id == dials.currentDragIdx) end();
    const auto data = dials.find(id);
    if (!data) throw OutOfRange("there is no dial " + std::to_string(id));
    if (data->traggle) UIEventListener::Get(*data->traggle).RemoveOnDrag(bind<&onDrag>());
    dials.dragDic.erase(id);
  }

  static void onDrag(SceneObject* node, Vec2, int32_t) {
    // Drag events keep coming while the finger moves. mayBegin turns them away as long as the
    // finger is held, so the starting angle and place are taken just once.
    const auto data = dials.mayBegin() ? dials.triggeredBy(node) : nullptr;
    if (!data || !data->target) return;
    // An earlier dial may still be active although its finger has lifted. Its script gets the end
    // callback before the new dial begins.
    if (dials.currentDragIdx != 0) end();
    beginTargetRZ = turnOf(*data);
    dials.follow(*data);
    dials.begin(*data, whole(dials.place()), bind<&step>());
    // Stores the starting place as the last one, so step reports nothing until the pointer has
    // really moved.
    dials.moveTo(whole(dials.place()));
    // A report of the dial before may still be waiting. A new object leaves its numbers alone and
    // lets this dial send its first report without waiting for it.
    told = std::make_shared<Float2DelegateVo>();
    report(data->beginCallbackId);
  }

  static float turnOf(const RoundRotateData& data) { return eulerFromQuat(data.target->transform().localRotation()).z; }

  // With a radius of 100, a way of 50 gives asin(0.5) = 30 degrees, 100 gives 90, 150 gives 90 +
  // 30 = 120, and 200 or more gives 180; -50 gives -30. The strict comparisons keep the argument
  // of asin below 1 and rule out a division by a radius of 0.
  static float angleFor(float way, float radius) {
    const float far = std::abs(way);
    const float angle = far < radius       ? std::asin(far / radius) * kRadiansToDegrees
                        : far < 2 * radius ? std::asin((far - radius) / radius) * kRadiansToDegrees + 90
                                           : 180;
    return way < 0 ? -angle : angle;
  }

  static void step() {
    const auto data = dials.active();
    if (!data || !data->target) return end();
    const glm::ivec2 pointer = whole(dials.place());
    // moveTo stands first so that the last place is recorded even for a dial without a callback.
    if (!dials.moveTo(pointer) || data->callbackId == 0) return;
    const float angle =
        angleFor(float(data->vertical ? pointer.y - dials.beginY : pointer.x - dials.beginX), data->radius);
    // What is told is the rest of the turn: begun at 10 degrees, with the pointer asking for 30
    // and the target now at 25, it is 30 + 10 - 25 = 15. The shared report is overwritten even
    // while it waits, so it arrives with the newest numbers.
    const float now = turnOf(*data);
    *told = {data->callbackId, angle + beginTargetRZ - now, now};
    // Scripts turn the target by each report, so only one waits for them at a time.
    if (told.use_count() == 1) CallBackManager::CallFloat2Delegate(data->callbackId, told);
  }

  static void end() {
    // Looked up before dials.end() sets the id to 0. With no active dial nobody is told, so
    // calling this twice sends one callback.
    if (const auto data = dials.active()) report(data->endCallbackId);
    dials.end();
  }
};

void describe(LuaClass<RoundRotateBridgeManager>& c) {
  using B = RoundRotateBridgeManager;
  c.name("luaBridge.manager.RoundRotateBridgeManager");
  c.fn("RegDrag", &B::RegDrag).fn("UnregDrag", &B::UnregDrag).fn("DoEndDragHandler", &B::end);
  // Dials dropped this way send no end callback, since the next step finds no registration to read
  // it from.
  c.fn("Clear", [] { B::dials.dragDic.clear(); });
  c.fn("UpdateDragDic", [](int32_t index, std::shared_ptr<RoundRotateData> data) { B::dials.dragDic[index] = data; });
  B::dials.describeVariables(c);
  c.var("beginTargetRZ", &B::beginTargetRZ);
}

}  // namespace

void bindGestureBridges(LuaState& lua) {
  bindLua<DragBridgeManager>(lua);
  bindLua<RoleRotateBridgeManager>(lua);
  bindLua<RoundRotateBridgeManager>(lua);
}

}  // namespace client
