/*
 * Answers for a font that prints from a bitmap, from a dynamic font, or through another font set
 * as its replacement. What goes through last() works on the end of that chain, so a change made on
 * a replaced font lands in the one that is really used. MarkAsChanged then drops the sprites found
 * along the chain and makes related labels take their font anew. The sprite and the answers about
 * the shader are worked out at the first question and kept. A stream gives only ids for the atlas
 * and the dynamic font, which ConstructRefResource later turns into objects.
 */
#include "ui/text/fonts/UIFont.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/config/Enumerations.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/base/text.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/text/font.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/find.h"
#include "platform/registry/registry.h"
#include "resources/Resource.h"
#include "ui/base/PlumeMath.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/text/TextWidget.h"
#include "ui/text/fonts/BMFont.h"
#include "ui/text/fonts/BMSymbol.h"

namespace client {
namespace {

// Of replacements. Templates can hold a circle, and streams any depth.
constexpr int kLongestChain = 16;

// Collects what is read, so that a stream that fails leaves the font's own fields as they were.
// The glyphs are the exception: they go straight into the BMFont that is passed in.
struct FontRecord {
  Rect uvRect;
  int32_t atlasId = -1, size = 16, fontId = -1;
  std::vector<std::shared_ptr<BMSymbol>> symbols;

