// DisplayObject3D: the display of 3D games.
#pragma once

#include "objects/displays/DisplayObjectVx.h"

namespace client {

class MaterialChanges;

class DisplayObject3D final : public DisplayObjectVx {
 public:
  // Takes the record over, and begins to load. To be held by a shared_ptr.
  DisplayObject3D(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend, OnInitedDisplayObject initedNotify,
                  OnDestroyDisplayObject destroyNotify);

  void ChangeDisplayMaterial(const std::string& resName, eBoneName e) override;
  void SetEquipmentFlash(eBoneName bone) override;
  void CloneSelf(DisplayObjectVx& clone, bool isTrueWorld) override;

  void OnObjectAttached(AttachInfo& attInfo) override;
  void OnObjectDettached(AttachInfo& attInfo) override;
  void OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) override;
  void OnDisplayDettached(DisplayObjectVx& child) override;
  void OnEquipmentChanged(SceneObject* equip, int32_t idx) override;

  bool Update(float fTime, float fDTime) override;
  void Destroy() override;

 private:
  void _InitFeatures() override;
  void endFlash(const SceneObject* node);

  std::shared_ptr<MaterialChanges> m_materials;  // from the first request on
};

}  // namespace client
