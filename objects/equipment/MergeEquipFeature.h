// MergeEquipFeature: the equipment of displays while GlobalConfig::s_UseCombineEquipment is on. One merged object is
// drawn in place of the five parts, whichever suits they are of; the display is hidden until the first one is there.
// Pieces that are asked for together are merged together. A model that can't be merged is dressed part by part.
#pragma once

#include <map>
#include <string_view>

#include "objects/equipment/EquipFeature.h"

namespace client {

class MergeEquipFeature final : public EquipFeature {
 public:
  using EquipFeature::EquipFeature;

  // None before the first merge.
  SceneObject* GetCombinedObj() const { return m_mergeGameObject.get(); }
  static int32_t GetModeUVByName(std::string_view name) {
    return name.starts_with("pre_ac") || name.starts_with("pre_mf");
  }

  bool InitSelf() override;
  void OnDisplayBaseInited() override;
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void WillDestroy() override { ResetObject(); }
  void Destroy() override;

 private:
  // A loaded piece on its way into the merged object.
  struct Piece {
    std::shared_ptr<SuitInstance> suit;
    Ref<SceneObject> node;
    OnEquipChanged onChanged;
  };
  using Pieces = std::map<int32_t, Piece>;  // by part, 0 to 4

  void _ChangeEquipment(Part& part, Request wanted) override;
  void OnLookTold(Part& part) override;
  const SuitResource& wears(const Part& part) const override;
  void OnSuitResourceLoaded(const SuitResource& suit) override;
  void OnRequestDropped() override { sendPieces(); }
  const char* noModelText() const override {
    return m_bMatCanMerge ? "换装时加载了非模型资px源作为部件: " : EquipFeature::noModelText();
  }
  void CallOnChanged(const OnEquipChanged& onChanged, SceneObject* obj, eBoneName slot) override;

  const Piece* coming(const Part& part) const;
  bool MergeOver() const;
  bool canMerge(const std::vector<Ref<SceneObject>>& nodes) const;
  void sendPieces();
  void OnCombineInitMeshDone(SceneObject* obj);
  void _OnCombimeMeshDone(SceneObject* obj);
  void takeIntoUse(SceneObject& obj);
  // Ends the merging: the model's own parts are shown again.
  void ResetObject();

  bool m_bMatCanMerge = false;
  Ref<SceneObject> m_mergeGameObject;
  Pieces m_gathered, m_sent;                  // waiting for the others, and for the merge
  std::map<int32_t, OnEquipChanged> m_early;  // of pieces that it wore before the first merge, by part
};

}  // namespace client
