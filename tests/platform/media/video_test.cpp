/*
 * Plays small made movies and sounds through the reader, the video and media players, bundles and
 * the start screens, and judges them by pixel colours, event traces and logged lines. The made
 * movie shows red, blue and white areas first and plain green later, so three pixels tell which
 * picture is up and whether it lies right. The fixture steps the clock by 0.1 seconds a frame, so
 * one round takes about ten frames. Lines of the kind Info don't count as logged.
 */
#include "app/Classes.h"
#include "platform/app/time.h"
#include "platform/assets/resources.h"
#include "platform/base/log.h"
#include "platform/classes.h"
#include "platform/gfx/render/camera.h"
#include "platform/io/thread.h"
#include "platform/io/url.h"
#include "platform/media/media_player.h"
#include "platform/media/video_player.h"
#include "platform/media/video_reader.h"
#include "platform/object/clone.h"
#include "platform/object/find.h"
#include "platform/object/phases.h"
#include "platform/startui/widgets.h"
#include "tests/local_server.h"
#include "tests/picture_test.h"
#include "tests/platform/app/temp_home.h"
#include "tests/platform/media/made_files.h"

using namespace platform;

namespace {

class VideoTest : public PictureTest {
 protected:
  static void SetUpTestSuite() {
    registerPlatformClasses();
    client::registerAppClasses();
  }
  VideoTest() {
    setManualStep(0.1);
    logged().add(listener);
  }
  ~VideoTest() override {
    logged().remove(listener);
    destroyEverything();
    freeDeadMemory();
    setManualStep(0);
  }

  VideoClip* clip(Bytes file = mp4()) {
    auto* clip = create<VideoClip>();
    clip->file = VideoFile::read(std::move(file));
    return clip;
  }
  static std::string name(const Color32& c) {
    // Video coding is lossy, so each channel may be off by up to 59.
    const auto near = [&](Color32 w) {
      return std::abs(c.r - w.r) < 60 && std::abs(c.g - w.g) < 60 && std::abs(c.b - w.b) < 60;
    };
    return near(red) ? "red" : near(blue) ? "blue" : near(green) ? "green" : near(white) ? "white" : "other";
  }

