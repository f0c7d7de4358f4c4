/*
 * Checks how a camera passes its image through the filters on its object, also with helper
 * cameras, split buffers and failures in the way. The component here runs functions that a test
 * gives it and may replace between frames. Filters run in the order they were added, and each
 * reads a source and writes a destination. Several of the functions hold cameras, textures or
 * other filters by reference, so these must outlive the frames drawn with them. Images are often
 * moved by a quarter, 16 of 64 pixels, to show which filters ran.
 */
#include <cstring>
#include <functional>

#include "platform/gfx/device/gl.h"
#include "platform/gfx/render/blit.h"
#include "tests/platform/gfx/render/scene.h"

namespace platform {
namespace {

// Runs what a test gives it.
class Filter : public Component, public CameraCallbacks {
 public:
  // While this is empty, filtersImage reports false. Calling onFilterImage then would throw
  // std::bad_function_call, so it relies on that answer being respected.
  std::function<void(RenderTexture&, RenderTexture*)> filter;
  std::function<void(Camera&)> before, after;
  bool filtersImage() const override { return bool(filter); }
  void onFilterImage(RenderTexture& source, RenderTexture* destination) override { filter(source, destination); }
  void onBeforeCull(Camera& camera) override {
    if (before) before(camera);
  }
  void onAfterRender(Camera& camera) override {
    if (after) after(camera);
  }
  static void describe(ClassOf<Filter>& c) { c.name("Filter").base<Component>(); }
};

class FilterTest : public SceneTest {
 protected:
  // Copies the image moved by a share of its size.
  static auto mover(Vec2 by) {
    const Ref<Material> m = create<Material>(Shader::find("varnel/filter/copy"));
    // The offset is added to the place a pixel reads from, so the sign is turned: with 0.25 the
    // pixel at 0.5 reads from 0.25, and the image moves right.
    m->setTextureOffset(propertyId("_MainTex"), -by);
    // The function holds the material by a Ref of its own, so it stays alive after mover returns.
    return [m](RenderTexture& source, RenderTexture* destination) { blit(&source, destination, m.get()); };
  }
  static Filter& addFilter(Camera& camera, std::function<void(RenderTexture&, RenderTexture*)> filter) {
    Filter& f = camera.object().add<Filter>();
    f.filter = std::move(filter);
    return f;
  }
  // A second camera for one layer, drawn only on request and over what is there.
  static Camera& addHelper(int layer) {
    Camera& camera = addCamera();
    camera.setEnabled(false);
    camera.cullingMask = 1u << layer;
    // Colours and depth in the target belong to the camera being helped, and clearing them would
    // lose its picture.
    camera.clearMode = ClearMode::Nothing;
    return camera;
  }
};

TEST_F(FilterTest, ThreeInARowWithACameraInside) {
  Camera& camera = addCamera();
  // Keeps the green quad on layer 9 out of the camera's own picture, so it can come from the
  // helper alone.
  camera.cullingMask = 1;
  addQuad({-2, 0, 0}, {2, 2}, kRed);
  addQuad({2, 0, 0}, {2, 2}, kGreen).object().setLayer(9);
  Camera& helper = addHelper(9);

  addFilter(camera, mover({0.25f, 0}));
  Filter& nested = addFilter(camera, [&](RenderTexture& source, RenderTexture* destination) {
    // Green is drawn into an image that has moved once already. Red goes from 16 to 32 across and
    // then up to 48, while green stays at 48 across and only goes up.
    helper.setTarget(&source);
    helper.render();
    blit(&source, destination);
  });
  Filter& last = addFilter(camera, mover({0, 0.25f}));
  expectPixels(drawFrame(),
               {{"moved twice", 32, 48, kRed}, {"moved once", 48, 48, kGreen}, {"where it was", 16, 32, kBlack}});

  // The last one is switched off by the one before it: the image still arrives.
  nested.filter = [&](RenderTexture& source, RenderTexture* destination) {
    blit(&source, destination);
    // It stays off for the rest of the test, so the pictures below lack the move upwards.
    last.setEnabled(false);
  };
  expectPixels(drawFrame(), {{"moved once", 32, 32, kRed}});
  // A failing one hands its image on.
  nested.filter = [](RenderTexture&, RenderTexture*) { throw Error("on purpose"); };
  expectPixels(drawFrame(), {{"moved once", 32, 32, kRed}});
  // One that writes nothing leaves the screen as it was.
  nested.filter = [](RenderTexture&, RenderTexture*) {};
  expectPixels(drawFrame(), {{"nothing", 32, 32, kBlack}});
}

TEST_F(FilterTest, AHelperDrawsWithTheScenesDepth) {
  Camera& camera = addCamera();
  camera.cullingMask = 1;
  addQuad({-2, 0, 0}, {2, 2}, kRed);
  addQuad({-2, 0, 3}, {2, 4}, kGreen).object().setLayer(9);
  Camera& helper = addHelper(9);
  const Ref<RenderTexture> own = create<RenderTexture>(side, side);
  addFilter(camera, [&](RenderTexture& source, RenderTexture* destination) {
    // The helper clears nothing, so this is done by hand. Blue then marks where green failed the
    // depth test.
    clearColor(own.get(), {0, 0, 1, 1});
    // Colours go to one texture while depth is tested against the scene's. Red at z = 0 hides
    // green at z = 3 up to pixel 40, and above that green shows.
    helper.setTargetBuffers(own.get(), &source);
    helper.render();
    blit(own.get(), destination);
  });
  expectPixels(drawFrame(), {{"hidden by the scene", 16, 32, kBlue}, {"above it", 16, 44, kGreen}});
}

TEST_F(FilterTest, SplitBuffersEndOnTheScreen) {
  Camera& camera = addCamera();
  addQuad({-2, 0, 0}, {2, 2}, kRed);
  const Ref<RenderTexture> color = create<RenderTexture>(side, side, 0, TargetFormat::DefaultHDR);
  const Ref<RenderTexture> depth = create<RenderTexture>(side, side, 24, TargetFormat::Depth);
  camera.setTargetBuffers(color.get(), depth.get());
  expectPixels(drawFrame(), {{"only in the buffer", 16, 32, kBlack}});
  Filter& filter = camera.object().add<Filter>();
  // Runs before the filter, whose result later covers this copy: red is then at 32 and no longer
  // at 16.
  filter.after = [&](Camera&) { blit(color.get(), nullptr); };
  expectPixels(drawFrame(), {{"copied by hand", 16, 32, kRed}});
  filter.filter = mover({0.25f, 0});
  expectPixels(drawFrame(), {{"and filtered over that", 32, 32, kRed}, {"", 16, 32, kBlack}});
  camera.setTargetBuffers(nullptr, nullptr);
  filter.filter = nullptr;
  // The hook has to go as well, or it would keep copying the old buffer to the screen.
  filter.after = nullptr;
  expectPixels(drawFrame(), {{"the screen's own again", 16, 32, kRed}});
}

TEST_F(FilterTest, WhatACameraLeavesStaysUnderItsFilters) {
  addCamera(0).cullingMask = 1;
  addQuad({-2, 0, 0}, {2, 2}, kRed);
  Camera& second = addCamera(1);
  second.cullingMask = 1 << 5;
  // Colours stay but depth goes, so green at z = 2 wins over red at z = 0 where they overlap, at
  // pixel 22. The filter's source must hold the first camera's picture for that.
  second.clearMode = ClearMode::Depth;
  addQuad({0, 0, 2}, {3, 2}, kGreen).object().setLayer(5);
  addFilter(second, mover({0, 0}));
  expectPixels(drawFrame(), {{"first", 12, 32, kRed}, {"second", 32, 32, kGreen}, {"over the first", 22, 32, kGreen}});
  // It may also cover only a part.
  second.clearMode = ClearMode::Color;
  second.background = Color::white();
  // Covers pixels 32 to 64, so the filter must leave the left half to the first camera.
  second.setViewport({0.5f, 0, 0.5f, 1});
  expectPixels(drawFrame(), {{"first", 16, 32, kRed}, {"second's background", 62, 32, kWhite}, {"", 48, 32, kGreen}});
}

TEST_F(FilterTest, CamerasInsideCamerasEndAtTheFourthLevel) {
  Camera& camera = addCamera();
  addQuad({0, 0, 0}, {2, 2}, kRed);
  int runs = 0;
  addFilter(camera, [&](RenderTexture& source, RenderTexture* destination) {
    // Counted on the way down. The render called from the fourth run must not start the filter
    // again, or this would never end.
    ++runs;
    camera.render();
    blit(&source, destination);
  });
  expectPixels(drawFrame(), {{"still there", 32, 32, kRed}});
  EXPECT_EQ(runs, 4);
}

// What tools that record frames show.
TEST_F(FilterTest, PassesHaveNames) {
#ifdef NDEBUG
  GTEST_SKIP() << "only development builds name their passes";
#endif
  const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  if (!std::strstr(extensions, "GL_KHR_debug")) GTEST_SKIP() << "the driver takes no names";
  const auto depth = [] {
    int groups = 0;
    glGetIntegerv(GL_DEBUG_GROUP_STACK_DEPTH_KHR, &groups);
    return groups;
  };
  std::vector<int> depths;
  Camera& camera = addCamera();
  // Takes arguments of whatever kind, so it can serve as filter, camera callback and draw hook
  // alike.
  const auto note = [&](auto&&...) { depths.push_back(depth()); };
  addFilter(camera, note).before = note;
  addQuad({0, 0, 0}, {2, 2}, kRed).beforeRender.add(note);
  const int outside = depth();
  drawFrame();
  // One entry each from before culling, before the quad and the filter, with two groups open every
  // time. Afterwards the depth is back where it was, or groups would pile up from frame to frame.
  EXPECT_EQ(depths, std::vector<int>(3, outside + 2));
  EXPECT_EQ(depth(), outside);
}

}  // namespace
}  // namespace platform
