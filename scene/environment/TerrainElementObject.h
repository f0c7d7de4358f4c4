// TerrainElementObject: one thing on a 2D map that may have a flat collider: a bush to hide in, a patch of fog.
// TerrainElementManagerSingleton makes and ends them.
#pragma once

#include "core/config/Enumerations.h"
#include "objects/engine/ObjectCallbacks.h"
#include "scene/environment/TerrainElementResource.h"

namespace platform {
template <class T>
class ClassOf;
class Collider2D;
class Texture;
}  // namespace platform

namespace client {

struct ColliderShapeBase;
class ObjectWrapper;

struct TerrainElementRuntimeConfig {
  int32_t m_TerrainElementId = 0;
  eWorldType m_eWorldType = eWorldType::eTrueWorld;
  eCullLayerDefine m_CullLayer = eCullLayerDefine::eCL_Default;
  bool m_bInitShow = true, m_bActive = true;
  Vec3 m_vPosition;
  float m_fDir = 0;
  int32_t m_iSortOrder = 0;
  OnCreated m_OnCreatedCallback;
};

class TerrainElementObject {
 public:
  // It has no engine object when its resource doesn't exist, and does nothing then.
  TerrainElementObject(uint32_t handle, const TerrainElementData& data, const TerrainElementRuntimeConfig& config);
  ~TerrainElementObject();
  // Ends its engine object; from then on it does nothing.
  void Destroy();

  uint32_t GetHandle() const { return m_Handle; }
  eTerrainElementType type() const { return m_Type; }
  ObjectWrapper* innerObject() const;
  bool HasInited() const;

  void SetPosition(float x, float y) const;
  void SetSortingOrder(int32_t order) const;
  void SetActive(bool active) const;
  // So that its collider is that high.
  void SetAbsoluteSize(float size) const;
  void PlayAnim(int32_t animId, float crossTime, bool imp, float offset) const;
  void setViewMaskTexture(Texture* texture) const;

  void SetColliderParameter(const std::shared_ptr<ColliderShapeParamsBase>& record);
  // Whether that is a circle which lies wholly in its shape.
  bool IsCoverd(Collider2D& collider) const;
  static void describe(ClassOf<TerrainElementObject>& c);

 private:
  const ColliderShapeParamsBase* colliderRecord() const;

  const uint32_t m_Handle;
  const eTerrainElementType m_Type;
  uint32_t m_InnerObject = 0;
  std::unique_ptr<ColliderShapeBase> m_ColliderShape;
};

}  // namespace client