  std::vector<std::string> log;
  LogEvent::Handler listener = [this](const std::string& line, const std::string&, LogKind kind) {
    if (kind != LogKind::Info) log.push_back(line);
  };
};

TEST_F(VideoTest, ReadsWhatEncodersWrite) {
  for (const char* extension : {".mp4", ".webm"})
    for (const double sound : {0.0, 0.4, 0.9, 1.5}) {
      SceneObject* object = SceneObject::make("player");
      auto& player = object->add<VideoPlayer>();
      player.clip = clip(makeMovie(extension, sound));
      player.renderMode = VideoRenderMode::ApiOnly;
      int frames = 0, ends = 0;
      player.loopPointReached.add([&](VideoPlayer&) { ++ends; });
      std::string seen;
      for (runFrame(); player.playing() && frames < 30; ++frames, runFrame()) {
        auto* texture = static_cast<Texture2D*>(player.texture());
        const std::string colors = name(texture->getPixels32(10, 10, 1, 1)[0]) +
                                   name(texture->getPixels32(50, 10, 1, 1)[0]) +
                                   name(texture->getPixels32(10, 58, 1, 1)[0]);
        // Added only when the colours change, so the text lists the pictures in order, however
        // many frames each one stayed.
        if (!seen.ends_with(colors)) seen += " " + colors;
      }
      const std::string what = extension + (" with sound of " + std::to_string(sound));
      EXPECT_EQ(seen, " redbluewhite greengreengreen") << what;
      EXPECT_EQ(ends, 1) << what;
      // The longer of picture and sound decides: up to 0.9 seconds of sound leave the ten frames
      // of the picture, 1.5 seconds make about sixteen.
      EXPECT_NEAR(frames, sound > 1 ? 16 : 10, 1) << what;
      // The handler above refers to ends, which goes with this round.
      destroyNow(object);
    }
}

TEST_F(VideoTest, PicturesOfAnyWidthAreWholeUpToTheirEdges) {
  // None is a multiple of 16, for instance 74 = 4 * 16 + 10, so rows stored wider than the picture
  // would show as a wrong colour at its edge.
  for (const int width : {74, 90, 1080}) {
    VideoReader reader(std::make_shared<const Bytes>(makeMovie(".mp4", 0, width)));
    Picture picture;
    double time = 0;
    ASSERT_EQ(reader.readPicture(picture, time), VideoReader::Answer::Here);
    for (int y = 0; y < 40; ++y)
      EXPECT_EQ(name(pixel(picture, 0, y)) + name(pixel(picture, width - 1, y)), "redblue") << width << ", row " << y;
  }
}

TEST_F(VideoTest, EndsAtEveryLoopAndMayGoWithItsLastEvent) {
  SceneObject* object = SceneObject::make("player");
  auto& player = object->add<VideoPlayer>();
  player.clip = clip();
  player.looping = true;
  std::string trace;
  player.prepared.add([&](VideoPlayer&) { trace += "prepared "; });
  player.started.add([&](VideoPlayer&) { trace += "started "; });
  // The count lives in the handler itself. Clearing looping at the second end comes too late to
  // prevent the next round, so a third one follows, and its end destroys the player from within
  // its own event.
  player.loopPointReached.add([&, ends = 0](VideoPlayer& p) mutable {
    trace += "end ";
    if (++ends == 2) p.looping = false;
    if (ends == 3) destroyNow(&p);
  });
  // Runs after the handler above even when that one has just destroyed the player, so p must stay
  // readable until the event is through.
  player.loopPointReached.add([&](VideoPlayer& p) { trace += p.playing() ? "on " : "over "; });
  const Ref<VideoPlayer> watched = &player;
  for (int i = 0; i < 45; ++i) {
    runFrame();
    // Fifteen frames in, at 1.4 seconds, the second round of a movie of one second stands at 0.4.
    // The player still lives here; after the loop it is gone and may not be touched.
    if (i == 14) {
      EXPECT_NEAR(player.time(), 0.4, 0.11) << "times begin anew with every round";
    }
  }
  EXPECT_EQ(trace, "prepared started end on end on end over ");
  EXPECT_FALSE(watched);
}

TEST_F(VideoTest, SeveralAtOnceInAllPlaces) {
  SceneObject* eye = SceneObject::make("camera");
  auto& camera = eye->add<Camera>();
  camera.clearMode = ClearMode::Color;
  auto& over = eye->add<VideoPlayer>();
  over.clip = clip();
  RenderTexture* target = create<RenderTexture>(32, 32);
  auto& into = SceneObject::make("into")->add<VideoPlayer>();
  // Both players share one clip, so the playing position has to belong to the player: later one
  // shows green while the paused one stays at its first picture.
  into.clip = over.clip;
  into.renderMode = VideoRenderMode::RenderTexture;
  into.targetTexture = target;
  for (int i = 0; i < 3; ++i) runFrame();
  setResolution(128, 64, false);
  const Picture wide = drawFrame();
  expectPixels(wide, {});
  // Filling 128 columns makes the square movie 128 high, of which rows 32 to 95 are seen. Row 61
  // is thus (61 + 32) / 2 = 46 of the movie, still blue; squeezed it would be white.
  EXPECT_EQ(name(pixel(wide, 60, 2)) + name(pixel(wide, 67, 61)), "redblue") << "too high to fit: cut, not squeezed";
  setResolution(64, 64, false);
  into.pause();
  for (int i = 0; i < 5; ++i) runFrame();
  const Picture screen = drawFrame(), texture = readTarget(*target);
  expectPixels(screen, {});
  expectPixels(texture, {});
  EXPECT_EQ(name(pixel(screen, 10, 10)), "green");
  EXPECT_EQ(name(pixel(texture, 5, 5)) + name(pixel(texture, 25, 5)) + name(pixel(texture, 5, 29)), "redbluewhite");
  over.stop();
  EXPECT_EQ(name(pixel(drawFrame(), 10, 10)), "other") << "the camera's own picture is back";
}

TEST_F(VideoTest, MediaPlayersTellHowItWent) {
  TempHome home;
  LocalServer server;
  setSetting("folders.assets", home.path);
  replaceFile(home.path + "/movie/a.mp4", mp4());
  // The two iterators come from separate calls, which works only if mp4() returns a reference to
  // one and the same object.
  Bytes half(mp4().begin(), mp4().begin() + ptrdiff_t(mp4().size() / 2));
  const std::string text(mp4().begin(), mp4().end());
  replaceFile(home.path + "/half.mp4", half);
  replaceFile(home.path + "/text.mp4", "no movie at all");
  replaceFile(home.path + "/empty.mp4", "");
  replaceFile(home.path + "/sound.mp4", wav(1));
  server.serve("/a.mp4", text);
  // Announces the full length but sends half, so the transfer counts as broken off and not as a
  // short file.
  server.on("/cut.mp4", [&](const LocalServer::Request&) {
    return LocalServer::Answer{.body = text.substr(0, text.size() / 2), .announced = int64_t(text.size())};
  });

  auto& player = SceneObject::make("player")->add<MediaPlayer>();
  std::string trace;
  player.happened.add([&](MediaPlayer&, MediaEvent event, MediaError error) {
    // Indexed by the number of the event, so the order has to match that of MediaEvent.
    const char* names[] = {"ready ", "started ", "finished ", "error "};
    trace += names[int(event)];
    if (error != MediaError::None) trace += std::to_string(int(error)) + " ";
  });
  const auto relative = MediaLocation::RelativeToAssets, absolute = MediaLocation::AbsolutePathOrUrl;
  struct Case {
    MediaLocation location;
    std::string path;
    // A web address opens at once and fails later through an event; a bad local file is refused by
    // open() itself, without an event.
    bool opens;
    std::string trace;
  };
  for (const Case& c : std::vector<Case>{
           {relative, "movie/a.mp4", true, "ready started finished "},
           {absolute, home.path + "/movie/a.mp4", true, "ready started finished "},
           {absolute, server.url("/a.mp4"), true, "ready started finished "},
           {absolute, server.url("/missing.mp4"), true, "error 100 "},
           {absolute, server.url("/cut.mp4"), true, "error 100 "},
           {relative, "missing.mp4", false, ""},
           {relative, "../../etc/passwd", false, ""},
           {relative, "half.mp4", false, ""},
           {relative, "text.mp4", false, ""},
           {relative, "empty.mp4", false, ""},
           {relative, "sound.mp4", false, ""},
       }) {
    trace.clear();
    log.clear();
    EXPECT_EQ(player.open(c.location, c.path, true), c.opens) << c.path;
    for (int i = 0; i < 500 && player.playing(); ++i) {
      runFrame();
      // The manual clock doesn't wait, but the server's answer needs real time.
      if (isWebAddress(c.path)) sleepFor(0.01);
    }
    EXPECT_EQ(trace, c.trace) << c.path;
    // A failure leaves exactly one line, whether open() or an event tells of it.
    EXPECT_EQ(log.size(), c.trace.ends_with("finished ") ? 0 : 1) << c.path;
  }
  // Whoever leaves doesn't wait for a slow server.
  server.on("/slow.mp4", [](const LocalServer::Request&) { return LocalServer::Answer{.body = "x", .delay = 60}; });
  player.open(absolute, server.url("/slow.mp4"), true);
  // Lets the request get under way, so that the player is destroyed in the midst of it.
  sleepFor(0.2);
  const auto began = std::chrono::steady_clock::now();
  destroyNow(&player);
  freeDeadMemory();
  EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(30));
  setSetting("folders.assets", "");
}

