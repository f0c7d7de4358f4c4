/*
 * Plays a merged effect by computing its look for the elapsed time and showing that on the
 * materials of its meshes. begin, used by the start and by Replay, gathers the materials and
 * resets the clock; onUpdate then advances the look, but only after begin has succeeded.
 */
#include "components/CustomAnimationController.h"

#include <algorithm>

#include "components/animation/EffectCombineDataBeta.h"
#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/text/StringProxy.h"
#include "platform/app/time.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

void CustomAnimationController::describe(ClassOf<CustomAnimationController>& c) {
  using C = CustomAnimationController;
  c.name("Varnel.CommonSystem.Proxy.CustomAnimationController").base<KerrowBehaviour>();
  c.save("m_combineData", &C::m_combineData).save("m_fSpeed", &C::m_fSpeed);
  FOR_SCRIPTS(Replay, SetSpeed);
}

// One without a place among the meshes is left alone.
void CustomAnimationController::FindAllCombinedObject(const SceneObject& inObject) {
  constexpr std::string_view kMerger = "merger";
  std::string number = inObject.name();
  if (number.find(kMerger) == number.npos) {
    for (const Transform* child : inObject.transform().children()) FindAllCombinedObject(child->object());
    return;
  }
  for (size_t at; (at = number.find(kMerger)) != number.npos;) number.erase(at, kMerger.size());
  // "merger12" leaves "12", the mesh's index in m_arrMaterial.
  const int32_t index = StringProxy::String2Int(number);
  auto* renderer = inObject.get<Renderer>();
  if (renderer && index >= 0 && size_t(index) < m_arrMaterial.size())
    m_arrMaterial[size_t(index)] = renderer->material();
}

void CustomAnimationController::begin(const char* noMaterial) {
  // Cleared first, so that after either error below onUpdate does nothing.
  m_bIsStart = false;
  if (!m_combineData) return LDebug::Error("合并资px源为空，资源已被释放");
  m_look = m_combineData->m_look;
  // A replay reuses the materials unless one of them has ended; then all are looked up again.
  if (m_arrMaterial.empty() || std::ranges::any_of(m_arrMaterial, [](auto& material) { return !material; })) {
    m_arrMaterial.assign(m_look.meshes.size(), nullptr);
    FindAllCombinedObject(object());
  }
  if (std::ranges::any_of(m_arrMaterial, [](auto& material) { return !material; }))
    return LDebug::Error(noMaterial + name() + ",请检查");
  m_bIsStart = true;
  m_fStartTame = gameTime();
  onUpdate();
}

void CustomAnimationController::onUpdate() {
  if (!m_bIsStart) return;
  // Speed scales the whole elapsed time: going from 1 to 2 after two seconds jumps from 2 to 4.
  m_combineData->UpdateCombinedObject(float(gameTime() - m_fStartTame) * m_fSpeed, m_look);
  m_look.Show(m_arrMaterial);
}

}  // namespace client
