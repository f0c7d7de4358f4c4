/*
 * Reads terrain elements from a binary stream or from text into a table by number, and writes
 * single ones back. Both forms share the templates read() and write(), as the two streams have the
 * same calls; only the collider's own record needs a call of another name, which the four methods
 * of TerrainElementData add at the end. Both readers empty the table first, then take the version,
 * s_extDataFlag, the count and the elements, and set m_bLoaded last.
 */
#include "scene/environment/TerrainElementResource.h"

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "core/text/ElementKerrowText.h"
#include "platform/base/number.h"

namespace client {

using Config = TERRAIN_ELEMENT_GLOBAL_CONFIG;

// One element

void TerrainElementData::CreateCollider(int32_t shapeType) {
  if (shapeType == eColliderShapeType::CST_Circle)
    m_ColliderParam = std::make_shared<ColliderShapeCircleParams>();
  else if (shapeType == eColliderShapeType::CST_Quad)
    m_ColliderParam = std::make_shared<ColliderShapeQuadParams>();
  else if (shapeType == eColliderShapeType::CST_Triangle)
    m_ColliderParam = std::make_shared<ColliderShapeTriangleParams>();
  else
    LDebug::Error("暂不支持");
}

// These two do all but the collider's own record, and tell whether one follows.
template <class Stream>
static bool read(Stream& in, int32_t version, TerrainElementData& data) {
  data.m_ID = in.ReadInt();
  data._uResID = in.ReadInt();
  data._sResName = in.ReadString();
  // Data of version 1 holds no type, and reading one there would shift all that follows.
  data.mType = version > 1 ? TerrainElementType::IntToType(in.ReadInt()) : eTerrainElementType::eTET_Default;
  data.b_HasCollider = in.ReadBool();
  if (data.b_HasCollider) data.CreateCollider(in.ReadInt());
  return data.b_HasCollider;
}

template <class Stream>
static bool write(Stream& out, const TerrainElementData& data) {
  out.WriteInt(data.m_ID);
  out.WriteInt(data._uResID);
  out.WriteString(data._sResName);
  // Written whatever version was read, so the output has the layout that read() expects for
  // versions above 1.
  out.WriteInt(data.mType);
  out.WriteBool(data.b_HasCollider);
  if (data.b_HasCollider) out.WriteInt(data.m_ColliderParam->mType);
  return data.b_HasCollider;
}

void TerrainElementData::Load(KerrowStream& in, int32_t version) {
  if (read(in, version, *this)) m_ColliderParam->Load(in);
}
void TerrainElementData::Save(KerrowStream& out) const {
  if (write(out, *this)) m_ColliderParam->Save(out);
}
void TerrainElementData::LoadFromTxt(ElementKerrowText& in, int32_t version) {
  if (read(in, version, *this)) m_ColliderParam->LoadFromTxt(in);
}
void TerrainElementData::SaveToTxt(ElementKerrowText& out) const {
  if (write(out, *this)) m_ColliderParam->SaveToTxt(out);
}

// All of them

TerrainElementResource::Data TerrainElementResource::GetTerrainElementData(int32_t id) const {
  // This is only logged; the lookup goes on.
  if (IsDestroyed()) LDebug::Error("NPC资源未加载");
  return m_MapAllNPC.get(id);
}

bool TerrainElementResource::AddTerrainElement(int32_t id, Data data) {
  // Null data gets the same warning as a number in use.
  if (data && m_MapAllNPC.add(id, data).second) return true;
  LDebug::Warning("ID已被使用", id);
  return false;
}

bool TerrainElementResource::_LoadByCustom() {
  if (!GetStream() || GetStream()->Length() == 0) return false;
  ReadFromStream(*GetStream());
  return true;
}

void TerrainElementResource::ReadFromStream(KerrowStream& in) {
  _DestoryRes();
  if (const int32_t version = Config::s_dataVersion = in.ReadInt(); version > Config::s_curVersion) {
    LDebug::Error("引擎版本过低");
  } else {
    Config::s_extDataFlag = in.ReadString();
    // The count alone doesn't end the loop: a damaged one could keep it going long after the
    // stream's end.
    for (int32_t left = in.ReadInt(); left > 0 && !in.Overrun(); --left) {
      const Data data = std::make_shared<TerrainElementData>();
      data->Load(in, version);
      m_MapAllNPC.set(data->m_ID, data);
    }
  }
  // Thrown before m_bLoaded is set, so a file cut short doesn't count as loaded, though the
  // elements read so far stay in the table.
  if (in.Overrun()) throw BadData("the terrain elements end too soon");
  m_bLoaded = true;
}

bool TerrainElementResource::ReadFromeTxt(ElementKerrowText& in) {
  _DestoryRes();
  const int32_t version = Config::s_dataVersion = in.ReadInt();
  if (version > Config::s_curVersion) {
    LDebug::Error("NPC数据读取异常，无法使用低版本逻辑(" + toText(Config::s_curVersion) +
                  ") 解析高版本数据(" + toText(version) + "）");
    return false;
  }
  Config::s_extDataFlag = in.ReadString();
  // The tokens that are passed over are for the reader's eye.
  int32_t left = in.ReadInt();
  for (in.ReadString(); left > 0; --left) {
    // The number stands twice in the text: here as the key, and again as the element's first
    // field, which goes into m_ID.
    const int32_t id = in.ReadInt();
    const Data data = std::make_shared<TerrainElementData>();
    in.ReadString();
    data->LoadFromTxt(in, version);
    in.ReadString();
    m_MapAllNPC.set(id, data);
  }
  return m_bLoaded = true;
}

void TerrainElementResource::_DestoryRes() {
  RemoveAllElement();
  m_bLoaded = false;
}

}  // namespace client
