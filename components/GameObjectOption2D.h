// GameObjectOption2D: the option of objects in 2D games. Their parts are drawn as one, and they have 2D colliders.
#pragma once

#include "components/GameObjectOption.h"

namespace platform {
class SortingGroup;
}

namespace client {

class GameObjectOption2D final : public GameObjectOption {
 public:
  // The group in which its parts are drawn; none before CheckSortingGroup.
  Ref<SortingGroup> _sg;
  void CheckSortingGroup();
  // Of two that are alike in all else the newer group is drawn on top: who is used again counts as new.
  void RenewSortingGroup();
  void UseSortingGroup(bool bUse) override;
  // A root gets a sorting group.
  void setIsRoot(bool root) override;
  // Replaces collider and rigid body by the described ones; none: by nothing.
  void SetCollider(const ColliderShapeParamsBase* param) override;

  static void describe(ClassOf<GameObjectOption2D>& c);

 private:
  bool m_bUseSortingGroup = true;
};

}  // namespace client
