/*
 * Collects quads and text during a frame and draws them over the screen in one go. Everything
 * becomes corners in screen pixels, counted from the bottom left, and consecutive quads that can
 * share a drawing call form a run; text() first has layOut() break the string into lines. draw()
 * uploads all corners at once, draws run after run in the order of adding, and then empties the
 * corners, runs and clips, which all functions here share.
 */
#include "platform/gfx/text/overlay.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "platform/app/loop.h"
#include "platform/app/window.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/device/gl_check.h"
#include "platform/gfx/device/screen.h"
#include "platform/gfx/material/shader_program.h"
#include "platform/gfx/services.h"
#include "platform/gfx/text/font.h"
#include "platform/gfx/text/glyph_atlas.h"
#include "platform/gfx/texture/render_texture.h"

namespace platform::overlay {
namespace {

// Quads that one texture serves. Plain areas and glyphs share the font's; their positions in it are pixels, because it
// may grow before they are drawn.
struct Run {
  Ref<Texture> texture;
  bool glyphs;
  std::optional<Rect> clip;  // for corners that may lie anywhere; upright quads are clipped before
  // Where a run begins is not stored: it is the sum of the quads before it, so the corners must
  // stay in the order of the runs.
  size_t quads;
};

std::vector<Corner> corners;  // four a quad
std::vector<Run> runs;
std::vector<Rect> clips;

void addToRun(Texture* texture, bool glyphs, const std::optional<Rect>& clip) {
  if (corners.empty()) joinFrame();  // cameras may have come since
  // Only the last run can be continued, as joining an earlier one would change what lies over
  // what. Glyph runs hold no texture, because drawRuns() asks the font for it.
  if (runs.empty() || runs.back().glyphs != glyphs || runs.back().clip != clip ||
      (!glyphs && runs.back().texture != texture))
    runs.push_back({glyphs ? nullptr : texture, glyphs, clip, 0});
  ++runs.back().quads;
}

// Clips here rather than in the driver, so that clipped quads need no drawing call of their own.
void add(Rect at, Color32 color, Texture* texture, bool glyphs, Rect uv) {
  // Written as a negation so that sizes that are not numbers are turned away too.
  if (!(at.width > 0 && at.height > 0)) return;
  if (!clips.empty()) {
    const Rect& clip = clips.back();
    const float x0 = std::max(at.x, clip.x), x1 = std::min(at.xMax(), clip.xMax());
    const float y0 = std::max(at.y, clip.y), y1 = std::min(at.yMax(), clip.yMax());
    if (!(x0 < x1 && y0 < y1)) return;
    // Texture pixels a screen pixel: a quad 10 wide with 20 of texture, cut off by 4 at the left,
    // begins 4 * 2 = 8 further in and keeps 6 * 2 = 12.
    const float u = uv.width / at.width, v = uv.height / at.height;
    uv = {uv.x + (x0 - at.x) * u, uv.y + (y0 - at.y) * v, (x1 - x0) * u, (y1 - y0) * v};
    at = {x0, y0, x1 - x0, y1 - y0};
  }
  addToRun(texture, glyphs, std::nullopt);
  // The corners go round from the bottom left; the two triangles that drawRuns() makes of them
  // rely on it.
  corners.push_back({{at.x, at.y}, {uv.x, uv.y}, color});
  corners.push_back({{at.xMax(), at.y}, {uv.xMax(), uv.y}, color});
  corners.push_back({{at.xMax(), at.yMax()}, {uv.xMax(), uv.yMax()}, color});
  corners.push_back({{at.x, at.yMax()}, {uv.x, uv.yMax()}, color});
}

// --- Layout

struct Placed {
  CharacterInfo info;
  Color32 color;
  // Counted from the left edge of its line; text() adds the alignment.
  float x;
};
struct Line {
  // Blanks at a line's end lie behind `end`, so there may be a gap before the next line's `begin`.
  size_t begin, end;  // of the placed characters
  float width;
};
struct Layout {
  std::vector<Placed> characters;
  std::vector<Line> lines;
  float width = 0;
};

float lineHeight(int size) { return std::round(float(size) * 1.3f); }
int pixels(const TextStyle& style) { return std::clamp(int(std::lround(style.size)), 1, 512); }

// Reads <color=#rrggbb> or <color=#rrggbbaa> at `pos`; what is no such tag is text.
bool readColor(std::string_view text, size_t pos, Color32& color, size_t& length) {
  constexpr std::string_view open = "<color=#";
  if (text.substr(pos, open.size()) != open) return false;
  const size_t end = text.find('>', pos);
  // The opening has no '>', so the difference can't fall below 0. In "<color=#ff8000>" the '>' is
  // 14 behind `pos`, which leaves 6 digits.
  const size_t digits = end == text.npos ? 0 : end - pos - open.size();
  if (digits != 6 && digits != 8) return false;
  const auto rgba = parseHex(text.substr(pos + open.size(), digits));
  if (!rgba) return false;
  // Six digits mean opaque: ff8000 becomes ff8000ff.
  const uint64_t c = digits == 6 ? *rgba << 8 | 255 : *rgba;
  color = {uint8_t(c >> 24), uint8_t(c >> 16), uint8_t(c >> 8), uint8_t(c)};
  length = end + 1 - pos;
  return true;
}

constexpr char16_t kUnknown = 0x25A1;  // drawn for what the font lacks

// Lines may break behind every character of these scripts, elsewhere only at blanks.
bool breaksAnywhere(int32_t c) { return c >= 0x2E80; }

// Goes through the text once and sets each character at `x`. When one would pass maxWidth, the
// line ends at the last possible break, and what was already set behind it moves to the next line.
// A maxWidth of 0 breaks only at line feeds.
Layout layOut(std::string_view text, const TextStyle& style, float maxWidth) {
  Layout result;
  const int size = pixels(style);
  Font& font = Font::builtIn();
  // Everything is requested in one go before any character's measures are read, with the
  // substitute for missing ones.
  font.requestCharacters(toUtf16(text) + kUnknown, size);
  const Color32 plain = toBytes(style.color);
  // The style's own colour stays at the bottom of the stack, so back() is there whatever tags the
  // text closes.
  std::vector<Color32> colors{plain};

  size_t lineBegin = 0, breakAt = 0;  // the next line begins at `breakAt` when this one gets too long
  float x = 0;
  auto& all = result.characters;
  const auto endLine = [&](size_t end) {
    // Blanks at the end take no room.
    size_t last = end;
    while (last > lineBegin && all[last - 1].info.index == ' ') --last;
    const float width = last > lineBegin ? all[last - 1].x + all[last - 1].info.advance : 0;
    result.lines.push_back({lineBegin, last, width});
    result.width = std::max(result.width, width);
    // The old break lies in the line just ended and must not serve the new one.
    lineBegin = breakAt = end;
  };
  // The loop has no step of its own: tags and nextCodePoint() move `pos` on.
  for (size_t pos = 0; pos < text.size();) {
    if (text[pos] == '<') {
      constexpr std::string_view close = "</color>";
      Color32 color;
      size_t length;
      if (readColor(text, pos, color, length)) {
        // Tagged text fades with the style: 128 in the tag and 128 in the style give 128 * 128 /
        // 255 = 64.
        color.a = uint8_t(color.a * plain.a / 255);
        colors.push_back(color);
        pos += length;
        continue;
      }
      // With no colour open, a closing tag is plain text.
      if (colors.size() > 1 && text.substr(pos, close.size()) == close) {
        colors.pop_back();
        pos += close.size();
        continue;
      }
    }
    const char32_t c = nextCodePoint(text, pos);
    if (isInvisible(c)) continue;
    if (c == '\n') {
      endLine(all.size());
      x = 0;
      continue;
    }
    Placed placed{{}, colors.back(), x};
    if (c == '\t') {
      // A tab is a blank four times as wide, wherever it stands; there are no tab stops.
      if (!font.characterInfo(' ', placed.info, size)) continue;
      placed.info.advance *= 4;
    } else if (!font.characterInfo(c, placed.info, size) && !font.characterInfo(kUnknown, placed.info, size)) {
      continue;
    }
    // A blank may stick out, as it takes no room at the end. A line keeps at least one character,
    // else a width below a single character's would give empty lines.
    if (maxWidth > 0 && c != ' ' && x + placed.info.advance > maxWidth && all.size() > lineBegin) {
      const size_t next = breakAt > lineBegin ? breakAt : all.size();
      endLine(next);
      // With characters 10 wide and room for 50, the "e" of "ab cdef" doesn't fit at 50. The line
      // ends behind the blank, "c" and "d" move by 30 to 0 and 10, and "e" goes to 20.
      const float moved = next < all.size() ? all[next].x : x;
      for (size_t i = next; i < all.size(); ++i) all[i].x -= moved;
      x -= moved;
      placed.x = x;
    }
    // Such a character may begin a line as well, so a word right before it can stay where it is
    // when a later character gets too long.
    if (breaksAnywhere(placed.info.index)) breakAt = all.size();
    all.push_back(placed);
    x += placed.info.advance;
    if (c == ' ' || c == '\t' || breaksAnywhere(placed.info.index)) breakAt = all.size();
  }
  // A line feed at the end opens one more, empty line, and text without any visible character
  // still counts as one line.
  if (lineBegin < all.size() || result.lines.empty() || text.ends_with('\n')) endLine(all.size());
  return result;
}

// --- Drawing

struct Program {
  GLuint program = 0, arrays = 0, buffer = 0, indices = 0;
  GLint screen = -1, texel = -1;
  // How many quads the index buffer reaches; it only grows.
  size_t indexedQuads = 0;
};

Program makeProgram() {
  Program p;
  std::string log;
  p.program = linkProgram(R"(#version 300 es
    layout(location = 0) in vec2 at;
    layout(location = 1) in vec2 uv;
    layout(location = 2) in vec4 color;
    uniform vec2 screen, texel;
    out vec2 fragmentUv;
    out vec4 fragmentColor;
    void main() {
      fragmentUv = uv * texel;
      fragmentColor = color;
      gl_Position = vec4(at / screen * 2.0 - 1.0, 0.0, 1.0);
    })",
                          R"(#version 300 es
    precision mediump float;
    uniform sampler2D picture;
    in highp vec2 fragmentUv;
    in vec4 fragmentColor;
    out vec4 result;
    void main() { result = texture(picture, fragmentUv) * fragmentColor; })",
                          log);
  if (!p.program) throw Error("The overlay's program does not compile: " + log);
  p.screen = glGetUniformLocation(p.program, "screen");
  p.texel = glGetUniformLocation(p.program, "texel");
  glGenVertexArrays(1, &p.arrays);
  glGenBuffers(1, &p.buffer);
  glGenBuffers(1, &p.indices);
  // The vertex array records the index buffer and the attributes with their buffer, so drawRuns()
  // gets them back by binding this one object.
  glBindVertexArray(p.arrays);
  glBindBuffer(GL_ARRAY_BUFFER, p.buffer);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, p.indices);
  const auto attribute = [](GLuint index, GLint parts, GLenum type, GLboolean share, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, parts, type, share, sizeof(Corner), reinterpret_cast<const void*>(offset));
  };
  attribute(0, 2, GL_FLOAT, GL_FALSE, offsetof(Corner, at));
  attribute(1, 2, GL_FLOAT, GL_FALSE, offsetof(Corner, uv));
  // Normalized: bytes from 0 to 255 reach the shader as 0 to 1.
  attribute(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Corner, color));
  return p;
}

