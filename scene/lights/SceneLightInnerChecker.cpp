/*
 * Feeds the small lights' values into the materials of one object. One of the three starts fills
 * the list of materials, the flags and the position, and Update then writes the current lights
 * into each listed material. While there is no light, that is written once and then skipped until
 * the lights return. Only StartWithDevelop changes shaders and notes the former materials, so
 * RestoreMaterials has something to give back only after it.
 */
#include "scene/lights/SceneLightInnerChecker.h"

#include "core/records/SCENE_LIGHT_GLOBAL_DATA.h"
#include "graphics/ShaderManager.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"
#include "scene/blocks/LightMapInfoCollection.h"

namespace client {

namespace {

// Shaders that show the small lights, and those whose place they take.
constexpr struct {
  int32_t id;
  // A row with fewer than four names leaves the rest empty, and litTwin passes over those.
  std::string_view name, replaced[4];
} s_mapShaders[] = {
    {33005,
     "Hidden/scene_light/sl_diffuse",
     {"Mobile/Diffuse", "varnel/3d/normal/static/diffuse", "varnel/surface/diffuse",
      "Hidden/varnel/scenelight/diffuse_spark"}},
    {33004,
     "Hidden/scene_light/sl_cutout",
     {"Legacy Shaders/Transparent/Cutout/Diffuse", "varnel/3d/normal/static/cutout", "varnel/surface/cutoff"}},
    {19012, "Hidden/scene_light/sl_leaf", {"varnel/terrain/anim_leaf"}},
    {33002,
     "Hidden/scene_light/sl_ground_surface",
     {"varnel/terrain/ground_surface", "T4MShaders/ShaderModel2/MobileLM/T4M 3 Textures for Mobile",
      "T4MShaders/ShaderModel2/MobileLM/T4M 4 Textures for Mobile"}},
    {33003, "Hidden/scene_light/sl_ground_surface_custom_map", {"varnel/terrain/ground_surface_custom_map"}},
    {32001, "varnel/water/water_flow", {"varnel/water/surface_water_flow"}}};

// The shader itself when it shows the lights already; none when it has no such twin.
Shader* litTwin(Shader& shader) {
  const std::string& name = shader.name();
  using Checker = SceneLightInnerChecker;
  // A shader with one of these prefixes is its own twin, so its model still gets materials of its
  // own and is updated.
  if (name.starts_with(Checker::s_strSceneLightSign) || name.starts_with(Checker::s_strMergeSceneLightSign))
    return &shader;
  // The whole name must match: "varnel/terrain/anim_leaf" leads to 19012, a longer name to
  // nothing. The number is used where there is a ShaderManager, the twin's name otherwise.
  for (const auto& twin : s_mapShaders)
    for (const std::string_view replaced : twin.replaced)
      if (!replaced.empty() && replaced == name)
        return ShaderManager::Inst() ? ShaderManager::Inst()->GetShader(twin.id) : Shader::find(twin.name);
  return nullptr;
}

}  // namespace

// Takes the values as they are. No shader is changed and nothing is noted in m_mapMat.
void SceneLightInnerChecker::StartRelease(const LightInfo& info) {
  m_bUse = info.m_use;
  m_bUseAll = info.m_useAll;
  m_vMat = info.m_materials;
  m_pos = info.m_position;
}

void SceneLightInnerChecker::StartWithMerged(Renderer& renderer) {
  m_bUse = true;
  m_vMat = {renderer.sharedMaterial()};  // nobody shares it
  m_pos = renderer.bounds().center;
}

void SceneLightInnerChecker::StartWithDevelop(SceneObject& node) {
  const std::vector<Renderer*> renderers = node.getAllInChildren<Renderer>();
  for (Renderer* renderer : renderers) {
    // The shared material is looked at first, so that a renderer without a twin keeps it and gets
    // no copy.
    Material* original = renderer->sharedMaterial();
    Shader* twin = original ? litTwin(original->shader()) : nullptr;
    if (!twin) continue;
    Material& own = *renderer->material();
    // Read before the shader changes and written back after, so that the material keeps its place
    // in the drawing order.
    const int queue = own.renderQueue();
    own.setShader(twin);
    own.setRenderQueue(queue);
    m_vMat.push_back(&own);
    // Noted only when material() gave another one than before; RestoreMaterials walks these pairs.
    if (&own != original) m_mapMat.emplace_back(renderer, original);
    m_bUse = true;
    // One ground shader is enough to set this for the whole object: "sl_ground_surface" does,
    // "sl_leaf" doesn't.
    m_bUseAll |= twin->name().find("ground") != std::string::npos;
  }
  // The middle of all renderers below the node, also of those that were passed over above.
  m_pos = BoundsOf(renderers).center;
}

void SceneLightInnerChecker::RestoreMaterials() {
  m_vMat.clear();  // the copies end when nobody holds them
  // A renderer that has ended meanwhile is skipped. The reset that follows clears m_bUse too, so
  // Update does nothing until the next start.
  for (const auto& [renderer, original] : m_mapMat)
    if (renderer) renderer->setSharedMaterial(original.get());
  *this = {};
}

Bounds SceneLightInnerChecker::BoundsOf(std::span<Renderer* const> renderers) {
  if (renderers.empty()) return {};
  // Begins with the first box and not with an empty one, which would draw the origin in: 10 to 12
  // and 14 to 15 give 10 to 15, not 0 to 15.
  Bounds all = renderers[0]->bounds();
  for (const Renderer* renderer : renderers.subspan(1)) all = merged(all, renderer->bounds());
  return all;
}

void SceneLightInnerChecker::Update() {
  const bool dark = !SCENE_LIGHT_GLOBAL_DATA::s_bUse;
  // The first dark frame still passes, as m_bNoLight is false then, and wipes the last light from
  // the materials. The following ones stop here.
  if (!m_bUse || (dark && m_bNoLight)) return;
  m_bNoLight = dark;
  for (const Ref<Material>& material : m_vMat)
    if (material) SCENE_LIGHT_GLOBAL_DATA::SetToMaterial(*material, m_bUseAll, m_pos, 0);
}

void SceneLightInnerChecker::GoDark() const {
  for (const Ref<Material>& material : m_vMat)
    if (material && m_bUse) SCENE_LIGHT_GLOBAL_DATA::TakeFromMaterial(*material, m_bUseAll);
}

}  // namespace client
