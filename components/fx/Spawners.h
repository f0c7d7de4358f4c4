// Components that copy and remove objects within an effect.
#pragma once

#include <vector>

#include "components/fx/EffectControl.h"
#include "platform/base/math.h"

namespace client {

// Keeps some copies of its originals at random places around itself. Once there are enough, one of them is moved at
// each turn. A copy is as active as its original: name a tree of the bundle, or a child of an inactive object.
class RandTransform final : public BaseEffect {
 public:
  std::vector<Ref<SceneObject>> v_ObjList;
  int32_t v_CreateObjNum = 3;
  float v_CreateTime = 1;                             // seconds for so many turns
  float v_xWidth = 0, v_yWidth = 0, v_zWidth = 0;     // of the box around it, in the world
  float v_xRotMax = 0, v_yRotMax = 0, v_zRotMax = 0;  // degrees each way
  bool v_bHangCurObj = true;                          // the copies are its children
  bool v_bRandIndexAlways = false;                    // each turn makes a new one, and the oldest goes
  bool v_bRandPosAlways = false;                      // else the last place stays, once there are enough
  bool v_bRandRotAlways = false;                      // else the first angles stay
  float m_fDestroyTime = 0;                           // seconds between the ends of the copies, when it ends or replays

  void F_Play() override;
  void onStarted() override { F_Play(); }
  void onUpdate() override;
  void onDisabled() override {
    if (!v_bHangCurObj) clear(false);
  }
  void onDestroyed() override { clear(true); }
  static void describe(ClassOf<RandTransform>& c);

 private:
  void clear(bool all);  // or only those that don't end by themselves
  void addCopy();

  Vec3 m_place, m_angles;
  bool m_bRotation = false;
  float m_CurTime = 0, m_fCreateTime = 0;
  std::vector<Ref<SceneObject>> m_CreateObjList;  // oldest first
};

// Puts a copy of another effect below itself, without that one's window of time. The copy's animation follows the
// nearest EffectControl.
class RepeatEffect final : public Component {
 public:
  Ref<SceneObject> m_CopyEffect, m_Effect;  // the original and the copy

  void onCreated() override;
  static void describe(ClassOf<RepeatEffect>& c);
};

// Destroys its object so many seconds after it started.
class OnTimeDestroy final : public Component {
 public:
  float v_DestroyTime = 5;

  void onStarted() override;
  static void describe(ClassOf<OnTimeDestroy>& c);
};

// Notes of the effect's author, which trees may carry.
class RepeatMark final : public Component {
 public:
  Ref<SceneObject> m_CopyEffect;
  static void describe(ClassOf<RepeatMark>& c);
};
class EffectDelayDataHandler final : public Component {
 public:
  int32_t m_belongSet = -1;
  static void describe(ClassOf<EffectDelayDataHandler>& c);
};

}  // namespace client
