// CombinedBillBoard: many pictures in one mesh, all turned to the camera. The shader places them.
#pragma once

#include <vector>

#include "components/KerrowBehaviour.h"
#include "platform/base/math.h"

namespace client {

class CombinedBillBoard final : public KerrowBehaviour {
 public:
  std::vector<Vec3> m_arrPos;  // in the world, one a picture; at most 128

  void onStarted() override;
  void onLate() override;
  static void describe(ClassOf<CombinedBillBoard>& c);

 private:
  Vec3 m_carmeraBackOld, m_cameraUpOld;  // the camera's when they were last turned
};

}  // namespace client
