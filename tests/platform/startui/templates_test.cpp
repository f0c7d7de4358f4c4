// The templates that the program starts with: what start-up code looks for is there, and it can be seen and touched.
#include "app/Classes.h"
#include "platform/app/input.h"
#include "platform/assets/resources.h"
#include "platform/classes.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/startui/widgets.h"
#include "tests/picture_test.h"

using namespace platform;
using namespace platform::startui;

namespace {

// Loads and clones the starting templates on a screen of 1280 by 720, for which the places in
// pixels below hold. The classes of the platform and of the app are registered before any template
// is loaded.
class TemplatesTest : public PictureTest {
 protected:
  static void SetUpTestSuite() {
    registerPlatformClasses();
    client::registerAppClasses();
  }
  void SetUp() override {
    PictureTest::SetUp();
    setResolution(1280, 720, false);
  }

  template <class T>
  static T& part(SceneObject& root, const char* path) {
    // Throws with the path in the message, so a renamed or missing part ends the test at once
    // instead of handing back a null pointer. find() also reaches inactive objects, which
    // MovieViews relies on for "btnContainer".
    const Transform* found = root.transform().find(path);
    if (!found) throw Error(std::string(path) + " is missing");
    T* component = found->object().get<T>();
    if (!component) throw Error(std::string(path) + " has no " + classOf<T>().name());
    return *component;
  }
  static void tap(Vec2 at) {
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
      input::feedTouch(1, phase, at);
      input::beginFrame();
      frameSlots().news();
    }
    // Moves the input on past the frame in which the touch ended.
    input::beginFrame();
  }
};

TEST_F(TemplatesTest, AreWithoutFaults) { EXPECT_EQ(builtIn().check(), std::vector<std::string>()); }

TEST_F(TemplatesTest, LoadingScreenWithADialog) {
  SceneObject& screen = *clone(*builtIn().load<SceneObject>("FirstMeet"));
  auto& bar = part<Image>(screen, "loadingview/bar_loading");
  const Transform& barPlace = bar.transform();
  // The results are dropped: part() throws if a picture is missing, and that is the check.
  for (const char* name : {"img_bg", "bg0", "bg2", "bg3"})
    part<Image>(screen, (std::string("loadingview/") + name).c_str());
  bar.fillAmount = 0.62f;
  part<Rectangle>(screen, "loadingview/bar_thumb")
      .transform()
      .setLocalPosition(barPlace.localPosition() + Vec3(0.62f * bar.rectangle().width(), 0, 0));
  part<Text>(screen, "loadingview/lab_prog").text = "62%";
  part<Text>(screen, "loadingview/lab_desc").text = "正在更新资源，请稍候……";

  const Picture loading = drawFrame();
  const auto brightness = [](Color32 c) { return int(c.r) + c.g + c.b; };
  expectPixels(loading, {});
  // 558 is 0.62 of a bar 900 wide that starts at x = 190, so x = 300 lies in the filled part and x
  // = 1000 beyond it.
  EXPECT_GT(brightness(pixel(loading, 300, 56)), 250) << "the bar";
  EXPECT_GT(brightness(pixel(loading, 190 + 558, 56)), 700) << "the thumb is at its end";
  EXPECT_LT(brightness(pixel(loading, 1000, 56)), 150) << "not filled";

  // A child of the screen, so destroying the screen takes the dialog along if no click has done
  // so.
  SceneObject& dialog = *clone(*builtIn().load<SceneObject>("ui_first_alert"), &screen.transform());
  part<Text>(dialog, "lab_title").text = "提示";
  part<Text>(dialog, "lab_content").text =
      "发现了新的更新内容，将在您重新开启游戏后更新\n是否立即开始更新？\n（确定后将关闭游戏）";
  part<Text>(dialog, "btn_ok/lab_ok_text").text = "确定";
  part<Text>(dialog, "btn_cancel/lab_cancel_text").text = "取消";
  const Picture asking = drawFrame();
  expectPixels(asking, {});
  EXPECT_LT(brightness(pixel(asking, 1000, 600)), brightness(pixel(loading, 1000, 600))) << "the rest is dimmed";

  std::string clicks;
  part<Button>(dialog, "btn_ok").clicked.add([&] { clicks += "ok "; });
  part<Button>(dialog, "btn_cancel").clicked.add([&] {
    clicks += "cancel ";
    // The button destroys its own dialog during its click; nothing after this may use the dialog
    // reference.
    destroyNow(&dialog);
  });
  // Offsets count from the screen's centre at (640, 360). The tap at (640, 600) lies beside the
  // buttons and must add nothing, and the second one on the cancel button finds the dialog gone,
  // which leaves a single "cancel ".
  tap({640 + 139, 360 - 100});
  tap({640, 600});
  tap({640 - 139, 360 - 100});
  tap({640 - 139, 360 - 100});
  EXPECT_EQ(clicks, "ok cancel ");
  destroyNow(&screen);
}

TEST_F(TemplatesTest, MovieViews) {
  SceneObject& logo = *clone(*builtIn().load<SceneObject>("FirstLogo"));
  EXPECT_EQ(part<RawImage>(logo, "movieImg").rectangle().extent(), Vec2(1280, 720));
  SceneObject& movie = *clone(*builtIn().load<SceneObject>("MovieView"));
  EXPECT_EQ(part<Rectangle>(movie, "bg").width(), 1280);
  EXPECT_FALSE(part<Rectangle>(movie, "btnContainer").object().active());
  int skipped = 0;
  part<Button>(movie, "skipBtn").clicked.add([&] { ++skipped; });
  tap({1200, 690});
  EXPECT_EQ(skipped, 1);
  expectPixels(drawFrame(), {{"black until the movie begins", 640, 360, {0, 0, 0}}});
  destroyNow(&logo);
  destroyNow(&movie);
}

}  // namespace
