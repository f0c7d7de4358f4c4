/*
 * Drives the start screen, its dialogs and the queue of start tasks frame by frame and checks what
 * a player would see. The screen and the dialog on top are reached through static Instance()
 * calls, so the tests share them with the code under test and have to fetch them anew after
 * Unload(). Time passes through pass(), which also runs the fixed phase, or through single frames;
 * downloads come from a local server. What can't be seen on the screen is looked up in the log.
 */
#include "app/phone/SafeAreaUtils.h"
#include "app/startup/CPUUseManager.h"
#include "app/startup/Game.h"
#include "platform/app/input.h"
#include "platform/app/paths.h"
#include "platform/app/screen.h"
#include "platform/gfx/texture/texture.h"
#include "tests/app/start_world.h"

using namespace client;

namespace {

class StartScreens : public StartWorld {
 protected:
  // Fetching it here puts the screen in place before each test. The reference must not be used
  // after FirstMeet::Unload().
  FirstMeet& screen = FirstMeet::Instance();
  std::string progress() const { return screen.loadingview().lab_prog->text; }
  // Frames with their fixed steps.
  void pass(double seconds) {
    // A second has ten frames. The 0.5 rounds the product, so that one that falls just short of a
    // whole number doesn't lose a frame: pass(0.7) makes seven.
    for (int i = 0; i < int(seconds * 10 + 0.5); ++i) {
      beginFrameTime();
      runFixedPhase();
      runUpdatePhase();
      runDueWork();
    }
  }
};

TEST_F(StartScreens, TheBarPretendsUntilADownloadTakesOver) {
  pass(0.7);  // until it is shown
  EXPECT_EQ(progress(), "1%");
  // Without a download the bar follows the clock: after 2.5 of 5 seconds it is near 50%. However
  // long it takes, it stops at 98% and leaves the end to a call that says it is done.
  screen.ShowLoading("wait", false, 5);
  pass(2.5);
  EXPECT_NEAR(std::stoi(progress()), 50, 3);
  pass(5);
  EXPECT_EQ(progress(), "98%");
  screen.ShowLoading("wait", true, 5);
  EXPECT_EQ(progress(), "100%");

  // The pause slows the answer down, so that the bar can be caught at half of the 1000 bytes.
  server.on("/file", [](const Request&) { return Answer{.body = std::string(1000, 'x'), .pause = 20}; });
  int answers = 0;
  screen.StartLoader("http://127.0.0.1:80/file", [&](WebRequest&) { ++answers; }, 0, true);
  ASSERT_TRUE(waitFor([&] { return progress() == "50%"; })) << progress();
  // There is room for one download at a time. The second is turned away with an error in the log
  // until ClearLoader has dropped the first.
  screen.StartLoader("http://127.0.0.1:80/other", [&](WebRequest&) { ++answers; }, 0, false);
  EXPECT_TRUE(shown("FirstLoader冲突！"));
  screen.ClearLoader();
  server.serve("/other", "x");
  screen.StartLoader("http://127.0.0.1:80/other", [&](WebRequest&) { ++answers; }, 0, false);
  // All three downloads would raise this counter. It has to be 1, as just the last of them may
  // report.
  EXPECT_TRUE(waitFor([&] { return answers == 1; }));
  EXPECT_EQ(progress(), "100%");
}

TEST_F(StartScreens, KeepsItsSizeWhenThePictureBecomesFiner) {
  const auto shares = [&](float lines) {
    SafeAreaUtils::TargetFitHeight = lines;
    SafeAreaUtils::ResetResolution();
    EXPECT_EQ(screenHeight(), lines);
    runLatePhase();
    // The boxes are read right afterwards, so the layout has to be made for the new resolution
    // first.
    screen.object().get<startui::Rectangle>()->layOut();
    const Rect bar = screen.loadingview().bar_loading->rectangle().box();
    const Rect background = screen.loadingview().img_bg->rectangle().box();
    // All is divided by the width, so the height is stretched by 16/9 to become a share of the
    // lines: at 1280 x 720 a y of 72 gives 128 / 1280, the same as 72 / 720.
    return Vec4(bar.x, bar.y * 16 / 9, bar.width, background.width) / float(screenWidth());
  };
  pass(0.7);
  const Vec4 before = shares(720);
  EXPECT_LT(glm::distance(shares(1440), before), 0.001f);
  EXPECT_LT(glm::distance(shares(720), before), 0.001f);
}

TEST_F(StartScreens, ALoadedBackgroundEndsWithTheNextOne) {
  replaceFile(assetsFolder() + "/firstloading/tex_first_loading_default.jpg",
              readFile("assets/resources/start/bar_thumb.png"));
  FirstLoadingView& view = screen.loadingview();
  const auto load = [&](const Ref<Texture>& before) {
    view.LoadDefaultImgBg();
    Ref<Texture> shown;
    // The picture is loaded over several frames, and the earlier one stays until then. So it waits
    // for a texture that isn't the one before.
    EXPECT_TRUE(waitFor([&] {
      const Transform* image = view.img_bg->transform().find("bg_new");
      shown = image ? image->object().get<startui::RawImage>()->texture.get() : nullptr;
      return shown && shown != before;
    }));
    return shown;
  };
  const Ref<Texture> first = load(nullptr), second = load(first);
  // A Ref is empty once its object is destroyed: the second picture has ended the first, and
  // unloading the screen ends the second.
  EXPECT_FALSE(first);
  FirstMeet::Unload();
  EXPECT_FALSE(second);
}

TEST_F(StartScreens, EachDialogClosesItself) {
  std::string clicks;
  FirstAlert::Show("old", [&] { clicks += "old "; });
  // Instance() gives the newest dialog, so the covered one has to be held here to be clicked
  // later.
  const Ref<FirstAlert> old = FirstAlert::Instance();
  FirstAlert::Show("new", [&] { clicks += "ok "; }, [&] { clicks += "cancel "; });
  old->transform().find("btn_ok")->object().get<startui::Button>()->clicked();
  EXPECT_FALSE(old);
  EXPECT_EQ(FirstAlert::Instance()->Content(), "new");
  click("btn_cancel");
  EXPECT_EQ(clicks, "old cancel ");
  EXPECT_FALSE(FirstAlert::Instance());
}

// Hidden or gone, the screen comes for a dialog.
TEST_F(StartScreens, ShowsItselfForItsDialogs) {
  screen.ShowLoading("wait", true, 0);
  screen.HideView(0.5);
  pass(0.3);
  // Something new to show calls off the hiding that was due after 0.5 s; 0.8 s after that order
  // the screen is still there.
  screen.ShowLoading("something new", true, 0);
  pass(0.5);
  EXPECT_TRUE(screen.object().activeInHierarchy());
  screen.HideView(0);
  pass(0.2);
  EXPECT_FALSE(screen.object().activeInHierarchy());
  FirstAlert::Show("a question", [] {});
  EXPECT_TRUE(FirstAlert::Instance()->object().activeInHierarchy());
  click("btn_ok");
  // The screen was hidden before the question, so it hides again with the answer.
  EXPECT_FALSE(screen.object().activeInHierarchy());

  FirstMeet::Unload();
  FirstMeet::UnPackErrorAlert();
  for (const char* button : {"btn_ok", "btn_cancel", "btn_ok"}) {  // it comes back at once
    ASSERT_TRUE(FirstAlert::Instance());
    EXPECT_EQ(FirstAlert::Instance()->Content(), "解压文件失败，请重新运行游戏");
    EXPECT_TRUE(FirstAlert::Instance()->object().activeInHierarchy());
    click(button);
  }
}

TEST_F(StartScreens, AKeyAnswersTheDialogOnTop) {
  std::string said;
  for (const std::string name : {"a", "b", "c"})
    FirstAlert::Show(name, [&, name] { said += name + " yes,"; }, [&, name] { said += name + " no,"; });
  const auto press = [&](Key key) {
    // Down and up get a frame each, so that every press is a new one.
    for (const bool down : {true, false}) {
      input::feedKey(key, down);
      input::beginFrame();
      frame();
    }
    said += ' ';
  };
  for (const Key key : {Key::Return, Key::Escape, Key::KeypadEnter}) press(key);
  // The fourth press adds nothing but its space, which is why the expected text ends with two.
  Game::EngineStart = true;  // what is typed in the game is none of its business
  FirstAlert::Show("d", [&] { said += "d yes,"; });
  press(Key::Return);
  Game::EngineStart = false;
  input::beginFrame();
  EXPECT_EQ(said, "c yes, b no, a yes,  ");
}

TEST_F(StartScreens, AFingerThatRestsSendsTheLogOnce) {
  (void)screen;
  const auto hold = [](TouchPhase phase) {
    input::feedTouch(1, phase, Vec2(9, 9));
    for (int i = 0; i < 12; ++i) {
      input::beginFrame();
      frame();
    }
  };
  // One sending may mention the name several times, so the counts are compared with that of the
  // first touch.
  const auto sent = [this] {
    int times = 0;
    for (size_t at = 0; (at = console.find("UpdateLoadClientCLog", at)) != console.npos; ++at) ++times;
    return times;
  };
  hold(TouchPhase::Began);
  const int once = sent();
  EXPECT_GT(once, 0);
  hold(TouchPhase::Ended);
  EXPECT_EQ(sent(), once);
  hold(TouchPhase::Began);
  EXPECT_EQ(sent(), 2 * once);
  hold(TouchPhase::Ended);
}

TEST_F(StartScreens, TasksRunInOrderAndFailAlone) {
  auto& tasks = game.add<CPUUseManager>();
  std::string done;
  const Delegate<void()> often = [&] { done += "o"; };
  tasks.AddTask(often, false);
  tasks.AddTask(
      [&] {
        done += "1";
        tasks.AddTask([&] { done += "2"; }, true);
      },
      true);
  tasks.AddTask(
      [&] {
        done += "x";
        throw Error("no luck");
      },
      false);
  frame();
  EXPECT_EQ(done, "");
  tasks.CPUFree();
  frame();
  frame();
  // Nothing runs before CPUFree(). A task added by another goes behind those that wait, so 2
  // follows x. The one that throws doesn't stop the others and isn't repeated, though it was added
  // to stay, as "often" was.
  EXPECT_EQ(done, "o1x2o");
  tasks.RemoveTask(often);
  frame();
  EXPECT_EQ(done, "o1x2o");
}

}  // namespace
