/*
 * Maps shader names to small indexes, and these back to the shaders that draw merged meshes or
 * effects. Two constant tables hold everything: a row's position is its index, so callers go from
 * a source name to an index and from there to a merged shader. Some methods also name rows by
 * number, which ties them to the order of the tables. The only state that changes is the set of
 * property ids, which InitCombineEffectPropertyID must fill before they are used.
 */
#include "graphics/StaticMeshShaderConfig.h"

#include <algorithm>
#include <iterator>

#include "platform/gfx/material/material.h"
#include "platform/gfx/material/property_id.h"

namespace client {

namespace {

using Config = StaticMeshShaderConfig;

struct MeshRow {
  std::string_view source, merged, secondSource;
};
// The order is part of the interface, since the position is the index. Fewer rows than ShaderNum
// would still compile and leave empty rows at the end, so the two must change together.
constexpr MeshRow kMeshes[StaticMeshShaderConfig::ShaderNum] = {
    {Config::strDiffuseShader, Config::strMergeDiffuse},
    {Config::strOldCutoff, Config::strMergeCutoff},
    {Config::strOpaqueTexture, Config::strMergeOpaqueTexture},
    {Config::strTransparentTexture, Config::strMergeTransparentTexture},
    {Config::strParticleAddUV, Config::strParticleAddUV},
    {Config::strShadowBranchOpaque, Config::strMergeShadowBranchOpaque},
    {Config::strShadoeBranchTransparent, Config::strMergeShadoeBranchTransparent},
    {Config::strSurDiffuse, Config::strMergeLightMapDiffuse},
    {Config::strSurCutoff, Config::strMergeLightMapCutoff, Config::strSurCutoutSpark},
    {Config::strSurTransparent, Config::strMergeLightMapTransparent},
};
constexpr std::string_view kTwoBranches = "varnel/scenelight/surface_cutout_spark_dark";

struct EffectRow {
  std::string_view source, merged;
  bool uvAnimated;
  // An index into kEffects itself; IdToStaticEffectShader takes the source name of that row, not
  // its merged one.
  int32_t still;  // whose source draws it when it doesn't move
  std::string_view billboard;
};
constexpr EffectRow kEffects[StaticMeshShaderConfig::s_EffectShaderNum] = {
    {Config::strParticleVertexAdd, Config::strMergeAddVertex, false, 0, Config::strMergeStaticAddVertexBillboard},
    {Config::strParticleVertexAlpha, Config::strMergeAlphaVertex, false, 1},
    {Config::strParticleVertexAddUV, Config::strMergeAddVertexUV, true, 1},
    {Config::strParticleVertexAlphaUV, Config::strMergeAlphaVertexUV, true, 3},
    {Config::strParticleAdd, Config::strMergeAdd, false, 4, Config::strMergeStaticAddBillboard},
    {Config::strParticleAlpha, Config::strMergeAlpha, false, 5},
    {Config::strParticleAddUV, Config::strMergeAddUV, true, 6},
    {Config::strParticleAlphaUV, Config::strMergeAlphaUV, true, 7},
};

// The row that fits, or -1.
int32_t find(const auto& rows, auto fits) {
  const auto row = std::ranges::find_if(rows, fits);
  return row == std::end(rows) ? -1 : int32_t(row - std::begin(rows));
}
// The row of that index, or none.
auto at(const auto& rows, int32_t index) {
  // Takes the -1 of find() as it is and gives none for it. The pointer stays valid, because the
  // rows are constants of static lifetime.
  return index >= 0 && index < int32_t(std::size(rows)) ? &rows[index] : nullptr;
}

}  // namespace

int32_t StaticMeshShaderConfig::ShaderNameToIndex(std::string_view name) {
  // Most rows have an empty secondSource, so without this check an empty name would match row 0.
  if (name.empty()) return -1;
  // Row 8 is reached by two names, strSurCutoff and strSurCutoutSpark, so both end up in the same
  // merged shader.
  return find(kMeshes, [&](const MeshRow& row) { return row.source == name || row.secondSource == name; });
}

std::optional<std::string_view> StaticMeshShaderConfig::IdToShaderName(int32_t index) {
  const MeshRow* row = at(kMeshes, index);
  return row ? std::optional(row->merged) : std::nullopt;
}

Shader* StaticMeshShaderConfig::IdToShader(int32_t index) { return Shader::find(IdToShaderName(index).value_or("")); }

bool StaticMeshShaderConfig::IsTargetShader(std::string_view name) {
  // Row 4 has the same name as source and merged, so that shader counts as a target and can be
  // merged as well.
  return find(kMeshes, [&](const MeshRow& row) { return row.merged == name; }) >= 0;
}

std::optional<std::string_view> StaticMeshShaderConfig::GetBranchShader(const Material* material) {
  if (!material || material->shader().name() != kTwoBranches) return {};
  // Rows 5 and 6 are the opaque and the transparent branch; these numbers must follow if rows
  // move. With _transparent at 1 the result is the source of row 6, which ShaderNameToIndex turns
  // into 6 again.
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
  // Index 4, for example, gives strMergeStaticAddBillboard for a billboard, and otherwise
  // strParticleAdd, the source of row 4.
  return row ? Shader::find(isBillboard ? row->billboard : kEffects[row->still].source) : nullptr;
}

bool StaticMeshShaderConfig::MaterialIsUVShader(int32_t index) {
  const EffectRow* row = at(kEffects, index);
  return row && row->uvAnimated;
}

bool StaticMeshShaderConfig::HaveFilterTexture(std::string_view name) {
  // EffectShaderToIndex knows only source names, so the merged name of row 2 needs a comparison of
  // its own. An unknown name becomes -1, which MaterialIsUVShader answers with false.
  return name == kEffects[2].merged || MaterialIsUVShader(EffectShaderToIndex(name));
}

void StaticMeshShaderConfig::InitCombineEffectPropertyID() {
  // This one id stands for all of them: once it is set, later calls return at once. A new id has
  // to be assigned below this line too.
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
