/*
 * Shows a text window at the pointer and animates it in and out. Show hands the text to the newest
 * living window, where SetText measures it, fits the background, places the window and sets
 * mTarget to 1, or just to 0 for an empty text. onUpdate then moves mCurrent towards mTarget and
 * derives opacity, scale and position from it. It also hides the window once UICamera's tooltip
 * object is no longer the one the text was set for.
 */
#include "ui/events/UITooltip.h"

#include <algorithm>
#include <cmath>

#include "core/Classes.h"
#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/message.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/UICamera.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

namespace client {

void UITooltip::describe(ClassOf<UITooltip>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UITooltip").base<StreamDataBehaviour>();
  c.open("uiCamera", &UITooltip::uiCamera).open("text", &UITooltip::text).open("background", &UITooltip::background);
  c.open("tooltipRoot", &UITooltip::tooltipRoot).open("appearSpeed", &UITooltip::appearSpeed);
  c.open("scalingTransitions", &UITooltip::scalingTransitions);
  FOR_SCRIPTS(Show, ShowText, Hide, isVisible);
}

static std::vector<UITooltip*> windows;

void UITooltip::onCreated() {
  windows.push_back(this);
  mInstance = this;
}

void UITooltip::onDestroyed() {
  std::erase(windows, this);
  mInstance = windows.empty() ? nullptr : windows.back();
}

void UITooltip::Show(const std::string& text) {
  if (mInstance) mInstance->SetText(text);
}

void UITooltip::onStarted() {
  const auto widgets = object().getAllInChildren<UIWidget>();
  mWidgets.assign(widgets.begin(), widgets.end());
  mPos = transform().localPosition();
  if (!uiCamera) uiCamera = PlumeTools::FindCameraForLayer(object().layer());
  SetAlpha(0);
}

void UITooltip::onUpdate() {
  // An object that is destroyed reads as none, just like the camera's; but its tooltip must go.
  if (mTooltip != UICamera::tooltipObject() || (mTooltip.everSet() && !mTooltip)) SetText("");
  if (mCurrent == mTarget) return;
  // Each frame covers a share of the way that is left: at appearSpeed 10 and 0.02 seconds a frame,
  // mCurrent goes 0, 0.2, 0.36. It would only creep towards the target, hence the snap within
  // 0.001.
  mCurrent = lerp(mCurrent, mTarget, unscaledDeltaTime() * appearSpeed);
  if (std::abs(mCurrent - mTarget) < 0.001f) mCurrent = mTarget;
  SetAlpha(mCurrent * mCurrent);
  if (!scalingTransitions) return;
  transform().setLocalScale(Vec3(1.5f - 0.5f * mCurrent));
  // As the pivot is the top left corner, starting a quarter of the size further left and up keeps
  // the middle still while the scale goes from 1.5 to 1.
  transform().setLocalPosition(lerp(mPos - Vec3(mSize.x, -mSize.y, 0) * 0.25f, mPos, mCurrent));
}

void UITooltip::SetAlpha(float value) {
  for (const Ref<UIWidget>& widget : mWidgets)
    if (widget) widget->SetAlpha(value);
}

void UITooltip::SetText(const std::string& tooltipText) {
  const bool shows = text && !tooltipText.empty();
  mTarget = shows;
  mTooltip = shows ? UICamera::tooltipObject() : nullptr;
  if (!shows) return;
  text->setText(tooltipText);
  mSize = text->printedSize() * Vec2(text->transform().localScale());
  if (background) fitBackground();
  placeAt(UICamera::lastEventPosition());
  for (const char* step : {"ResetAnchors", "UpdateAnchors"})
    broadcast(tooltipRoot ? *tooltipRoot : text->object(), step);
}

// The text keeps on every side the distance that it has from the left and the top.
void UITooltip::fitBackground() {
  const Vec4 border = background->GetBorder();
  const Vec3 inset = text->transform().localPosition();
  // inset.y is negative for a text below the top, hence the minus. A printed width of 100 with
  // inset.x 10 and equal borders gives 120.
  mSize += Vec2(border.z - border.x + 2 * inset.x, border.w - border.y - 2 * inset.y);
  background->setWidth(roundHalfEven(mSize.x));
  background->setHeight(roundHalfEven(mSize.y));
}

// With its top left corner, but so that it leaves the screen neither on the right nor below.
void UITooltip::placeAt(Vec2 pointer) {
  const Vec2 screen = PlumeTools::GetScreenSize();
  const Transform* parent = transform().parent();
  // Screen pixels per local unit: a screen 720 high, an orthographicSize of 1 and a parent scale
  // of 0.0025 give 360 * 0.0025 = 0.9.
  const float pixels =
      uiCamera ? screen.y * 0.5f / uiCamera->orthographicSize * (parent ? parent->worldScale().y : 1) : 1;
  if (uiCamera) pointer = glm::clamp(pointer, Vec2(0), screen);
  // Screen y grows upwards, so the lower edge sets a minimum for the top. On a screen 1280 wide, a
  // window of 200 pixels wanted at x = 1200 starts at 1080.
  const Vec2 corner(std::min(pointer.x, screen.x - mSize.x * pixels), std::max(pointer.y, mSize.y * pixels));
  if (uiCamera) {
    transform().setPosition(uiCamera->viewportToWorld(Vec3(corner / screen, 0)));
    mPos = transform().localPosition();
    mPos = Vec3(roundHalfEven(mPos.x), roundHalfEven(mPos.y), mPos.z);
  } else {
    mPos = Vec3(corner - screen * 0.5f, 0);
  }
  transform().setLocalPosition(mPos);
}

}  // namespace client
