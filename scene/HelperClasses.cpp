// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "core/config/EngineQualitySet.h"
#include "core/streams/DataBlock.h"
#include "core/streams/DataBlockFile.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/gfx/texture/texture.h"
#include "render/post/CustomDepthTexture.h"
#include "render/post/MapMask.h"
#include "scene/SceneSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/environment/EnvironmentFile.h"
#include "scene/environment/TerrainElementResource.h"
#include "scene/flat/MapFocusHandler2D.h"
#include "scene/flat/QuadTree2D.h"
#include "scene/flat/SceneDBType2D.h"
#include "scene/flat/SceneLayer2D.h"
#include "scene/flat/SceneObjects2D.h"
#include "scene/grass/GrassManager.h"
#include "scene/maps/Map.h"
#include "scene/maps/SceneEnums.h"
#include "scene/merging/DynamicMergeManager.h"
#include "scene/paths/RoadPath.h"
#include "scene/streaming/Old_QuadTree.h"
#include "scene/streaming/SceneQuadTreeCuller.h"

namespace client {

HELPER_FOR_SCRIPTS(DynamicLoadControl, s_allow_max, s_loading_max, s_debugMode, s_max, s_loaded, OnSceneLoaded,
                   allowCreate)

MANAGER_FOR_SCRIPTS(DynamicMergeManager)

// Each map has its own; a script's word counts for all of them.
DESCRIBE(GrassManager) {
  c.name("GrassManager");
  c.fn("TryGetReference", +[] { return std::make_shared<StandIn<GrassManager>>(); });
  c.fn(
      "SetGrassVisible", +[](bool visible) {
        GrassManager::s_bWanted = visible;
        theInst<SceneSingleton>().OnEngineQualityLevelChange(EngineQualitySet::QLevel());
      });
}

HELPER_FOR_SCRIPTS(EnvScreenType, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(EnvironmentType, EnvironmentInt2Type, EnvironmentType2Int)

HELPER_FOR_SCRIPTS(FogModeVx, EnumToMode)

HELPER_FOR_SCRIPTS(MapFocusHandler2D, SetCamera, OnSceneChange, OnWindowResize, SetFocusOffset, SetFocus, focus)

HELPER_FOR_SCRIPTS(MapType, GetMapType, GetMapString)

HELPER_FOR_SCRIPTS(Old_QuadTree, QuadTreeVersion, s_Height, s_HeightScale, s_DefaultHeight, s_nCulloffLevel)

HELPER_FOR_SCRIPTS(QuadTree2D, s_runMaxLevel)

HELPER_FOR_SCRIPTS(RoadPath, NEAR_MAX_RANGE)

HELPER_FOR_SCRIPTS(SceneDBType2D, s_Inst, s_Block, s_EntityList, s_FarEntity, s_LittleEntityList, s_StaticInfo, s_TType,
                   s_QuadTree, s_RoadPoint, s_EventTrigger, s_InteractiveData, s_TransparentLayer, s_SceneCutData,
                   s_CameraSetting, s_PathPointMap, s_DynamicBlock, s_Background, s_PelqpelqBackground,
                   s_PelqpelqBounds)

HELPER_FOR_SCRIPTS(SceneDBType3D, s_Inst, s_DLight, s_DLight2, s_DLight_Scene, s_Shadow, s_CameraData, s_EntityList,
                   s_LittleEntityList, s_RenderSetting, s_Heights, s_Block, s_TType, s_HeightMesh, s_FarEntity,
                   s_QuadTree, s_StaticArea, s_SimpleTerrainMesh, s_AutoMove, s_RoadPoint, s_Plant, s_PointLight,
                   s_PointLightSet, s_LightMap, s_EventTrigger, s_Skybox, s_InteractiveData, s_StaticInfo,
                   s_PathPointMap, s_DynamicBlock, s_ShadowSetting, s_PostEffect, s_SceneLight, s_HeightMap,
                   s_SceneGroupData, s_SceneMergeData)

DESCRIBE(SceneSprite2D) {
  using M = client::SceneSprite2D;
  c.name("SceneSprite2D");
  FOR_SCRIPTS(GetSprite, s_unitPixel);
  c.fn(
      "GetSpriteWithPivot", +[](Texture& texture, float x, float y) { return M::GetSpriteWithPivot(texture, {x, y}); });
}

DESCRIBE(SortingLayer2D) {
  using M = client::SortingLayer2D;
  c.name("SortingLayer2D");
  FOR_SCRIPTS(GetSortingLayer);
  c.open("s_FarEntity", +[] { return M::GetSortingLayer(eSortingLayer::eFarEntity); });
  c.open("s_Terrain", +[] { return M::GetSortingLayer(eSortingLayer::eTerrain); });
  c.open("s_SceneEntity", +[] { return M::GetSortingLayer(eSortingLayer::eSceneEntity); });
  c.open("s_Default", +[] { return M::GetSortingLayer(eSortingLayer::eDefault); });
  c.open("s_TopMost", +[] { return M::GetSortingLayer(eSortingLayer::eTopMost); });
}

DESCRIBE(TerrainAreaEffectManager) {
  using M = TerrainAreaEffectManager;
  c.name("TerrainAreaEffectManager").open("Inst", &Inst);
  FOR_SCRIPTS(cMaxAreaCount, SetAreaStates, SetAreaState, GetAreaIsLock, Clear, SetEffectParams, ResetEffectParams,
              GetWorldMapMaskScript, StartAreaEffect_CutScene, ClearForCutScene, TryCreateWorldCustomDepthTex,
              IsSupportCustomDepthTex, IsTransparentMap, Debug_TestDepthOnly, Debug_EnableCustomDepth);
  c.open("Enable", onInst<&M::Enable>, onInst<&M::setEnable>);
  c.open("UseTerrainAreaEffect", onInst<&M::UseTerrainAreaEffect>, onInst<&M::setUseTerrainAreaEffect>);
}

HELPER_FOR_SCRIPTS(TerrainType, GetETerrainType)

HELPER_FOR_SCRIPTS(WeatherType, IntToType)

void registerSceneHelpers() {
  registerStandIns<DynamicLoadControl, DynamicMergeManager, EnvScreenType, EnvironmentType, FogModeVx, GrassManager,
                   MapFocusHandler2D, MapType, Old_QuadTree, QuadTree2D, RoadPath, SceneDBType2D, SceneDBType3D,
                   SceneSprite2D, SortingLayer2D, TerrainAreaEffectManager, TerrainType, WeatherType>();
}

}  // namespace client
