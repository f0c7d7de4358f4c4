// Image3DPanel: a name plate, a health bar or a marker that hangs over a point of the world, mostly a figure's bone.
//
//   FloatStringEffectManager& floating = *FloatStringEffectManager::Inst();
//   const auto panel = floating.CreateImage3DPanel();
//   const auto name = floating.CreateImage3DText();
//   name->SetText("Wolf", 20);
//   panel->AddText(name);
//   panel->SetTarget(wolf, eBoneName::eHead, {0, 0.4f, 0});
//   ...
//   panel->Destroy();
#pragma once

#include <memory>

#include "objects/floating/Image3DElements.h"

namespace client {

class Image3DText;

class Image3DPanel {
 public:
  // Flip-books lie lowest, then sprites, bars and texts.
  void AddEffect(std::shared_ptr<Image3DFrameEffect> effect) { add(mlistEffect, std::move(effect)); }
  void AddSprite(std::shared_ptr<Image3DSprite> sprite) { add(mlistSprite, std::move(sprite)); }
  void AddProgress(std::shared_ptr<Image3DProgress> progress) { add(mlistProgress, std::move(progress)); }
  void AddText(std::shared_ptr<Image3DText> text);
  // It follows the display's bone, whichever model that has, and stays where it was last when the display is gone. The
  // offset is in units of the world.
  void SetTarget(const DisplayObjectVx* target, eBoneName posName, Vec3 offset);

  // With all its elements.
  void Destroy();
  bool IsDestroyed() const { return m_isDestroyed; }
  static void describe(ClassOf<Image3DPanel>& c);

  // Each frame.
  void Update(float fDTime);
  void CollectAllData(Image3DBatches& batches) const;

 private:
  using Pictures = std::vector<std::shared_ptr<Image3DPicture>>;
  void add(Pictures& list, std::shared_ptr<Image3DPicture> picture);
  void follow();

  Pictures mlistEffect, mlistSprite, mlistProgress;
  std::vector<std::shared_ptr<Image3DElement>> m_elements;  // these and the texts
  std::weak_ptr<const DisplayObjectVx> m_target;
  eBoneName m_bone = eBoneName::eMax_Bone;
  Vec3 m_position{};   // of the bone, as last seen
  Vec3 m_aboveFeet{};  // so far was the bone; a new model may still load
  Vec3 m_vPosOffset{};
  bool m_isDestroyed = false;
};

}  // namespace client
