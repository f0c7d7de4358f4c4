// ConcomitantEffect: a companion (see ConcomitantEffectData) while it plays. Companions: those of one figure.
//
//   companions.AnimationStarted(figure, animId);   // ends those that play, starts the animation's own
//   companions.Update(dt);
//   companions.Clear();                            // the figure ends or goes to sleep
#pragma once

#include <memory>
#include <vector>

#include "core/LeakTracker.h"
#include "core/config/Enumerations.h"
#include "platform/base/math.h"

namespace client {

class ConcomitantEffectData;
class DynamicObject;
class EngineObject;
class Resource;
struct ConDataExt;

class ConcomitantEffect final : public LeakTracker {
 public:
  ConcomitantEffect(int32_t animId, std::shared_ptr<const ConcomitantEffectData> data, Vec3 position);

  // The figure that it belongs to, which outlives it. Without one it has no effect and no shake.
  void SetDependObject(DynamicObject& object);
  bool AnimationChange(int32_t animId) const { return animId != m_nCurAnim; }
  // False when it is over.
  bool UpdateState(float dt);
  // Ends all its parts.
  void Destroy() override;

  // Every animation that starts ends the companions; false: only the one that they came with.
  static inline bool m_bConEffectPlay = true;

 private:
  void OnDependObjectDestroy(EngineObject& object);
  void forgetFigure();
  void updateEffect();
  void updateSound();
  void updateMaterial();
  void updateShake();
  void deleteEffect();
  void endSound();
  void stopShake();

  const std::shared_ptr<const ConcomitantEffectData> m_plusdata;
  const int32_t m_nCurAnim;
  const Vec3 m_position;
  DynamicObject* m_skeobj = nullptr;
  float m_fCurTime = 0, m_fMaxTime = 0;

  bool m_bCreatedEffect = false, m_bCreatedAudio = false, m_bReplaceMaterial = false, m_bStartShake = false;
  uint32_t m_EffHandle = 0;
  int32_t m_AudioHandle = 0;
  std::shared_ptr<Resource> m_res;  // the material
  eWorldType m_shaken = eWorldType::eTrueWorld;
};

// Knows all companions that play.
class ConcomitantEffectManager {
 public:
  using Companion = std::shared_ptr<ConcomitantEffect>;
  static ConcomitantEffectManager* Inst();

  // Chooses among a model's tables, like the ground that figures walk on.
  int32_t ConComitantCurState = 0;
  int32_t ConComitantCurModelID = 0, ConComitantCurAnimID = 0;  // only stored

  // None for a companion or an animation that the tables lack.
  Companion CreateCCME(int32_t animId, int32_t companionId, const ConDataExt& placement);
  void DeleteCCME(const Companion& companion);
  void ClearAllConcomitantEffect();

 private:
  std::vector<Companion> m_dicConcomitantEffect;
};

class Companions {
 public:
  void AnimationStarted(DynamicObject& figure, int32_t animId);
  void Update(float dt) {
    if (!m_playing.empty()) advance(dt);
  }
  void Clear();

 private:
  void advance(float dt);
  void endThose(auto isOver);

  std::vector<ConcomitantEffectManager::Companion> m_playing;
};

}  // namespace client
