// MyUITab: a bar of buttons of which one is selected. That one looks disabled, and only its content shows.
//
//   "MyUITab": {"buttons": ["#weapons", "#armour"], "contents": ["#weaponPage", "#armourPage"]}
//   tabs.SetIndex(0, false);   // at first none is selected
#pragma once

#include <vector>

#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UIButton;
class UIWidget;

using TabSelectHandler = Delegate<void(int32_t handlerId, int32_t index)>;

class MyUITab : public StreamDataBehaviour {
 public:
  std::vector<Ref<UIButton>> buttons;
  std::vector<Ref<UIWidget>> contents;  // may be fewer

  // --- The selection

  TabSelectHandler selectHandler;
  int32_t selectHandlerId = 0;
  bool EnableSelect = true;  // by clicks
  // In a bar that places its buttons, a new selection shows only with SetCurIndexBtnEnable: the handler may refuse it.
  bool isDelaySetBtnState = true;

  int32_t selectIndex() const { return _mIndex; }  // -1: none
  // Beyond the last tab it is the first.
  void setSelectIndex(int32_t index) { select(index, true); }
  void SetIndex(int32_t index, bool isForceCallback);
  void ClearIndex() { _mIndex = -1; }
  // Select the first anew, with and without the handler.
  void ResetClickOne();
  void ResetNoClick();
  // Shows the selection, or goes back to the one before without showing anything.
  void SetCurIndexBtnEnable(bool isChange);
  void ButtonClick(SceneObject* go, int32_t userId);

  // --- The layout

  enum Direction : int32_t { eDefault = -1, eOrientaton, eVertical };
  bool isSetPos = false;  // it lines its active buttons up, from where the first one is
  int32_t direction = eOrientaton;
  int32_t tabSpace = -1;
  bool isSpaceAddBtnSize = true;    // the space lies between the buttons, not between their origins
  bool isUseDefaultPading = false;  // the space is one of these two
  int32_t xPadding = 126, yPadding = 110;

  // Also has the buttons' clicks select them. Only a bar that places its buttons selects the first.
  void Layout(bool isAutoSelectFirst);
  void Preview();
  // Hide a tab and show it again.
  void InActiveTab(int32_t index);
  void ActiveTab(int32_t index);
  // Takes all tabs away, for others.
  void Clear();
  // Lets go of buttons, contents and handler.
  void Destory();

  void onStarted() override;
  static void describe(ClassOf<MyUITab>& c);

 private:
  void select(int32_t index, bool tell);
  int32_t lineUp();
  UIButton* buttonAt(int32_t index) const;
  void showContent(int32_t index, bool show) const;
  bool isHidden(int32_t index) const;

  std::vector<int32_t> hideIndexs;
  int32_t _mIndex = -1, preSelectIndex = 0, m_shownIndex = -1;
  int32_t defaultIndex = 0;  // only stored
};

}  // namespace client
