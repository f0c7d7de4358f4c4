// Component: behaviour and data attached to a scene object.
//
// A class overrides only the callbacks it needs; they are public and never overloaded, and it pays for no others.
// Order: onCreated, onEnabled (inside SceneObject::add on an active object, else at the first activation), onStarted
// (once, at the beginning of the next phase), then each frame onFixed, onUpdate, onLate; at last onDisabled,
// onDestroyed.
#pragma once

#include "platform/object/object.h"

namespace platform {

class SceneObject;
class Transform;
class Routine;
class RoutineHandle;

class Component : public Object {
 public:
  // Its scene object and transform. Both throw NullReference when it has none.
  SceneObject& object() const;
  Transform& transform() const;
  bool hasObject() const { return owner_ != nullptr; }
  SceneObject* owner() const { return owner_; }  // nullptr when it has none

  const std::string& name() const override;
  void setName(const std::string& name) override;

  // Switching off and on runs onDisabled and onEnabled inside the call.
  bool enabled() const { return enabled_; }
  void setEnabled(bool enabled);
  // Enabled, and its object is active in the hierarchy.
  bool activeAndEnabled() const;

  // Runs the routine's first step now; it ends with this component. See routine.h.
  RoutineHandle start(Routine routine);
  void stopAll();

  virtual void onCreated() {}
  virtual void onEnabled() {}
  virtual void onStarted() {}
  virtual void onFixed() {}
  virtual void onUpdate() {}
  virtual void onLate() {}
  virtual void onDisabled() {}
  virtual void onDestroyed() {}
  virtual void onFocus(bool focused) {}
  virtual void onPause(bool paused) {}
  virtual void onQuit() {}
  virtual void onGui() {}

  static void describe(ClassOf<Component>& c);

 private:
  friend class SceneObject;
  friend struct ObjectAccess;

  bool enabled_ = true;
  uint8_t state_ = 0;  // which callbacks have run
  SceneObject* owner_ = nullptr;
  uint64_t turn_ = 0;  // when it was enabled: its place in the frame phases
};

// The callbacks a class overrides, found when compiling; a bit each.
namespace hooks {
enum : uint32_t { Started = 1, Fixed = 2, Update = 4, Late = 8, Focus = 16, Pause = 32, Quit = 64, Gui = 128 };
template <class T>
constexpr uint32_t of() {
  return (std::is_same_v<decltype(&T::onStarted), void (Component::*)()> ? 0 : Started) |
         (std::is_same_v<decltype(&T::onFixed), void (Component::*)()> ? 0 : Fixed) |
         (std::is_same_v<decltype(&T::onUpdate), void (Component::*)()> ? 0 : Update) |
         (std::is_same_v<decltype(&T::onLate), void (Component::*)()> ? 0 : Late) |
         (std::is_same_v<decltype(&T::onFocus), void (Component::*)(bool)> ? 0 : Focus) |
         (std::is_same_v<decltype(&T::onPause), void (Component::*)(bool)> ? 0 : Pause) |
         (std::is_same_v<decltype(&T::onQuit), void (Component::*)()> ? 0 : Quit) |
         (std::is_same_v<decltype(&T::onGui), void (Component::*)()> ? 0 : Gui);
}
}  // namespace hooks

}  // namespace platform
