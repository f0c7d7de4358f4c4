// Makes what the demo shows before the world: the opening movie, the floors of the login scene and the watermark.
#include <cstdio>
#include <numbers>

#include "platform/io/file.h"
#include "tools/art/Canvas.h"
#include "tools/movie_writer.h"

using namespace art;

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// The mean of a square of pixels that begins there.
Color mean(const Picture& picture, int x, int y, int side) {
  // Colours are weighed by their alpha, so clear pixels don't tint the result. Places outside the
  // picture add nothing but still count in side * side: 3 opaque pixels in a square of 9 give
  // their own mean colour with alpha 1/3. If nothing is visible the result is clear, which also
  // avoids a division by 0.
  Vec4 sum(0);
  for (int v = std::max(y, 0); v < std::min(y + side, picture.height); ++v)
    for (int u = std::max(x, 0); u < std::min(x + side, picture.width); ++u) {
      const uint8_t* p = &picture.pixels[size_t(v * picture.width + u) * 4];
      sum += Vec4(p[0], p[1], p[2], 255) / 255.f * (float(p[3]) / 255);
    }
  return sum.w > 0 ? Color{sum.x / sum.w, sum.y / sum.w, sum.z / sum.w, sum.w / float(side * side)} : Color{0, 0, 0, 0};
}

// --- The movie: a flight along the mountains while the sun rises

constexpr int kWidth = 960, kHeight = 540, kPerSecond = 25;
constexpr float kSeconds = 6;

// Paints one frame, now in seconds, from back to front: sky, ranges, title, then the black of the
// fades. The light is full at 4.8 seconds, when the sun has climbed from y = 215 to 330.
Picture dawn(float now, const Picture& title) {
  const float day = smooth(0, kSeconds * 0.8f, now);
  const Color mist = mixed(hex(0x6C6390), hex(0xF7D9A0), day);
  const Vec2 sun(600, 215 + 115 * day);
  Canvas c(kWidth, kHeight);
  c.paint([&](float x, float y) {
    const float away = glm::length(Vec2(x, y) - sun), h = y / kHeight;
    Color sky = mixed(mist, mixed(hex(0x0C1638), hex(0x35618E), day), smooth(0.42f, 0.95f, h));
    // The glow falls to about a third 205 pixels from the sun, as 205 squared is about 42000.
    sky = mixed(sky, hex(0xFFE9C4), 0.6f * day * std::exp(-away * away / 42000));
    sky = mixed(sky, hex(0xFFF9E2), cover(away - 38));
    return mixed(sky, hex(0xFFEBD2),
                 0.4f * day * smooth(0.5f, 0.75f, clouds((x + 8 * now) / 300, y / 34, 4)) * smooth(0.5f, 0.7f, h));
  });
  // The nearer a range is, the darker, and the faster it passes.
  for (int range = 0; range < 5; ++range) {
    const float near = float(range) / 4;
    const Color crest = mixed(mixed(mist, hex(0x4F76A0), 0.55f), hex(0x0D1B38), near);
    for (int x = 0; x < kWidth; ++x) {
      // The farthest range passes at 6 pixels a second, the nearest at 58. Squaring near keeps the
      // distant ones slow.
      const float way = float(x) + now * (6 + 52 * near * near);
      const float top = 205 - 205 * near + 135 * crests(way / (230 + 90 * near), range * 7 + 3, 5);
      // Goes one row past the crest, for its soft edge.
      for (int y = 0; y <= int(top) + 1; ++y) {
        // Haze thickens over the 120 pixels below the crest, up to 0.8 on the farthest range but
        // 0.05 on the nearest.
        const Color hazy = mixed(crest, mist, (0.8f - 0.75f * near) * smooth(0, 120, top - float(y)));
        c.blend(x, y, faded(hazy, cover(float(y) - top)));
      }
    }
  }
  // With its edges swapped smooth() falls, so dark is 1 at the start, 0 in between, and 1 again at
  // kSeconds.
  const float told = smooth(2, 3.4f, now), dark = 1 - smooth(0, 0.6f, now) * smooth(kSeconds, kSeconds - 0.7f, now);
  // A side of 1 makes mean() a plain lookup that gives clear colour outside the title.
  c.paint([&](float x, float y) { return faded(mean(title, int(x) - 10, int(y) - 300, 1), told); });
  c.paint([&](float, float) { return hex(0, dark); });
  return c.picture();
}

// Plucked strings, rising.
int16_t tune(float now) {
  // Sums the notes that have begun by now. exchange() hands out the old start and moves it on, so
  // they begin at 0.4, 1.0, 1.6 seconds and so on to 3.4.
  float sum = 0, begin = 0.4f;
  for (const float pitch : {293.7f, 392.f, 440.f, 587.3f, 523.3f, 784.f}) {
    const float t = now - std::exchange(begin, begin + 0.6f);
    for (const float partial : {1.f, 2.f, 3.f})
      if (t > 0)
        sum += std::exp(-t * partial * 1.3f) * std::sin(kTurn * pitch * partial * t) / partial * smooth(0, 0.004f, t);
  }
  // Even with the peaks of the six notes added up, decay keeps the value under 13000, well inside
  // 16 bits.
  return int16_t(4500 * sum * smooth(kSeconds, kSeconds - 0.7f, now));
}

