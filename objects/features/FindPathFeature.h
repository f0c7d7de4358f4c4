// FindPathFeature: asks the world for a way and lets the display walk it.
#pragma once

#include "core/containers/BetterList.h"
#include "objects/features/Feature.h"
#include "platform/base/math.h"

namespace client {

class FindPathFeature : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_FindPath;
  using Feature::Feature;
  using Path = BetterList<Vec3>;

  // Both answer the way, which stays until the next call; an empty one when there is none.
  const Path& Go(Vec3 target, float speed, float rotateTime);
  const Path& GotoPath(const Path& list, float speed, float rotateTime);

  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 protected:
  // Whether there is something to walk.
  virtual bool search(Vec3 from, Vec3 to, Path& path) const;
  // What he walks of it.
  virtual Path steps(Vec3 from, Vec3 to) const { return m_vLastMovePath; }

  Path m_vLastMovePath;
};

// In the plane of x and y: near goals by the grid, far ones by the roads; a ball by where it fits.
class FindPathFeature2D final : public FindPathFeature {
 public:
  using FindPathFeature::FindPathFeature;

 private:
  bool search(Vec3 from, Vec3 to, Path& path) const override;
  // Not back to the corner of his own cell, and to the goal itself in place of its cell's.
  Path steps(Vec3 from, Vec3 to) const override;
};

}  // namespace client
