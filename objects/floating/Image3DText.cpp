/*
 * Makes quads from texts and keeps them in step with the font's texture. SetText merely marks a
 * text as new. The manager's Update drops destroyed texts, makes the glyphs that are new, resized
 * or void, and gathers quads at the pixels that the panels have set. Glyphs carry uvs into the
 * texture, so a rebuild by the font calls for those of all texts anew.
 */
#include "objects/floating/Image3DText.h"

#include <algorithm>
#include <utility>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/PictureScale.h"
#include "platform/base/text.h"
#include "resources/types/CustomFontManager.h"

namespace client {

// --- A text

void Image3DText::SetText(std::string_view sText, int32_t iFSize, FontStyle fStyle) {
  mText = toUtf16(sText);
  mFontSize = std::clamp(iFSize, 1, kLargestFont);
  mfontStyle = fStyle;
  m_isNew = true;
}

std::string Image3DText::GetText() const { return toUtf8(mText); }

void Image3DText::SetEffectStyle(eEffect effect, Vec2 distance, Color col) {
  // A refused effect leaves the former style, distance and colour as they were.
  if (effect != eEffect::eNone && effect != eEffect::eOutline)
    return LDebug::Warning("Image3DText::不支持的效果(只支持描边eOutline)");
  mEffectStyle = effect;
  mEffectDistance = distance;
  mEffectColor = col;
}

// In the picture's own pixels, so that it is sharp in a finer one, too.
int32_t Image3DText::DrawnSize() const {
  // A size of 16 at 1.5 pixels per unit is drawn at 24.
  return std::clamp(roundHalfEven(float(mFontSize) * pixelsPerUnit()), 1, kLargestFont);
}

void Image3DText::CreateAllImage(Font& font) {
  // Tells whether SetText caused this, so that missing glyphs are reported then and not again at
  // each rebuild.
  const bool isFirstTime = std::exchange(m_isNew, false);
  m_drawnSize = DrawnSize();
  // Must come before the glyphs are read. It may rebuild the texture, which voids the glyphs of
  // other texts.
  font.requestCharacters(mText, m_drawnSize, mfontStyle);
  mcharInfos.clear();
  for (size_t at = 0; at < mText.size();) {
    const char32_t character = nextCodePoint(mText, at);
    if (isInvisible(character)) continue;
    CharacterInfo glyph;
    if (font.characterInfo(character, glyph, m_drawnSize, mfontStyle)) {
      // Back to the text's own size: 16 drawn at 24 is scaled by 2/3. A font that isn't dynamic
      // keeps its measures.
      const float scale = font.dynamic() ? float(mFontSize) / float(m_drawnSize) : 1;
      for (float* length : {&glyph.minX, &glyph.maxX, &glyph.minY, &glyph.maxY, &glyph.advance}) *length *= scale;
      mcharInfos.push_back(glyph);
    } else if (isFirstTime) {
      LDebug::Error("没有拿到字体信息");
    }
  }
}

static void addGlyph(UICombineWordList& words, const CharacterInfo& glyph, Vec2 pen, const Color& color) {
  const Vec2 low = PixelToDevice(pen + Vec2(glyph.minX, glyph.minY)),
             high = PixelToDevice(pen + Vec2(glyph.maxX, glyph.maxY));
  words.AddData({Vec4(low.x, high.y, glyph.uvTopLeft), Vec4(low, glyph.uvBottomLeft),
                 Vec4(high.x, low.y, glyph.uvBottomRight), Vec4(high, glyph.uvTopRight)},
                {color.r, color.g, color.b, color.a});
}

void Image3DText::CollectData(UICombineWordList& words) const {
  std::optional<Vec2> pen = anchor();
  if (!pen) return;
  for (const CharacterInfo& glyph : mcharInfos) {
    // Four shifted copies go in before the glyph itself, so an outlined glyph takes five quads.
    if (mEffectStyle == eEffect::eOutline)
      for (const Vec2& side : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, -1), Vec2(1, 1)})
        addGlyph(words, glyph, *pen + side * mEffectDistance, mEffectColor);
    addGlyph(words, glyph, *pen, TextColor);
    pen->x += float(SpacingX) + glyph.advance;
  }
}

void Image3DText::describe(ClassOf<Image3DText>& c) {
  c.name("Image3DText").base<Image3DElement>();
  FOR_SCRIPTS(TextColor, SpacingX, SetText, GetText, SetEffectStyle, Width, Height);
}

// --- All of them

Image3DTextManager::Image3DTextManager() {
  Font::textureRebuilt().add(bind<&Image3DTextManager::OnTextureRebuilt>(this));
}

Image3DTextManager::~Image3DTextManager() {
  Font::textureRebuilt().remove(bind<&Image3DTextManager::OnTextureRebuilt>(this));
  // The name is kept only for a font that this manager loaded, so one given to SetFont isn't
  // unloaded here.
  if (!mFontName.empty() && CustomFontManager::Inst()) CustomFontManager::Inst()->UnloadFontByFontName(mFontName);
}

void Image3DTextManager::SetFont(Font* font) {
  if (mFont || !font) return;
  mFont = font;
  m_wasRebuilt = true;
}

void Image3DTextManager::SetFontName(const std::string& sFontName) {
  CustomFontManager& fonts = *CustomFontManager::Inst();
  SetFont(fonts.GetFontByFontName(sFontName, 0));
  // The font may not be there yet; Update asks for it by this name until it is.
  if (!mFont && fonts.LoadFontByFontName(sFontName, {})) mFontName = sFontName;
}

// Whoever has made the texture anew may come after this frame's Update, so the glyphs are drawn anew at once.
void Image3DTextManager::OnTextureRebuilt(Font& font) {
  if (&font != mFont.get()) return;
  m_wasRebuilt = true;
  // While glyphs are being made the flag is enough, as CreateGlyphs looks at it after each round.
  // Update would start a second CreateGlyphs inside the first.
  if (!m_isCreating) Update();
}

void Image3DTextManager::CreateGlyphs() {
  m_isCreating = true;
  // One text's glyphs may void those of the texts before it. What is void after three rounds waits for the next
  // frame.
  for (int round = 0; round == 0 || (round < 3 && m_wasRebuilt); ++round) {
    // Cleared before the texts are gone through, so that a rebuild caused by one of them is seen
    // after the round and the next one takes them all.
    const bool ofAll = std::exchange(m_wasRebuilt, false);
    for (const auto& text : mListText)
      if (ofAll || text->m_isNew || text->m_drawnSize != text->DrawnSize()) text->CreateAllImage(*mFont);
  }
  m_isCreating = false;
}

void Image3DTextManager::Update() {
  std::erase_if(mListText, [](const auto& text) { return text->m_isDestroyed; });
  if (!mFont && !mFontName.empty()) SetFont(CustomFontManager::Inst()->GetFontByFontName(mFontName, 0));
  if (!mFont) {
    mUICombineWordList = {};  // of a font that was unloaded
    return;
  }
  CreateGlyphs();
  // Read after CreateGlyphs, during which the font may have rebuilt its texture.
  mUICombineWordList.SetTexture(mFont->material().mainTexture());
  mUICombineWordList.Clear();
  for (const auto& text : mListText) text->CollectData(mUICombineWordList);
  mUICombineWordList.Update();
}

}  // namespace client