TEST_F(VideoTest, BundlesBringSoundsAndMovies) {
  const Bytes broken = ByteView("OggS and no more").copy();
  ZipWriter zip;
  zip.add("bell.wav", wav(0.5));
  zip.add("intro.mp4", mp4());
  zip.add("broken.ogg", broken);
  zip.add("broken.webm", broken);
  Bundle* bundle = Bundle::open(zip.finish(), "media");
  ASSERT_TRUE(bundle);
  EXPECT_NEAR(bundle->load<AudioClip>("bell")->seconds(), 0.5, 1e-3);
  const Ref<VideoClip> intro = bundle->load<VideoClip>("intro");
  const Ref<Object> copy = cloneAsset(*intro);
  EXPECT_EQ(static_cast<VideoClip&>(*copy).width(), 64);
  EXPECT_EQ(log.size(), 0u);
  // The asked type picks between the two files named broken. The second load runs only because the
  // first yields nothing, and both have to run for the two lines below.
  EXPECT_FALSE(bundle->load<AudioClip>("broken") || bundle->load<VideoClip>("broken"));
  EXPECT_EQ(log.size(), 2u) << "a line each";
  // Takes the loaded clip along, but not its clone, which lives on by itself.
  bundle->unload(true);
  EXPECT_FALSE(intro);
  EXPECT_TRUE(copy);
}

