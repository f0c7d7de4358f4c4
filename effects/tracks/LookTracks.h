// The tracks that change how the bound display looks. All wait until it is ready.
#pragma once

#include "effects/records/DisplayRecords.h"
#include "effects/tracks/ElementTrack.h"
#include "platform/object/scene_object.h"

namespace client {

class AnimationElementTrack final : public TrackOf<ANIMATION_ELEMENTDATA> {
  using TrackOf::TrackOf;
  void OnPrepareStart() override { AddDependObjectDestory(m_bound); }
  bool TryEffectLocation() override;
};

// Of several on one display the last to end switches them off.
class AfterImageElementTrack final : public TrackOf<AFTERIMAGE_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  void OnDestroy(bool toTargetState) override;

  static inline DisplayClaims s_isAfterHandleIDs;
};

// Of several the last to begin shows; after its end the one before does.
class ColorElementTrack final : public TrackOf<COLOR_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  void OnDestroy(bool toTargetState) override;

  static inline std::vector<const ColorElementTrack*> s_flashing;
};

class ShowObjectElementTrack final : public TrackOf<VISIBLE_ELEMENTDATA> {
  using TrackOf::TrackOf;
  void OnPrepareStart() override { AddDependObjectDestory(m_bound); }
  bool TryEffectLocation() override;
  void OnDestroy(bool toTargetState) override;

  std::shared_ptr<bool> m_bShow;  // how it is to be shown afterwards
};

class InverseVisibleElementTrack final : public TrackOf<INVERSE_VISIBLE_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  void OnDestroy(bool toTargetState) override;

  // What the nodes were before.
  using States = std::vector<std::pair<Ref<SceneObject>, bool>>;
  void InverseVisible(SceneObject& node, States& states);
  static inline DisplayNotes<States> s_inverted;
  std::shared_ptr<States> m_preState;
};

class DisplayDeadElementTrack final : public TrackOf<DISPLAY_DEAD_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;
  // As it is after that many seconds, with that alpha.
  bool show(float time, float alpha);

  Vec3 m_sunk;  // so far, from wherever it lies
  float m_hasRunTime = 0;
};

// One at a time on a display; another waits for its turn.
class ObjectScaleElementTrack final : public TrackOf<OBJECT_SCALE_ELEMENTDATA> {
  using TrackOf::TrackOf;
  bool TryEffectLocation() override;
  bool UpdateCustom(float fDTime) override;
  void OnDestroy(bool toTargetState) override;

  // Times the size that it had before any effect changed it.
  void show(const DisplayObjectVx& display, float scale);

  static inline DisplayClaims s_scaleingDisplayID;
  struct Size {
    TrackDisplay display;
    Vec3 own, shown;
  };
  static inline std::vector<Size> s_sizes;  // of those that effects have left changed
  Vec3 m_ownSize{1, 1, 1};
  float m_curScale = 1, m_hasRuntime = 0;
  float m_distance = 0;  // from the scale that it found to the target
  bool m_warned = false;
};

}  // namespace client
