/*
 * Loads an animation clip in two steps and works out durations from the resource row alone.
 * _LoadByCustom parses the stream into plain data, and OnLoaded then turns that into the clip and
 * drops the data. In develop mode no bytes are parsed and the clip arrives through SetGameObject.
 */
#include "resources/types/AnimationResource.h"

#include "components/animation/AnimationDataParseUtil.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "platform/gfx/anim/clip.h"
#include "platform/registry/registry.h"
#include "resources/DependResources.h"
#include "resources/ResourceSingleton.h"
#include "resources/tables/AnimationCsv.h"

namespace client {

namespace {

// The row's extra number: the animation in the top byte, milliseconds below it.
int32_t indexOf(int32_t extra) { return int32_t(uint32_t(extra) >> 24); }
// With 0x020005DC the low 24 bits are 1500, so this gives 1.5 seconds, and indexOf gives 2.
float secondsOf(int32_t extra) { return float(extra & 0xffffff) * 0.001f; }

}  // namespace

AnimationResource::AnimationResource(ResInfoPtr resinfo)
    : Resource(std::move(resinfo)), m_nIndex(indexOf(GetResInfo()->m_ResExr)) {
  // The figure's "stand" animation, if it is another one, is needed first.
  const int32_t* stand = GetResInfo()->m_ResExrobj.as<int32_t>();
  // A row whose number is 0 names no animation and gets no dependency.
  if (stand && GetResInfo()->m_ResExr != 0) DependResource().AddNeedResourceID(*stand);
}

float AnimationResource::GetAnimationLife(int32_t uResID) {
  const int32_t extra = ResourceSingleton::Inst()->GetResourceExr(uResID);
  // A number of 0 skips the loop lookup and yields 0 seconds.
  return extra != 0 && AnimationCsv::IsLoop(indexOf(extra)) ? kForEver : secondsOf(extra);
}

float AnimationResource::GetAnimationClipLife(int32_t uResID) {
  return secondsOf(ResourceSingleton::Inst()->GetResourceExr(uResID));
}

bool AnimationResource::IsLoadBytes() const { return !GlobalConfig::UseDevelop(); }

bool AnimationResource::_LoadByCustom() {
  if (!IsLoadBytes()) return IsLoaded();
  if (!GetStream()) return false;
  auto data = std::make_unique<AnimationClipData>();
  data->Read(*GetStream());
  if (GetStream()->Overrun()) throw BadData("the clip is cut short");
  m_cAnimationClipData = std::move(data);
  return true;
}

void AnimationResource::OnLoaded(int32_t nUseData) {
  if (m_cAnimationClipData) m_cAnimationClip = AnimationDataParseUtil::TransToAnimationClip(*m_cAnimationClipData);
  m_cAnimationClipData = nullptr;
  Resource::OnLoaded(nUseData);
}

void AnimationResource::SetGameObject(Object* obj) {
  // The first clip stays; a later object is ignored.
  if (!m_cAnimationClip) m_cAnimationClip = as<AnimationClip>(obj);
}

void AnimationResource::_DestoryRes() {
  // Only a clip built here from bytes is destroyed. One that was handed in is merely let go.
  if (IsLoadBytes()) destroyNow(m_cAnimationClip);
  m_cAnimationClip = nullptr;
}

Value AnimationResource::InstantiateGameObject(int32_t) { return m_cAnimationClip; }

}  // namespace client
