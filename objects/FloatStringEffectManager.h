// FloatStringEffectManager: the numbers and words that pop up over figures in a fight, and the panels
// that hang over them (objects/floating/Image3DPanel.h).
//
//   FloatStringEffectManager::Inst()->SetUIAtlas(sprites, material, eCombineType::eCT_ImageTrans);   // once
//   FloatStringEffectManager::Inst()->SetFlowEffect(keys, "damage", wolf, eBoneName::eHead, {0, 0.3f, 0});
#pragma once

#include <span>

#include "core/frame/Singleton.h"
#include "objects/floating/Image3DFloatStringEffect.h"
#include "objects/floating/Image3DPanel.h"

namespace platform {
class Font;
}

namespace client {

class Image3DTextManager;

class FloatStringEffectManager : public SingletonOf<FloatStringEffectManager> {
 public:
  FloatStringEffectManager();
  ~FloatStringEffectManager() override;

  // The sprites of one of the two types of images. Numbers are eCT_ImageTrans.
  void SetUIAtlas(std::span<const AtlasInfo> infos, Material* mater, eCombineType eType);

  // --- Numbers

  // Shows the sprites of these keys at the target's bone, else at its feet; without a target the offset is the place.
  // Nothing happens for a name that the table "floatstring" lacks, or when too many are in the air.
  void SetFlowEffect(std::span<const int32_t> flow, const std::string& effectName, const DisplayObjectVx* target,
                     eBoneName posName, Vec3 PosOffset);
  // The same with a clip and a place of one's own.
  void Play(std::span<const int32_t> flow, std::shared_ptr<const AnimationClipData> clip, Vec3 anchor);
  // With those that ended in this frame.
  int32_t GetFloatStringCount() const { return int32_t(m_live); }

  // --- Panels and their elements

  // The first font of the texts stays.
  void SetFont(Font* font);
  void SetFontName(const std::string& sFontName);
  // These two are drawn until they are destroyed.
  std::shared_ptr<Image3DPanel> CreateImage3DPanel() {
    return mListPanel.emplace_back(std::make_shared<Image3DPanel>());
  }
  std::shared_ptr<Image3DText> CreateImage3DText();
  static auto CreateImage3DSprite(eCombineType eType) { return std::make_shared<Image3DSprite>(eType); }
  static auto CreateImage3D9GridsSprite(eCombineType eType) { return std::make_shared<Image3D9GridSprite>(eType); }
  static auto CreateImage3DProgress(eCombineType eType) { return std::make_shared<Image3DProgress>(eType); }
  static auto CreateImage3DFrameEffect(eCombineType eType) { return std::make_shared<Image3DFrameEffect>(eType); }
  int32_t Get3DUICount() const;

  void InitSingleton() override;
  void UnInitSingleton() override;
  void PrepareRender() override;

  static void describe(ClassOf<FloatStringEffectManager>& c);

 private:
  void UpdateNumbers();

  Image3DBatches m_batches;
  std::unique_ptr<Image3DTextManager> mImage3DTextManager;
  std::vector<std::shared_ptr<Image3DPanel>> mListPanel;
  // The first m_live are in the air, the oldest first; the others are used again.
  std::vector<Image3DFloatStringEffect> m_listEffect;
  size_t m_live = 0;
};

}  // namespace client
