// UILabelExt: a text for titles and lettered pictures, with a soft shadow, a thick outline, a glow and a gradient of
// two or three colours, all at once. It is no UILabel.
//
//   "UILabelExt": {"mTrueTypeFont": "@text", "mText": "Victory", "mEffectOutline": true, "mEffectOutlineSize": [4, 4]}
//
//   LabelExtLook look = title.look();
//   look.mEffectShadow = true;
//   title.setLook(look);
#pragma once

#include "ui/text/TextWidget.h"

namespace client {

// Densities say into how many parts an effect's area is cut; a copy of the text lies on every cut.
struct LabelExtLook {
  bool mBold = false, mItalic = false, mReverseItalic = false;

  bool mEffectShadow = false;
  Color mEffectShadowColor = Color::black();
  Vec2 mEffectShadowSize{1, 1}, mEffectShadowDistance{1, -1};
  int32_t mEffectShadowDensityX = 1, mEffectShadowDensityY = 1;  // 1 to 8

  bool mEffectOutline = false;
  Color mEffectOutlineColor = Color::black();
  Vec2 mEffectOutlineSize{1, 1};
  int32_t mEffectOutlineDensityX = 2, mEffectOutlineDensityY = 2;  // 2 to 8

  bool mEffectOutlight = false;
  Color mEffectOutlightColor = Color::black();
  float mEffectOutlightStrength = 1;  // its radius

  bool mEffectGradient = false, mEffectCenter = false;
  float mEffectCenterPos = 0.5f;  // from the bottom, 0.01 to 0.99
  Color mEffectGradientColorUp = Color::white(), mEffectGradientColorCenter = Color::white(),
        mEffectGradientColorDown = Color::white();

  bool operator==(const LabelExtLook&) const = default;
};

class UILabelExt : public TextWidget, public LabelExtLook {
 public:
  Ref<Transform> prefab_root;  // of its view: label styles know it by its path from there

  const LabelExtLook& look() const { return *this; }
  void setLook(const LabelExtLook& look) { change<LabelExtLook>(*this, look); }

  void setText(const std::string& text) override;
  // Somebody has set its text while that was not locked.
  bool isTextChange() const { return mTextChange; }
  void setIsLockTextChange(bool locked) { mLockTextChange = locked; }

  std::optional<std::string> GetWordAtCharacterIndex(int32_t index) const;
  template <class Point>
  std::optional<std::string> GetWordAtPosition(Point point) {
    return GetWordAtCharacterIndex(GetCharacterIndexAtPosition(point, true));
  }
  int32_t CalculateOffsetToFit(std::u16string_view text) override;

  Material* GetMaterial() override;
  void onCreated() override;
  static void describe(ClassOf<UILabelExt>& c);

 protected:
  void adjust(TextSettings& settings) const override;
  void print(TextSettings settings, const std::u16string& text, TextVertices out) override;
  size_t addEffects(TextEffects& effects) override;
  WrapOptions::Breaks lineBreaks() const override;

 private:
  Ref<Material> mMaterial;  // instead of the font's
  bool mKeepCharCount = true;
  bool mTextChange = false, mLockTextChange = false;

  // Templates may hold them; nothing is drawn by them.
  bool mEffectOuterglow = false;
  Color mEffectOuterglowColor = Color::black();
  float mEffectOuterglowSize = 1, mEffectOuterglowBlurry = 0;
};

}  // namespace client
