// The parts of the layer at work together, as a program has them: whole frames from the first to an orderly end.
#include "platform/app/input.h"
#include "platform/app/lifecycle.h"
#include "platform/app/time.h"
#include "platform/assets/resources.h"
#include "platform/base/log.h"
#include "platform/classes.h"
#include "platform/gfx/render/camera.h"
#include "platform/io/main_queue.h"
#include "platform/io/thread.h"
#include "platform/io/web_request.h"
#include "platform/media/audio_source.h"
#include "platform/media/media_player.h"
#include "platform/object/clone.h"
#include "platform/object/find.h"
#include "platform/object/message.h"
#include "platform/object/phases.h"
#include "platform/object/routine.h"
#include "platform/phone/plugin.h"
#include "platform/registry/factory.h"
#include "platform/registry/tree.h"
#include "platform/startui/widgets.h"
#include "tests/local_server.h"
#include "tests/picture_test.h"
#include "tests/platform/app/temp_home.h"
#include "tests/platform/media/made_files.h"

using namespace platform;
using namespace platform::startui;

namespace {

// Record of the callbacks in the order they ran; the fixture's constructor empties it for each
// test.
std::string trace;

// Writes its id and the callback's name to the trace. The tree file sets the ids A and B; an actor
// added by name keeps "C".
struct Actor : Component {
  std::string id = "C";
  Ref<Actor> other;
  void note(const char* callback) { trace += id + "." + callback + " "; }
  void onCreated() override { note("created"); }
  void onEnabled() override { note("enabled"); }
  void onStarted() override { note("started"); }
  void onDisabled() override { note("disabled"); }
  void onDestroyed() override { note("destroyed"); }
  // A linked actor is named after a plus sign, as in "A.sword+B", which shows that the reference
  // in the file was resolved.
  void OnHit(std::string by) { trace += id + "." + by + (other ? "+" + other->id : "") + " "; }
  static void describe(ClassOf<Actor>& c) {
    c.name("test.Actor").base<Component>();
    c.save("id", &Actor::id).save("other", &Actor::other).msg("OnHit", &Actor::OnHit);
  }
};

class Program : public PictureTest {
 protected:
  static void SetUpTestSuite() {
    registerPlatformClasses();
    registerClass<Actor>();
  }
  Program() {
    // The clock advances by 0.02 per frame whatever the real time, so counts of frames can stand
    // for seconds; the destructor sets the step back to 0.
    setManualStep(0.02);
    trace.clear();
  }
  ~Program() override {
    // home is a member, so it is still there while the objects are destroyed here.
    destroyEverything();
    freeDeadMemory();
    setManualStep(0);
  }

  // Frames until `done` answers true; work on other threads takes real time.
  template <class F>
  static bool framesUntil(F done, int most = 2000) {
    // Runs a frame before it asks for the first time, and sleeps so that 2000 frames give other
    // threads at least four seconds.
    for (int i = 0; i < most; ++i) {
      runFrame();
      if (done()) return true;
      sleepFor(0.002);
    }
    return false;
  }

  TempHome home;
};

// Builds from a template, sends messages, destroys, and ends the program.
struct Director : Component {
  Ref<SceneObject> hero;
  // The coroutine outlives the onStarted() call that starts it. Each "| " is written just before a
  // wait, so what follows it in the trace happened after the coroutine had paused.
  static Routine play(Director& self) {
    SceneObject& copy = *clone(*self.hero);
    copy.setName("hero");
    trace += "| ";
    co_await nextFrame();
    addComponent(copy, "test.Actor");
    // send() runs the handlers at once and on this object alone, so the arm's B hears nothing, and
    // C answers before it has started. post() finds the object by name, and its message arrives
    // after the coroutine has paused.
    send(copy, "OnHit", "sword");
    post("hero", "OnHit", "stone");
    trace += "| ";
    co_await nextFrame();
    copy.setActive(false);
    copy.setActive(true);
    // destroy() waits: the last callbacks come after the mark, and by the end of the frame the
    // object is gone. copy may not be used from then on.
    destroy(&copy);
    trace += "| ";
    co_await endOfFrame();
    trace += findActive("hero") ? "still there " : "gone ";
    quit();
  }
  void onStarted() override { start(play(*this)); }
  static void describe(ClassOf<Director>& c) { c.name("test.Director").base<Component>(); }
};

TEST_F(Program, ATreeFileComesToLife) {
  replaceFile(home.path + "/hero.json", R"({"name": "template", "components": [
      {"id": 1, "type": "test.Actor", "fields": {"id": "A", "other": "#2"}}],
    "children": [{"name": "arm", "components": [{"id": 2, "type": "test.Actor", "fields": {"id": "B"}}]}]})");
  SceneObject::make("director")->add<Director>().hero = readTree(parseJson(readText(home.path + "/hero.json")));
  // quit() ends the loop; the 100 frames are the limit should the coroutine not get that far.
  EXPECT_EQ(runLoop({.headless = true, .step = 0.02, .frames = 100}), 0);
  EXPECT_EQ(trace,
            "A.created A.enabled B.created B.enabled | A.started B.started "
            "C.created C.enabled A.sword+B C.sword | C.started A.stone+B C.stone "
            "A.disabled C.disabled B.disabled A.enabled C.enabled B.enabled | "
            "A.disabled C.disabled B.disabled A.destroyed C.destroyed B.destroyed gone ");
}

