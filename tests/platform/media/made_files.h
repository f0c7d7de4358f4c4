// Sounds, banks and movies for tests, made by code.
#pragma once

#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/math.h"
#include "platform/base/pack.h"
#include "platform/media/sound.h"
#include "tests/platform/app/temp_home.h"
#include "tools/movie_writer.h"

namespace platform {

// One channel of a 440 Hz sine with a peak of 8000. Rounding keeps a length such as 0.28 * 8000 at
// 2240 samples even if the product falls just below it.
inline std::vector<int16_t> tone(double seconds, int rate = 8000) {
  std::vector<int16_t> samples(size_t(std::lround(seconds * rate)));
  for (size_t i = 0; i < samples.size(); ++i) samples[i] = int16_t(8000 * std::sin(double(i) * 440 * 6.283 / rate));
  return samples;
}
// The rate must be the default one of tone, or the sound would have another length and pitch.
inline Bytes wav(double seconds) { return encodeWav(tone(seconds), 1, 8000); }

// The names of the files must be those that the JSON uses, such as "a.wav".
inline Bytes soundBank(const std::string& json, const std::vector<std::pair<std::string, Bytes>>& files = {}) {
  ZipWriter zip;
  zip.add("bank.json", ByteView(json).copy());
  for (const auto& [name, content] : files) zip.add(name, content);
  return zip.finish();
}

inline constexpr Color32 red{255, 0, 0}, blue{0, 0, 255}, green{0, 255, 0}, white{255, 255, 255};

// A red and a blue half under a white bar, and from the middle on green; 10 pictures of 0.1 seconds.
inline Bytes makeMovie(const std::string& extension, double soundSeconds = 1, int width = 64) {
  TempHome home;
  makeFolders(home.path);
  const std::string path = home.path + "/movie" + extension;
  MovieWriter movie(path, width, 64, 10, soundSeconds > 0);
  if (soundSeconds > 0) movie.addSound(tone(soundSeconds, MovieWriter::soundRate));
  for (int i = 0; i < 10; ++i) {
    Picture picture{width, 64, {}};
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < width; ++x) {
        // The first match wins: pictures 5 to 9 are all green, and before them rows from 48 on are
        // white over both halves.
        const Color32 c = i >= 5 ? green : y >= 48 ? white : x < width / 2 ? red : blue;
        picture.pixels.insert(picture.pixels.end(), {c.r, c.g, c.b, 255});
      }
    movie.addPicture(picture);
  }
  // The movie has to be finished before its file is read.
  movie.finish();
  return readFile(path);
}
// Made at the first call and then shared, as encoding takes time.
inline const Bytes& mp4() {
  static const Bytes file = makeMovie(".mp4");
  return file;
}

}  // namespace platform
