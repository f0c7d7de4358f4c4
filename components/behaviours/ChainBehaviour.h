// ChainBehaviour: a flat picture, or several upon one another, stretched from one point to another and turned to the
// camera. It grows to its full length whenever it is switched on.
#pragma once

#include <vector>

#include "components/KerrowBehaviour.h"
#include "core/config/Enumerations.h"
#include "platform/gfx/material/material.h"

namespace platform {
class SceneObject;
class Transform;
}  // namespace platform

namespace client {

class LinkBehaviourBase : public KerrowBehaviour {
 public:
  Vec3 srcPos, destPos;  // in the world
  static void describe(ClassOf<LinkBehaviourBase>& c);
};

class ChainBehaviour final : public LinkBehaviourBase {
 public:
  static constexpr int32_t MAX_SUB_CHAIN = 10;

  int32_t mSubChainNum = 1;  // pictures
  float mWidth = 1;
  float mLinkTime = 0.3f;                // seconds that it grows
  std::vector<Ref<Material>> mMaterial;  // one a picture

  void onEnabled() override;
  void onLate() override;
  int32_t GetTrueType() const override { return eOutterBehaviour::eChainBehaviour; }
  static void describe(ClassOf<ChainBehaviour>& c);

 private:
  void _CreateSubObjects();

  float mTime = 0;
  std::vector<Ref<SceneObject>> m_pictures;  // a clone brings its own
};

}  // namespace client
