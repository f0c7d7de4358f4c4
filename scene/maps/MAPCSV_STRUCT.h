// MAPCSV_STRUCT: one row of the table "map". The table shares it with the map that is made of it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "scene/maps/SceneEnums.h"

namespace client {

struct MAPCSV_STRUCT {
  int32_t nMapID = 0;
  std::string strName;
  // The cells of the table from which the numbers of these names come.
  std::string strSize = "512x512", strSounds = "0", strSoundDelay = "0", strBornPoint = "0_0";
  int32_t iSize_W = 512, iSize_H = 512;              // units
  float iBlockSize_X = 0.25f, iBlockSize_Y = 0.25f;  // of a cell that is free or blocked
  int32_t uMiniDivW = 8, uMiniDivH = 8;              // the size of its pieces
  float fDefaultLevelHeight = 0;                     // of the floor, everywhere
  int32_t uSceneCfgResID = 0, uTerrainResID = 0;
  int32_t iMapShadowState = 0;            // 0: figures may have shadows
  int32_t uOpenBloom = 0, uOpenSSAO = 0;  // 1: on

  // Its music, and the seconds between two pieces and before the first.
  std::vector<int32_t> listSounds;
  float fSoundIntelVal = 40, fSoundBeingDelay = 1;

  // Resources that are loaded with it: as many as it has names.
  std::string strPreLoadId = "0", strPreLoadName = "0";
  std::vector<int32_t> listPreLoadId;
  std::vector<std::string> listPreLoadName;

  // Carried along; scenes don't read these.
  eMapType uType = eMapType::eMap_None;
  int32_t uEntityStrategy = 0, uEnvEffect = 0, uIsFarMap = 0, uFarMapResID = 0;
  float fBornX = 0, fBornY = 0, fVisiableR_W = 16, fVisiableR_H = 16, fAngle = 30, fFarMapSpeed = 0;
};
using MapRow = std::shared_ptr<const MAPCSV_STRUCT>;

}  // namespace client
