#include <gtest/gtest.h>
#include <sndfile.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <functional>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/app/window.h"
#include "platform/base/random.h"
#include "platform/io/file.h"
#include "platform/io/thread.h"
#include "platform/media/audio_source.h"
#include "platform/media/studio.h"
#include "platform/media/video.h"
#include "tests/platform/app/temp_home.h"
#include "tests/platform/media/made_files.h"
#include "tests/platform/object/world.h"

using namespace platform;

namespace {

class AudioTest : public World {
 protected:
  template <class F>
  static void frame(const F& within) {
    World::frame(within);
    frameSlots().media();
  }
  static std::string look(const AudioSource& s) {
    return (s.playing() ? "playing " : "stopped ") + std::to_string(std::lround(s.time() * 100) * 10);
  }
};

TEST_F(AudioTest, SourcesEndOnTime) {
  using Act = std::function<void(AudioSource&)>;
  struct Case {
    const char* what;
    std::vector<Act> acts;  // one a frame
    std::string trace;      // after each frame
  };
  const Act play = [](AudioSource& s) { s.play(); }, pause = [](AudioSource& s) { s.pause(); },
            unpause = [](AudioSource& s) { s.unpause(); };
  for (const Case& c : std::vector<Case>{
           {"ends at 0", {play, {}, {}, {}}, "playing 0, playing 100, playing 200, stopped 0"},
           {"plays by itself when it is enabled",
            {[](auto& s) { s.setEnabled(false), s.playOnAwake = true, s.setEnabled(true); }, {}, {}, {}},
            "playing 0, playing 100, playing 200, stopped 0"},
           {"again from the beginning", {play, {}, play, {}}, "playing 0, playing 100, playing 0, playing 100"},
           {"paused",
            {play, {}, pause, {}, unpause, {}},
            "playing 0, playing 100, stopped 200, stopped 200, playing 200, stopped 0"},
           {"looping",
            {[](auto& s) { s.loop = true, s.play(); }, {}, {}, {}, [](auto& s) { s.loop = false; }, {}, {}},
            "playing 0, playing 100, playing 200, playing 20, playing 120, playing 220, stopped 0"},
           {"twice as fast", {[](auto& s) { s.pitch = 2, s.play(); }, {}, {}}, "playing 0, playing 200, stopped 0"},
           {"from another time",
            {[](auto& s) { s.setTime(0.1f), s.play(); }, {}, {}},
            "playing 100, playing 200, stopped 0"},
           {"disabled", {play, {}, [](auto& s) { s.setEnabled(false); }}, "playing 0, playing 100, stopped 0"},
           {"its clip is taken away",
            {play, {}, [](auto& s) { s.clip = nullptr; }},
            "playing 0, playing 100, stopped 0"},
           {"its clip is destroyed",
            {play, {}, [](auto& s) { destroyNow(s.clip); }},
            "playing 0, playing 100, stopped 0"},
           {"its clip is empty", {[](auto& s) { s.clip->unload(), s.play(); }}, "stopped 0"},
       }) {
    auto& source = SceneObject::make("source")->add<AudioSource>();
    source.playOnAwake = false;
    source.clip = AudioClip::fromFile(wav(0.28), "tone");
    std::string trace;
    for (const Act& act : c.acts) {
      frame([&] {
        if (act) act(source);
      });
      trace += (trace.empty() ? "" : ", ") + look(source);
    }
    EXPECT_EQ(trace, c.trace) << c.what;
    destroyNow(source.clip);
    destroyNow(&source.object());
  }
}

// Whoever waits for its end would wait for ever.
TEST_F(AudioTest, AFileThatWasCutOffIsAsLongAsWhatIsLeft) {
  const TempHome home;
  makeFolders(home.path);
  const std::string path = home.path + "/long.ogg";
  SF_INFO info{.frames = 0, .samplerate = 8000, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
  SNDFILE* out = sf_open(path.c_str(), SFM_WRITE, &info);
  std::vector<int16_t> samples = tone(30);
  for (int16_t& s : samples) s = int16_t(s + randomInt(-8000, 8000));  // else the file is tiny
  sf_writef_short(out, samples.data(), sf_count_t(samples.size()));
  sf_close(out);
  Bytes file = readFile(path);
  EXPECT_DOUBLE_EQ(Sound::fromFile(file)->seconds(), 30);
  for (const size_t part : {2, 2}) {  // one that is unpacked as it plays, and a short one
    file.resize(file.size() / part);
    const auto sound = Sound::fromFile(file);
    EXPECT_GT(sound->seconds(), 0.5);
    EXPECT_LT(sound->seconds(), 20);
    std::vector<int16_t> all(samples.size());
    EXPECT_EQ(int64_t(sound->reader()->read(all.data(), all.size())), sound->frames());
  }
}

TEST_F(AudioTest, GetsQuieterWithTheDistance) {
  auto& ears = SceneObject::make("ears")->add<AudioListener>();
  ears.transform().setPosition({0, 0, -10});
  frame([] {});
  struct Case {
    RollOff rollOff;
    float blend, z, loudness;
  };
  for (const Case& c : {Case{RollOff::Logarithmic, 0, 90, 0.5f},
                        {RollOff::Logarithmic, 1, -9, 0.5f},
                        {RollOff::Logarithmic, 1, 0, 0.1f},
                        {RollOff::Logarithmic, 1, 5000, 0.02f},
                        {RollOff::Linear, 1, 16, 0.25f},
                        {RollOff::Linear, 0.5f, 5000, 0.25f},
                        {RollOff::Square, 1, 16, 0.125f},
                        {RollOff::Curve, 1, 15, 0.25f}}) {
    const VoiceSettings settings{.volume = 0.5f,
                                 .blend = c.blend,
                                 .position = {0, 0, c.z},
                                 .rollOff = c.rollOff,
                                 .minDistance = 2,
                                 .maxDistance = 50,
                                 .curve = Curve::line(0, 1, 1, 0)};
    EXPECT_NEAR(mixer::loudness(settings), c.loudness, 1e-3) << int(c.rollOff) << " at " << c.z;
  }
}

// What the sound card would get, written to a file by the driver, which takes a process of its own and real time.
// Nothing here counts on a time on the clock, as a busy machine may be late with everything: each sound is waited for
// until the file has all of it.
class SoundFile {
 public:
  explicit SoundFile(const std::string& path) : path_(path) {}

  void expectMore() {
    readOn();
    first_ = last_ = read_;
  }
  // Seconds from the first to the last sound since then.
  double heard() {
    readOn();
    return double(last_ - first_) / bytesPerSecond;
  }
  bool isOver() { return heard() > 0 && double(read_ - last_) / bytesPerSecond > 0.25; }

 private:
  static constexpr double bytesPerSecond = 48'000 * 2 * 4;  // at the most; silence is all zeros

  // Only what is new: the file grows all the time, and a slow machine would never have read all of it.
  void readOn() {
    std::ifstream file(path_, std::ios::binary);
    file.seekg(read_);
    for (char part[4096]; file.read(part, sizeof part), file.gcount() > 0;)
      for (std::streamsize i = 0; i < file.gcount(); ++i, ++read_) {
        if (part[i] == 0) continue;
        if (first_ == last_) first_ = read_;
        last_ = read_ + 1;
      }
  }

  const std::string path_;
  std::streamoff read_ = 0, first_ = 0, last_ = 0;  // places in it; the first and last are those of sounds
};

[[noreturn]] void playIntoFile(const std::string& folder) {
  setManualStep(0);
  replaceFile(
      folder + "/driver.conf",
      "[general]\ndrivers = wave\nchannels = stereo\nsample-type = float32\n[wave]\nfile = " + folder + "/heard.wav\n");
  setenv("ALSOFT_CONF", (folder + "/driver.conf").c_str(), 1);
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  openWindow(64, 64, false, "test");

  const auto framesUntil = [](const auto& done) {
    for (int i = 0; i < 6000 && !done(); ++i) {
      sleepFor(0.01);
      frameSlots().media();
    }
  };
  SoundFile file(folder + "/heard.wav");
  const auto hear = [&] { framesUntil([&] { return file.isOver(); }); };
  mixer::openAhead();
  // Until the card is open all is silent, so what begins before isn't heard from its beginning.
  Voice silence(Sound::fromSamples(std::vector<int16_t>(8000), 1, 8000));
  silence.setLoop(true);
  silence.play();
  framesUntil([&] { return silence.secondsAhead() && fileSize(folder + "/heard.wav") > 4096; });
  Voice left(Sound::fromFile(wav(0.3))), loop(Sound::fromFile(wav(0.08))), late(Sound::fromFile(wav(12)));
  left.settings.blend = 1;
  left.settings.position = {-1, 0, 0};
  file.expectMore();
  left.play();
  hear();
  loop.settings.pan = 1;
  file.expectMore();
  loop.play();
  frameSlots().media();
  loop.setLoop(true);  // when all of it is read
  framesUntil([&] { return file.heard() > 0.4; });
  loop.stop();
  hear();
  late.setTime(11.8);  // of a sound that is unpacked as it plays
  file.expectMore();
  late.play();
  hear();

  Studio studio;
  const auto bank =
      std::make_shared<const Bank>(soundBank(R"({"snapshots": [{"path": "snapshot:/Quiet", "set": {"vca:/All": 0.5}}],
                    "events": [{"path": "event:/a", "files": ["a.wav"], "vca": "vca:/All", "volume": 0.5}]})",
                                             {{"a.wav", wav(0.2)}}));
  studio.add(bank);
  const auto quiet = studio.play("snapshot:/Quiet");
  studio.volume("vca:/All")->set(0.5f);
  file.expectMore();
  studio.play("event:/a");
  hear();

