// UIFont: a font for labels. It is a bitmap font cut from a sprite of an atlas or from a material's texture, or wraps a
// dynamic font, or stands for another UIFont, its replacement. Nearly all questions and changes go to the last
// replacement, and every change makes the labels print again.
//
//   "UIFont": {"mAtlas": "@common", "mSymbols": [{"sequence": ":)", "spriteName": "smile"}],
//              "mFont": {"mSize": 32, "mWidth": 256, "mHeight": 32, "mSpriteName": "digits",
//                        "mSaved": [{"index": 48, "width": 20, "height": 32, "advance": 20}, ...]}}
#pragma once

#include <optional>

#include "platform/gfx/text/font.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/text/fonts/BMFont.h"
#include "ui/text/fonts/BMSymbol.h"

namespace client {

class Resource;
class UISpriteData;

class UIFont : public StreamDataBehaviour {
 public:
  // It has glyphs of its own or a dynamic font; the replacement is not asked.
  bool isValid() const { return mDynamicFont || (mFont && mFont->isValid()); }
  int32_t defaultSize() const;
  // Of a dynamic font.
  void setDefaultSize(int32_t size) { last().mDynamicFontSize = size; }
  // Makes all labels of this font and of related ones print again.
  void MarkAsChanged();

  // --- What it draws with

  Material* material() const;
  void setMaterial(Material* material);
  Texture2D* texture() const;
  bool premultipliedAlphaShader() const;
  // Each channel of its texture holds other glyphs.
  bool packedFontShader() const;

  // --- As a bitmap font

  const std::shared_ptr<BMFont>& bmFont() const { return last().mFont; }
  void setBmFont(std::shared_ptr<BMFont> font) { last().mFont = std::move(font); }
  int32_t texWidth() const { return bmFont() ? bmFont()->texWidth() : 1; }
  void setTexWidth(int32_t width);
  int32_t texHeight() const { return bmFont() ? bmFont()->texHeight() : 1; }
  void setTexHeight(int32_t height);
  UIAtlas* atlas() const;
  void setAtlas(UIAtlas* atlas);
  std::string spriteName() const { return bmFont() ? bmFont()->spriteName() : ""; }
  void setSpriteName(const std::string& name);
  // The atlas's sprite of that name, or else of this object's name.
  const UISpriteData* sprite();
  // Where the glyphs' picture lies in the texture: all of it without a sprite.
  Rect uvRect();
  void setUvRect(const Rect& rect);
  // Takes that from the sprite again, and cuts the glyphs to what the atlas has kept of it.
  void UpdateUVRect();
  // As its glyphs' picture or for a symbol.
  bool UsesSprite(std::string_view name) const;

  // --- Symbols

  const std::vector<std::shared_ptr<BMSymbol>>& symbols() const { return last().mSymbols; }
  bool hasSymbols() const { return !symbols().empty(); }
  // Both look only among its own. The match is the first whose sequence stands at the offset and that has its sprite.
  BMSymbol* GetSymbol(std::string_view sequence, bool createIfMissing = false);
  const BMSymbol* MatchSymbol(std::u16string_view text, size_t offset) const;
  void AddSymbol(const std::string& sequence, const std::string& spriteName);
  void RemoveSymbol(const std::string& sequence);
  void RenameSymbolBefore(const std::string& before, const std::string& after);

  // --- As a dynamic font

  bool isDynamic() const { return dynamicFont() != nullptr; }
  Font* dynamicFont() const { return last().mDynamicFont.get(); }
  void setDynamicFont(Font* font);
  FontStyle dynamicFontStyle() const { return last().mDynamicFontStyle; }
  void setDynamicFontStyle(FontStyle style);
  Texture* dynamicTexture() const;

  // --- Standing for another

  UIFont* replacement() const { return mReplacement.get(); }
  // Its own glyphs are dropped. A font that would come round to this one loses the replacement that closes the circle.
  void setReplacement(UIFont* font);
  // The font that answers: the last replacement, or this one.
  UIFont& last() const;
  // It is this font or one of its replacements.
  bool References(const UIFont* font) const;
  // One references the other, or both are dynamic fonts of one family.
  static bool CheckIfRelated(const UIFont* a, const UIFont* b);

  // --- From a stream, where atlas and dynamic font are numbers of resources

  bool UnSerializable(KerrowStream& stream);
  void ConstructRefResource(Component* target, const OrderedMap<int32_t, std::shared_ptr<Resource>>& resources) const;

  static void describe(ClassOf<UIFont>& c);

 private:
  bool shaderNameHas(std::string_view word, std::optional<bool>& known) const;

  Ref<Material> mMat;
  Rect mUVRect{0, 0, 1, 1};
  std::shared_ptr<BMFont> mFont = std::make_shared<BMFont>();
  Ref<UIAtlas> mAtlas;
  Ref<UIFont> mReplacement;
  std::vector<std::shared_ptr<BMSymbol>> mSymbols;
  Ref<Font> mDynamicFont;
  int32_t mDynamicFontSize = 16;
  FontStyle mDynamicFontStyle = FontStyle::Normal;
  int32_t nAtlasId = -1, nFontId = -1;

  std::shared_ptr<const UISpriteData> mSprite;
  mutable std::optional<bool> mPMA, mPacked;
};

}  // namespace client
