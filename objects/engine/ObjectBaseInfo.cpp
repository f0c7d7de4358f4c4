/*
 * Takes creation records from the pool or the heap, resets and copies them, and reads and writes
 * them as entities of a map. Load and Save go through the same fields in the same order without
 * any tags, so a change to one needs the same change in the other. A record on its way back first
 * passes through Destroy, which drops its references; the plain fields keep their old values until
 * Initialize.
 */
#include "objects/engine/ObjectBaseInfo.h"

#include "resources/tables/ResInfo.h"

namespace client {

ObjectBaseInfo* ObjectBaseInfo::Take() {
  PoolManager* pools = PoolManager::Inst();
  return pools ? pools->New<ObjectBaseInfo>(ePoolObjectType::eObjectBaseInfo) : new ObjectBaseInfo();
}

void ObjectBaseInfo::GiveBack(ObjectBaseInfo* info) {
  if (!info) return;
  info->Destroy();
  if (PoolManager* pools = PoolManager::Inst())
    pools->Delete(info);
  else
    PoolBase::end(info);
}

void ObjectBaseInfo::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  PoolObject::CloneTo(other, bShallowCopy);
  // Assigns the ObjectDescription part alone, so the target's ObjectDetails stay as they were.
  // m_mergeData is a shared pointer, so afterwards both records refer to the same merge data,
  // whatever bShallowCopy says.
  if (auto* record = dynamic_cast<ObjectBaseInfo*>(other)) static_cast<ObjectDescription&>(*record) = *this;
}

void ObjectBaseInfo::Initialize() {
  static_cast<ObjectDescription&>(*this) = {};
  static_cast<ObjectDetails&>(*this) = {};
  // Must follow the assignments above, which set these fields to true and -1.
  m_bTransparent = false;
  m_nLightIndex0 = m_nLightIndex1 = 0;
}

void ObjectBaseInfo::Destroy() {
  m_UserObject = m_UserObject1 = m_userData = {};
  m_mergeData = nullptr;
  m_ColliderParams = nullptr;
}

void ObjectBaseInfo::UpdateResInfo(const ResInfo& row) {
  m_strResName = row.m_OrgName;
  m_uResID = row.m_ResID;
}

void ObjectBaseInfo::Load(KerrowStream& stream) {
  m_nVersion = stream.ReadInt();
  for (Vec3* v : {&m_vPos, &m_vScale, &m_vRotate, &m_visibleBoundMin, &m_visibleBoundMax}) *v = stream.ReadVector3();
  m_bCanPick = stream.ReadBool();
  m_uShaderID = stream.ReadOneByte();
  for (bool* flag : {&m_bAutoStart, &m_bCastShadow, &m_bVisbile}) *flag = stream.ReadBool();
  m_uResID = stream.ReadInt();
  m_strResName = stream.ReadString();
  m_uUserData = stream.ReadInt();
  m_uUserData1 = stream.ReadInt();
  m_strName = stream.ReadString();
  m_eResType = ResType::IntToResType(stream.ReadInt());
  // Numbers that files may not name are replaced, not rejected: 17 becomes eModelObject.
  m_eObjectType = ObjectType::IntToObjectType(stream.ReadInt());
  m_elayer = LayerDefine::IntToType(stream.ReadInt());
  m_eCulllayer = CullLayerDefine::IntToType(stream.ReadInt());
  m_worldType = WorldType::IntToType(stream.ReadInt());
  m_bNeedShow = stream.ReadBool();
  m_bNeedDelay = stream.ReadBool();
  for (int32_t* n : {&m_nDelayMin, &m_nDelayMax, &m_nLightIndex0, &m_nLightIndex1}) *n = stream.ReadInt();

  // One check of Overrun covers all reads so far. The count is compared with what the rest of the
  // stream can hold before anything is added; if an entry took 30 bytes and 100 were left, 3 would
  // pass and 4 would throw. A negative count passes and reads no entries.
  const int32_t lightmaps = stream.ReadInt();
  if (stream.Overrun() || lightmaps > int64_t(stream.GetRest()) / LightmapInfo::Length())
    throw BadData("the record of the entity " + m_strName + " is cut short");
  // Entries are appended, so the record should come without lightmaps, as Initialize leaves it.
  for (int32_t i = 0; i < lightmaps; ++i) m_vLightMapInfos.emplace_back().Read(stream);
}

void ObjectBaseInfo::Save(KerrowStream& stream) const {
  stream.WriteInt(m_nVersion);
  for (const Vec3& v : {m_vPos, m_vScale, m_vRotate, m_visibleBoundMin, m_visibleBoundMax}) stream.WriteVector3(v);
  stream.WriteBool(m_bCanPick);
  stream.WriteOneByteByInt(m_uShaderID);
  for (const bool flag : {m_bAutoStart, m_bCastShadow, m_bVisbile}) stream.WriteBool(flag);
  stream.WriteInt(m_uResID);
  stream.WriteString(m_strResName);
  stream.WriteInt(m_uUserData);
  stream.WriteInt(m_uUserData1);
  stream.WriteString(m_strName);
  for (const int32_t n : std::initializer_list<int32_t>{m_eResType, m_eObjectType, m_elayer, m_eCulllayer, m_worldType})
    stream.WriteInt(n);
  stream.WriteBool(m_bNeedShow);
  stream.WriteBool(m_bNeedDelay);
  for (const int32_t n : {m_nDelayMin, m_nDelayMax, m_nLightIndex0, m_nLightIndex1, int32_t(m_vLightMapInfos.size())})
    stream.WriteInt(n);
  for (const LightmapInfo& lightmap : m_vLightMapInfos) lightmap.Save(stream);
}

}  // namespace client
