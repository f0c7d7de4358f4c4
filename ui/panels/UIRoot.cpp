/*
 * Keeps the list of enabled roots and scales each of them so that the interface below is laid out
 * in virtual pixels. onEnabled and onDisabled maintain the list, which the broadcasts go through.
 * onStarted sets the scale for the first time and onUpdate repeats it, so a change of the screen
 * or of the settings takes effect in the next frame. activeHeight makes the choice between the
 * scaling styles, and both UpdateScale and the pixel size adjustment build on it.
 */
#include "ui/panels/UIRoot.h"

#include <algorithm>

#include "core/Classes.h"
#include "platform/app/screen.h"
#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "platform/base/value.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/message.h"
#include "platform/object/scene_object.h"
#include "ui/base/PlumeMath.h"
#include "ui/base/PlumeTools.h"
#include "ui/panels/UICaches.h"
#include "ui/panels/UICameraFitting.h"

namespace client {

namespace {

std::vector<Ref<UIRoot>> roots;

void sendToAll(std::string_view funcName, const Value& param) {
  // Goes through a copy, because a receiver may enable or disable a root and so change the list
  // during the loop.
  for (const Ref<UIRoot>& root : std::vector(roots))
    if (root) broadcast(root->object(), funcName, param);
}

}  // namespace

const std::vector<Ref<UIRoot>>& UIRoot::list() { return roots; }

eRootConstraint UIRoot::constraint() const {
  if (fitWidth) return fitHeight ? eRootConstraint::eFit : eRootConstraint::eFitWidth;
  return fitHeight ? eRootConstraint::eFitHeight : eRootConstraint::eFill;
}

eScaling UIRoot::activeScaling() const {
  return scalingStyle == eScaling::eConstrainedOnMobiles ? eScaling::eConstrained : scalingStyle;
}

int32_t UIRoot::activeHeight() const {
  const Vec2 screen = PlumeTools::GetScreenSize();
  const float aspect = screen.x / screen.y;
  if (scalingStyle == eScaling::eFlexible) {
    // With the default limits a screen 1080 high stays 1080, one of 200 becomes 320 and one of
    // 2000 becomes 1536.
    float height = screen.y < float(minimumHeight) ? float(minimumHeight) : std::min(screen.y, float(maximumHeight));
    // Comes after the limits, so the result may exceed maximumHeight: 720 by 1280 has an aspect of
    // 0.5625 and gives 1280 / 0.5625, rounded to 2276.
    if (shrinkPortraitUI && aspect < 1) height /= aspect;
    const int32_t rounded = roundHalfEven(height);
    return adjustByDPI ? PlumeMath::AdjustByDPI(float(rounded)) : rounded;
  }
  // Without the casts 1280 / 720 would be an integer division and give 1.
  const float designAspect = float(manualWidth) / float(manualHeight);
  const eRootConstraint fit = constraint();
  // Fit keeps the whole design visible, fill covers the whole screen. For 1280 by 720 on a screen
  // of 1024 by 768, fit goes by the width and gives 1280 / 1.333 = 960, while fill goes by the
  // height and gives 720, so that only 960 of the 1280 units across are seen.
  const bool heightFits = fit == eRootConstraint::eFitHeight ||
                          (fit == eRootConstraint::eFit && designAspect <= aspect) ||
                          (fit == eRootConstraint::eFill && aspect <= designAspect);
  return heightFits ? manualHeight : roundHalfEven(float(manualWidth) / aspect);
}

float UIRoot::GetPixelSizeAdjustment(int32_t height) const {
  // Keeps the division below from a zero or negative height.
  height = std::max(2, height);
  // Constrained styles take the height laid out for the real screen and relate it to the one
  // given. The flexible style limits the given one: 200 yields 320 / 200 = 1.6, 3072 yields 1536 /
  // 3072 = 0.5.
  const int32_t laidOutFor = scalingStyle != eScaling::eFlexible ? activeHeight()
                             : height < minimumHeight            ? minimumHeight
                                                                 : std::min(height, maximumHeight);
  return float(laidOutFor) / float(height);
}

float UIRoot::pixelSizeAdjustment() const { return GetPixelSizeAdjustment(screenHeight()); }

float UIRoot::GetPixelSizeAdjustmentForGameObject(const SceneObject& go) {
  const UIRoot* root = go.getInParent<UIRoot>(true);
  return root ? root->pixelSizeAdjustment() : 1;
}

void UIRoot::UpdateScale(bool) {
  const int32_t height = activeHeight();
  // A height of zero would make the scale infinite; the last one is kept instead.
  if (height <= 0) return;
  // A camera of size 1 sees 2 units from bottom to top, so at a height of 720 a virtual pixel
  // measures 2 / 720 of a unit.
  transform().setLocalScale(Vec3(2 / float(height)));
}

void UIRoot::Broadcast(std::string_view funcName) { sendToAll(funcName, {}); }

void UIRoot::BroadcastParam(std::string_view funcName, const Value& param) {
  if (!param.isNone()) return sendToAll(funcName, param);
  logError(
      "SendMessage is bugged when you try to pass 'null' in the parameter field. It behaves as if no parameter was "
      "specified.");
}

void UIRoot::onCreated() {
  PlumeTools::ForgetCamera();
  UIDrawCallMaterialCache::ClearAll();
}

void UIRoot::onEnabled() { roots.push_back(this); }

void UIRoot::onStarted() {
  if (UIOrthoCamera* rival = object().getInChildren<UIOrthoCamera>()) {
    logWarning("UIRoot should not be active at the same time as UIOrthoCamera. Disabling UIOrthoCamera." +
               rival->name());
    rival->setEnabled(false);
    // UpdateScale counts on this size, which the rival may have changed.
    if (Camera* cam = rival->object().get<Camera>()) cam->orthographicSize = 1;
  }
  UpdateScale();
}

void UIRoot::onDisabled() {
  std::erase(roots, this);
  UIDrawCallMaterialCache::ClearAll();
}

void UIRoot::describe(ClassOf<UIRoot>& c) {
  // Before the rectangles, whose anchors measure the screen in its units.
  c.name("Varnel.CommonSystem.UICommon.UI.UIRoot").base<StreamDataBehaviour>().order(-1);
  // The opened names are the keys by which a stored view sets these fields.
  c.open("scalingStyle", &UIRoot::scalingStyle);
  c.open("manualWidth", &UIRoot::manualWidth).open("manualHeight", &UIRoot::manualHeight);
  c.open("minimumHeight", &UIRoot::minimumHeight).open("maximumHeight", &UIRoot::maximumHeight);
  c.open("fitWidth", &UIRoot::fitWidth).open("fitHeight", &UIRoot::fitHeight);
  c.open("adjustByDPI", &UIRoot::adjustByDPI).open("shrinkPortraitUI", &UIRoot::shrinkPortraitUI);
  c.open("activeHeight", &UIRoot::activeHeight).open("pixelSizeAdjustment", &UIRoot::pixelSizeAdjustment);
  FOR_SCRIPTS(list, constraint, activeScaling, GetPixelSizeAdjustment, GetPixelSizeAdjustmentForGameObject, UpdateScale,
              Broadcast, BroadcastParam);
}

}  // namespace client
