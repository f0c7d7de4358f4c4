/*
 * Checks that enabling AnimatorRestart sends the animators below its object back to the start, but
 * only if resetChild is set.
 */
#include "tests/platform/gfx/anim/stage.h"
#include "tools/editor/EditorComponents.h"

using namespace client;

TEST_F(Stage, AnimatorsBelowAnObjectAreRestarted) {
  AnimatorController& controller = *create<AnimatorController>();
  controller.layers = {{{{"stand", &clip("stand", 0, 10, 1), 1, true, {}, {}}}, ""}};
  Animator& animator = figure.add<Animator>();
  animator.setController(&controller);
  SceneObject& parent = *SceneObject::make("parent");
  figure.transform().setParent(&parent.transform(), Transform::Keep::Local);
  AnimatorRestart& restart = parent.add<AnimatorRestart>();
  // The first round keeps the time at 0.25; the second moves on from there and must land at 0.
  for (const bool below : {false, true}) {
    animator.advance(0.25f);
    restart.resetChild = below;
    restart.setEnabled(false);
    restart.setEnabled(true);
    EXPECT_EQ(animator.now().at, below ? 0 : 0.25f);
  }
}
