// How a popup list makes its drop-down: background, highlight and labels, their animation, and the place of it all.
#include "components/picking/Collider2DQuick.h"
#include "platform/base/log.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/collider.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/UIPopupList.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"
#include "ui/language/UILocalization.h"
#include "ui/panels/UIPanel.h"
#include "ui/sprites/UI2DSprite.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

namespace {

constexpr int32_t kAboveEverything = 1000000;
constexpr float kSeconds = UIPopupList::animSpeed;
constexpr auto kEase = eUITweenerMethod::eEaseOut;

// The nearest panel of which nothing cuts off what hangs on it.
UIPanel& aboveClipping(UIPanel& panel) {
  UIPanel* found = &panel;
  // Climbs to the root and keeps the parent of the topmost clipping panel: in root > A > B with A
  // clipping, B leads to root. A root that clips has no parent to go to, so place still asks.
  for (UIPanel* at = found; at->parentPanel(); at = at->parentPanel())
    if (at->hasClipping()) found = at->parentPanel();
  return *found;
}

void setPickBox(UILabel& label, Vec2 centre, Vec2 size) {
  SceneObject& go = label.object();
  PlumeTools::AddWidgetCollider(&go);
  // addItems sets the label's width after this, and the box has to keep the size given here.
  label.autoResizeBoxCollider = false;
  if (auto* box = go.get<BoxCollider>()) {
    box->center = Vec3(centre, box->center.z);
    box->size = Vec3(size, 1);
  } else if (auto* flat = go.get<BoxCollider2D>()) {
    flat->offset = centre;
    flat->size = size;
  } else if (auto* quick = go.get<BoxCollider2DQuick>()) {
    quick->offset = centre;
    quick->size = size;
  }
}

void AnimateColor(UIWidget& widget) {
  // Read before the alpha is cleared, as it is what the tween returns to.
  const Color color = widget.color();
  widget.SetAlpha(0);
  TweenColor::Begin(widget.object(), kSeconds, color).method = kEase;
}

void AnimatePosition(UIWidget& widget, float fromY) {
  // The present place is the goal, so the widget must be laid out before it is animated.
  const Vec3 place = widget.transform().localPosition();
  widget.transform().setLocalPosition({place.x, fromY, place.z});
  TweenPosition::Begin(widget.object(), kSeconds, place).method = kEase;
}

// It unfolds from the side of the control.
void AnimateScale(UIWidget& widget, bool placeAbove, float fromHeight) {
  const float height = float(widget.height());
  widget.transform().setLocalScale({1, fromHeight / height, 1});
  TweenScale::Begin(widget.object(), kSeconds, Vec3(1)).method = kEase;
  // The pivot is at the top, so a list above must also rise to keep its lower edge still: with y =
  // 100, height 100 and fromHeight 20 it starts at y = 20, and its foot is at 0 from start to end.
  if (placeAbove) AnimatePosition(widget, widget.transform().localPosition().y - height + fromHeight);
}

}  // namespace

void UIPopupList::Show() {
  if (!activeAndEnabled() || mChild || !isValid() || items.empty()) return CloseSelf();
  mLabelList.clear();
  mWatcher.stop();
  // Fingers hover nothing; selecting the control a second time would leave it hovered for good.
  const bool byFinger = UICamera::currentScheme() == eControlScheme::eTouch;
  SceneObject* opener = !byFinger && UICamera::hoveredObject() ? UICamera::hoveredObject() : owner();
  // Comes before mChild is set: if the control loses the selection here, its OnSelect finds no
  // list to close.
  if (!byFinger || UICamera::selectedObject() != opener) UICamera::setSelectedObject(opener);
  source = mSelection = UICamera::selectedObject();
  if (!source) return logError("The popup list needs a source object");
  mOpenFrame = frameCount();
  UIPanel* own = UIPanel::Find(transform());
  if (!own) return;
  mPanel = separatePanel ? &aboveClipping(*own) : own;

  // Depends on mPanel and mSelection, so both are set above.
  mControl = openingArea();
  mChild = &PlumeTools::AddChildStepLayer(mPanel->owner(), false, object().layer());
  mChild->setName("Drop-down List");
  mChild->transform().setLocalPosition(mControl.center - mControl.extents);
  // opensAbove reads this, so it is taken before the side is decided.
  startingPosition = mChild->transform().position();
  if (separatePanel) {
    UIPanel& panel = mChild->add<UIPanel>();
    panel.setDepth(kAboveEverything);
    panel.setSortingOrder(own->sortingOrder());
  }
  current = this;
  mWatcher = start(CloseIfUnselected(*this));

  // The list's own panel starts counting at 0; in a shared panel it goes on top of what is there.
  const int32_t depth = separatePanel ? 0 : PlumeTools::CalculateNextDepth(mPanel->owner());
  mBackground = addPicture(background2DSprite.get(), backgroundSprite, backgroundColor, depth);
  if (!mBackground) return;
  mAbove = opensAbove();
  const float border = mBackground->GetBorder().y;
  // overlap pushes the list into the control from either side. The extra 2 * border makes up for
  // what place subtracts.
  mBackground->transform().setLocalPosition({0, mAbove ? 2 * border - float(overlap) : float(overlap), 0});
  mHighlight = addPicture(highlight2DSprite.get(), highlightSprite, highlightColor, depth + 1);
  if (!mHighlight) return;

  const float end = addItems();
  // The sum is one label height above the foot of the background, where the labels of a list above
  // start to slide.
  if (isAnimated) animateOpening(labelHeight() + end - border);
}

