// A figure with one bone, clips that move it along x, and the frames' part that concerns animation.
#pragma once

#include <gtest/gtest.h>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/anim/classes.h"
#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "platform/object/phases.h"
#include "platform/registry/registry.h"

namespace platform {

// Writes down what clips call.
class Listener : public Component {
 public:
  // Shared by all listeners and by other classes of the tests, so a test sees one sequence. It
  // outlives a test, hence the clearing in Stage's constructor.
  static inline std::string heard;
  void OnStart() { heard += "start "; }
  void OnHit(const std::string& with) { heard += with + " "; }
  void OnEnd() { heard += "end "; }
  static void describe(ClassOf<Listener>& c) {
    c.name("Listener").base<Component>();
    c.msg("OnStart", &Listener::OnStart).msg("OnHit", &Listener::OnHit).msg("OnEnd", &Listener::OnEnd);
  }
};

class Stage : public testing::Test {
 protected:
  // Figure and bone exist already when this body runs, so they can be joined here.
  Stage() {
    registerClass<SceneObject>();
    registerClass<Transform>();
    registerAnimClasses();
    bone.transform().setParent(&figure.transform(), Transform::Keep::Local);
    Listener::heard.clear();
  }
  // The manual step is global and would otherwise carry over into the next test.
  ~Stage() override {
    destroyEverything();
    freeDeadMemory();
    setManualStep(0);
  }

  // The clip finds its target by the child's name "bone", so it has to play on the figure. At half
  // of the seconds, x is halfway between from and to.
  static AnimationClip& clip(const std::string& name, float from, float to, float seconds,
                             WrapMode wrap = WrapMode::Default) {
    auto* c = create<AnimationClip>();
    c->setName(name);
    c->wrapMode = wrap;
    c->bind("bone", "transform", "m_LocalPosition.x", Curve::line(0, from, seconds, to));
    return *c;
  }

  // Clips advance, components are updated, newcomers take their first pose.
  template <class F>
  static void frame(float seconds, F update) {
    // The step must be set before the frame's time begins. What update adds gets its pose in
    // newPoses, as animate has already run.
    setManualStep(seconds);
    beginFrameTime();
    deliverPosts();
    frameSlots().animate();
    update();
    frameSlots().newPoses();
    freeDeadMemory();
  }
  static void frame(float seconds) {
    frame(seconds, [] {});
  }

  // Relative to the figure, so moving the figure itself doesn't change it.
  float x() const { return bone.transform().localPosition().x; }

  SceneObject& figure = *SceneObject::make("figure");
  SceneObject& bone = *SceneObject::make("bone");
};

}  // namespace platform
