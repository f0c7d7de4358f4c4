/*
 * Keeps paragraphs in a history shared by name, wraps them into lines with the label's own
 * settings and gives the label just those lines that fit. Add and Clear change the history and
 * count the change. UpdateVisibleText compares these counts, the label's height and the wrapping
 * with those of the last Rebuild, and wraps anew only when one differs. onUpdate makes the same
 * comparison, which is how a list notices what another one of its name has added. The scroll
 * position is a share from 0 to 1 of the lines that don't fit.
 */
#include "ui/text/UITextList.h"

#include <cmath>
#include <unordered_map>

#include "core/Records.h"
#include "platform/base/text.h"
#include "platform/registry/registry.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/panels/UIRoot.h"
#include "ui/text/UILabel.h"
#include "ui/text/printer/PlumeText.h"

namespace client {

UITextList::History& UITextList::history() {
  // Entries of an unordered_map stay where they are when others are added, so the pointer in
  // mHistory remains good. The name is looked up once; a list renamed later keeps its first
  // history.
  static std::unordered_map<std::string, History> byName;
  if (!mHistory) mHistory = &byName[name()];
  return *mHistory;
}

std::deque<std::string>& UITextList::paragraphs() { return history().paragraphs; }

void UITextList::Add(const std::string& text) {
  // A loop, because the limit may have been lowered, or a list with a higher one may share the
  // history. With a limit of 0 or less all old paragraphs go, and the new one still stays.
  for (; !paragraphs().empty() && std::ssize(paragraphs()) >= paragraphHistory; ++history().dropped)
    paragraphs().pop_front();
  paragraphs().push_back(text);
  ++history().changes;
  if (isValid()) UpdateVisibleText();
}

void UITextList::Clear() {
  // Counted before the deque is emptied. Cleared paragraphs count as dropped, so that
  // placeInNewLines can subtract their lines.
  history().dropped += paragraphs().size();
  paragraphs().clear();
  ++history().changes;
  if (isValid()) UpdateVisibleText();
}

bool UITextList::isValid() const { return textLabel && textLabel->isValid(); }

float UITextList::lineHeight() const {
  return textLabel ? float(textLabel->fontSize()) + textLabel->effectiveSpacingY() : 20;
}

// Needs a label, so callers ask isValid first. A height of 110 with lines of 24 gives 4.58, hence
// 4 whole lines.
int32_t UITextList::visibleLines() const { return std::max(floorToInt(float(textLabel->height()) / lineHeight()), 0); }

int32_t UITextList::scrollHeight() const {
  return isValid() ? std::max(int32_t(lines_.size()) - visibleLines(), 0) : 0;
}

void UITextList::setScrollValue(float value) {
  value = std::clamp(value, 0.f, 1.f);
  if (!isValid() || value == mScroll) return;
  mScroll = value;
  if (scrollBar) scrollBar->setValue(value);  // one that hasn't started doesn't call back
  UpdateVisibleText();
}

void UITextList::OnScrollBar(int32_t) {
  mScroll = scrollBar->Value();
  if (isValid()) UpdateVisibleText();
}

void UITextList::scrollByLines(float lines) {
  // With 40 lines over, 2 lines are a share of 2 / 40 = 0.05. With none over there is nothing to
  // divide by.
  if (scrollHeight() != 0) setScrollValue(mScroll + lines / float(scrollHeight()));
}

void UITextList::OnDrag(Vec2 delta) {
  scrollByLines(delta.y * UIRoot::GetPixelSizeAdjustmentForGameObject(object()) / lineHeight());
}

// The colour stays the label's, and may fade.
TextSettings UITextList::wrapping() const {
  TextSettings settings = textLabel->fullSizeSettings();
  settings.regionHeight = TextSettings::kUnlimited;
  settings.maxLines += settings.maxLines > 0;  // for what follows a paragraph's last line feed
  // With the label's own tint here, each step of a fade would differ from lastWrapping_ and wrap
  // all paragraphs again.
  settings.tint = Color::white();
  return settings;
}

void UITextList::Rebuild() {
  // Has to come first: it needs the old lines, paragraph ends and settings, which are overwritten
  // below.
  const std::optional<float> place = placeInNewLines();
  const TextSettings settings = lastWrapping_ = wrapping();
  mLastHeight = textLabel->height();
  lastChange_ = history().changes;
  lastDropped_ = history().dropped;
  lines_.clear();
  paragraphEnds_.clear();
  // Each line opens its colours anew. The outermost is left out, so that plain text has the label's, now and later.
  const std::string outermost = "[" + PlumeText::EncodeColor24(settings.tint) + "]";
  for (const std::string& paragraph : paragraphs()) {
    // Before a line feed all colours are closed, also those that the paragraph has left open.
    auto lines = split(toUtf8(WrapText(settings, toUtf16(paragraph + "\n"), {.wrapLineColors = true}).text), "\n");
    // The line feed added above leaves an empty piece after it, which is no line of the paragraph.
    lines.pop_back();
    for (std::string& line : lines)
      lines_.push_back(settings.useSymbols() && line.starts_with(outermost) ? line.substr(outermost.size())
                                                                            : std::move(line));
    // Paragraphs of 2, 1 and 3 lines give the ends 2, 3 and 6.
    paragraphEnds_.push_back(lines_.size());
  }
  if (auto* bar = as<UIScrollBar>(scrollBar.get()))
    bar->setBarSize(lines_.empty() ? 1 : 1 - float(scrollHeight()) / float(lines_.size()));
  // A place of 12 with 40 lines over gives 0.3. INFINITY is clamped to 1, the end, and a negative
  // place, whose lines are gone, to 0.
  if (place && scrollHeight() != 0) {
    mScroll = std::clamp(*place / float(scrollHeight()), 0.f, 1.f);
    // The lines and all that isOutdated compares are stored by now, so a callback from the bar
    // doesn't lead to a second Rebuild.
    if (scrollBar) scrollBar->setValue(mScroll);
  }
}

// Who reads back keeps the lines before him while others come at the end and the oldest go. Who sees the end of a chat
// sees the new ones. None when all lines are wrapped anew: then the share counts.
std::optional<float> UITextList::placeInNewLines() const {
  if (wrapping() != lastWrapping_) return {};
  if (scrollHeight() == 0) return style == eUITextListStyle::eChat ? std::optional(INFINITY) : std::nullopt;
  const float first = mScroll * float(scrollHeight());
  // Rounded as in UpdateVisibleText, so that the end is judged by the lines that were really
  // shown.
  if (roundHalfEven(first) >= scrollHeight()) return INFINITY;
  // Lines exist only after a Rebuild, which has set mHistory. With the ends 2, 3 and 6, a first
  // line of 4 and one paragraph gone, the new place is 4 - 2 = 2. The minimum covers paragraphs
  // that came and went without ever being wrapped here.
  const size_t gone = std::min(size_t(mHistory->dropped - lastDropped_), paragraphEnds_.size());
  return first - float(gone == 0 ? 0 : paragraphEnds_[gone - 1]);
}

bool UITextList::isOutdated() {
  return textLabel->height() != mLastHeight || history().changes != lastChange_ || wrapping() != lastWrapping_;
}

void UITextList::UpdateVisibleText() {
  if (isOutdated()) Rebuild();
  const size_t first = size_t(std::max(roundHalfEven(mScroll * float(scrollHeight())), 0));
  std::string shown;
  for (size_t i = first; i < lines_.size() && i < first + size_t(visibleLines()); ++i)
    (shown += i == first ? "" : "\n") += lines_[i];
  textLabel->setText(shown);
}

void UITextList::onStarted() {
  if (!textLabel) textLabel = object().getInChildren<UILabel>();
  if (!textLabel) return;
  if (scrollBar)
    EventDelegate::AddCallShot(scrollBar->onChange, bind<&UITextList::OnScrollBar>(this), s_DicScroll.raise(object()));
  const bool chat = style == eUITextListStyle::eChat;
  textLabel->setOverflowMethod(eOverflow::eClampContent);
  textLabel->setPivot(chat ? ePivot::eBottomLeft : ePivot::eTopLeft);
  setScrollValue(chat ? 1 : 0);
  // setScrollValue returns early when the value is already set, as 0 is at first, so the bar gets
  // its position here in any case.
  if (scrollBar) scrollBar->setValue(mScroll);
}

void UITextList::onUpdate() {
  if (isValid() && isOutdated()) UpdateVisibleText();
}

void UITextList::describe(ClassOf<UITextList>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UITextList").base<StreamDataBehaviour>();
  c.open("textLabel", &UITextList::textLabel).open("style", &UITextList::style);
  c.open("paragraphHistory", &UITextList::paragraphHistory).open("scrollBar", &UITextList::scrollBar);
  c.open("scrollValue", &UITextList::scrollValue, &UITextList::setScrollValue);
  c.msg("Add", &UITextList::Add).msg("Clear", &UITextList::Clear);
  c.msg("OnScroll", &UITextList::OnScroll).msg("OnDrag", &UITextList::OnDrag);
  FOR_SCRIPTS(isValid, lineHeight, scrollHeight, paragraphs);
}

}  // namespace client
