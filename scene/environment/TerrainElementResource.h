// TerrainElementResource: what the terrain elements of a 2D game are, by their numbers.
#pragma once

#include "components/picking/ColliderShapeParams.h"
#include "resources/Resource.h"

namespace client {

CLIENT_ENUM(eTerrainElementType, eTET_Default, eTET_Fog);
struct TerrainElementType {
  static eTerrainElementType IntToType(int32_t value) {
    return value == eTerrainElementType::eTET_Fog ? eTerrainElementType::eTET_Fog : eTerrainElementType::eTET_Default;
  }
};

struct TERRAIN_ELEMENT_GLOBAL_CONFIG {
  static constexpr int32_t s_curVersion = 2;  // the first had no types
  // What the file that was read last says of itself.
  static inline int32_t s_dataVersion = 0;
  static inline std::string s_extDataFlag = "npc";
};

struct TerrainElementData {
  static constexpr int32_t s_curVersion = TERRAIN_ELEMENT_GLOBAL_CONFIG::s_curVersion;

  int32_t m_ID = 0, _uResID = 0;
  std::string _sResName;
  eTerrainElementType mType = eTerrainElementType::eTET_Default;
  bool b_HasCollider = true;
  std::shared_ptr<ColliderShapeParamsBase> m_ColliderParam = std::make_shared<ColliderShapeCircleParams>();

  // A new circle, quad or triangle; other shapes are logged and change nothing.
  void CreateCollider(int32_t shapeType);
  void Load(KerrowStream& in, int32_t version);
  void Save(KerrowStream& out) const;
  void LoadFromTxt(ElementKerrowText& in, int32_t version);
  void SaveToTxt(ElementKerrowText& out) const;
};

class TerrainElementResource final : public Resource {
 public:
  using Data = std::shared_ptr<TerrainElementData>;
  explicit TerrainElementResource(ResInfoPtr resinfo = nullptr) : Resource(std::move(resinfo)) {}

  // None for an unknown number.
  Data GetTerrainElementData(int32_t id) const;
  int32_t count() const { return int32_t(m_MapAllNPC.size()); }

  // False when the number is taken.
  bool AddTerrainElement(int32_t id, Data data);
  void RemoveTerrainElement(int32_t id) { m_MapAllNPC.erase(id); }
  void RemoveAllElement() { m_MapAllNPC.clear(); }

  // What is damaged throws. A file that is too new is logged: the first takes it for an empty one, the second is false.
  void ReadFromStream(KerrowStream& in);
  bool ReadFromeTxt(ElementKerrowText& in);

  std::string GetOrgName() const override { return "npc"; }
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_bLoaded; }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override;

 private:
  OrderedMap<int32_t, Data> m_MapAllNPC;
  bool m_bLoaded = false;
};

}  // namespace client
