// UICombineSpriteList: the sprites of one atlas that a frame shows on the screen, 80 a draw.
//
//   sprites.Clear();
//   sprites.Add(*sprites.GetAtlasInfo(key), corner, size, colour);   // for each
//   sprites.Update();
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "objects/quads/QuadRenderer.h"

namespace client {

class ScreenCombineQuad;

// One sprite, under the key by which scripts name it.
struct AtlasInfo {
  int32_t iIndex = -1;
  Vec2 size{};  // in pixels
  Vec4 uv{};    // corner and size in the texture, from its top left
};

class UICombineSpriteList {
 public:
  static constexpr int32_t S_MAX_COUNT_PER_TRANS_OBJECT = 80;
  ~UICombineSpriteList();

  // The material is the atlas's; only its textures are used.
  void SetAtlas(std::span<const AtlasInfo> sprites, Material* material);
  // nullptr when there is none.
  const AtlasInfo* GetAtlasInfo(int32_t key) const;

  void Clear() { m_count = 0; }
  // Pixels from the bottom left of the screen.
  void Add(const AtlasInfo& sprite, Vec2 corner, Vec2 size, Vec4 color);
  // Has those drawn that were added since Clear.
  void Update();

 private:
  struct UICombineSprite {
    std::shared_ptr<ScreenCombineQuad> geometry;
    std::unique_ptr<QuadRenderer> renderer;
  };
  void addObject();
  void dropObjects();

  std::unordered_map<int32_t, AtlasInfo> m_atlas;
  Ref<Material> mMaterial;
  std::vector<UICombineSprite> mList;  // as many as the busiest frame needed
  int32_t m_count = 0;
};

}  // namespace client