void drawRuns(const RenderTexture& screen) {
  // Made on the first call, when draw() has already made the screen's target and with it opened
  // graphics.
  static Program p = makeProgram();
  glViewport(0, 0, screen.width(), screen.height());
  for (GLenum off : {GL_DEPTH_TEST, GL_STENCIL_TEST, GL_SCISSOR_TEST, GL_CULL_FACE}) glDisable(off);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glEnable(GL_BLEND);
  glBlendEquation(GL_FUNC_ADD);
  // Alpha has factors of its own: a half opaque quad on empty pixels leaves alpha 0.5, where the
  // colour's factors would leave 0.25.
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glUseProgram(p.program);
  glUniform2f(p.screen, float(screen.width()), float(screen.height()));
  glBindVertexArray(p.arrays);
  // This binding is not part of the vertex array, and the upload needs it.
  glBindBuffer(GL_ARRAY_BUFFER, p.buffer);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(Corner)), corners.data(), GL_STREAM_DRAW);
  // The indices are the same for any content, so they are written anew only when the quads outgrow
  // them, and then for twice as many: 10 quads at first make indices for 20.
  if (const size_t quads = corners.size() / 4; quads > p.indexedQuads) {
    p.indexedQuads = quads * 2;
    std::vector<uint32_t> indices;
    indices.reserve(p.indexedQuads * 6);
    for (uint32_t i = 0; i < p.indexedQuads * 4; i += 4)
      for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(i + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
  }
  glActiveTexture(GL_TEXTURE0);
  size_t first = 0;
  for (const Run& run : runs) {
    // Looked up only now, because the atlas may have grown since the quads were added.
    Texture* texture = run.glyphs ? Font::builtIn().glyphTexture() : run.texture.get();
    // Without its texture a picture is gone, not white.
    if (const unsigned name = texture ? texture->glName() : 0) {
      glBindTexture(GL_TEXTURE_2D, name);
      if (run.clip) {
        // Clamped before the conversion, as a huge clip would not fit a GLint. Both edges are
        // rounded, not the width, so that adjoining clips meet: 10.4 to 20.6 becomes 10 to 21.
        const auto edge = [](float v) { return GLint(std::lround(std::clamp(v, 0.0f, 16384.0f))); };
        const GLint x = edge(run.clip->x), y = edge(run.clip->y);
        glEnable(GL_SCISSOR_TEST);
        glScissor(x, y, std::max(edge(run.clip->xMax()) - x, 0), std::max(edge(run.clip->yMax()) - y, 0));
      } else {
        glDisable(GL_SCISSOR_TEST);
      }
      // Glyph corners hold texture pixels and are scaled to 0 to 1 here; pictures come with such
      // shares already.
      glUniform2f(p.texel, run.glyphs ? 1.0f / float(texture->width()) : 1,
                  run.glyphs ? 1.0f / float(texture->height()) : 1);
      // A quad has 6 indices of 4 bytes, so a run begins 24 bytes further for each quad before it.
      glDrawElements(GL_TRIANGLES, GLsizei(run.quads * 6), GL_UNSIGNED_INT, reinterpret_cast<const void*>(first * 24));
    }
    // Counts for skipped runs too, else the following ones would draw their corners.
    first += run.quads;
  }
  glDisable(GL_SCISSOR_TEST);
  // Unbound, so that an index buffer bound later doesn't land in this vertex array.
  glBindVertexArray(0);
}

}  // namespace

