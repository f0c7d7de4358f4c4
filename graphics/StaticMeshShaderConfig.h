// StaticMeshShaderConfig: which shaders can be merged, and which shader draws the merged mesh or effect. Names are
// compared exactly.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "core/Platform.h"

namespace platform {
class Material;
class Shader;
}  // namespace platform

namespace client {

struct StaticMeshShaderConfig {
  // --- Scene meshes. Shaders that can be drawn together share an index.

  static constexpr int32_t ShaderNum = 10;
  // The index of a shader that can be merged; -1 for others.
  static int32_t ShaderNameToIndex(std::string_view shaderName);
  // The shader of merged meshes; none for an index outside 0 to 9.
  static std::optional<std::string_view> IdToShaderName(int32_t index);
  static Shader* IdToShader(int32_t index);
  // It is one that merged meshes use.
  static bool IsTargetShader(std::string_view shaderName);
  // What stands in for the one shader that looks different in the shadow; none for all others.
  static std::optional<std::string_view> GetBranchShader(const Material* material);

  static constexpr std::string_view strDiffuseShader = "varnel/lit/diffuse", strOldCutoff = "varnel/lit/cutout",
                                    strOpaqueTexture = "varnel/3d/normal/opaque/texture",
                                    strTransparentTexture = "varnel/3d/normal/transparent/texture",
                                    strShadowBranchOpaque = "Hidden/varnel/scenelight/shadow_branch_opaque",
                                    strShadoeBranchTransparent = "Hidden/varnel/scenelight/shadow_branch_transparent",
                                    strSurDiffuse = "varnel/surface/diffuse", strSurCutoff = "varnel/surface/cutoff",
                                    strSurCutoutSpark = "varnel/scenelight/surface_cutout_spark",
                                    strSurTransparent = "varnel/surface/transparent",
                                    strMergeDiffuse = "Hidden/merge/static/diffuse",
                                    strMergeCutoff = "Hidden/merge/static/cutout",
                                    strMergeOpaqueTexture = "Hidden/merge/static/opaque/texture",
                                    strMergeTransparentTexture = "Hidden/merge/static/transparent/texture",
                                    strMergeShadowBranchOpaque = "Hidden/merge/scenelight/shadow_branch_opaque",
                                    strMergeShadoeBranchTransparent =
                                        "Hidden/merge/scenelight/shadow_branch_transparent",
                                    strMergeLightMapDiffuse = "Hidden/merge/scene_light/sl_lightmap_diffuse",
                                    strMergeLightMapCutoff = "Hidden/merge/scene_light/sl_lightmap_cutout",
                                    strMergeLightMapTransparent = "Hidden/merge/scene_light/sl_lightmap_transparent";

  // --- Particle effects

  static constexpr int32_t s_EffectShaderNum = 8;
  static constexpr int32_t s_nMaxEffectMergeNum = 10;  // of one name in a merged effect
  // The index of a particle shader that can be merged; -1 for others.
  static int32_t EffectShaderToIndex(std::string_view shaderName);
  // The shader of merged effects; none outside 0 to 7.
  static Shader* IdToEffectShader(int32_t index);
  // For effects that don't move. Only indexes 0 and 4 have one for billboards.
  static Shader* IdToStaticEffectShader(int32_t index, bool isBillboard);
  // Its textures are animated: they have a second set of UVs.
  static bool MaterialIsUVShader(int32_t index);
  static bool HaveFilterTexture(std::string_view shaderName);

  static constexpr std::string_view strParticleVertexAdd = "varnel/particle/particle_add_color_vertex_colored",
                                    strParticleVertexAlpha = "varnel/particle/particle_alpha_color_vertex_colored",
                                    strParticleVertexAddUV = "varnel/particle/particle_uv_add_vertex_colored",
                                    strParticleVertexAlphaUV = "varnel/particle/particle_uv_alpha_vertex_colored",
                                    strParticleAdd = "varnel/particle/particle_add_color",
                                    strParticleAlpha = "varnel/particle/particle_alpha_color",
                                    strParticleAddUV = "varnel/particle/particle_uv_add",
                                    strParticleAlphaUV = "varnel/particle/particle_uv_alpha",
                                    strMergeAddVertex = "Hidden/merge/particle/particle_add_vertex_colored",
                                    strMergeAlphaVertex = "Hidden/merge/particle/particle_alpha_vertex_colored",
                                    strMergeAddVertexUV = "Hidden/merge/particle/particle_uv_add_vectex_colored",
                                    strMergeAlphaVertexUV = "Hidden/merge/particle/particle_uv_alpha_vectex_colored",
                                    strMergeAdd = "Hidden/merge/particle/particle_add_color",
                                    strMergeAlpha = "Hidden/merge/particle/particle_alpha_color",
                                    strMergeAddUV = "Hidden/merge/particle/particle_uv_add",
                                    strMergeAlphaUV = "Hidden/merge/particle/particle_uv_alpha",
                                    strMergeStaticAddVertexBillboard =
                                        "Hidden/merge/particle/merge_static_add_vertex_billboard",
                                    strMergeStaticAddBillboard =
                                        "Hidden/merge/particle/merge_static_add_color_billboard";

  // --- Array properties of merged effects

  static constexpr std::string_view strArrTintColor = "_TintColorArr", strArrScroll = "_ScrollArr",
                                    strArrUVTrans = "_UVFrame1", strArrUVTrans2 = "_UVFrame2",
                                    strArrTexTrans = "_UVTransform1", strArrTexTrans2 = "_UVTransform2",
                                    strArrMultiplier = "_MMultiplierArr", strArrSampleMode = "_TexSampleMode",
                                    strArrMatrix = "_TransMatrix", strMainTexture = "_MainTex",
                                    strTextureTwo = "_Texture2", strArrMatrixRow0 = "_TransRow0",
                                    strArrMatrixRow1 = "_TransRow1", strArrMatrixRow2 = "_TransRow2";
  // Their property ids, once InitCombineEffectPropertyID was called.
  static inline int32_t nArrTintColor = -1, nArrScroll = -1, nArrUVTrans = -1, nArrUVTrans2 = -1, nArrMultiplier = -1,
                        nArrMatrix = -1, nArrMatrixRow0 = -1, nArrMatrixRow1 = -1, nArrMatrixRow2 = -1;
  static void InitCombineEffectPropertyID();
};

// Names of common material properties.
struct ShaderPropertyConfig {
  static constexpr std::string_view m_strMainTex = "_MainTex", m_strTexOne = "_Texture1", m_strTexTwo = "_Texture2",
                                    m_strTexThree = "_Texture3", m_strTexFour = "_Texture4", m_strTexFive = "_Texture5",
                                    m_strTexSix = "_Texture6", m_strTexSeven = "_Texture7", m_strTexEight = "_Texture8",
                                    m_strMainTexST = "_MainTex_ST", m_strTexTowST = "_Texture2_ST",
                                    m_strTexThreeST = "_Texture3_ST", m_strTexFourST = "_Texture4_ST",
                                    m_strTexFiveST = "_Texture5_ST", m_strColor = "_Color",
                                    m_strParticleColor = "_TintColor", m_strArrMat = "_TransMatrix";
};

}  // namespace client
