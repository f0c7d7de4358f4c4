// FloatStringEffectManager: the numbers and words that pop up over figures in a fight.
//
//   FloatStringEffectManager::Inst()->SetUIAtlas(sprites, material);   // once
//   FloatStringEffectManager::Inst()->SetFlowEffect(keys, "damage", wolf, eBoneName::eHead, {0, 0.3f, 0});
#pragma once

#include <span>

#include "core/frame/Singleton.h"
#include "objects/engine/ObjectEnums.h"
#include "objects/floating/Image3DFloatStringEffect.h"

namespace client {

class DisplayObjectVx;

class FloatStringEffectManager : public SingletonOf<FloatStringEffectManager> {
 public:
  FloatStringEffectManager()
      : SingletonOf(true, eSingletonInitDeclare::eFloatStringEffectManager,
                    eSingletonDeclare::eFloatStringEffectManager) {}

  void SetUIAtlas(std::span<const AtlasInfo> infos, Material* mater) { mSpriteTransList.SetAtlas(infos, mater); }
  // Shows the sprites of these keys at the target's bone, else at its feet; without a target the offset is the place.
  // Nothing happens for a name that the table "floatstring" lacks, or when too many are in the air.
  void SetFlowEffect(std::span<const int32_t> flow, const std::string& effectName, const DisplayObjectVx* target,
                     eBoneName posName, Vec3 PosOffset);
  // The same with a clip and a place of one's own.
  void Play(std::span<const int32_t> flow, std::shared_ptr<const AnimationClipData> clip, Vec3 anchor);
  int32_t GetFloatStringCount() const { return int32_t(m_live); }

  void InitSingleton() override;
  void UnInitSingleton() override;
  void PrepareRender() override;

  static void describe(ClassOf<FloatStringEffectManager>& c);

 private:
  UICombineSpriteList mSpriteTransList;
  // The first m_live are in the air, the oldest first; the others are used again.
  std::vector<Image3DFloatStringEffect> m_listEffect;
  size_t m_live = 0;
};

}  // namespace client