// A script has changed them while they show.
void UIPopupList::updateItems() {
  // Called each frame, so it compares with the copy that addItems made. The list stays on the side
  // it opened to.
  if (!mHighlight || mListed == items) return;
  if (items.empty()) return CloseSelf();
  // The old labels are gone before addItems makes and highlights new ones.
  for (const Ref<UILabel>& label : std::exchange(mLabelList, {}))
    if (label) destroyNow(label->owner());
  addItems();
}

// Its page may still glide.
void UIPopupList::followControl() {
  // A list opened at the pointer belongs to that spot and stays there.
  if (!mHighlight || opensAtPointer()) return;
  const Bounds area = openingArea();
  // Only a moved centre counts; a control that grows evenly about it leaves the list where it is.
  if (area.center == mControl.center) return;
  mControl = area;
  place();
}

// In the panel's space: the control, or the pointer for a menu that something else has opened.
Bounds UIPopupList::openingArea() const {
  const Transform& space = mPanel->transform();
  const Camera* camera = mPanel->anchorCamera();
  if (!opensAtPointer() || !camera) return PlumeMath::CalculateRelativeWidgetBounds(&space, &transform());
  const Vec2 pointer = space.toLocal(camera->screenToWorld(Vec3(UICamera::lastEventPosition(), 0)));
  // Without extent the upper and lower edge coincide, so the list begins at the pointer on either
  // side.
  return {Vec3(pointer, 0), Vec3(0)};
}

bool UIPopupList::opensAbove() const {
  if (position != ePositionType::eAuto) return position == ePositionType::eAbove;
  const UICamera* camera = UICamera::FindCameraForLayer(mSelection->layer());
  // In auto the lower half of the view opens upwards. Without a camera the list goes below.
  return camera && camera->cachedCamera()->worldToViewport(startingPosition).y < 0.5f;
}

UIBasicSprite* UIPopupList::addPicture(Sprite* sprite2D, const std::string& name, Color color, int32_t depth) const {
  UIBasicSprite* picture = nullptr;
  if (sprite2D) {
    UI2DSprite& lone = PlumeTools::AddWidget<UI2DSprite>(mChild.get(), depth);
    lone.setSprite2D(sprite2D);
    picture = &lone;
  } else if (atlas) {
    picture = &PlumeTools::AddSprite(mChild.get(), atlas.get(), name, depth);
  } else {
    return nullptr;
  }
  // All offsets in this file are measured from the top left corner.
  picture->setRawPivot(ePivot::eTopLeft);
  picture->setColor(color);
  return picture;
}

