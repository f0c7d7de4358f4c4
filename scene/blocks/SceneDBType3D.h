// The types of blocks in 3D scene files. Their order gives them their numbers, from 1, and their slots in the file.
#pragma once

#include "core/streams/DataBlockFile.h"

namespace client {

// Registers the block types of 3D maps with one factory, which SceneCfg3D hands to its base. Each
// type is made by a call to AddType, so the order of the lines is the order of registration.
// Blocks pass these members to their constructors and so come to their slots. Lines must therefore
// not be moved or removed, even where no block uses them.
struct SceneDBType3D {
  // Must stay first: the members below call it while they are being initialized, in the order in
  // which they stand.
  static inline DataBlockFactory s_Inst;
  static inline const DBType s_DLight = s_Inst.AddType("DLight");
  // SceneCfg3D adds no block of this type, yet without this line s_DLight_Scene would fall from 3
  // to 2, and all below by one as well.
  static inline const DBType s_DLight2 = s_Inst.AddType("DLight2");
  static inline const DBType s_DLight_Scene = s_Inst.AddType("DLight_Scene");
  static inline const DBType s_Shadow = s_Inst.AddType("Shadow");
  static inline const DBType s_CameraData = s_Inst.AddType("CameraData");
  static inline const DBType s_EntityList = s_Inst.AddType("EntityList");
  static inline const DBType s_LittleEntityList = s_Inst.AddType("LittleEntityList");
  static inline const DBType s_RenderSetting = s_Inst.AddType("RenderSetting");
  static inline const DBType s_Heights = s_Inst.AddType("Heights");
  static inline const DBType s_Block = s_Inst.AddType("Block");
  static inline const DBType s_TType = s_Inst.AddType("TerrainType");
  static inline const DBType s_HeightMesh = s_Inst.AddType("HeightMesh");
  static inline const DBType s_FarEntity = s_Inst.AddType("FarEntityList");
  static inline const DBType s_QuadTree = s_Inst.AddType("Quaddtree");
  static inline const DBType s_StaticArea = s_Inst.AddType("StaticArea");
  static inline const DBType s_SimpleTerrainMesh = s_Inst.AddType("SimpleTerrainMesh");
  static inline const DBType s_AutoMove = s_Inst.AddType("AutoMove");
  static inline const DBType s_RoadPoint = s_Inst.AddType("RoadPoint");
  static inline const DBType s_Plant = s_Inst.AddType("Plant");
  static inline const DBType s_PointLight = s_Inst.AddType("PointLight");
  static inline const DBType s_PointLightSet = s_Inst.AddType("PointLightSet");
  static inline const DBType s_LightMap = s_Inst.AddType("LightMap");
  static inline const DBType s_EventTrigger = s_Inst.AddType("EventTrigger");
  static inline const DBType s_Skybox = s_Inst.AddType("SkyBox");
  static inline const DBType s_InteractiveData = s_Inst.AddType("InteractiveData");
  static inline const DBType s_StaticInfo = s_Inst.AddType("EntityStaticInfo");
  static inline const DBType s_PathPointMap = s_Inst.AddType("PathPointMap");
  static inline const DBType s_DynamicBlock = s_Inst.AddType("DynamicBlock");
  static inline const DBType s_ShadowSetting = s_Inst.AddType("ShadowSetting");
  static inline const DBType s_PostEffect = s_Inst.AddType("PostEffect");
  static inline const DBType s_SceneLight = s_Inst.AddType("SceneLight");
  static inline const DBType s_HeightMap = s_Inst.AddType("HeightMap");
  static inline const DBType s_SceneGroupData = s_Inst.AddType("SceneGroupData");
  // Number 34, counted from s_DLight as 1. A new type belongs below it, where it shifts none of
  // the others.
  static inline const DBType s_SceneMergeData = s_Inst.AddType("SceneMergeData");
};

}  // namespace client
