// Life, colour, depth, and the way into a panel.
#include "ui/panels/UIWidget.h"

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "platform/base/math.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/collider.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/UICaches.h"
#include "ui/panels/UIDrawCall.h"
#include "ui/panels/UIGeometry.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIScale.h"

namespace client {

namespace {

// Scripts change widgets after these have had their update; without this list they would be missing for a frame.
std::vector<Ref<UIWidget>> waitingForPanel;

// Takes x alone, so under an unevenly stretched parent the horizontal scale decides. At the root
// of a hierarchy the factor is 1.
float parentScale(const Transform& t) { return t.parent() ? t.parent()->worldScale().x : 1; }

}  // namespace

// --- Colour

void UIWidget::setColor(const Color& color) {
  if (color == mColor) return;
  // Alpha is what the children take over, so a change of red, green or blue alone leaves them out:
  // white to {1, 0.8, 0.3, 1} passes false, and a fade to alpha 0.5 passes true.
  const bool alphaChanged = color.a != mColor.a;
  mColor = color;
  Invalidate(alphaChanged);
}

void UIWidget::SetAlpha(float value) { setColor({mColor.r, mColor.g, mColor.b, value}); }

void UIWidget::setGrayState(bool gray) {
  // Setting the mark is enough, since UpdateGeometry then runs OnFill again; visibility and alpha
  // don't depend on the gray state. The mark is or-ed in, so that an earlier change still waiting
  // isn't lost when the state stays the same.
  mChanged |= gray != mGrayState;
  mGrayState = gray;
}

// --- Depth and picking

void UIWidget::setDepth(int32_t depth) {
  if (depth == mDepth) return;
  // PanelCompareFunc orders by mDepth, so the widget is out of the panel's list while that value
  // changes. The panel's own method is called here because RemoveFromPanel would also drop the
  // draw call and queue the widget for joining again.
  if (mPanel) mPanel->RemoveWidget(*this);
  mDepth = depth;
  if (mPanel) mPanel->AddWidget(*this);
  _OnDepthChanged();
}

int32_t UIWidget::raycastDepth() {
  // Asking may make the widget join a panel. Depth 5 in a panel of depth 2 gives 20005. Depths of
  // 10000 and more reach into the range of the next panel: 10000 in panel 0 equals 0 in panel 1.
  const UIPanel* own = CreatePanel();
  return own ? mDepth + own->depth() * 10000 : mDepth;
}

bool UIWidget::hasBoxCollider() const {
  const SceneObject& go = object();
  // The quick collider counts only while the global switch is on; the two others count regardless
  // of it.
  return (GlobalConfig::s_bUIUseSelfBoxCollider && go.get<BoxCollider2DQuick>()) || go.get<BoxCollider>() ||
         go.get<BoxCollider2D>();
}

void UIWidget::ResizeCollider() { PlumeTools::UpdateWidgetCollider(owner()); }

int32_t UIWidget::PanelCompareFunc(UIWidget& a, UIWidget& b) {
  // Depth decides first. At equal depth the order goes by the material's instance id, which brings
  // widgets of one material next to each other; those without a material come last. The same
  // material, or none on both sides, gives 0.
  if (a.mDepth != b.mDepth) return a.mDepth < b.mDepth ? -1 : 1;
  const Material *first = a.GetMaterial(), *second = b.GetMaterial();
  if (first == second) return 0;
  return first && (!second || first->instanceId() < second->instanceId()) ? -1 : 1;
}

int32_t UIWidget::FullCompareFunc(UIWidget& a, UIWidget& b) {
  // The panels decide before the widgets do, so a widget of depth 100 in an earlier panel still
  // comes before one of depth 0 in a later panel.
  const int32_t panels = UIPanel::CompareFunc(a.panel(), b.panel());
  return panels != 0 ? panels : PanelCompareFunc(a, b);
}

// --- What it is drawn with

Material* UIWidget::GetMaterial() { return mMat.get(); }

void UIWidget::SetMaterial(Material* material) {
  if (mMat == material) return;
  // The panel is left while the old material still stands. The widget is queued there, and
  // RejoinPanels brings it back with the new one.
  RemoveFromPanel();
  mMat = material;
  MarkAsChanged();
}

Texture* UIWidget::GetMainTexture() {
  const Material* material = GetMaterial();
  return material ? material->mainTexture() : nullptr;
}

Shader* UIWidget::GetShader() {
  const Material* material = GetMaterial();
  return material ? &material->shader() : nullptr;
}

// --- Its panel

UIPanel* UIWidget::panel() const { return mPanel.get(); }

UIPanel* UIWidget::CreatePanel() {
  // Gives the present panel, or null before the start and while the widget is switched off.
  // Callers have to expect null.
  if (mPanel || !mStarted || !activeAndEnabled()) return mPanel.get();
  // The root is noted before the search, because the search may make a panel and put a new root
  // above this widget. A different root afterwards means that what is known of the parents is out
  // of date. The base's version is called for that, since this class's own would come back to
  // CreatePanel.
  const Transform* top = &transform().root();
  mPanel = UIPanel::Find(transform(), true, object().layer());
  // A panel may have been made for it, with a new interface around it.
  if (top != &transform().root()) UIRect::ParentHasChanged();
  mParentFound = false;
  // From here on the panel's list and mPanel agree; RemoveFromPanel undoes both together.
  mPanel->AddWidget(*this);
  CheckLayer();
  // Vertices are kept in the panel's space, so those made for an earlier panel have to be
  // transformed for this one.
  mMoved = true;
  Invalidate(true);
  return mPanel.get();
}

void UIWidget::RemoveFromPanel() {
  if (mPanel) {
    mPanel->RemoveWidget(*this);
    // Queued once at most, and not while it is switched off. A widget that had no panel isn't
    // queued either; OnUpdate tries to join for it.
    if (!mWaitsForPanel && activeAndEnabled()) {
      mWaitsForPanel = true;
      waitingForPanel.push_back(this);
    }
  }
  mPanel = nullptr;
  // Comes after the removal, and also takes this widget's render callback off the old draw call.
  setDrawCall(nullptr);
}

void UIWidget::RejoinPanels() {
  // Counts by index and reads the size anew in each round, since joining may append further
  // widgets and move the list in memory.
  for (size_t i = 0; i < waitingForPanel.size(); ++i) {
    UIWidget* widget = waitingForPanel[i].get();
    // The list doesn't keep widgets alive: one destroyed since it was queued is null here.
    if (!widget) continue;
    widget->CreatePanel();
    // Cleared after joining, so that the widget can't queue itself a second time while it is being
    // handled.
    widget->mWaitsForPanel = false;
  }
  waitingForPanel.clear();
}

void UIWidget::CheckLayer() {
  if (mPanel) object().setLayer(mPanel->object().layer());
}

void UIWidget::ParentHasChanged() {
  UIRect::ParentHasChanged();
  // This search makes no panel, and the same result means that nothing needs to be rebuilt.
  if (!mPanel || mPanel == UIPanel::Find(transform())) return;
  RemoveFromPanel();
  // Joins at once instead of waiting for RejoinPanels. The entry that RemoveFromPanel has queued
  // does no harm, as CreatePanel returns early when there is a panel.
  CreatePanel();
}

// --- Following an object of the world

void UIWidget::SetTransformInfo(float rootScale, float uiCameraSize, float trueCameraSize, float radius) {
  if (!m_uiscale) return;
  m_uiscale->m_fUIRootScale = rootScale;
  m_uiscale->m_fUICameraSize = uiCameraSize;
  m_uiscale->m_fTrueCameraSize = trueCameraSize;
  m_uiscale->m_fRadius = radius;
}

void UIWidget::UpdateAbsSize(float size) {
  if (!m_uiscale) return;
  // Before the start the size is just noted, a later one replacing an earlier one, and OnStart
  // applies the last.
  if (!mStarted)
    m_uiscale->m_fLastAbsSize = size;
  else if (const VrnAttachFontInfo* info = m_uiscale->UpdateAbsSize(size))
    _UseInfo(*info);
}

float UIWidget::_FontSizeToScale() const {
  // The divisor is 0 without a UIScale, before SetTransformInfo has given a camera size, or under
  // a parent of scale 0; the result is then 0 instead of a division by zero. With root scale 2,
  // camera size 4 and parent scale 0.5 the result is 2 / 2 = 1 times CameraHeight.
  const float divisor = m_uiscale ? m_uiscale->m_fUICameraSize * parentScale(transform()) : 0;
  return divisor != 0 ? m_uiscale->m_fUIRootScale / divisor * RenderConfig::CameraHeight : 0;
}

float UIWidget::_UIDisToTrueWorld() const {
  // Here the true camera size multiplies, and only the parent's scale divides. Root scale 0.01,
  // camera size 5 and parent scale 0.5 give 0.1.
  const float divisor = m_uiscale ? parentScale(transform()) : 0;
  return divisor != 0 ? m_uiscale->m_fUIRootScale * m_uiscale->m_fTrueCameraSize / divisor : 0;
}

void UIWidget::AddFontInfo(std::shared_ptr<VrnAttachFontInfo> info) {
  if (m_uiscale) m_uiscale->AddFontInfo(std::move(info));
}

bool UIWidget::RemoveFontInfo(const std::shared_ptr<VrnAttachFontInfo>& info) {
  return m_uiscale && m_uiscale->RemoveFontInfo(info);
}

void UIWidget::ClearFontInfo() {
  if (m_uiscale) m_uiscale->ClearFontInfo();
}

// --- Life

void UIWidget::onCreated() {
  UIRect::onCreated();
  mAwakeColor = mColor;
  // Kept to tell later whether a script has moved the object: OnInit lets the anchors place it
  // only while its position still equals this one.
  mEarlyPlace = transform().localPosition();
}

void UIWidget::OnInit() {
  UIRect::OnInit();
  RemoveFromPanel();
  // OnStart empties mEarlyPlace, and an empty one equals no position, so the test below fails from
  // then on.
  mMoved = true;
  // What it is tied to may have changed since a script has tied or sized it; but where one has moved it to, it stays.
  if (!mUpdateAnchors && mEarlyPlace == transform().localPosition()) UpdateAnchors();
  onUpdate();
}

void UIWidget::OnStart() {
  mSizedEarly[0] = mSizedEarly[1] = false;  // even where another one has had it placed in this frame
  mEarlyPlace.reset();
  CreatePanel();
  // The noted size is set to 0 before it is used, so it is applied once. 0 stands for no size
  // waiting.
  if (m_uiscale && m_uiscale->m_fLastAbsSize > 0) UpdateAbsSize(std::exchange(m_uiscale->m_fLastAbsSize, 0.0f));
}

void UIWidget::OnUpdate() {
  // Catches widgets that couldn't join earlier, for instance because they were switched off.
  if (!mPanel) CreatePanel();
}

void UIWidget::onDisabled() {
  RemoveFromPanel();
  mIsVisibleByAlpha = true;  // no panel tests it any more, and those below it still take its alpha
  UIRect::onDisabled();
  if (!enabled()) onChange();  // its object is still on, with what lies on it
}

void UIWidget::onDestroyed() { UICacheGeometries::PushToCatchedGeometries(geometry); }

void UIWidget::onPause(bool paused) {
  if (!paused) MarkAsChanged();
}

void UIWidget::describe(ClassOf<UIWidget>& c) {
  using W = UIWidget;
  c.name("Varnel.CommonSystem.UICommon.Internal.UIWidget").base<UIRect>();
  // These names are bound to the fields themselves, so a value written through them passes no
  // setter: no minimum size, no aspect ratio, no leaving and joining of the panel.
  c.save("mColor", &W::mColor).save("mGrayState", &W::mGrayState).save("mPivot", &W::mPivot);
  c.save("mWidth", &W::mWidth).save("mHeight", &W::mHeight).save("mDepth", &W::mDepth);
  c.save("mMat", &W::mMat).open("nMatId", &W::nMatId).save("mDrawRegion", &W::mDrawRegion);
  c.open("needCalculateBound", &W::needCalculateBound).open("isBlankWidgeNode", &W::isBlankWidgeNode);
  c.open("autoResizeBoxCollider", &W::autoResizeBoxCollider).open("hideIfOffScreen", &W::hideIfOffScreen);
  c.open("keepAspectRatio", &W::keepAspectRatio).open("aspectRatio", &W::aspectRatio);
  c.open("isForceRayHit", &W::isForceRayHit);

  // These go through the setters, so writing width keeps the rules that writing mWidth passes by.
  c.open("width", &W::width, &W::setWidth).open("height", &W::height, &W::setHeight);
  c.open("color", &W::color, &W::setColor).open("grayState", &W::grayState, &W::setGrayState);
  c.open("depth", &W::depth, &W::setDepth).open("pivot", &W::pivot, &W::setPivot);
  c.open("drawRegion", &W::drawRegion, &W::setDrawRegion).open("isVisible", &W::isVisible);
  c.msg("MarkAsChanged", &W::MarkAsChanged).msg("MakePixelPerfect", &W::MakePixelPerfect);
  c.msg("CreatePanel", &W::CreatePanel).msg("CheckLayer", &W::CheckLayer).msg("ResizeCollider", &W::ResizeCollider);
  // Reads the same value as pivot but writes through setRawPivot, which keeps the object in place
  // and lets the rectangle shift.
  c.open("drawCall", &UIWidget::drawCall, &UIWidget::setDrawCall).open("rawPivot", &W::pivot, &W::setRawPivot);
  c.open("border", &W::GetBorder, &W::SetBorder).open("material", &W::GetMaterial, &W::SetMaterial);
  c.open("mainTexture", &W::GetMainTexture, &W::SetMainTexture).open("shader", &W::GetShader, &W::SetShader);
  c.open("alphaTexture", &W::GetAlphaTexture, &W::SetAlphaTexture);
  c.open("relativeSize", +[](W&) { return Vec2(1.0f); });
  FOR_SCRIPTS(SetDimensions, GetMinWidth, GetMinHeight, UpgradeLegacyData, pivotOffset, GetLocalSize, localCenter,
              worldCenter, CalculateBounds, GetDrawingDimensions, GetBorder, SetBorder, mAwakeColor,
              CalculateCumulativeAlpha, hasVertices, raycastDepth, hasBoxCollider, PanelCompareFunc, FullCompareFunc,
              GetMaterial, SetMaterial, GetMainTexture, SetMainTexture, GetAlphaTexture, SetAlphaTexture, GetShader,
              SetShader, SetDirty, panel, isRectRender, isUVScrollWidget, mMergerIndex, GetVertsNum,
              SetOrigSortingOrder, RemoveFromPanel, SetTransformInfo, UpdateAbsSize, AddFontInfo, RemoveFontInfo,
              ClearFontInfo, fillGeometry, geometry);
}

// --- UIBlankWidget

void UIBlankWidget::SetOrigSortingOrder(int32_t order) {
  if (SortingGroup* group = object().get<SortingGroup>()) group->sortingOrder = order;
}

void UIBlankWidget::OnInit() {
  UIWidget::OnInit();
  // Set after the base's init and over any earlier value, as its rectangle, 100 by 100 unless
  // sized, would otherwise widen the parent's bounds.
  needCalculateBound = false;
}

void UIBlankWidget::describe(ClassOf<UIBlankWidget>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.UIBlankWidget").base<UIWidget>();
}

}  // namespace client
