// The scripts' input fields.
#include "app/util/GameStringProxy.h"
#include "luabridge/Widgets.h"
#include "luabridge/controls/Fields.h"
#include "luabridge/widgets/Bridges.h"
#include "ui/text/input/UIInput.h"
#include "ui/text/printer/PlumeText.h"

namespace client {
namespace {

// Offers the input field to scripts as one class. Settings such as the keyboard type are read and
// written straight in the field's data members, whereas text, focus and cursor go through its
// methods. Submit and change events have an add and a remove function each. Start, Update and the
// pointer events can be called from scripts too.
struct UIInputBridge {};

void describe(LuaClass<UIInputBridge>& c) {
  using I = UIInput;
  c.name("luaBridge.UIBridge.UIInputBridge");
  Widgets<I> w(c);

  w.rw("GetInputType", "SetInputType", &I::inputType).rw("GetOnReturnKey", "SetOnReturnKey", &I::onReturnKey);
  w.rw("GetKeyboardType", "SetKeyboardType", &I::keyboardType).rw("GetIsHideInput", "SetIsHideInput", &I::hideInput);
  w.rw("GetIsSelectAllTextOnFocus", "SetIsSelectAllTextOnFocus", &I::selectAllTextOnFocus);
  w.rw("GetValidation", "SetValidation", &I::validation);
  w.rw("GetCharacterLimit", "SetCharacterLimit", &I::characterLimit).rw("GetSavedAs", "SetSavedAs", &I::savedAs);
  w.rw("GetNeedSelRestEncodeState", "SetNeedSelRestEncodeState", &I::needSelRestEncodeState);
  colorField<I, &I::activeTextColor>(c, "GetActiveTextColor", "SetActiveTextColor");
  colorField<I, &I::caretColor>(c, "GetCaretColor", "SetCaretColor");
  colorField<I, &I::selectionColor>(c, "GetSelectionColor", "SetSelectionColor");

  // Both pairs of names lead to the same getter and setter, so a change to one pair must be made
  // to the other.
  w.rw("GetText", "SetText", &I::Value, &I::setValue).rw("GetValue", "SetValue", &I::Value, &I::setValue);
  w.fn("Set", &I::Set).fn("Validate", &I::Validate);
  // The content passes StripSymbols before it is set, so GetText may answer something other than
  // what was given here. SetText hands its text over as it is.
  c.fn("SetSymbolStr", [](Ui<I> i, std::string_view content) { i->setValue(PlumeText::StripSymbols(content)); });
  // Measured anew from the current value at each call, by the rule of GetNameLength; a limit
  // compared with it has to be counted the same way.
  c.fn("GetTextByteLength", [](Ui<I> i) { return GameStringUtils::GetNameLength(i->Value()); });
  w.fn("Submit", &I::Submit).fn("SaveValue", &I::SaveValue).fn("LoadValue", &I::LoadValue);
  w.events("AddSubmitEventHandler", "RemoveSubmitEventHandler", &I::onSubmit, Unhook::WithIgnoredId);
  w.events("AddChangeEventHandler", "RemoveChangeEventHandler", &I::onChange, Unhook::WithIgnoredId);

  w.rw("GetDefaultText", "SetDefaultText", &I::defaultText, &I::setDefaultText);
  w.fn("GetDefaultColor", &I::defaultColor).fn("UpdateLabel", &I::UpdateLabel);
  c.fn("SetDefaultColor", [](Ui<I> i, ColorArray color) { i->setDefaultColor(color); });

  w.fn("GetIsInputShouldBeHidden", &I::inputShouldBeHidden);
  w.rw("GetSelected", "SetSelected", &I::isSelected, &I::setIsSelected);
  // The same state as the pair above under a second name.
  w.rw("GetIsSelected", "SetIsSelected", &I::isSelected, &I::setIsSelected);
  c.fn("RemoveFocus", [](Ui<I> i) { i->RemoveFocus(); });
  w.rw("GetCursorPosition", "SetCursorPosition", &I::cursorPosition, &I::setCursorPosition);
  w.rw("GetSelectionStart", "SetSelectionStart", &I::selectionStart, &I::setSelectionStart);
  // The script name says SelectedEnd where its partner says SelectionStart. Scripts look functions
  // up by these strings, so the spelling has to stay.
  w.rw("GetSelectedEnd", "SetSelectedEnd", &I::selectionEnd, &I::setSelectionEnd);

  w.fn("Start", &I::onStarted).fn("Update", &I::onUpdate).fn("OnSelect", &I::OnSelect).fn("OnPress", &I::OnPress);
  // Scripts pass two numbers, which the braces join into the one vector that OnDrag takes.
  c.fn("OnDrag", [](Ui<I> i, float x, float y) { i->OnDrag({x, y}); });
}

}  // namespace

void bindInputFieldBridge(LuaState& lua) { bindLua<UIInputBridge>(lua); }

}  // namespace client
