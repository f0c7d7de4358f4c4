/*
 * Checks the screen that frames are drawn to: where pixels lie, how frames begin and stay
 * readable, how sizes change and how colours blend. It also covers what is reported about the
 * driver and its memory. Most tests put a flat quad on the overlay, draw a frame and probe single
 * pixels of the picture.
 */
#include "platform/app/screen.h"

#include "platform/gfx/device/capabilities.h"
#include "platform/gfx/device/context.h"
#include "platform/gfx/device/gl.h"
#include "tests/picture_test.h"

using namespace platform;

namespace {

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1};

class ScreenTest : public PictureTest {};

TEST_F(ScreenTest, PixelsCountFromTheBottomLeft) {
  // Covers columns 0 to 31 and rows 0 to 15, so the probes sit on its last pixel and one step past
  // each edge.
  overlay::quad({0, 0, 32, 16}, red);
  expectPixels(drawFrame(), {{"inside", 31, 15, {255, 0, 0}},
                             {"right of it", 32, 15, {0, 0, 0}},
                             {"above it", 31, 16, {0, 0, 0}},
                             {"top left", 0, 63, {0, 0, 0}}});
}

TEST_F(ScreenTest, EveryFrameStartsBlackAndTheShownOneStaysReadable) {
  overlay::quad({0, 0, 64, 64}, red);
  drawFrame();
  expectPixels(readScreen(), {{"the shown frame", 32, 32, {255, 0, 0}}});
  expectPixels(drawFrame(), {{"a frame in which nothing draws", 32, 32, {0, 0, 0, 255}}});
}

TEST_F(ScreenTest, ANewResolutionHoldsAtOnce) {
  overlay::quad({0, 0, 64, 64}, red);
  drawFrame();
  // The quad that follows already counts in the new size; column 95 doesn't exist on a screen 64
  // wide.
  setResolution(96, 48, false);
  overlay::quad({0, 0, 96, 48}, green);
  const Picture picture = drawFrame();
  EXPECT_EQ(picture.width, 96);
  EXPECT_EQ(picture.height, 48);
  expectPixels(picture, {{"the far corner", 95, 47, {0, 255, 0}}});
}

// Like that of a very flat window.
TEST_F(ScreenTest, AResolutionThatCantBeDrawnIsRefused) {
  setResolution(kMaxTextureSide + 1, side, false);
  // The refused size leaves the old one in force.
  EXPECT_EQ(drawFrame().width, side);
}

// Else a long run gathers frames until memory is short.
TEST_F(ScreenTest, WithoutAWindowTheDriverKeepsUp) {
  overlay::quad({0, 0, 64, 64}, red);
  frameSlots().draw();
  // Signalled once the GPU has finished the drawing before it. Asking for the status doesn't wait,
  // so the waiting must have happened in presentScreen, within two frames.
  const GLsync drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  for (int frame = 0; frame < 2; ++frame) presentScreen();
  GLint status = GL_UNSIGNALED;
  glGetSynciv(drawn, GL_SYNC_STATUS, 1, nullptr, &status);
  EXPECT_EQ(status, GL_SIGNALED);
  glDeleteSync(drawn);
}

TEST_F(ScreenTest, BlendsOnStoredValues) {
  overlay::quad({0, 0, 64, 64}, {1, 1, 1, 0.5f});
  // Half of 255 rounds to 128. Blending in linear light would store about 188.
  expectPixels(drawFrame(), {{"half white over black", 32, 32, {128, 128, 128, 255}}});
}

TEST_F(ScreenTest, TheDriverIsKnown) {
  EXPECT_NE(graphicsInfo().device, "");
  EXPECT_GE(graphicsInfo().maxTextureSize, 4096);
  EXPECT_GT(graphicsInfo().memoryMegabytes, 0);
  EXPECT_EQ(graphicsCapability("supportsImageEffects"), "True");
  EXPECT_EQ(graphicsCapability("usesReversedZBuffer"), "False");
  EXPECT_EQ(graphicsCapability("batteryLevel"), "");
}

TEST_F(ScreenTest, CountsTheMemoryOfTextures) {
  const int64_t before = graphicsMemory();
  auto* target = create<RenderTexture>(100, 10, 24);
  ASSERT_TRUE(target->make());
  // Eight bytes a pixel for colour and depth together, 8000 in all.
  EXPECT_EQ(graphicsMemory() - before, 100 * 10 * 8);
  destroyNow(target);
  EXPECT_EQ(graphicsMemory(), before);
}

}  // namespace
