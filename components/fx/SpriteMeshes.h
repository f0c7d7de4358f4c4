// Three ways to show a tinted part of a texture on a small mesh. Which part is chosen by their subclasses, in
// SpriteAreas.h and SpriteAnis.h.
//
// A UV rect is (x, y, width, height) in texture units. A UV offset of four numbers is (scale x, scale y, offset x,
// offset y), applied after the rect. The Update operations write only what has changed since they last did.
#pragma once

#include <string>
#include <vector>

#include "components/fx/EffectControl.h"
#include "platform/base/math.h"

namespace platform {
class Material;
class Mesh;
class MeshFilter;
class MeshRenderer;
}  // namespace platform

namespace client {

class SpriteMeshRender_o;

// Sprites that are fainter than this are not drawn.
constexpr float kFaintestSprite = 0.02f;

// Through its material: scale and offset of one texture, and one colour.
class SpriteMesh_n : public BaseEffect {
 public:
  bool m_RectEnable = true;
  std::string m_MainTexName = "_MainTex", m_ColorName = "_TintColor";

  Color V_Color() const { return m_Color; }
  Vec2 V_UvScale() const { return m_UvScale; }
  Vec2 V_UvOffset() const { return m_UvOffset; }
  Vec4 V_UvRect() const { return m_UvRect; }
  void setV_Color(Color color);
  void setV_UvScale(Vec2 scale);
  void setV_UvOffset(Vec2 offset);
  void setV_UvRect(Vec4 rect);

  void F_InitSprite();
  void UpdateColor();
  void UpdateUvRect();
  void UpdateUvScale();
  void UpdateUvOffset();
  virtual int32_t F_GetType() const = 0;

  static void describe(ClassOf<SpriteMesh_n>& c);

 private:
  void writeScale();
  void writeOffset();

  Color m_Color = Color::white(), m_OldColor = Color::white();
  Vec2 m_UvScale{1, 1}, m_OldUvScale{1, 1}, m_UvOffset, m_OldUvOffset;
  Vec4 m_UvRect{0, 0, 1, 1}, m_OldUvRect;
  Ref<Material> m_Mat;
};

// By rewriting its mesh, whose size it changes too. The original points come with the tree: in lists of its own, or in
// a pool that many sprites share.
class SpriteMesh_o : public BaseEffect {
 public:
  Vec3 V_Size() const { return v_Size; }
  Color V_Color() const { return v_Color; }
  Vec4 V_UvOffset() const { return v_UvOffset; }
  Vec4 V_UvRect() const { return v_UvRect; }
  void setV_Size(Vec3 size);
  void setV_Color(Color color);
  void setV_UvOffset(Vec4 offset);
  void setV_UvRect(Vec4 rect) { v_UvRect = rect; }  // shown by the next UpdateUv

  void F_InitSprite();
  void UpdateSize();
  void UpdateColor();
  void UpdateUv();

  // For who prepares a tree. Either UV flag switches the whole formula on.
  void F_SetEnable(bool bSizeEnable, bool bColorEnable, bool bUvRectEnable, bool bUvOffsetEnable);
  // Takes the original points from the shared mesh, which it writes to from then on.
  void F_InitMesh();
  // Moves them into the pool.
  void F_LinkMeshRender(SpriteMeshRender_o* mr);
  // The part of the texture that it shows; only with a pool.
  Rect GetUvRect() const;
  const std::string& F_GetPath() const { return name(); }

  static void describe(ClassOf<SpriteMesh_o>& c);

 protected:
  bool hasMesh() const { return bool(m_Mesh); }

 private:
  bool pooled() const { return v_bDataIndex >= 0; }
  std::vector<Vec3> sourceVertices() const;
  std::vector<Vec2> sourceUvs() const;
  std::vector<Vec4> sourceColors() const;

  bool v_SizeEnable = true, v_ColorEnable = true, v_UvRectEnable = true, v_UvOffsetEnable = false;
  Vec3 v_Size{1, 1, 1}, v_OldSize;
  Color v_Color = Color::white(), v_OldColor{0, 0, 0, 0};
  Vec4 v_UvOffset{1, 1, 0, 0}, v_OldUvOffset, v_UvRect{0, 0, 1, 1}, v_OldUvRect;

  int32_t v_bDataIndex = -1;
  Ref<SpriteMeshRender_o> v_MeshRender;
  std::vector<Vec3> m_vVertex;
  std::vector<Vec2> m_vUv;
  std::vector<Vec4> m_vColor;
  Ref<Mesh> m_Mesh;
};

// By rewriting the UVs and colours of its mesh from those of another filter's. It is not drawn while it is faint.
class SpriteMesh_s : public BaseEffect {
 public:
  bool m_RectEnable = true;
  Ref<MeshFilter> m_MeshFilter;  // may be its own

  Color V_Color() const { return m_Color; }
  Vec4 V_UvOffset() const { return m_UvOffset; }
  Vec4 V_UvRect() const { return m_UvRect; }
  void setV_Color(Color color);
  void setV_UvOffset(Vec4 offset);
  void setV_UvRect(Vec4 rect);

  // It is hidden from here until the second F_UpdateRender.
  void F_InitSprite();
  // These two always write.
  void UpdateColor();
  void UpdateUv();
  void F_UpdateRender();

  static void describe(ClassOf<SpriteMesh_s>& c);

 private:
  Color m_Color = Color::white(), m_OldColor = Color::white();
  Vec4 m_UvOffset{1, 1, 0, 0}, m_OldUvOffset{1, 1, 0, 0}, m_UvRect{0, 0, 1, 1};
  std::vector<Vec2> m_vSharedUv;  // read once: the source may be the mesh that is written
  std::vector<Vec4> m_vSharedColor;
  Ref<MeshRenderer> m_MeshRender;
  Ref<Mesh> m_Mesh, m_SharedMesh;
  bool m_bActive = true, m_bFirstRender = true;
};

// A rectangle of pixels as a UV rect.
Vec4 UvRectOf(Vec4 pixels, int32_t texWidth, int32_t texHeight);
// A scale that was left at 0 means 1.
Vec4 WithUvScale(Vec4 offset);

}  // namespace client
