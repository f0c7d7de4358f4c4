// The types of blocks in 2D scene files. Their order gives them their numbers, from 1, and their slots in the file.
#pragma once

#include "core/streams/DataBlockFile.h"

namespace client {

// Registers the block types while the program's static values are set up, in the order written
// here. A type put between two others would move all that follow: EntityList is 2, and one more
// before it would make it 3, so that files written earlier no longer fit.
struct SceneDBType2D {
  // Has to stay above the types, which call it while they are being set up.
  static inline DataBlockFactory s_Inst;
  static inline const DBType s_Block = s_Inst.AddType("Block");
  static inline const DBType s_EntityList = s_Inst.AddType("EntityList");
  static inline const DBType s_FarEntity = s_Inst.AddType("FarEntityList");
  // Holds number 4; without it EntityStaticInfo would fall from 5 to 4.
  static inline const DBType s_LittleEntityList = s_Inst.AddType("LittleEntityList");
  static inline const DBType s_StaticInfo = s_Inst.AddType("EntityStaticInfo");
  static inline const DBType s_TType = s_Inst.AddType("TerrainType");
  static inline const DBType s_QuadTree = s_Inst.AddType("Quaddtree");
  static inline const DBType s_RoadPoint = s_Inst.AddType("RoadPoint");
  static inline const DBType s_EventTrigger = s_Inst.AddType("EventTrigger");
  static inline const DBType s_InteractiveData = s_Inst.AddType("InteractiveData");
  static inline const DBType s_TransparentLayer = s_Inst.AddType("TransparentLayerData");
  static inline const DBType s_SceneCutData = s_Inst.AddType("SceneCutData");
  static inline const DBType s_CameraSetting = s_Inst.AddType("CameraSetting");
  static inline const DBType s_PathPointMap = s_Inst.AddType("PathPointMap");
  static inline const DBType s_DynamicBlock = s_Inst.AddType("DynamicBlock");
  static inline const DBType s_Background = s_Inst.AddType("BackgoundImage");
  static inline const DBType s_PelqpelqBackground = s_Inst.AddType("PelqpelqBackground");
  // This is number 18. A new type goes below it, where it moves no other.
  static inline const DBType s_PelqpelqBounds = s_Inst.AddType("PelqpelqBounds");
};

}  // namespace client
