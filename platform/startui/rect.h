// Rectangle: place and size of an element of a start screen, in terms of the rectangle above it; the topmost lies in
// the screen. A unit is a pixel of the render resolution. The transform's place counts from the upper rectangle's
// pivot; moving it moves the rectangle, turning and scaling it works too.
#pragma once

#include "platform/base/math.h"
#include "platform/object/component.h"

namespace platform::startui {

class Rectangle final : public Component {
 public:
  // Where it hangs, as shares of the upper rectangle; when they differ it stretches with that one.
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
  Vec2 pivot{0.5f, 0.5f};  // the share of itself that anchors, turns and scales work on
  Vec2 size{100, 100};     // what it has beyond the room between its anchors

  // Of its pivot, from the same share of the room between its anchors.
  Vec2 anchoredPosition() const;
  void setAnchoredPosition(Vec2 position);

  float width() const { return extent().x; }
  float height() const { return extent().y; }
  Vec2 extent() const;
  // Its corners on the screen, in pixels from the lower left, around from its own lower left; and the box around them.
  struct Corners {
    Vec2 at[4];
  };
  Corners corners() const;
  Rect box() const;

  // Puts it and everything below it into place. Happens when it is made and before each drawing.
  void layOut();

  void onCreated() override { layOut(); }
  static void describe(ClassOf<Rectangle>& c);

 private:
  const Rectangle* upper() const;
  Vec2 anchored_;
  Vec2 placed_;  // where the transform was put last: when it is elsewhere, somebody moved it
};

}  // namespace platform::startui
