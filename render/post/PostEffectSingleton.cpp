/*
 * Routes requests by world and type to a PostEffect in that world's group. AddPostEffect and
 * BorrowPostEffect go through add, which attaches the script if needed and sets the map's values
 * noted for it; RemovePostEffect and GiveBackPostEffect take the effect away once it is neither
 * opened nor borrowed. SetMapValue notes what a value replaced so that EndMapValues can undo it.
 * Two hooks let other code come in by plain numbers.
 */
#include "render/post/PostEffectSingleton.h"

#include <ranges>
#include <utility>

#include "core/Hooks.h"
#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "render/RenderSingleton.h"
#include "render/post/PostEffectCsv.h"
#include "render/post/PostEffectProxy.h"

namespace client {

// The quality may be set before the managers are started.
PostEffectSingleton::PostEffectSingleton()
    : SingletonOf(true, eSingletonInitDeclare::ePostEffectSingleton, eSingletonDeclare::ePostEffectSingleton) {
  hooks().allowPostEffect = [this](int32_t world, int32_t effect, bool allow) {
    SetAllowPostEffect(eWorldType(world), ePostEffectType(effect), allow);
  };
}

PostEffectSingleton::~PostEffectSingleton() {
  // Both hooks call into an instance, so the current one clears them before it is gone, while
  // another one leaves them alone.
  if (Inst() != this) return;
  hooks().allowPostEffect = {};
  PostEffectProxy::s_setPostEffect = {};
}

void PostEffectSingleton::InitSingleton() {
  if (!GlobalConfig::s_EngineMode)
    CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::ePostEffect, "posteffect", PostEffectCsv::CreateCSV);
  PostEffectProxy::s_setPostEffect = bind<&PostEffectSingleton::SetFloatProxy>(this);
}

void PostEffectSingleton::UnInitSingleton() { m_mapGroup.clear(); }

PostEffectGroup& PostEffectSingleton::AddGroup(eWorldType ew) {
  const CameraWorld* world = RenderSingleton::Inst()->GetCameraWorld(ew).get();
  PostEffectGroup& group = m_mapGroup[ew];
  // Set anew at each call; with null, for a world without a camera, LoadPostEffect attaches
  // nothing.
  group.SetCameraRoot(world ? world->GetRoot() : nullptr);
  return group;
}

void PostEffectSingleton::OnNewCamera(eWorldType ew) {
  if (const auto group = m_mapGroup.find(ew); group != m_mapGroup.end())
    for (const ePostEffectType id : group->second.Types()) add(ew, id);
}

PostEffect& PostEffectSingleton::add(eWorldType ew, ePostEffectType id) {
  const PostEffect* before = GetPostEffect(ew, id);
  // Asked before AddPostEffect, which may attach a script. Without this check, adding an effect
  // twice would apply the map's values twice: with 0.6 from the table and 0.9 from the map, the
  // second pass would note 0.9 as the value before, and 0.6 would be lost.
  const bool had = before && before->PostEffectScript();
  PostEffect& effect = AddGroup(ew).AddPostEffect(id);
  if (!had)
    for (MapValue& value : m_mapValues)
      if (value.world == ew && value.effect == id) apply(value);
  return effect;
}

PostEffect& PostEffectSingleton::AddPostEffect(eWorldType ew, ePostEffectType id) {
  PostEffect& effect = add(ew, id);
  effect.SetOpened(true);
  return effect;
}

void PostEffectSingleton::RemovePostEffect(eWorldType ew, ePostEffectType id) {
  PostEffect* effect = GetPostEffect(ew, id);
  if (!effect) return;
  effect->SetOpened(false);
  if (!effect->IsWanted()) m_mapGroup[ew].RemovePostEffect(id);
}

void PostEffectSingleton::BorrowPostEffect(eWorldType ew, ePostEffectType id) { add(ew, id).Borrow(); }

void PostEffectSingleton::GiveBackPostEffect(eWorldType ew, ePostEffectType id) {
  PostEffect* effect = GetPostEffect(ew, id);
  if (!effect) return;
  effect->GiveBack();
  if (!effect->IsWanted()) m_mapGroup[ew].RemovePostEffect(id);
}

PostEffect* PostEffectSingleton::GetPostEffect(eWorldType ew, ePostEffectType id) {
  const auto group = m_mapGroup.find(ew);
  return group == m_mapGroup.end() ? nullptr : group->second.GetPostEffect(id);
}

void PostEffectSingleton::SetAllowPostEffect(eWorldType ew, ePostEffectType id, bool bAllow) {
  // Makes the group if there is none, so a ban that comes before the first effect is kept.
  m_mapGroup[ew].SetPostEffectAllow(id, bAllow);
}

void PostEffectSingleton::SetFloat(eWorldType ew, ePostEffectType id, std::string_view name, float val, ValueFor whom) {
  if (PostEffect* effect = GetPostEffect(ew, id)) effect->SetFloat(name, val, whom);
}

void PostEffectSingleton::SetMapValue(eWorldType ew, ePostEffectType id, const std::string& name, float val) {
  // Noted even when the effect isn't there, since add applies it later. apply gets the list's own
  // element, so that what it notes in before is kept.
  apply(m_mapValues.emplace_back(MapValue{ew, id, name, val, {}}));
}

void PostEffectSingleton::apply(MapValue& value) {
  PostEffect* effect = GetPostEffect(value.world, value.effect);
  if (!effect) return;
  // Read before the field is overwritten. It is empty when the script lacks the field, and
  // EndMapValues then skips the entry.
  value.before = effect->GetFloat(value.name);
  effect->SetFloat(value.name, value.value);
}

// What somebody else has set since stays.
void PostEffectSingleton::EndMapValues() {
  // Undone from the last to the first. If a map set 0.9 over 0.6 and then 1.2, the field goes from
  // 1.2 to 0.9 to 0.6. From the front, the first entry would find 1.2 instead of its 0.9 and be
  // skipped, and the field would end at 0.9.
  for (const MapValue& value : std::exchange(m_mapValues, {}) | std::views::reverse)
    if (PostEffect* effect = GetPostEffect(value.world, value.effect);
        effect && value.before && effect->GetFloat(value.name) == value.value)
      effect->SetFloat(value.name, *value.before);
}

void PostEffectSingleton::SetFloatProxy(int32_t ew, int32_t id, const std::string& name, float val) {
  const eWorldType world = WorldType::IntToType(ew);
  const ePostEffectType effect = PostEffectType::GetPostEffectByUint(id);
  m_mapSets ? SetMapValue(world, effect, name, val) : SetFloat(world, effect, name, val);
}

void PostEffectSingleton::SetTexture(eWorldType ew, ePostEffectType id, std::string_view property, Texture* tex,
                                     ValueFor whom) {
  if (PostEffect* effect = GetPostEffect(ew, id)) effect->SetTexture(property, tex, whom);
}

void PostEffectSingleton::SetTextureByID(eWorldType ew, ePostEffectType id, const std::string& name, int32_t resId) {
  if (PostEffect* effect = GetPostEffect(ew, id)) effect->SetCusTexture(name, resId);
}

void PostEffectSingleton::SetConst(eWorldType ew, ePostEffectType id, int32_t passId, const std::string& name,
                                   std::vector<float> data, bool bFrag) {
  // Tested first, as operator[] would otherwise make an empty group.
  if (GetPostEffect(ew, id)) m_mapGroup[ew].SetPostEffectConst(id, passId, name, std::move(data), bFrag);
}

}  // namespace client
