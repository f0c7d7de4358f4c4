/*
 * Runs the effect tracks that act on the view: a camera shake, an instance carried in front of the
 * camera, and a post effect. The last two get their resource through LoadingTrack, which
 * instantiates it once it is loaded and hands the instance to OnLoaded(), within load() or in a
 * later frame. What TryEffectLocation() starts, OnDestroy() takes back, and a derived class does
 * its own part of that before it calls LoadingTrack::OnDestroy(). The shakes share the static list
 * s_shaking, whose last entry is the one the camera plays.
 */
#include "effects/tracks/ScreenTracks.h"

#include "core/config/GlobalConfig.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"
#include "render/post/PostEffectCsv.h"
#include "render/post/PostEffectSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

// The cast turns a negative world into a huge number, so one comparison refuses values at both
// ends. The result may be null, and callers have to check it.
static CameraWorld* cameraWorld(eWorldType world) {
  const RenderSingleton* render = RenderSingleton::Inst();
  return render && uint32_t(world) < eWorldType::eMaxWorld ? render->GetCameraWorld(world).get() : nullptr;
}

bool CameraEffectElement::TryEffectLocation() {
  if (!concernsPlayer()) return false;
  m_began = m_fCurUpdateTime;
  s_shaking.push_back(this);
  shake();
  return true;
}

void CameraEffectElement::shake() const {
  CameraWorld* world = cameraWorld(eWorldType::eTrueWorld);
  if (!world) return;
  // A resumed shake gets the time that is left and the speeds it would have by now. With a
  // duration of 2, an x speed of 5 and an x decay of 1, it goes on after 0.5 with 1.5 and 4.5.
  const float done = m_fCurUpdateTime - m_began;
  world->StartShake({m_data._bIsShakeFocus, m_data.duration() - done, m_data._fXSpeed - m_data._fXDecay * done,
                     m_data._fYSpeed - m_data._fYDecay * done, m_data._fZSpeed - m_data._fZDecay * done,
                     m_data._fXDecay, m_data._fYDecay, m_data._fZDecay},
                    GetEffectUpdateScaleFactor());
}

void CameraEffectElement::OnDestroy(bool toTargetState) {
  // Asked before the erase, because only the end of the last entry changes what the camera plays.
  // One further down, or one that never began, goes without a call to the camera.
  const bool shook = !s_shaking.empty() && s_shaking.back() == this;
  std::erase(s_shaking, this);
  if (!shook) return;
  if (!s_shaking.empty()) return s_shaking.back()->shake();
  if (CameraWorld* world = cameraWorld(eWorldType::eTrueWorld)) world->StopShake();
}

// --- With a resource

bool LoadingTrack::load() {
  if (m_data._uResID == 0) return false;
  m_onLoaded = whileAlive([this](const ResourcePtr&) { instantiate(); });
  m_resource = ResourceSingleton::Inst()->LoadResourceByID(m_data._uResID, m_onLoaded, 2);
  // If the callback runs inside LoadResourceByID, m_resource is still null and instantiate() does
  // nothing; this line then makes up for it.
  if (m_resource && m_resource->IsLoaded()) instantiate();
  return m_resource != nullptr;
}

void LoadingTrack::instantiate() {
  // Lets the instance be made once, whichever of the two ways comes first, and none after
  // OnDestroy() has emptied m_resource.
  if (!m_resource || !m_instance.isNone()) return;
  m_instance = m_resource->InstantiateGameObjectAndCombine(CullLayerDefine::World2Layer(m_location._WorldType));
  OnLoaded(m_instance);
}

void LoadingTrack::OnDestroy(bool toTargetState) {
  const ResourcePtr resource = std::exchange(m_resource, nullptr);
  if (!resource) return;
  // The instance goes back while the resource is still held, and only then is the resource let go.
  if (!m_instance.isNone()) resource->DestroyGameObject(std::exchange(m_instance, {}));
  if (ResourceSingleton* resources = ResourceSingleton::Inst()) resources->UnLoadResource(resource, m_onLoaded);
}

bool SpriteElementTrack::TryEffectLocation() {
  // The result doesn't matter here: the track starts anyway and shows nothing unless OnLoaded()
  // comes.
  load();
  return true;
}

