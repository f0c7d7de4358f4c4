/*
 * Holds the effects of one world in a map sorted by type, beside the set of forbidden types and
 * the editors' notes for each pass. AddPostEffect makes or finds the entry, lets it attach its
 * script to the current m_root and then applies the ban, which may have been set before the effect
 * was there.
 */
#include "render/post/PostEffectGroup.h"

#include <ranges>

#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/object/scene_object.h"

namespace client {

std::string POSTEFFECTINFO::ToString() const {
  const std::string pass = toText(uPassId);
  std::string text;
  // Textures 12 and 30 in pass 0 give "0^tex^0^12&0^tex^1^30&".
  for (int32_t i = 0; const int32_t id : vTexInfo) text += pass + "^tex^" + toText(i++) + "^" + toText(id) + "&";
  text += pass + "^target^" + toText(uTargetW) + "^" + toText(uTargetH) + "&";
  for (const auto& [constants, mark] : {std::pair{&vertexConsts, "^v"}, {&fragmentConsts, "^f"}})
    for (const auto& [name, values] : *constants) {
      text += pass + "^float4^" + name + mark;
      for (const float value : values) text += "^" + toText(value);
      text += "&";
    }
  return text;
}

PostEffect& PostEffectGroup::AddPostEffect(ePostEffectType peId) {
  PostEffect& effect = m_mapPostEffect.try_emplace(peId, peId).first->second;
  effect.LoadPostEffect(m_root.get());
  effect.SetEnable(!m_forbidden.contains(peId));
  return effect;
}

void PostEffectGroup::RemovePostEffect(ePostEffectType peId) {
  // Erasing the entry alone would leave the script on the camera, since PostEffect has no
  // destructor that removes it.
  if (PostEffect* effect = GetPostEffect(peId)) effect->RemoveEffectScript();
  m_mapPostEffect.erase(peId);
}

PostEffect* PostEffectGroup::GetPostEffect(ePostEffectType peId) {
  const auto found = m_mapPostEffect.find(peId);
  return found == m_mapPostEffect.end() ? nullptr : &found->second;
}

std::vector<ePostEffectType> PostEffectGroup::Types() const {
  const auto types = std::views::keys(m_mapPostEffect);
  return {types.begin(), types.end()};
}

void PostEffectGroup::SetPostEffectAllow(ePostEffectType peId, bool b) {
  // erase and insert tell whether the set changed; if it didn't, the script is left alone.
  if (b ? !m_forbidden.erase(peId) : !m_forbidden.insert(peId).second) return;
  if (PostEffect* effect = GetPostEffect(peId)) effect->SetEnable(b);
}

void PostEffectGroup::SetPostEffectConst(ePostEffectType peId, int32_t passId, const std::string& name,
                                         std::vector<float> data, bool bFrag) {
  const auto found = m_mapPostEffect.find(peId);
  if (found == m_mapPostEffect.end()) return;
  // The index is the place in the sorted map: with eBloom and eGray it is 1 for eGray, and 2 once
  // eMotionBlur is there too.
  if (POSTEFFECTINFO* info = GetPostEffectInfo(int32_t(std::distance(m_mapPostEffect.begin(), found)), passId))
    (bFrag ? info->fragmentConsts : info->vertexConsts).set(name, std::move(data));
}

POSTEFFECTINFO* PostEffectGroup::GetPostEffectInfo(int32_t peIndex, int32_t passId) {
  // As unsigned, -1 becomes 4294967295, so one comparison turns away negative and too large
  // numbers.
  if (uint32_t(peIndex) >= MAX_POSTEFFECTNUM)
    LDebug::Error("PostEffect数据下标太大:", peIndex);
  else if (uint32_t(passId) >= MAX_PASSNUM)
    LDebug::Error("PostEffect Pass数据下标太大:", passId);
  else
    return &m_vvPostEffectInfo.try_emplace({peIndex, passId}, passId).first->second;
  return nullptr;
}

}  // namespace client
