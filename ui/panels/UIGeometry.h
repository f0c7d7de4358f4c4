// UIGeometry: the quads of one widget: in its own space as it filled them, and in that of its panel.
//
//   geometry.Reserve(4);
//   geometry.AddQuad({x0, y0, x1, y1}, {u0, v0, u1, v1}, color);
//
// A quad is four vertices: bottom-left, top-left, top-right, bottom-right. Whoever writes the lists directly adds as
// many texture coordinates and colours as vertices.
#pragma once

#include <cstdint>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

// The vertices of the widgets of one draw call.
struct UIDrawBuffers {
  std::vector<Vec3> verts;
  std::vector<Vec2> uvs;
  std::vector<Color> cols;
  // Empty unless they are asked for.
  std::vector<Vec3> norms;
  std::vector<Vec4> tans, uv2;

  void clear();
};

class UIGeometry {
 public:
  std::vector<Vec3> verts;
  std::vector<Vec2> uvs;
  std::vector<Color> cols;
  std::vector<Vec4> innerUVs;  // the flow colours of UV-scrolling sprites: none, or one for each vertex

  bool hasVertices() const { return !verts.empty(); }
  bool hasTransformed() const { return !mRtpVerts.empty() && mRtpVerts.size() == verts.size(); }
  // Keeps the memory.
  void Clear();
  // Makes room for that many more vertices; an empty geometry takes lists that destroyed widgets left.
  void Reserve(size_t vertices);
  // Both as left, bottom, right, top.
  void AddQuad(Vec4 at, Vec4 uv, const Color& color) { AddQuad(at, uv, color, color); }
  void AddQuad(Vec4 at, Vec4 uv, const Color& bottom, const Color& top);

  // --- The panel's side

  void ApplyTransform(const Mat4& widgetToPanel, bool generateNormals);
  // Append the transformed vertices.
  void WriteToBuffers(UIDrawBuffers& to, bool withNormals, bool withInnerUVs) const;
  void WriteToMergerBuffers(UIDrawBuffers& to, Vec2 slotOffset) const;

 private:
  friend struct UICacheGeometries;
  std::vector<Vec3> mRtpVerts;  // relative to the panel
  Vec3 mRtpNormal;
  Vec4 mRtpTan;
};

}  // namespace client