// A start screen as the program shows it: everything that other units bring meets in its frames.
struct Loading : Component {
  Ref<Image> bar;
  // One step adds 0.02, so an empty bar takes about 50 steps to fill and then stays at 1.
  void onFixed() override { bar->fillAmount = std::min(bar->fillAmount + 0.02f, 1.0f); }
  static void describe(ClassOf<Loading>& c) { c.name("test.Loading").base<Component>(); }
};

TEST_F(Program, AStartScreenWithAllItsParts) {
  setResolution(320, 180, false);
  LocalServer server;
  Picture blue{4, 4, {}};
  for (int i = 0; i < 16; ++i) blue.pixels.insert(blue.pixels.end(), {0, 0, 255, 255});
  const Bytes png = encodePng(blue);
  server.serve("/picture.png", std::string(png.begin(), png.end()));

  SceneObject& game = *SceneObject::make("Game");
  SceneObject& screen = *clone(*builtIn().load<SceneObject>("FirstMeet"));
  auto& loading = game.add<Loading>();
  loading.bar = screen.transform().find("loadingview/bar_loading")->object().get<Image>();
  loading.bar->fillAmount = 0;
  // 25 frames of 0.02 seconds make about 25 steps of 0.02, or 0.5; the tolerance allows one step
  // more or less.
  for (int i = 0; i < 25; ++i) runFrame();
  EXPECT_NEAR(loading.bar->fillAmount, 0.5f, 0.021f) << "a fixed step every 0.02 seconds";

  // A dialog whose button clicks, makes a sound and takes the dialog away.
  SceneObject& dialog = *clone(*builtIn().load<SceneObject>("ui_first_alert"), &screen.transform());
  auto* click = create<AudioClip>(Sound::fromFile(wav(0.1)));
  auto& source = game.add<AudioSource>();
  source.clip = click;
  source.playOnAwake = false;
  auto& ok = *dialog.transform().find("btn_ok")->object().get<Button>();
  ok.clicked.add([&] {
    source.play();
    destroyNow(&dialog);
  });
  // Turns false when the dialog is destroyed, which is how the test sees the effect of the click.
  const Ref<SceneObject> open = &dialog;
  runFrame();
  const Rect place = ok.object().get<Rectangle>()->box();
  const Vec2 middle(place.x + place.width / 2, place.y + place.height / 2);
  input::feedKey(Key::Mouse0, false);
  input::feedMouse(middle);
  // Press and release are fed together but take separate frames: the dialog is still open after
  // the first and gone after the second.
  input::feedKey(Key::Mouse0, true);
  input::feedKey(Key::Mouse0, false);
  runFrame();
  EXPECT_TRUE(open);
  runFrame();
  EXPECT_FALSE(open);
  EXPECT_TRUE(source.playing());
  EXPECT_TRUE(framesUntil([&] { return !source.playing(); }, 10)) << "a short sound ends";

  // A picture from the web, and a movie beside it.
  const auto show = [&](const char* name, Vec2 at) -> RawImage& {
    SceneObject& object = *SceneObject::make(name);
    object.transform().setParent(&screen.transform(), Transform::Keep::Local);
    auto& image = object.add<RawImage>();
    image.rectangle().size = {40, 40};
    image.rectangle().setAnchoredPosition(at);
    return image;
  };
  RawImage& picture = show("picture", {-60, 0});
  RawImage& movie = show("movie", {60, 0});
  WebRequest request(server.url("/picture.png"));
  request.setDecoder([](const Bytes& file) { return std::any(decodePicture(file)); });
  request.send([&](WebRequest& r) {
    // ASSERT_EQ leaves just this callback, not the test. On an error the texture stays empty and
    // framesUntil() below gives up after its 2000 frames.
    ASSERT_EQ(r.error(), "");
    picture.texture = Texture2D::fromPicture(*r.decoded<Picture>());
  });
  replaceFile(home.path + "/logo.mp4", mp4());
  auto& player = movie.object().add<MediaPlayer>();
  bool finished = false;
  player.happened.add(
      [&](MediaPlayer&, MediaEvent event, MediaError) { finished |= event == MediaEvent::FinishedPlaying; });
  movie.object().add<MovieDisplay>().player = &player;
  ASSERT_TRUE(player.open(MediaLocation::AbsolutePathOrUrl, home.path + "/logo.mp4", true));
  EXPECT_TRUE(framesUntil([&] { return picture.texture; }));
  Picture seen;
  // Reads the screen within the frame, once the picture has its texture. The slot is emptied
  // afterwards because the callback holds a reference to the local seen.
  frameSlots().endOfFrame.add([&] { seen = readScreen(); });
  runFrame();
  frameSlots().endOfFrame.clear();
  // The picture was placed 60 to the left of the centre of a 320 by 180 screen: 160 - 60 = 100.
  expectPixels(seen, {{"the picture", 100, 90, {0, 0, 255}}});
  EXPECT_TRUE(framesUntil([&] { return finished; }, 100));
}

}  // namespace
