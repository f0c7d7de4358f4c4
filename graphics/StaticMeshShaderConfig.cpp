#include "graphics/StaticMeshShaderConfig.h"

#include <algorithm>
#include <iterator>

#include "platform/gfx/material/material.h"
#include "platform/gfx/material/property_id.h"

namespace client {

namespace {

struct MeshRow {
  std::string_view source, merged, secondSource;
};
constexpr MeshRow kMeshes[StaticMeshShaderConfig::ShaderNum] = {
    {"varnel/lit/diffuse", "Hidden/merge/static/diffuse"},
    {"varnel/lit/cutout", "Hidden/merge/static/cutout"},
    {"varnel/3d/normal/opaque/texture", "Hidden/merge/static/opaque/texture"},
    {"varnel/3d/normal/transparent/texture", "Hidden/merge/static/transparent/texture"},
    {"varnel/particle/particle_uv_add", "varnel/particle/particle_uv_add"},
    {"Hidden/varnel/scenelight/shadow_branch_opaque", "Hidden/merge/scenelight/shadow_branch_opaque"},
    {"Hidden/varnel/scenelight/shadow_branch_transparent", "Hidden/merge/scenelight/shadow_branch_transparent"},
    {"varnel/surface/diffuse", "Hidden/merge/scene_light/sl_lightmap_diffuse"},
    {"varnel/surface/cutoff", "Hidden/merge/scene_light/sl_lightmap_cutout", "varnel/scenelight/surface_cutout_spark"},
    {"varnel/surface/transparent", "Hidden/merge/scene_light/sl_lightmap_transparent"},
};
constexpr std::string_view kTwoBranches = "varnel/scenelight/surface_cutout_spark_dark";

struct EffectRow {
  std::string_view source, merged;
  bool uvAnimated;
  int32_t still;  // whose source draws it when it doesn't move
  std::string_view billboard;
};
constexpr EffectRow kEffects[StaticMeshShaderConfig::s_EffectShaderNum] = {
    {"varnel/particle/particle_add_color_vertex_colored", "Hidden/merge/particle/particle_add_vertex_colored", false, 0,
     "Hidden/merge/particle/merge_static_add_vertex_billboard"},
    {"varnel/particle/particle_alpha_color_vertex_colored", "Hidden/merge/particle/particle_alpha_vertex_colored",
     false, 1},
    {"varnel/particle/particle_uv_add_vertex_colored", "Hidden/merge/particle/particle_uv_add_vectex_colored", true, 1},
    {"varnel/particle/particle_uv_alpha_vertex_colored", "Hidden/merge/particle/particle_uv_alpha_vectex_colored", true,
     3},
    {"varnel/particle/particle_add_color", "Hidden/merge/particle/particle_add_color", false, 4,
     "Hidden/merge/particle/merge_static_add_color_billboard"},
    {"varnel/particle/particle_alpha_color", "Hidden/merge/particle/particle_alpha_color", false, 5},
    {"varnel/particle/particle_uv_add", "Hidden/merge/particle/particle_uv_add", true, 6},
    {"varnel/particle/particle_uv_alpha", "Hidden/merge/particle/particle_uv_alpha", true, 7},
};

// The row that fits, or -1.
int32_t find(const auto& rows, auto fits) {
  const auto row = std::ranges::find_if(rows, fits);
  return row == std::end(rows) ? -1 : int32_t(row - std::begin(rows));
}
// The row of that index, or none.
auto at(const auto& rows, int32_t index) {
  return index >= 0 && index < int32_t(std::size(rows)) ? &rows[index] : nullptr;
}

}  // namespace

int32_t StaticMeshShaderConfig::ShaderNameToIndex(std::string_view name) {
  if (name.empty()) return -1;
  return find(kMeshes, [&](const MeshRow& row) { return row.source == name || row.secondSource == name; });
}

std::string_view StaticMeshShaderConfig::IdToShaderName(int32_t index) {
  const MeshRow* row = at(kMeshes, index);
  return row ? row->merged : "";
}

Shader* StaticMeshShaderConfig::IdToShader(int32_t index) { return Shader::find(IdToShaderName(index)); }

bool StaticMeshShaderConfig::IsTargetShader(std::string_view name) {
  return find(kMeshes, [&](const MeshRow& row) { return row.merged == name; }) >= 0;
}

std::string_view StaticMeshShaderConfig::GetBranchShader(const Material* material) {
  if (!material || material->shader().name() != kTwoBranches) return "";
  return kMeshes[material->getFloat("_transparent") != 0 ? 6 : 5].source;
}

int32_t StaticMeshShaderConfig::EffectShaderToIndex(std::string_view name) {
  return find(kEffects, [&](const EffectRow& row) { return row.source == name; });
}

Shader* StaticMeshShaderConfig::IdToEffectShader(int32_t index) {
  const EffectRow* row = at(kEffects, index);
  return row ? Shader::find(row->merged) : nullptr;
}

Shader* StaticMeshShaderConfig::IdToStaticEffectShader(int32_t index, bool isBillboard) {
  const EffectRow* row = at(kEffects, index);
  return row ? Shader::find(isBillboard ? row->billboard : kEffects[row->still].source) : nullptr;
}

bool StaticMeshShaderConfig::MaterialIsUVShader(int32_t index) {
  const EffectRow* row = at(kEffects, index);
  return row && row->uvAnimated;
}

bool StaticMeshShaderConfig::HaveFilterTexture(std::string_view name) {
  return name == kEffects[2].merged || MaterialIsUVShader(EffectShaderToIndex(name));
}

void StaticMeshShaderConfig::InitCombineEffectPropertyID() {
  if (nArrTintColor != -1) return;
  nArrTintColor = propertyId(strArrTintColor);
  nArrScroll = propertyId(strArrScroll);
  nArrUVTrans = propertyId(strArrUVTrans);
  nArrUVTrans2 = propertyId(strArrUVTrans2);
  nArrMultiplier = propertyId(strArrMultiplier);
  nArrMatrix = propertyId(strArrMatrix);
  nArrMatrixRow0 = propertyId(strArrMatrixRow0);
  nArrMatrixRow1 = propertyId(strArrMatrixRow1);
  nArrMatrixRow2 = propertyId(strArrMatrixRow2);
}

}  // namespace client
