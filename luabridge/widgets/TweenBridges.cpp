// The tweens of a view, and starting one on any node in one call.
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/base/geometry.h"
#include "ui/tweens/TweenKinds.h"
#include "ui/views/PrefabBinder.h"

namespace client {

namespace {

// The node to begin a tween on; without one nothing happens.
SceneObject* nodeOf(int32_t fatherId, int32_t componentId) {
  // Any id below 1 means the root, which is asked for without requiring the interface first. From
  // 1 on the interface is required before the part is looked up.
  if (componentId < 1) return uiDirectory().root(fatherId);
  requireInterface(fatherId);
  return uiDirectory().node(fatherId, componentId);
}

// One that has just begun plays from the script's value, not from the node's.
template <class V>
void setOff(TweenOf<V>& tween, V from, V to, float delay) {
  // This has to run after Begin, which makes the tween and is given only the target. Both ends are
  // written here, so what scripts read back is exactly what they passed.
  tween.from = from;
  tween.to = to;
  tween.delay = delay;
}

template <class T>
void beginVector(int32_t fatherId, int32_t componentId, float duration, float fromX, float fromY, float fromZ,
                 float toX, float toY, float toZ, float delay) {
  SceneObject* node = nodeOf(fatherId, componentId);
  const Vec3 from(fromX, fromY, fromZ), to(toX, toY, toZ);
  // Begin needs a node to work on, so a missing one ends the call before any tween is made.
  if (!node) return;
  // TweenRotation begins with a quaternion, but its ends are stored as the script's angles. That
  // keeps a turn from 0 to 360 degrees distinct, although as a quaternion 360 degrees is the same
  // orientation as 0.
  if constexpr (std::is_same_v<T, TweenRotation>)
    setOff(T::Begin(*node, duration, quatFromEuler(to)), from, to, delay);
  else
    setOff(T::Begin(*node, duration, to), from, to, delay);
}

// Scripts give a vector as three numbers.
template <class T, class Bridge>
void vectorEnds(LuaClass<Bridge>& c) {
  // Reading gives the whole vector back, while the setters below take its three numbers one by
  // one.
  c.fn("GetFrom", [](Ui<T> t) { return t->from; }).fn("GetTo", [](Ui<T> t) { return t->to; });
  c.fn("SetFrom", [](Ui<T> t, float x, float y, float z) { t->from = {x, y, z}; });
  c.fn("SetTo", [](Ui<T> t, float x, float y, float z) { t->to = {x, y, z}; });
  // Scripts pass ten arguments: two ids, the duration, three numbers for each end and the delay.
  c.fn("Begin", &beginVector<T>);
}

template <class T>
void setVector(Ui<T> t, float x, float y, float z) {
  t->setValue({x, y, z});
}

// What all kinds but the rotation have.
template <class T, class Bridge>
Widgets<T> kind(LuaClass<Bridge>& c, const char* name) {
  // Names the bridge, adds the common members and returns the helper, so that each kind can go on
  // adding its own. A caller must not name the bridge again.
  c.name(name);
  Widgets<T> w(c);
  w.fn("SetStartToCurrentValue", &T::SetStartToCurrentValue).fn("SetEndToCurrentValue", &T::SetEndToCurrentValue);
  return w.fn("GetValue", &T::value);
}

struct UITweenerBridge {};
void describe(LuaClass<UITweenerBridge>& c) {
  using T = UITweener;
  c.name("luaBridge.UIBridge.UITweenerBridge");
  Widgets<T> w(c);
  w.rw("delay", &T::delay).rw("duration", &T::duration).rw("tweenGroup", &T::tweenGroup);
  w.rw("GetMethod", "SetMethod", &T::method);
  c.fn("tweenStyleSet", [](Ui<T> t, eUITweenerStyle style) { t->style = style; });
  // The direction may be left out, and the tween then plays forward.
  c.fn("Play", [](Ui<T> t, Opt<bool, true> forward) { t->Play(forward); });
  w.fn("PlayForward", &T::PlayForward).fn("PlayReverse", &T::PlayReverse).fn("ResetToBeginning", &T::ResetToBeginning);
  w.fn("SetStartToCurrentValue", &T::SetStartToCurrentValue).fn("SetEndToCurrentValue", &T::SetEndToCurrentValue);
  w.events("AddEventHandler", "RemoveEventHandler", &T::onFinished);
}

struct TweenAlphaBridge {};
void describe(LuaClass<TweenAlphaBridge>& c) {
  using T = TweenAlpha;
  auto w = kind<T>(c, "luaBridge.UIBridge.TweenAlphaBridge");
  w.rw("GetFrom", "SetFrom", &T::from).rw("GetTo", "SetTo", &T::to);
  // SetAlpha and SetValue lead to the same setter, and GetAlpha reads the same value as the
  // GetValue that kind has added.
  w.rw("GetAlpha", "SetAlpha", &T::value, &T::setValue).fn("SetValue", &T::setValue);
  c.fn("Begin", [](int32_t fatherId, int32_t componentId, float duration, float from, float to, float delay) {
    // Begin gets only the target, and setOff then puts in the start and the delay.
    if (SceneObject* node = nodeOf(fatherId, componentId)) setOff(T::Begin(*node, duration, to), from, to, delay);
  });
}

struct TweenColorBridge {};
void describe(LuaClass<TweenColorBridge>& c) {
  using T = TweenColor;
  kind<T>(c, "luaBridge.UIBridge.TweenColorBridge").fn("GetSelfColor", &T::value);
  c.fn("GetColorFrom", [](Ui<T> t) { return t->from; }).fn("SetColorFrom", [](Ui<T> t, ColorArray v) { t->from = v; });
  c.fn("GetColorTo", [](Ui<T> t) { return t->to; }).fn("SetColorTo", [](Ui<T> t, ColorArray v) { t->to = v; });
  // Two script names for the same setter, so a change here affects both.
  for (const char* name : {"SetValue", "SetSelfColor"}) c.fn(name, [](Ui<T> t, ColorArray v) { t->setValue(v); });
  c.fn("Begin", [](int32_t fatherId, int32_t componentId, float duration, ColorArray from, ColorArray to, float delay) {
    // Color is named outright because the ends arrive as ColorArray. Left to deduction, V would be
    // Color from the tween and ColorArray from the ends, and the call wouldn't compile.
    if (SceneObject* node = nodeOf(fatherId, componentId))
      setOff<Color>(T::Begin(*node, duration, to), from, to, delay);
  });
}

struct TweenHeightBridge {};
void describe(LuaClass<TweenHeightBridge>& c) {
  using T = TweenHeight;
  // This bridge has no Begin, so scripts can adjust a height tween that exists but can't start one
  // on a node through it.
  auto w = kind<T>(c, "luaBridge.UIBridge.TweenHeightBridge");
  w.rw("GetFrom", "SetFrom", &T::from).rw("GetTo", "SetTo", &T::to).fn("SetValue", &T::setValue);
  w.rw("GetUpdateTable", "SetUpdateTable", &T::updateTable);
}

struct TweenPositionBridge {};
void describe(LuaClass<TweenPositionBridge>& c) {
  using T = TweenPosition;
  auto w = kind<T>(c, "luaBridge.UIBridge.TweenPositionBridge");
  vectorEnds<T>(c);
  // GetPosition reads the same value as GetValue, and awake lets scripts run the tween's onCreated
  // by hand.
  w.fn("GetPosition", &T::value).rw("GetWorldSpace", "SetWorldSpace", &T::worldSpace).fn("awake", &T::onCreated);
  c.fn("SetValue", &setVector<T>).fn("SetPosition", &setVector<T>);
}

struct TweenRotationBridge {};
void describe(LuaClass<TweenRotationBridge>& c) {
  c.name("luaBridge.UIBridge.TweenRotationBridge");
  // Without kind there is no GetValue here and no taking over of the current value as an end.
  // Scripts get the ends and Begin, and find the calls for the current value in UITweenerBridge.
  vectorEnds<TweenRotation>(c);
}

struct TweenScaleBridge {};
void describe(LuaClass<TweenScaleBridge>& c) {
  using T = TweenScale;
  auto w = kind<T>(c, "luaBridge.UIBridge.TweenScaleBridge");
  vectorEnds<T>(c);
  w.fn("GetScale", &T::value).rw("GetUpdateTableState", "SetUpdateTableState", &T::updateTable);
  // Of the tween bridges only this one lets scripts set the factor.
  w.fn("SetTweenFactor", &T::setTweenFactor);
  c.fn("SetValue", &setVector<T>).fn("SetScale", &setVector<T>);
}

struct TweenCallbackBridge {};
void describe(LuaClass<TweenCallbackBridge>& c) {
  c.name("luaBridge.UIBridge.TweenCallbackBridge");
  c.fn("SetOnUpdate", [](int32_t fatherId, int32_t componentId, int32_t callId) {
    // The component id serves twice: it finds the tween here and then goes on to SetLuaOnUpdate
    // together with the callback id.
    const Ref<TweenCallback> tween = PrefabBinderGlobal::GetComponent<TweenCallback>(fatherId, componentId);
    tween->SetLuaOnUpdate(componentId, callId);
  });
}

}  // namespace

// UITweenerBridge holds what is common to the tweens, such as delay, duration and playing. The
// bridges after it add only what belongs to one kind, so scripts use both for the same tween.
void bindTweenBridges(LuaState& lua) {
  bindLua<UITweenerBridge>(lua);
  bindLua<TweenAlphaBridge>(lua);
  bindLua<TweenColorBridge>(lua);
  bindLua<TweenHeightBridge>(lua);
  bindLua<TweenPositionBridge>(lua);
  bindLua<TweenRotationBridge>(lua);
  bindLua<TweenScaleBridge>(lua);
  bindLua<TweenCallbackBridge>(lua);
}

}  // namespace client
