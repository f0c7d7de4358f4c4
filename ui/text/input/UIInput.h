// UIInput: a field that the player types into. It shows its value in a label, or the label's own text as a placeholder.
//
//   "UIInput": {"label": "#nameText", "characterLimit": 12, "hideInput": true, "savedAs": "lastName"},
//   "BoxCollider2DQuick": {"size": [320, 56]}
//
// A tap selects it and opens the screen's keyboard, which has a line of its own. With `hideInput` and a label of one
// line the player types into the label instead, with caret, selection and the usual keys (platform/app/text_edit.h); an
// `eClampContent` label then scrolls. Positions count UTF-16 units of the value. What it lets in is InputRules';
// keyboard and keys stand in UIInputTyping.cpp.
#pragma once

#include <memory>
#include <vector>

#include "platform/app/key.h"
#include "ui/base/EventDelegate.h"
#include "ui/text/input/InputOverlay.h"
#include "ui/text/input/InputRules.h"

namespace platform {
class ScreenKeyboard;
struct EditedText;
struct Stroke;
struct TextEdit;
}  // namespace platform

namespace client {

class UICamera;

class UIInput : public StreamDataBehaviour, public InputRules {
 public:
  static inline UIInput* current = nullptr;  // whose callbacks run
  static inline Ref<UIInput> selection;

  // --- Settings; they count from their next use

  Ref<UILabel> label;
  eInputType inputType = eInputType::eStandard;
  eOnReturnKey onReturnKey = eOnReturnKey::eDefault;
  eKeyboardType keyboardType = eKeyboardType::eDefault;
  bool hideInput = false, selectAllTextOnFocus = true;
  bool needSelRestEncodeState = false;  // selecting it switches the label's markup off
  std::string savedAs;                  // the preference that keeps its value; a password is never kept
  Ref<SceneObject> selectOnTab;
  Color activeTextColor = Color::white(), caretColor{1, 1, 1, 0.8f};
  Color selectionColor{1, 223.f / 255, 141.f / 255, 0.5f};

  EventDelegateList onSubmit, onChange;
  Delegate<bool(Key)> OnSpeKeyDown;  // takes the first submit key over

  // --- Its value

  const std::string& Value();
  void setValue(const std::string& value) { Set(value, true); }
  // Takes what the rules leave of it; `notify` runs onChange if that differs.
  void Set(const std::string& value, bool notify);
  std::string Validate(const std::string& text) const;
  // In place of the selection; U+0008 is a backspace.
  void Insert(std::u16string_view text);
  // Runs onSubmit and saves the value.
  void Submit();
  void SaveValue();
  void LoadValue();

  // --- What it shows

  const std::string& defaultText();
  void setDefaultText(const std::string& text);
  Color defaultColor();
  void setDefaultColor(Color color);
  void UpdateLabel();
  UITexture* caret() const { return overlay_.caret(); }

  // --- Focus and caret. While the keyboard shows the text itself, all of it counts as selected and setters do nothing.

  bool isSelected() const { return selection == this; }
  void setIsSelected(bool selected);
  void RemoveFocus(int32_t userId = 0) { setIsSelected(false); }
  // What a phone does. Where the player has a keyboard, a password is typed into its label, too.
  bool inputShouldBeHidden() const;
  int32_t cursorPosition() const;
  void setCursorPosition(int32_t index);
  int32_t selectionStart() const;
  void setSelectionStart(int32_t index);
  int32_t selectionEnd() const { return cursorPosition(); }
  void setSelectionEnd(int32_t index);

  // --- What UICamera tells it

  void OnSelect(bool selected);
  void OnPress(bool pressed);
  void OnDrag(Vec2 delta);
  void OnDoubleClick();
  void OnKey(Key key);

  void onCreated() override;
  void onStarted() override;
  void onUpdate() override;
  void onDisabled() override;
  static void describe(ClassOf<UIInput>& c);

 private:
  void Init();
  bool showsMarkup() const;
  InputRules rules() const;
  int32_t length() const;
  bool editsInLabel() const { return isSelected() && !keyboardShowsText(); }
  bool keyboardShowsText() const { return mKeyboard && !keyboardHidden_; }
  void replaceSelection(std::u16string_view text);
  void ExecuteOnChange();
  std::u16string shownValue() const;
  void scrollToCaret(std::u16string& shown, size_t caret);
  int32_t GetCharUnderMouse();

  void takeFocus();
  void loseFocus();
  void openKeyboard();
  void readKeyboard();
  EditedText edited(std::u16string_view value) const;
  void apply(const TextEdit& edit);
  void take(const std::vector<Stroke>& strokes);
  void press(const Stroke& stroke);
  void followComposition(const std::u16string& composing);
  void readKeys(const UICamera& camera);

  std::string mValue;
  bool mDoInit = true, mLoadSavedValue = true, mStarted = false;
  // The label as it was written.
  std::string mDefaultText;
  Color mDefaultColor = Color::white();
  eAlignment mAlignment = eAlignment::eA_Left;
  bool mEllipsis = false;

  int32_t mSelectionStart = 0, mSelectionEnd = 0;  // the caret is at the end
  int32_t mDrawStart = 0;                          // the first character that is shown
  InputOverlay overlay_;
  float mLastAlpha = 0;

  int64_t mSelectTime = -1;  // frame
  bool mSelectMe = false;    // it has still to take the focus
  std::shared_ptr<ScreenKeyboard> mKeyboard;
  bool keyboardHidden_ = false;
  std::u16string mCached;                 // the keyboard's text when it was last read
  std::u16string mLastIME;                // what an input method is composing
  static inline int64_t mIgnoreKey = -1;  // the frame in which a field has handled a key
};

// Templates may carry it beside a field; it does nothing.
class UIInputOnGUI : public StreamDataBehaviour {
 public:
  static void describe(ClassOf<UIInputOnGUI>& c);
};

}  // namespace client
