/*
 * Holds the sprites in two maps, one for each combine type that of() knows; for other types it
 * gives nullptr, which SetAtlas reports and GetAtlasInfo answers with nothing. Sprites are added
 * but not removed, and a map keeps its elements in place as it grows, so a pointer from
 * GetAtlasInfo stays valid.
 */
#include "objects/floating/Atlas.h"

#include "core/LDebug.h"
#include "ui/sprites/UISpriteData.h"

namespace client {

void AtlasInfo::SetInfo(int32_t idx, const UISpriteData& data, int32_t texW, int32_t texH) {
  const Vec2 sheet(texW, texH);
  iIndex = idx;
  size = Vec2(data.width, data.height);
  // A sprite of 64 by 32 pixels at (128, 64) in a sheet of 256 by 256 gets (0.5, 0.25, 0.25,
  // 0.125).
  uv = Vec4(Vec2(data.x, data.y) / sheet, size / sheet);
  border = Vec4(data.borderLeft, data.borderBottom, data.borderRight, data.borderTop);
}

Atlas& Atlas::GetInst() {
  static Atlas atlas;
  return atlas;
}

Atlas::Sprites* Atlas::of(eCombineType eType) {
  if (eType == eCombineType::eCT_ImageTrans) return &m_dicTransInfo;
  return eType == eCombineType::eCT_ImageUnTrans ? &m_dicUnTransInfo : nullptr;
}

void Atlas::SetAtlas(std::span<const AtlasInfo> datas, eCombineType eType) {
  Sprites* sprites = of(eType);
  if (!sprites) return LDebug::Error("eCombineType不支持的数据");
  for (const AtlasInfo& sprite : datas)
    if (!sprites->emplace(sprite.iIndex, sprite).second)
      LDebug::Error("two floating sprites have the key ", sprite.iIndex);
}

const AtlasInfo* Atlas::GetAtlasInfo(int32_t idx, eCombineType eType) {
  const Sprites* sprites = of(eType);
  if (!sprites) return nullptr;
  const auto found = sprites->find(idx);
  return found == sprites->end() ? nullptr : &found->second;
}

const AtlasInfo* Atlas::Require(int32_t idx, eCombineType eType) {
  const AtlasInfo* sprite = GetAtlasInfo(idx, eType);
  if (!sprite) LDebug::Error("图集中没有找到对应信息:", idx);
  return sprite;
}

}  // namespace client
