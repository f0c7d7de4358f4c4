// UIKeyBinding: lets a key press and click its object, or move the focus to it. It rests while a text field has the
// keys, and while something on a higher panel has the same key: Escape closes the topmost window.
//
//   "UIKeyBinding": {"keyCode": "Escape"}
#pragma once

#include <string>
#include <vector>

#include "platform/app/key.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIKeyBinding : public StreamDataBehaviour {
 public:
  Key keyCode = Key::None;
  eModifier modifier = eModifier::eAny;
  eAction action = eAction::ePressAndClick;

  // Whether an enabled binding has the key.
  static bool IsBound(Key key);
  static bool IsModifierActive(eModifier modifier);
  virtual bool IsModifierActive() const { return IsModifierActive(modifier); }
  static eModifier GetActiveModifier();  // Alt before Shift before Control
  // "eShift+A"; just "A" with eNone.
  static std::string GetString(Key keyCode, eModifier modifier);
  std::string ToString() const { return GetString(keyCode, modifier); }

  void onEnabled() override { mList.push_back(this); }
  void onStarted() override;
  void onUpdate() override;
  void onDisabled() override { std::erase(mList, this); }
  static void describe(ClassOf<UIKeyBinding>& c);

 protected:
  virtual void OnBindingPress(bool pressed);
  virtual void OnBindingClick();
  virtual void OnSubmit(int32_t useID);  // of the text field on its object

 private:
  bool isCovered() const;

  static inline std::vector<UIKeyBinding*> mList;
  bool mIsInput = false;
  bool mPress = false;     // it has seen the key go down
  bool mIgnoreUp = false;  // the key has submitted the field, and must not select it again
};

}  // namespace client
