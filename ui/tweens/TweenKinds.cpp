/*
 * Holds the kinds of tween, most of which move one property of an object between `from` and `to`.
 * A Begin gets its tween from UITweener and sets the ends; after that OnUpdate receives a factor,
 * mixes the ends by it and writes the result to the component. Most kinds read and write their
 * property through value and setValue, so settings which these two go by must be made before the
 * ends are set.
 */
#include "ui/tweens/TweenKinds.h"

#include "core/Classes.h"
#include "engine/lua/CallBackManager.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/base/rounding.h"
#include "platform/base/value.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/light.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/media/audio_source.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/lists/UITable.h"
#include "ui/sprites/UISprite.h"

#define TWEENING "Varnel.CommonSystem.UICommon.Tweening."

namespace client {

namespace {

// Exactly `to` at 1; beyond 0..1 it overshoots.
template <class V>
V between(V from, V to, float factor) {
  return from * (1 - factor) + to * factor;
}
// Halves go to the even neighbour: from 0 to 5 at 0.5 is 2.5 and gives 2, from 0 to 7 is 3.5 and
// gives 4. The explicit `<float>` is needed, as a plain call with integers would pick this
// overload again and never end.
int32_t between(int32_t from, int32_t to, float factor) { return roundHalfEven(between<float>(from, to, factor)); }

// Most kinds call their value by a name of their own, too.
template <class T>
ClassOf<T>& describeKind(ClassOf<T>& c, const char* name, const char* valueName = nullptr) {
  // The names all lead to the same getter and setter, so a write through one of them reaches the
  // component at once. A kind without a name of its own leaves `valueName` null, which the loop
  // skips.
  c.name(name).template base<UITweener>().fn("Begin", &T::Begin);
  c.msg("SetCurrentValueToStart", &T::SetCurrentValueToStart).msg("SetCurrentValueToEnd", &T::SetCurrentValueToEnd);
  for (const char* each : {"value", "Value", valueName})
    if (each) c.open(each, &T::value, &T::setValue);
  return c.open("from", &T::from).open("to", &T::to);
}

// What gives an object that is no widget its colour: its sprite, or its renderer's own material.
Object* paintOf(const SceneObject& object) {
  if (auto* sprite = object.get<SpriteRenderer>()) return sprite;
  auto* renderer = object.get<Renderer>();
  return renderer ? renderer->material() : nullptr;
}

// The order of the tests has to match setColorOf, or a target could be read in one place and
// written in another. A target of none of these kinds reads as black.
Color colorOf(Object* target) {
  if (auto* widget = as<UIWidget>(target)) return widget->color();
  if (auto* sprite = as<SpriteRenderer>(target)) return sprite->color;
  if (auto* material = as<Material>(target)) return material->color();
  if (auto* light = as<Light>(target)) return light->color;
  return Color::black();
}

void setColorOf(Object* target, Color color) {
  if (auto* widget = as<UIWidget>(target)) {
    widget->setColor(color);
  } else if (auto* sprite = as<SpriteRenderer>(target)) {
    sprite->color = color;
  } else if (auto* material = as<Material>(target)) {
    material->setColor(color);
  } else if (auto* light = as<Light>(target)) {
    light->color = color;
    // A light that is nearly black is switched off, and comes back on when it brightens: 0.003 in
    // each channel adds up to 0.009 and is off, 0.01 in each gives 0.03 and is on. Alpha plays no
    // part.
    light->setEnabled(color.r + color.g + color.b > 0.01f);
  }
}

}  // namespace

// --- Alpha and colour

void TweenAlpha::describe(ClassOf<TweenAlpha>& c) { describeKind(c, TWEENING "TweenAlpha", "Alpha"); }

TweenAlpha& TweenAlpha::Begin(SceneObject& go, float duration, float alpha, float delay) {
  auto& tween = UITweener::Begin<TweenAlpha>(go, duration, delay);
  tween.runTo(alpha);
  return tween;
}

Object* TweenAlpha::target() const {
  // The search runs once, at the first use, and its outcome is kept even when it found nothing, so
  // a component added later goes unnoticed. The object's own rect comes before its sprite or
  // material, and a rect among its children is the last resort.
  if (!std::exchange(mCached, true)) {
    mTarget = object().get<UIRect>();
    if (!mTarget) mTarget = paintOf(object());
    if (!mTarget) mTarget = object().getInChildren<UIRect>(true);
  }
  return mTarget.get();
}

float TweenAlpha::value() const {
  const auto* rect = as<UIRect>(target());
  return rect ? rect->GetAlpha() : colorOf(target()).a;
}

void TweenAlpha::setValue(float alpha) {
  if (auto* rect = as<UIRect>(target())) return rect->SetAlpha(alpha);
  // The colour is read back at each step, so that red, green and blue stay as they are now, even
  // if something else changes them meanwhile.
  Color color = colorOf(target());
  color.a = alpha;
  setColorOf(target(), color);
}

void TweenAlpha::OnUpdate(float factor, bool) { setValue(lerp(from, to, factor)); }

void TweenColor::describe(ClassOf<TweenColor>& c) { describeKind(c, TWEENING "TweenColor", "selfColor"); }

TweenColor& TweenColor::Begin(SceneObject& go, float duration, Color color) {
  auto& tween = UITweener::Begin<TweenColor>(go, duration);
  tween.runTo(color);
  return tween;
}

// Searched once, as in TweenAlpha, but for widgets in place of rects, and with a light tried
// before the children.
Object* TweenColor::target() const {
  if (!std::exchange(mCached, true)) {
    mTarget = object().get<UIWidget>();
    if (!mTarget) mTarget = paintOf(object());
    if (!mTarget) mTarget = object().get<Light>();
    if (!mTarget) mTarget = object().getInChildren<UIWidget>(true);
  }
  return mTarget.get();
}

Color TweenColor::value() const { return colorOf(target()); }
void TweenColor::setValue(Color color) { setColorOf(target(), color); }
void TweenColor::OnUpdate(float factor, bool) { setValue(lerp(from, to, factor)); }

// --- Size

template <class V>
void TweenOfSize<V>::OnUpdate(float factor, bool) {
  this->setValue(between(this->from, this->to, factor));
  // The table is laid out again after each step, as the new size can shift its other entries. With
  // no table above the object the flag is cleared, which spares later steps the search until it is
  // set again.
  if (!updateTable) return;
  if (auto* table = this->object().template getInParent<UITable>(true))
    table->Reposition();
  else
    updateTable = false;
}
// The template's body stands in this file, so each value type in use needs its instance here; a
// kind with another type would fail to link.
template class TweenOfSize<int32_t>;
template class TweenOfSize<Vec3>;

void TweenWidth::describe(ClassOf<TweenWidth>& c) {
  describeKind(c, TWEENING "TweenWidth", "Width").open("updateTable", &TweenWidth::updateTable);
}

TweenWidth& TweenWidth::Begin(UIWidget& widget, float duration, int32_t width) {
  auto& tween = UITweener::Begin<TweenWidth>(widget.object(), duration);
  tween.runTo(width);
  return tween;
}

int32_t TweenWidth::value() const {
  const auto* widget = object().get<UIWidget>();
  return widget ? widget->width() : 0;
}

void TweenWidth::setValue(int32_t width) {
  if (auto* widget = object().get<UIWidget>()) widget->setWidth(width);
}

void TweenHeight::describe(ClassOf<TweenHeight>& c) {
  describeKind(c, TWEENING "TweenHeight", "Height").open("updateTable", &TweenHeight::updateTable);
}

TweenHeight& TweenHeight::Begin(UIWidget& widget, float duration, int32_t height) {
  auto& tween = UITweener::Begin<TweenHeight>(widget.object(), duration);
  tween.runTo(height);
  return tween;
}

int32_t TweenHeight::value() const {
  const auto* widget = object().get<UIWidget>();
  return widget ? widget->height() : 0;
}

void TweenHeight::setValue(int32_t height) {
  if (auto* widget = object().get<UIWidget>()) widget->setHeight(height);
}

void TweenScale::describe(ClassOf<TweenScale>& c) {
  describeKind(c, TWEENING "TweenScale", "Scale").open("updateTable", &TweenScale::updateTable);
}

TweenScale& TweenScale::Begin(SceneObject& go, float duration, Vec3 scale) {
  auto& tween = UITweener::Begin<TweenScale>(go, duration);
  tween.runTo(scale);
  return tween;
}

Vec3 TweenScale::value() const { return transform().localScale(); }
void TweenScale::setValue(Vec3 scale) { transform().setLocalScale(scale); }

// --- Place and turn

void TweenOfPlace::onCreated() { mRect = object().get<UIRect>(); }

Vec3 TweenOfPlace::value() const { return worldSpace ? transform().position() : transform().localPosition(); }

void TweenOfPlace::setValue(Vec3 position) {
  if (worldSpace) return transform().setPosition(position);
  if (!mRect || !mRect->isAnchored()) return transform().setLocalPosition(position);
  // An anchored rect is moved by the distance still missing instead of being placed: from local x
  // 10 to 25 it moves by 15. Only x and y are passed on, so z stays out of it.
  const Vec3 way = position - transform().localPosition();
  PlumeMath::MoveRect(*mRect, way.x, way.y);
}

void TweenPosition::describe(ClassOf<TweenPosition>& c) {
  describeKind(c, TWEENING "TweenPosition", "position").open("worldSpace", &TweenPosition::worldSpace);
  c.fn("BeginWorldSpace", &TweenPosition::BeginWorldSpace);
}

TweenPosition& TweenPosition::Begin(SceneObject& go, float duration, Vec3 pos) {
  auto& tween = UITweener::Begin<TweenPosition>(go, duration);
  tween.runTo(pos);
  return tween;
}

TweenPosition& TweenPosition::BeginWorldSpace(SceneObject& go, float duration, Vec3 pos, bool worldSpace) {
  auto& tween = UITweener::Begin<TweenPosition>(go, duration);
  // Has to come before runTo, since value and setValue choose their space by it.
  tween.worldSpace = worldSpace;
  tween.runTo(pos);
  return tween;
}

void TweenPosition::OnUpdate(float factor, bool) { setValue(between(from, to, factor)); }

void TweenBezier::describe(ClassOf<TweenBezier>& c) {
  describeKind(c, "PlumeExtend.Tween.TweenBezier").fn("BeginWorldSpace", &TweenBezier::BeginWorldSpace);
  c.open("controlPoint", &TweenBezier::controlPoint).open("worldSpace", &TweenBezier::worldSpace);
}

void TweenBezier::OnUpdate(float factor, bool) {
  // Mixes the two legs first and then the results, which makes a quadratic curve. It starts at
  // `from` and ends at `to`, but is only drawn towards the control point: from 0 over 10 back to
  // 0, the middle is at 5.
  setValue(between(between(from, controlPoint, factor), between(controlPoint, to, factor), factor));
}

void TweenRotation::describe(ClassOf<TweenRotation>& c) {
  describeKind(c, TWEENING "TweenRotation", "rotation").open("quaternionLerp", &TweenRotation::quaternionLerp);
}

TweenRotation& TweenRotation::Begin(SceneObject& go, float duration, const Quat& rotation) {
  auto& tween = UITweener::Begin<TweenRotation>(go, duration);
  tween.runTo(eulerFromQuat(rotation));
  return tween;
}

// One rotation has many sets of angles, so what is read here can differ from what was last
// written.
Vec3 TweenRotation::value() const { return eulerFromQuat(transform().localRotation()); }
void TweenRotation::setValue(Vec3 degrees) { transform().setLocalRotation(quatFromEuler(degrees)); }

void TweenRotation::OnUpdate(float factor, bool) {
  // Mixed as angles, a tween from 0 to 360 passes 180 half way and makes a full turn. As
  // quaternions both ends are the same orientation, so no such turn can come out.
  if (quaternionLerp)
    transform().setLocalRotation(slerp(quatFromEuler(from), quatFromEuler(to), factor));
  else
    setValue(lerp(from, to, factor));
}

void TweenTransform::describe(ClassOf<TweenTransform>& c) {
  c.name(TWEENING "TweenTransform").base<UITweener>();
  c.open("from", &TweenTransform::from).open("to", &TweenTransform::to);
  c.open("parentWhenFinished", &TweenTransform::parentWhenFinished);
  FOR_SCRIPTS(Begin, BeginNoFrom);
}

TweenTransform& TweenTransform::Begin(SceneObject& go, float duration, Transform* from, Transform* to) {
  auto& tween = UITweener::Begin<TweenTransform>(go, duration);
  tween.from = from;
  tween.to = to;
  // A tween that has run before still holds its old starting pose; cleared, it takes the present
  // one at its next step.
  tween.mFirst.reset();
  tween.endIfInstant();
  return tween;
}

// Position and rotation are those in the world, the scale is the local one; OnUpdate writes them
// back in the same way.
TweenTransform::Pose TweenTransform::poseOf(const Transform& t) { return {t.position(), t.localScale(), t.rotation()}; }

void TweenTransform::OnUpdate(float factor, bool isFinished) {
  if (!to) return;
  Transform& own = transform();
  // Kept from the first step on, because each step changes the object's own pose and mixing from
  // that would add up. The poses of `from` and `to` are read anew each time, so the tween follows
  // them if they move.
  if (!mFirst) mFirst = poseOf(own);
  const Pose start = from ? poseOf(*from) : *mFirst, end = poseOf(*to);
  own.setPosition(between(start.position, end.position, factor));
  own.setLocalScale(between(start.scale, end.scale, factor));
  own.setRotation(slerp(start.rotation, end.rotation, factor));
  // Comes after the final pose is set, and keeps it in the world although the parent changes.
  if (parentWhenFinished && isFinished) own.setParent(to.get(), Transform::Keep::World);
}

// --- Fill, camera, volume

void TweenFill::describe(ClassOf<TweenFill>& c) { describeKind(c, TWEENING "TweenFill"); }

TweenFill& TweenFill::Begin(SceneObject& go, float duration, float fill) {
  auto& tween = UITweener::Begin<TweenFill>(go, duration);
  tween.runTo(fill);
  return tween;
}

float TweenFill::value() const {
  const auto* sprite = object().get<UISprite>();
  return sprite ? sprite->fillAmount() : 0;
}

void TweenFill::setValue(float fill) {
  if (auto* sprite = object().get<UISprite>()) sprite->setFillAmount(fill);
}

void TweenFill::OnUpdate(float factor, bool) { setValue(lerp(from, to, factor)); }

float TweenOfCamera::value() const {
  // `m_number` is a pointer to a member of Camera, so the field of view and the orthographic size
  // share this code and differ only in what their constructors pass.
  const auto* camera = object().get<Camera>();
  return camera ? camera->*m_number : 0;
}

void TweenOfCamera::setValue(float value) {
  if (auto* camera = object().get<Camera>()) camera->*m_number = value;
}

void TweenOfCamera::OnUpdate(float factor, bool) { setValue(between(from, to, factor)); }

TweenFOV::TweenFOV() : TweenOfCamera(&Camera::fieldOfView, 45) {}
void TweenFOV::describe(ClassOf<TweenFOV>& c) { describeKind(c, TWEENING "TweenFOV"); }

TweenFOV& TweenFOV::Begin(SceneObject& go, float duration, float to) {
  auto& tween = UITweener::Begin<TweenFOV>(go, duration);
  tween.runTo(to);
  return tween;
}

TweenOrthoSize::TweenOrthoSize() : TweenOfCamera(&Camera::orthographicSize, 1) {}
void TweenOrthoSize::describe(ClassOf<TweenOrthoSize>& c) { describeKind(c, TWEENING "TweenOrthoSize"); }

TweenOrthoSize& TweenOrthoSize::Begin(SceneObject& go, float duration, float to) {
  auto& tween = UITweener::Begin<TweenOrthoSize>(go, duration);
  tween.runTo(to);
  return tween;
}

void TweenVolume::describe(ClassOf<TweenVolume>& c) { describeKind(c, TWEENING "TweenVolume"); }

TweenVolume& TweenVolume::Begin(SceneObject& go, float duration, float targetVolume) {
  auto& tween = UITweener::Begin<TweenVolume>(go, duration);
  // The present volume is taken as the start before the source is set going. Only a target above 0
  // starts it; a fade to silence leaves a stopped source stopped.
  tween.from = tween.value();
  tween.to = targetVolume;
  if (AudioSource* source = tween.audioSource(); source && targetVolume > 0) {
    source->setEnabled(true);
    source->play();
  }
  return tween;
}

AudioSource* TweenVolume::audioSource() {
  auto* source = object().get<AudioSource>();
  // Beginning, stepping and setting come through here, so a missing source is logged and the tween
  // switches itself off. value looks for the source by itself, and quietly gives 0.
  if (!source) {
    logError("TweenVolume needs an audio source to work with: " + name());
    setEnabled(false);
  }
  return source;
}

float TweenVolume::value() const {
  const auto* source = object().get<AudioSource>();
  return source ? source->volume : 0;
}

void TweenVolume::setValue(float volume) {
  if (AudioSource* source = audioSource()) source->volume = volume;
}

void TweenVolume::OnUpdate(float factor, bool) {
  AudioSource* source = audioSource();
  if (!source) return;
  source->volume = between(from, to, factor);
  // Silence switches the source off: fading from 0.5 to 0, the volume at factor 0.99 is 0.005 and
  // the source is disabled. setValue changes the volume alone.
  source->setEnabled(source->volume > 0.01f);
}

// --- TweenCallback

void TweenCallback::describe(ClassOf<TweenCallback>& c) {
  using T = TweenCallback;
  c.name("PlumeExtend.Tween.TweenCallback").base<UITweener>();
  // OnUpdate doesn't read these ends; a listener finds them on the tween it is handed, and mixes
  // those it needs by the factor.
  c.open("from", &T::from).open("to", &T::to).open("fromVec", &T::fromVec).open("toVec", &T::toVec);
  c.open("fromInt", &T::fromInt).open("toInt", &T::toInt).open("fromColor", &T::fromColor).open("toColor", &T::toColor);
  c.open("fromDouble", &T::fromDouble).open("toDouble", &T::toDouble);
  FOR_SCRIPTS(Get, paramData);
}

TweenCallback& TweenCallback::Get(SceneObject& go) { return go.findOrAdd<TweenCallback>(); }

void TweenCallback::SetLuaOnUpdate(int32_t componentId, int32_t callId) {
  // The record is made once and then changed in place, so calls that already hold it see the new
  // ids. A negative `callId` becomes 0, which OnUpdate takes as no callback.
  if (!luaOnUpdate) luaOnUpdate = std::make_shared<FloatDelegateVo>();
  *luaOnUpdate = {std::max(callId, 0), componentId, luaOnUpdate->value1};
}

void TweenCallback::OnUpdate(float factor, bool isFinished) {
  // The listener is called through a copy, so it may replace or clear `onStep` while it runs. The
  // script callback is looked at only afterwards, so an id that the listener sets counts for this
  // same step.
  if (const auto listener = onStep) listener(*this, factor, isFinished);
  if (!luaOnUpdate || luaOnUpdate->callbackId == 0) return;
  luaOnUpdate->value1 = factor;  // steps that still wait for the scripts tell the latest, too, and go by the latest id
  CallBackManager::CallFloatDelegate(luaOnUpdate->callbackId, luaOnUpdate);
}

}  // namespace client
