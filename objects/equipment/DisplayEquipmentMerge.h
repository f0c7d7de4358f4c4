// DisplayEquipmentMerge: makes one skinned mesh with one material of the five parts of a model. Their textures share an
// atlas; what their materials differ in becomes arrays, which the shader reads by the part's number in each vertex.
//
//   const auto merger = std::make_shared<DisplayEquipmentMerge>();
//   merger->MergeEquipments(parts, option.m_lisBoneName, option.m_lisBone, onDone, 0);
//   ...once that is done:
//   merger->CombinePartialEquipments({{1, helmet}}, onDone);
//
// The parts are read within the call; the meshes are joined on a worker, and `done` is called in a later frame. It gets
// the object "MergerEquip", the same one each time, which is the caller's and is drawn as long as the merger lives. For
// what can't be merged it gets none, maybe within the call, and all stays as it was. One merge at a time.
#pragma once

#include <array>
#include <map>
#include <optional>

#include "objects/equipment/EquipMeshBuffer.h"
#include "objects/equipment/PlayerColorScript.h"
#include "platform/base/delegate.h"
#include "platform/object/scene_object.h"

namespace platform {
class RenderTexture;
class SkinnedMeshRenderer;
}  // namespace platform

namespace client {

using OnCombineEquipDone = Delegate<void(SceneObject* obj)>;
using EquipParts = std::vector<Ref<SceneObject>>;          // body, helmet, hand, leg, shoes
using EquipChanges = std::map<int32_t, Ref<SceneObject>>;  // by their places in that

// What the merged material needs of a part's.
struct CustomMatDataSet {
  static constexpr std::string_view s_strShaderName = "varnel/specific/fx/player_flow_light_phone";
  static constexpr std::string_view kVectors[] = {
      "_FlowLightColor", "_ColorReinforce", "_FlowLightColor2", "_FlowLightColor3",  "_FlowLight1",
      "_FlowLight2",     "_FlowLight3",     "_Tiling",          "_ReflectFlowLight", "_Reflection"};

  static CustomMatDataSet Of(const Material* material);
  // It has that shader, or the one that it fades with.
  static bool CanMerge(const Material& material);
  Ref<Texture> m_texMain, m_texTwo, m_texThree;
  std::array<Vec4, std::size(kVectors)> vectors{};
};

class DisplayEquipmentMerge : public std::enable_shared_from_this<DisplayEquipmentMerge> {
 public:
  static constexpr size_t PART_COUNT = PlayerColorScript::PART_COUNT;
  static constexpr const char* kObjectName = "MergerEquip";
  static inline bool s_bUseParallel = true;  // off: all happens within the call

  DisplayEquipmentMerge() = default;
  DisplayEquipmentMerge(const DisplayEquipmentMerge&) = delete;
  ~DisplayEquipmentMerge();

  void MergeEquipments(const EquipParts& parts, std::vector<std::string> lisBoneName,
                       std::vector<Ref<Transform>> lisBone, const OnCombineEquipDone& done, int32_t uvMode);
  // Reads only these anew.
  void CombinePartialEquipments(const EquipChanges& changes, const OnCombineEquipDone& done);
  // Gives the arrays to the material that the merged object has now.
  void ResetMaterial();

 private:
  struct Parts {
    std::array<EquipmentCombineData, PART_COUNT> meshes;
    std::array<CustomMatDataSet, PART_COUNT> materials;
    PlayerColorScript::Effects effects;
    bool read(size_t n, const SceneObject* part);
  };
  static bool CheckShader(const EquipParts& parts);
  void start(Parts parts, const OnCombineEquipDone& done);
  SceneObject* CombineControl(Parts parts, MergedEquipMesh mesh);
  void MergerMesh(SkinnedMeshRenderer& renderer, MergedEquipMesh merged);
  void MergerMaterial(Material& material);
  void drawAtlas(Ref<RenderTexture>& atlas, Material& drawer, Ref<Texture> CustomMatDataSet::* which, Texture* absent);

  std::optional<Parts> m_parts;  // of the last merge
  std::vector<std::string> m_lisBoneName;
  std::vector<Ref<Transform>> m_lisBone;
  int32_t m_nUVMode = 0;

  Ref<SceneObject> m_newObject;
  Ref<Mesh> m_lastMergeMesh;
  Ref<RenderTexture> m_mainTex, m_texThree;
};

}  // namespace client