// Adds to each picture the sound of the same 1/25 second, 150 times. finish() comes after the last
// of them.
void writeMovie(const std::string& path, const Picture& title) {
  makeFoldersFor(path);
  MovieWriter movie(path, kWidth, kHeight, kPerSecond, true, 1'000'000);
  // The division must leave no remainder, or the sound would run shorter than the pictures.
  std::vector<int16_t> sound(size_t(MovieWriter::soundRate / kPerSecond));
  // Counts on across the frames; starting again at each would break the tune.
  int64_t sample = 0;
  for (int frame = 0; frame < int(kSeconds * kPerSecond); ++frame) {
    movie.addPicture(dawn(float(frame) / kPerSecond, title));
    for (int16_t& s : sound) s = tune(float(sample++) / MovieWriter::soundRate);
    movie.addSound(sound);
  }
  movie.finish();
}

// --- The title on a red seal

Picture watermark(const Picture& title) {
  // Shrinks the title to a third by averaging squares of 3 by 3 pixels. The plate is 16 wider and
  // 8 higher than that, hence the shift by 8 and 4 that centres the title.
  constexpr int shrink = 3;
  Canvas c(title.width / shrink + 16, title.height / shrink + 8);
  const Vec2 half = Vec2(c.width(), c.height()) / 2.f;
  c.paint([&](float x, float y) { return hex(0x8E2420, cover(boxDistance({x, y}, half, half - 1.f, 12))); });
  c.paint([&](float x, float y) { return hex(0xF0CE80, line(boxDistance({x, y}, half, half - 5.f, 8), 1.5f)); });
  c.paint([&](float x, float y) { return mean(title, (int(x) - 8) * shrink, (int(y) - 4) * shrink, shrink); });
  return c.picture();
}

// --- Floors

// An outline of radii and heights, from the middle outwards, turned about the y axis. The texture lies on it from
// above.
std::string turned(const std::vector<Vec2>& outline, int sides, float repeat) {
  // Builds one four-cornered face for each side of each ring. Corners are not shared between
  // faces, so count grows by 4 each time. Where the outline starts at radius 0, two corners of the
  // innermost faces coincide.
  std::string obj;
  int count = 0;
  for (size_t ring = 0; ring + 1 < outline.size(); ++ring)
    for (int side = 0; side < sides; ++side, count += 4) {
      // out picks the outer or inner end of the ring, on the next or the same angle. This order
      // walks round the face; changing it would cross the face or turn it over.
      for (const auto& [out, on] : {std::pair{1, 0}, {0, 0}, {0, 1}, {1, 1}}) {
        const Vec2 at = outline[ring + size_t(out)];
        // The half step lets flat sides, not corners, face the axes when there are 8.
        const float angle = kTurn * (float(side + on) + 0.5f) / float(sides);
        // The drop from the top is added to the radius, so upright walls get their share of
        // texture instead of one smeared line: at radius 2.2 and height 0.42 below a top of 0.63
        // it is 2.41.
        const Vec2 way(std::cos(angle), std::sin(angle)), uv = way * (at.x + outline[0].y - at.y) / repeat;
        char text[96];
        std::snprintf(text, sizeof text, "v %.3f %.3f %.3f\nvt %.3f %.3f\n", way.x * at.x, at.y, way.y * at.x, uv.x,
                      uv.y);
        obj += text;
      }
      obj += "f";
      // OBJ counts from 1, and a corner's position and texture place have the same number.
      for (int corner = count + 1; corner <= count + 4; ++corner)
        obj += " " + std::to_string(corner) + "/" + std::to_string(corner);
      obj += "\n";
    }
  return obj;
}

}  // namespace

// Reads the title once, for both the watermark and the movie.
int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: tools_stageart demo/content\n", stderr);
    return 2;
  }
  const auto path = [&](const char* name) { return joinPath(arguments[1], name); };
  const Picture title = decodePicture(readFile(path("pictures/title.png")));
  replaceFile(path("pictures/watermark.png"), encodePng(watermark(title)));
  // Three steps, each 0.21 high: points with equal radius make a wall, points with equal height a
  // tread.
  replaceFile(
      path("installation/scenes/terrace/dais.obj"),
      turned({{0, 0.63f}, {2.2f, 0.63f}, {2.2f, 0.42f}, {2.6f, 0.42f}, {2.6f, 0.21f}, {3, 0.21f}, {3, 0}}, 8, 2.4f));
  replaceFile(path("installation/scenes/terrace/hill.obj"), turned({{0, 0.05f}, {12, 0.05f}, {15, -1.2f}}, 20, 5));
  writeMovie(path("movies/dawn.mp4"), title);
}
