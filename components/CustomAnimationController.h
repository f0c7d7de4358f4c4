// CustomAnimationController: plays an effect whose parts were merged into a few meshes: the objects below that are
// called "merger0", "merger1" and so on.
#pragma once

#include <memory>
#include <vector>

#include "components/KerrowBehaviour.h"
#include "components/animation/EffectCombineDataBeta.h"

namespace client {

class CustomAnimationController final : public KerrowBehaviour {
 public:
  // The template's; before it starts.
  void InitCombineData(std::shared_ptr<EffectCombineDataBeta> combineData) { m_combineData = std::move(combineData); }

  // From the beginning.
  void Replay() { begin("材质为px空,该特效节点为:"); }
  // Counts from the beginning, too.
  void SetSpeed(float speed) { m_fSpeed = speed; }

  void onStarted() override { begin("材质为空,该特效节px点为:"); }
  void onUpdate() override;
  static void describe(ClassOf<CustomAnimationController>& c);

 private:
  void begin(const char* noMaterial);
  void FindAllCombinedObject(const SceneObject& inObject);

  std::shared_ptr<EffectCombineDataBeta> m_combineData;
  EffectCombineDataBeta::Look m_look;
  std::vector<Ref<Material>> m_arrMaterial;  // one a mesh; they end with their renderers
  double m_fStartTame = 0;
  float m_fSpeed = 1;
  bool m_bIsStart = false;
};

}  // namespace client
