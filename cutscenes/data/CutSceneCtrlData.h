// CutSceneCtrlData: moves a cutscene from where it was made to where it is played: its pivot lands on the offset, and
// it is turned about the vertical axis there.
#pragma once

#include <cmath>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

struct CutSceneCtrlData {
  Vec3 mCutScenePivot, mOffset;
  float mYRotAngle = 0;  // degrees

  void setYRotRadian(float radians) { mYRotAngle = glm::degrees(radians); }

  // A direction.
  Vec3 Turned(Vec3 v) const {
    const float sine = std::sin(glm::radians(mYRotAngle)), cosine = std::cos(glm::radians(mYRotAngle));
    return {v.z * sine + v.x * cosine, v.y, v.z * cosine - v.x * sine};
  }
  void ModifyPos(Vec3& pos) const { pos = Turned(pos - mCutScenePivot) + mOffset; }

  bool operator==(const CutSceneCtrlData& other) const {
    const auto near = [](Vec3 a, Vec3 b) { return glm::all(glm::lessThan(glm::abs(a - b), Vec3(1e-4f))); };
    return mYRotAngle == other.mYRotAngle && near(mCutScenePivot, other.mCutScenePivot) && near(mOffset, other.mOffset);
  }
};

}  // namespace client