// Without a texture all four corners take the same white pixel of the atlas, so the area gets the
// plain tint and shares a run with text.
void quad(const Rect& at, const Color& tint, Texture* texture, const Rect& uv) {
  if (texture)
    add(at, toBytes(tint), texture, false, uv);
  else
    add(at, toBytes(tint), nullptr, true, {GlyphAtlas::kWhite, GlyphAtlas::kWhite, 0, 0});
}

// These corners need not be upright, so the clip goes with the run and is cut by the scissor;
// another clip therefore begins another run.
void quad(const Corner (&shape)[4], Texture* texture) {
  addToRun(texture, !texture, clips.empty() ? std::nullopt : std::optional(clips.back()));
  for (const Corner& c : shape)
    corners.push_back({c.at, texture ? c.uv : Vec2(GlyphAtlas::kWhite, GlyphAtlas::kWhite), c.color});
}

void pushClip(const Rect& area) {
  if (clips.empty()) {
    clips.push_back(area);
    return;
  }
  const Rect& outer = clips.back();
  const float x = std::max(area.x, outer.x), y = std::max(area.y, outer.y);
  // Clips that don't meet give a negative size, with which add() drops its quads and drawRuns()
  // gets an empty scissor.
  clips.push_back({x, y, std::min(area.xMax(), outer.xMax()) - x, std::min(area.yMax(), outer.yMax()) - y});
}

