/*
 * Checks the stamping of watermarks on small pictures in memory, then drives the screenshot bridge
 * from Lua and looks at its results: the files written, the textures still loaded and the picture
 * on show. The fixture prepares Lua globals for the view's parts and a loaded sign, which the
 * scripts of the tests use. Captures answer through callbacks, so a test waits for the answer
 * before it looks at a file or counts textures.
 */
#include "app/capture/Screenshots.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/find.h"
#include "tests/app/stage_world.h"
#include "ui/sprites/UITexture.h"

namespace client {
namespace {

// Runs before main, so the view "album" is known by the time the fixture opens it.
const bool added = ViewSources::more()
                       .emplace("album", R"({"UIPanel": {}, "children": [
    {"name": "frame", "use": "parts/sprite", "bind": "UISprite"},
    {"name": "picture", "bind": "UITexture", "UITexture": {"mHeight": 90}}]})")
                       .second;

Picture plain(int width, int height, Color32 c) {
  Picture picture{width, height, {}};
  for (int i = 0; i < width * height; ++i) picture.pixels.insert(picture.pixels.end(), {c.r, c.g, c.b, c.a});
  return picture;
}
// The row y counts from the bottom, as the watermark test's expectations show. Four bytes belong
// to a pixel, so p + 4 stays inside the picture once at() has accepted the first byte.
std::vector<int> at(const Picture& picture, int x, int y) {
  const uint8_t* p = &picture.pixels.at(size_t(y * picture.width + x) * 4);
  return {p, p + 4};
}

TEST(Watermarks, LieAtTheirAnchorOrAreLeftOut) {
  const Picture screen = plain(10, 8, {0, 0, 200, 255});
  Picture alphas = plain(3, 3, {0, 0, 0, 255});
  alphas.pixels[3 * 4 + 3] = 128;  // the lower left pixel of its upper left 2 x 2
  const Ref<Texture2D> rgb = Texture2D::fromPicture(plain(4, 4, {200, 0, 0, 0})),
                       alpha = Texture2D::fromPicture(alphas);
  constexpr int32_t most = INT32_MAX;
  // Offsets count from the edges that the anchor names. With anchor 3, the upper right, a 2 x 2
  // mark at 1, 2 on the 10 x 8 screen has its left edge at 10 - 1 - 2 = 7 and its bottom at 8 - 2
  // - 2 = 4. Where left stays -1 the mark must be refused: an unknown anchor, a place off the
  // screen, 4 x 4 out of a 3 x 3 alpha picture, a negative size, or sums that overflow 32 bits.
  const struct {
    int32_t width, height, x, y, anchor;
    int left = -1, bottom = -1;
  } cases[] = {{2, 2, 1, 2, 1, 1, 4}, {2, 2, 1, 2, 2, 1, 2}, {2, 2, 1, 2, 3, 7, 4}, {2, 2, 0, 0, 4, 8, 0},
               {2, 2, 0, 0, 5},       {2, 2, 9, 0, 2},       {2, 2, -1, 0, 4},      {4, 4, 0, 0, 2},
               {-2, 2, 4, 0, 2},      {2, 2, most, most, 2}, {most, 1, most, 0, 3}, {2, 2, INT32_MIN, 0, 4}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    Picture picture = screen;
    EXPECT_EQ(Watermark(0, 0, c.width, c.height, c.x, c.y, c.anchor).stamp(picture, *rgb, *alpha), c.left >= 0);
    EXPECT_EQ(picture.pixels == screen.pixels, c.left < 0);
    if (c.left < 0) continue;
    // The weight is 128 / 255, about a half: red 200 becomes 100, blue 200 becomes 100, and alpha
    // is mixed too, 64 + 127 = 191. The colour picture's own alpha of 0 plays no part.
    EXPECT_EQ(at(picture, c.left, c.bottom), (std::vector{100, 0, 100, 191}));
    EXPECT_EQ(at(picture, c.left + 1, c.bottom + 1), (std::vector{200, 0, 0, 255}));
  }
  destroyNow(rgb);
  destroyNow(alpha);
}

class Capture : public StageWorld {
 protected:
  Capture() {
    SafeAreaUtils::ResetResolution();
    open("view", "album");
    run(R"(capture = luaBridge.UIBridge.ScreenCaptureBridge
           fathers, parts = {view.findId, view.findId}, {view.picture.id, view.frame.id}
           res.LoadByPath(0, hear 'sign', false, {'backdrop'}, true, 0))");
    EXPECT_TRUE(waitFor("heard.sign"));
    run("sign = heard.sign[1]");
  }
  Texture2D* shown() { return as<Texture2D>(findActiveComponents<UITexture>().at(0)->GetMainTexture()); }
  // Counts by name among the loaded textures, which shows whether a replaced or destroyed
  // screenshot was really let go.
  static size_t kept() { return size_t(std::ranges::count(findLoaded<Texture2D>(), "screenshot", &Object::name)); }
};

