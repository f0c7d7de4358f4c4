// What scripts ask about the current map. Without one they get 0 or false.
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/app/screen.h"
#include "platform/lua/bind.h"
#include "render/post/MapMask.h"
#include "scene/SceneSingleton.h"
#include "scene/areas/TerrainAreaEffectManager.h"

namespace client {

namespace {

SceneSingleton& scene() { return *SceneSingleton::Inst(); }

struct SceneBridgeManager {
  static inline Vec3 blockPos;  // how far the last line got
};

using Areas = TerrainAreaEffectManager;

// The last number is not used.
void SetEffectParams(float fogColR, float fogColG, float fogColB, float fogDensity, float colAttenuate,
                     float fogHeightCoe, float fog12MixCoe, float fog1SpeedVal, float fog1SpeedAngle, float fog1ScaleX,
                     float fog1ScaleY, float fog1Distortion, float fog1DistSpeed, float fog2SpeedVal,
                     float fog2SpeedAngle, float fog2ScaleX, float fog2ScaleY, float fog2Distortion,
                     float fog2DistSpeed, float cloudColR, float cloudColG, float cloudColB, float cloud1Coe,
                     float cloud1SpeedVal, float cloud1SpeedAngle, float cloud1ScaleX, float cloud1ScaleY,
                     float cloud1Distortion, float) {
  TerrainAreaEffectParam param;
  param.forColor = {fogColR, fogColG, fogColB, 1};
  param.CloudColor = {cloudColR, cloudColG, cloudColB, 1};
#define TAKE(name) param.name = name
  TAKE(fogDensity), TAKE(colAttenuate), TAKE(fogHeightCoe), TAKE(fog12MixCoe);
  TAKE(fog1SpeedVal), TAKE(fog1SpeedAngle), TAKE(fog1ScaleX), TAKE(fog1ScaleY), TAKE(fog1Distortion);
  TAKE(fog2SpeedVal), TAKE(fog2SpeedAngle), TAKE(fog2ScaleX), TAKE(fog2ScaleY), TAKE(fog2Distortion);
  TAKE(fog1DistSpeed), TAKE(fog2DistSpeed), TAKE(cloud1Coe), TAKE(cloud1Distortion);
  TAKE(cloud1SpeedVal), TAKE(cloud1SpeedAngle), TAKE(cloud1ScaleX), TAKE(cloud1ScaleY);
#undef TAKE
  Areas::Inst()->SetEffectParams(param);
}

// The areas that the player hasn't opened yet, and their fog. All are open on a new map, and after one of the first two
// functions was told false.
void describeAreas(LuaClass<SceneBridgeManager>& c) {
  c.fn("SetAllowTerrainAreaEffect", [](bool bEnable) { Areas::Inst()->setEnable(bEnable); });
  c.fn("SetUseTerrainAreaEffect", [](bool bUse) { Areas::Inst()->setUseTerrainAreaEffect(bUse); });
  c.fn("SetEffectParams", &SetEffectParams);
  c.fn("ResetTerrainAreaEffectParams", [] { Areas::Inst()->ResetEffectParams(); });
  c.fn("Debug_TerrainArea_TestDepthOnly", [](bool on) { Areas::Inst()->Debug_TestDepthOnly(on); });
  c.fn("Debug_TerrainArea_EnableCustomDepth", [](bool on) { Areas::Inst()->Debug_EnableCustomDepth(on); });
  c.fn("SetAreaStates", [](uint32_t state0, uint32_t state1, uint32_t state2, uint32_t state3) {
    Areas::Inst()->SetAreaStates(state0, state1, state2, state3);
  });
  c.fn("SetAreaState", [](int32_t areaIdx, bool bOpen, bool bUseCameraEffect, bool bUseFogVaniseSpeedEffect) {
    Areas::Inst()->SetAreaState(areaIdx, bOpen, bUseCameraEffect, bUseFogVaniseSpeedEffect);
  });
}

void describe(LuaClass<SceneBridgeManager>& c) {
  c.name("luaBridge.manager.SceneBridgeManager").var("blockPos", &SceneBridgeManager::blockPos);
  describeAreas(c);

  // Walking. The veto counts for maps that are loaded from then on. Ways ask it only after UseLogicCheck(true), which
  // also counts from the next map on.
  c.fn("SetLogicCheck",
       [] { scene().SetLogicCheck([](float x, float z) { return CsCallLuaMgr::SetLogicCheckCallback(x, z); }); });
  c.fn("CanArrive", [](float x, float z) { return scene().CanArrive(x, z); });
  c.fn("CanArriveByPos", [](float x, float y, float z) { return scene().CanArrive(x, z); });
  c.fn("IsLineBlock", [](float x, float z, float x1, float z1) {
    const float y = SceneBridgeManager::blockPos.y;  // stays the script's
    const bool blocked = !scene().FindLinePath(x, z, x1, z1, SceneBridgeManager::blockPos);
    SceneBridgeManager::blockPos.y = y;
    return blocked;
  });

  // The ground.
  c.fn("GetHeight", [](int32_t world, float x, float z) { return scene().GetHeight(eWorldType(world), x, z); });
  for (const char* name : {"GetTerrainExtendXY", "GetTerrainExtendXZ"})
    c.fn(name, [](float x, float z, int32_t exType) { return scene().GetTerrainExtendXZ(x, z, exType); });
  c.fn("GetTerrainExtendType", [](float x, float z) { return scene().GetTerrainExtendType(x, z); });
  c.fn("GetTerrainType", [](float x, float z) { return int32_t(scene().GetTerrainTypeFast(x, z)); });
  c.fn("GetTerrainAreaIndex", [](float x, float z) { return scene().GetTerrainAreaIndex(x, z); });
  c.fn("GetTerrainAreaCount", [] { return scene().GetTerrainAreaCount(); });
  c.fn("GetMapSizeW", [] { return scene().GetMapSizeW(); });
  c.fn("GetMapSizeH", [] { return scene().GetMapSizeH(); });

  // The screen. RayMap gives x = 1 and the place on the floor in y, z and w; or x = 0 and the place that it was given.
  c.fn("GetScreenWidth", [] { return float(screenWidth()); });
  c.fn("GetScreenHeight", [] { return float(screenHeight()); });
  c.fn("RayMap", [](float x, float y, std::array<float, 3> worldPosArr) {
    Vec3 place(worldPosArr[0], worldPosArr[1], worldPosArr[2]);
    Rect seen;
    const bool hit = scene().RayMap(x, y, place, seen);
    return Vec4(hit ? 1 : 0, place);
  });
}

}  // namespace

void bindSceneBridges(LuaState& lua) { bindLua<SceneBridgeManager>(lua); }

}  // namespace client
