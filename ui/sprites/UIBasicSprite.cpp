/*
 * Turns a widget's state into vertices. FillRange gathers area, borders, colours and flip into one
 * SpriteFillJob, lets the sprite type choose how that job fills the geometry, then adds flow
 * colours where they apply and calls the post-fill listeners. Setters built on change() raise
 * mChanged when a value differs, and the new value shows at the next fill. The measuring helpers
 * read the same state: minLength and takePictureSize give even lengths, and paddedDimensions
 * shrinks the widget's rectangle by margins and draw region. Rectangles and borders in a Vec4 run
 * left, bottom, right, top.
 */
#include "ui/sprites/UIBasicSprite.h"

#include <algorithm>

#include "core/Classes.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/base/geometry.h"
#include "platform/base/math.h"
#include "platform/base/rounding.h"
#include "platform/gfx/texture/texture.h"
#include "ui/base/PlumeTools.h"
#include "ui/language/ImageLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/sprites/SpriteFills.h"

namespace client {

namespace {

// Rounds up, so 7 becomes 8 and 8 stays.
int32_t madeEven(int32_t length) { return length + (length & 1); }

Color times(const Color& a, const Color& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

}  // namespace

// Whatever is not above 0, NaN included, is stored as 0.
void UIBasicSprite::setFillAmount(float amount) { change(mFillAmount, amount > 0 ? std::min(amount, 1.0f) : 0); }

// --- Flowing light

void UIBasicSprite::setIconEquipName(const std::string& name) {
  // Another name gives up custom colours, so that addFlowColors looks up those of the name at the
  // next fill. The same name again leaves them in force.
  if (name != mIconEquipName) mbUseCustomFlowColor = false;
  change(mIconEquipName, name);
}

// Emptying the name lets a later setIconEquipName with the former name count as a change, which
// brings its colours back.
void UIBasicSprite::SetIconFlowColor(int32_t c1, int32_t c2, int32_t c3) {
  mbUseCustomFlowColor = true;
  mIconEquipName.clear();
  change(mIconFlowColor1, c1);
  change(mIconFlowColor2, c2);
  change(mIconFlowColor3, c3);
}

void UIBasicSprite::SetIconFlowColor(int32_t r1, int32_t g1, int32_t b1, int32_t r2, int32_t g2, int32_t b2, int32_t r3,
                                     int32_t g3, int32_t b3) {
  // Nothing is clamped, so each part must lie within 0..255: 255, 128, 0 gives 0xFF8000, but a
  // green of 256 would add 1 to red.
  const auto packed = [](int32_t r, int32_t g, int32_t b) { return r * 65536 + g * 256 + b; };
  SetIconFlowColor(packed(r1, g1, b1), packed(r2, g2, b2), packed(r3, g3, b3));
}

// The flag is lowered after the call because SetIconFlowColor raises it. mChanged is set here
// since colours that were 0 already would mark no change, even if a name was dropped.
void UIBasicSprite::ClearIconFlowEffect() {
  SetIconFlowColor(0, 0, 0);
  mbUseCustomFlowColor = false;
  mChanged = true;
}

// A name is looked up at each fill and its colours overwrite the stored ones; custom colours, or
// an empty name, leave them alone. One entry is added per vertex, clockwise from the bottom left.
void UIBasicSprite::addFlowColors(UIGeometry& filled) {
  if (!mbUseCustomFlowColor && !mIconEquipName.empty()) {
    ModelColorData colors;
    ModelColorDataCollector::GetModelColorData(mIconEquipName, colors);
    mIconFlowColor1 = colors.flowCol1;
    mIconFlowColor2 = colors.flowCol2;
    mIconFlowColor3 = colors.flowCol3;
  }
  // The first number tells the shader the corner: 2 is right, 1 is up.
  for (int corner : {0, 1, 3, 2})
    filled.innerUVs.emplace_back(corner, mIconFlowColor1, mIconFlowColor2, mIconFlowColor3);
}

// --- The picture

int32_t UIBasicSprite::minLength(int axis, int32_t padding) {
  if (mType != eUISpriteType::eSliced && mType != eUISpriteType::eAdvanced) return 2;
  const Vec4 border = GetBorder() * GetPixelSize();
  // Axis 0 sums left and right, axis 1 bottom and top. Borders of 10 and 11 at pixel size 1 make
  // 21, so the least length is 22.
  return std::max(2, madeEven(roundHalfEven(border[axis] + border[axis + 2]) + padding));
}

Vec4 UIBasicSprite::paddedDimensions(Vec2 pictureSize, Vec4 padding, Vec4 border) const {
  Vec4 r = localRect();
  if (mType != eUISpriteType::eTiled) {
    Vec2 scale(1.0f);
    if (pictureSize.x >= 1 && pictureSize.y >= 1 && showsWholePicture()) {
      // Of a single pixel nothing would be left.
      const auto odd = [](float length) { return length >= 2 ? float(roundHalfEven(length) & 1) : 0.0f; };
      // A picture 31 pixels wide gets a widget of 32 from takePictureSize. The extra pixel, scaled
      // by 32 / 31, takes 1.03 units off the right and leaves 30.97, so the picture keeps nearly
      // its own size.
      padding += Vec4(0, 0, odd(pictureSize.x), odd(pictureSize.y));
      scale = Vec2(mWidth, mHeight) / pictureSize;
    }
    // Swapped after the odd pixel was added, so that it changes sides together with the margins.
    if (SpriteFillJob::flipsX(mFlip)) std::swap(padding.x, padding.z);
    if (SpriteFillJob::flipsY(mFlip)) std::swap(padding.y, padding.w);
    r += padding * Vec4(scale, -scale);
  }
  const Vec4 d = mDrawRegion;
  if (d == Vec4(0, 0, 1, 1)) return r;
  // Each edge travels over the length less the borders, so even an empty region leaves room for
  // them. With a length of 100 and borders of 10 and 10, a region from 0.5 to 0.5 gives 40 to 60.
  const float across = border.x + border.z, up = border.y + border.w;
  return {lerp(r.x, r.z - across, d.x), lerp(r.y, r.w - up, d.y), lerp(r.x + across, r.z, d.z),
          lerp(r.y + up, r.w, d.w)};
}

void UIBasicSprite::takePictureSize(Vec2 size) {
  // Sliced, advanced and mirrored sprites pass only while they have no borders, as those are made
  // to be stretched.
  if (mType == eUISpriteType::eTiled || !GetMainTexture() || (!showsWholePicture() && hasBorder())) return;
  setWidth(madeEven(roundHalfEven(size.x)));
  setHeight(madeEven(roundHalfEven(size.y)));
}

Vec4 UIBasicSprite::drawingUVs() const { return SpriteFillJob::flipped(mOuterUV, mFlip); }

Color UIBasicSprite::drawingColor() {
  // The widget's final alpha replaces that of mColor, and must be in place before ApplyPMA uses
  // it.
  const Color color{mColor.r, mColor.g, mColor.b, finalAlpha};
  return GetPremultipliedAlpha() ? PlumeTools::ApplyPMA(color) : color;
}

void UIBasicSprite::FillRange(UIGeometry& filled, const Rect& outer, const Rect& inner) {
  // Kept for drawingUVs, which answers with the rectangle of the latest fill.
  mOuterUV = outer;
  const Texture* texture = GetMainTexture();
  const Color color = drawingColor();
  const float pixelSize = GetPixelSize();
  const SpriteFillJob job{.area = GetDrawingDimensions(),
                          .outer = outer,
                          .inner = inner,
                          .border = GetBorder() * pixelSize,
                          .textureSize = texture ? Vec2(texture->width(), texture->height()) : Vec2(0.0f),
                          .pixelSize = pixelSize,
                          .flip = mFlip,
                          .color = color,
                          .bottomColor = mApplyGradient ? times(color, mGradientBottom) : color,
                          .topColor = mApplyGradient ? times(color, mGradientTop) : color,
                          .addToV = mGrayState ? GrayAddUVVal : 0,
                          .centerType = centerType,
                          .leftType = leftType,
                          .rightType = rightType,
                          .bottomType = bottomType,
                          .topType = topType};

  // The geometry may hold vertices already; the offset marks where this fill begins, for the quad
  // test below and for the listeners.
  const size_t offset = filled.verts.size();
  // clang-format off
  switch (mType) {
    case eUISpriteType::eSimple:       job.simple(filled); break;
    case eUISpriteType::eSliced:       job.sliced(filled); break;
    case eUISpriteType::eTiled:        job.tiled(filled); break;
    case eUISpriteType::eFilled:       job.filled(filled, mFillDirection, mFillAmount, mInvert); break;
    case eUISpriteType::eAdvanced:     job.advanced(filled); break;
    case eUISpriteType::eMirror:       job.mirrored(filled); break;
    case eUISpriteType::eMirrorSliced: job.mirroredSliced(filled); break;
  }
  // clang-format on
  // Light flows over what came out as the one quad of the whole picture.
  const bool isPartial = mType == eUISpriteType::eTiled || mType == eUISpriteType::eFilled;
  // A filled sprite may also come out as four vertices, so the type is tested as well as the
  // count.
  if (isUVScrollWidget && !isPartial && filled.verts.size() == offset + 4) addFlowColors(filled);
  CallOnPostFill(int32_t(offset), filled);
}

void UIBasicSprite::UpdateLocationImg() {
  if (!LanguageSingleton::s_RepleceUIAtlasEnable) return;
  if (ImageLocalizationEx* texts = object().get<ImageLocalizationEx>()) texts->UpdateImg(this);
}

void UIBasicSprite::describe(ClassOf<UIBasicSprite>& c) {
  using S = UIBasicSprite;
  c.name("Varnel.CommonSystem.UICommon.Internal.UIBasicSprite").base<UIWidget>();
  c.save("mType", &S::mType).save("mFlip", &S::mFlip).save("mFillDirection", &S::mFillDirection);
  c.save("mFillAmount", &S::mFillAmount).save("mInvert", &S::mInvert).save("mApplyGradient", &S::mApplyGradient);
  c.save("mGradientTop", &S::mGradientTop).save("mGradientBottom", &S::mGradientBottom);
  c.save("mIconEquipName", &S::mIconEquipName).save("mbUseCustomFlowColor", &S::mbUseCustomFlowColor);
  c.save("mIconFlowColor1", &S::mIconFlowColor1).save("mIconFlowColor2", &S::mIconFlowColor2);
  c.save("mIconFlowColor3", &S::mIconFlowColor3);
  c.open("centerType", &S::centerType).open("leftType", &S::leftType).open("rightType", &S::rightType);
  c.open("bottomType", &S::bottomType).open("topType", &S::topType);

  c.open("SpriteType", &S::SpriteType, &S::setSpriteType).open("flip", &S::flip, &S::setFlip);
  c.open("fillDirection", &S::fillDirection, &S::setFillDirection).open("invert", &S::invert, &S::setInvert);
  c.open("fillAmount", &S::fillAmount, &S::setFillAmount);
  c.open("applyGradient", &S::applyGradient, &S::setApplyGradient);
  c.open("gradientTop", &S::gradientTop, &S::setGradientTop);
  c.open("gradientBottom", &S::gradientBottom, &S::setGradientBottom);
  c.open("IconEquipName", &UIBasicSprite::IconEquipName, &UIBasicSprite::setIconEquipName);
  // The cast picks the overload with three packed colours, since the bare name would be ambiguous.
  c.msg("SetIconFlowColor",
        static_cast<void (UIBasicSprite::*)(int32_t, int32_t, int32_t)>(&UIBasicSprite::SetIconFlowColor));
  FOR_SCRIPTS(GrayAddUVVal, UIPanelCheckAddUVVal, setSpriteType, ClearIconFlowEffect, hasBorder, GetPremultipliedAlpha,
              GetPixelSize, drawingUVs, drawingColor, UpdateLocationImg);
}

}  // namespace client
