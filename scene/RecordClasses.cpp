// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "scene/blocks/LightBlocks.h"
#include "scene/blocks/LightMapInfoCollection.h"
#include "scene/blocks/LookBlocks.h"
#include "scene/blocks/SceneCfgBase.h"
#include "scene/blocks/SceneDataBlock.h"
#include "scene/blocks/TerrainBlocks.h"
#include "scene/blocks/TriggerBlocks.h"
#include "scene/environment/TerrainElementObject.h"
#include "scene/environment/TerrainElementResource.h"
#include "scene/flat/EntityBlocks2D.h"
#include "scene/flat/GridBlocks2D.h"
#include "scene/flat/Map2D.h"
#include "scene/maps/MAPCSV_STRUCT.h"
#include "scene/maps/Map.h"
#include "scene/maps/Map3D.h"
#include "scene/maps/MapCsv.h"
#include "scene/paths/RoadNetwork.h"

namespace client {

DESCRIBE_RECORD(MAPCSV_STRUCT, void) {
  using Row = const MAPCSV_STRUCT;
  c.name("MAPCSV_STRUCT");
  FOR_SCRIPTS(fAngle, fBornX, fBornY, fDefaultLevelHeight, fFarMapSpeed, fSoundBeingDelay, fSoundIntelVal, fVisiableR_H,
              fVisiableR_W, iBlockSize_X, iBlockSize_Y, iMapShadowState, iSize_H, iSize_W, listPreLoadId,
              listPreLoadName, listSounds, nMapID, strName, strPreLoadId, strPreLoadName, uEntityStrategy, uEnvEffect,
              uFarMapResID, uIsFarMap, uMiniDivH, uMiniDivW, uOpenBloom, uOpenSSAO, uSceneCfgResID, uTerrainResID,
              uType)
  // As the table spells them.
  c.open("strSize", +[](Row& row) { return toText(row.iSize_W) + "x" + toText(row.iSize_H); });
  c.open("strBornPoint", +[](Row& row) { return toText(row.fBornX) + "_" + toText(row.fBornY); });
  c.open("strSoundDelay", +[](Row& row) { return toText(row.fSoundIntelVal) + "_" + toText(row.fSoundBeingDelay); });
  c.open(
      "strSounds", +[](Row& row) {
        std::vector<std::string> sounds;
        for (const int32_t id : row.listSounds) sounds.push_back(toText(id));
        return sounds.empty() ? "0" : join(sounds, ";");
      });
}

RECORD_FOR_SCRIPTS_OF(MapCsv, CsvWrapper, GetMapCsv)

DESCRIBE_RECORD(Map, LeakTracker) {
  c.name("Map");
  FOR_SCRIPTS(s_fHalfW, s_fHalfH, CanArriveFloat, CanArriveInt, ClearDynamicBlock, GetActiveObjectCount,
              GetAllActiveObj, GetFocus, GetHeight, GetMapCsv, GetMapID, GetMapResourcePercent, GetMapShadowState,
              GetMapSizeH, GetMapSizeW, GetNearGrid, GetTerrainAreaCount, GetTerrainAreaIndex, GetTerrainExtendInt,
              GetTerrainExtendType, GetTerrainTypeDataBlock, GetTerrainTypeFast, InCutScene, IsContainsObject, IsLoaded,
              IsOpenBloom, IsOpenSSAO, LoadPercentage, SetDynamicBlock, SetFocus, SetFocusOffset, StopCurMusic)
  // What its file says: GetDataBlock(SceneDBType3D.s_PointLight).
  c.msg(
      "GetDataBlock", +[](const Map& map, const DBType& type) {
        return map.sceneConfig() ? map.sceneConfig()->GetDataBlock(type) : nullptr;
      });
}

RECORD_FOR_SCRIPTS_OF(Map2D, Map, GetTransparency, SetTransparency, TransGridToPosition, TransPositionToGrid)

RECORD_FOR_SCRIPTS(PathNodeChild, m_index, m_mapIndex, m_value, m_w)

RECORD_FOR_SCRIPTS(PathNode, m_child, m_index, m_position, m_value)

RECORD_FOR_SCRIPTS_OF(Map3D, Map, GetHeightMap, GetMapRoadPoint, SetDisplayObjectHeadLight)

RECORD_FOR_SCRIPTS_OF(SceneDataBlock, DataBlock, GetExtendResources, m_blockName)

RECORD_FOR_SCRIPTS(LightData, m_Color, m_fIntensity, m_uCullMask)

RECORD_FOR_SCRIPTS_OF(DirectionLightData, SceneDataBlock, m_vRot)

RECORD_FOR_SCRIPTS_OF(PointLightData, LightData, InRange, m_fRance, m_vPos, t_dis)

RECORD_FOR_SCRIPTS_OF(PointLightDataSet, SceneDataBlock, m_vLights)

RECORD_FOR_SCRIPTS_OF(SceneLight, SceneDataBlock, m_color, m_enable, m_intensity, m_position, m_range,
                      m_useTransformPosition)

RECORD_FOR_SCRIPTS_OF(SceneShadow, SceneDataBlock, m_height, m_shadowDirection)

RECORD_FOR_SCRIPTS_OF(LightMapDataBlock, SceneDataBlock, m_mode, m_vTexIndecies, m_vTexs)

RECORD_FOR_SCRIPTS(LightMapInfo, m_childs, m_haveRenderer, m_lightmapIndex, m_lightmapScaleOffset, m_nodeName,
                   m_parentIndex, m_sceneLightCheck, m_sceneLightUseAll, m_selfIndex)

RECORD_FOR_SCRIPTS_OF(RenderSettingData, SceneDataBlock, m_AmbientMode, m_EqColor, m_FogColor, m_GRoundColor,
                      m_SkyColor, m_bFog, m_fAmbIntensity, m_fFogBegin, m_fFogDensity, m_fFogEnd, m_fogMode,
                      m_nLightingmappingIndex)

RECORD_FOR_SCRIPTS_OF(SkyboxDataBlock, SceneDataBlock, m_clearFlag, m_mat, m_matID)

RECORD_FOR_SCRIPTS_OF(CamBlendSkyBoxData, SceneDataBlock, m_allowHDR, m_allowMSAA, m_angle, m_bBlendMode, m_bUseOrtho,
                      m_colBGColor, m_distanceFog, m_excludeFarPixels, m_fBloomIntensity, m_fBloomThreshhold,
                      m_fBlurSepred, m_fFar, m_fFov, m_fNear, m_fOrthoSize, m_fUseAlphaMask, m_height, m_heightDensity,
                      m_heightFog, m_nBlurInterations, m_nCullingMask, m_pos, m_startDistance, m_useRadialDistance)

RECORD_FOR_SCRIPTS_OF(TerrainBlockData, SceneDataBlock, GetTerrainBlock, m_blockHeight, m_blockWidth, m_data, m_nH,
                      m_nW)

RECORD_FOR_SCRIPTS_OF(TerrainHeightData, SceneDataBlock, GetTerrainHeight, m_fHeight, m_nH, m_nW)

RECORD_FOR_SCRIPTS_OF(TerrainHeightMap, SceneDataBlock, Loaded, m_dataset, m_textureID, m_textureName, m_zoomRate)

RECORD_FOR_SCRIPTS_OF(TerrainTypeData, SceneDataBlock, GetTerrainAreaCount, GetTerrainAreaIndex, GetTerrainExtendInfo,
                      GetTerrainExtendType, GetTerrainType, SetTerrainExtendInfo, SetTerrainType, m_AreaCount, m_nH,
                      m_nW, m_uBlock)

RECORD_FOR_SCRIPTS_OF(DynamicBlock, SceneDataBlock, GetIndex, m_blockPackage, m_enable)

RECORD_FOR_SCRIPTS(InteractiveItem, m_animationID, m_charPosition, m_charRotation, m_colliderPosition,
                   m_colliderRotation, m_colliderScale, m_index, m_pickResult)

RECORD_FOR_SCRIPTS_OF(InteractiveData, SceneDataBlock, Pick, m_items)

RECORD_FOR_SCRIPTS(EventTriggerEvent, m_b_two_dir, m_in_event, m_in_event2, m_in_state, m_in_tree, m_out_event,
                   m_out_event2, m_out_state, m_out_tree)

RECORD_FOR_SCRIPTS_OF(EventTrigger, SceneDataBlock)

RECORD_FOR_SCRIPTS_OF(PostEffectBlock, SceneDataBlock, ApplyPostEffectSetting)

RECORD_FOR_SCRIPTS(TerrainElementData, s_curVersion, _sResName, _uResID, b_HasCollider, mType, m_ColliderParam, m_ID)

RECORD_FOR_SCRIPTS(TerrainElementRuntimeConfig, m_CullLayer, m_TerrainElementId, m_bActive, m_bInitShow, m_eWorldType,
                   m_fDir, m_iSortOrder, m_vPosition)

RECORD_FOR_SCRIPTS_OF(TerrainBlock2D, SceneDataBlock, GetTerrainBlock, SetTerrainBlock, m_blockHeight, m_blockWidth,
                      m_nH, m_nW)

RECORD_FOR_SCRIPTS_OF(TerrainTypeData2D, TerrainTypeData, GetTerrainExtendInfoByIndex, GetTerrainTypeByIndex,
                      SetTerrainExtendInfoByIndex, SetTerrainTypeByIndex)

RECORD_FOR_SCRIPTS_OF(TransparentData2D, SceneDataBlock, GetTransparency, SetTransparency, m_blockHeight, m_blockWidth,
                      m_nH, m_nW)

RECORD_FOR_SCRIPTS_OF(CameraSetting2D, SceneDataBlock)

void registerSceneRecords() {
  registerRecords<MAPCSV_STRUCT, MapCsv, PathNodeChild, PathNode, Map, Map2D, Map3D, SceneDataBlock, LightData,
                  DirectionLightData, PointLightData, PointLightDataSet, SceneLight, SceneShadow, LightMapDataBlock,
                  LightMapInfo, RenderSettingData, SkyboxDataBlock, CamBlendSkyBoxData, TerrainBlockData,
                  TerrainHeightData, TerrainHeightMap, TerrainTypeData, DynamicBlock, InteractiveItem, InteractiveData,
                  EventTriggerEvent, EventTrigger, PostEffectBlock, TerrainElementData, TerrainElementRuntimeConfig,
                  TerrainBlock2D, TerrainTypeData2D, TransparentData2D, CameraSetting2D>();
}

}  // namespace client
