/*
 * Bakes the display's visible skins into still meshes at intervals and draws them, fading, where
 * they were taken. Update drives it all: it takes a copy when the interval has passed, then draws
 * each live one until its duration is over. An expired copy is only marked as free, and take fills
 * it again, so meshes and materials are created only when a copy needs more than it has. They
 * belong to this feature and last until Destroy.
 */
#include "objects/features/AfterImageFeature.h"

#include <algorithm>

#include "core/config/ShaderIds.h"
#include "graphics/ShaderManager.h"
#include "objects/engine/DynamicObject.h"
#include "objects/equipment/DisplayEquipmentMerge.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/gfx/skin/bake.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void AfterImageFeature::Update(float fTime, float fDTime) {
  if (!shown().m_enable || !IsInited()) return;
  const SceneObject& model = *m_object->GetObject();
  m_time += fDTime;
  if (m_time > shown().m_interval) {
    // What exceeds the interval is dropped: with frames of 0.15 seconds and an interval of 0.2, a
    // copy is taken at 0.30 and counting starts from 0. So one update takes one copy at most.
    m_time = 0;
    take(model);
  }
  for (AfterImageObject& image : m_images)
    if (image.m_enable) draw(image, model);
}

void AfterImageFeature::take(const SceneObject& model) {
  const auto unused = std::ranges::find(m_images, false, &AfterImageObject::m_enable);
  AfterImageObject& image = unused == m_images.end() ? m_images.emplace_back() : *unused;
  image.m_enable = true;
  image.m_position = model.transform().position();
  image.m_startTime = unscaledTime();
  // Duration and colour are copied, so a copy ends as it began even if the settings change or the
  // lent ones are taken back.
  image.m_duration = shown().m_duration;
  image.m_color = shown().m_mixedColor;
  // Only the count goes back to zero. If the last copy had 3 skins and this one has 2, the third
  // mesh and material stay in store and aren't drawn.
  image.m_used = 0;
  // Asked each time: what it wears may have changed.
  for (const SkinnedMeshRenderer* skin : model.getAllInChildren<SkinnedMeshRenderer>())
    if (skin->enabled() && skin->sharedMesh() && skin->sharedMaterial()) bakeInto(image, *skin);
}

void AfterImageFeature::bakeInto(AfterImageObject& image, const SkinnedMeshRenderer& skin) {
  // The parts of merged equipment share one picture.
  const bool merged = skin.object().name() == DisplayEquipmentMerge::kObjectName;
  Shader* shader = ShaderManager::Inst()->GetShader(merged ? ShaderIds::SHADER_MERGE_PLAYER_TRANSPARENT
                                                           : ShaderIds::SHADER_TRANSPARENT_TEXTURE);
  // Left before m_used grows, so a skin without a shader takes up no entry.
  if (!shader) return;
  if (image.m_used == image.m_data.size()) image.m_data.push_back({create<Mesh>(), create<Material>(shader)});
  AfterImageData& data = image.m_data[image.m_used++];
  bake(skin, *data.m_mesh);
  data.m_material->setShader(shader);
  data.m_material->setMainTexture(skin.sharedMaterial()->mainTexture());
  // Only position and rotation go in; a scale counts only as far as bake puts it into the
  // vertices.
  data.m_matrix = translation(skin.transform().position()) * glm::mat4_cast(skin.transform().rotation());
}

void AfterImageFeature::draw(AfterImageObject& image, const SceneObject& model) {
  const auto age = float(unscaledTime() - image.m_startTime);
  // A duration of 0 ends the copy here, before the division below.
  image.m_enable = age < image.m_duration;
  // It would lie over the display itself.
  if (!image.m_enable || glm::distance(model.transform().position(), image.m_position) < 0.001f) return;
  // This multiplies the alpha left by the last drawn frame. With a duration of 1 and alpha 1,
  // drawing at ages 0.25 and 0.5 gives 0.75 and then 0.375.
  image.m_color.a *= 1 - age / image.m_duration;
  for (const AfterImageData& data : std::span(image.m_data).first(image.m_used)) {
    data.m_material->setColor(image.m_color);
    drawMesh(*data.m_mesh, data.m_matrix, *data.m_material, model.layer());
  }
}

void AfterImageFeature::Clear() {
  for (AfterImageObject& image : m_images) image.m_enable = false;
}

void AfterImageFeature::Destroy() {
  for (const AfterImageObject& image : std::exchange(m_images, {}))
    for (const AfterImageData& data : image.m_data) {
      destroy(data.m_mesh);
      destroy(data.m_material);
    }
  Feature::Destroy();
}

void AfterImageFeature::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  Feature::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<AfterImageFeature*>(other);
  if (!copy) return;
  // The other display keeps its own alpha and takes over the rest. What an effect has lent isn't
  // passed on.
  const float alpha = copy->settings.m_mixedColor.a;
  copy->settings = settings;
  copy->settings.m_mixedColor.a = alpha;
}

}  // namespace client
