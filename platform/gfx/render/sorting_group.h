// SortingGroup: the transparent renderers of its subtree are sorted as one item, at the place of the group's layer and
// order, and among themselves inside it. Groups may nest.
#pragma once

#include "platform/object/component.h"

namespace platform {

class SortingGroup final : public Component {
 public:
  int sortingLayer = 3;  // Default
  int sortingOrder = 0;

  // The innermost active group around a transform, itself included; nullptr when there is none.
  static SortingGroup* around(const Transform& place);
  // The next one outside this one.
  SortingGroup* outer() const;
  static bool any();  // some group is active

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<SortingGroup>& c);
};

}  // namespace platform