  // The movie's clock follows its sound.
  VideoClip* clip = create<VideoClip>();
  clip->file = VideoFile::read(mp4());
  VideoPlayback movie(*clip);
  file.expectMore();
  movie.play();
  const double began = secondsSinceStart();
  framesUntil([&] {
    movie.update();
    return movie.ended();
  });
  const double took = secondsSinceStart() - began;
  hear();
  frameSlots().closing();
  _exit(took > 0.9 ? 0 : 1);
}

TEST(SoundCardDeathTest, HearsWhatPlays) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const TempHome home(getenv("HEARD"));  // that of the process that listens, if this one plays
  const std::string& folder = home.path;
  setenv("HEARD", folder.c_str(), 1);
  EXPECT_EXIT(playIntoFile(folder), testing::ExitedWithCode(0), "");
  unsetenv("HEARD");

  const auto heard = Sound::fromFile(readFile(folder + "/heard.wav"));
  ASSERT_EQ(heard->channels(), 2);
  std::vector<int16_t> samples(size_t(heard->frames()) * 2);
  heard->reader()->read(samples.data(), size_t(heard->frames()));
  // How long it was loud on the left, on the right and on both sides, and how long on both a little.
  double left = 0, right = 0, both = 0, little = 0;
  const size_t part = size_t(heard->rate() / 100) * 2;
  for (size_t at = 0; at + part <= samples.size(); at += part) {
    int peak[2] = {};
    for (size_t i = at; i < at + part; ++i) peak[i % 2] = std::max(peak[i % 2], std::abs(int(samples[i])));
    if (std::max(peak[0], peak[1]) < 300) continue;
    (peak[0] > 2 * peak[1] ? left : peak[1] > 2 * peak[0] ? right : peak[0] > 2000 ? both : little) += 0.01;
  }
  // On a busy machine the card runs dry now and then, and some of it is missing.
  const auto expectAbout = [](double seconds, double wanted, const char* what) {
    EXPECT_TRUE(seconds > wanted / 2 && seconds < wanted + 0.15) << what << ": " << seconds;
  };
  expectAbout(left, 0.3, "a whole sound");
  EXPECT_GT(right, 0.15) << "a looping sound of 0.08 seconds";
  expectAbout(both, 0.2 + 1, "a part of a long sound, and a movie's");
  expectAbout(little, 0.2, "an event at an eighth");
}

}  // namespace
