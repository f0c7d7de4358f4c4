// EffectControl sits on the root of an effect that travels as an object tree, and drives the BaseEffects that it lists:
// it plays them whenever it is switched on, gives them its speed, and tells them the time since then.
//
//   {"name": "gate", "components": [{"type": "FX.EffectMake.EffectControl", "fields": {"v_EffectList": ["#1"]}}],
//    "children": [{"name": "flash", "components": [
//      {"id": 1, "type": "FX.EffectMake.DelayEffect", "fields": {"v_ShowTime": 0.5, "v_ShowTimeLen": 0.2}}]}]}
//
// In this folder, v_ fields come with the tree, V_ are properties and F_ operations, which clips' events may name.
// Late updates show what clips, figures and cameras have done in this frame, also when an effect was just switched on.
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class BaseEffect : public Component {
 public:
  float m_fSpeedZoom = 1;

  // 0 and less become 0.0001, so that one can divide by it.
  virtual void F_SetSpeedZoom(float fZoom);
  virtual void F_Play() {}
  // Every frame, also while its object is inactive: the seconds since the controller played.
  virtual void F_Update(float fTime) {}

  static void describe(ClassOf<BaseEffect>& c);
};

class EffectControl final : public Component {
 public:
  int64_t V_BeLongId = 0;
  Ref<SceneObject> V_EffRoot;
  float m_fSpeed = 1;                         // F_SetSpeed changes it
  std::vector<Ref<BaseEffect>> v_EffectList;  // destroyed ones are passed

  // Lists anew what FindEffect finds on its own object.
  void F_Init();
  // Adds the RandTransforms and DelayEffects of the subtree, and an effect for each animation and particle system.
  void FindEffect(SceneObject& Obj);
  void AddBaseEffect(BaseEffect* bf) { v_EffectList.emplace_back(bf); }
  void F_ClearNull();

  void F_Play();
  void F_SetSpeed(float fSpeed);

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<EffectControl>& c);

 private:
  template <class Call>
  void each(const Call& call);

  double m_fTime = 0;       // of the last F_Play
  bool m_bStarted = false;  // so all parts have woken
};

}  // namespace client
