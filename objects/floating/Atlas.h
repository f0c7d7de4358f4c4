// Atlas: the sprites of which floating numbers and the panels over figures are made, by key: one set for those that
// are blended, one for the others.
#pragma once

#include <span>
#include <unordered_map>

#include "core/Platform.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/math.h"

namespace client {

class UISpriteData;

struct AtlasInfo {
  int32_t iIndex = -1;  // its key
  Vec2 size{};          // in pixels
  Vec4 uv{};            // corner and size in the texture, from its top left
  Vec4 border{};        // the pixels that keep their size when it is stretched: left, bottom, right, top

  void SetInfo(int32_t idx, const UISpriteData& data, int32_t texW, int32_t texH);
};

class Atlas {
 public:
  static Atlas& GetInst();

  // Adds them. Of two with one key the first counts, with an error.
  void SetAtlas(std::span<const AtlasInfo> datas, eCombineType eType);
  bool IsEmpty(eCombineType eType) { return !of(eType) || of(eType)->empty(); }
  // nullptr when there is none.
  const AtlasInfo* GetAtlasInfo(int32_t idx, eCombineType eType);
  // The same, with an error when there is none.
  const AtlasInfo* Require(int32_t idx, eCombineType eType);

 private:
  using Sprites = std::unordered_map<int32_t, AtlasInfo>;
  Sprites* of(eCombineType eType);
  Sprites m_dicTransInfo, m_dicUnTransInfo;
};

}  // namespace client
