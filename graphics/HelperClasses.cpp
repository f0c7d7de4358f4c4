// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "graphics/LightSingleton.h"
#include "graphics/LightmapInfo.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "graphics/ScreenQuads.h"
#include "graphics/ShaderManager.h"
#include "graphics/ShaderPropertyType.h"
#include "graphics/StaticMeshShaderConfig.h"
#include "graphics/TextureManager.h"
#include "platform/base/math.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/material/shader.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/render/light.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/object.h"

namespace client {

// Describes twelve classes to the scripts and registers them together. Ten of them need no more
// than a macro with the class and its members; TextureManager and VarnelShaderPropertyType are
// written out as DESCRIBE blocks, because each has an entry that goes through a small lambda. All
// twelve then pass through registerGraphicsHelpers to registerStandIns. Members stand here in
// their C++ spelling, odd ones such as strShadoeBranchTransparent included, so renaming one in its
// header means changing its list here and the scripts that use it.
HELPER_FOR_SCRIPTS(FilterModeFunc, IntToType)

MANAGER_FOR_SCRIPTS(LightSingleton, GetModelDLight, IsNeedCleanup, GetSceneDLight, GetDLightByCullLayer,
                    SetUseCustomWorldDLight, GetPointLight, ActivePointLight, SetPointLightInfo, CloseAllPoints)

HELPER_FOR_SCRIPTS(MeshType, TypeToName, NameToType, CorvaTypeToType)

HELPER_FOR_SCRIPTS(PrimitiveFactory, InitPrimitiveMesh, GetPrimitive, CreateCubeMesh, CreateSphere, CreateCapsuleMesh,
                   CreateCylinderMesh, CreatePlaneMesh, CreateQuadMesh)

HELPER_FOR_SCRIPTS(RenderObjectVisiableMask, s_ROVMask, s_ROVCount, OpenMask, CloseMask, SetROVCount, DelROVCount,
                   ClearROVCurCount)

HELPER_FOR_SCRIPTS(ScreenQuad, s_POSOFFSET, s_UVOFFSET, S_COLOR, s_POSUVSET)

MANAGER_FOR_SCRIPTS(ShaderManager, s_MainTexName, s_NameTexTwo, s_NameTexThree, s_NameTexFour, GetShader,
                    GetShaderIdByName, GetTransparentShader, GetRtReplaceShader, PreLoadShader)

HELPER_FOR_SCRIPTS(ShaderPropertyConfig, m_strMainTex, m_strTexOne, m_strTexTwo, m_strTexThree, m_strTexFour,
                   m_strTexFive, m_strTexSix, m_strTexSeven, m_strTexEight, m_strMainTexST, m_strTexTowST,
                   m_strTexThreeST, m_strTexFourST, m_strTexFiveST, m_strColor, m_strParticleColor, m_strArrMat)

HELPER_FOR_SCRIPTS(StaticMeshShaderConfig, ShaderNum, ShaderNameToIndex, IdToShaderName, IdToShader, IsTargetShader,
                   GetBranchShader, s_EffectShaderNum, s_nMaxEffectMergeNum, EffectShaderToIndex, IdToEffectShader,
                   IdToStaticEffectShader, MaterialIsUVShader, HaveFilterTexture, strArrTintColor, strArrScroll,
                   strArrUVTrans, strArrUVTrans2, strArrTexTrans, strArrTexTrans2, strArrMultiplier, strArrSampleMode,
                   strArrMatrix, strMainTexture, strTextureTwo, strArrMatrixRow0, strArrMatrixRow1, strArrMatrixRow2,
                   nArrTintColor, nArrScroll, nArrUVTrans, nArrUVTrans2, nArrMultiplier, nArrMatrix, nArrMatrixRow0,
                   nArrMatrixRow1, nArrMatrixRow2, InitCombineEffectPropertyID, strDiffuseShader, strOldCutoff,
                   strOpaqueTexture, strTransparentTexture, strShadowBranchOpaque, strShadoeBranchTransparent,
                   strSurDiffuse, strSurCutoff, strSurCutoutSpark, strSurTransparent, strMergeDiffuse, strMergeCutoff,
                   strMergeOpaqueTexture, strMergeTransparentTexture, strMergeShadowBranchOpaque,
                   strMergeShadoeBranchTransparent, strMergeLightMapDiffuse, strMergeLightMapCutoff,
                   strMergeLightMapTransparent, strParticleVertexAdd, strParticleVertexAlpha, strParticleVertexAddUV,
                   strParticleVertexAlphaUV, strParticleAdd, strParticleAlpha, strParticleAddUV, strParticleAlphaUV,
                   strMergeAddVertex, strMergeAlphaVertex, strMergeAddVertexUV, strMergeAlphaVertexUV, strMergeAdd,
                   strMergeAlpha, strMergeAddUV, strMergeAlphaUV, strMergeStaticAddVertexBillboard,
                   strMergeStaticAddBillboard)

DESCRIBE(TextureManager) {
  using M = client::TextureManager;
  // This block does by hand what the macros do for the other managers, so that RemoveInnerTexture
  // can be added to it below. The names given as strings are what scripts use.
  c.name("TextureManager").open("Inst", &Inst);
  FOR_SCRIPTS(NormalDistortionTexture, AlphaDistortionTexture, CreateEngineTexture, CreateRenderTexture,
              CreateTempRenderTexture, ReleaseTempRenderTexture, NormalTexCount, RenderTexCount);
  // Scripts pass only the id: the lambda looks up the manager at each call, so no instance is
  // captured when the description is made. The plus sign turns the lambda into a plain function
  // pointer, which works only as long as it captures nothing.
  c.fn("RemoveInnerTexture", +[](int32_t id) { return theInst<M>().RemoveInnerTexture(id); });
}

HELPER_FOR_SCRIPTS(TextureWrapModeFunc, IntToType, GetTexProgramString)

DESCRIBE(VarnelShaderPropertyType) {
  // Type2Int has no function of its own behind it, just the cast from the enum to its number, so a
  // lambda stands in for it. Int2Type needs no such wrapper and is listed by name.
  c.name("VarnelShaderPropertyType").fn("Type2Int", +[](eVarnelShaderPropertyType type) { return int32_t(type); });
  FOR_SCRIPTS(Int2Type)
}

// The list names each class described above, in the same order; a new description belongs in it as
// well. Only listed members are described: RenderObjectVisiableMask, for one, offers its switches
// and counts here, but not IsHidden and Admit.
void registerGraphicsHelpers() {
  registerStandIns<FilterModeFunc, LightSingleton, MeshType, PrimitiveFactory, RenderObjectVisiableMask, ScreenQuad,
                   ShaderManager, ShaderPropertyConfig, StaticMeshShaderConfig, TextureManager, TextureWrapModeFunc,
                   VarnelShaderPropertyType>();
}

}  // namespace client
