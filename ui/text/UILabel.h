// UILabel: the widget that shows a text, with a shadow, an outline, a glow or a gradient, and with links.
//
//   "UILabel": {"mTrueTypeFont": "@text", "mText": "Level [FFD802]12[-]", "mFontSize": 24,
//               "mOverflow": "eResizeFreely", "mEffectStyle": "eOutline"}
//
//   label.setText("Level [FFD802]13[-]");
//
// Text, font and size are TextWidget's; the markup is told in printer/Markup.h.
#pragma once

#include "ui/text/TextWidget.h"

namespace client {

class UILabel : public TextWidget {
 public:
  // With GlobalConfig::s_bHDUILable, glyphs of dynamic fonts are drawn this much larger and scaled down.
  static inline float s_HDLabelScaleSize = 2;
  using ModifierFunc = Delegate<std::string(const std::string&)>;

  int32_t m_nFontId = -1;  // for whoever assigns fonts by their resource

  // --- Its text

  void setText(const std::string& text) override;
  // The text in upper or lower case, or as `customModifier` rewrites it.
  std::string printedText() const override;
  eLabelModifier modifier() const { return mModifier; }
  void setModifier(eLabelModifier modifier) { changeNow(mModifier, modifier); }
  ModifierFunc customModifier;
  // Where a label that resizes freely wraps; 0: nowhere.
  int32_t overflowWidth() const { return mOverflowWidth; }
  void setOverflowWidth(int32_t width) { change(mOverflowWidth, width); }

  // --- Its look

  eEffect effectStyle() const { return mEffectStyle; }
  void setEffectStyle(eEffect style) { change(mEffectStyle, style); }
  Color effectColor() const { return mEffectColor; }
  void setEffectColor(Color color) { change(mEffectColor, color); }
  // For a glow: its radius and its strength.
  Vec2 effectDistance() const { return mEffectDistance; }
  void setEffectDistance(Vec2 distance) { change(mEffectDistance, distance); }
  // A glow isn't counted.
  int32_t quadsPerCharacter() const;

  bool applyGradient() const { return mApplyGradient; }
  void setApplyGradient(bool on) { change(mApplyGradient, on); }
  Color gradientTop() const { return mGradientTop; }
  void setGradientTop(Color color) { change(mGradientTop, color); }
  Color gradientBottom() const { return mGradientBottom; }
  void setGradientBottom(Color color) { change(mGradientBottom, color); }

  // Opaque grey, and back to the colour that it had, unless it was given another one meanwhile.
  void SetGray(bool isGray);

  // --- Links; with `mOverLinkEnable`, the one under the pointer takes another colour

  void OnHover(bool isOver);
  // The text as it is shown then.
  std::optional<std::string> GetOverUrlAtCharacterIndex(int32_t index) const;

  // --- Other texts in this label's format

  // With markup it counts visible characters and keeps all tags; without, a range beyond the text throws OutOfRange.
  std::u16string SubstringCalculateOffset(std::u16string_view text, int32_t start, int32_t length) const;
  // The settings by which to measure glyphs. It logs that they aren't those of the screen when the label shrinks its
  // text or has no dynamic font of its own.
  TextSettings PreGetCharInfo();

  void SetAlpha(float value) override;
  Texture* GetMainTexture() override;
  Texture* GetAlphaTexture() override;
  static void describe(ClassOf<UILabel>& c);

 protected:
  void OnUpdate() override;
  void adjust(TextSettings& settings) const override;
  void print(TextSettings settings, const std::u16string& text, TextVertices out) final;
  virtual PrintResult printGlyphs(TextSettings settings, std::u16string_view text, TextVertices out);
  size_t addEffects(TextEffects& effects) override;
  float oversampling() const override;
  int32_t widthLimit() const override;
  void onResized() override { onChange(); }

  bool mMultiplyColor = false;  // tags' colours are multiplied by the widget's

 private:
  eLabelModifier mModifier = eLabelModifier::eNone;
  int32_t mOverflowWidth = 0;

  eEffect mEffectStyle = eEffect::eNone;
  Color mEffectColor{0, 0, 0, 0.5f};
  Vec2 mEffectDistance{1, 1};
  bool mApplyGradient = false;
  Color mGradientTop = Color::white(), mGradientBottom{0.7f, 0.7f, 0.7f, 1};
  bool mIsGray = false;
  Color mOldColor = Color::black();

  bool mOverLinkEnable = false;
  Color mOverLinkColor{1, 0.84706f, 0.00784f, 1};
  bool mhasLinkText = false, mIsOveredLable = false;
  std::optional<std::string> mOveredLogDefString;  // its own text, while a link is coloured
};

}  // namespace client
