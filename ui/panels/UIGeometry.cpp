/*
 * Carries a widget's vertices from its own space into the buffers of a draw call. The widget fills
 * the lists with quads, ApplyTransform makes a copy in the panel's space, and the two Write
 * methods append that copy with the coordinates and colours. Changed vertices therefore reach a
 * draw call only after another ApplyTransform.
 */
#include "ui/panels/UIGeometry.h"

#include "platform/base/geometry.h"
#include "ui/panels/UICaches.h"

namespace client {

namespace {

template <class T>
void append(std::vector<T>& to, const std::vector<T>& from) {
  to.insert(to.end(), from.begin(), from.end());
}

}  // namespace

void UIDrawBuffers::clear() {
  verts.clear();
  uvs.clear();
  cols.clear();
  norms.clear();
  tans.clear();
  uv2.clear();
}

void UIGeometry::Clear() {
  verts.clear();
  uvs.clear();
  cols.clear();
  innerUVs.clear();
  mRtpVerts.clear();
}

void UIGeometry::Reserve(size_t vertices) {
  const size_t wanted = verts.size() + vertices;
  if (wanted <= verts.capacity()) return;
  if (verts.empty()) return UICacheGeometries::PullFromCacheGeometries(wanted, *this);
  // The three lists grow together, because the test above looks only at the capacity of verts.
  verts.reserve(wanted);
  uvs.reserve(wanted);
  cols.reserve(wanted);
}

void UIGeometry::AddQuad(Vec4 at, Vec4 uv, const Color& bottom, const Color& top) {
  verts.insert(verts.end(), {{at.x, at.y, 0}, {at.x, at.w, 0}, {at.z, at.w, 0}, {at.z, at.y, 0}});
  uvs.insert(uvs.end(), {{uv.x, uv.y}, {uv.x, uv.w}, {uv.z, uv.w}, {uv.z, uv.y}});
  cols.insert(cols.end(), {bottom, top, top, bottom});
}

void UIGeometry::ApplyTransform(const Mat4& widgetToPanel, bool generateNormals) {
  const Vec3 x(widgetToPanel[0]), y(widgetToPanel[1]), z(widgetToPanel[2]), origin(widgetToPanel[3]);
  mRtpVerts.resize(verts.size());
  for (size_t i = 0; i < verts.size(); ++i) mRtpVerts[i] = x * verts[i].x + y * verts[i].y + z * verts[i].z + origin;
  if (!generateNormals) return;
  mRtpNormal = normalized(-z);
  mRtpTan = Vec4(normalized(x), -1);
}

void UIGeometry::WriteToBuffers(UIDrawBuffers& to, bool withNormals, bool withInnerUVs) const {
  // Before the first ApplyTransform nothing is added; coordinates and colours alone would no
  // longer match the vertices.
  if (mRtpVerts.empty()) return;
  append(to.verts, mRtpVerts);
  append(to.uvs, uvs);
  append(to.cols, cols);
  if (withNormals) {
    // resize fills only the new places, so the widgets before keep their own normals.
    to.norms.resize(to.verts.size(), mRtpNormal);
    to.tans.resize(to.verts.size(), mRtpTan);
  }
  if (withInnerUVs) {
    append(to.uv2, innerUVs);
    to.uv2.resize(to.verts.size());  // only simple sprites have some; their neighbours' must not shift
  }
}

void UIGeometry::WriteToMergerBuffers(UIDrawBuffers& to, Vec2 slotOffset) const {
  // Only what this widget adds is shifted; the coordinates before it already have their offsets.
  const size_t first = to.uvs.size();
  WriteToBuffers(to, false, false);
  for (size_t i = first; i < to.uvs.size(); ++i) to.uvs[i] += slotOffset;
}

}  // namespace client
