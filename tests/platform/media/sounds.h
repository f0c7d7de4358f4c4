// Sounds and banks for tests, made by code.
#pragma once

#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "platform/base/pack.h"
#include "platform/media/sound.h"

namespace platform {

// A sine of 440 Hz with a peak of 8000 in one channel; 0.25 seconds at the default rate give 2000
// samples.
inline std::vector<int16_t> tone(double seconds, int rate = 8000) {
  // Rounded, since a product just below a whole number would otherwise lose a sample.
  std::vector<int16_t> samples(size_t(std::lround(seconds * rate)));
  for (size_t i = 0; i < samples.size(); ++i) samples[i] = int16_t(8000 * std::sin(double(i) * 440 * 6.283 / rate));
  return samples;
}
inline Bytes wav(double seconds) { return encodeWav(tone(seconds), 1, 8000); }

inline Bytes soundBank(const std::string& json, const std::vector<std::pair<std::string, Bytes>>& files = {}) {
  ZipWriter zip;
  zip.add("bank.json", ByteView(json).copy());
  for (const auto& [name, content] : files) zip.add(name, content);
  return zip.finish();
}

}  // namespace platform
