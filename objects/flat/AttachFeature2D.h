// AttachFeature2D: in 2D games what hangs on a figure also follows it, in the order that its row gives for the bone,
// and stays hidden until it has something to show.
#pragma once

#include "objects/features/AttachFeature.h"

namespace client {

class AnimationObject2D;

class AttachFeature2D final : public AttachFeature {
 public:
  using AttachFeature::AttachFeature;

  // It follows nobody and is drawn by itself again. May be none.
  static void DettachSpriteObj(AnimationObject2D* object);
  void Update(float fTime, float fDTime) override;

 private:
  void OnObjectAttached(AttachInfo& part) override;
  void OnObjectDettached(AttachInfo& part) override;
  void OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) override;
  void OnDisplayDettached(DisplayObjectVx& child) override;
  // False when its own object can't lead.
  bool lead(AnimationObject2D& object, eBoneName bone);
  bool isPlaying() const;

  std::vector<AttachInfo*> m_vWaitShowObj;
};

}  // namespace client
