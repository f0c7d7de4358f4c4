// The displays of 2D games: figures that stand and move in the xy plane.
#pragma once

#include "objects/displays/DisplayObjectVx.h"
#include "objects/features/ShaderFeatures.h"

namespace client {

class AnimationObject2D;

// What both kinds have in common.
class PlanarDisplay : public DisplayObjectVx {
 public:
  void SetPos(float x, float y) override;
  void MoveTo(Vec3 vPos, float fSpeed) override;
  void SetCastOutline(bool value, const Color& col1, const Color& col2, float size) override;
  // Gets off whatever it hangs on.
  bool DetachFrom(uint32_t u) override;
  bool Update(float fTime, float fDTime) override;
  // None when its main object is of another kind.
  AnimationObject2D* GetObject2D() const;

 protected:
  using DisplayObjectVx::DisplayObjectVx;
  void _InitFeatures() override;
};

// The sprite figure of the 2D game. Its foot stands for all its bones.
class DisplayObject2D final : public PlanarDisplay {
 public:
  // Takes the record over, and begins to load. To be held by a shared_ptr.
  DisplayObject2D(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend, OnInitedDisplayObject initedNotify,
                  OnDestroyDisplayObject destroyNotify);

  // With all that hangs on it, as long as it does.
  void SetCastOutline(bool value, const Color& col1, const Color& col2, float size) override;
  void OnObjectAttached(AttachInfo& attInfo) override;
  void OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) override;
  void OnDisplayDettached(DisplayObjectVx& child) override;

  SceneObject* _GetBoneObject(eBoneName bone) const override;
  SceneObject* _GetAttachObject(eBoneName bone) const override;
  Transform* _GetAttachTransform(Transform* rootTransform) const override { return foot() ? foot() : rootTransform; }

 private:
  Transform* foot() const;
  void outlineCarried();
  static void lendOutline(DisplayObjectVx& rider, const OutlineFeature::Outline& look);
};

}  // namespace client
