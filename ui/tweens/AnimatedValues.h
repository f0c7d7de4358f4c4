// Components with a plain field that an animation clip drives; after every frame's updates they hand it to the widget
// on their object.
#pragma once

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

// To a panel too.
class AnimatedAlpha : public StreamDataBehaviour {
 public:
  float alpha = 1;
  void onEnabled() override { onLate(); }
  void onLate() override;
  static void describe(ClassOf<AnimatedAlpha>& c);
};

class AnimatedColor : public StreamDataBehaviour {
 public:
  Color color = Color::white();
  void onEnabled() override { onLate(); }
  void onLate() override;
  static void describe(ClassOf<AnimatedColor>& c);
};

class AnimatedWidget : public StreamDataBehaviour {
 public:
  float width = 1, height = 1;
  void onEnabled() override { onLate(); }
  void onLate() override;
  static void describe(ClassOf<AnimatedWidget>& c);
};

}  // namespace client
