/*
 * Reads and writes single animation events and keeps the shared table of them by number. LoadNode
 * and SaveNode go through the fields in the same order, so a change to one needs its match in the
 * other. A new event goes into the slot of its number, where Find looks it up.
 */
#include "objects/animation/AnimationEventNode.h"

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "core/text/StringProxy.h"
#include "platform/base/number.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

void AnimationEventNode::AddExrAnimationNode(std::shared_ptr<AnimationEventNode> node) {
  if (!node) return;
  // Read before the move below, which leaves `node` empty.
  const int32_t id = node->m_AnimEventID;
  if (!IsEventId(id)) return LDebug::Error("无效的动画事件", id);
  s_AllAnimationNodes[size_t(id)] = std::move(node);
}

void AnimationEventNode::SetMinAnimationTime(int32_t id, float fTime) {
  const AnimationEventNode* node = Find(id);
  if (!node) return LDebug::Error("无效的动画事件", id);
  for (const int32_t animation : node->m_uAnimationID) AnimationCsv::SetMinAnimationTime(animation, fTime);
}

std::vector<int32_t> AnimationEventNode::ReadAnimations(KerrowStream& stream, int32_t first) {
  // 0 would count as an animation here, so callers deal with it before the call.
  if (first >= 0) return {first};
  std::vector<int32_t> animations(size_t(stream.ReadCount(4)));
  for (int32_t& id : animations) id = stream.ReadInt();
  return animations;
}

void AnimationEventNode::WriteAnimations(KerrowStream& stream, const std::vector<int32_t>& animations) {
  // The marker comes even for a single animation: {7} is written as -1, 1, 7.
  stream.WriteInt(-1);
  stream.WriteInt(int32_t(animations.size()));
  for (const int32_t id : animations) stream.WriteInt(id);
}

void AnimationEventNode::LoadNode(KerrowStream& stream, int32_t version) {
  m_AnimEventID = stream.ReadInt();
  if (!IsEventId(m_AnimEventID)) throw BadData("无效的动画事件" + toText(m_AnimEventID));
  const int32_t anim = stream.ReadInt();
  m_uAnimationID = ReadAnimations(stream, anim == 0 ? 1 : anim);
  m_endReturn = stream.ReadInt();
  m_sameBreak = stream.ReadInt();
  m_uBreakLevel = stream.ReadInt();
  m_fLife = stream.ReadFloat();
  m_fProtectedTime = stream.ReadFloat();
  m_fAnimationFade = stream.ReadFloat();
  m_strName = stream.ReadString();
  // "run@12" leaves "run" as the name and turns "12" into the concomitant id.
  if (const size_t at = m_strName.find('@'); at != std::string::npos) {
    m_uConcomitantID = StringProxy::String2Int(std::string_view(m_strName).substr(at + 1));
    m_strName.erase(at);
  }
  stream.ReadBool();
  // Older files leave the group at its default of 0.
  if (version >= 4) m_nGroup = stream.ReadInt();
}

void AnimationEventNode::SaveNode(KerrowStream& stream) const {
  stream.WriteInt(m_AnimEventID);
  WriteAnimations(stream, m_uAnimationID);
  for (const int32_t number : {m_endReturn, m_sameBreak, m_uBreakLevel}) stream.WriteInt(number);
  for (const float number : {m_fLife, m_fProtectedTime, m_fAnimationFade}) stream.WriteFloat(number);
  // Puts the id back behind the name, cutting at an "@" already there so that there is one suffix.
  stream.WriteString(m_uConcomitantID == 0 ? m_strName
                                           : m_strName.substr(0, m_strName.find('@')) + "@" + toText(m_uConcomitantID));
  stream.WriteBool(false);
  stream.WriteInt(m_nGroup);
}

}  // namespace client
