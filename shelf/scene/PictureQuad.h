// PictureQuad: a rectangle of a texture as four corners, for the meshes of this folder.
#pragma once

#include <array>

#include "core/config/RenderConfig.h"

namespace client {

struct PictureQuad {
  static constexpr int32_t s_shaderID = 50001;  // takes the alpha from x of the second UVs
  static constexpr std::array<int32_t, 6> kTriangles{0, 1, 2, 1, 0, 3};

  PictureQuad() = default;
  // Both in pixels.
  PictureQuad(const Rect& source, Vec2 textureSize)
      : m_unit_extends(Vec2(source.width / RenderConfig::WidthPixel, source.height / RenderConfig::HeightPixel) / 2.f),
        m_uvOrigin(Vec2(source.x, source.y) / textureSize),
        m_uvSize(Vec2(source.width, source.height) / textureSize) {}

  // The corners are bottom left, top right, bottom right and top left.
  Vec2 corner(size_t i) const { return (share(i) * 2.f - 1.f) * m_unit_extends; }
  Vec2 uv(size_t i) const { return m_uvOrigin + share(i) * m_uvSize; }
  Bounds bounds(Vec3 center, Vec2 scale) const { return {center, Vec3(m_unit_extends * scale, 0)}; }

 private:
  static Vec2 share(size_t i) { return Vec2(i == 1 || i == 2, i % 2); }

  Vec2 m_unit_extends, m_uvOrigin, m_uvSize;
};

}  // namespace client