TEST_F(Capture, APhotoIsStampedShownAndSavedBesideOlderOnes) {
  run("capture.SaveFile()");
  // One father for two parts is refused before a photo is taken.
  EXPECT_TRUE(refuses("capture.ExecuteCapture({1}, {1, 2}, 1, {}, {}, {}, {}, {}, {}, {})"));
  run("capture.ExecuteCapture(fathers, parts, tell 'plain', {}, {}, {}, {}, {}, {}, {})"
      "capture.ExecuteCapture(fathers, parts, tell 'signed', {sign, sign}, {sign, sign}, {40}, {30}, {10}, {20}, {3})");
  // The second call has two signs but one size and place. That is logged as too short, yet the
  // photo still arrives, and it replaces the first.
  EXPECT_EQ(told(2), "plain,signed");
  EXPECT_TRUE(loggedError("too short"));
  EXPECT_EQ(value("view.picture:width(), view.frame:width()"), "160 176");
  EXPECT_EQ(kept(), 1u);

  run("capture.SaveFile() capture.SaveFile() capture.SaveFile() capture.DestroyCaptureView() capture.SaveFile()");
  const std::vector<std::string> gallery = listFiles(ViewSources::home.path + "/DCIM/Camera", "GameScreenshot_*.png");
  // Three files from five saves: the first call came before there was a photo, the last one after
  // it was destroyed.
  ASSERT_EQ(gallery.size(), 3u);
  // A JPEG file starts with the bytes FF D8.
  EXPECT_EQ(readFile(gallery[0])[1], 0xD8) << "it is a JPEG file";
  const Picture photo = decodePicture(readFile(gallery[0]));
  ASSERT_EQ(Vec2(photo.width, photo.height), Vec2(screenWidth() - 1, screenHeight() - 1));
  const Picture sign = decodePicture(readFile("demo/content/installation/firstloading/tex_first_loading_default.jpg"));
  // The mark is 40 x 30, 10 from the right and 20 from the top, so its left edge is at width - 50.
  // The pixel at width - 30 is its column 20, and height - 35 is 15 below its top. JPEG loses
  // detail, hence the tolerance of 10. The next check looks at width - 70, which is left of the
  // mark.
  EXPECT_NEAR(at(photo, photo.width - 30, photo.height - 35)[2], at(sign, 20, sign.height - 15)[2], 10);
  EXPECT_GT(std::abs(at(photo, photo.width - 70, photo.height - 35)[2] - at(sign, 20, sign.height - 15)[2]), 20);
  EXPECT_EQ(kept(), 0u);
}

TEST_F(Capture, CachedPicturesAreKeptByNumber) {
  EXPECT_TRUE(refuses("capture.ExecuteSetScreenCacheTex(fathers, parts, 1)"));
  run("capture.ExecuteScreenCache(tell 'a', nil, nil, nil, nil, nil, nil, nil, 1)"
      "capture.ExecuteScreenCache(tell 'b', {0}, {0}, {1}, {1}, {0}, {0}, {1}, 1)"
      "capture.ExecuteScreenCache(tell 'c', {sign}, {sign}, {9000}, {8}, {0}, {0}, {1}, 2)");
  EXPECT_EQ(told(3), "a {1},b {1},c {2}");
  EXPECT_TRUE(loggedError("doesn't fit"));
  // The second capture took the place of the first under number 1. The third is kept without its
  // sign of 9000 in width.
  EXPECT_EQ(kept(), 2u);
  run("capture.ExecuteSetScreenCacheTex({view.findId}, parts, 1)");
  EXPECT_EQ(shown()->width(), screenWidth());
  EXPECT_NE(value("view.picture:width()"), "160");
  run("capture.ExecuteSetScreenCacheTex(fathers, parts, 2) capture.ExecuteDestoryScreenCacheById(1)"
      "capture.ExecuteSetScreenCacheTex(fathers, parts, 1)");
  // The pictures are told apart by width: number 1 is as wide as the screen, number 2 one pixel
  // less. Asking for 1 after its end leaves 2 on show.
  EXPECT_EQ(shown()->width(), screenWidth() - 1);
  run("capture.ExecuteDestoryScreenCache() capture.ExecuteScreenCache(tell 'd', nil, nil, nil, nil, nil, nil, nil, 3)");
  EXPECT_EQ(told(1), "d {3}");
  EXPECT_EQ(kept(), 1u);
}

TEST_F(Capture, TheFileToShareIsTheLastRectangleOrNone) {
  const std::string file = written + "/PomexShareTemp.png";
  run("capture.ExecuteShareScreenCache(tell 'whole')");
  EXPECT_EQ(told(1), "whole");
  const Picture whole = decodePicture(readFile(file));
  run("capture.ExecuteShareScreenCache2(tell 'part', 560, 300, 90, 70)");
  EXPECT_EQ(told(1), "part");
  const Picture part = decodePicture(readFile(file));
  // Two taps: the first one's answer already lets go of the pictures.
  run("again = CallBacks.add(function() there = io.open('" + file +
      "') told[#told + 1] = there and 'there' or 'none' capture.ExecuteDestoryShareScreenCache() end, true)"
      "capture.ExecuteShareScreenCache(again) capture.ExecuteShareScreenCache(again)");
  // The second answer still finds its file although the first one has already destroyed the shared
  // pictures.
  EXPECT_EQ(told(2), "there,there");
  EXPECT_EQ(Vec2(part.width, part.height), Vec2(90, 70));
  // The part starts at 560, 300, so its pixel 80, 60 is the screen's 640, 360. The check after it
  // makes sure that the part isn't of one colour, which would match anywhere.
  EXPECT_EQ(at(part, 80, 60), at(whole, 640, 360));
  EXPECT_NE(at(part, 80, 60), at(part, 0, 0));
  // In turn: a negative start, no height, a right edge of 1 + 2147483647 that overflows, and a top
  // edge at 721.
  for (const std::string outside : {"-1, 0, 5, 5", "0, 0, 5, 0", "1, 0, 2147483647, 5", "0, 719, 5, 2"}) {
    run("capture.ExecuteShareScreenCache2(tell 'none', " + outside + ")");
    EXPECT_EQ(told(1), "none");
    EXPECT_TRUE(loggedError("inside the screen") && !fileExists(file));
  }
}

}  // namespace
}  // namespace client
