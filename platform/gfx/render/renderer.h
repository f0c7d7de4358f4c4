// Renderer: base of the components that draw something. MeshRenderer draws the mesh of the filter beside it.
#pragma once

#include <span>
#include <vector>

#include "platform/base/delegate.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/private_copy.h"
#include "platform/object/component.h"

namespace platform {

class Camera;
class Mesh;

// Sorting layers are drawn in this order; renderers start in Default.
struct SortingLayer {
  static int idOf(std::string_view name);  // -1 when there is none
  static std::string_view nameOf(int id);
};

// What one renderer submits to a camera. Nothing is drawn without a mesh or without a material.
struct DrawItem {
  Mesh* mesh = nullptr;
  Mat4 matrix{1.0f};
  Material* material = nullptr;
  const PropertySet* block = nullptr;  // instead of the renderer's property block
  std::span<const Mat4> pose;          // the shader skins the mesh with it (bake.h); good until the next submit
};

class Renderer : public Component {
 public:
  // A renderer owns the materials that it has copied, and no others. The shared one is drawn as it is, and belongs to
  // whoever made it. What shall change for this renderer alone is changed in material(): the first call copies the
  // shared one. setMaterial() copies at once, so that the given one may end. A copy ends when it isn't drawn any more.
  Material* sharedMaterial() const;
  void setSharedMaterial(Material* material);
  Material* material();
  std::vector<Material*> materials();
  Material& setMaterial(const Material& original);

  // Wins over the material for this renderer only; none removes it. The values are copied.
  void setPropertyBlock(const PropertySet* block);
  const PropertySet* propertyBlock() const { return hasBlock_ ? &block_ : nullptr; }

  virtual Bounds bounds() const = 0;  // in the world; also of inactive objects

  int sortingLayer = 3;  // Default
  int sortingOrder = 0;
  int lightmapIndex = -1;  // -1 and 65535: none
  Vec4 lightmapScaleOffset{1, 1, 0, 0};
  int castShadows = 1;
  bool receiveShadows = true;
  float grey = 0;   // 1 draws figures and particles without colour
  float fudge = 0;  // added to its distance in the transparent part
  // Stored without effect.
  int lightProbes = 0, reflectionProbes = 0;
  bool motionVectors = false;

  // Drawn by any camera in the last frame.
  bool visible() const;

  // Called directly before each draw of this renderer: may change material vectors and the property block for it.
  Event<void(Renderer&, Camera&)> beforeRender;

  // Fills in what to draw now; false for nothing. Called once per camera, after culling.
  virtual bool submit(Camera& camera, DrawItem& item) = 0;

  void onEnabled() override;
  void onDisabled() override;

  static void describe(ClassOf<Renderer>& c);

 private:
  friend class RenderQueue;
  // The mesh that it draws as it is, if any: solid objects with the same one are drawn together.
  virtual const Mesh* commonMesh() const { return nullptr; }
  Material* ownAt(size_t place);

  std::vector<PrivateCopy<Material>> copies_;  // a clone draws with the original's, and has none
  std::vector<Ref<Material>> materials_;
  PropertySet block_;
  bool hasBlock_ = false;
  int place_ = -1;  // among all renderers that are switched on
  int64_t drawnFrame_ = -1;
};

class MeshRenderer final : public Renderer {
 public:
  Bounds bounds() const override;
  bool submit(Camera& camera, DrawItem& item) override;
  static void describe(ClassOf<MeshRenderer>& c);

 private:
  const Mesh* commonMesh() const override { return mesh(); }
  Mesh* mesh() const;
  mutable Ref<Component> filter_;
};

// Lines and trails are types that objects may be asked for; they draw nothing.
class StrokeRenderer : public Renderer {
 public:
  Bounds bounds() const override;
  bool submit(Camera&, DrawItem&) override { return false; }
  static void describe(ClassOf<StrokeRenderer>& c);
};
class LineRenderer final : public StrokeRenderer {
 public:
  static void describe(ClassOf<LineRenderer>& c);
};
class TrailRenderer final : public StrokeRenderer {
 public:
  static void describe(ClassOf<TrailRenderer>& c);
};

// Draws a mesh once this frame, in every camera whose mask has the layer.
void drawMesh(Mesh& mesh, const Mat4& matrix, Material& material, int layer, const PropertySet* block = nullptr);

}  // namespace platform
