// PageComponent: a pager: "2/5" between a button for the page before and one for the next. Pages count from 1.
//
// The buttons turn no page by themselves: the scripts do that, or the view gives them the two messages:
//
//   "UIButton": {"onClick": [{"mTarget": "#pager", "mMethodName": "NextButtonEvent"}]}
#pragma once

#include "platform/base/delegate.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UIButton;
class UILabel;

using Pagehandler = Delegate<void()>;

// For scripts that tell one another of a new page.
struct ePageComponentEvent {
  static constexpr const char* PageUpdateEvent = "PageUpdateEvent";
};

class PageComponent : public StreamDataBehaviour {
 public:
  Ref<UIButton> frontButton, nextButton;
  Ref<UILabel> pageShowLabel;
  bool isPageLoop = false;  // beyond one end lies the other
  int32_t frontPage = 0;    // of which the handler was last told

  int32_t CurrentPage() const { return currentPage; }
  // A pager that loops tells the handler each time, others only of another page.
  void setCurrentPage(int32_t page);
  int32_t TotalPage() const { return totalPage; }
  void setTotalPage(int32_t total) { totalPage = std::max(total, 1); }
  void PageSetting(int32_t current, int32_t total, bool isLoop);
  void SetHandler(Pagehandler handler) { pageHandler = std::move(handler); }
  void FrontButtonEvent() { setCurrentPage(currentPage - 1); }
  void NextButtonEvent() { setCurrentPage(currentPage + 1); }

  // At an end, the button that leads beyond it is disabled and grey.
  bool IsBorderGray() const { return isBorderGray; }
  void setIsBorderGray(bool gray);

  static void describe(ClassOf<PageComponent>& c);

 private:
  void updateButtons(bool greyToo);

  int32_t currentPage = 0, totalPage = 1;
  bool isBorderGray = false;
  Pagehandler pageHandler;
};

}  // namespace client
