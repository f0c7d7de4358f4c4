// Image3DText: a short text on a panel over a figure; its baseline begins at its place. Image3DTextManager has the one
// font of them all, and draws them.
#pragma once

#include <memory>
#include <string>

#include "objects/floating/Image3DElements.h"
#include "objects/quads/UICombineWordList.h"
#include "platform/base/rounding.h"
#include "platform/gfx/text/font.h"
#include "ui/base/UIEnum.h"

namespace client {

class Image3DText final : public Image3DElement {
 public:
  Color TextColor = Color::black();
  int32_t SpacingX = 0;  // pixels after each glyph

  void SetText(std::string_view sText, int32_t iFSize = 16, FontStyle fStyle = FontStyle::Normal);
  std::string GetText() const;
  // None or an outline; another one is refused with a warning.
  void SetEffectStyle(eEffect effect, Vec2 distance, Color col);
  // As if all its glyphs were square.
  int32_t Width() const { return truncate(mEffectDistance.x + float(mText.size()) * float(mFontSize + SpacingX) + 2); }
  int32_t Height() const { return truncate(mEffectDistance.y + float(mFontSize) + 2); }
  void Destroy() override { m_isDestroyed = true; }
  static void describe(ClassOf<Image3DText>& c);

 private:
  friend class Image3DTextManager;
  int32_t DrawnSize() const;
  void CreateAllImage(Font& font);
  void CollectData(UICombineWordList& words) const;

  std::u16string mText;
  static constexpr int32_t kLargestFont = 256;
  int32_t mFontSize = 16, m_drawnSize = 0;
  FontStyle mfontStyle = FontStyle::Normal;
  eEffect mEffectStyle = eEffect::eNone;
  Vec2 mEffectDistance{1};
  Color mEffectColor = Color::black();
  std::vector<CharacterInfo> mcharInfos;
  bool m_isNew = false, m_isDestroyed = false;
};

class Image3DTextManager {
 public:
  Image3DTextManager();
  ~Image3DTextManager();

  // The first font stays; nothing is seen without one. One that is named is loaded if need be.
  void SetFont(Font* font);
  void SetFontName(const std::string& sFontName);
  Font* GetFont() const { return mFont.get(); }

  // It is drawn until it is destroyed.
  std::shared_ptr<Image3DText> CreateImage3DText() { return mListText.emplace_back(std::make_shared<Image3DText>()); }
  // Each frame, after the panels.
  void Update();

 private:
  void OnTextureRebuilt(Font& font);
  void CreateGlyphs();

  Ref<Font> mFont;
  std::string mFontName;  // of the one that it has loaded
  std::vector<std::shared_ptr<Image3DText>> mListText;
  UICombineWordList mUICombineWordList;
  bool m_isCreating = false, m_wasRebuilt = false;
};

}  // namespace client
