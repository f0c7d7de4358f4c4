/*
 * Keeps a sheet of named pictures and finds them by name. An atlas may be replaced by another, so
 * its material, pixel size and pictures are read from last(), the end of the chain of
 * replacements. Pictures in the older format are converted when the list is first asked for and
 * found empty. Lookups go through an index of names, which is checked against the list and rebuilt
 * when they differ. Changes of the sheet reach sprites and fonts through MarkAsChanged, which
 * binds them to their atlas anew.
 */
#include "ui/sprites/UIAtlas.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "platform/base/random.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "ui/base/PlumeHelper.h"
#include "ui/base/PlumeTools.h"
#include "ui/sprites/UISprite.h"
#include "ui/sprites/UISpriteData.h"
#include "ui/text/fonts/UIFont.h"

namespace client {

namespace {

// The setter refuses cycles, but a stored atlas may bring one along.
constexpr int kMostReplacements = 16;

std::shared_ptr<UISpriteData> upgraded(const UIAtlasSprite& old, const Rect& outer, const Rect& inner) {
  auto sprite = std::make_shared<UISpriteData>();
  const auto whole = [](float v) { return roundHalfEven(v); };
  sprite->name = old.name;
  sprite->SetRect(whole(outer.x), whole(outer.y), whole(outer.width), whole(outer.height));
  // The old paddings are shares of the outer size, the new ones pixels.
  sprite->SetPadding(whole(old.paddingLeft * outer.width), whole(old.paddingBottom * outer.height),
                     whole(old.paddingRight * outer.width), whole(old.paddingTop * outer.height));
  // In the order left, bottom, right, top, with y counted from the top. Outer (0, 0, 40, 20) and
  // inner (4, 3, 30, 12) give 4, 5, 6 and 3.
  sprite->SetBorder(whole(inner.x - outer.x), whole(outer.yMax() - inner.yMax()), whole(outer.xMax() - inner.xMax()),
                    whole(inner.y - outer.y));
  return sprite;
}

}  // namespace

// --- The sheet

Material* UIAtlas::spriteMaterial() const { return last().material.get(); }

void UIAtlas::setSpriteMaterial(Material* to) {
  UIAtlas& sheet = last();
  if (!std::exchange(sheet.material, to)) return void(sheet.mPMA = false);
  // What was worked out for the former material no longer holds; premultipliedAlpha finds it anew
  // when next asked.
  sheet.mPMA.reset();
  sheet.MarkAsChanged();
}

Texture* UIAtlas::texture() const {
  const Material* drawnWith = spriteMaterial();
  return drawnWith ? drawnWith->mainTexture() : nullptr;
}

bool UIAtlas::premultipliedAlpha() const {
  const UIAtlas& sheet = last();
  // Worked out once and kept in the last atlas, where those it replaces find it too.
  if (!sheet.mPMA) sheet.mPMA = PlumeHelper::isPremultiplied(sheet.material.get());
  return *sheet.mPMA;
}

void UIAtlas::setPixelSize(float size) {
  // Keeps the size between 0.25 and 4. The comparison is written so that a NaN fails it and
  // becomes 0.25.
  size = size > 0.25f ? std::min(size, 4.0f) : 0.25f;
  if (std::exchange(last().mPixelSize, size) != size) last().MarkAsChanged();
}

// --- Its pictures

UIAtlas::SpriteList& UIAtlas::spriteList() {
  UIAtlas& sheet = last();
  // An empty list is tried again at the next call, so an atlas that gets its material later is
  // still converted.
  if (sheet.mSprites.empty()) sheet.Upgrade();
  return sheet.mSprites;
}

void UIAtlas::setSpriteList(SpriteList list) {
  last().mSprites = std::move(list);
  last().MarkSpriteListAsChanged();
}

// Acts on this atlas and not on last(), so callers go to the sheet first. If a name occurs twice,
// the later picture gets the index.
void UIAtlas::MarkSpriteListAsChanged() {
  mSpriteIndices.clear();
  for (size_t i = 0; i < mSprites.size(); ++i)
    if (mSprites[i] && !mSprites[i]->name.empty()) mSpriteIndices[mSprites[i]->name] = i;
  // Counts null and nameless entries too, because GetSprite compares it with the size of the list.
  mSpriteIndicesCount = mSprites.size();
}

std::shared_ptr<UISpriteData> UIAtlas::GetSprite(const std::string& name) {
  if (name.empty()) return nullptr;
  UIAtlas& sheet = last();
  const SpriteList& list = spriteList();
  // Also keeps the index within bounds: after the list has shrunk, an old position could lie
  // beyond its end.
  if (sheet.mSpriteIndicesCount != list.size()) sheet.MarkSpriteListAsChanged();
  const auto isIt = [&](const std::shared_ptr<UISpriteData>& sprite) { return sprite && sprite->name == name; };
  if (const auto known = sheet.mSpriteIndices.find(name); known != sheet.mSpriteIndices.end())
    if (isIt(list[known->second])) return list[known->second];

  // The list may have been changed behind the atlas's back.
  const auto found = std::ranges::find_if(list, isIt);
  if (found == list.end()) return nullptr;
  sheet.MarkSpriteListAsChanged();
  return *found;
}

std::optional<std::string> UIAtlas::GetRandomSprite(const std::string& startsWith) {
  // A full name wins over names that merely begin with it. An empty one finds no picture here and
  // then fits all names.
  if (GetSprite(startsWith)) return startsWith;
  std::vector<std::string> names = GetListOfSprites();
  std::erase_if(names, [&](const std::string& name) { return !name.starts_with(startsWith); });
  if (names.empty()) return std::nullopt;
  return names[size_t(randomInt(0, int32_t(names.size())))];
}

std::vector<std::string> UIAtlas::GetListOfSprites(std::string_view match) {
  const std::vector<std::string> keywords = split(toLower(match), " ", Empty::Drop);
  std::vector<std::string> names;
  for (const std::shared_ptr<UISpriteData>& sprite : spriteList()) {
    if (!sprite || sprite->name.empty()) continue;
    // A name equal to the whole text is the sole result, even if others were already gathered.
    if (equalsIgnoringCase(sprite->name, match)) return {sprite->name};
    const std::string lower = keywords.empty() ? "" : toLower(sprite->name);
    // The words may stand in any order: "btn red" finds "Red_Btn_Big". Without words every named
    // picture fits.
    if (std::ranges::all_of(keywords, [&](const std::string& word) { return lower.find(word) != std::string::npos; }))
      names.push_back(sprite->name);
  }
  return names;
}

void UIAtlas::SortAlphabetically() {
  // Null entries sort as empty names. Positions change, so the index has to be rebuilt afterwards.
  std::ranges::stable_sort(mSprites, NameLess(), [](const std::shared_ptr<UISpriteData>& sprite) {
    return sprite ? std::string_view(sprite->name) : std::string_view();
  });
  MarkSpriteListAsChanged();
}

bool UIAtlas::Upgrade() {
  UIAtlas& sheet = last();
  // Needs a material, since its texture gives the size for turning texture coordinates into
  // pixels. Pictures in the new format are left as they are.
  if (!sheet.mSprites.empty() || sheet.sprites.empty() || !sheet.material) return false;
  const Texture* picture = texture();
  const auto inPixels = [&](const Rect& rect) {
    if (sheet.mCoordinates != eCoordinates::eTexCoords) return rect;
    return PlumeMath::ConvertToPixels(rect, picture ? picture->width() : 512, picture ? picture->height() : 512, true);
  };
  // The exchange empties the old list, so its pictures are converted once.
  for (const UIAtlasSprite& old : std::exchange(sheet.sprites, {}))
    sheet.mSprites.push_back(upgraded(old, inPixels(old.outer), inPixels(old.inner)));
  return true;
}

// --- Replacement

const UIAtlas& UIAtlas::last() const {
  const UIAtlas* atlas = this;
  // After more than 16 steps the chain is taken for a circle, and the atlas stands for itself
  // instead of looping without end.
  for (int steps = 0; atlas->mReplacement; atlas = atlas->mReplacement.get())
    if (++steps > kMostReplacements) return *this;
  return *atlas;
}

bool UIAtlas::References(const UIAtlas* atlas) const {
  // The search starts with the atlas itself, so an atlas references itself.
  const UIAtlas* link = this;
  for (int steps = 0; link && steps <= kMostReplacements; ++steps, link = link->replacement())
    if (link == atlas) return true;
  return false;
}

bool UIAtlas::CheckIfRelated(const UIAtlas* a, const UIAtlas* b) {
  return a && b && (a->References(b) || b->References(a));
}

void UIAtlas::setReplacement(UIAtlas* rep) {
  if (rep == this) rep = nullptr;
  if (mReplacement == rep) return;
  // Two atlases may swap their roles: the direct link back is cut first. A longer circle is
  // refused below, and the atlas keeps what it had.
  if (rep && rep->mReplacement == this) rep->setReplacement(nullptr);
  if (rep && rep->References(this)) return LDebug::Error("atlases would replace each other in a circle: ", name());
  mReplacement = rep;
  // A replaced atlas draws with the material at the end of the chain and gives up its own.
  if (rep) material = nullptr;
  // Comes after the new link is set, because last() must already lead to the new sheet when its
  // users are sought.
  MarkAsChanged();
}

void UIAtlas::MarkAsChanged() {
  // All that draw from the same sheet in the end.
  const auto concerned = [&sheet = last()](const UIAtlas* atlas) { return atlas && &atlas->last() == &sheet; };
  const auto bindAnew = [&](auto* user) {
    UIAtlas* atlas = user->atlas();
    if (!concerned(atlas)) return;
    // Going through null makes the second call a real change, though the atlas is the same as
    // before.
    user->setAtlas(nullptr);
    user->setAtlas(atlas);
  };
  std::ranges::for_each(findLoaded<UISprite>(), bindAnew);
  std::ranges::for_each(findLoaded<UIFont>(), bindAnew);  // they tell their labels
}

void UIAtlasSprite::describe(ClassOf<UIAtlasSprite>& c) {
  using S = UIAtlasSprite;
  c.name("Varnel.CommonSystem.UICommon.UI.UIAtlasSprite");
  c.open("name", &S::name).open("outer", &S::outer).open("inner", &S::inner).open("rotated", &S::rotated);
  c.open("paddingLeft", &S::paddingLeft).open("paddingRight", &S::paddingRight);
  c.open("paddingTop", &S::paddingTop).open("paddingBottom", &S::paddingBottom).msg("hasPadding", &S::hasPadding);
}

void UIAtlas::describe(ClassOf<UIAtlas>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.UIAtlas").base<StreamDataBehaviour>();
  c.save("material", &UIAtlas::material).open("nMatId", &UIAtlas::nMatId).save("mSprites", &UIAtlas::mSprites);
  c.save("mPixelSize", &UIAtlas::mPixelSize).save("mReplacement", &UIAtlas::mReplacement);
  c.open("mCoordinates", &UIAtlas::mCoordinates).open("sprites", &UIAtlas::sprites);
  // These go through the setters, so a write from outside also gets the limits, the check for
  // circles and the new binding.
  c.open("spriteMaterial", &UIAtlas::spriteMaterial, &UIAtlas::setSpriteMaterial);
  c.open("pixelSize", &UIAtlas::pixelSize, &UIAtlas::setPixelSize);
  c.open("replacement", &UIAtlas::replacement, &UIAtlas::setReplacement);
  c.msg("MarkAsChanged", &UIAtlas::MarkAsChanged);
  c.open("spriteList", &UIAtlas::spriteList, &UIAtlas::setSpriteList);
  FOR_SCRIPTS(texture, premultipliedAlpha, GetSprite, GetRandomSprite, GetListOfSprites, GetListOfSpritesMatch,
              SortAlphabetically, MarkSpriteListAsChanged, Upgrade, References, CheckIfRelated);
}

}  // namespace client
