/*
 * Gathers lines and icons during the frame and turns them into overlay quads at its end, once for
 * each camera that draws to the screen. line() and icon() only fill lists; drawAll() projects
 * them, then empties them for the next frame. Boxes and wires are broken up into lines, while
 * print() hands its text to the overlay at once and just keeps count of the height used.
 */
#include "platform/gfx/debug/debug_draw.h"

#include <vector>

#include "platform/app/loop.h"
#include "platform/base/geometry.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/services.h"
#include "platform/gfx/text/overlay.h"
#include "platform/gfx/texture/texture.h"

namespace platform::debug {

namespace {

constexpr float kLineWidth = 1.5f, kIconSize = 32;  // pixels

struct Line {
  Vec3 from, to;
  Color32 color;
  int layer;
};
struct Icon {
  Vec3 at;
  Ref<Texture> picture;
  Color tint;
  int layer;
};

bool on = false;
std::vector<Line> lines;
std::vector<Icon> icons;
float printed = 0;  // pixels from the top

// Pixels of the screen for what lies before the camera.
struct Projector {
  explicit Projector(const Camera& camera)
      : matrix(camera.projection() * camera.worldToCamera()), screen(camera.pixelRect()) {}
  // Dividing by w gives -1 to 1 across the picture, which is moved to the camera's rectangle: 0.5
  // on a width of 800 is (0.5 + 1) / 2 * 800 = 600 pixels from its left edge.
  Vec2 pixel(Vec4 clip) const {
    return {screen.x + (clip.x / clip.w + 1) / 2 * screen.width, screen.y + (clip.y / clip.w + 1) / 2 * screen.height};
  }
  static float depth(Vec4 clip) { return clip.z + clip.w; }  // below 0: nearer than the near plane

  void draw(const Line& line) const {
    Vec4 a = matrix * Vec4(line.from, 1), b = matrix * Vec4(line.to, 1);
    // With the nearer end in a, only a can need cutting; if even b is not beyond the near plane,
    // nothing is left to draw.
    if (depth(a) > depth(b)) std::swap(a, b);
    if (depth(b) <= 0) return;
    // Moves a along the line to where the depth is 0, since points behind the camera would project
    // to wrong places. Depths of -1 and 3 give -1 / -4, so a moves a quarter of the way to b.
    if (depth(a) < 0) a += (b - a) * (depth(a) / (depth(a) - depth(b)));
    const Vec2 from = pixel(a), to = pixel(b);
    // Half a width to each side, and as much beyond both ends, so that lines meeting in a corner
    // leave no notch.
    const Vec2 along = normalized(to - from) * (kLineWidth / 2), side(-along.y, along.x);
    const auto corner = [&](Vec2 at) { return overlay::Corner{at, Vec2(0.0f), line.color}; };
    overlay::quad({corner(from - along - side), corner(from - along + side), corner(to + along + side),
                   corner(to + along - side)});
  }
  void draw(const Icon& icon) const {
    const Vec4 clip = matrix * Vec4(icon.at, 1);
    if (!icon.picture || depth(clip) <= 0) return;
    // Centres the square on the point. Its size is in pixels and does not shrink with distance.
    const Vec2 at = pixel(clip) - kIconSize / 2;
    overlay::quad({at.x, at.y, kIconSize, kIconSize}, icon.tint, icon.picture.get());
  }

  Mat4 matrix;
  Rect screen;
};

void forget() {
  lines.clear();
  icons.clear();
  printed = 0;
}

void drawAll() {
  for (const Camera* camera : Camera::all()) {
    // A camera with a target of its own doesn't draw on the screen.
    if (camera->target()) continue;
    const Projector projector(*camera);
    const auto draw = [&](const auto& list) {
      for (const auto& item : list)
        if (camera->cullingMask >> item.layer & 1) projector.draw(item);
    };
    overlay::pushClip(projector.screen);
    draw(lines);
    draw(icons);
    overlay::popClip();
  }
  forget();
}

}  // namespace

bool drawing() { return on; }

void setDrawing(bool wanted) {
  on = wanted;
  if (on) {
    // drawAll() has to join the slot before the overlay does, or its quads would come after the
    // overlay's turn.
    frameSlots().draw.addOnce(bind<&drawAll>());
    overlay::joinFrame();  // after this
  } else {
    frameSlots().draw.remove(bind<&drawAll>());
    forget();
  }
}

void line(Vec3 from, Vec3 to, const Color& color, int layer) {
  if (on) lines.push_back({from, to, toBytes(color), layer & 31});
}

void box(const Bounds& b, const Color& color, int layer) {
  // Extents reach from the centre to the sides, so twice them scales the cube of size 1 to the
  // bounds.
  box(transformMatrix(b.center, Quat(1, 0, 0, 0), b.extents * 2.0f), color, layer);
}

void box(const Mat4& place, const Color& color, int layer) {
  if (!on) return;
  // From each corner along the axes on whose lower side it is.
  for (int corner = 0; corner < 8; ++corner) {
    // Bits 0, 1 and 2 of the number choose the upper side in x, y and z. Corner 0 starts three
    // edges, corner 5 one along y and corner 7 none, which makes each of the 12 edges once.
    const Vec3 from(corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f);
    for (int axis = 0; axis < 3; ++axis) {
      Vec3 to = from;
      to[axis] = 0.5f;
      if (to != from) line(transformPoint(place, from), transformPoint(place, to), color, layer);
    }
  }
}

void wire(const Mesh& mesh, const Mat4& place, const Color& color, int layer) {
  if (!on) return;
  const auto& triangles = mesh.triangles();
  const auto at = [&](size_t i) { return transformPoint(place, mesh.positions()[size_t(triangles[i])]); };
  // Takes three indices at a time, so their number must be a multiple of 3. An edge shared by two
  // triangles is queued twice.
  for (size_t i = 0; i < triangles.size(); i += 3)
    for (size_t side = 0; side < 3; ++side) line(at(i + side), at(i + (side + 1) % 3), color, layer);
}

void icon(Vec3 at, Texture& picture, const Color& tint, int layer) {
  if (on) icons.push_back({at, &picture, tint, layer & 31});
}

void print(std::string_view text, const Color& color) {
  if (!on) return;
  const overlay::TextStyle style{.size = 16, .color = color, .alignX = -1, .alignY = 1, .wrap = false};
  const float height = overlay::textSize(text, style).y;
  // The area's top sinks by what is already printed: on a screen 720 high the first text hangs
  // from 715, and after one 20 high the next hangs from 695.
  overlay::text({5, 0, float(screenWidth()) - 5, float(screenHeight()) - 5 - printed}, text, style);
  printed += height;
}

}  // namespace platform::debug
