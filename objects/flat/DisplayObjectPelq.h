// DisplayObjectPelq: a ball of the ball game. Its size is its diameter in the world; it sees so far, and is drawn out
// when it rushes.
//
//   ball.SetAbsoluteSizeTo(3, 3, 3, 0.5f);
//   ball.SetWarpParams({1, 0}, 0.4f, 0.2f);
//   ball.ChangeWarpState(true);
#pragma once

#include "objects/engine/BoneOffsets.h"
#include "objects/flat/DisplayObject2D.h"

namespace client {

class DisplayObjectPelq final : public PlanarDisplay {
 public:
  // Takes the record over, and begins to load. To be held by a shared_ptr.
  DisplayObjectPelq(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend, OnInitedDisplayObject initedNotify,
                    OnDestroyDisplayObject destroyNotify);

  void SetAbsoluteSize(float x, float y, float z) override;
  // Evenly, from the size that it has now. Until it is there, its next step overwrites any other size.
  void SetAbsoluteSizeTo(float x, float y, float z, float fTime) override;
  Vec3 GetAbsoluteScale() const override;
  // As a circle, in the main camera.
  eIntersection IsInFrustum() const override;

  // See WarpFeature and ViewFeature.
  void ChangeWarpState(bool Enable);
  void SetWarpParams(Vec2 dir, float speed, float accTime);
  void SetViewSize(float viewSize, float fadeSize);
  void SetViewEnable(bool value);

  // Below the bone `parent`, or its node for -1. False when it has that bone already, or no model.
  bool AddBone(eBoneName bone, const BoneOffsets& offset, int32_t parent);

  void PlayAnim(int32_t animID, float fCrossTime, bool bImp, float fOffset) override;
  void OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) override;
  void CloneSelf(DisplayObjectVx& clone, bool isTrueWorld) override;
  bool Update(float fTime, float fDTime) override;

  // Scripts reach its size, warp and view by reflection.
  static void describe(ClassOf<DisplayObjectPelq>& c);

 private:
  void _InitFeatures() override;

  struct Resize {
    bool scaling = false;
    float m_fResizeTiming = 0, m_fResizeTime = 0;
    Vec3 m_vSrcAbsSize, m_vDestAbsSize;
  } m_resize;
  bool m_sized = false;  // so that its next model gets the size, too
  float m_ViewSize = 1, m_FadeSize = 0.5f;
};

}  // namespace client
