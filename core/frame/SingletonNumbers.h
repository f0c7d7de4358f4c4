// The numbers of all managers. The type number orders initialising, exit and announcements, highest first at start and
// exit; the update number orders the phases of a frame, and from 50 to 199 a manager runs on logic frames only.
#pragma once

#include "core/Enum.h"

namespace client {

// Type numbers of the engine layer.
CLIENT_ENUM(eSingletonDeclare, eMouseManager = 2, eKeyManager = 3, eTouchManager = 4, eParallel = 5, eUISingleton = 6,
            eUIObjectSingleton = 7, ePackageManager = 8, eVersionManager = 9, eShaderManager = 10, eThreadPool = 12,
            eVectorCacheManager = 13, eOutBegine = 50, eOutEnd = 199, eMergeEquipManager = 200, eTextureSingleton = 201,
            eTerrainAreaEffectManager = 202, eResourceSingleton = 203, eObjectsSingleton = 204, eSceneSingleton = 205,
            eElementSingleton = 206, eSoundSinleton = 207, eFloatStringEffectManager = 208, eUIObjectFactory = 209,
            eCutScenesSingleton = 210, ePhotoSingleton = 211, eEnvironmentSingleton = 212, eMaterialsSingleton = 213,
            eRenderSingleton = 214, eCsvSingleton = 215, eDataBlockSingleton = 216, eDownloadSingleton = 217,
            eProgram = 218, eContext3DBuffer = 219, ePoolSingleton = 220, eXlsxSingleton = 221,
            ePostEffectSingleton = 222, eBitFactorySingleton = 223, eLightingSingleton = 224,
            eShadowMapManagerSingleton = 225, eUIResourceSingleton = 226, eLuaSingleton = 227,
            eTerrainElementSingleton = 228, eVideoSingleton = 229, eCustomFontManager = 230, eLanguageSingleton = 231,
            eCustomLateSingletones = 1000);

// Update numbers of the engine layer.
CLIENT_ENUM(eSingletonInitDeclare, eMouseManager = 2, eKeyManager = 3, eTouchManager = 4, eParallel = 5,
            eUISingleton = 6, eUIObjectSingleton = 7, ePackageManager = 8, eVersionManager = 9, eShaderManager = 10,
            eCustomFontManager = 11, eThreadPool = 12, eLanguageSingleton = 13, eOutBegne = 50, eOutEnd = 199,
            eObjectsSingleton = 200, eSoundSinleton = 201, eElementSingleton = 202, eFloatStringEffectManager = 203,
            eUIObjectFactory = 204, eCutScenesSingleton = 205, ePhotoSingleton = 206, eEnvironmentSingleton = 207,
            eSceneSingleton = 208, eResourceSingleton = 209, eMaterialsSingleton = 210, eRenderSingleton = 211,
            eCsvSingleton = 212, eDataBlockSingleton = 213, eDownloadSingleton = 214,
            eSceneEntityStrategySingleton = 215, eTextureSingleton = 216, eProgram = 217, eContext3DBuffer = 218,
            ePoolSingleton = 219, eXlsxSingleton = 220, ePostEffectSingleton = 221, eBitFactorySingleton = 222,
            eStaticMaterialSingleton = 223, eLightingSingleton = 224, eShadowMapManagerSingleton = 225,
            eUIResourceSingleton = 226, eLuaSingleton = 227, eTerrainElementSingleton = 228, eMergeEquipManager = 229,
            eVideoSingleton = 230, eVectorCacheManager = 231, eTerrainAreaEffectManager = 232,
            eCustomLateSingletones = 233);

// Both numbers of the managers of the app layer.
CLIENT_ENUM(eGameSingletonDeclare, eByteSocket = 50, eSocketManager = 51, eCallTimer = 52, eCfgManager = 53,
            eCharacterMgr = 54, eRoleData = 55, eCursor = 56, eSceneMgr = 57, eLuaCallbackMgr = 58, eCallbackMgr = 59,
            eSkillShow = 60, eJoystick = 61, eDisplayCallTimer = 62, eTimerBridge = 63, eIntervalTimer = 64,
            eVoice = 65);

}  // namespace client
