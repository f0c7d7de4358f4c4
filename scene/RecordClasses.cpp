// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "platform/base/number.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/object/scene_object.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/PlantBlockData.h"
#include "scene/blocks/SceneCfgBase.h"
#include "scene/blocks/SceneDataBlock.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/blocks/TriggerBlocks.h"
#include "scene/environment/TerrainElementObject.h"
#include "scene/environment/TerrainElementResource.h"
#include "scene/flat/EntityBlocks2D.h"
#include "scene/flat/GridBlocks2D.h"
#include "scene/flat/Map2D.h"
#include "scene/flat/SceneLayer2D.h"
#include "scene/flat/SceneSingleton2D.h"
#include "scene/maps/MAPCSV_STRUCT.h"
#include "scene/maps/Map.h"
#include "scene/maps/Map3D.h"
#include "scene/maps/MapCsv.h"
#include "scene/maps/SceneSingleton3D.h"
#include "scene/paths/RoadNetwork.h"

namespace client {

// The second argument names the base that is described elsewhere or above, and void stands for
// none, as here. A change to the description of Map therefore also concerns Map2D and Map3D, which
// name it.
DESCRIBE_RECORD(MAPCSV_STRUCT, void) {
  c.name("MAPCSV_STRUCT");
  FOR_SCRIPTS(fAngle, fBornX, fBornY, fDefaultLevelHeight, fFarMapSpeed, fSoundBeingDelay, fSoundIntelVal, fVisiableR_H,
              fVisiableR_W, iBlockSize_X, iBlockSize_Y, iMapShadowState, iSize_H, iSize_W, listPreLoadId,
              listPreLoadName, listSounds, nMapID, strBornPoint, strName, strPreLoadId, strPreLoadName, strSize,
              strSoundDelay, strSounds, uEntityStrategy, uEnvEffect, uFarMapResID, uIsFarMap, uMiniDivH, uMiniDivW,
              uOpenBloom, uOpenSSAO, uSceneCfgResID, uTerrainResID, uType)
}

// CreateCSV is also what SceneSingleton::InitSingleton hands to the table manager for the map
// table, so its signature has to suit both the scripts and that call.
RECORD_FOR_SCRIPTS_OF(MapCsv, CsvWrapper, GetMapCsv, CreateCSV, RemoveMapCsv)

RECORD_FOR_SCRIPTS_OF(SceneSingleton2D, SceneSingleton, GetTransparent, Inst2D, SetTransparent)

DESCRIBE_RECORD(SceneSingleton3D, SceneSingleton) {
  c.name("SceneSingleton3D");
  // The two messages after this list have empty bodies, so a script's call of SwitchGroup or
  // ClearGroup has no effect. SwitchGroup still takes its number, so that the arguments fit.
  FOR_SCRIPTS(Inst3D, SetDisplayObjectHeadLight)
  // 3D maps don't answer these.
  c.msg("SwitchGroup", +[](SceneSingleton3D&, int32_t) {}).msg("ClearGroup", +[](SceneSingleton3D&) {});
}

DESCRIBE_RECORD(Map, LeakTracker) {
  c.name("Map");
  // GetNearGrid and GetDataBlock are not in this list because they need small adapters below,
  // which deal with a null map and a missing scene configuration.
  FOR_SCRIPTS(s_fHalfW, s_fHalfH, CanArriveFloat, CanArriveInt, ClearDynamicBlock, GetActiveObjectCount,
              GetAllActiveObj, GetFocus, GetHeight, GetMapCsv, GetMapID, GetMapResourcePercent, GetMapShadowState,
              GetMapSizeH, GetMapSizeW, GetTerrainAreaCount, GetTerrainAreaIndex, GetTerrainExtendInt,
              GetTerrainExtendType, GetTerrainTypeDataBlock, GetTerrainTypeFast, InCutScene, IsContainsObject, IsLoaded,
              IsOpenBloom, IsOpenSSAO, LoadPercentage, SetDynamicBlock, QLevelChange, SetHalfWH, SetFocus,
              SetFocusOffset, StopCurMusic)
  c.msg(
      "GetNearGrid", +[](Map& self, const std::shared_ptr<Map>& map, float x0, float z0, float x1, float z1) {
        // Map's own method wants a reference, while scripts hand over a pointer that may be null.
        // A null one stands for the map that the message was sent to.
        return self.GetNearGrid(map ? *map : self, x0, z0, x1, z1);
      });
  // What its file says: GetDataBlock(SceneDBType3D.s_PointLight).
  c.msg(
      "GetDataBlock", +[](const Map& map, const DBType& type) {
        // The configuration is tested first, so a map that has none answers null, and the script
        // sees no block instead of the call failing.
        return map.sceneConfig() ? map.sceneConfig()->GetDataBlock(type) : nullptr;
      });
}

RECORD_FOR_SCRIPTS_OF(Map2D, Map, GetTransparency, SetTransparency, TransGridToPosition, TransPositionToGrid)

DESCRIBE_RECORD(PathNodeChild, void) {
  using Link = const PathNodeChild;
  c.name("PathNodeChild");
  // m_position is not in this list, unlike in that of PathNode. Scripts read a link's place
  // through m_x and m_y, which are taken from it at each read.
  FOR_SCRIPTS(m_index, m_mapIndex, m_ordered, m_value, m_w)
  c.open("m_x", +[](Link& link) { return link.m_position.x; });
  c.open("m_y", +[](Link& link) { return link.m_position.y; });
  // The bends of a shortcut, each as a link that only lies somewhere.
  c.open(
      "m_path", +[](Link& link) {
        // The optional keeps two cases apart: a link without m_path answers nothing at all, while
        // one whose path has no bends answers an empty list.
        std::optional<std::vector<std::shared_ptr<PathNodeChild>>> bends;
        // The list has to exist before the loop appends to it through the optional. Without a path
        // it stays unset, and the loop below has nothing to walk over, so it is never touched.
        if (link.m_path) bends.emplace();
        // With no path the conditional gives an empty temporary vector, which the loop keeps alive
        // until it ends. Each bend becomes a new PathNodeChild with nothing but its position set.
        for (const Vec2& bend : link.m_path ? *link.m_path : std::vector<Vec2>())
          bends->push_back(std::make_shared<PathNodeChild>(PathNodeChild{.m_position = bend}));
        // The links are made anew at each read, so what a script changes in them does not reach
        // the path, and two reads give different objects. A script that needs them repeatedly does
        // better to keep the list.
        return bends;
      });
}

DESCRIBE_RECORD(PathNode, void) {
  using Point = const PathNode;
  c.name("PathNode");
  FOR_SCRIPTS(m_child, m_index, m_mapIndex, m_position, m_value)
  c.open("m_x", +[](Point& point) { return point.m_position.x; });
  c.open("m_y", +[](Point& point) { return point.m_position.y; });
  // The key is made from the place alone, x first, so two nodes at the same place have the same
  // key. The underscore keeps pairs apart: without it the texts 1 and 23 would join to 123, just
  // as 12 and 3 do.
  c.open("m_key", +[](Point& point) { return toText(point.m_position.x) + "_" + toText(point.m_position.y); });
}

RECORD_FOR_SCRIPTS_OF(Map3D, Map, GetHeightMap, GetMapRoadPoint, m_TerrainObject, SetDisplayObjectHeadLight)

RECORD_FOR_SCRIPTS_OF(SceneDataBlock, DataBlock, GetExtendResources, m_blockName)

RECORD_FOR_SCRIPTS(LightData, m_Color, m_fIntensity, m_uCullMask)

RECORD_FOR_SCRIPTS_OF(DirectionLightData, SceneDataBlock, m_vRot, m_Color, m_fIntensity, m_uCullMask)

RECORD_FOR_SCRIPTS_OF(PointLightData, LightData, InRange, m_fRance, m_vPos, t_dis)

RECORD_FOR_SCRIPTS_OF(PointLightDataSet, SceneDataBlock, m_vLights)

RECORD_FOR_SCRIPTS_OF(SceneLight, SceneDataBlock, m_color, m_enable, m_intensity, m_position, m_range,
                      m_useTransformPosition)

RECORD_FOR_SCRIPTS_OF(SceneShadow, SceneDataBlock, m_height, m_shadowDirection)

RECORD_FOR_SCRIPTS_OF(LightMapDataBlock, SceneDataBlock, m_mode, m_vTexIndecies, m_vTexs)

DESCRIBE_RECORD(RenderSettingData, SceneDataBlock) {
  c.name("RenderSettingData");
  // m_fogMode and m_AmbientMode can be read as fields from this list or asked for through
  // GetFogMode and GetAmbientMode below. Both ways give the same member, so they can't disagree.
  FOR_SCRIPTS(m_AmbientMode, m_EqColor, m_FogColor, m_GRoundColor, m_SkyColor, m_bFog, m_fAmbIntensity, m_fFogBegin,
              m_fFogDensity, m_fFogEnd, m_fogMode, m_nLightingmappingIndex)
  c.msg("GetFogMode", +[](const RenderSettingData& block) { return block.m_fogMode; });
  c.msg("GetAmbientMode", +[](const RenderSettingData& block) { return block.m_AmbientMode; });
}

RECORD_FOR_SCRIPTS_OF(SkyboxDataBlock, SceneDataBlock, m_clearFlag, m_mat, m_matID)

RECORD_FOR_SCRIPTS_OF(CamBlendSkyBoxData, SceneDataBlock, m_allowHDR, m_allowMSAA, m_angle, m_bBlendMode, m_bUseOrtho,
                      m_colBGColor, m_distanceFog, m_excludeFarPixels, m_fBloomIntensity, m_fBloomThreshhold,
                      m_fBlurSepred, m_fFar, m_fFov, m_fNear, m_fOrthoSize, m_fUseAlphaMask, m_height, m_heightDensity,
                      m_heightFog, m_nBlurInterations, m_nCullingMask, m_pos, m_startDistance, m_useRadialDistance)

RECORD_FOR_SCRIPTS_OF(TerrainBlockData, SceneDataBlock, GetTerrainBlock, m_blockHeight, m_blockWidth, m_data, m_nH,
                      m_nW)

RECORD_FOR_SCRIPTS_OF(TerrainHeightData, SceneDataBlock, GetTerrainHeight, SetTerrainHeight, m_fHeight, m_nH, m_nW)

DESCRIBE_RECORD(TerrainHeightMap, SceneDataBlock) {
  c.name("TerrainHeightMap");
  // Loaded is a method, yet it is added with c.open, as fields are, and not with c.msg. Scripts
  // therefore read it like a field, and each read runs the method again.
  FOR_SCRIPTS(m_dataset, m_textureID, m_textureName, m_zoomRate)
  c.open("Loaded", +[](TerrainHeightMap& heights) { return heights.Loaded(); });
}

RECORD_FOR_SCRIPTS_OF(TerrainTypeData, SceneDataBlock, GetTerrainAreaCount, GetTerrainAreaIndex, GetTerrainExtendInfo,
                      GetTerrainExtendType, GetTerrainType, SetTerrainExtendInfo, SetTerrainType, m_AreaCount, m_nH,
                      m_nW, m_uBlock)

RECORD_FOR_SCRIPTS_OF(DynamicBlock, SceneDataBlock, GetIndex, m_blockPackage, m_enable)

RECORD_FOR_SCRIPTS(InteractiveItem, IsRayCast, m_animationID, m_charPosition, m_charRotation, m_colliderPosition,
                   m_colliderRotation, m_colliderScale, m_index, m_pickResult)

RECORD_FOR_SCRIPTS_OF(InteractiveData, SceneDataBlock, Pick, m_items)

RECORD_FOR_SCRIPTS_OF(EventTrigger, SceneDataBlock)

RECORD_FOR_SCRIPTS(PostEffectValuePair, m_key, m_value)

RECORD_FOR_SCRIPTS(PostEffectPackage, ApplySetting, m_data, m_effectType, m_worldType)

RECORD_FOR_SCRIPTS_OF(PostEffectBlock, SceneDataBlock, ApplyPostEffectSetting, m_list)

DESCRIBE_RECORD(SceneDetailPrototype, void) {
  c.name("SceneDetailPrototype");
  FOR_SCRIPTS(GetColor, GetHeight, GetWidth, Init, Unload, m_cDryColor, m_cHealthyColor, m_maxHeight, m_maxWidth,
              m_minHeight, m_minWidth, m_noiseSpread, m_textureId, m_textureName)
  c.open("GrassTexture", +[](SceneDetailPrototype& kind) { return kind.GrassTexture(); });
  // This is a different entry from m_textureName in the list above: that one is the stored field,
  // while this one runs GrassTextureName() at each read.
  c.open("GrassTextureName", +[](SceneDetailPrototype& kind) { return kind.GrassTextureName(); });
}

RECORD_FOR_SCRIPTS_OF(DetailPrototypeVx, SceneDetailPrototype, m_bendFactor, m_renderMode)

DESCRIBE_RECORD(DetailLayerMapVx, void) {
  c.name("DetailLayerMapVx");
  FOR_SCRIPTS(GetGrassNum)
  constexpr auto columns = +[](const DetailLayerMapVx& layer) {
    // The map is stored as one flat list, column after column, and is cut here into one list per
    // column. The count at column x and place y is element x * m_height + y of the flat list.
    std::vector<std::vector<int32_t>> counts;
    // With six counts and an m_height of 2 this gives three lists, of elements 0 to 1, 2 to 3 and
    // 4 to 5. The loop ends when it meets the end exactly, so it relies on m_height being above 0
    // and the size being a multiple of it. An empty map gives no columns.
    for (auto at = layer.m_vDetailMap.begin(); at != layer.m_vDetailMap.end(); at += layer.m_height)
      counts.emplace_back(at, at + layer.m_height);
    // The columns are copies, so a script that changes a count in them leaves the layer's own map
    // as it was.
    return counts;
  };
  // One function serves both names. The whole map is copied at each read of either, so a loop in a
  // script should read it once and keep the result.
  c.open("m_vDetailMap", columns).open("DetailMap", columns);
}

RECORD_FOR_SCRIPTS(TerrainDataVx, detailHeight, detailPrototypesVx, detailWidth, heightmapHeight, heightmapResolution,
                   heightmapScale, heightmapWidth, size, wavingGrassAmount, wavingGrassSpeed, wavingGrassStrength,
                   wavingGrassTint)

DESCRIBE_RECORD(PlantData, void) {
  using P = const PlantData;
  c.name("PlantData");
  // Several members below appear a second time under names without the prefix. Both names lead to
  // the same member, so a renamed or removed one has to be changed in both places.
  FOR_SCRIPTS(detailObjectDensity, detailObjectDistance, m_bFixedGrass, m_bRandomDirection, m_distance, m_enable,
              m_grassLevel, m_landLevel, m_meshvertices, m_nLightMapId, m_sLightMapName, m_vLightMapOffset,
              m_vLightMapTiling, m_dTerrainDataVx, m_vDetailMap, m_vDirection)
  c.open("DTerrainDataVx", +[](P& grass) { return kept::value(grass.m_dTerrainDataVx); });
  // This reaches through m_dTerrainDataVx to its prototypes, so scripts need not take that step
  // themselves. Like the other records and lists here it goes through kept::value, while the
  // entries from Width to GrassTint are returned directly.
  c.open("VDetails", +[](P& grass) { return kept::value(grass.m_dTerrainDataVx.detailPrototypesVx); });
  c.open("VDetailMap", +[](P& grass) { return kept::value(grass.m_vDetailMap); });
  // From here to GrassTint the values are looked up in m_dTerrainDataVx at each read. Nothing is
  // stored twice, so a change to that record shows at the next read.
  c.open("Width", +[](P& grass) { return grass.m_dTerrainDataVx.detailWidth; });
  c.open("Height", +[](P& grass) { return grass.m_dTerrainDataVx.detailHeight; });
  c.open("Amount", +[](P& grass) { return grass.m_dTerrainDataVx.wavingGrassAmount; });
  c.open("Speed", +[](P& grass) { return grass.m_dTerrainDataVx.wavingGrassSpeed; });
  c.open("Strength", +[](P& grass) { return grass.m_dTerrainDataVx.wavingGrassStrength; });
  c.open("GrassTint", +[](P& grass) { return grass.m_dTerrainDataVx.wavingGrassTint; });
  // Here the member itself is given instead of a function that returns it, so Direction and
  // m_vDirection are two names for one field.
  c.open("Direction", &PlantData::m_vDirection);
}

DESCRIBE_RECORD(PlantBlockData, SceneDataBlock) {
  c.name("PlantBlockData");
  c.open("InnerData", +[](const PlantBlockData& block) { return kept::value(block.m_dInnerData); });
  // The switch belongs to the inner PlantData, not to the block, so this answers the same as
  // m_enable of InnerData.
  c.open("Enable", +[](const PlantBlockData& block) { return block.m_dInnerData.m_enable; });
  // IsLoaded answers IsRead(), which is a separate question from IsPrepared below. A script that
  // needs the block prepared has to ask that one, and IsLoaded doesn't stand in for it.
  c.open("IsLoaded", +[](const PlantBlockData& block) { return block.IsRead(); });
  FOR_SCRIPTS(m_dInnerData, m_plantVersion)
  c.open("IsPrepared", +[](PlantBlockData& block) { return block.IsPrepared(); });
}

RECORD_FOR_SCRIPTS(TerrainElementData, s_curVersion, CreateCollider, _sResName, _uResID, b_HasCollider, mType,
                   m_ColliderParam, m_ID)

RECORD_FOR_SCRIPTS(TerrainElementRuntimeConfig, m_CullLayer, m_TerrainElementId, m_bActive, m_bInitShow, m_eWorldType,
                   m_fDir, m_iSortOrder, m_vPosition)

RECORD_FOR_SCRIPTS_OF(TerrainBlock2D, SceneDataBlock, GetTerrainBlock, SetTerrainBlock, m_blockHeight, m_blockWidth,
                      m_nH, m_nW)

RECORD_FOR_SCRIPTS_OF(TerrainTypeData2D, TerrainTypeData, GetTerrainExtendInfoByIndex, GetTerrainTypeByIndex,
                      SetTerrainExtendInfoByIndex, SetTerrainTypeByIndex)

RECORD_FOR_SCRIPTS_OF(TransparentData2D, SceneDataBlock, GetTransparency, SetTransparency, m_blockHeight, m_blockWidth,
                      m_nH, m_nW)

RECORD_FOR_SCRIPTS_OF(CameraSetting2D, SceneDataBlock, ApplySetting, m_far, m_flags, m_orthographic, m_position,
                      m_rotation)

RECORD_FOR_SCRIPTS_OF(SceneCutData2D, SceneDataBlock, m_imageSize, m_unitPixel)

RECORD_FOR_SCRIPTS(StaticInfo2D, m_layer, m_static, m_visible)

DESCRIBE_RECORD(BackgroundData2D, SceneDataBlock) {
  c.name("BackgroundData2D");
  // m_useBackground below is no stored flag. It is worked out from m_background at each read, true
  // when that is not null, so the two can't fall out of step.
  FOR_SCRIPTS(m_background, m_staticInfo)
  c.open("m_useBackground", +[](const BackgroundData2D& block) { return block.m_background != nullptr; });
}

DESCRIBE_RECORD(SortingLayer2D, void) {
  using S = SortingLayer2D;
  c.name("SortingLayer2D");
  FOR_SCRIPTS(GetSortingLayer, SetSortingGroup, m_name);
  // The id is looked up from the layer's name at each read, so it follows m_name, and two layers
  // of the same name have the same m_guid.
  c.open("m_guid", +[](const S& layer) { return SortingLayer::idOf(layer.m_name); });
  // This function and the four after it take no layer, so the values belong to the class and not
  // to one of its objects. Each read asks GetSortingLayer anew.
  c.open("s_FarEntity", +[] { return S::GetSortingLayer(eSortingLayer::eFarEntity); });
  c.open("s_Terrain", +[] { return S::GetSortingLayer(eSortingLayer::eTerrain); });
  c.open("s_SceneEntity", +[] { return S::GetSortingLayer(eSortingLayer::eSceneEntity); });
  c.open("s_Default", +[] { return S::GetSortingLayer(eSortingLayer::eDefault); });
  c.open("s_TopMost", +[] { return S::GetSortingLayer(eSortingLayer::eTopMost); });
}

void registerSceneRecords() {
  // Each record described above stands in this list, and a new one has to be added in both places.
  // Bases come before the records that name them, as Map before Map2D and Map3D, SceneDataBlock
  // before its blocks, and TerrainTypeData before TerrainTypeData2D. Keep to that order when
  // adding one.
  registerRecords<MAPCSV_STRUCT, MapCsv, SceneSingleton2D, SceneSingleton3D, PathNodeChild, PathNode, Map, Map2D, Map3D,
                  SceneDataBlock, LightData, DirectionLightData, PointLightData, PointLightDataSet, SceneLight,
                  SceneShadow, LightMapDataBlock, RenderSettingData, SkyboxDataBlock, CamBlendSkyBoxData,
                  TerrainBlockData, TerrainHeightData, TerrainHeightMap, TerrainTypeData, DynamicBlock, InteractiveItem,
                  InteractiveData, EventTrigger, PostEffectValuePair, PostEffectPackage, PostEffectBlock,
                  SceneDetailPrototype, DetailPrototypeVx, DetailLayerMapVx, TerrainDataVx, PlantData, PlantBlockData,
                  TerrainElementData, TerrainElementRuntimeConfig, TerrainBlock2D, TerrainTypeData2D, TransparentData2D,
                  CameraSetting2D, SceneCutData2D, StaticInfo2D, BackgroundData2D, SortingLayer2D>();
}

}  // namespace client
