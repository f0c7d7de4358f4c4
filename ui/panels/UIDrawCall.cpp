// The pool, the widgets' vertices and the mesh. The working material stands in UIDrawCallMaterial.cpp.
#include "ui/panels/UIDrawCall.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/Records.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

// A draw call stands in the first list from CreateName to Destroy, and in the second while it
// waits for reuse. onDestroyed clears only the first, so nulls can turn up in the second.
std::vector<Ref<UIDrawCall>> mActiveList, mInactiveList;

// The triangles of quads of one kind. All draw calls read from one list, which only grows.
class QuadIndices {
 public:
  QuadIndices(int32_t vertices, std::vector<int32_t> pattern) : vertices_(vertices), pattern_(std::move(pattern)) {}

  size_t verticesPerQuad() const { return size_t(vertices_); }
  // Extends the shared list if needed and returns its beginning: 8 vertices in fours need 12
  // indices, 2 1 0 0 3 2 and 6 5 4 4 7 6. The span holds only until a later call makes the list
  // grow.
  std::span<const int32_t> of(size_t vertexCount) {
    const size_t wanted = vertexCount / verticesPerQuad() * pattern_.size();
    for (auto first = int32_t(list_.size() / pattern_.size()) * vertices_; list_.size() < wanted; first += vertices_)
      for (int32_t corner : pattern_) list_.push_back(first + corner);
    return std::span(list_).first(wanted);
  }

 private:
  int32_t vertices_;
  std::vector<int32_t> pattern_, list_;
};

QuadIndices& quadsOf(const UIDrawCall& dc) {
  // In sixes, two quads share an edge: 0 1 2 3 and 1 4 5 2, so twelve indices come from six
  // vertices instead of eight.
  static QuadIndices whole(4, {2, 1, 0, 0, 3, 2}), halved(6, {2, 1, 0, 0, 3, 2, 5, 4, 1, 1, 2, 5});
  return dc.isRectRender ? whole : halved;
}

}  // namespace

UIDrawLook UIDrawLook::of(UIWidget& widget) {
  return {widget.GetMaterial(), widget.GetMainTexture(), widget.GetAlphaTexture(), widget.GetShader()};
}

// --- The pool

const std::vector<Ref<UIDrawCall>>& UIDrawCall::activeList() { return mActiveList; }

const std::vector<Ref<UIDrawCall>>& UIDrawCall::inactiveList() { return mInactiveList; }

UIDrawCall& UIDrawCall::CreateName(const ClassInfo& type, const std::string& name, const UIPanel& panel) {
  // Must come before the sort, which reads the id of each entry.
  std::erase(mInactiveList, nullptr);
  // What shares one queue is drawn by age, so the oldest come first.
  if (panel.renderQueue == eUIPanelRenderQueue::eExplicit)
    std::ranges::sort(mInactiveList, std::greater(), [](const auto& dc) { return dc->instanceId(); });
  // Searching from the back finds the lowest id after the sort, of 40, 31, 12 the 12, and
  // otherwise the one pooled last. The class must match exactly, since the result is cast to it.
  const auto pooled = std::find_if(mInactiveList.rbegin(), mInactiveList.rend(),
                                   [&](const Ref<UIDrawCall>& dc) { return &dc->classInfo() == &type; });
  UIDrawCall* dc;
  if (pooled != mInactiveList.rend()) {
    dc = pooled->get();
    mInactiveList.erase(std::next(pooled).base());
    // onDisabled leaves the sorting group of the last user switched on.
    dc->RemoveSortingGroup();
    dc->setName(name);
    dc->object().setActive(true);
  } else {
    SceneObject& go = *SceneObject::make(name);
    // The static lists outlive a scene, so their objects must too.
    go.keepAcrossScenes();
    dc = static_cast<UIDrawCall*>(go.add(type));
  }
  mActiveList.push_back(dc);
  return *dc;
}

UIDrawCall& UIDrawCall::Create(UIPanel& panel, UIWidget& widget, const UIDrawLook& look) {
  UIDrawCall& dc = CreateName(classOf<UIDrawCall>(), "draw call", panel);
  // open comes first: UpdateBuffers reads the panel and the UV-scroll flag that it sets.
  dc.open(panel, widget, look);
  dc.UpdateBuffers(widget);
  return dc;
}

void UIDrawCall::open(UIPanel& panel, const UIWidget& widget, const UIDrawLook& look) {
  object().setLayer(panel.object().layer());
  mPanel = &panel;
  onCreateDrawCall = panel.onCreateDrawCall;
  mMaterial = look.material;
  mTexture = look.texture;
  mAlphaTexture = look.alphaTexture;
  mShader = look.shader;
  // Both flags act later: mRebuildMat makes the next UpdateMaterials fetch a material, mIsNew
  // makes UpdateGeometry call onCreateDrawCall once.
  mRebuildMat = mIsNew = true;
  UpdatePropertyBlock();
  setRenderQueue(panel.startingRenderQueue);
  setSortingOrder(panel.sortingOrder());
  isRectRender = widget.isRectRender;
  mIsUVScroll = widget.isUVScrollWidget;
}

