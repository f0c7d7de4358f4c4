/*
 * Checks in which order a camera draws, by letting each item add its name to a string just before
 * it is drawn. A test makes items with their queue, layer, order and depth, then calls order(),
 * which empties the string, draws a frame and returns the names. Items stay in the scene, so later
 * calls see all earlier changes.
 */
#include "platform/gfx/render/sorting_group.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

class OrderTest : public SceneTest {
 protected:
  std::string drawn;

  MeshRenderer& item(const char* name, int queue, const char* layer = "Default", int order = 0, float z = 0) {
    // Queues up to 2500 are for solid things, drawn near to far. Higher ones are for clear things,
    // drawn far to near, so the shader has to match the queue.
    const Ref<Material> m = material(kWhite, queue <= 2500 ? kSolid : kClear);
    m->setRenderQueue(queue);
    MeshRenderer& r = add(Shape::Quad, {0, 0, z}, Vec3(1), m);
    r.object().setName(name);
    r.sortingLayer = SortingLayer::idOf(layer);
    r.sortingOrder = order;
    r.beforeRender.add([this](Renderer& which, Camera&) { drawn += which.name() + " "; });
    return r;
  }
  std::string order() {
    drawn.clear();
    drawFrame();
    return drawn;
  }
};

// Solid things go by queue, layer, order, then the nearest first. Clear ones go by layer, order,
// queue, then the farthest first, and last by when they were made. So "cut-out" follows
// "solid-layer" because of queue 2450, despite its order of -9, while "ordered" with queue 2600
// follows "queued" with 3001, as its order of 1 counts before the queue.
TEST_F(OrderTest, EveryKeyCountsInItsPlace) {
  addCamera();
  // Made in an order that none of the keys would give.
  item("far", 3000, "Default", 0, 5);
  item("first-made", 3000);
  item("own-figure", 1999, "Default", 0, 9);
  item("top", 2600, "Top Most", -5);
  item("ordered", 2600, "Default", 1);
  item("solid-far", 2000, "Default", 0, 5);
  item("solid-near", 2000);
  item("solid-ordered", 2000, "Default", 1, -1);
  item("solid-layer", 2000, "Top Most", -9, -2);
  item("cut-out", 2450, "Far Entity", -9, -3);
  item("queued", 3001, "Default", 0, 9);
  item("early-queue", 2501, "Default", 0, -3);
  item("scene", 4000, "Scene Entity", 99);
  item("last-made", 3000);
  EXPECT_EQ(order(),
            "own-figure solid-near solid-far solid-ordered solid-layer cut-out "
            "scene early-queue far first-made last-made queued ordered top ");
}

TEST_F(OrderTest, GroupsTakeTheirTurnAsOne) {
  addCamera();
  const auto group = [](MeshRenderer& r, int order, Transform* parent = nullptr) {
    SortingGroup& g = r.object().add<SortingGroup>();
    g.sortingOrder = order;
    if (parent) r.transform().setParent(parent, Transform::Keep::World);
    return &g;
  };
  const auto under = [](MeshRenderer& r, MeshRenderer& parent) {
    r.transform().setParent(&parent.transform(), Transform::Keep::World);
  };
  item("between", 3000, "Default", 2);
  MeshRenderer& first = item("first", 3000, "Default", 9);
  SortingGroup* firstGroup = group(first, 1);
  under(item("first-low", 3000, "Default", 3), first);
  MeshRenderer& second = item("second", 3000, "Default", -9);
  group(second, 3);
  under(item("second-high", 3000, "Top Most"), second);
  MeshRenderer& inner = item("inner", 3000, "Default", 50);
  // Within the outer group this one is placed by its -10, before the -9 of "second". The
  // renderer's own 50 doesn't count there.
  group(inner, -10, &second.transform());
  // Seen from outside, the groups stand at 1 and 3 with "between" at 2. The 9 and 3 of "first" and
  // "first-low" matter just among themselves.
  EXPECT_EQ(order(), "first-low first between inner second second-high ");
  // Without the group its members stand alone with 9 and 3. "first-low" ties with the second group
  // at 3 and goes first, being made earlier.
  firstGroup->setEnabled(false);
  EXPECT_EQ(order(), "between first-low inner second second-high first ");
  // The second group is still measured where "second" is, at z = 0. Measured at "inner", it would
  // be the farthest and come before "like-second" at 3.
  inner.transform().setPosition({0, 0, 9});
  MeshRenderer& likeSecond = item("like-second", 3000, "Default", 0, 3);
  group(likeSecond, 3);
  EXPECT_EQ(order(), "between like-second first-low inner second second-high first ") << "what a figure wears takes it nowhere";
}

TEST_F(OrderTest, AShakeLeavesFlatThingsInTheirOrder) {
  Camera& camera = addCamera();
  for (const auto& [name, x] : {std::pair("first", 0.f), {"right", 1.f}, {"left", -1.f}})
    item(name, 3000).transform().setPosition({x, 0, 0});
  for (float degrees : {0.f, 1.f, -1.f}) {
    // One degree brings a point 1 to the side nearer or farther by about 0.017. Sorted by that,
    // "left" and "right" would change places with the sign.
    camera.transform().setLocalEuler({0, degrees, 0});
    EXPECT_EQ(order(), "first right left ") << degrees;
  }
}

TEST_F(OrderTest, OnlyWhatTheCameraSelectsIsDrawn) {
  Camera& camera = addCamera();
  item("default", 2000);
  item("outside", 2000).transform().setPosition({50, 0, 0});
  item("behind", 2000).transform().setPosition({0, 0, -7});
  item("nowhere", 2000).transform().setPosition({0, std::nanf(""), 0});  // scripts may divide by zero
  MeshRenderer& effect = item("effect", 2000);
  effect.object().setLayer(1);
  item("off", 2000).setEnabled(false);
  item("inactive", 2000).object().setActive(false);
  EXPECT_EQ(order(), "default effect ");
  camera.cullingMask = 1 << 1;
  EXPECT_EQ(order(), "effect ");
  EXPECT_TRUE(effect.visible());
  camera.cullingMask = ~0u;
  // The effect is 5 away, so a limit of 2 for its layer drops it. The 0 set below means no such
  // limit.
  camera.layerCullDistances[1] = 2;
  EXPECT_EQ(order(), "default ");
  // Hooks may end what is still to be drawn.
  item("killer", 1000).beforeRender.add([&](Renderer&, Camera&) { destroyNow(&effect.object()); });
  // Lets the effect be selected again, so that its absence is owed to the hook. "killer" comes
  // first by its queue of 1000 and destroys it before its turn.
  camera.layerCullDistances[1] = 0;
  EXPECT_EQ(order(), "killer default ");
}

}  // namespace
}  // namespace platform
