// UIDrawCall: a run of a panel's widgets as one mesh with one material. Panels make, fill and end them; ended ones wait
// in a pool with their objects, meshes and buffers.
//
//   UIDrawCall& dc = UIDrawCall::Create(panel, widget, UIDrawLook::of(widget));
//   while (dc.TryInsert(next, UIDrawLook::of(next))) ...
//   dc.UpdateGeometry(count);
//
// It draws with a working material: a copy of the widgets' own with the variant of its shader that clips as the panels
// above want it. That material is put right just before each draw.
#pragma once

#include <climits>
#include <optional>
#include <string>
#include <vector>

#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/texture/texture.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"
#include "ui/panels/UIGeometry.h"

namespace client {

class UIPanel;
class UIWidget;

// What a widget is drawn with.
struct UIDrawLook {
  Material* material = nullptr;
  Texture* texture = nullptr;
  Texture* alphaTexture = nullptr;
  Shader* shader = nullptr;

  static UIDrawLook of(UIWidget& widget);
  bool empty() const { return !material && !texture && !shader; }
};

class UIDrawCall : public StreamDataBehaviour {
 public:
  using OnRenderCallback = Delegate<void(Material&)>;
  // A draw call holds fewer.
  static constexpr int32_t s_MaxVertsNum = 65000;
  // The shaders' properties for each level of clipping.
  static constexpr const char* ClipRange[4] = {"_ClipRange0", "_ClipRange1", "_ClipRange2", "_ClipRange4"};
  static constexpr const char* ClipArgs[4] = {"_ClipArgs0", "_ClipArgs1", "_ClipArgs2", "_ClipArgs3"};

  // --- The pool

  // One that holds this widget's vertices.
  static UIDrawCall& Create(UIPanel& panel, UIWidget& widget, const UIDrawLook& look);
  // Into the pool; one that somebody was told of by onCreateDrawCall ends.
  static void Destroy(UIDrawCall* dc);
  // Puts all into the pool; ends those in the pool; both.
  static void ClearAll();
  static void ReleaseInactive();
  static void ReleaseAll();
  static const std::vector<Ref<UIDrawCall>>& activeList();
  static const std::vector<Ref<UIDrawCall>>& inactiveList();
  static int32_t Count(const UIPanel& panel);

  // --- Its widgets

  int32_t widgetCount = 0;  // at the last upload
  int32_t depthStart = INT32_MAX, depthEnd = INT32_MIN;
  bool isDirty = false;      // its panel is to refill it
  bool isRectRender = true;  // quads of four vertices; false: of six
  UIDrawBuffers buffers;     // empty after each upload

  // In a rebuild: takes the vertices of the next widget, if it fits.
  virtual bool TryInsert(UIWidget& widget, const UIDrawLook& look);
  // Between rebuilds: whether a widget fits, and making room for one that does. Its vertices come with the next refill.
  virtual bool CanAddToDrawCall(UIWidget& widget);
  virtual void AddWidget(UIWidget& widget) {}
  // In a refill: takes the vertices of one of its widgets.
  virtual void UpdateBuffers(UIWidget& widget);
  virtual bool SupportMergerState() const { return false; }
  // Uploads the buffers. What is no whole quads, or too many, is logged and not drawn.
  void UpdateGeometry(int32_t widgetCount);
  int32_t triangles() const { return mTriangles; }

  // --- How it is drawn

  Ref<Texture> clipTexture;
  bool alwaysOnScreen = false;  // like its panel, which doesn't clip then; for scripts

  UIPanel* panel() const;
  Material* baseMaterial() const { return mMaterial.get(); }
  void setBaseMaterial(Material* material);
  Material* dynamicMaterial() const { return mDynamicMat.get(); }
  Texture* mainTexture() const { return mTexture.get(); }
  void setMainTexture(Texture* texture);
  Texture* alphaTexture() const { return mAlphaTexture.get(); }
  void setAlphaTexture(Texture* texture);
  Shader* shader() const { return mShader.get(); }
  void setShader(Shader* shader);
  // Forces a filter on its textures.
  void SetFilterMode(FilterMode mode);
  bool isClipped() const { return mClipCount != 0; }

  int32_t renderQueue() const { return mRenderQueue; }
  void setRenderQueue(int32_t queue);
  int32_t finalRenderQueue() const { return mDynamicMat ? mDynamicMat->renderQueue() : mRenderQueue; }
  int32_t sortingOrder() const { return mRenderer->sortingOrder; }
  void setSortingOrder(int32_t order) { mRenderer->sortingOrder = order; }
  eShadowMode shadowMode() const { return mShadowMode; }
  void setShadowMode(eShadowMode mode);
  // Switch a sorting group on its object on and off; its order follows the render queue.
  SortingGroup& AddSortingGroup();
  void RemoveSortingGroup();

  // Called before each draw with the working material, without one with the base material. Removing none removes all.
  void RegistOnRenderCallBack(const OnRenderCallback& callback);
  void RemoveOnRenderCallBack(const OnRenderCallback& callback);
  void ClearOnRenderCallBack() { m_onRender.clear(); }

  // Makes the working material fit its widgets and its panel's clipping.
  void UpdateMaterials();
  // The name of the shader of which this one is a clipping variant.
  static std::string NormalizeShaderName(std::string name);

  void onCreated() override;
  void onDisabled() override;
  void onDestroyed() override;
  static void describe(ClassOf<UIDrawCall>& c);

 protected:
  // The last one of that class from the pool, or a new one.
  static UIDrawCall& CreateName(const ClassInfo& type, const std::string& name, const UIPanel& panel);
  // Makes it one of the panel that draws like this widget.
  void open(UIPanel& panel, const UIWidget& widget, const UIDrawLook& look);
  bool drawsLike(const UIWidget& widget, const UIDrawLook& look) const;
  // The working material comes from a cache and goes back there.
  virtual Material* CreateMaterial();
  virtual void CacheMaterial(Material& material);
  virtual void UpdatePropertyBlock();

  PropertySet mBlock;
  bool mRebuildMat = true;

 private:
  bool buffersAreQuads() const;
  void upload();
  void releaseMaterial();
  void onWillRender(Renderer& renderer, Camera& camera);
  void SetClipping(Material& material) const;

  Ref<UIPanel> mPanel;
  Ref<Material> mMaterial, mDynamicMat;
  Ref<Texture> mTexture, mAlphaTexture;
  Ref<Shader> mShader;
  std::string shaderName;  // by which the cache knows the working material
  int32_t mClipCount = 0;  // that the working material was made for
  bool mTextureClip = false;
  int32_t mRenderQueue = 3000;
  eShadowMode mShadowMode = eShadowMode::eNone;
  std::optional<FilterMode> m_filterMode;

  Ref<Mesh> mMesh;
  Ref<MeshFilter> mFilter;
  Ref<MeshRenderer> mRenderer;
  Ref<SortingGroup> mSortingGroup;
  int32_t mTriangles = 0;
  bool mIsNew = true, mIsUVScroll = false;
  Event<void(Material&)> m_onRender;
  Delegate<void(UIDrawCall&, MeshFilter&, MeshRenderer&)> onCreateDrawCall;
};

}  // namespace client
