// The tweens of one value: each moves it from `from` to `to`. Begin starts one from the value that is there.
//
//   TweenScale::Begin(icon, 0.15f, Vec3(1.2f)).method = eUITweenerMethod::eEaseOut;
//   "TweenPosition": {"from": [-400, 0, 0], "to": [0, 0, 0], "duration": 0.3, "method": "eEaseOut"}   // in a view
//
// One whose object has nothing to move does nothing.
#pragma once

#include <optional>

#include "platform/base/value.h"
#include "ui/tweens/UITweener.h"

namespace platform {
class AudioSource;
class Camera;
}  // namespace platform

namespace client {

class UIRect;
class UIWidget;

template <class V>
class TweenOf : public UITweener {
 public:
  V from, to;

  // What the object shows.
  virtual V value() const = 0;
  virtual void setValue(V value) = 0;

  void SetStartToCurrentValue() override { from = value(); }
  void SetEndToCurrentValue() override { to = value(); }
  void SetCurrentValueToStart() { setValue(from); }
  void SetCurrentValueToEnd() { setValue(to); }

 protected:
  explicit TweenOf(V both) : from(both), to(both) {}
  void runTo(V end) {
    from = value();
    to = end;
    endIfInstant();
  }
};

// Where these tweens take their object, which shows `now`: to the end of the running one, or nowhere. None while one of
// them never ends.
template <class T, class V>
std::optional<V> headingOf(const std::vector<T*>& tweens, V now) {
  for (const T* tween : tweens) {
    if (!tween->enabled()) continue;
    if (tween->style != eUITweenerStyle::eOnce) return std::nullopt;
    now = tween->direction() == eDirection::eForward ? tween->to : tween->from;
  }
  return now;
}

// Of the object's widget or panel, else its sprite or material, else the first widget or panel below it.
class TweenAlpha : public TweenOf<float> {
 public:
  TweenAlpha() : TweenOf(1) {}
  static TweenAlpha& Begin(SceneObject& go, float duration, float alpha, float delay = 0);
  float value() const override;
  void setValue(float alpha) override;
  static void describe(ClassOf<TweenAlpha>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
  Object* target() const;
  mutable Ref<Object> mTarget;
  mutable bool mCached = false;
};

// Of the object's widget, else its sprite, material or light, else the first widget below it. A black light is off.
class TweenColor : public TweenOf<Color> {
 public:
  TweenColor() : TweenOf(Color::white()) {}
  static TweenColor& Begin(SceneObject& go, float duration, Color color);
  Color value() const override;
  void setValue(Color color) override;
  static void describe(ClassOf<TweenColor>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
  Object* target() const;
  mutable Ref<Object> mTarget;
  mutable bool mCached = false;
};

// Base of the tweens that change how much room their object takes.
template <class V>
class TweenOfSize : public TweenOf<V> {
 public:
  bool updateTable = false;  // the table above it is laid out anew at every step

 protected:
  using TweenOf<V>::TweenOf;
  void OnUpdate(float factor, bool isFinished) override;
};

class TweenWidth : public TweenOfSize<int32_t> {
 public:
  TweenWidth() : TweenOfSize(100) {}
  static TweenWidth& Begin(UIWidget& widget, float duration, int32_t width);
  int32_t value() const override;
  void setValue(int32_t width) override;
  static void describe(ClassOf<TweenWidth>& c);
};

class TweenHeight : public TweenOfSize<int32_t> {
 public:
  TweenHeight() : TweenOfSize(100) {}
  static TweenHeight& Begin(UIWidget& widget, float duration, int32_t height);
  int32_t value() const override;
  void setValue(int32_t height) override;
  static void describe(ClassOf<TweenHeight>& c);
};

class TweenScale : public TweenOfSize<Vec3> {
 public:
  TweenScale() : TweenOfSize(Vec3(1)) {}
  static TweenScale& Begin(SceneObject& go, float duration, Vec3 scale);
  Vec3 value() const override;
  void setValue(Vec3 scale) override;
  static void describe(ClassOf<TweenScale>& c);
};

// Base of the tweens that move their object. An anchored one moves by whole pixels, and its anchors with it.
class TweenOfPlace : public TweenOf<Vec3> {
 public:
  bool worldSpace = false;
  Vec3 value() const override;
  void setValue(Vec3 position) override;
  void onCreated() override;  // looks for the object's rectangle

 protected:
  TweenOfPlace() : TweenOf(Vec3(0)) {}

