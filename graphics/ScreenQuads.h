// Quads that shaders place on the screen by vectors, so that moving one costs no more than writing its vector.
//
//   auto quads = MeshEx::Make<ScreenCombineQuad>(80, "clouds");
//   quads->SetVertex(3, x, y, width, height);                                       // whenever it changes
//   material.values.setVectorArray(propertyId(ScreenQuad::s_POSOFFSET), quads->GetQuadOffset());  // each frame
#pragma once

#include <string>

#include "core/math/CusVec.h"
#include "graphics/MeshEx.h"

namespace client {

// Quads of size 1 in the texture; a function tells where the corners lie.
void FillWithQuads(MeshEx& mesh, int32_t quads, Vec3 (*place)(Vec2 corner, int32_t vertex));

// One quad.
class ScreenQuad : public MeshEx {
 public:
  // The properties of all these shaders: offset and scale on the screen, offset and scale in the texture, the colour,
  // and of words a place on the screen and in the texture for each vertex.
  static constexpr std::string_view s_POSOFFSET = "_PosOffset", s_UVOFFSET = "_UVOffset", S_COLOR = "_Color",
                                    s_POSUVSET = "_PosUV";

  // x, y: offset; z, w: scale.
  void SetVertex(float x, float y, float scaleX, float scaleY) { m_vOffset.Set(x, y, scaleX, scaleY); }
  void SetOffset(float x, float y) { SetVertex(x, y, m_vOffset.z(), m_vOffset.w()); }
  void SetOffsetScale(float x, float y) { SetVertex(m_vOffset.x(), m_vOffset.y(), x, y); }
  void SetUV(float x, float y, float scaleX, float scaleY) { m_vUV.Set(x, y, scaleX, scaleY); }
  void SetRGBA(float r, float g, float b, float a) { m_vColor.Set(r, g, b, a); }
  CusVec& GetQuadOffset() { return m_vOffset; }
  CusVec& GetQuadUV() { return m_vUV; }
  CusVec& GetQuadRGBA() { return m_vColor; }

 protected:
  void InitData() override;

 private:
  CusVec m_vOffset{0, 0, 1, 1}, m_vUV{0, 0, 1, 1}, m_vColor{1, 1, 1, 1};
};

// Many quads in one draw. Quad i takes entry i of the arrays; one whose entries are zero isn't seen.
class ScreenCombineQuad : public MeshEx {
 public:
  // So many quads; the name is for logs.
  ScreenCombineQuad(int32_t max, std::string sName) : m_iRectCount(max), m_sName(std::move(sName)) {}

  // Positions beyond the last quad are ignored, and so is what the quads don't have.
  void SetVertex(int32_t index, float x, float y, float scaleX, float scaleY) {
    set(m_vOffset, index, {x, y, scaleX, scaleY});
  }
  void SetUV(int32_t index, float x, float y, float scaleX, float scaleY) {
    set(m_vUVOffset, index, {x, y, scaleX, scaleY});
  }
  void SetRGBA(int32_t index, float r, float g, float b, float a) { set(m_vColor, index, {r, g, b, a}); }
  // For the material's arrays; empty when the quads don't have it.
  std::vector<Vec4>& GetQuadOffset() { return m_vOffset; }
  std::vector<Vec4>& GetUVOffset() { return m_vUVOffset; }
  std::vector<Vec4>& GetRGBA() { return m_vColor; }

  const std::string& GetName() const { return m_sName; }

 protected:
  void InitData() override { InitQuad(); }
  // Makes the arrays and the mesh. A subclass may first switch off what its quads don't have, or make its own mesh.
  virtual void InitQuad();

  bool m_bHasColor = true, m_bHasUV = true;
  const int32_t m_iRectCount;

 private:
  static void set(std::vector<Vec4>& list, int32_t index, Vec4 value) {
    if (size_t(index) < list.size()) list[size_t(index)] = value;
  }
  const std::string m_sName;
  std::vector<Vec4> m_vOffset, m_vUVOffset, m_vColor;
};

// The letters of texts in one draw. The caller holds the arrays: "_PosUV" has an entry a vertex, "_Color" one a letter.
class ScreenCombineWord : public MeshEx {
 public:
  // So many vertices, four a letter; the name is for logs.
  ScreenCombineWord(int32_t max, std::string sName) : mMax(max), m_sName(std::move(sName)) {}
  const std::string& GetName() const { return m_sName; }

 protected:
  void InitData() override { InitQuad(); }
  virtual void InitQuad();
  const int32_t mMax;

 private:
  const std::string m_sName;
};

}  // namespace client
