/*
 * Turns presses and drags into values. OnStart hooks the handlers to listeners on the background
 * and the handles. Each handler asks ignoresPointer first; a value then comes from the pointer's
 * position by way of ScreenToValue and goes to setValue, which draws and tells as in the plain
 * progress bar. The background takes the pointer's value as it is, while a handle keeps its
 * distance to it.
 */
#include "ui/controls/UISlider.h"

#include "core/Classes.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/controls/Colliders.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"
#include "ui/panels/UIWidget.h"

namespace client {

void UISlider::describe(ClassOf<UISlider>& c) {
  using S = UISlider;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UISlider").base<UIProgressBar>();
  c.save("foreground", &S::foreground).save("rawValue", &S::rawValue).save("direction", &S::direction);
  c.save("mInverted", &S::mInverted).open("sliderValue", &S::sliderValue, &S::setSliderValue);
  FOR_SCRIPTS(inverted, isColliderEnabled, OnPressBackground, OnDragBackground, OnPressForeground, OnDragForeground);
}

void UISlider::Upgrade() {
  using enum eFillDirection;
  // Old values are taken over once: eUpgraded keeps a second call from overwriting mValue.
  // Uninverted vertical means bottom to top.
  if (direction == eUISliderDirection::eUpgraded) return;
  mValue = rawValue;
  if (foreground) mFG = foreground->object().get<UIWidget>();
  if (direction == eUISliderDirection::eHorizontal)
    mFill = mInverted ? eRightToLeft : eLeftToRight;
  else
    mFill = mInverted ? eTopToBottom : eBottomToTop;
  direction = eUISliderDirection::eUpgraded;
}

void UISlider::OnStart() {
  mListenersBG = &UIEventListener::Get(mBG && colliderOf(mBG->object()) ? mBG->object() : object());
  mListenersBG->RegistOnPress(bind<&UISlider::OnPressBackground>(this));
  mListenersBG->RegistOnDrag(bind<&UISlider::OnDragBackground>(this));
  // A thumb that is the foreground's own transform is no handle here; UIScrollBar adds its
  // foreground itself.
  if (thumb && colliderOf(thumb->object()) && (!mFG || thumb != &mFG->transform())) addHandle(thumb->object());
}

void UISlider::addHandle(SceneObject& go) {
  UIEventListener& listener = *mHandles.emplace_back(&UIEventListener::Get(go));
  listener.RegistOnPress(bind<&UISlider::OnPressForeground>(this));
  listener.RegistOnDrag(bind<&UISlider::OnDragForeground>(this));
}

void UISlider::onDestroyed() {
  // The listeners sit on objects that may outlive the slider, and their handlers are bound to it.
  // The reference is empty if OnStart never ran or the listener is already gone.
  if (mListenersBG) {
    mListenersBG->RemoveOnPress(bind<&UISlider::OnPressBackground>(this));
    mListenersBG->RemoveOnDrag(bind<&UISlider::OnDragBackground>(this));
  }
  for (const Ref<UIEventListener>& handle : mHandles) {
    if (!handle) continue;
    handle->RemoveOnPress(bind<&UISlider::OnPressForeground>(this));
    handle->RemoveOnDrag(bind<&UISlider::OnDragForeground>(this));
  }
}

bool UISlider::isColliderEnabled() const {
  const Component* collider = mFG ? quickColliderOf(mFG->object()) : nullptr;
  if (!collider) collider = colliderOf(object());
  return collider && collider->enabled();
}

// Nor a second finger while another one holds it.
bool UISlider::ignoresPointer() const {
  return UICamera::currentScheme() == eControlScheme::eController || UICamera::isHeldByAnother(mPointer);
}

float UISlider::valueUnderPointer() {
  // cachedCamera looks one up by layer only while mCam is empty, so the camera of this event has
  // to be put in first.
  mCam = UICamera::currentCamera;
  return ScreenToValue(UICamera::lastEventPosition());
}

void UISlider::OnPressBackground(SceneObject*, bool isPressed, int32_t) {
  if (ignoresPointer()) return;
  mPointer = isPressed ? UICamera::currentTouchID : UICamera::kNoTouch;
  const Ref<UISlider> self = this;  // a callback may destroy it
  // A release sets the value too, before the end of the drag is reported.
  setValue(valueUnderPointer());
  if (self && !isPressed) CallonDragFinished();
}

void UISlider::OnDragBackground(SceneObject*, Vec2, int32_t) {
  if (!ignoresPointer()) setValue(valueUnderPointer());
}

void UISlider::OnPressForeground(SceneObject*, bool isPressed, int32_t) {
  if (ignoresPointer()) return;
  mPointer = isPressed ? UICamera::currentTouchID : UICamera::kNoTouch;
  // Pressed at 0.55 while the value is 0.5, the offset is -0.05, so a drag to 0.75 sets 0.7 and
  // the handle doesn't jump to the pointer. Without a foreground no point can be measured, so the
  // offset is 0.
  if (isPressed)
    mOffset = mFG ? Value() - valueUnderPointer() : 0;
  else
    CallonDragFinished();
}

void UISlider::OnDragForeground(SceneObject*, Vec2, int32_t) {
  if (!ignoresPointer()) setValue(mOffset + valueUnderPointer());
}

void UISlider::OnPan(Vec2 delta) {
  if (isColliderEnabled()) UIProgressBar::OnPan(delta);
}

}  // namespace client
