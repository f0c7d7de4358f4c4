// UICombineObjectList: images on the screen that stay until they are removed, all from one texture.
//
//   auto icons = std::make_unique<UICombineObjectList>(eCombineType::eCT_ImageTrans);
//   icons->SetTexture(atlas.spriteMaterial());
//   factory.AddCombineObject(std::move(icons));
//   const int32_t id = factory.CreateCombineObject(eCombineType::eCT_ImageTrans, vertex);   // as UICombineSpriteList's
#pragma once

#include "objects/quads/CombinePlaneObjectListBase.h"
#include "objects/quads/UICombineSpriteList.h"

namespace client {

class UICombineObjectList final : public CombinePlaneObjectListBase {
 public:
  // Draws that weren't needed for so many frames are given up.
  static constexpr int32_t S_MAX_COUNT_DESTROY_OBJECT = 500;
  explicit UICombineObjectList(eCombineType type) : CombinePlaneObjectListBase(type), vList(type) {}

  void SetTexture(Material* source) { vList.SetMaterial(source); }
  CombinePlaneInfoBasePool& pool() override { return m_data; }
  void Update() override;

 private:
  CombinePlaneInfoFreePool m_data;
  UICombineSpriteList vList;
  int32_t m_framesSinceTrim = 0, mMaxObject = 0;
};

}  // namespace client
