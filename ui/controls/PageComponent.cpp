/*
 * Keeps a page number between 1 and the total, writes it on a label, tells a handler and switches
 * the two buttons. A new total reaches the label only with the next setCurrentPage.
 */
#include "ui/controls/PageComponent.h"

#include "core/Classes.h"
#include "platform/registry/registry.h"
#include "ui/controls/UIButton.h"
#include "ui/text/UILabel.h"
#include "ui/views/UIUtilBridge.h"

namespace client {

void PageComponent::describe(ClassOf<PageComponent>& c) {
  using P = PageComponent;
  c.name("PlumeExtend.List.PageComponent").base<StreamDataBehaviour>();
  c.open("frontButton", &P::frontButton).open("nextButton", &P::nextButton).open("pageShowLabel", &P::pageShowLabel);
  c.save("currentPage", &P::currentPage).save("totalPage", &P::totalPage).save("isBorderGray", &P::isBorderGray);
  c.open("isPageLoop", &P::isPageLoop);
  c.msg("FrontButtonEvent", &P::FrontButtonEvent).msg("NextButtonEvent", &P::NextButtonEvent);
  c.open("CurrentPage", &PageComponent::CurrentPage, &PageComponent::setCurrentPage);
  c.open("TotalPage", &PageComponent::TotalPage, &PageComponent::setTotalPage);
  c.open("IsBorderGray", &PageComponent::IsBorderGray, &PageComponent::setIsBorderGray);
  FOR_SCRIPTS(frontPage, PageSetting);
}

void PageComponent::setCurrentPage(int32_t page) {
  const int32_t last = std::max(totalPage, 1);
  // Of 5 pages, 6 becomes 1 in a loop and 5 otherwise; 0 becomes 5 or 1. No remainder is taken: 8
  // in a loop is 1, too.
  currentPage = page < 1 ? (isPageLoop ? last : 1) : page > last ? (isPageLoop ? 1 : last) : page;
  if (pageShowLabel) pageShowLabel->setText(std::to_string(currentPage) + "/" + std::to_string(last));
  // frontPage changes before the call, so without a loop a handler may set the same page again and
  // is not called anew. In a loop it must not set the page, as each call tells it again.
  if (isPageLoop || std::exchange(frontPage, currentPage) != currentPage) pageHandler();
  updateButtons(isBorderGray);
}

void PageComponent::PageSetting(int32_t current, int32_t total, bool isLoop) {
  // Loop and total come first, since setCurrentPage bounds the page by them.
  isPageLoop = isLoop;
  setTotalPage(total);
  setCurrentPage(current);
}

// The old flag counts too: when it is switched off, the grey still has to be taken away.
void PageComponent::setIsBorderGray(bool gray) { updateButtons(std::exchange(isBorderGray, gray) || gray); }

void PageComponent::updateButtons(bool greyToo) {
  const auto update = [&](UIButton* button, bool isAtEnd) {
    if (!button) return;
    const bool off = isBorderGray && isAtEnd;
    button->setIsEnabled(!off);
    if (greyToo) UIUtilBridge::makeGoGrayByGO(button->owner(), off, true, false);
  };
  update(frontButton.get(), currentPage <= 1);
  update(nextButton.get(), currentPage >= totalPage);
}

}  // namespace client