void UIDrawCall::Destroy(UIDrawCall* dc) {
  // A second Destroy no longer finds it among the active ones and does nothing, so it can't enter
  // the pool twice.
  if (!dc || std::erase(mActiveList, dc) == 0) return;
  // Read before the object is switched off, as onDisabled clears the delegate.
  const bool wasHandedOut = bool(dc->onCreateDrawCall);
  dc->object().setActive(false);
  if (wasHandedOut)
    destroy(dc->owner());
  else
    mInactiveList.push_back(dc);
}

void UIDrawCall::ClearAll() {
  // Walks a copy, because Destroy erases from the list itself.
  for (const Ref<UIDrawCall>& dc : std::vector(mActiveList)) Destroy(dc.get());
  mActiveList.clear();
}

void UIDrawCall::ReleaseInactive() {
  // The pool is emptied first, so whatever runs during the destruction finds no half-destroyed
  // entries in it.
  for (const Ref<UIDrawCall>& dc : std::exchange(mInactiveList, {}))
    if (dc) destroyNow(dc->owner());
}

void UIDrawCall::ReleaseAll() {
  ClearAll();
  ReleaseInactive();
}

int32_t UIDrawCall::Count(const UIPanel& panel) {
  return int32_t(std::ranges::count_if(mActiveList, [&](const auto& dc) { return dc && dc->mPanel == &panel; }));
}

// --- Its widgets

UIPanel* UIDrawCall::panel() const { return mPanel.get(); }

// All widgets of a draw call share one index pattern and one material, so quads of four and of six
// vertices can't mix.
bool UIDrawCall::drawsLike(const UIWidget& widget, const UIDrawLook& look) const {
  return mMaterial == look.material && mTexture == look.texture && mShader == look.shader &&
         isRectRender == widget.isRectRender;
}

bool UIDrawCall::TryInsert(UIWidget& widget, const UIDrawLook& look) {
  // Keeps the total below the limit that UpdateGeometry checks: 64992 and 4 fit, 64996 and 4 make
  // 65000 and are refused.
  if (!drawsLike(widget, look) || int32_t(buffers.verts.size()) + widget.GetVertsNum() >= s_MaxVertsNum) return false;
  UpdateBuffers(widget);
  return true;
}

// Compares only the look: after an upload the buffers are empty and can't tell how many vertices
// the mesh holds.
bool UIDrawCall::CanAddToDrawCall(UIWidget& widget) { return drawsLike(widget, UIDrawLook::of(widget)); }

void UIDrawCall::UpdateBuffers(UIWidget& widget) {
  widget.geometry.WriteToBuffers(buffers, mPanel->generateNormals, mIsUVScroll);
}

// --- The mesh

bool UIDrawCall::buffersAreQuads() const {
  const size_t n = buffers.verts.size();
  // upload needs one coordinate and one colour for each vertex, and whole quads. 10 vertices fail
  // for both kinds, 12 pass for both; an empty buffer fails too.
  return n != 0 && buffers.uvs.size() == n && buffers.cols.size() == n && n % quadsOf(*this).verticesPerQuad() == 0;
}

void UIDrawCall::upload() {
  Mesh& mesh = *mMesh;
  const size_t n = buffers.verts.size();
  mesh.reshape(int(n), buffers.uv2.empty() ? 1 : 2);
  std::ranges::copy(buffers.verts, mesh.rewritePositions().begin());
  std::ranges::transform(buffers.uvs, mesh.rewriteUVs(0).begin(), [](Vec2 uv) { return Vec4(uv, 0, 0); });
  // Long runs of vertices have one colour.
  Color last;
  Color32 lastBytes;
  std::ranges::transform(buffers.cols, mesh.rewriteColors().begin(), [&](const Color& color) {
    if (color != last) lastBytes = toBytes(last = color);
    return lastBytes;
  });
  if (buffers.uv2.size() == n) std::ranges::copy(buffers.uv2, mesh.rewriteUVs(1).begin());
  if (buffers.tans.size() == n) mesh.setTangents(buffers.tans);

  const std::span<const int32_t> indices = quadsOf(*this).of(n);
  // For one kind of quad the count alone decides the indices, so an equal count means they are
  // already there. A pooled mesh may change its kind, and 8 vertices in fours give 12 indices like
  // 6 in sixes; that works because onDisabled clears the mesh in between.
  if (mesh.triangles().size() != indices.size()) mesh.setTriangles(indices);
  mTriangles = int32_t(indices.size() / 3);
}

void UIDrawCall::UpdateGeometry(int32_t count) {
  widgetCount = count;
  isDirty = false;
  const auto n = int32_t(buffers.verts.size());
  const bool areQuads = buffersAreQuads();
  if (areQuads && n < s_MaxVertsNum) {
    upload();
  } else {
    LDebug::Error(areQuads ? "Too many vertices on one panel: "
                           : "UIWidgets must fill the buffer with 4 vertices per quad. Found ",
                  n);
    mMesh->clear();
    mTriangles = 0;
  }
  // Cleared after a failure too, or the next refill would be added to these vertices.
  buffers.clear();
  // Without whole quads mIsNew stays set, and the callback waits for the next call that has some.
  if (!areQuads) return;
  if (std::exchange(mIsNew, false)) onCreateDrawCall(*this, *mFilter, *mRenderer);
  UpdateMaterials();
}