 private:
  Ref<UIRect> mRect;
};

class TweenPosition : public TweenOfPlace {
 public:
  static TweenPosition& Begin(SceneObject& go, float duration, Vec3 pos);
  static TweenPosition& BeginWorldSpace(SceneObject& go, float duration, Vec3 pos, bool worldSpace);
  static void describe(ClassOf<TweenPosition>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
};

// On a curve that bends towards the control point.
class TweenBezier : public TweenOfPlace {
 public:
  Vec3 controlPoint;
  // Without a control point the way is straight: these start the object's TweenPosition.
  static TweenPosition& Begin(SceneObject& go, float duration, Vec3 pos) {
    return TweenPosition::Begin(go, duration, pos);
  }
  static TweenPosition& BeginWorldSpace(SceneObject& go, float duration, Vec3 pos, bool worldSpace) {
    return TweenPosition::BeginWorldSpace(go, duration, pos, worldSpace);
  }
  static void describe(ClassOf<TweenBezier>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
};

// The local rotation, as Euler angles in degrees.
class TweenRotation : public TweenOf<Vec3> {
 public:
  bool quaternionLerp = false;  // the shortest way, instead of each angle by itself
  TweenRotation() : TweenOf(Vec3(0)) {}
  static TweenRotation& Begin(SceneObject& go, float duration, const Quat& rotation);
  Vec3 value() const override;
  void setValue(Vec3 degrees) override;
  static void describe(ClassOf<TweenRotation>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
};

// The fill amount of the object's sprite.
class TweenFill : public TweenOf<float> {
 public:
  TweenFill() : TweenOf(1) {}
  static TweenFill& Begin(SceneObject& go, float duration, float fill);
  float value() const override;
  void setValue(float fill) override;
  static void describe(ClassOf<TweenFill>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
};

// Base of the tweens of a number of the object's camera.
class TweenOfCamera : public TweenOf<float> {
 public:
  float value() const override;
  void setValue(float value) override;

 protected:
  TweenOfCamera(float Camera::* number, float both) : TweenOf(both), m_number(number) {}
  void OnUpdate(float factor, bool isFinished) override;

 private:
  float Camera::* m_number;
};

class TweenFOV : public TweenOfCamera {
 public:
  TweenFOV();
  static TweenFOV& Begin(SceneObject& go, float duration, float to);
  static void describe(ClassOf<TweenFOV>& c);
};

class TweenOrthoSize : public TweenOfCamera {
 public:
  TweenOrthoSize();
  static TweenOrthoSize& Begin(SceneObject& go, float duration, float to);
  static void describe(ClassOf<TweenOrthoSize>& c);
};

// Of the object's audio source, which is off while it is silent. Without one it logs an error and stops.
class TweenVolume : public TweenOf<float> {
 public:
  TweenVolume() : TweenOf(1) {}
  static TweenVolume& Begin(SceneObject& go, float duration, float targetVolume);  // plays it, unless that is 0
  float value() const override;
  void setValue(float volume) override;
  static void describe(ClassOf<TweenVolume>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
  AudioSource* audioSource();
};

// Takes its object to the place, turn and scale of another: from those of a third, or from where it first was.
class TweenTransform : public UITweener {
 public:
  Ref<Transform> from, to;
  bool parentWhenFinished = false;  // it ends as a child of `to`
  static TweenTransform& Begin(SceneObject& go, float duration, Transform* from, Transform* to);
  static TweenTransform& BeginNoFrom(SceneObject& go, float duration, Transform* to) {
    return Begin(go, duration, nullptr, to);
  }
  static void describe(ClassOf<TweenTransform>& c);

 private:
  struct Pose {
    Vec3 position, scale;
    Quat rotation;
  };
  static Pose poseOf(const Transform& t);
  void OnUpdate(float factor, bool isFinished) override;
  std::optional<Pose> mFirst;
};

struct FloatDelegateVo;

// Moves nothing, but tells its factor at every step.
class TweenCallback : public UITweener {
 public:
  static TweenCallback& Get(SceneObject& go);  // adds one when it has none

  Delegate<void(TweenCallback&, float factor, bool isFinished)> onStep;
  // The scripts hear of each step under this callback id, with the component id; 0 or less ends that.
  void SetLuaOnUpdate(int32_t componentId, int32_t callId);

  // The listener's to use.
  float from = 0, to = 0;
  Vec3 fromVec, toVec;
  int32_t fromInt = 0, toInt = 0;
  Color fromColor, toColor;
  double fromDouble = 0, toDouble = 0;
  Value paramData;

  static void describe(ClassOf<TweenCallback>& c);

 private:
  void OnUpdate(float factor, bool isFinished) override;
  std::shared_ptr<FloatDelegateVo> luaOnUpdate;
};

}  // namespace client
