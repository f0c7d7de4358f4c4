// AnimationPlayer: base of the components that pose their object from clips.
// All players advance once at the start of a frame, before any component is updated. One that started something during
// the frame poses once more before the late updates, so that nothing is drawn as it was built.
#pragma once

#include "platform/gfx/anim/binder.h"
#include "platform/object/component.h"

namespace platform {

class AnimationPlayer : public Component {
 public:
  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<AnimationPlayer>& c);

 protected:
  // `mustPose`: also when nobody sees it, because something has started since the last pose.
  virtual void onAdvance(float seconds, bool mustPose) = 0;
  virtual void onPose() = 0;
  void started();  // something new plays

  Binder binder_;

 private:
  friend struct AllPlayers;
  int place_ = -1;  // among the running ones
  bool fresh_ = false;
};

}  // namespace platform
