/*
 * Packs pictures into ETC2 blocks of 4 x 4 pixels. AppendEtc2 cuts out each block and appends 64
 * bits of alpha, if wanted, and 64 bits of colour. The encoders try several encodings, work out
 * what a decoder would show, and keep the one with the least squared error. Pixel i lies in column
 * i / 4 and row i % 4, and the bit positions depend on that. Of ETC2's colour modes, only the two
 * with halves and the planar one are tried.
 */
#include "demo/pack/Etc2.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace client {

namespace {

// 4 x 4 pixels, column by column, as the format counts them.
using Block = std::array<Color32, 16>;

// A candidate with the squared error of its block. The error starts at the maximum, so that the
// first real candidate wins; one being built starts at 0 and adds up.
struct Packed {
  uint64_t bits = 0;
  int error = std::numeric_limits<int>::max();
};
// On a tie the earlier one stays.
void keepBetter(Packed& best, const Packed& other) {
  if (other.error < best.error) best = other;
}

// Fills the low bits with the high ones, as a decoder does, so that the ends stay exact: 31 in 5
// bits gives 248 | 7 = 255, and 16 gives 128 | 4 = 132. Works from 4 bits up.
int widen(int value, int bits) { return value << (8 - bits) | value >> (2 * bits - 8); }
// The nearest step for a value from 0 to 255: 132 in 5 bits is 16.05, so 16, which widen turns
// back into 132.
int narrow(float value, int bits) {
  return int(std::lround(std::clamp(value, 0.0f, 255.0f) * float((1 << bits) - 1) / 255));
}
std::array<int, 3> partsOf(const Color32& c) { return {c.r, c.g, c.b}; }
int square(int v) { return v * v; }

// --- Halves: each has a colour, and its pixels are that much lighter or darker.

constexpr int kShades[8][2] = {{2, 8}, {5, 17}, {9, 29}, {13, 42}, {18, 60}, {24, 80}, {33, 106}, {47, 183}};

// Unflipped halves lie side by side, split by column; flipped ones lie one above the other, split
// by row.
bool inSecondHalf(size_t pixel, bool flipped) { return (flipped ? pixel % 4 : pixel / 4) >= 2; }

// The shades of one half around this colour: the table's number and the pixels' bits.
struct Shades {
  int table = 0, error = std::numeric_limits<int>::max();
  uint32_t bits = 0;
};
// Tries the eight tables, lets each pixel of the half take its nearest shade, and keeps the table
// with the least sum. Bits of the other half's pixels stay 0.
Shades shadesOf(const Block& block, bool flipped, bool second, const std::array<int, 3>& base) {
  Shades best;
  for (int table = 0; table < 8; ++table) {
    Shades now{.table = table, .error = 0};
    for (size_t i = 0; i < 16; ++i) {
      if (inSecondHalf(i, flipped) != second) continue;
      const std::array<int, 3> wanted = partsOf(block[i]);
      int least = std::numeric_limits<int>::max();
      uint32_t choice = 0;
      for (uint32_t shade = 0; shade < 4; ++shade) {
        // The low bit picks the smaller or larger change and the high bit its sign: in the first
        // table, shades 0 to 3 are +2, +8, -2 and -8.
        const int change = kShades[table][shade & 1] * (shade & 2 ? -1 : 1);
        int error = 0;
        for (size_t part = 0; part < 3; ++part) error += square(std::clamp(base[part] + change, 0, 255) - wanted[part]);
        if (error < least) least = error, choice = shade;
      }
      now.error += least;
      // The format keeps the two bits of a pixel apart, 16 places from each other.
      now.bits |= (choice & 1) << i | (choice >> 1) << (i + 16);
    }
    if (now.error < best.error) best = now;
  }
  return best;
}

Packed halves(const Block& block, bool flipped) {
  std::array<std::array<float, 3>, 2> mean{};
  // A half has 8 pixels, so adding eighths gives its mean.
  for (size_t i = 0; i < 16; ++i)
    for (size_t part = 0; part < 3; ++part) mean[inSecondHalf(i, flipped)][part] += float(partsOf(block[i])[part]) / 8;

  // The second colour is near the first, or both are coarser.
  std::array<std::array<int, 3>, 2> stored;
  const auto quantise = [&](int bits) {
    for (size_t half = 0; half < 2; ++half)
      for (size_t part = 0; part < 3; ++part) stored[half][part] = narrow(mean[half][part], bits);
  };
  quantise(5);
  bool near = true;
  for (size_t part = 0; part < 3; ++part) {
    // The step has three signed bits, so 16 and 19 fit together, while 16 and 20 make both colours
    // fall back to 4 bits.
    const int step = stored[1][part] - stored[0][part];
    near &= step >= -4 && step <= 3;
  }
  if (!near) quantise(4);

  Packed packed{.bits = uint64_t(near) << 33 | uint64_t(flipped) << 32, .error = 0};
  for (size_t part = 0; part < 3; ++part) {
    const auto first = uint64_t(stored[0][part]), second = uint64_t(stored[1][part]);
    // The step is kept as its low three bits, -1 as 7. The second colour is a 5-bit number itself,
    // so the sum can't leave the range and be taken for another mode.
    const uint64_t both = near ? first << 3 | ((second - first) & 7) : first << 4 | second;
    packed.bits |= both << (56 - 8 * part);
  }
  for (size_t half = 0; half < 2; ++half) {
    std::array<int, 3> base;
    for (size_t part = 0; part < 3; ++part) base[part] = widen(stored[half][part], near ? 5 : 4);
    const Shades shades = shadesOf(block, flipped, half == 1, base);
    // The halves have no pixel in common, so their bits can be merged.
    packed.bits |= uint64_t(shades.table) << (half == 0 ? 37 : 34) | shades.bits;
    packed.error += shades.error;
  }
  return packed;
}

// --- A slope: the colour changes evenly from the first pixel to those that would follow the row and the column.

Packed slope(const Block& block) {
  // Bits for red, green and blue.
  constexpr int bits[] = {6, 7, 6};
  uint64_t stored[3][3];  // by corner and part
  Packed packed{.error = 0};
  for (size_t part = 0; part < 3; ++part) {
    float mean = 0, right = 0, up = 0;
    for (size_t i = 0; i < 16; ++i) {
      const auto value = float(partsOf(block[i])[part]);
      mean += value / 16;
      // The slope of the best-fitting plane: columns count from the middle, -1.5 to 1.5, and the
      // squares of that add up to 20 over the 16 pixels.
      right += value * (float(i / 4) - 1.5f) / 20;
      up += value * (float(i % 4) - 1.5f) / 20;
    }
    // The mean belongs to the middle, 1.5 steps from the first pixel each way; the other two
    // corners lie 4 steps from the first.
    const float first = mean - 1.5f * (right + up), corners[] = {first, first + 4 * right, first + 4 * up};
    int seen[3];
    for (size_t corner = 0; corner < 3; ++corner) {
      const int narrowed = narrow(corners[corner], bits[part]);
      stored[corner][part] = uint64_t(narrowed);
      seen[corner] = widen(narrowed, bits[part]);
    }
    for (size_t i = 0; i < 16; ++i) {
      const int x = int(i / 4), y = int(i % 4);
      // The format's own rounding, so that the error is that of the decoded picture.
      const int value = (x * (seen[1] - seen[0]) + y * (seen[2] - seen[0]) + 4 * seen[0] + 2) >> 2;
      packed.error += square(std::clamp(value, 0, 255) - partsOf(block[i])[part]);
    }
  }
  // What would be the first colour and its step to the second fits in red and green and doesn't in blue: that says that
  // this is a slope.
  const auto [r, g, b] = stored[0];
  // These bits of blue land where a decoder looks for a colour and its step. With high 3 and low 1
  // the colour becomes 28 + 3, and 31 + 1 is too large; with high 1 and low 1 the step becomes 1 -
  // 4, and 1 - 3 is below 0.
  const uint64_t blueHigh = b >> 3 & 3, blueLow = b >> 1 & 3;
  // Red's and green's spare top bits copy the sign of what looks like their step: a negative step
  // meets at least 16, another at most 15, so neither sum overflows.
  packed.bits = (r >> 1 & 1) << 63 | r << 57 | (g >> 6) << 56 | (g >> 1 & 1) << 55 | (g & 63) << 49 | (b >> 5) << 48 |
                (blueHigh + blueLow >= 4 ? uint64_t(7) << 45 : uint64_t(1) << 42) | blueHigh << 43 | (b & 7) << 39 |
                (stored[1][0] >> 1) << 34 | uint64_t(1) << 33 | (stored[1][0] & 1) << 32 | stored[1][1] << 25 |
                stored[1][2] << 19 | stored[2][0] << 13 | stored[2][1] << 6 | stored[2][2];
  return packed;
}

// Stops at the first encoding without error, which spares the slower halves for many even blocks.
uint64_t colors(const Block& block) {
  Packed best = slope(block);
  if (best.error > 0) keepBetter(best, halves(block, false));
  if (best.error > 0) keepBetter(best, halves(block, true));
  return best.bits;
}

// --- Alpha: one value, and steps from it that a factor stretches.

constexpr int kSteps[16][8] = {
    {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
    {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
    {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
    {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
    {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
    {-3, -5, -7, -9, 2, 4, 6, 8}};

uint64_t alphas(const Block& block) {
  const auto [lowest, highest] = std::ranges::minmax(block, {}, &Color32::a);
  const int low = lowest.a, range = highest.a - low;
  Packed best;
  // The bits choose 4 for each pixel, the place of the step 0 in table 13.
  if (range == 0) best = {.bits = uint64_t(low) << 56 | 13ull << 48 | 0x924924924924ull, .error = 0};  // steps of 0
  for (int table = 0; table < 16 && best.error > 0; ++table) {
    const int* steps = kSteps[table];
    // Steps 3 and 7 are the ends of a table. The factor is rounded up to cover the range: 100 over
    // a width of 29 gives 4. One less is tried too, as finer steps may fit better.
    const int width = steps[7] - steps[3], exact = std::min((range + width - 1) / width, 15);
    for (int factor = std::max(exact - 1, 1); factor <= exact; ++factor) {
      // Centres the steps on the range: for 100 to 200 with factor 4 in the first table the base
      // is 100 + 60 - 8 = 152, which reaches from 92 to 208.
      const int base = std::clamp(low - steps[3] * factor - (width * factor - range) / 2, 0, 255);
      Packed now{.bits = uint64_t(base) << 56 | uint64_t(factor) << 52 | uint64_t(table) << 48, .error = 0};
      for (size_t i = 0; i < 16; ++i) {
        int least = std::numeric_limits<int>::max();
        uint64_t choice = 0;
        for (size_t step = 0; step < 8; ++step)
          if (const int error = square(std::clamp(base + steps[step] * factor, 0, 255) - block[i].a); error < least)
            least = error, choice = step;
        now.error += least;
        // The first pixel has the highest three of the 48 bits.
        now.bits |= choice << (45 - 3 * i);
      }
      keepBetter(best, now);
    }
  }
  return best.bits;
}

}  // namespace

void AppendEtc2(std::vector<uint8_t>& out, std::span<const Color32> pixels, int width, int height, bool alpha) {
  const auto append = [&](uint64_t bits) {
    // The highest byte goes first, as the format wants it on any machine.
    for (int shift = 56; shift >= 0; shift -= 8) out.push_back(uint8_t(bits >> shift));
  };
  for (int y = 0; y < height; y += 4)
    for (int x = 0; x < width; x += 4) {
      Block block;
      // Beyond the right and lower edges the last pixel is repeated, so sizes need not be
      // multiples of 4: 5 x 5 pixels give four blocks.
      for (int i = 0; i < 16; ++i)
        block[size_t(i)] = pixels[size_t(std::min(y + i % 4, height - 1) * width + std::min(x + i / 4, width - 1))];
      if (alpha) append(alphas(block));
      append(colors(block));
    }
}

}  // namespace client