void popClip() {
  if (!clips.empty()) clips.pop_back();
}

void text(const Rect& in, std::string_view utf8, const TextStyle& style) {
  if (utf8.empty()) return;
  const int size = pixels(style);
  const Layout layout = layOut(utf8, style, style.wrap ? in.width : 0);
  const float height = lineHeight(size) * float(layout.lines.size());
  // Below 0 is left or bottom, 0 the middle, above 0 right or top. The room is negative for text
  // larger than its area, which then sticks out.
  const auto aligned = [](int align, float room) { return align < 0 ? 0 : align == 0 ? room / 2 : room; };
  // Whole pixels, else the letters blur.
  float bottom = std::round(in.y + aligned(style.alignY, in.height - height) + height);
  // The atlas is square, so one side turns both directions from shares into pixels.
  const float texture = float(Font::builtIn().glyphTexture()->width());
  for (const Line& line : layout.lines) {
    // Starts from the top of the whole block, so the first line is the highest.
    bottom -= lineHeight(size);
    const float left = std::round(in.x + aligned(style.alignX, in.width - line.width));
    // For size 20 the line is 26 high and the baseline lies 3 + 2.6, rounded 6, above its bottom.
    const float baseline = bottom + std::round((lineHeight(size) - float(size)) / 2 + float(size) * 0.13f);
    for (size_t i = line.begin; i < line.end; ++i) {
      const Placed& c = layout.characters[i];
      add({left + c.x + c.info.minX, baseline + c.info.minY, c.info.maxX - c.info.minX, c.info.maxY - c.info.minY},
          c.color, nullptr, true,
          {c.info.uvBottomLeft.x * texture, c.info.uvBottomLeft.y * texture,
           (c.info.uvTopRight.x - c.info.uvBottomLeft.x) * texture,
           (c.info.uvTopRight.y - c.info.uvBottomLeft.y) * texture});
    }
  }
}

Vec2 textSize(std::string_view utf8, const TextStyle& style, float maxWidth) {
  if (utf8.empty()) return {0, 0};
  const Layout layout = layOut(utf8, style, style.wrap ? maxWidth : 0);
  return {layout.width, lineHeight(pixels(style)) * float(layout.lines.size())};
}

void joinFrame() {
  // Removed first, so that it is registered once and comes last again.
  frameSlots().draw.remove(bind<&draw>());
  frameSlots().draw.add(bind<&draw>());
}

void draw() {
  RenderTexture* screen = windowHidden() ? nullptr : &screenTarget();  // a frame without cameras starts black too
  if (screen && !corners.empty() && screen->make()) {
    glBindFramebuffer(GL_FRAMEBUFFER, screen->glFramebuffer());
    drawRuns(*screen);
    checkGraphics("the overlay");
  }
  // Emptied even when nothing was drawn, else a hidden window would pile up quads.
  corners.clear();
  runs.clear();
  clips.clear();
}

}  // namespace platform::overlay
