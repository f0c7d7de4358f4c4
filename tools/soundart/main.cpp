// Makes the demo's sounds: tools_soundart demo/content/sounds
#include <cmath>
#include <cstdio>
#include <functional>
#include <random>
#include <vector>

#include "platform/io/file.h"
#include "platform/media/sound.h"

using namespace platform;

namespace {

constexpr int kRate = 22050;
constexpr double kTurn = 2 * M_PI;

// What runs over its end is heard at its beginning, so that it can loop.
class Track {
 public:
  explicit Track(double seconds) : samples_(size_t(seconds * kRate)) {}

  Track& add(double at, double seconds, const std::function<double(double time)>& wave) {
    for (size_t i = 0; i < size_t(seconds * kRate); ++i)
      samples_[(size_t(at * kRate) + i) % samples_.size()] += float(wave(double(i) / kRate));
    return *this;
  }
  // A plucked string: its overtones die first.
  Track& pluck(double at, double pitch, double volume, double seconds) {
    return add(at, seconds, [=](double t) {
      double sum = 0;
      for (int n = 1; n <= 4; ++n) sum += std::sin(kTurn * pitch * n * t) * std::exp(-t / seconds * 4 * n) / (n * n);
      return sum * volume * swell(t, 0.004, seconds);
    });
  }
  // `bright` is from 0, a rumble, to 1, a hiss.
  Track& noise(double at, double volume, double bright, double rise, double seconds) {
    return add(at, seconds, [&, low = 0.0, lower = 0.0](double t) mutable {
      low += bright * (double(dice_()) / dice_.max() * 2 - 1 - low);
      lower += bright * (low - lower);
      return lower * volume * swell(t, rise, seconds) * swell(t, rise, seconds);
    });
  }
  void save(const std::string& file) const {
    std::vector<int16_t> whole(samples_.size());
    toSamples(samples_, whole.data());
    replaceFile(file, encodeWav(whole, 1, kRate));
  }

  static double swell(double t, double rise, double seconds) {
    return std::min(t / rise, (seconds - t) / (seconds - rise));
  }

 private:
  std::vector<float> samples_;
  std::minstd_rand dice_;
};

double note(int halfTones) { return 261.63 * std::pow(2, halfTones / 12.0); }

// Four bars in five tones, over broken chords.
Track valley() {
  constexpr double beat = 0.5;
  constexpr int rest = -99, roots[] = {-12, -15, -10, -17};
  constexpr int tune[] = {7,  rest, 9,  12, 16, rest, 14, 12, 9, rest, rest, 7, 9, 12,   rest, rest,
                          14, rest, 12, 9,  7,  rest, 4,  2,  4, 7,    rest, 2, 0, rest, rest, rest};
  Track track(32 * beat);
  for (int i = 0; i < 32; ++i) {
    const int broken[] = {0, 7, 12, 7};
    if (i % 2 == 0) track.pluck(i * beat, note(roots[i / 8] + broken[i / 2 % 4]), 0.16, 3);
    if (tune[i] == rest) continue;
    track.pluck(i * beat, note(tune[i]), 0.2, 2.2).pluck((i + 0.75) * beat, note(tune[i]), 0.04, 2.2);
  }
  return track;
}

// A soft chord that goes on evenly: each pitch fits into its two seconds a whole number of times.
Track hum() {
  Track track(2);
  for (const double pitch : {131.0, 196.0, 262.0, 330.0})
    track.add(0, 2, [=](double t) { return 12 / pitch * std::sin(kTurn * pitch * t); });
  return track;
}

Track tone(double pitch, double seconds) {
  return Track(seconds).add(0, seconds, [=](double t) { return 0.4 * std::sin(kTurn * pitch * t); });
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) return std::fputs("usage: tools_soundart FOLDER\n", stderr), 2;
  const auto to = [&](const char* name) { return joinPath(arguments[1], name); };
  valley().save(to("music/valley.wav"));

  Track(0.09).pluck(0, 880, 0.3, 0.09).noise(0, 0.2, 0.5, 0.001, 0.02).save(to("common/click.wav"));
  Track(0.14).noise(0, 0.8, 0.12, 0.01, 0.14).pluck(0, 90, 0.2, 0.1).save(to("common/step1.wav"));
  Track(0.14).noise(0, 0.7, 0.16, 0.015, 0.13).pluck(0, 80, 0.2, 0.1).save(to("common/step2.wav"));
  Track(0.3).noise(0, 0.7, 0.35, 0.002, 0.16).pluck(0, 110, 0.5, 0.3).save(to("common/hit.wav"));
  Track(0.45).noise(0, 0.6, 0.3, 0.12, 0.45).save(to("common/whoosh.wav"));
  Track chime(1.4);
  for (int i = 0; const int step : {12, 16, 19, 24}) chime.pluck(0.09 * i++, note(step), 0.18, 1.1);
  chime.save(to("common/chime.wav"));

  hum().save(to("story/hum.wav"));
  Track blessing(2.4);
  for (int i = 0; const int step : {7, 12, 14, 16, 19, 24}) blessing.pluck(0.11 * i++, note(step), 0.17, 1.8);
  blessing.save(to("story/blessing.wav"));

  tone(440, 0.5).save(to("tones/low.wav"));
  tone(660, 0.5).save(to("tones/high.wav"));
}
