#include "ui/text/input/UIInput.h"

#include "core/Classes.h"
#include "platform/app/keyboard.h"
#include "platform/app/prefs.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/base/text.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/events/UICamera.h"
#include "ui/events/UIKeyNavigation.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabel.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/text/printer/PlumeText.h"

namespace client {
namespace {

std::string withLineFeeds(const std::string& text) { return replaceAll(text, "\\n", "\n"); }

// Scripts may set any number.
size_t placeIn(std::u16string_view text, int32_t index) {
  const size_t place = std::min(size_t(std::max(index, 0)), text.size());
  return place - PlumeText::splitsPair(text, place);
}

bool pointerIsAtWork() { return UICamera::currentScheme() != eControlScheme::eController; }

}  // namespace

void UIInput::Init() {
  if (!mDoInit || !label) return;
  mDoInit = false;
  mDefaultText = label->text();
  mDefaultColor = label->color();
  mEllipsis = label->overflowEllipsis();
  if (label->alignment() == eAlignment::eA_Justified) {
    label->setAlignment(eAlignment::eA_Left);
    logWarning("Input fields using labels with justified alignment are not supported at this time" + name());
  }
  mAlignment = label->alignment();
  UpdateLabel();
}

// The copy of a selected one isn't selected.
void UIInput::onCreated() {
  if (!mDoInit) loseFocus();
}

void UIInput::onStarted() {
  if (selectOnTab && !object().get<UIKeyNavigation>()) object().add<UIKeyNavigation>().onTab = selectOnTab;
  selectOnTab = nullptr;
  if (mLoadSavedValue && !savedAs.empty())
    LoadValue();
  else
    Set(withLineFeeds(mValue), true);
  mStarted = true;
}

void UIInput::onDisabled() {
  // Its keyboard would go on taking all keys.
  if (isSelected()) {
    setIsSelected(false);
    loseFocus();
  }
  overlay_.hide();
}

// --- Its value

const std::string& UIInput::Value() {
  Init();
  return mValue;
}

int32_t UIInput::length() const { return int32_t(utf16Length(mValue)); }

bool UIInput::showsMarkup() const { return label && label->supportEncoding() && inputType != eInputType::ePassword; }

InputRules UIInput::rules() const {
  return {enabled() ? validation : eValidation::eNone, characterLimit, onValidate, showsMarkup()};
}

std::string UIInput::Validate(const std::string& text) const { return toUtf8(rules().Validate(toUtf16(text))); }

void UIInput::Set(const std::string& value, bool notify) {
  Init();
  if (value == mValue) return;
  mDrawStart = 0;
  const std::u16string valid = rules().Validate(toUtf16(value));
  if (keyboardShowsText() && mCached != valid) mKeyboard->setText(mCached = valid);
  if (toUtf8(valid) == mValue) return;

  mValue = toUtf8(valid);
  mLoadSavedValue = false;
  if (isSelected())
    mSelectionStart = mSelectionEnd = int32_t(valid.size());
  else if (mStarted)
    SaveValue();
  UpdateLabel();
  if (notify) ExecuteOnChange();
}

void UIInput::Insert(std::u16string_view text) {
  for (size_t at; (at = text.find(u'\b')) != text.npos; text.remove_prefix(at + 1)) {
    if (at > 0) replaceSelection(text.substr(0, at));
    press({.key = Key::Backspace});
    if (at + 1 == text.size()) return;
  }
  replaceSelection(text);
}

void UIInput::replaceSelection(std::u16string_view text) {
  const std::u16string whole = toUtf16(mValue);
  const std::u16string_view value = whole;
  const auto [from, to] = std::minmax({placeIn(value, mSelectionStart), placeIn(value, mSelectionEnd)});
  const InputRules::Edit edit = rules().Insert(value.substr(0, from), text, value.substr(to));
  mSelectionStart = mSelectionEnd = int32_t(edit.caret);
  mValue = toUtf8(edit.value);
  UpdateLabel();
  ExecuteOnChange();
}

EditedText UIInput::edited(std::u16string_view value) const {
  EditedText text{.text = value,
                  .start = placeIn(value, mSelectionStart),
                  .caret = placeIn(value, mSelectionEnd),
                  .multiline = label && label->multiLine(),
                  .secret = inputType == eInputType::ePassword};
  if (showsMarkup()) text.before = &PlumeText::FindPreChar, text.after = &PlumeText::FindNextChar;
  return text;
}

void UIInput::apply(const TextEdit& edit) {
  mSelectionStart = int32_t(edit.start);
  mSelectionEnd = int32_t(edit.caret);
  if (edit.replacement)
    replaceSelection(*edit.replacement);
  else
    UpdateLabel();
}

void UIInput::press(const Stroke& stroke) {
  const std::u16string value = toUtf16(mValue);
  if (const auto edit = editText(stroke, edited(value))) return apply(*edit);
  if ((stroke.key != Key::Up && stroke.key != Key::Down) || !label || !label->multiLine()) return;
  const size_t place = placeIn(value, label->GetCharacterIndex(mSelectionEnd, stroke.key));
  apply({stroke.shift ? placeIn(value, mSelectionStart) : place, place});
}

void UIInput::ExecuteOnChange() {
  if (current || !EventDelegate::IsValid(onChange)) return;
  const AsCurrent<UIInput> sender(current, this);
  EventDelegate::Execute(onChange);
}

void UIInput::Submit() {
  if (!activeAndEnabled()) return;
  Init();
  if (!current) {
    const AsCurrent<UIInput> sender(current, this);
    EventDelegate::Execute(onSubmit);
  }
  SaveValue();
}

void UIInput::SaveValue() {
  if (savedAs.empty()) return;
  if (mValue.empty() || inputType == eInputType::ePassword)
    prefs::remove(savedAs);
  else
    prefs::setText(savedAs, mValue);
}

void UIInput::LoadValue() {
  if (savedAs.empty()) return;
  Set(prefs::text(savedAs, withLineFeeds(std::exchange(mValue, ""))), true);
  if (mValue.empty()) UpdateLabel();
}

// --- What it shows

const std::string& UIInput::defaultText() {
  Init();
  return mDefaultText;
}

void UIInput::setDefaultText(const std::string& text) {
  Init();
  mDefaultText = text;
  UpdateLabel();
}

Color UIInput::defaultColor() {
  Init();
  return mDefaultColor;
}

void UIInput::setDefaultColor(Color color) {
  Init();
  mDefaultColor = color;
  if (label && !isSelected()) label->setColor(color);
}

std::u16string UIInput::shownValue() const {
  if (inputType != eInputType::ePassword) return toUtf16(mValue);
  const UIFont* font = label->bitmapFont();
  const bool lacksStar = font && !font->isDynamic() && font->bmFont() && !font->bmFont()->GetGlyph('*');
  return std::u16string(size_t(length()), lacksStar ? u'x' : u'*');
}

void UIInput::UpdateLabel() {
  if (!label) return;
  Init();
  const bool selected = isSelected(), empty = mValue.empty() && mLastIME.empty();
  label->setColor(empty && !selected ? mDefaultColor : activeTextColor);

  std::u16string shown = shownValue();
  shown.insert(selected ? placeIn(shown, mSelectionStart) : 0, mLastIME);
  if (selected && !empty && label->overflowMethod() == eOverflow::eClampContent && !label->multiLine()) {
    scrollToCaret(shown, placeIn(shown, mSelectionEnd));
  } else {
    mDrawStart = 0;
    label->setAlignment(mAlignment);
  }
  label->setText(empty && !selected ? mDefaultText : toUtf8(shown));

  mLastAlpha = label->finalAlpha;
  if (editsInLabel())
    overlay_.show(*label, mSelectionStart - mDrawStart, mSelectionEnd - mDrawStart, caretColor, selectionColor);
  else
    overlay_.hide();
}

void UIInput::scrollToCaret(std::u16string& shown, size_t caret) {
  const auto scrollTo = [this](int32_t start, eAlignment alignment) {
    mDrawStart = start;
    label->setAlignment(alignment);
  };
  const int32_t endFitsFrom = label->CalculateOffsetToFit(shown);
  if (endFitsFrom == 0)
    scrollTo(0, mAlignment);
  else if (const int32_t latest = std::min(int32_t(caret), endFitsFrom); latest < mDrawStart)
    scrollTo(latest, eAlignment::eA_Left);
  else if (const int32_t caretFitsFrom = label->CalculateOffsetToFit(shown.substr(0, caret + mLastIME.size()));
           caretFitsFrom > mDrawStart)
    scrollTo(caretFitsFrom, eAlignment::eA_Right);
  if (mDrawStart != 0) shown = label->SubstringCalculateOffset(shown, mDrawStart, int32_t(shown.size()) - mDrawStart);
}

// --- Focus and caret

void UIInput::setIsSelected(bool selected) {
  if (selected)
    UICamera::setSelectedObject(&object());
  else if (isSelected())
    UICamera::setSelectedObject(nullptr);
}

bool UIInput::inputShouldBeHidden() const {
  return hideInput && label && !label->multiLine() && inputType != eInputType::ePassword;
}

int32_t UIInput::cursorPosition() const { return editsInLabel() ? mSelectionEnd : length(); }

void UIInput::setCursorPosition(int32_t index) {
  if (!editsInLabel()) return;
  mSelectionEnd = index;
  UpdateLabel();
}

int32_t UIInput::selectionStart() const {
  if (keyboardShowsText()) return 0;
  return isSelected() ? mSelectionStart : length();
}

void UIInput::setSelectionStart(int32_t index) {
  if (!editsInLabel()) return;
  mSelectionStart = index;
  UpdateLabel();
}

void UIInput::setSelectionEnd(int32_t index) {
  if (!mValue.empty()) setCursorPosition(index);
}

int32_t UIInput::GetCharUnderMouse() {
  const Corners corners = label->GetWorldCorners();
  const Ray ray = UICamera::currentRay();
  float distance = 0;
  if (!raycast(planeThrough(corners[0], corners[1], corners[2]), ray, distance)) return 0;
  return std::min(mDrawStart + label->GetCharacterIndexAtPosition(ray.origin + ray.direction * distance, false),
                  length());
}

void UIInput::OnPress(bool pressed) {
  if (!pressed || !label || !editsInLabel() || mValue.empty() || !pointerIsAtWork()) return;
  mSelectionEnd = GetCharUnderMouse();
  if (!UICamera::shiftIsHeld()) mSelectionStart = mSelectionEnd;
  UpdateLabel();
}

void UIInput::OnDrag(Vec2) {
  if (label && pointerIsAtWork()) setSelectionEnd(GetCharUnderMouse());
}

void UIInput::OnDoubleClick() {
  if (editsInLabel()) apply(selectWord(edited(toUtf16(mValue))));
}

void UIInput::describe(ClassOf<UIInput>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIInput").base<StreamDataBehaviour>();
#define OPEN(field) c.open(#field, &UIInput::field)
  OPEN(label), OPEN(inputType), OPEN(onReturnKey), OPEN(keyboardType), OPEN(hideInput), OPEN(selectAllTextOnFocus);
  OPEN(validation), OPEN(characterLimit), OPEN(savedAs), OPEN(selectOnTab), OPEN(needSelRestEncodeState);
  OPEN(activeTextColor), OPEN(caretColor), OPEN(selectionColor);
#undef OPEN
  c.save("mValue", &UIInput::mValue).open("onSubmit", &UIInput::onSubmit).open("onChange", &UIInput::onChange);
  c.msg("OnSelect", &UIInput::OnSelect).msg("OnPress", &UIInput::OnPress).msg("OnDrag", &UIInput::OnDrag);
  c.msg("OnDoubleClick", &UIInput::OnDoubleClick).msg("OnKey", &UIInput::OnKey);
  c.msg("RemoveFocus", &UIInput::RemoveFocus);
  c.msg("Submit", &UIInput::Submit).msg("SaveValue", &UIInput::SaveValue);
  for (const char* name : {"Value", "text"}) c.open(name, &UIInput::Value, &UIInput::setValue);
  c.open("defaultText", &UIInput::defaultText, &UIInput::setDefaultText);
  c.open("defaultColor", &UIInput::defaultColor, &UIInput::setDefaultColor);
  for (const char* name : {"isSelected", "selected"}) c.open(name, &UIInput::isSelected, &UIInput::setIsSelected);
  c.open("cursorPosition", &UIInput::cursorPosition, &UIInput::setCursorPosition);
  c.open("selectionStart", &UIInput::selectionStart, &UIInput::setSelectionStart);
  c.open("selectionEnd", &UIInput::selectionEnd, &UIInput::setSelectionEnd);
  FOR_SCRIPTS(current, selection, Set, Insert, Validate, LoadValue, UpdateLabel, caret, inputShouldBeHidden);
  copiesKnow(c, &UIInput::mDoInit, &UIInput::mDefaultText, &UIInput::mDefaultColor, &UIInput::mAlignment,
             &UIInput::mEllipsis, &UIInput::overlay_);
}

void UIInputOnGUI::describe(ClassOf<UIInputOnGUI>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIInputOnGUI").base<StreamDataBehaviour>();
}

}  // namespace client
