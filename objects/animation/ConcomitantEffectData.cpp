/*
 * Reads the companions and the tables that say which animation starts which, and writes single
 * companions back. A resource's stream goes through _LoadStream, which builds both maps aside and
 * then hands them to the two static maps that all resources share. LoadData and SaveData mirror
 * each other: a field that moves in one has to move in the other, or whatever follows it is
 * misread.
 */
#include "objects/animation/ConcomitantEffectData.h"

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"

namespace client {
namespace {

// A missing resource is no reason to refuse the name. The id is looked at as it stands, so a
// caller sets it before the name.
void setName(std::string& field, std::string name, int32_t resource, const char* warning) {
  field = std::move(name);
  if (!field.empty() && resource == 0) LDebug::Warning(warning, field);
}

std::map<int32_t, ConDataExt> readStates(KerrowStream& stream) {
  const int32_t count = stream.ReadInt();
  if (count >= 10000000) throw BadData("读写数据出错，可能用的px是旧版本的文件");
  std::map<int32_t, ConDataExt> states;
  for (int32_t i = 0; i < count && !stream.Overrun(); ++i) {
    ConDataExt& table = states[stream.ReadInt()];
    // An entry is an id and a position, 16 bytes. Two entries are stored as id, id, position,
    // position; equal sizes let one index serve both lists.
    table.Anim.resize(size_t(stream.ReadCount(16)));
    table.Pos.resize(table.Anim.size());
    for (int32_t& companion : table.Anim) companion = stream.ReadInt();
    for (Vec3& position : table.Pos) position = stream.ReadVector3();
  }
  return states;
}

}  // namespace

void ConcomitantEffectData::setEffectName(std::string name) {
  setName(m_strEffectName, std::move(name), m_uEffectID, "无效的px资源名字，无法找到");
}
void ConcomitantEffectData::setAudioName(std::string name) {
  setName(m_strAudioName, std::move(name), m_AudioID, "无效的资px源名字，无法找到");
}
void ConcomitantEffectData::setMaterialName(std::string name) {
  // An empty name is ignored here and the material stays, while the other two setters clear
  // theirs.
  if (!name.empty()) setName(m_strMaterialName, std::move(name), m_uMatID, "无效px的资源名字，无法找到");
}

void ConcomitantEffectData::LoadData(KerrowStream& stream) {
  m_cedID = stream.ReadInt();
  for (std::string* name : {&m_strName, &m_strAudioName, &m_strEffectName, &m_strMaterialName})
    *name = stream.ReadString();
  // An id follows only for a name that isn't empty: with an effect alone, a single number comes
  // after the four names.
  if (!m_strAudioName.empty()) m_AudioID = stream.ReadInt();
  if (!m_strEffectName.empty()) m_uEffectID = stream.ReadInt();
  if (!m_strMaterialName.empty()) m_uMatID = stream.ReadInt();
  for (float* seconds :
       {&m_fEffectDelayTime, &m_fAudioDelayTime, &m_fEDestroyTime, &m_fADestroyTime, &m_fMaterialDelayDestroyTime})
    *seconds = stream.ReadFloat();
  m_bDependObject = stream.ReadBool();
  m_uShake = stream.ReadBool();
  m_fShakeEndTime = stream.ReadFloat();
  // Read and dropped, as SaveData writes a false in this place; without it m_bFollower would get
  // that value.
  stream.ReadBool();
  m_bFollower = stream.ReadBool();
}

void ConcomitantEffectData::SaveData(KerrowStream& stream) const {
  stream.WriteInt(m_cedID);
  for (const std::string* name : {&m_strName, &m_strAudioName, &m_strEffectName, &m_strMaterialName})
    stream.WriteString(*name);
  if (!m_strAudioName.empty()) stream.WriteInt(m_AudioID);
  if (!m_strEffectName.empty()) stream.WriteInt(m_uEffectID);
  if (!m_strMaterialName.empty()) stream.WriteInt(m_uMatID);
  for (const float seconds :
       {m_fEffectDelayTime, m_fAudioDelayTime, m_fEDestroyTime, m_fADestroyTime, m_fMaterialDelayDestroyTime})
    stream.WriteFloat(seconds);
  stream.WriteBool(m_bDependObject);
  stream.WriteBool(m_uShake == 1);
  stream.WriteFloat(m_fShakeEndTime);
  stream.WriteBool(false);
  stream.WriteBool(m_bFollower);
}

void ConcomitantResource::_LoadStream(KerrowStream& stream) {
  auto models = ConcomitantEffectData::s_AllAnimConcomitant;
  auto companions = ConcomitantEffectData::s_AlldicConcomitant;
  for (int32_t left = stream.ReadCount(8); left > 0; --left) {
    const int32_t model = stream.ReadInt();
    // Replaces the model's whole table, so states that the file lacks are gone.
    models[model] = readStates(stream);
  }
  for (int32_t left = stream.ReadCount(40); left > 0; --left) {
    const auto companion = std::make_shared<ConcomitantEffectData>();
    companion->LoadData(stream);
    companions[companion->m_cedID] = companion;
  }
  // Checked before the handover below, so a throw loses just the copies.
  if (stream.Overrun()) throw BadData("the companions are cut off");
  ConcomitantEffectData::s_AllAnimConcomitant = std::move(models);
  ConcomitantEffectData::s_AlldicConcomitant = std::move(companions);
}

void ConcomitantResource::Clear() {
  ConcomitantEffectData::s_AllAnimConcomitant.clear();
  ConcomitantEffectData::s_AlldicConcomitant.clear();
}

bool ConcomitantResource::_LoadByCustom() {
  if (!GetStream() || GetStream()->Length() == 0) return false;
  _LoadStream(*GetStream());
  // Set after the load, so that one that threw leaves nothing for _DestoryRes to clear.
  m_bLoaded = true;
  return true;
}

void ConcomitantResource::_DestoryRes() {
  if (std::exchange(m_bLoaded, false)) Clear();
}

}  // namespace client
