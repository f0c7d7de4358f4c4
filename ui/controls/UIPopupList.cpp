/*
 * Keeps the items and the choice of a drop-down, and runs its list from input to closing. A press
 * on a label goes through OnItemPress to Set, which stores the choice and has TriggerCallbacks
 * tell the listeners, and then CloseSelf takes the list down. The static current and mChild are
 * shared by all popup lists, so a method that closes or navigates first checks that the open list
 * is its own. While a list is open, CloseIfUnselected looks at it once a frame. onEnabled and
 * onStarted turn stored settings into the fields that the rest works with.
 */
#include "ui/controls/UIPopupList.h"

#include "components/picking/Collider2DQuick.h"
#include "core/Classes.h"
#include "platform/base/value.h"
#include "platform/object/clone.h"
#include "platform/object/message.h"
#include "platform/object/object.h"
#include "platform/object/scene_object.h"
#include "ui/base/PlumeTools.h"
#include "ui/controls/Colliders.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIEventListener.h"
#include "ui/language/UILocalization.h"
#include "ui/sprites/UI2DSprite.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/text/UILabel.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/tweens/TweenKinds.h"

namespace client {

namespace {

constexpr float kHighlightSeconds = 0.1f, kLeastClosingSeconds = 0.1f;

// The size of the list when it isn't there.
template <class List, class Item>
size_t indexIn(const List& list, const Item& item) {
  return size_t(std::find(list.begin(), list.end(), item) - list.begin());
}

}  // namespace

void UIPopupList::describe(ClassOf<UIPopupList>& c) {
  using P = UIPopupList;
  c.name("Varnel.CommonSystem.UICommon.Interaction.UIPopupList").base<UIWidgetContainer>();
  c.open("atlas", &P::atlas).open("bitmapFont", &P::bitmapFont).open("trueTypeFont", &P::trueTypeFont);
  c.open("fontSize", &P::fontSize).open("fontStyle", &P::fontStyle).open("alignment", &P::alignment);
  c.open("backgroundSprite", &P::backgroundSprite).open("highlightSprite", &P::highlightSprite);
  c.open("background2DSprite", &P::background2DSprite).open("highlight2DSprite", &P::highlight2DSprite);
  c.open("position", &P::position).open("padding", &P::padding).open("overlap", &P::overlap);
  c.open("textColor", &P::textColor).open("backgroundColor", &P::backgroundColor);
  c.open("highlightColor", &P::highlightColor).open("isAnimated", &P::isAnimated);
  c.open("isLocalized", &P::isLocalized).open("separatePanel", &P::separatePanel).open("openOn", &P::openOn);
  c.open("items", &P::items).save("mSelectedItem", &P::mSelectedItem).open("keepValue", &P::keepValue);
  c.open("onChange", &P::onChange).open("evenReceiver", &P::evenReceiver).open("functionName", &P::functionName);
  c.save("textScale", &P::textScale).save("font", &P::font).open("textLabel", &P::textLabel);
  c.open("value", &P::value, &P::setValue).open("selection", &P::value, &P::setValue);
  c.msg("OnClick", &P::OnClick).msg("OnDoubleClick", &P::OnDoubleClick).msg("OnSelect", &P::OnSelect);
  c.msg("OnNavigate", &P::OnNavigate).msg("OnKey", &P::OnKey).msg("OnLocalize", &P::OnLocalize);
  c.msg("Show", &P::Show).msg("CloseSelf", &P::CloseSelf);
  c.open("ambigiousFont", &UIPopupList::ambigiousFont, &UIPopupList::setAmbigiousFont);
  FOR_SCRIPTS(animSpeed, itemData, Clear, AddItem, AddItemData, RemoveItem, RemoveItemByData, Set, data, isValid,
              activeFontSize, activeFontScale, source, startingPosition, current, isOpen, Close, Highlight, Select,
              isColliderEnabled);
  copiesKnow(c, &P::m_label);
}

void UIPopupList::onCreated() {
  // A choice made before creation wins over the stored one.
  if (!m_chosen && !mSelectedItem.empty()) m_chosen = mSelectedItem;
}

void UIPopupList::onEnabled() {
  // With working callbacks the message to evenReceiver is never sent, so its settings are dropped.
  if (EventDelegate::IsValid(onChange)) {
    evenReceiver = nullptr;
    functionName.clear();
  }
  // The old font field moves into one of the two current ones; a bitmapFont that is already set
  // stays.
  if (font && font->isDynamic()) {
    trueTypeFont = font->dynamicFont();
    fontStyle = font->dynamicFontStyle();
  } else if (!bitmapFont) {
    bitmapFont = font;
  }
  font = nullptr;
  // The scale becomes a size once, since the exchange leaves 0 behind: a default size of 20 at 0.8
  // gives 16. This has to precede the next step, which may clear bitmapFont.
  if (const float scale = std::exchange(textScale, 0); scale != 0)
    fontSize = bitmapFont ? roundHalfEven(float(bitmapFont->defaultSize()) * scale) : 16;
  // A bitmap font that only wraps a dynamic one is replaced by the font inside.
  if (bitmapFont && bitmapFont->isDynamic()) trueTypeFont = std::exchange(bitmapFont, nullptr)->dynamicFont();
  translateLabel();  // the language may have changed while it was hidden
}

void UIPopupList::onStarted() {
  if (std::exchange(mStarted, true)) return;
  // The label listens through onChange like any other callback, so it must be added before the
  // stored choice is announced below.
  if (textLabel) m_label = std::exchange(textLabel, nullptr);
  if (m_label)
    EventDelegate::AddCallShot(onChange, bind<&UILabel::SetCurrentSelection>(m_label.get()),
                               s_DicTextLabelChange.raise(m_label->object()));
  // Set ignores a value equal to m_chosen. The choice is therefore taken out first, so that
  // putting it back counts as a change and reaches the callbacks. Without keepValue it is simply
  // dropped.
  std::optional<std::string> stored = std::exchange(m_chosen, std::nullopt);
  if (keepValue) setValue(std::move(stored));
}

// --- Items

void UIPopupList::Clear() {
  items.clear();
  itemData.clear();
}

void UIPopupList::AddItemData(std::string text, Value data) {
  // Brings the data level with the items, so the new pair shares an index: with three items and
  // one datum, two empty ones are filled in and both newcomers land at index 3.
  itemData.resize(items.size());
  items.push_back(std::move(text));
  itemData.push_back(std::move(data));
}

void UIPopupList::RemoveItem(const std::string& text) { removeAt(indexIn(items, text)); }

void UIPopupList::RemoveItemByData(const Value& data) {
  // "Not found" is itemData.size(), which may still be a valid index into the longer items.
  // Without this check an unrelated item would be removed.
  if (const size_t index = indexIn(itemData, data); index < itemData.size()) removeAt(index);
}

void UIPopupList::removeAt(size_t index) {
  // This also catches a text that RemoveItem didn't find.
  if (index >= items.size()) return;
  items.erase(items.begin() + ptrdiff_t(index));
  if (index < itemData.size()) itemData.erase(itemData.begin() + ptrdiff_t(index));
}

// --- The choice

Value UIPopupList::data() const {
  // An empty m_chosen equals no item, so without a choice the answer is an empty Value, as it is
  // for an item that has no data.
  const size_t index = indexIn(items, m_chosen);
  return index < std::min(items.size(), itemData.size()) ? itemData[index] : Value();
}

void UIPopupList::Set(std::optional<std::string> value, bool notify) {
  // Choosing the kept value again tells nobody.
  if (value == m_chosen) return;
  m_chosen = std::move(value);
  if (!m_chosen) return;
  if (notify) TriggerCallbacks();
  // Once forgotten, the same item can be chosen again and is announced again, as a menu of
  // commands needs.
  if (!keepValue) m_chosen.reset();
}

void UIPopupList::TriggerCallbacks() {
  // A callback that sets the value changes m_chosen but starts no second round.
  if (mExecuting) return;
  // A callback may close the list, or open another.
  struct Running {
    UIPopupList& self;
    Ref<UIPopupList> before = std::exchange(current, &self);
    Ref<SceneObject> list = mChild;
    ~Running() {
      self.mExecuting = false;
      // If mChild has changed, a callback closed the list or opened one, and current already says
      // so. Putting the earlier one back would name a list that is gone.
      if (mChild == list) current = before;
    }
  } running{*this};
  mExecuting = true;
  // A copy, so each listener gets the same item even if one of them changes the choice.
  const std::string item = m_chosen.value_or("");
  if (onSelectionChange) onSelectionChange(item);
  if (EventDelegate::IsValid(onChange))
    EventDelegate::Execute(onChange);
  else if (evenReceiver && !functionName.empty())
    send(*evenReceiver, functionName, item);
  // Read after the callbacks, since one of them writes the label.
  if (m_label) m_told = item, m_shown = m_label->text();
}

void UIPopupList::OnLocalize() {
  // Announcing the choice again lets the listeners fetch its text in the new language.
  if (isLocalized && m_chosen) return TriggerCallbacks();
  translateLabel();
}

// It may show a choice that is already forgotten.
void UIPopupList::translateLabel() {
  // A text other than m_shown was put there by someone else since, and stays.
  if (isLocalized && m_label && !m_told.empty() && m_label->text() == m_shown)
    m_label->setText(m_shown = UILocalization::Get(m_told).value_or(m_told));
}

// --- Fonts

Object* UIPopupList::ambigiousFont() const {
  if (trueTypeFont) return trueTypeFont.get();
  return bitmapFont ? bitmapFont.get() : font.get();
}

void UIPopupList::setAmbigiousFont(Object* either) {
  // Setting one kind of font clears the other; an object of neither kind changes nothing.
  if (!as<Font>(either) && !as<UIFont>(either)) return;
  trueTypeFont = as<Font>(either);
  bitmapFont = as<UIFont>(either);
  font = nullptr;
}

int32_t UIPopupList::activeFontSize() const {
  return trueTypeFont || !bitmapFont ? fontSize : bitmapFont->defaultSize();
}

float UIPopupList::activeFontScale() const {
  // With a bitmap font of default size 16 and fontSize 24 this is 1.5, and labelHeight comes to 16
  // * 1.5 = 24.
  return activeFontSize() == 0 ? 1 : float(fontSize) / float(activeFontSize());
}

// --- The highlight

float UIPopupList::pixelSize() const { return atlas ? atlas->pixelSize() : 1; }

Vec3 UIPopupList::GetHighlightPosition() const {
  if (!mHighlightedLabel || !mHighlight) return {};
  const Vec4 border = mHighlight->GetBorder() * pixelSize();
  // Left and up by the border, so the highlight's rim surrounds the text: a label at (10, -8, -1)
  // with borders of 4 on the left and 3 on top gives (6, -5, 0).
  return mHighlightedLabel->transform().localPosition() + Vec3(-border.x, border.w, 1);
}

void UIPopupList::Highlight(UILabel& lbl, bool instant) {
  if (!mHighlight) return;
  mHighlightedLabel = &lbl;
  if (instant || !isAnimated) {
    // A tween still under way would pull the highlight off again.
    if (auto* tween = mHighlight->object().get<TweenPosition>()) tween->setEnabled(false);
    return mHighlight->transform().setLocalPosition(GetHighlightPosition());
  }
  TweenPosition::Begin(mHighlight->object(), kHighlightSeconds, GetHighlightPosition()).method =
      eUITweenerMethod::eEaseOut;
  // One follower is enough, as it reads mHighlightedLabel afresh each frame.
  if (!mFollower.running()) mFollower = start(UpdateTweenPosition(*this));
}

// The label may itself be on its way.
Routine UIPopupList::UpdateTweenPosition(UIPopupList& self) {
  while (self.mHighlight && self.mHighlightedLabel) {
    auto* tween = self.mHighlight->object().get<TweenPosition>();
    // Ends when the tween has finished or an instant highlight has switched it off; the next
    // animated one starts a new follower.
    if (!tween || !tween->enabled()) break;
    tween->to = self.GetHighlightPosition();
    co_await nextFrame();
  }
}

// --- Input

bool UIPopupList::isColliderEnabled() const { return hasEnabledCollider(owner()); }

void UIPopupList::OnItemHover(SceneObject* go, bool isOver, int32_t) {
  if (isOver) Highlight(*go->get<UILabel>(), false);
}

void UIPopupList::OnItemPress(SceneObject* go, bool isPressed, int32_t) {
  if (!isPressed) return;
  // The labels are out of date, so this press only rebuilds them and chooses nothing.
  if (mListed != items) return updateItems();  // it may be there no more
  Highlight(*go->get<UILabel>(), true);
  setValue(UIEventListener::Get(*go).parameter);
  CloseSelf();
}

void UIPopupList::OnClick() {
  // The click that opened the list may arrive here in the same frame, and would at once choose the
  // highlighted item.
  if (mOpenFrame == frameCount()) return;
  if (mChild) {
    if (current == this && mHighlightedLabel) OnItemPress(mHighlightedLabel->owner(), true, 0);
  } else if (openOn == eOpenOn::eClickOrTap || (openOn == eOpenOn::eRightClick && UICamera::currentTouchID == -2)) {
    Show();
  }
}

void UIPopupList::OnDoubleClick() {
  if (openOn == eOpenOn::eDoubleClick) Show();
}

void UIPopupList::OnSelect(bool isSelected) {
  if (!isSelected) CloseSelf();
}

void UIPopupList::OnNavigate(Key key) {
  if (!enabled() || current != this || (key != Key::Up && key != Key::Down) || mLabelList.empty()) return;
  // If no label is highlighted the index equals the size, and the remainder makes it 0.
  const size_t at = indexIn(mLabelList, mHighlightedLabel) % mLabelList.size();
  // Up from 0 wraps to the largest size_t and fails the bound below, so navigation stops at both
  // ends.
  const size_t next = key == Key::Down ? at + 1 : at - 1;
  if (next < mLabelList.size() && mLabelList[next]) Highlight(*mLabelList[next], false);
}

void UIPopupList::OnKey(Key key) {
  const UICamera* camera = UICamera::current ? UICamera::current : UICamera::eventHandler();
  if (enabled() && camera && (key == camera->cancelKey0 || key == camera->cancelKey1)) CloseSelf();
}

// --- Closing

bool UIPopupList::isOpen() { return current && (mChild || unscaledTime() < mFadeOutComplete); }

void UIPopupList::Close() {
  if (current) current->CloseSelf();
  // CloseSelf leaves current alone when there is no list, as when only callbacks run.
  current = nullptr;
}

Routine UIPopupList::CloseIfUnselected(UIPopupList& self) {
  // The first wait lets Show finish building. updateItems may itself close the list; followControl
  // then finds no highlight and returns.
  for (co_await nextFrame(); self.mSelection && self.mSelection == UICamera::selectedObject(); co_await nextFrame()) {
    self.updateItems();
    self.followControl();
  }
  self.CloseSelf();
}

void UIPopupList::CloseSelf() {
  // OnSelect and onDisabled call this whether or not a list is open, and another popup's list must
  // survive that.
  if (!mChild || current != this) return;
  mWatcher.stop();
  mSelection = nullptr;
  mLabelList.clear();
  const bool fades = isAnimated && mChild->activeInHierarchy();
  if (fades) {
    for (UIWidget* widget : mChild->getAllInChildren<UIWidget>()) {
      Color clear = widget->color();
      clear.a = 0;
      TweenColor::Begin(widget->object(), animSpeed, clear).method = eUITweenerMethod::eEaseOut;
      // A fading label can no longer be pressed or hovered.
      if (Component* collider = colliderOf(widget->object())) collider->setEnabled(false);
    }
    destroyAfter(mChild.get(), animSpeed);
  } else {
    destroy(mChild.get());
  }
  mFadeOutComplete = unscaledTime() + (fades ? animSpeed : kLeastClosingSeconds);
  // The references go at once, though the objects may still be fading, so a new list can open
  // meanwhile.
  mBackground = mHighlight = nullptr;
  mHighlightedLabel = nullptr;
  mChild = nullptr;
  current = nullptr;
}

}  // namespace client
