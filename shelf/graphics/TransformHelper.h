// TransformHelper: places a transform by a matrix.
#pragma once

#include "core/math/MathEx.h"
#include "platform/object/transform.h"
#include "shelf/core/MatrixProxy.h"

namespace client {

struct TransformHelper {
  static constexpr float m_smallestNumber = 1e-10f;

  // Sets its local position, rotation and scale.
  static void SetLocalTransform(Transform& tr, Mat4 value) {
    if (MathConsts::IsZero(value[0][0])) value[0][0] = m_smallestNumber;  // a size of 0 has no direction
    const auto [position, turn, scale] = MathProxy::Decompose(glm::transpose(value), MatrixProxy::OrientationStyleQuat);
    tr.setLocalPosition(position);
    tr.setLocalRotation(Quat(turn.w, turn.x, turn.y, turn.z));
    tr.setLocalScale(scale);
  }
};

}  // namespace client
