// A TouchStage with scroll views on it.
#pragma once

#include <gtest/gtest.h>

#include "tests/ui/events/touch_stage.h"
#include "ui/lists/MyUIScrollView.h"
#include "ui/lists/UIDragScrollView.h"
#include "ui/lists/UIGrid.h"

namespace client {

inline Vec2 placeOf(const SceneObject& object) { return object.transform().localPosition(); }
inline Vec2 placeOf(const Component& component) { return placeOf(component.object()); }
#define EXPECT_AT(what, x, y) \
  EXPECT_LT(glm::length(placeOf(what) - Vec2(x, y)), 0.1f) << placeOf(what)[0] << ", " << placeOf(what)[1]

struct ListStage : TouchStage, testing::Test {
  SceneObject& node(SceneObject* parent = nullptr, Vec2 at = {}) {
    SceneObject& made = PlumeTools::AddChildStepLayer(parent ? parent : &root);
    made.transform().setLocalPosition({at, 0});
    return made;
  }

  // A region of 300 x 300 in the middle, and in it a line of items of 100 x 100 that begins at its top or its left.
  template <class View = UIScrollView>
  View& list(int count, eMovement movement = eMovement::eVertical) {
    SceneObject& object = node();
    UIPanel& region = object.add<UIPanel>();
    region.setClipping(eClipping::eSoftClip);
    region.setClipSoftness({});
    region.setBaseClipRegion({0, 0, 300, 300});
    View& view = object.add<View>();
    view.movement = movement;
    const bool down = movement == eMovement::eVertical;
    grid = &node(&object, down ? Vec2(0, 100) : Vec2(-100, 0)).template add<UIGrid>();
    grid->maxPerLine = down ? 1 : 0;
    grid->cellWidth = grid->cellHeight = 100;
    for (int i = 0; i < count; ++i) {
      items.push_back(&box("item" + std::to_string(i), {}, 0, {100, 100}, grid->owner()));
      items.back()->add<UIDragScrollView>();
    }
    frames(2);
    return view;
  }

  // The first 50 pixels make it a drag. The finger stays down, and has come to rest.
  void pull(Vec2 from, Vec2 way) {
    const Vec2 start = from + glm::normalize(way) * 50.f;
    down(from);
    move(start);
    move(start + way);
    wait(1.5f);
    at = start + way;
  }
  void letGo() {
    up(at);
    wait(2);
  }

  UIGrid* grid = nullptr;
  std::vector<SceneObject*> items;
  Vec2 at;  // of the finger
};

}  // namespace client