// --- Its place in the picture

void UIDrawCall::setRenderQueue(int32_t queue) {
  // Without a working material the number just waits here; UpdateMaterials calls this again for
  // each one it fetches.
  mRenderQueue = queue;
  if (mDynamicMat) mDynamicMat->setRenderQueue(queue);
  if (mSortingGroup) mSortingGroup->sortingOrder = queue;
}

void UIDrawCall::setShadowMode(eShadowMode mode) {
  mShadowMode = mode;
  mRenderer->castShadows = mode == eShadowMode::eCastAndReceive;
  mRenderer->receiveShadows = mode != eShadowMode::eNone;
}

SortingGroup& UIDrawCall::AddSortingGroup() {
  if (!mSortingGroup) mSortingGroup = &object().add<SortingGroup>();
  mSortingGroup->setEnabled(true);
  return *mSortingGroup;
}

void UIDrawCall::RemoveSortingGroup() {
  if (mSortingGroup) mSortingGroup->setEnabled(false);
}

void UIDrawCall::RegistOnRenderCallBack(const OnRenderCallback& callback) {
  if (callback) m_onRender.addOnce(callback);
}

void UIDrawCall::RemoveOnRenderCallBack(const OnRenderCallback& callback) {
  if (callback)
    m_onRender.remove(callback);
  else
    m_onRender.clear();
}

// --- Life

void UIDrawCall::onCreated() {
  // One mesh serves the draw call through all its stays in the pool; onDestroyed ends it.
  mMesh = create<Mesh>();
  mMesh->markDynamic();
  mFilter = &object().findOrAdd<MeshFilter>();
  mFilter->setSharedMesh(mMesh.get());
  mRenderer = &object().findOrAdd<MeshRenderer>();
  mRenderer->beforeRender.add(bind<&UIDrawCall::onWillRender>(this));
  mRenderer->fudge = -100;  // before it comes what has its queue, like the effect on a sprite of the draw call below
  setShadowMode(mShadowMode);
}

// Runs when Destroy switches the object off, and leaves no panel, look or callback to the next
// user. The clip count may stay: without a working material UpdateMaterials sets it anew.
void UIDrawCall::onDisabled() {
  releaseMaterial();
  mBlock.clear();
  if (mRenderer) mRenderer->setPropertyBlock(nullptr);
  if (mMesh) mMesh->clear();
  buffers.clear();
  mPanel = nullptr;
  mMaterial = nullptr;
  mShader = nullptr;
  mTexture = mAlphaTexture = clipTexture = nullptr;
  m_filterMode.reset();
  m_onRender.clear();
  onCreateDrawCall = nullptr;
  depthStart = INT32_MAX;
  depthEnd = INT32_MIN;
  widgetCount = mTriangles = 0;
  isDirty = mIsUVScroll = false;
  isRectRender = true;
}

void UIDrawCall::onDestroyed() {
  // For objects destroyed without Destroy; after it, this finds nothing.
  std::erase(mActiveList, this);
  destroyNow(mMesh);
}

void UIDrawCall::describe(ClassOf<UIDrawCall>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.UIDrawCall").base<StreamDataBehaviour>();
  c.open("triangles", &UIDrawCall::triangles).open("isClipped", &UIDrawCall::isClipped);
  c.open("renderQueue", &UIDrawCall::renderQueue, &UIDrawCall::setRenderQueue);
  c.open("baseMaterial", &UIDrawCall::baseMaterial, &UIDrawCall::setBaseMaterial);
  c.open("mainTexture", &UIDrawCall::mainTexture, &UIDrawCall::setMainTexture);
  c.open("alphaTexture", &UIDrawCall::alphaTexture, &UIDrawCall::setAlphaTexture);
  c.open("shader", &UIDrawCall::shader, &UIDrawCall::setShader);
  c.open("sortingOrder", &UIDrawCall::sortingOrder, &UIDrawCall::setSortingOrder);
  c.open("shadowMode", &UIDrawCall::shadowMode, &UIDrawCall::setShadowMode);
  c.open("cachedTransform", +[](UIDrawCall& drawCall) { return &drawCall.transform(); });
  c.open("manager", &UIDrawCall::panel);
  c.fn("list", kept::callOf<&UIDrawCall::activeList>(&UIDrawCall::activeList));
  FOR_SCRIPTS(s_MaxVertsNum, Count, ClipArgs, ClipRange, SupportMergerState, widgetCount, depthStart, depthEnd, isDirty,
              isRectRender, clipTexture, alwaysOnScreen, panel, dynamicMaterial, SetFilterMode, finalRenderQueue,
              AddSortingGroup, RemoveSortingGroup, activeList, inactiveList, ReleaseInactive, ReleaseAll,
              UpdateMaterials);
}

}  // namespace client