TEST_F(VideoTest, FullScreenCoversEverythingUntilItEnds) {
  TempHome home;
  setResolution(128, 64, false);
  replaceFile(home.path + "/a.mp4", mp4());
  playFullScreenMovie(home.path + "/missing.mp4");
  EXPECT_FALSE(findActive("FullScreenMovie"));
  playFullScreenMovie(home.path + "/a.mp4");
  for (int i = 0; i < 3; ++i) runFrame();
  const Picture picture = drawFrame();
  // The square movie is 64 wide on a screen of 128, so 32 columns at each side stay black.
  expectPixels(picture, {{"black beside the movie", 10, 32, {0, 0, 0}}});
  EXPECT_EQ(name(pixel(picture, 40, 10)) + name(pixel(picture, 90, 10)) + name(pixel(picture, 64, 60)), "redbluewhite");
  for (int i = 0; i < 12; ++i) runFrame();
  EXPECT_FALSE(findActive("FullScreenMovie"));
}

TEST_F(VideoTest, StartScreensShowMovies) {
  TempHome home;
  setResolution(1280, 720, false);
  SceneObject* logo = clone(*builtIn().load<SceneObject>("FirstLogo"));
  auto& player = *logo->get<VideoPlayer>();
  auto& image = *logo->getInChildren<startui::RawImage>();
  // One texture joins the two: the player draws into what the image shows.
  image.texture = player.targetTexture = create<RenderTexture>(1280, 720, 1);
  int ends = 0;
  player.loopPointReached.add([&](VideoPlayer&) { ++ends; });
  runFrame();
  EXPECT_FALSE(player.playing());
  player.play();
  for (int i = 0; i < 17; ++i) runFrame();
  const Picture picture = drawFrame();
  expectPixels(picture, {});
  EXPECT_GT(pixel(picture, 640, 340).r, 120) << "the title shines";
  for (int i = 0; i < 18; ++i) runFrame();
  EXPECT_EQ(ends, 1);
  destroyNow(logo);

  SceneObject* view = clone(*builtIn().load<SceneObject>("MovieView"));
  replaceFile(home.path + "/a.mp4", mp4());
  view->getInChildren<MovieDisplay>()->play(home.path + "/a.mp4", true);
  for (int i = 0; i < 3; ++i) runFrame();
  const Picture movie = drawFrame();
  expectPixels(movie, {});
  // A square of 720 rows on 1280 columns spans 280 to 1000, so 450 and 830 lie left and right of
  // its middle, and row 650 is about 58 of 64, in the white area.
  EXPECT_EQ(name(pixel(movie, 450, 100)) + name(pixel(movie, 830, 100)) + name(pixel(movie, 640, 650)), "redbluewhite");
}

}  // namespace
