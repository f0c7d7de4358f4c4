// UIBasicSprite: base of the widgets that draw one rectangle of a texture, and how they fill their area with it.
//
//   cooldown.setSpriteType(eUISpriteType::eFilled);
//   cooldown.setFillDirection(eUISpriteFillDirection::eRadial360);
//   cooldown.setFillAmount(left / whole);
#pragma once

#include <string>

#include "ui/panels/UIWidget.h"

namespace client {

class UIBasicSprite : public UIWidget {
 public:
  // Grey widgets add the first to v; shaders take every v above the second for that mark.
  static constexpr float GrayAddUVVal = 20, UIPanelCheckAddUVVal = 10;

  // --- The fill

  // Sliced sprites only ask whether the centre is visible. MarkAsChanged makes a change seen.
  eAdvancedType centerType = eAdvancedType::eAT_Sliced, leftType = centerType, rightType = centerType,
                bottomType = centerType, topType = centerType;

  eUISpriteType SpriteType() const { return mType; }
  void setSpriteType(eUISpriteType type) { change(mType, type); }
  eUISpriteFlip flip() const { return mFlip; }
  void setFlip(eUISpriteFlip flip) { change(mFlip, flip); }
  // Of filled sprites. The amount is kept within 0..1.
  eUISpriteFillDirection fillDirection() const { return mFillDirection; }
  void setFillDirection(eUISpriteFillDirection direction) { change(mFillDirection, direction); }
  float fillAmount() const { return mFillAmount; }
  void setFillAmount(float amount);
  bool invert() const { return mInvert; }
  void setInvert(bool invert) { change(mInvert, invert); }

  // Simple and sliced sprites multiply their colour by these.
  bool applyGradient() const { return mApplyGradient; }
  void setApplyGradient(bool apply) { change(mApplyGradient, apply); }
  Color gradientTop() const { return mGradientTop; }
  void setGradientTop(const Color& color) { change(mGradientTop, color); }
  Color gradientBottom() const { return mGradientBottom; }
  void setGradientBottom(const Color& color) { change(mGradientBottom, color); }

  // --- The light that flows over icons whose atlas has such a shader: three colours as 0xRRGGBB

  // Takes the colours of that piece of equipment.
  const std::string& IconEquipName() const { return mIconEquipName; }
  void setIconEquipName(const std::string& name);
  void SetIconFlowColor(int32_t c1, int32_t c2, int32_t c3);
  void SetIconFlowColor(int32_t r1, int32_t g1, int32_t b1, int32_t r2, int32_t g2, int32_t b2, int32_t r3, int32_t g3,
                        int32_t b3);
  void ClearIconFlowEffect();

  // --- The picture

  bool hasBorder() { return GetBorder() != Vec4(0.0f); }
  // Sliced sprites are never smaller than their borders.
  int32_t GetMinWidth() override { return minLength(0, 0); }
  int32_t GetMinHeight() override { return minLength(1, 0); }
  virtual bool GetPremultipliedAlpha() { return false; }
  // Units of the widget for one pixel of the picture.
  virtual float GetPixelSize() { return 1; }
  // As last filled: left, bottom, right, top.
  Vec4 drawingUVs() const;
  // What its vertices get.
  Color drawingColor();
  // Lets the localisation component beside it lay the texts of the player's language over its picture.
  void UpdateLocationImg();

  static void describe(ClassOf<UIBasicSprite>& c);

 protected:
  // Fills as its type says and calls the post-fill listeners; takes the picture's texture coordinates, whole and inside
  // its borders.
  void FillRange(UIGeometry& geometry, const Rect& outer, const Rect& inner);
  // The least even length that holds the borders of an axis and so many units more; 2 unless it is sliced.
  int32_t minLength(int axis, int32_t padding);
  // The rectangle that is drawn of a picture of that size whose margins were cut off: they keep their share of a simple
  // or filled sprite, whose odd sizes get one pixel more. `border` keeps its size when the draw region shrinks.
  Vec4 paddedDimensions(Vec2 pictureSize, Vec4 padding, Vec4 border) const;
  // Takes the size of a picture, made even, unless its type stretches or repeats a part of it.
  void takePictureSize(Vec2 size);
  void _OnDepthChanged() override { UpdateLocationImg(); }  // the texts lie above it
  bool showsWholePicture() const { return mType == eUISpriteType::eSimple || mType == eUISpriteType::eFilled; }

  template <class T>
  void change(T& field, const T& value) {
    if (field == value) return;
    field = value;
    mChanged = true;
  }

  eUISpriteType mType = eUISpriteType::eSimple;
  eUISpriteFlip mFlip = eUISpriteFlip::eNothing;

 private:
  void addFlowColors(UIGeometry& geometry);

  eUISpriteFillDirection mFillDirection = eUISpriteFillDirection::eRadial360;
  float mFillAmount = 1;
  bool mInvert = false, mApplyGradient = false, mbUseCustomFlowColor = false;
  Color mGradientTop = Color::white(), mGradientBottom{0.7f, 0.7f, 0.7f, 1};
  int32_t mIconFlowColor1 = 0, mIconFlowColor2 = 0, mIconFlowColor3 = 0;
  std::string mIconEquipName;
  Rect mOuterUV;
};

}  // namespace client
