// MyUIButton: a button with a caption. In each state the caption may take other colours, and caption and background may
// shift.
//
//   "MyUIButton": {"tweenTarget": "#face", "text": "#caption", "pressChange": true, "textPressedOffsetY": -2}
//
// A style that is changed shows with the next SetState. Where others put the caption while it has the normal style, and
// the outline that they give it then, stay. So does the background, which may be the button itself.
#pragma once

#include "ui/controls/UIButton.h"

namespace client {

class UILabel;

class MyUIButton : public UIButton {
 public:
  Ref<UILabel> text;
  Ref<UISprite> bgSprite;
  Ref<UISprite> extraSprite;  // shows only while it is disabled
  bool isHideBg = false;      // the background shows only while it is pressed or disabled

  // The caption: whether the state has a style of its own, and that style.
  bool hoverChange = false, pressChange = false, disabledChange = false;
  Color textHover = Color::black(), textPressed = Color::black(), textDisabled{0.5f, 0.5f, 0.5f, 1};
  Color textEffectColorHover = Color::black(), textEffectColorPressed = Color::black(),
        textEffectColorDisabled = Color::black();
  int32_t textHoverOffsetX = 0, textPressedOffsetX = 0, textDisabledOffsetX = 0;
  int32_t textHoverOffsetY = 0, textPressedOffsetY = 0, textDisabledOffsetY = 0;
  Color defaultTextColor{0, 0, 0, 0};  // taken from the caption at first

  // The same for the background.
  bool hoverBgChange = false, pressBgChange = false, disabledBgChange = false;
  int32_t bgHoverOffsetX = 0, bgPressedOffsetX = 0, bgDisabledOffsetX = 0;
  int32_t bgHoverOffsetY = 0, bgPressedOffsetY = 0, bgDisabledOffsetY = 0;

  // Kept for the scripts, without effect.
  int32_t textEffectXHover = 0, textEffectXPressed = 0, textEffectXDisabled = 0;
  int32_t textEffectYHover = 0, textEffectYPressed = 0, textEffectYDisabled = 0;

  void SetText(const std::string& str);
  // In the normal state it shows at once.
  void UpdateDefaultTextColor(Color color);
  void SetState(eState state, bool immediate) override;
  // Has the UIButtonScale beside it swell briskly.
  void SetUIButtonScale();

  static void describe(ClassOf<MyUIButton>& c);

 protected:
  void OnInit() override;

 private:
  struct TextStyle {
    Color color, effectColor;
    Vec2 offset;
  };
  bool hasOwnText(eState state) const;
  TextStyle textStyle(eState state) const;
  Vec2 backgroundOffset(eState state) const;
  void noteCaption();
  void styleText(eState state);
  void placeBackground(Vec2 offset);

  Vec2 defaultTextPos, defaultBgPos, m_bgShownAt;
  Color defaultTextEffectColor{0, 0, 0, 0};
  bool m_isFirstInit = true, m_hasOwnText = false;
};

}  // namespace client
