// Paints the pictures of the start screens, and the logo movie, so that they can be changed by changing a number.
//
//   tools_startart assets/resources
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>

#include "platform/base/image.h"
#include "platform/io/file.h"
#include "tools/art/Canvas.h"
#include "tools/art/Ink.h"
#include "tools/movie_writer.h"

using namespace art;

namespace {

// --- The pictures

// A tower of many roofs, seen against the light.
float pagoda(Vec2 p, Vec2 foot, float size) {
  // Tells with 0 or 1 whether p is inside the tower, in units where its storeys fill the height
  // from 0 to 1. The edges are hard; background() softens them by taking several samples.
  p = (p - foot) / size;
  const float x = std::abs(p.x);
  float inside = 0;
  for (int storey = 0; storey < 5; ++storey) {
    // Each storey is 0.2 high and narrower than the one below by 0.14 of the lowest, so the fifth
    // has 0.44 of its width.
    const float base = float(storey) * 0.2f, narrow = 1 - float(storey) * 0.14f;
    const float y = p.y - base;
    if (y >= 0 && y < 0.2f) inside = std::max(inside, float(x < 0.15f * narrow));
    // The eaves sweep up at their ends.
    const float eave = 0.29f * narrow, share = x / eave;
    // The roof is thick in the middle, from 0.12 to 0.2, and tapers to a tip between 0.155 and
    // 0.16 at its end, where share is 1.
    const float low = 0.12f + 0.035f * share * share, high = 0.2f - 0.07f * std::sqrt(std::min(share, 1.0f));
    if (x < eave && y > low && y < high + 0.03f * share * share) inside = 1;
  }
  // The spire, from inside the top roof up to 1.2.
  if (x < 0.008f && p.y > 0.9f && p.y < 1.2f) inside = 1;
  return inside;
}

// Paints from the farthest thing to the nearest, each over the last: sky, stars, ranges, birds,
// and a darkening towards the corners.
Canvas background() {
  Canvas c(1440, 720);
  const Vec2 sun(1010, 398);
  c.paint([&](float x, float y) {
    const float h = y / 720;
    // The mixes go up the sky, each starting before the one below is complete, so that no band
    // shows an edge.
    Color sky = mixed(hex(0xF6CFA0), hex(0x86A9B4), smooth(0.38f, 0.62f, h));
    sky = mixed(sky, hex(0x2B5470), smooth(0.55f, 0.85f, h));
    sky = mixed(sky, hex(0x152B4A), smooth(0.78f, 1.05f, h));
    const float away = glm::length(Vec2(x, y) - sun);
    sky = mixed(sky, hex(0xFFE9C4), 0.55f * std::exp(-away * away / 90000));
    // Swapped edges: full within 60 pixels of the sun and gone at 64.
    sky = mixed(sky, hex(0xFFF6E0), 0.95f * smooth(64, 60, away));
    // Dividing x by 420 but y by 46 stretches the clouds into long streaks.
    const float veil = clouds(x / 420, y / 46, 5);
    return mixed(sky, hex(0xFFEBD2),
                 0.55f * smooth(0.5f, 0.75f, veil) * smooth(0.45f, 0.65f, h) * smooth(1.05f, 0.7f, h));
  });
  for (int i = 0; i < 130; ++i) {
    // Squaring the random number crowds the stars towards the top; none lies more than 200 pixels
    // below it.
    const float x = random(i, 1) * 1440, y = 720 - std::pow(random(i, 2), 2.0f) * 200, size = 0.6f + random(i, 3);
    for (int dy = -3; dy <= 3; ++dy)
      for (int dx = -3; dx <= 3; ++dx)
        c.blend(int(x) + dx, int(y) + dy,
                hex(0xFFFFFF, 0.7f * random(i, 4) * std::exp(-float(dx * dx + dy * dy) / (size * size))));
  }

  // foot is the height that the crest noise is added to, height scales that noise, and width is
  // how many pixels one unit of it spans. seed also picks the range that carries the pagoda.
  struct Range {
    float foot, height, width;
    uint32_t crest, mist;
    int seed;
  };
  // Listed from far to near, as each range paints over those before it.
  const Range ranges[] = {{300, 170, 520, 0x8FB0B8, 0xF1D5B4, 3},
                          {235, 200, 430, 0x5F8A98, 0xDCCDB8, 8},
                          {160, 210, 380, 0x3A6275, 0xA9B9B8, 21},
                          {85, 190, 330, 0x203F54, 0x6C8D97, 34},
                          {-20, 190, 420, 0x0E2232, 0x1E3D50, 55}};
  for (const Range& r : ranges) {
    const auto crest = [&](float x) { return r.foot + r.height * crests(x / r.width, r.seed, 7); };
    // The pagoda comes after the farther ranges and before its own, whose rock then hides its
    // foot, set 6 pixels below the crest. Changing this seed in the table without changing it here
    // would lose the tower.
    if (r.seed == 34) {
      const Vec2 foot(322, crest(322) - 6);
      c.paint([&](float x, float y) {
        float share = 0;
        // Four samples, each worth a quarter, soften the hard edges of pagoda().
        for (const Vec2& d : {Vec2(-.25f, -.25f), Vec2(.25f, -.25f), Vec2(-.25f, .25f), Vec2(.25f, .25f)})
          share += pagoda(Vec2(x, y) + d, foot, 96) / 4;
        return hex(r.crest, share);
      });
    }
    c.paint([&](float x, float y) {
      const float top = crest(x);
      // Mist is full at a tenth of the height above the foot and gone at three quarters: for the
      // first range, from y = 317 up to 427.5.
      const float mist =
          smooth(r.height * 0.75f, r.height * 0.1f, y - r.foot) * (0.75f + 0.5f * clouds(x / 320, y / 60, 3));
      // Measuring from top makes the grain follow the crest rather than lie level across the
      // range.
      const float rock = 0.06f * (clouds(x / 120, (y - top) / 70 + x / 200, 5) - 0.5f);
      Color color = mixed(hex(r.crest), hex(r.mist), mist);
      color = {color.r + rock, color.g + rock, color.b + rock, 1};
      return faded(color, cover((y - top) * 0.8f));
    });
  }
  // Cranes on their way to the light.
  for (const Vec3& bird : {Vec3(1150, 500, 15), Vec3(1196, 523, 12), Vec3(1106, 526, 11), Vec3(1236, 504, 10)})
    c.paint([&](float x, float y) {
      // bird.z is the bird's size in pixels, not a depth.
      const float dx = (x - bird.x) / bird.z, dy = (y - bird.y) / bird.z;
      if (std::abs(dx) > 1.2f || std::abs(dy) > 1) return Color{};
      // The wing rises from the body to its highest point at about dx = 0.79 and droops towards
      // the tip, while thick shrinks to 0 at 1.15.
      const float wing = 0.55f * std::abs(dx) - 0.35f * dx * dx;
      const float thick = 0.11f * (1 - std::abs(dx) / 1.15f);
      return hex(0x2A4557, cover((std::abs(dy - wing) - thick) * bird.z));
    });
  c.paint([&](float x, float y) {
    const Vec2 d((x - 720) / 900, (y - 380) / 520);
    return hex(0x07121E, 0.5f * smooth(0.55f, 1.15f, glm::length(d)));
  });
  return c;
}

// Calligraphy from a free font, gilded.
Canvas title() {
  // Paints the letters in two layers from one mask. write() uses the result as a picture, and
  // writeLogo() as the letters of its movie. Without the font this throws, which main() reports.
  Font* font = Font::fromBytes(readFile("/usr/share/fonts/opentype/noto/NotoSerifCJK-Bold.ttc"), "title", 2);
  if (!font) throw Error("the title's font is missing: install fonts-noto-cjk");
  const Ink ink(*font, u"云山行", 150, 14);
  // Moves canvas places into those of the ink, leaving room around the letters for the rim and the
  // shadow.
  const auto at = [&](int x, int y) { return ink.at(x - 36, y - 62); };
  Canvas c(560, 220);
  // A soft shadow, a dark rim, then the gold.
  c.paint([&](float x, float y) {
    float shadow = 0, rim = 0, weight = 0;
    for (int dy = -8; dy <= 8; ++dy)
      for (int dx = -8; dx <= 8; ++dx) {
        // Looking 2 pixels higher lets the shadow fall 2 pixels below the letters.
        const float w = std::exp(-float(dx * dx + dy * dy) / 26), there = at(int(x) + dx, int(y) + dy + 2);
        shadow += w * there;
        weight += w;
        // Takes the strongest ink within about 2 pixels, which fattens the letters into the rim.
        if (dx * dx + dy * dy <= 5) rim = std::max(rim, at(int(x) + dx, int(y) + dy));
      }
    // Dividing by weight gives a mean from 0 to 1; it is strengthened by 1.4 and capped, so that
    // thin strokes cast a visible shadow too.
    return rim > 0.5f ? hex(0x3A1E0C, rim) : hex(0x0A1622, 0.85f * std::min(1.0f, 1.4f * shadow / weight));
  });
  c.paint([&](float x, float y) {
    const float h = (y - 40) / 150;
    Color gold = mixed(hex(0xC98A32), hex(0xFFF1C2), smooth(0.1f, 0.75f, h));
    // A thin bright line across the letters near y = 133, made uneven by the noise.
    gold = mixed(gold, hex(0xFFFFFF), 0.5f * smooth(0.06f, 0, std::abs(h - 0.62f - 0.05f * noise(x / 40, 1))));
    return faded(gold, at(int(x), int(y)));
  });
  return c;
}

// The corner radius equals half the height of 10, which gives round ends.
Canvas barFrame() {
  Canvas c(920, 28);
  c.paint([&](float x, float y) {
    const float d = boxDistance({x, y}, {460, 14}, {458, 10}, 10);
    return faded(mixed(hex(0x081420), hex(0x16293A), y / 28), 0.88f * cover(d));
  });
  c.paint([&](float x, float y) {
    const float d = boxDistance({x, y}, {460, 14}, {458, 10}, 10);
    // Adding 1 moves the gold line one pixel inside the edge, so that it isn't cut off by the
    // shape.
    return faded(mixed(hex(0x8A6530), hex(0xF2D9A0), y / 28), line(d + 1, 1.6f));
  });
  return c;
}

// Fills its canvas from edge to edge, 20 pixels shorter than the frame. The colour runs along the
// bar, the gloss across it with its peak at y = 9.
Canvas barFill() {
  Canvas c(900, 12);
  c.paint([&](float x, float y) {
    const float d = boxDistance({x, y}, {450, 6}, {450, 6}, 6);
    Color color = mixed(hex(0x2E8F8A), hex(0xF4C465), x / 900);
    color = mixed(color, hex(0xFFFFFF), 0.45f * smooth(4, 9, y) * smooth(12, 9, y));
    color = mixed(color, hex(0x0B2A33), 0.35f * smooth(4, 0, y));
    return faded(color, cover(d));
  });
  return c;
}

// A pearl of light that runs ahead of the bar.
Canvas barThumb() {
  Canvas c(64, 64);
  c.paint([&](float x, float y) {
    const float away = glm::length(Vec2(x, y) - Vec2(32, 32));
    // The last factor brings the glow to 0 at 32 pixels, the edge of the canvas, so no square
    // shows.
    return hex(0xFFD98A, 0.85f * std::exp(-away * away / 110) * smooth(32, 20, away));
  });
  c.paint([&](float x, float y) {
    const float away = glm::length(Vec2(x, y) - Vec2(32, 32));
    return faded(mixed(hex(0xFFFFFF), hex(0xFFEBC0), away / 7), cover(away - 7));
  });
  return c;
}

// The colour depends on y alone, so 4 pixels of width are enough. The power makes it fade quickly:
// halfway up, 0.86 * 0.33 = 0.28 is left.
Canvas shade() {
  Canvas c(4, 128);
  c.paint([](float, float y) { return hex(0x050D16, 0.86f * std::pow(1 - y / 128, 1.6f)); });
  return c;
}

// Layers a shadow, the paper, the head and the gold lines. The box keeps 16 pixels from each edge
// of the canvas, just what the shadow needs to fade out.
Canvas panel() {
  Canvas c(560, 340);
  const Vec2 middle(280, 170);
  c.paint([&](float x, float y) {
    return hex(0x000000, 0.5f * smooth(16, -6, boxDistance({x, y - 1}, middle, {264, 154}, 14)));
  });
  c.paint([&](float x, float y) {
    const Color paper = mixed(hex(0x122433), hex(0x1E3A4C), y / 340);
    const float grain = 0.02f * (clouds(x / 90, y / 14, 3) - 0.45f);
    const float d = boxDistance({x, y}, middle, {264, 154}, 12);
    return faded({paper.r + grain, paper.g + grain, paper.b + grain, 0.97f}, cover(d));
  });
  c.paint([&](float x, float y) {  // the head, behind the title
    const float d = boxDistance({x, y}, middle, {264, 154}, 12);
    // The product of the two covers keeps what is both inside the box and above y = 268. The box
    // ends at 170 + 154 = 324, hence the 56.
    return faded(mixed(hex(0x2F5B66), hex(0x3F7C80), (y - 268) / 56), cover(d) * cover(268 - y));
  });
  c.paint([&](float x, float y) {
    const Color gold = mixed(hex(0x8A6530), hex(0xF2D9A0), y / 340);
    const float outer = boxDistance({x, y}, middle, {264, 154}, 12);
    const float inner = boxDistance({x, y}, middle, {256, 146}, 7);
    // The inner line stops before the corners, where it folds back.
    const Vec2 corner = Vec2(256, 146) - glm::abs(Vec2(x, y) - middle);
    const float fold = boxDistance(corner, {9, 9}, {9, 9}, 0);
    // The inner line is left out where both distances are at most 18, which is the square that
    // fold outlines. The lines are joined with max, so crossings don't grow brighter.
    float share = std::max(line(outer + 1, 2), line(inner, 1) * 0.5f * float(corner.x > 18 || corner.y > 18));
    share = std::max(share, 0.8f * line(fold, 1.2f) * float(inner < 1));
    share = std::max(share, 0.8f * line(y - 268, 1.2f) * float(inner < 0));
    return faded(gold, share);
  });
  return c;
}

// Makes a pill: the corner radius is the full half height. The width must not be less than the
// height. low and high are the colours at the bottom and the top.
Canvas button(uint32_t low, uint32_t high, int width, int height) {
  Canvas c(width, height);
  const Vec2 middle(float(width) / 2, float(height) / 2), half = middle - 2.0f;
  c.paint([&](float x, float y) {
    const float h = y / float(height);
    Color color = mixed(hex(low), hex(high), h);
    // The sheen starts sharply at half the height and fades upwards.
    color = mixed(color, hex(0xFFFFFF), 0.22f * smooth(0.5f, 0.52f, h) * smooth(1.1f, 0.5f, h));
    return faded(color, cover(boxDistance({x, y}, middle, half, half.y)));
  });
  c.paint([&](float x, float y) {
    const float d = boxDistance({x, y}, middle, half, half.y);
    return faded(mixed(hex(0xA87C3C), hex(0xFFE9B8), y / float(height)), line(d + 1, 1.8f));
  });
  return c;
}

// Turns while something loads.
Canvas spinner() {
  Canvas c(100, 100);
  c.paint([&](float x, float y) {
    const Vec2 p = Vec2(x, y) - Vec2(50, 50);
    // Runs from 0 to 1 once around, with the jump on the left. The tail starts there clear and 1
    // pixel wide, and grows to full colour and 9 pixels.
    const float share = std::atan2(p.y, p.x) / 6.2831853f + 0.5f;
    return faded(mixed(hex(0x59C2B8), hex(0xFFE3A0), share), share * line(glm::length(p) - 38, 8 * share + 1));
  });
  // The dot sits at x = 50 - 38 = 12, on the jump, and gives the bright end a round head.
  c.paint([&](float x, float y) { return faded(hex(0xFFF3D0), cover(glm::length(Vec2(x, y) - Vec2(12, 50)) - 6)); });
  return c;
}

// The title lights up out of the dark, a gleam runs over it, and a bell sounds.
void writeLogo(const std::string& path) {
  // Paints the letters once, then for each of the 80 frames scales them, lights them, and adds the
  // sound of the same 1/25 second.
  constexpr int width = 1280, height = 720, perSecond = 25;
  constexpr float seconds = 3.2f, scale = 1.25f;
  const Canvas letters = title();
  const Picture pixels = letters.picture();
  // Clear outside the letters, so the interpolation below may ask for neighbours past the border.
  const auto texel = [&](int x, int y) {
    if (x < 0 || y < 0 || x >= letters.width() || y >= letters.height()) return Color{};
    const uint8_t* p = &pixels.pixels[size_t(y * letters.width() + x) * 4];
    return toFloats({p[0], p[1], p[2], p[3]});
  };

  MovieWriter movie(path, width, height, perSecond, true, 700'000);
  std::vector<int16_t> bell(size_t(MovieWriter::soundRate / perSecond));
  int64_t sample = 0;
  for (int frame = 0; frame < int(seconds * perSecond); ++frame) {
    const float now = float(frame) / perSecond;
    // Lights up from 0.2 to 1.1 seconds and goes out between 2.5 and 3.1, so the last frames are
    // dark.
    const float light = smooth(0.2f, 1.1f, now) * smooth(seconds - 0.1f, seconds - 0.7f, now);
    // Starts left of the letters and ends right of them, between 0.9 and 2.2 seconds.
    const float gleam = 250 + 900 * smooth(0.9f, 2.2f, now);
    const float size = scale * (0.96f + 0.012f * now);
    Canvas c(width, height);
    c.paint([&](float x, float y) {
      const Vec2 p((x - width / 2) / size, (y - height / 2) / size);
      const Color mist =
          mixed(hex(0x000000), hex(0x234A5C), light * 0.8f * std::exp(-(p.x * p.x / 90000 + p.y * p.y / 22000)));
      // Back from the middle of the screen to the letters' own pixels; the half pixel is there
      // because a pixel's colour belongs to its centre.
      const Vec2 at = p + Vec2(letters.width(), letters.height()) * 0.5f - 0.5f;
      if (at.x < -1 || at.y < -1 || at.x > float(letters.width()) || at.y > float(letters.height())) return mist;
      // floor() and not a plain cast, which would turn -0.5 into 0 and make the fraction negative.
      const int u = int(std::floor(at.x)), v = int(std::floor(at.y));
      const float fx = at.x - float(u), fy = at.y - float(v);
      Color ink = mixed(mixed(texel(u, v), texel(u + 1, v), fx), mixed(texel(u, v + 1), texel(u + 1, v + 1), fx), fy);
      // Half of the height is added to x, which slants the gleam.
      const float away = (x + 0.5f * (y - height / 2) - gleam) / 46;
      // Kept before the mix with white, which is opaque and would make the clear parts visible.
      const float alpha = ink.a * light;
      ink = mixed(ink, hex(0xFFFFFF), 0.75f * std::exp(-away * away));
      ink.a = 1;
      return mixed(mist, ink, alpha);
    });
    movie.addPicture(c.picture());
    for (int16_t& s : bell) {
      // The bell is struck at 0.35 seconds. sample runs on through the frames, so the tone has no
      // breaks between them.
      const float t = float(sample++) / MovieWriter::soundRate - 0.35f;
      float sum = 0;
      struct {
        float pitch, loud, lasting;
      } const partials[] = {{392, 0.5f, 1.1f}, {784.6f, 0.3f, 0.7f}, {1176, 0.16f, 0.45f}, {2117, 0.07f, 0.2f}};
      for (const auto& p : partials) sum += p.loud * std::exp(-t / p.lasting) * std::sin(6.2831853f * p.pitch * t);
      // Before the stroke t is negative and exp() would grow, so silence is set outright. The
      // loudness of the partials adds up to 1.03, which keeps the value below 9300. It fades to
      // nothing at t = 2.85, the end of the movie.
      s = t < 0 ? 0 : int16_t(9000 * sum * smooth(0, 0.004f, t) * smooth(seconds - 0.35f, seconds - 0.9f, t));
    }
    movie.addSound(bell);
  }
  movie.finish();
}

// Makes the files one after another, so a failure leaves those before it replaced. The background
// comes before the title, which needs the font.
void write(const std::string& folder) {
  const auto png = [&](const char* name, const Canvas& c) {
    replaceFile(joinPath(folder, std::string(name) + ".png"), encodePng(c.picture()));
  };
  // JPEG has no alpha, which this full-size picture can do without; the others need theirs and are
  // PNG.
  replaceFile(joinPath(folder, "start/background.jpg"), encodeJpeg(background().picture(), 90));
  png("start/title", title());
  png("start/shade", shade());
  png("start/bar_frame", barFrame());
  png("start/bar_fill", barFill());
  png("start/bar_thumb", barThumb());
  png("start/panel", panel());
  png("start/button", button(0x1F6E69, 0x3FA79B, 168, 52));
  png("start/button_dark", button(0x22313F, 0x43586A, 168, 52));
  png("eff_loading/tex_eff_loading_01_02", spinner());
  writeLogo(joinPath(folder, "start/logo.webm"));
}

}  // namespace

// Returns 2 for wrong arguments and 1 when an exception reaches it, with the message on stderr.
int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: tools_startart FOLDER\n", stderr);
    return 2;
  }
  try {
    write(arguments[1]);
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
