// UIAtlas: one texture cut into named pictures, and the material that draws them.
//
//   if (std::shared_ptr<UISpriteData> coin = atlas.GetSprite("coin")) ...
//
// An atlas with a replacement answers through it, so that all its users draw from another sheet.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"
#include "ui/sprites/UISpriteData.h"

namespace platform {
class Material;
class Texture;
}  // namespace platform

namespace client {

// A picture as old atlases stored it; the paddings are shares of its size.
struct UIAtlasSprite {
  std::string name = "Corva Bug";
  Rect outer{0, 0, 1, 1}, inner{0, 0, 1, 1};
  bool rotated = false;
  float paddingLeft = 0, paddingRight = 0, paddingTop = 0, paddingBottom = 0;

  bool hasPadding() const { return paddingLeft != 0 || paddingRight != 0 || paddingTop != 0 || paddingBottom != 0; }
  static void describe(ClassOf<UIAtlasSprite>& c);
};

class UIAtlas : public StreamDataBehaviour {
 public:
  using SpriteList = std::vector<std::shared_ptr<UISpriteData>>;

  int32_t nMatId = -1;
  // Old records, in pixels or texture coordinates; they become the sprite list at its first use.
  std::vector<UIAtlasSprite> sprites;
  eCoordinates mCoordinates = eCoordinates::ePixels;

  // --- The sheet. Setters have its users drawn anew.

  Material* spriteMaterial() const;
  void setSpriteMaterial(Material* material);
  Texture* texture() const;
  // The colours of the texture hold their alpha already.
  bool premultipliedAlpha() const;
  // Units of a widget for one pixel of the sheet, within 0.25..4.
  float pixelSize() const { return last().mPixelSize; }
  void setPixelSize(float size);

  // --- Its pictures

  SpriteList& spriteList();
  void setSpriteList(SpriteList list);
  // None for an unknown name.
  std::shared_ptr<UISpriteData> GetSprite(const std::string& name);
  // That name when a picture has it, else the name of any picture that begins so.
  std::optional<std::string> GetRandomSprite(const std::string& startsWith);
  // The names that hold all words of `match`, in any case; a name that equals it comes alone.
  std::vector<std::string> GetListOfSprites(std::string_view match = {});
  std::vector<std::string> GetListOfSpritesMatch(std::string_view match) { return GetListOfSprites(match); }
  void SortAlphabetically();
  // To be called after pictures were renamed or exchanged.
  void MarkSpriteListAsChanged();
  // Turns the old records into the sprite list, if that is still empty.
  bool Upgrade();

  // --- Replacement

  UIAtlas* replacement() const { return mReplacement.get(); }
  // Itself counts as none. One that is replaced by this atlas loses that; a longer cycle is logged and refused.
  void setReplacement(UIAtlas* replacement);
  // Whether that is this atlas or one that answers for it.
  bool References(const UIAtlas* atlas) const;
  static bool CheckIfRelated(const UIAtlas* a, const UIAtlas* b);
  // Has every sprite, font and label that uses it drawn anew. Searches the whole scene.
  void MarkAsChanged();

  static void describe(ClassOf<UIAtlas>& c);

 private:
  // The end of the chain of replacements.
  const UIAtlas& last() const;
  UIAtlas& last() { return const_cast<UIAtlas&>(std::as_const(*this).last()); }

  Ref<Material> material;
  SpriteList mSprites;
  float mPixelSize = 1;
  Ref<UIAtlas> mReplacement;
  mutable std::optional<bool> mPMA;
  std::unordered_map<std::string, size_t> mSpriteIndices;
  size_t mSpriteIndicesCount = 0;  // of the list when the indices were made
};

}  // namespace client
