#include "objects/FloatStringEffectManager.h"

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/floating/FloatStringResource.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "render/CameraWorld.h"
#include "render/RenderSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

// Looked up each time, as an update may bring another table and other clips.
static std::shared_ptr<const AnimationClipData> clipOf(const std::string& effectName) {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const ResourcePtr resource = resources.GetResource(DataConfig::s_FloatString);
  if (!resource) return nullptr;
  const auto* clips = dynamic_cast<const FloatStringResource*>(resource.get());
  const auto table = FloatStringCsv::Table();
  const FLOATSTRING_STRUCT* row = table->m_MapCsv.find(effectName);
  auto clip = clips && row ? clips->FindClip(row->strResName) : nullptr;
  resources.UnLoadResource(resource);
  return clip;
}

static Vec3 placeOf(const DisplayObjectVx* target, eBoneName bone) {
  const DynamicObject* object = target ? target->_GetInnerObject() : nullptr;
  if (!object) return Vec3(0);
  SceneObject* node = bone == eBoneName::eMax_Bone ? nullptr : object->GetBone(bone);
  return node ? node->transform().position() : object->GetPos();
}

void FloatStringEffectManager::describe(ClassOf<FloatStringEffectManager>& c) {
  c.name("FloatStringEffectManager").open("Inst", &Inst);
  c.msg("GetFloatStringCount", &FloatStringEffectManager::GetFloatStringCount);
}

void FloatStringEffectManager::InitSingleton() {
  if (GlobalConfig::s_EngineMode == 0)
    CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::eFloatString, "floatstring", FloatStringCsv::CreateCSV);
}

void FloatStringEffectManager::UnInitSingleton() {
  m_listEffect.clear();
  m_live = 0;
  mSpriteTransList.SetAtlas({}, nullptr);
}

void FloatStringEffectManager::SetFlowEffect(std::span<const int32_t> flow, const std::string& effectName,
                                             const DisplayObjectVx* target, eBoneName posName, Vec3 PosOffset) {
  Play(flow, clipOf(effectName), placeOf(target, posName) + PosOffset);
}

void FloatStringEffectManager::Play(std::span<const int32_t> flow, std::shared_ptr<const AnimationClipData> clip,
                                    Vec3 anchor) {
  if (!clip || GetFloatStringCount() > GlobalConfig::s_FloatStringMaxRenderCount) return;
  if (m_live == m_listEffect.size()) m_listEffect.emplace_back();
  Image3DFloatStringEffect& effect = m_listEffect[m_live++];
  effect.Play(std::move(clip), anchor);
  for (const int32_t key : flow) {
    if (const AtlasInfo* sprite = mSpriteTransList.GetAtlasInfo(key))
      effect.AddImage(*sprite);
    else
      LDebug::Error("图集中没有找到对应信息:", key);
  }
}

void FloatStringEffectManager::PrepareRender() {
  mSpriteTransList.Clear();
  size_t kept = 0;
  for (size_t i = 0; i < m_live; ++i) {
    Image3DFloatStringEffect& effect = m_listEffect[i];
    effect.Update(GlobalConfig::Time());
    if (effect.IsFinished()) continue;
    const RenderSingleton& render = *RenderSingleton::Inst();
    const auto& world = render.GetCameraWorld(eWorldType::eTrueWorld);
    Vec3 pixel;
    // What is behind the camera would appear mirrored.
    if (world && world->GetScreenPosByWorldPos(effect.WorldPosition() + render.GetCameraShakeBias(), pixel) &&
        pixel.z > 0)
      effect.CollectAllData(mSpriteTransList, Vec2(pixel));
    if (kept != i) std::swap(m_listEffect[kept], effect);
    ++kept;
  }
  m_live = kept;
  mSpriteTransList.Update();
}

}  // namespace client