  // A nested replacement has to be read although it isn't used, because the symbols and sizes come
  // after it. Sixteen, one inside the other, are accepted; a further one fails the whole read.
  bool read(KerrowStream& stream, BMFont& glyphs, int depth = 0) {
    uvRect = stream.ReadRect();
    if (!glyphs.UnSerializable(stream)) return false;
    atlasId = stream.ReadInt();
    // A replacement in the stream belongs to no object, so nothing is ever asked of it.
    if (BMFont unused; stream.ReadBool() && (depth == kLongestChain || !FontRecord().read(stream, unused, depth + 1)))
      return false;
    for (int32_t left = stream.ReadCount(4); left > 0; --left)
      symbols.emplace_back(std::make_shared<BMSymbol>())->UnSerializable(stream);
    size = stream.ReadInt();
    fontId = stream.ReadInt();
    stream.ReadInt();  // reserved
    return !stream.Overrun();
  }
};

// What a script may keep.
std::shared_ptr<BMSymbol> held(const std::vector<std::shared_ptr<BMSymbol>>& symbols, const BMSymbol* symbol) {
  // The symbol has to come from this very list. For a foreign one the search would yield the end,
  // which must not be dereferenced.
  return symbol ? *std::ranges::find(symbols, symbol, &std::shared_ptr<BMSymbol>::get) : nullptr;
}

}  // namespace

// Takes at most 16 steps, so a circle of replacements yields one of its fonts instead of looping
// forever. A font without a replacement is its own last.
UIFont& UIFont::last() const {
  const UIFont* font = this;
  for (int i = 0; i < kLongestChain && font->mReplacement; ++i) font = font->mReplacement.get();
  return const_cast<UIFont&>(*font);
}

// A font references itself. With A replaced by B and B by C, A references C but C doesn't
// reference A. It looks at the font and up to 16 replacements, as far as last() goes.
bool UIFont::References(const UIFont* font) const {
  const UIFont* at = this;
  for (int i = 0; at && i <= kLongestChain; ++i, at = at->replacement())
    if (at == font) return true;
  return false;
}

bool UIFont::CheckIfRelated(const UIFont* a, const UIFont* b) {
  if (!a || !b) return false;
  // Two dynamic fonts with the same first family name count as related even without a replacement
  // between them, so a change of one also refreshes the labels of the other.
  if (a->isDynamic() && b->isDynamic()) {
    const auto &first = a->dynamicFont()->familyNames(), &second = b->dynamicFont()->familyNames();
    if (!first.empty() && !second.empty() && first[0] == second[0]) return true;
  }
  return a->References(b) || b->References(a);
}

void UIFont::setReplacement(UIFont* font) {
  if (font == this) font = nullptr;
  if (mReplacement == font) return;
  // Opens a circle before it closes. If C leads to B and B to A, then giving A the replacement C
  // first takes B's away, which leaves A, C, B. The walk ends because References has just found
  // this font on the way.
  if (font && font->References(this)) {
    UIFont* closing = font;
    while (closing->replacement() != this) closing = closing->replacement();
    closing->setReplacement(nullptr);
  }
  // Called while the old replacement is still in place, so that labels related to it are refreshed
  // too. The call at the end does the same for the new one.
  if (mReplacement) MarkAsChanged();
  mReplacement = font;
  // A replaced font gives up its own material and dynamic font.
  if (font) {
    mMat = nullptr;
    mFont = nullptr;
    mDynamicFont = nullptr;
    mPMA.reset();
  }
  MarkAsChanged();
}

void UIFont::MarkAsChanged() {
  UIFont* font = this;
  for (int i = 0; font && i <= kLongestChain; ++i, font = font->replacement()) font->mSprite = nullptr;
  for (const auto& symbol : symbols())
    if (symbol) symbol->MarkAsChanged();
  // Taking the font away and giving it back lets a label see a change although the font is the
  // same. Labels are compared with the last font of the chain, so those that use any font leading
  // to it are reached.
  for (TextWidget* label : findLoaded<TextWidget>())
    if (UIFont* own = label->bitmapFont(); CheckIfRelated(&last(), own)) {
      label->setBitmapFont(nullptr);
      label->setBitmapFont(own);
    }
}

int32_t UIFont::defaultSize() const {
  return isDynamic() || !bmFont() ? last().mDynamicFontSize : bmFont()->charSize();
}

// --- What it draws with

Material* UIFont::material() const {
  // The atlas comes first, then the dynamic font's own material, and the one set by hand only when
  // there is neither.
  if (UIAtlas* own = atlas()) return own->spriteMaterial();
  return isDynamic() ? &dynamicFont()->material() : last().mMat.get();
}

void UIFont::setMaterial(Material* material) {
  UIFont& font = last();
  if (font.mMat == material) return;
  // The remembered answer belongs to the shader of the former material.
  font.mPMA.reset();
  font.mMat = material;
  font.MarkAsChanged();
}

Texture2D* UIFont::texture() const {
  Material* own = material();
  return own ? as<Texture2D>(own->mainTexture()) : nullptr;
}

// Looks for the word once and keeps the answer in `known`, so each word needs an optional of its
// own.
bool UIFont::shaderNameHas(std::string_view word, std::optional<bool>& known) const {
  if (!known) {
    const Material* own = material();
    known = own && own->shader().name().find(word) != std::string::npos;
  }
  return *known;
}

bool UIFont::premultipliedAlphaShader() const {
  return atlas() ? atlas()->premultipliedAlpha() : shaderNameHas("Premultiplied", last().mPMA);
}

bool UIFont::packedFontShader() const { return !atlas() && shaderNameHas("Packed", last().mPacked); }

// --- As a bitmap font

void UIFont::setTexWidth(int32_t width) {
  if (bmFont()) bmFont()->setTexWidth(width);
}

void UIFont::setTexHeight(int32_t height) {
  if (bmFont()) bmFont()->setTexHeight(height);
}

UIAtlas* UIFont::atlas() const { return last().mAtlas.get(); }

void UIFont::setAtlas(UIAtlas* atlas) {
  UIFont& font = last();
  if (font.mAtlas == atlas) return;
  font.mPMA.reset();
  font.mAtlas = atlas;
  // The material is kept in the font as well, so when the atlas is later taken away, the font
  // still has the last one.
  if (atlas) font.mMat = atlas->spriteMaterial();
  font.MarkAsChanged();
}

void UIFont::setSpriteName(const std::string& name) {
  if (!bmFont() || bmFont()->spriteName() == name) return;
  bmFont()->setSpriteName(name);
  last().MarkAsChanged();
}

const UISpriteData* UIFont::sprite() {
  UIFont& font = last();
  if (font.mSprite || !font.mAtlas || spriteName().empty()) return font.mSprite.get();
  font.mSprite = font.mAtlas->GetSprite(spriteName());
  // Failing the sprite name, a sprite called like the font itself will do.
  if (!font.mSprite) font.mSprite = font.mAtlas->GetSprite(font.name());
  // When neither is found, the name is emptied, and later calls return at the check above instead
  // of searching the atlas each time.
  if (font.mSprite)
    font.UpdateUVRect();
  else
    font.mFont->setSpriteName("");
  for (const auto& symbol : symbols())
    if (symbol) symbol->MarkAsChanged();
  return font.mSprite.get();
}

// The call of sprite() is more than a test: it finds the sprite and has UpdateUVRect set the
// rectangle that is then returned. Without a sprite the whole texture counts.
Rect UIFont::uvRect() { return atlas() && sprite() ? last().mUVRect : Rect{0, 0, 1, 1}; }

void UIFont::setUvRect(const Rect& rect) {
  if (sprite() || last().mUVRect == rect) return;
  last().mUVRect = rect;
  last().MarkAsChanged();
}

void UIFont::UpdateUVRect() {
  const Texture* sheet = mAtlas ? mAtlas->texture() : nullptr;
  if (!sheet || !mSprite) return;
  const UISpriteData& s = *mSprite;
  // Glyph positions refer to the picture with its borders, while the atlas holds it without. A
  // sprite at x 100, 200 wide, with 4 cut off on the left and 6 on the right, stands for a picture
  // at 96 that is 210 wide.
  const Rect whole{float(s.x - s.paddingLeft), float(s.y - s.paddingTop),
                   float(s.paddingLeft + s.width + s.paddingRight), float(s.paddingTop + s.height + s.paddingBottom)};
  mUVRect = PlumeMath::ConvertToTexCoords(whole, sheet->width(), sheet->height());
  // The cut-off borders aren't in the atlas, and other sprites may lie there, so glyphs are cut to
  // what is left: from 4 to 204 in the example. Doing it again with the same borders changes
  // nothing.
  if (s.hasPadding() && mFont)
    mFont->Trim(s.paddingLeft, s.paddingTop, s.paddingLeft + s.width, s.paddingTop + s.height);
}

bool UIFont::UsesSprite(std::string_view name) const {
  const auto shows = [&](const auto& symbol) { return symbol && symbol->spriteName == name; };
  return !name.empty() && (name == spriteName() || std::ranges::any_of(symbols(), shows));
}

// --- Symbols

BMSymbol* UIFont::GetSymbol(std::string_view sequence, bool createIfMissing) {
  // Searches this font's own list and follows no replacement; the methods below that change
  // symbols go through last() first.
  for (const auto& symbol : mSymbols)
    if (symbol && symbol->sequence == sequence) return symbol.get();
  if (!createIfMissing) return nullptr;
  BMSymbol* symbol = mSymbols.emplace_back(std::make_shared<BMSymbol>()).get();
  symbol->sequence = sequence;
  return symbol;
}

const BMSymbol* UIFont::MatchSymbol(std::u16string_view text, size_t offset) const {
  // An offset past the end leaves an empty text, which no symbol matches.
  text.remove_prefix(std::min(offset, text.size()));
  // The first match in the list counts, not the longest: with ":)" listed before ":))", the text
  // ":))" gives ":)". An empty sequence would match everywhere and is passed over. Validate comes
  // last, as it may search the atlas; a symbol whose sprite is missing makes way for later ones.
  for (const auto& symbol : mSymbols)
    if (symbol && symbol->length() > 0 && text.starts_with(symbol->units()) && symbol->Validate(atlas()))
      return symbol.get();
  return nullptr;
}

void UIFont::AddSymbol(const std::string& sequence, const std::string& spriteName) {
  // A sequence that is already there just gets the new sprite. MarkAsChanged has to follow, or a
  // symbol found before would keep its old picture.
  last().GetSymbol(sequence, true)->spriteName = spriteName;
  MarkAsChanged();
}

void UIFont::RemoveSymbol(const std::string& sequence) {
  const BMSymbol* unwanted = last().GetSymbol(sequence);
  // For an unknown sequence `unwanted` is null, and only empty entries of the list are erased.
  std::erase_if(last().mSymbols, [unwanted](const auto& symbol) { return symbol.get() == unwanted; });
  MarkAsChanged();
}

void UIFont::RenameSymbolBefore(const std::string& before, const std::string& after) {
  if (BMSymbol* symbol = last().GetSymbol(before)) symbol->sequence = after;
  MarkAsChanged();
}

// --- As a dynamic font

void UIFont::setDynamicFont(Font* font) {
  if (dynamicFont() == font) return;
  if (isDynamic()) setMaterial(nullptr);
  last().mDynamicFont = font;
  last().MarkAsChanged();
}

void UIFont::setDynamicFontStyle(FontStyle style) {
  // Stores the style and compares it with the former one in one step; labels are refreshed only
  // when it differs.
  if (std::exchange(last().mDynamicFontStyle, style) != style) last().MarkAsChanged();
}

Texture* UIFont::dynamicTexture() const { return isDynamic() ? dynamicFont()->material().mainTexture() : nullptr; }

// --- From a stream

bool UIFont::UnSerializable(KerrowStream& stream) {
  if (!mFont) mFont = std::make_shared<BMFont>();
  FontRecord record;
  if (!record.read(stream, *mFont)) return false;
  mUVRect = record.uvRect;
  nAtlasId = record.atlasId;
  mSymbols = std::move(record.symbols);
  mDynamicFontSize = record.size;
  nFontId = record.fontId;
  return true;
}

// The ids come from this font and the objects go to the target, which may be another one. Its
// fields are set directly, so no labels are refreshed here.
void UIFont::ConstructRefResource(Component* target, const OrderedMap<int32_t, ResourcePtr>& resources) const {
  UIFont* font = as<UIFont>(target);
  if (!font) return;
  const auto instance = [&](int32_t id) {
    if (const ResourcePtr resource = resources.get(id))
      return resource->InstantiateGameObjectAndCombine(eCullLayerDefine::eCL_Default);
    logError("fail to load atlas resource " + std::to_string(id));
    return Value();
  };
  // An id of -1 means that there is none. Any other that the resources lack is logged.
  if (nAtlasId != -1) {
    // An atlas is a component on the object that its resource creates, while a dynamic font is the
    // created instance itself.
    const SceneObject* object = InstanceAs<SceneObject>(instance(nAtlasId));
    font->mAtlas = object ? object->get<UIAtlas>() : nullptr;
    if (font->mAtlas) font->mMat = font->mAtlas->spriteMaterial();
  }
  if (nFontId != -1) font->mDynamicFont = InstanceAs<Font>(instance(nFontId));
}

void UIFont::describe(ClassOf<UIFont>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIFont").base<StreamDataBehaviour>();
  c.save("mMat", &UIFont::mMat).save("mUVRect", &UIFont::mUVRect).save("mFont", &UIFont::mFont);
  c.save("mAtlas", &UIFont::mAtlas).save("nAtlasId", &UIFont::nAtlasId);
  c.save("mReplacement", &UIFont::mReplacement).save("mSymbols", &UIFont::mSymbols);
  c.save("mDynamicFont", &UIFont::mDynamicFont).save("nFontId", &UIFont::nFontId);
  c.save("mDynamicFontSize", &UIFont::mDynamicFontSize).save("mDynamicFontStyle", &UIFont::mDynamicFontStyle);
  c.open("defaultSize", &UIFont::defaultSize, &UIFont::setDefaultSize);
  c.open("material", &UIFont::material, &UIFont::setMaterial);
  c.open("bmFont", &UIFont::bmFont, &UIFont::setBmFont);
  c.open("texWidth", &UIFont::texWidth, &UIFont::setTexWidth);
  c.open("texHeight", &UIFont::texHeight, &UIFont::setTexHeight);
  c.open("atlas", &UIFont::atlas, &UIFont::setAtlas);
  c.open("spriteName", &UIFont::spriteName, &UIFont::setSpriteName);
  c.open("uvRect", &UIFont::uvRect, &UIFont::setUvRect);
  c.open("dynamicFont", &UIFont::dynamicFont, &UIFont::setDynamicFont);
  c.open("dynamicFontStyle", &UIFont::dynamicFontStyle, &UIFont::setDynamicFontStyle);
  c.open("replacement", &UIFont::replacement, &UIFont::setReplacement);
  c.open(
      "sprite", +[](UIFont& font) {
        // Called for the search that it does; the script then gets the shared pointer instead of
        // the bare one.
        font.sprite();
        return std::const_pointer_cast<UISpriteData>(font.last().mSprite);
      });
  c.msg(
      "GetSymbol", +[](UIFont& font, const std::string& sequence, bool createIfMissing) {
        return held(font.mSymbols, font.GetSymbol(sequence, createIfMissing));
      });
  c.msg(
      "MatchSymbol", +[](UIFont& font, const std::string& text, uint32_t offset, uint32_t textLength) {
        // Cut after the conversion, so the offset and the length count UTF-16 units, not bytes.
        return held(font.mSymbols, font.MatchSymbol(toUtf16(text).substr(0, textLength), offset));
      });
  FOR_SCRIPTS(isValid, MarkAsChanged, texture, premultipliedAlphaShader, packedFontShader, UpdateUVRect, UsesSprite,
              symbols, hasSymbols, AddSymbol, RemoveSymbol, RenameSymbolBefore, isDynamic, dynamicTexture, References,
              CheckIfRelated);
}

}  // namespace client
