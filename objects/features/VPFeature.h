// VPFeature: a display's virtual points (see VirtualPointCsv): nodes that take the place of bones and go with the
// display, but neither with its animations nor, unless they are told to, with its turns.
#pragma once

#include <vector>

#include "objects/engine/ObjectEnums.h"
#include "objects/features/Feature.h"
#include "platform/base/math.h"
#include "platform/object/ref.h"

namespace platform {
class SceneObject;
}

namespace client {

class VPFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_VP;
  using Feature::Feature;
  static bool HasPoints(int32_t displayId);

  struct Point {
    eBoneName bone;
    Ref<SceneObject> node;
    Ref<SceneObject> replaced;  // the model's own
    Vec3 offset;
    bool followsPosition, followsRotation;
  };
  const std::vector<Point>& points() const { return m_points; }

  // Makes the points anew; ends them.
  void Reset();
  void Release();
  // Hidden, they stay where they are.
  void SetShow(bool show) { _bShow = show; }
  // After the display has moved.
  void LateUpdate();

  void OnDisplayBaseInited() override { Reset(); }
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void Destroy() override;

 private:
  std::vector<Point> m_points;
  bool _bShow = true;
};

}  // namespace client