UILabel& UIPopupList::addLabel(size_t index, Vec2 at) {
  const std::string& item = items[index];
  UILabel& label = PlumeTools::AddWidget<UILabel>(mChild.get(), mBackground->depth() + 2);
  label.setName(std::to_string(index));
  label.setRawPivot(ePivot::eTopLeft);
  // Free growth lets printedSize report the full width of the text, which addItems needs for the
  // common width.
  label.setOverflowMethod(eOverflow::eResizeFreely);
  label.setAmbigiousFont(ambigiousFont());
  label.setFontSize(fontSize);
  label.setFontStyle(fontStyle);
  label.setText(isLocalized ? UILocalization::Get(item).value_or(item) : item);
  label.setColor(textColor);
  label.setAlignment(alignment);
  label.transform().setLocalPosition(Vec3(at, -1));

  UIEventListener& listener = UIEventListener::Get(label.object());
  listener.RegistonHover(bind<&UIPopupList::OnItemHover>(this));
  listener.RegistOnPress(bind<&UIPopupList::OnItemPress>(this));
  // The untranslated item, which OnItemPress hands to setValue.
  listener.parameter = item;
  // Without a choice the first item is highlighted. If several items equal the choice, the last of
  // them ends up highlighted.
  if (item == m_chosen || (index == 0 && !m_chosen)) Highlight(label, true);
  return *mLabelList.emplace_back(&label);
}

// Also sizes background and highlight, and puts the list in its place. Answers the y at which another item would begin.
float UIPopupList::addItems() {
  mListed = items;
  // A choice that isn't among the items is forgotten on opening, and no callback runs.
  if (std::find(items.begin(), items.end(), m_chosen) == items.end()) m_chosen.reset();
  const Vec2 border = mBackground->GetBorder();
  const float height = labelHeight(), step = height + padding.y, margin = border.x + padding.x;
  // The first text begins border and padding below the background's top: with border 5, overlap 2
  // and padding 4, a list below has its top at 2 and its text at -7.
  float y = (mAbove ? border.y - float(overlap) : float(overlap) - border.y) - padding.y;
  // The list is at least as wide as the control: 120 wide with margins of 10 leaves 100 for the
  // text, and the margins are added back to the background.
  float width = mControl.extents.x * 2 - 2 * margin;
  for (size_t i = 0; i < items.size(); ++i, y -= step)
    width = std::max(width, addLabel(i, {margin, y}).printedSize().x);

  // A second pass, because the width is known only once every label has been measured.
  for (const Ref<UILabel>& label : mLabelList) {
    // Boxes are a full step high, so neighbours touch and leave no gap: with height 16 and padding
    // 4, one spans 2 to -18 and the next -18 to -38.
    setPickBox(*label, {width / 2, -height / 2}, {width, step});
    label->setOverflowMethod(eOverflow::eShrinkContent);
    label->setWidth(roundHalfEven(width));
  }
  mBackground->setWidth(roundHalfEven(width + 2 * margin));
  mBackground->setHeight(roundHalfEven(2 * border.y + padding.y + step * float(items.size())));
  // Twice the border, as GetHighlightPosition has moved the corner out by one of them.
  const Vec4 rim = mHighlight->GetBorder() * (2 * pixelSize());
  mHighlight->setWidth(roundHalfEven(width + rim.x));
  mHighlight->setHeight(roundHalfEven(height + rim.w));
  place();
  return y;
}

void UIPopupList::animateOpening(float bottom) {
  AnimateColor(*mBackground);
  // In strong slow motion only the background fades in; highlight and labels stand in place at
  // once.
  if (timeScale() != 0 && timeScale() < 0.1f) return;
  const auto slideIn = [&](UIWidget& widget) {
    AnimateColor(widget);
    AnimatePosition(widget, mAbove ? bottom : 0);
  };
  slideIn(*mHighlight);
  for (const Ref<UILabel>& label : mLabelList) slideIn(*label);
  // The background starts just tall enough for one label and its borders.
  AnimateScale(*mBackground, mAbove, labelHeight() + 2 * mBackground->GetBorder().y);
}

// Beside the control, and within the panel unless that clips.
void UIPopupList::place() {
  const Vec3 size(mBackground->width(), mBackground->height(), 0);
  const float border = mBackground->GetBorder().y;
  Vec3 at = mControl.center - mControl.extents, min = at;
  if (mAbove) {
    min.y += mControl.extents.y * 2 - border;
    // With the control's top at 50, border 5, overlap 2 and height 100, min.y is 45 and at.y 140.
    // Show put the background at 8, so it spans 148 down to 48, two units into the control.
    at.y = min.y + size.y - border;
  } else {
    min.y += border - size.y;
  }
  // min is the lower left corner of the box to be kept inside the panel.
  if (!mPanel->hasClipping()) at += mPanel->CalculateConstrainOffset(min, min + size);
  // Whole numbers for x and y, also while the control glides.
  mChild->transform().setLocalPosition({roundHalfEven(at.x), roundHalfEven(at.y), at.z});
}

}  // namespace client