void SpriteElementTrack::OnLoaded(const Value& instance) {
  const CameraWorld* world = cameraWorld(m_location._WorldType);
  m_objEffect = InstanceAs<SceneObject>(instance);
  if (!m_objEffect || !world || !world->GetCamera()) return;
  Transform& camera = Ref<Camera>(world->GetCamera())->transform();
  m_objEffect->transform().setPosition(camera.position() + camera.forward() * 10.f);
  m_objEffect->transform().setParent(&camera, Transform::Keep::World);
  if (GlobalConfig::Is2DGame()) {  // there figures cover also what is nearer
    auto& group = m_objEffect->findOrAdd<SortingGroup>();
    group.sortingLayer = SortingLayer::idOf("Top Most");
    group.sortingOrder = INT32_MAX;
  }
  // The visibility may have changed during loading, when OnVisibleChange() had no object to act
  // on.
  m_objEffect->setActive(isVisible());
}

void SpriteElementTrack::OnVisibleChange() {
  if (m_objEffect) m_objEffect->setActive(isVisible());
}

void SpriteElementTrack::OnDestroy(bool toTargetState) {
  // Taken off the camera before the base class gives the instance back to its resource.
  if (const Ref<SceneObject> object = std::exchange(m_objEffect, nullptr))
    object->transform().setParent(nullptr, Transform::Keep::World);
  LoadingTrack::OnDestroy(toTargetState);
}

// --- Post effects

bool PostEffectElementTrack::TryEffectLocation() {
  if (!PostEffectSingleton::Inst() || !cameraWorld(m_location._WorldType)) return true;
  m_hasRunTime = 0;
  m_values = KeyCurve(m_vKeys);
  // Nothing is added yet, so this merely notes the value, and add() applies it.
  if (m_values.changes()) SetValue(m_values.first());
  const POSTEFFECTSTRUCT* row = PostEffectCsv::Row(m_data._ePostEffectType);
  if (row && !row->needSetTexture.empty()) m_texName = row->needSetTexture[0];
  // With a texture name the effect is added by OnLoaded(), perhaps within load() itself. Without
  // one, or when load() fails, it is added here without a texture.
  if (m_texName.empty() || !load()) add();
  return true;
}

void PostEffectElementTrack::OnLoaded(const Value& instance) {
  add();
  PostEffectSingleton::Inst()->SetTexture(m_location._WorldType, m_data._ePostEffectType, m_texName,
                                          InstanceAs<Texture>(instance), ValueFor::Borrowers);
}

void PostEffectElementTrack::add() {
  if (std::exchange(m_isAdded, true)) return;
  PostEffectSingleton::Inst()->BorrowPostEffect(m_location._WorldType, m_data._ePostEffectType);
  if (m_value) SetValue(*m_value);
}

bool PostEffectElementTrack::UpdateCustom(float fDTime) {
  // The time runs on while a texture loads, so the effect appears with the value of that moment
  // and not with the first key.
  if (m_values.changes()) SetValue(m_values.advanceTo(m_hasRunTime += fDTime));
  return true;
}

// Keeps the value in any case, but passes it on only while the effect is added. A type takes as
// many components as it has names: keys of (3, 8, 5) set the offset of eDepthOfField to 3 and its
// depth to 8, and the 5 is dropped because the third name is null. A type that isn't in the table
// gets nothing.
void PostEffectElementTrack::SetValue(Vec3 value) {
  // What x, y and z of the keys mean.
  static constexpr struct {
    ePostEffectType type;
    const char* names[3];
  } parameters[] = {{ePostEffectType::eDepthOfField, {"offset", "depth"}},
                    {ePostEffectType::eSceneDistortion, {"Power", "Offset", "Scale"}},
                    {ePostEffectType::eDepthDistortionEffect, {"strength"}},
                    {ePostEffectType::eMotionBlurPlus, {"density", "range"}}};
  m_value = value;
  if (!m_isAdded) return;
  for (const auto& [type, names] : parameters)
    for (int i = 0; type == m_data._ePostEffectType && i < 3 && names[i]; ++i)
      PostEffectSingleton::Inst()->SetFloat(m_location._WorldType, type, names[i], value[i], ValueFor::Borrowers);
}

void PostEffectElementTrack::OnDestroy(bool toTargetState) {
  m_isAdded = false;
  // Also one whose texture is still to come ends the effect for the others.
  if (m_bEffectedLocation && PostEffectSingleton::Inst())
    PostEffectSingleton::Inst()->GiveBackPostEffect(m_location._WorldType, m_data._ePostEffectType);
  LoadingTrack::OnDestroy(toTargetState);
}

}  // namespace client
