/*
 * Lays out rectangles by anchors, relative to the one on the parent object or else to the screen.
 * Extents are worked out on demand up the tree, while layOut() writes positions into the
 * transforms and goes down through the children. Two stored positions let a direct move of a
 * transform count as a change of its anchored position.
 */
#include "platform/startui/rect.h"

#include <algorithm>

#include "platform/app/screen.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform::startui {

namespace {

Vec2 screenExtent() { return {float(screenWidth()), float(screenHeight())}; }
Vec2 flat(Vec3 v) { return {v.x, v.y}; }

}  // namespace

const Rectangle* Rectangle::upper() const {
  const Transform* parent = transform().parent();
  return parent ? parent->object().get<Rectangle>() : nullptr;
}

Vec2 Rectangle::extent() const {
  const Rectangle* above = upper();
  // In a room 800 wide, anchors 0 and 1 with a size of -20 give 780; equal anchors give just the
  // size.
  return (above ? above->extent() : screenExtent()) * (anchorMax - anchorMin) + size;
}

// Placed at 50 with an anchored 10 and then moved to 57, it answers 17.
Vec2 Rectangle::anchoredPosition() const { return anchored_ + flat(transform().localPosition()) - placed_; }

void Rectangle::setAnchoredPosition(Vec2 position) {
  anchored_ = position;
  // This forgets earlier direct moves, so layOut() finds exactly the position given.
  placed_ = flat(transform().localPosition());
  layOut();
}

void Rectangle::layOut() {
  const Rectangle* above = upper();
  const Vec2 room = above ? above->extent() : screenExtent();
  const Vec2 roomPivot = above ? above->pivot : Vec2(0.5f, 0.5f);
  // Counted from the room's pivot: with 800, pivot 0.5 and both anchors at 1 it is 400, the right
  // edge.
  const Vec2 hook = room * (anchorMin + (anchorMax - anchorMin) * pivot - roomPivot);

  Transform& place = transform();
  // Direct moves must be taken in before placed_ changes, or they would be lost.
  anchored_ = anchoredPosition();
  placed_ = hook + anchored_;
  if (flat(place.localPosition()) != placed_) place.setLocalPosition({placed_.x, placed_.y, place.localPosition().z});
  for (Transform* child : place.children())
    if (auto* rectangle = child->object().get<Rectangle>()) rectangle->layOut();
}

Rectangle::Corners Rectangle::corners() const {
  // Local coordinates start at the pivot: 0.5 and a width of 100 give -50 to 50.
  const Vec2 low = -pivot * extent(), high = low + extent();
  // The world's origin lies in the middle of the screen, corners count from its bottom left.
  const Vec2 middle = screenExtent() / 2.0f;
  const auto onScreen = [&](float x, float y) { return flat(transform().toWorld({x, y, 0})) + middle; };
  return {{onScreen(low.x, low.y), onScreen(high.x, low.y), onScreen(high.x, high.y), onScreen(low.x, high.y)}};
}

Rect Rectangle::box() const {
  const auto [at] = corners();
  // For a turned rectangle this is the upright box around it.
  const auto [left, right] = std::minmax({at[0].x, at[1].x, at[2].x, at[3].x});
  const auto [bottom, top] = std::minmax({at[0].y, at[1].y, at[2].y, at[3].y});
  return {left, bottom, right - left, top - bottom};
}

void Rectangle::describe(ClassOf<Rectangle>& c) {
  c.name("startui.Rectangle").base<Component>();
  c.open("anchorMin", &Rectangle::anchorMin);
  c.open("anchorMax", &Rectangle::anchorMax);
  c.open("pivot", &Rectangle::pivot);
  c.open("size", &Rectangle::size);
  c.save("anchoredPosition", &Rectangle::anchored_);
  c.save("placed", &Rectangle::placed_);
}

}  // namespace platform::startui
