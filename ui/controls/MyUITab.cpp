/*
 * Keeps one button of a bar selected and can line the buttons up in a row or a column. A click or
 * a call ends in select, which stores the new index, shows it at once or leaves that to
 * SetCurIndexBtnEnable, and then may tell the handler. Layout places the buttons and registers
 * their clicks, so a button added later needs another Layout. Buttons and contents belong together
 * by position, and empty entries are passed over.
 */
#include "ui/controls/MyUITab.h"

#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/controls/UIButton.h"
#include "ui/events/ButtonClickReport.h"
#include "ui/events/UIEventListener.h"
#include "ui/panels/UIWidget.h"

namespace client {

void MyUITab::describe(ClassOf<MyUITab>& c) {
  using T = MyUITab;
  c.name("PlumeExtend.List.MyUITab").base<StreamDataBehaviour>();
  c.open("buttons", &T::buttons).open("contents", &T::contents).save("hideIndexs", &T::hideIndexs);
  c.save("defaultIndex", &T::defaultIndex).open("EnableSelect", &T::EnableSelect);
  c.open("isDelaySetBtnState", &T::isDelaySetBtnState).open("isSetPos", &T::isSetPos).open("direction", &T::direction);
  c.open("tabSpace", &T::tabSpace).open("isSpaceAddBtnSize", &T::isSpaceAddBtnSize);
  c.open("isUseDefaultPading", &T::isUseDefaultPading).open("xPadding", &T::xPadding).open("yPadding", &T::yPadding);
  c.open("selectIndex", &T::selectIndex, &T::setSelectIndex);
  FOR_SCRIPTS(selectHandlerId, SetIndex, ClearIndex, ResetClickOne, ResetNoClick, SetCurIndexBtnEnable, ButtonClick,
              Layout, Preview, InActiveTab, ActiveTab, Destory);
}

void MyUITab::onStarted() {
  for (const Ref<UIButton>& button : buttons)
    if (!button) logError(" MyUITab 的 button 为空 , gameobject:" + name());
  Layout(false);
}

UIButton* MyUITab::buttonAt(int32_t index) const {
  // A negative index turns into a huge size_t, so the one comparison refuses -1 as well as an
  // index past the end.
  return size_t(index) < buttons.size() ? buttons[size_t(index)].get() : nullptr;
}

void MyUITab::showContent(int32_t index, bool show) const {
  if (size_t(index) < contents.size() && contents[size_t(index)]) contents[size_t(index)]->object().setActive(show);
}

bool MyUITab::isHidden(int32_t index) const { return std::ranges::count(hideIndexs, index) != 0; }

// --- The selection

void MyUITab::select(int32_t index, bool tell) {
  if (index == _mIndex) return;
  // With 3 buttons, 5 selects tab 0. The old index is kept so that a refusal can go back to it.
  preSelectIndex = std::exchange(_mIndex, index < std::ssize(buttons) ? index : 0);
  if (!isSetPos || !isDelaySetBtnState) SetCurIndexBtnEnable(true);
  if (tell) selectHandler(selectHandlerId, _mIndex);
  // Reads _mIndex anew, since the handler may have gone back with SetCurIndexBtnEnable(false) or
  // emptied the lists.
  if (const UIButton* button = buttonAt(_mIndex)) {
    const Vec3 place = button->transform().position();
    ButtonClickReport::CallButtonClickFun(place.x, place.y);
  }
}

void MyUITab::SetIndex(int32_t index, bool isForceCallback) {
  if (index != _mIndex)
    setSelectIndex(index);
  else if (isForceCallback)
    selectHandler(selectHandlerId, _mIndex);
}

void MyUITab::ResetClickOne() {
  // Without this, select(0) would stop at its first test when tab 0 is already selected.
  ClearIndex();
  select(0, true);
}

void MyUITab::ResetNoClick() {
  ClearIndex();
  select(0, false);
}

void MyUITab::SetCurIndexBtnEnable(bool isChange) {
  // If tab 1 is shown and then 2 and 3 are selected without being shown, m_shownIndex leads back
  // to 1, while preSelectIndex is 2. If 3 has been shown already, preSelectIndex decides.
  if (!isChange) {
    // Several may have been selected since one was shown.
    const int32_t before = m_shownIndex != _mIndex ? m_shownIndex : preSelectIndex;
    // Where nothing was selected before, -1 fails the test and tab 0 is taken.
    _mIndex = size_t(before) < buttons.size() ? before : 0;
    return;
  }
  m_shownIndex = _mIndex;
  for (int32_t i = 0; i < std::ssize(buttons); ++i)
    if (buttonAt(i) && !isHidden(i)) buttonAt(i)->setIsEnabled(i != _mIndex);
  // A selected tab without a content leaves the contents as they are. -1 goes on, and no content
  // matches it.
  if (_mIndex >= std::ssize(contents)) return;
  for (int32_t i = 0; i < std::ssize(contents); ++i)
    if (!isHidden(i)) showContent(i, i == _mIndex);
}

void MyUITab::ButtonClick(SceneObject* go, int32_t) {
  if (!EnableSelect) return logInfo(name() + " EnableSelect = False");
  const auto clicked = std::ranges::find_if(buttons, [&](const auto& b) { return b && b->owner() == go; });
  if (clicked != buttons.end()) setSelectIndex(int32_t(clicked - buttons.begin()));
}

// --- The layout

void MyUITab::Layout(bool isAutoSelectFirst) {
  if (direction != eDefault && isUseDefaultPading) tabSpace = direction == eVertical ? yPadding : xPadding;
  // Stays -1 in a bar that does not place its buttons, and then nothing is selected below.
  const int32_t first = direction != eDefault && isSetPos ? lineUp() : -1;
  if (isAutoSelectFirst && first >= 0) setSelectIndex(first);
  for (const Ref<UIButton>& button : buttons)
    if (button) UIEventListener::Get(button->object()).RegistonClick(bind<&MyUITab::ButtonClick>(this));
}

// Answers the index of the first one that it has placed, or -1.
int32_t MyUITab::lineUp() {
  // Taken from button 0 even if that is inactive: the first active one moves there and closes the
  // gap.
  const Vec3 startPos = buttonAt(0) ? buttonAt(0)->transform().localPosition() : Vec3();
  Vec2 next = startPos;
  int32_t first = -1;
  for (int32_t i = 0; i < std::ssize(buttons); ++i) {
    const UIButton* button = buttonAt(i);
    if (!button || !button->object().active()) continue;
    Transform& place = button->transform();
    if (first < 0) {
      first = i;
      place.setLocalPosition(startPos);
    } else if (direction == eOrientaton || direction == eVertical) {
      place.setLocalPosition(Vec3(next, place.localPosition().z));
    }
    // From x = 0, three buttons 100 wide with a tabSpace of 10 stand at 0, 110 and 220; by
    // tabSpace alone at 0, 10 and 20. A column runs downwards.
    const UIWidget* widget = isSpaceAddBtnSize ? button->object().get<UIWidget>() : nullptr;
    if (direction == eVertical)
      next.y -= float((widget ? widget->height() : 0) + tabSpace);
    else
      next.x += float((widget ? widget->width() : 0) + tabSpace);
  }
  return first;
}

void MyUITab::Preview() {
  isSetPos = true;
  Layout(false);
}

void MyUITab::InActiveTab(int32_t index) {
  if (!buttonAt(index) || isHidden(index)) return;
  hideIndexs.push_back(index);
  // Must come before Layout, because lineUp leaves out inactive buttons.
  buttonAt(index)->object().setActive(false);
  showContent(index, false);
  Layout(index == _mIndex);
}

void MyUITab::ActiveTab(int32_t index) {
  // Erasing is also the test: 0 means that the tab was not hidden.
  if (!buttonAt(index) || std::erase(hideIndexs, index) == 0) return;
  UIButton& button = *buttonAt(index);
  button.object().setActive(true);
  // SetCurIndexBtnEnable passes over hidden tabs, so button and content catch up here with a
  // selection that moved meanwhile.
  button.setIsEnabled(index != _mIndex);
  showContent(index, index == _mIndex);
  Layout(false);
}

// The selection stays: if the bar is filled again while _mIndex is 0, SetIndex(0, false) does
// nothing until ClearIndex.
void MyUITab::Clear() {
  buttons.clear();
  contents.clear();
  hideIndexs.clear();
}

void MyUITab::Destory() {
  // Must come before Clear, which drops the buttons that lead to the listeners.
  for (const Ref<UIButton>& button : buttons)
    if (auto* listener = button ? button->object().get<UIEventListener>() : nullptr)
      listener->RemoveonClick(bind<&MyUITab::ButtonClick>(this));
  Clear();
  selectHandler = nullptr;
}

}  // namespace client
