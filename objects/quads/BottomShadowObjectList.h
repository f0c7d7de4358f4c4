// BottomShadowObjectList: the blobs under figures that have no shadow of their own shape. Up to 100 are seen, in one
// draw, all at the height of the map's floor.
#pragma once

#include <optional>

#include "objects/quads/CombinePlaneObjectListBase.h"
#include "objects/quads/QuadRenderer.h"
#include "resources/Resource.h"

namespace client {

class BottomShadowObjectList final : public CombinePlaneObjectListBase {
 public:
  static constexpr int32_t S_MAX_COUNT_PER_OBJECT = 100;
  BottomShadowObjectList() : CombinePlaneObjectListBase(eCombineType::eCT_Shadow) {}
  ~BottomShadowObjectList() override;

  // The vertex is x and z in the world, and the size along both. The first one has the texture loaded.
  int32_t CreateNewObject(Vec4 vertex) override;
  CombinePlaneInfoBasePool& pool() override { return m_data; }
  // Nothing is drawn before the texture and a map are there.
  void Update() override;

 private:
  void Fresh();

  CombinePlaneInfoLimitPool m_data{S_MAX_COUNT_PER_OBJECT};
  ResourcePtr m_res;
  Value m_texture;
  std::optional<QuadRenderer> m_Shadow;
};

}  // namespace client
