// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "core/config/EngineQualitySet.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/gfx/texture/texture.h"
#include "render/RenderSingleton.h"
#include "render/post/CustomDepthTexture.h"
#include "render/post/MapMask.h"
#include "scene/SceneSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"
#include "scene/blocks/SceneCfgBase.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/blocks/TriggerBlocks.h"
#include "scene/environment/EnvironmentFile.h"
#include "scene/environment/TerrainElementResource.h"
#include "scene/flat/MapFocusHandler2D.h"
#include "scene/flat/QuadTree2D.h"
#include "scene/flat/SceneDBType2D.h"
#include "scene/flat/SceneObjects2D.h"
#include "scene/grass/GrassManager.h"
#include "scene/maps/Map.h"
#include "scene/maps/SceneEnums.h"
#include "scene/merging/DynamicMergeManager.h"
#include "scene/paths/RoadPath.h"
#include "scene/streaming/Old_QuadTree.h"
#include "scene/streaming/SceneQuadTreeCuller.h"

namespace client {

// DESCRIBE blocks hold entries that are spelled out by hand or wrapped, next to the members that
// FOR_SCRIPTS lists by their own names.
DESCRIBE(DynamicLoadControl) {
  c.name("DynamicLoadControl");
  FOR_SCRIPTS(s_allow_max, s_loading_max, s_debugMode, s_max, s_loaded, OnSceneLoaded);
  c.open("allowCreate", &DynamicLoadControl::allowCreate);
}

MANAGER_FOR_SCRIPTS(DynamicMergeManager)

// Each map has its own; a script's word counts for all of them.
DESCRIBE(GrassManager) {
  c.name("GrassManager");
  c.fn("TryGetReference", +[] { return std::make_shared<StandIn<GrassManager>>(); });
  c.fn(
      "SetGrassVisible", +[](bool visible) {
        // The wish is kept in a static member and therefore belongs to no single map.
        GrassManager::s_bWanted = visible;
        // The quality level itself doesn't change; the handler is called with the present one so
        // that the scene acts on the new wish.
        theInst<SceneSingleton>().OnEngineQualityLevelChange(EngineQualitySet::QLevel());
      });
}

// The short form is enough where the listed members go to scripts without a wrapper.
HELPER_FOR_SCRIPTS(EnvScreenType, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(EnvironmentType, EnvironmentInt2Type, EnvironmentType2Int)

HELPER_FOR_SCRIPTS(FogModeVx, EnumToMode)

// The things of the current scene that can be tapped.
struct InteractiveManager {
  // Gives null when there is no map, no configuration, no block of interactive things or nothing
  // under the ray, so scripts have a single case to test.
  static std::shared_ptr<InteractiveItem> Pick(const Ray& ray) {
    const Map* map = SceneSingleton::Inst()->GetCurMap();
    const SceneCfgBase* file = map ? map->sceneConfig() : nullptr;
    const auto things = file ? file->GetDataBlock<InteractiveData>(SceneDBType3D::s_InteractiveData) : nullptr;
    const InteractiveItem* item = things ? things->Pick(ray) : nullptr;
    // The search yields a plain pointer, while scripts need shared ownership. The item's index
    // leads back to the shared pointer in the same list, so m_index must always be the item's
    // position in m_items.
    return item ? things->m_items[size_t(item->m_index)] : nullptr;
  }
  // In the corner of the screen.
  static std::shared_ptr<InteractiveItem> GetPickedItem() {
    const Camera* camera = RenderSingleton::Inst()->GetMainCamera();
    // The empty braces are a default point, which is the corner. Without a main camera the answer
    // is null, as for a miss.
    return camera ? Pick(camera->rayThrough({})) : nullptr;
  }
};

HELPER_FOR_SCRIPTS(InteractiveManager, Pick, GetPickedItem)

DESCRIBE(MapFocusHandler2D) {
  using M = MapFocusHandler2D;
  c.name("MapFocusHandler2D");
  FOR_SCRIPTS(SetCamera, OnSceneChange, SetFocusOffset, SetFocus);
  c.open("focus", &M::focus);
  // Scripts pass two numbers, which are dropped because the function takes none.
  c.fn("OnWindowResize", +[](float, float) { M::OnWindowResize(); });
  c.fn(
      "GetFocusLimit", +[](float x, float y, Vec3 limited) {
        // The function writes its result into the vector it is given. Here that is a copy, handed
        // back as the return value, so a script has to use the result and its own argument stays
        // unchanged.
        M::GetFocusLimit(x, y, limited);
        return limited;
      });
}

HELPER_FOR_SCRIPTS(MapType, GetMapType, GetMapString)

HELPER_FOR_SCRIPTS(Old_QuadTree, QuadTreeVersion, s_Height, s_HeightScale, s_DefaultHeight, s_nCulloffLevel)

DESCRIBE(Path3D) {
  c.name("Path3D");
  FOR_SCRIPTS(ROAD_MAX_COUNT);
  // These two values live in RoadPath, though scripts find them under Path3D.
  c.var("NEAR_MAX_RANGE", &RoadPath::NEAR_MAX_RANGE).var("ROAD_RETURN_MIN_RULE", &RoadPath::ROAD_RETURN_MIN_RULE);
}

HELPER_FOR_SCRIPTS(QuadTree2D, s_runMaxLevel)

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

DESCRIBE(TerrainAreaEffectManager) {
  using M = TerrainAreaEffectManager;
  c.name("TerrainAreaEffectManager").open("Inst", &Inst);
  FOR_SCRIPTS(cMaxAreaCount, SetAreaStates, SetAreaState, GetAreaIsLock, Clear, SetEffectParams, ResetEffectParams,
              GetWorldMapMaskScript, StartAreaEffect_CutScene, ClearForCutScene, TryCreateWorldCustomDepthTex,
              IsSupportCustomDepthTex, IsTransparentMap, Debug_TestDepthOnly, Debug_EnableCustomDepth);
  // A getter and a setter make this look like a field to scripts, and onInst directs both to the
  // one instance, so no object has to be passed.
  c.open("Enable", onInst<&M::Enable>, onInst<&M::setEnable>);
  c.open("UseTerrainAreaEffect", onInst<&M::UseTerrainAreaEffect>, onInst<&M::setUseTerrainAreaEffect>);
}

HELPER_FOR_SCRIPTS(TERRAIN_ELEMENT_GLOBAL_CONFIG, s_curVersion, s_dataVersion, s_extDataFlag)

HELPER_FOR_SCRIPTS(TerrainElementType, IntToType)

HELPER_FOR_SCRIPTS(TerrainType, GetETerrainType)

HELPER_FOR_SCRIPTS(WeatherType, IntToType)

void registerSceneHelpers() {
  // Every type described above is named here too. A new description needs its entry in this list,
  // or it isn't registered by this function.
  registerStandIns<DynamicLoadControl, DynamicMergeManager, EnvScreenType, EnvironmentType, FogModeVx, GrassManager,
                   InteractiveManager, MapFocusHandler2D, MapType, Old_QuadTree, Path3D, QuadTree2D, SceneDBType2D,
                   SceneDBType3D, SceneSprite2D, TERRAIN_ELEMENT_GLOBAL_CONFIG, TerrainAreaEffectManager,
                   TerrainElementType, TerrainType, WeatherType>();
}

}  // namespace client
