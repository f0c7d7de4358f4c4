// What the files of this folder share and nobody else needs: the life of objects behind create(), destroy() and the
// component callbacks.
#pragma once

#include "platform/base/log.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

struct ObjectAccess {
  enum Life : uint8_t { Dying = 1, Dead = 2, Kept = 4 };
  enum State : uint8_t { Created = 1, Creating = 2, Enabled = 4, Started = 8, HasRoutines = 16, HasInvokes = 32 };

  static bool ending(const Object& o) { return o.life_ & (Dying | Dead); }
  // References read as empty from here on; the memory goes at the end of the frame.
  static void bury(Object& o);

  // Runs onCreated once, and onEnabled when nothing is against it.
  static void wake(Component& c);
  // Runs onEnabled or onDisabled when the component is not as its flag and its object want it.
  static void followFlags(Component& c);
  // Carries a changed active flag or parent through the subtree.
  static void followActivity(SceneObject& top);
  static void endTree(SceneObject& top);
  static void endComponent(Component& c);
  static void endCallbacks(Component& c);
  // Move it in the tree without callbacks and checks.
  static void place(Transform& t, Transform* parent);
  static void detach(Transform& t);

  // The frame phases know a component from join() to leave().
  static void join(Component& c);
  static void leave(Component& c);
  static void startNow(Component& c);

  static void endRoutines(Component& c);
  static void endInvokes(Component& c);
  static void markInvokes(Component& c) { c.state_ |= HasInvokes; }
  static void runInvokes();

  static void endAsset(Object& o);
  static void keep(Object& o) { o.life_ |= Kept; }
  static void unload();  // what unloadUnused() asked for

  struct Cloning;
  static SceneObject* cloneTree(const SceneObject& original, Transform* parent);
  static Object* cloneAsset(const Object& original);
};

// Roots in order, inactive ones too.
std::vector<Transform*>& rootTransforms();

// Calls a component's callback; what it throws is logged and nothing else is disturbed.
template <class F>
void guarded(const Object& who, const char* what, F&& call) {
  try {
    call();
  } catch (const std::exception& e) {
    logException(who.classInfo().name() + "." + what, e);
  }
}

}  // namespace platform
