// What a panel asks of each of its widgets in every frame: whether it is seen, has moved, has new vertices.
#include "platform/base/geometry.h"
#include "platform/gfx/anim/player.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIDrawCall.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

// --- Alpha and visibility

float UIWidget::CalculateCumulativeAlpha(int32_t frame) {
  UIRect* above = parent();
  // The parent's final alpha already holds that of all above it, so one step up is enough: 0.5
  // there and 0.8 here give 0.4. A hidden parent has 0 and so makes this 0 too.
  return above ? above->CalculateFinalAlpha(frame) * mColor.a : mColor.a;
}

void UIWidget::UpdateFinalAlpha(int32_t frame) {
  finalAlpha = mIsVisibleByAlpha && mIsInFront ? CalculateCumulativeAlpha(frame) : 0;
}

float UIWidget::CalculateFinalAlpha(int32_t frame) {
  // The frame number is stored before the calculation, and a second call in the same frame returns
  // the stored value. Setting mAlphaFrameID to -1 elsewhere forces a new calculation.
  if (std::exchange(mAlphaFrameID, frame) != frame) UpdateFinalAlpha(frame);
  return finalAlpha;
}

bool UIWidget::isVisible() const {
  // Reads the final alpha as last calculated and doesn't refresh it, so the answer is as old as
  // that calculation.
  return mIsVisibleByPanel && mIsVisibleByAlpha && mIsInFront && finalAlpha > kInvisibleAlpha && activeAndEnabled();
}

bool UIWidget::UpdateVisibility(bool visibleByAlpha, bool visibleByPanel) {
  // Compares with the stored flags. A transparent widget below an animation player keeps its alpha
  // flag true, so every further call with false counts as a change again.
  if (visibleByAlpha == mIsVisibleByAlpha && visibleByPanel == mIsVisibleByPanel) return false;
  mChanged = true;
  mAlphaFrameID = -1;
  // Animations write the alpha without telling anybody, so what they drive is watched although it is transparent.
  mIsVisibleByAlpha = visibleByAlpha || object().getInParent<AnimationPlayer>(true);
  mIsVisibleByPanel = visibleByPanel;
  return true;
}

// --- Changes

void UIWidget::Invalidate(bool includeChildren) {
  mChanged = true;
  mAlphaFrameID = -1;
  if (!mPanel) return;
  // The panel is asked about the position only if it clips or the widget wants to be hidden off
  // screen; otherwise it counts as inside.
  const bool byPanel = (!hideIfOffScreen && !mPanel->hasCumulativeClipping()) || mPanel->IsVisibleUIWidget(*this);
  const int32_t frame = currentFrame();
  // Tests the cumulative alpha, not the final one: that is 0 while the widget is hidden and could
  // never bring it back. The final alpha follows afterwards because it depends on the flags set
  // here.
  UpdateVisibility(CalculateCumulativeAlpha(frame) > kInvisibleAlpha, byPanel);
  UpdateFinalAlpha(frame);
  UIRect::Invalidate(includeChildren);
}

void UIWidget::MarkAsChanged() { mChanged = true; }

void UIWidget::SetDirty() {
  if (mDrawCall)
    mDrawCall->isDirty = true;
  else if (isVisible() && hasVertices())
    CreatePanel();
}

bool UIWidget::UpdateTransform(int32_t frame) {
  UIPanel* own = mPanel.get();
  if (!own) return mMoved || mChanged;
  // News of a fade doesn't pass a rectangle that is switched off, so what is hidden asks for itself.
  if (!mIsVisibleByAlpha && CalculateCumulativeAlpha(frame) > kInvisibleAlpha) Invalidate(true);
  // In a panel with static widgets a move of the transform goes unnoticed unless something has set
  // mMoved.
  if (mMoved || (!own->widgetsAreStatic && transform().version() != mTransformVersion)) {
    mTransformVersion = transform().version();
    // When it has only moved along with its panel, its vertices are still right.
    const Mat4 toPanel = affineProduct(own->worldToLocal(), transform().localToWorld());
    const Vec4 rect = localRect();
    // Two opposite corners stand for the whole rectangle, which catches moves, scaling and
    // resizing. The squared limit of 1e-6 lets shifts up to 0.001 units pass as no move.
    const Vec3 v0(toPanel * Vec4(rect.x, rect.y, 0, 1)), v1(toPanel * Vec4(rect.z, rect.w, 0, 1));
    mMoved |= lengthSquared(v0 - mOldV0) > 1e-6f || lengthSquared(v1 - mOldV1) > 1e-6f;
    if (mMoved) {
      mOldV0 = v0;
      mOldV1 = v1;
      onChange();
    }
  }
  return mMoved || mChanged;
}

void UIWidget::transformGeometry() {
  if (UIPanel* own = mPanel.get())
    geometry.ApplyTransform(affineProduct(own->worldToLocal(), transform().localToWorld()), own->generateNormals);
}

bool UIWidget::UpdateGeometry(int32_t frame) {
  const float alpha = CalculateFinalAlpha(frame);
  // The alpha is part of the filled vertices, so a new value needs a new fill and not just a
  // transform. What is hidden by alpha is left alone.
  mChanged |= mIsVisibleByAlpha && alpha != mLastAlpha;
  mLastAlpha = alpha;
  if (!mChanged && !mMoved) return false;

  const bool hadVertices = geometry.hasVertices();
  // After a mere move OnFill is skipped and the vertices at hand are transformed again. Where the
  // fill is switched off, the geometry stays as somebody else wrote it.
  if (mChanged && fillGeometry) {
    geometry.Clear();
    if (mIsVisibleByAlpha && alpha > kInvisibleAlpha && GetShader()) OnFill(geometry);
  }
  if (geometry.hasVertices()) transformGeometry();
  mMoved = mChanged = false;
  // Also true when the last vertices have just gone, since the draw call still holds them and has
  // to be refilled.
  return hadVertices || geometry.hasVertices();
}

// --- Its draw call

UIDrawCall* UIWidget::drawCall() const { return mDrawCall.get(); }

void UIWidget::setDrawCall(UIDrawCall* drawCall) {
  if (mDrawCall == drawCall) return;
  // The callback has to come off the old draw call before the pointer is replaced, or that one
  // would go on calling this widget.
  if (mDrawCall && !mOnRender.empty()) mDrawCall->RemoveOnRenderCallBack(bind<&UIWidget::callOnRender>(this));
  mDrawCall = drawCall;
  if (!mOnRender.empty()) hookDrawCall();
}

void UIWidget::hookDrawCall() {
  if (!mDrawCall) return;
  // One callback per widget stands for all its listeners: it is registered while mOnRender has any
  // and removed with the last.
  const OnRenderCallback own = bind<&UIWidget::callOnRender>(this);
  if (mOnRender.empty())
    mDrawCall->RemoveOnRenderCallBack(own);
  else
    mDrawCall->RegistOnRenderCallBack(own);
}

void UIWidget::addOnRender(OnRenderCallback callback) {
  if (callback) mOnRender.addOnce(std::move(callback));
  hookDrawCall();
}

void UIWidget::removeOnRender(const OnRenderCallback& callback) {
  mOnRender.remove(callback);
  hookDrawCall();
}

void UIWidget::setOnRender(OnRenderCallback callback) {
  mOnRender.clear();
  // An empty callback adds nothing, and with the list just cleared the widget is then unhooked
  // from its draw call.
  addOnRender(std::move(callback));
}

}  // namespace client
