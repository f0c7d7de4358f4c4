// The scripts' door to the engine facade.
#include "app/Global.h"
#include "app/startscreens/ExtraPackageLoaderController.h"
#include "core/config/GlobalConfig.h"
#include "effects/records/ELEMENTCOMBINE_DATA.h"
#include "engine/EngineBridge.h"
#include "engine/lua/CallBackManager.h"
#include "luabridge/world/ElementUseInfoBridge.h"
#include "objects/ObjectSingleton.h"
#include "objects/UIObjectSingleton.h"
#include "objects/displays/DisplayMotion.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "objects/manager/ObjectPicking.h"
#include "platform/app/screen.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/lua/bind.h"
#include "render/RenderSingleton.h"
#include "resources/update/VersionManager.h"
#include "scene/flat/Map2D.h"
#include "scene/flat/path/Path2D.h"
#include "scene/maps/Map3D.h"
#include "scene/paths/Path3D.h"
#include "ui/base/PlumeTools.h"

namespace client {

namespace {

// Gives scripts one class of functions that steer the engine: maps, path finding, displays,
// camera, quality, resources, effects and the extra package. This type is empty and only names the
// class; describe fills it, one describe function per topic, when bindEngineBridge runs. Most
// entries pass straight on to the engine facade, while the lambdas reorder or convert arguments,
// fill in for missing lists or choose between the flat and the 3D map. Calls that need the engine
// object go through engine(), which throws before the engine has started; asynchronous work
// reports back through callback ids.
struct EngineBridgeManager {};
using Bridge = LuaClass<EngineBridgeManager>;
using Engine = EngineBridge;
using Floats3 = std::array<float, 3>;
using Ids = std::vector<int32_t>;
using Handles = std::optional<std::vector<uint32_t>>;

// Turns a script call that comes too early into an error instead of a null access. Calls written
// as Engine:: don't pass through here and so aren't held back by this check.
Engine& engine() {
  if (!Global::m_Engine) throw NullReference("the engine hasn't started");
  return *Global::m_Engine;
}
ObjectSingleton& objects() { return *ObjectSingleton::Inst(); }
RenderSingleton& render() { return *RenderSingleton::Inst(); }
Vec3 vector(const Floats3& v) { return {v[0], v[1], v[2]}; }

// A map that can't be loaded raises the event "MapLoadFailed" with its number.
void describeMaps(Bridge& c) {
  c.fn("GoToMap", [](int32_t id, float x, float y, float z) { engine().GoToMap(id, {x, y, z}); });
  c.fn("UnloadCurrentScene", [] { Engine::UnloadCurrentScene(); });
  c.fn("GetLoadProgress", &Engine::GetLoadProgress);
}

// Asks the flat map first and the 3D map second, the same order as ConnectedWithBlockLevel, so the
// cell comes from the paths that tested the line. Cell(-1) means that neither map has paths.
Cell lastArrival() {
  if (const std::shared_ptr<Path2D> flat = Map2D::CurrentPaths()) return flat->lastArrival();
  const std::shared_ptr<Path3D> paths = Map3D::CurrentPaths();
  return paths ? paths->lastArrival() : Cell(-1);
}

void describePaths(Bridge& c) {
  c.fn("UseLogicCheck", &Engine::UseLogicCheck);
  c.fn("UseDynamicBlock", &Engine::UseDynamicBlock).fn("ClearDynamicBlock", &Engine::ClearDynamicBlock);
  // The path is turned into a list, as scripts don't get the engine's own path type.
  c.fn("GetPath", [](float x0, float y0, float x1, float y1) { return Engine::GetPath(x0, y0, x1, y1).ToList(); });
  c.fn("GetLimitedAStarPath", [](float x0, float y0, float x1, float y1, int32_t step) {
    // Only tells whether a path was found within the limit; its points are dropped, so a script
    // that wants them has to call GetPath.
    return Engine::GetLimitedAStarPath(x0, y0, x1, y1, step).Count > 0;
  });
  // What is in the way: 1 the map, 2 closed doors, 3 both. The last cell tells how far the line got.
  c.fn("ConnectedWithBlockLevel", [](float x0, float y0, float x1, float y1, int32_t targetBlockType) {
    // A flat map wins over a 3D one. The block type is cut to eight bits on both branches, so only
    // values from 0 to 255 arrive unchanged.
    if (const std::shared_ptr<Path2D> flat = Map2D::CurrentPaths())
      return flat->Connected({x0, y0}, {x1, y1}, uint8_t(targetBlockType));
    const std::shared_ptr<Path3D> paths = Map3D::CurrentPaths();
    // Without paths of either kind the answer is false, as if the line were blocked.
    return paths && paths->ConnectedWithBlockLevel({x0, y0}, {x1, y1}, uint8_t(targetBlockType));
  });
  // Each call looks up the current map again, so both have to be read before another line is
  // tested or the map changes, or x and y may belong to different lines.
  c.fn("GetLastArrivalX", [] { return lastArrival().x; }).fn("GetLastArrivalY", [] { return lastArrival().y; });
  c.fn("ToggleDrawBlock", &Engine::ToggleDrawBlock).fn("ToggleShowOverDrawView", &Engine::ToggleShowOverDrawView);
  c.fn("ToggleShowPerformance", &Engine::ToggleShowPerformance).fn("ToggleShowDebugInfo", &Engine::ToggleShowDebugInfo);
  c.fn("DebugPrintDisplayInfo", &Engine::DebugPrintDisplayInfo);
}

// Shared by the calls that take a bare handle, so an unknown one raises an error naming it. The
// motion belongs to the display; use the reference within the call and don't keep it.
DisplayMotion& motionOf(uint32_t handle) {
  DisplayObjectVx* display = Engine::GetDisplayObject(handle);
  if (!display) throw NullReference("there is no display " + toText(handle));
  return display->motion();
}

void describeDisplays(Bridge& c) {
  c.fn("Go", [](uint32_t handle, float x, float y, float z, float fMoveSpeed, float fRotateTime) {
    // Hands back the path the motion has chosen, as a list.
    return motionOf(handle).Go({x, y, z}, fMoveSpeed, fRotateTime).ToList();
  });
  // Here the binding turns the script's handle into the display before the body runs, so motionOf
  // isn't needed.
  c.fn("GotoPath", [](Handle<&Engine::GetDisplayObject> display, const std::optional<std::vector<Vec3>>& points,
                      float fMoveSpeed, float fRotateTime) {
    // Missing points give an empty path, which is still passed to GotoPath; the call isn't
    // skipped.
    MapPath path;
    if (points)
      for (const Vec3& point : *points) path.Add(point);
    display->motion().GotoPath(path, fMoveSpeed, fRotateTime);
  });
  c.fn("GetMovePath", [](uint32_t handle) {
    const MapPath* path = motionOf(handle).GetMovePath();
    // A second error besides the unknown handle of motionOf: the display exists but has no path to
    // show.
    if (!path) throw NullReference("the display " + toText(handle) + " has no model");
    return path->ToList();
  });

  c.fn("SetVIPObject", &Engine::SetVIPObject);  // whom the camera follows
  c.fn("IsDisplayReallyShow", &Engine::IsDisplayReallyShow).fn("ForceShowDisplay", &Engine::ForceShowDisplay);
  c.fn("SetDisplayAutoUnShield", &Engine::SetDisplayAutoUnShield);
  c.fn("SetDisplayUseShieldStrategy", &Engine::SetDisplayUseShieldStrategy);  // off: who is hidden stays so
  c.fn("DisplayObjectVxNums", [] { return objects().DisplayObjectVxNums(); });
  c.fn("SetMousePos", [](float x, float y, float z) { Engine::SetMousePos({x, y, z}); });
  c.fn("GetMousePos", [] { return objects().picking().GetMousePos(); });
  c.fn("SetDefaultShadowHeight", &Engine::SetDefaultShadowHeight).fn("SetShadowInfo", &Engine::SetShadowInfo);

  c.fn("CreateEmptyDisplayObject", [](eWorldType world, Floats3 vPosArr, Floats3 vDirArr, float fSize) {
    return objects().CreateEmptyDisplayObject(world, vector(vPosArr), vector(vDirArr), fSize);
  });
  c.fn("GetEmptyDisplayObject", [](uint32_t handle) {
    EmptyDisplayObject* anchor = objects().GetEmptyDisplayObject(handle);
    // The script gets a shared pointer, or an empty value for an unknown handle, so it can test
    // the result instead of catching an error. This needs the anchor to be owned by a shared
    // pointer already.
    return anchor ? Value(anchor->shared_from_this()) : Value();
  });
  c.fn("DeleteEmptyDisplayObject", [](uint32_t handle) { objects().DeleteEmptyDisplayObject(handle); });
}

void describeCamera(Bridge& c) {
  c.fn("SetCameraLookAtDistance", &Engine::SetCameraLookAtDistance);
  c.fn("GetCameraLookAtDistance", &Engine::GetCameraLookAtDistance);
  c.fn("SetCameraLookAtAngle", &Engine::SetCameraLookAtAngle);
  c.fn("GetCameraLookAtAngle", &Engine::GetCameraLookAtAngle);
  c.fn("SetCameraRotateAngle", &Engine::SetCameraRotateAngle);
  c.fn("GetCameraRotateAngle", &Engine::GetCameraRotateAngle);
  c.fn("SetFov", &Engine::SetFov).fn("GetCameraRotation", &Engine::GetCameraRotation);
  c.fn("GetCameraFar", &Engine::GetCameraFar);
  // Scripts give the distance first and the world second, the engine takes them the other way
  // round. Binding the engine's function directly would swap the two.
  c.fn("SetCameraFar", [](float fFar, int32_t world) { Engine::SetCameraFar(world, fFar); });
  // Takes one array of three numbers, unlike SetLookAtPosBias below, which takes three separate
  // ones.
  c.fn("SetCameraBias", [](Floats3 floatArr) { Engine::SetCameraBias(vector(floatArr)); });
  c.fn("SetLookAtHeightBias", [](float height) { render().SetLookAtHeightBias(height); });
  c.fn("GetLookAtHeightBias", [] { return render().GetLookAtHeightBias(); });
  c.fn("SetLookAtPosBias", [](float x, float y, float z) { render().SetLookAtPosBias({x, y, z}); });
  c.fn("GetLookAtPosBias", [] {
    const Vec3 bias = render().GetLookAtPosBias();
    // The tuple gives the three numbers in the order SetLookAtPosBias takes them, so a script can
    // save the bias and set it again.
    return std::tuple(bias.x, bias.y, bias.z);
  });
  c.fn("CloseRender", &Engine::CloseRender).fn("OpenRender", &Engine::OpenRender);
  c.fn("GetScreenWidth", [] { return float(screenWidth()); });
  c.fn("GetScreenHeight", [] { return float(screenHeight()); });
  // The two numbers a script passes have no influence on the answer.
  c.fn("GetScreenSize", [](float, float) { return PlumeTools::GetScreenSize(); });
}

void describeQuality(Bridge& c) {
  c.fn("GetTime", &GlobalConfig::Time).fn("GetFps", &GlobalConfig::GetFps);
  c.fn("GetDeviceLevel", &Engine::GetDeviceLevel).fn("GetSystemInfo", &GlobalConfig::GetSystemInfo);
  // Only 1 and 2 pass through; everything else, such as 3 or -1, becomes quality 0.
  c.fn("SetGameQuality", [](int32_t level) { engine().SetEnegineQuality(level == 1 || level == 2 ? level : 0); });
  c.fn("GetGameQuality", [] { return int32_t(EngineQualitySet::QLevel()); });
  c.fn("SetInstObjectLimit", &Engine::SetInstObjectLimit);
  c.fn("MaxShowComplexObjectNums", &Engine::MaxShowComplexObjectNums);
  // For the qualities 2, 1 and 0, from the next SetGameQuality on.
  c.fn("SetMaxShowComplexObjectNum", &Engine::SetMaxShowComplexObjectNum);
  c.fn("SetMaxSameTimeElementCombineNums", &Engine::SetMaxSameTimeElementCombineNums);
  c.fn("SetMaxSameTimeCreatedEleNums", &Engine::SetMaxSameTimeCreatedEleNums);
  c.fn("SetMaxTrailBehaviour", &Engine::SetMaxTrailBehaviour);
  c.fn("Debug_SetMaxShowComplexObjectNum", &Engine::Debug_SetMaxShowComplexObjectNum);
  c.fn("Debug_SetMaxShowElementNums", &Engine::Debug_SetMaxShowElementNums);
  c.fn("Debug_SetCacheModel", &Engine::Debug_SetCacheModel).fn("Debug_SetCacheEffect", &Engine::Debug_SetCacheEffect);
  // The client has neither a profiler nor a collector for these.
  c.fn("BeginSample", [](std::string_view) {}).fn("EndSample", [] {}).fn("gc", [] {});
}

// Receives the id that PreLoadElementsResource handed over with the request. A value that holds no
// such number, or holds 0, means nobody waits, and nothing is called.
void OnElementsLoaded(const Value& callbackId) {
  if (const int32_t* id = callbackId.as<int32_t>(); id && *id != 0) CallBackManager::CallOnFinished(*id);
}

void describeResources(Bridge& c) {
  c.fn("HasResource", &Engine::HasResource).fn("HasResourceBySceneId", &Engine::HasResourceBySceneId);
  c.fn("HasResourceByDisplayID", &Engine::HasResourceByDisplayId).fn("CheckSound", &Engine::CheckSound);
  c.fn("GetResIDByAttachName", &Engine::GetResIDByAttachName);
  // Goes from the name to the resource id and then asks for that id, so it answers just as
  // GetResIDByAttachName followed by HasResource would.
  c.fn("HasAttachName",
       [](const std::string& name) { return Engine::HasResource(Engine::GetResIDByAttachName(name)); });
  c.fn("HasResourceByPath", [](const std::string& path, bool logErr) {
    // The path is lowered first, so spellings that differ only in case ask for the same resource.
    return UIObjectSingleton::Inst()->UIResourceIsExit(toLower(path), logErr);
  });

  // What living figures need is loaded already.
  c.fn("PreLoadResource", [](const Handles&, const Ids& displayIDArr, const Ids& elementIdsArr, bool bLockRes,
                             const std::optional<std::vector<std::string>>& soundNameArr) {
    // Missing sound names count as an empty list. The handles in the first argument aren't passed
    // on, while UnLockResource does pass its own.
    engine().PreLoadResource(displayIDArr, elementIdsArr, bLockRes, soundNameArr.value_or(std::vector<std::string>()));
  });
  c.fn("GetPreLoadProgress", [] { return engine().GetPreLoadProgress(); });
  c.fn("UnLockResource", [](const Handles& roleHandleArr, const Ids& displayIDArr, const Ids& elementIdsArr) {
    // Scripts may leave out the figures' handles but not the two id lists, which aren't optional.
    engine().UnLockResource(roleHandleArr.value_or(std::vector<uint32_t>()), displayIDArr, elementIdsArr);
  });
  c.fn("PreLoadElementsResource", [](const Ids& elementIdsArr, bool bLockRes, int32_t onLoadedCallBackID) {
    // The id travels as the callback's value, so OnElementsLoaded needs no state; 0 loads without
    // a report.
    engine().PreLoadElementsResource(elementIdsArr, bLockRes, bind<&OnElementsLoaded>(), onLoadedCallBackID);
  });
}

// All 0 for a combine without an animation.
ELEMENT_ANIMATION_INFO_DATA animationOf(int32_t elementID) {
  ELEMENT_ANIMATION_INFO_DATA info;
  // On failure a new record of zeros is returned instead of info, whose contents can't be relied
  // on then.
  return Engine::GetElementAnimationInfo(elementID, info) ? info : ELEMENT_ANIMATION_INFO_DATA{0, 0, 0, 0};
}

void describeEffects(Bridge& c) {
  c.fn("HasElementAnimationInfo", [](int32_t elementID) {
    ELEMENT_ANIMATION_INFO_DATA info;
    // Tells a combine without an animation from one whose figures happen to be 0, which
    // GetElementAttackTime and GetElementAnim can't.
    return Engine::GetElementAnimationInfo(elementID, info);
  });
  c.fn("GetElementAttackTime", [](int32_t elementID) { return animationOf(elementID)._fAttackTime; });
  c.fn("GetElementAnim", [](int32_t elementID) { return animationOf(elementID)._uAnim; });
  c.fn("CanCreateElement", [](int32_t elementID, uint32_t dest, uint32_t src) {
    const ELEMENTCOMBINE_SUB_DATA* needs = Engine::GetElementRefHandleInfo(elementID);
    // Handle 0 means there is no figure. A combine without a record needs none and may be created.
    // If only the target is needed, target 0 with source 5 is refused, while target 5 with source
    // 0 is allowed.
    return !needs || ((dest != 0 || !needs->_bNeedDestHandle) && (src != 0 || !needs->_bNeedSrcHandle));
  });
  c.fn("GetElementMinBlankTime", [](int32_t elementID) {
    const ELEMENTCOMBINE_SUB_DATA* needs = Engine::GetElementRefHandleInfo(elementID);
    // No record means no minimum, so the answer is 0.
    return needs ? needs->_fMinBlankTime : 0.f;
  });
  c.fn("ClearAllElementCombine", [] { Engine::ClearAllElementCombine(false, true); });
  c.fn("GetElementUseInfoString", &ElementUseInfoBridge::GetStringInfo);
}

// Why it wasn't done, or "".
template <bool (VersionManager::*change)(std::string&)>
std::string refusalOf() {
  // The method is a template argument, so each use becomes a plain function without parameters
  // that can be registered by its address. Success gives "" even if the method wrote a reason.
  std::string reason;
  return (VersionManager::Inst()->*change)(reason) ? "" : reason;
}

// The type first, then the world.
void describePostEffects(Bridge& c) {
  c.fn("OpenPostEffect", &Engine::OpenPostEffect);
  c.fn("ClosePostEffect", &Engine::ClosePostEffect);
  c.fn("DeletePostEffect", &Engine::DeletePostEffect);
}

void describeExtraPackage(Bridge& c) {
  using Extra = ExtraPackageLoaderController;
  c.fn("StartExtraUpdate", [](int32_t successCallbackID, int32_t resUpdateErrorCallbackID) {
    // Both ids go to the loader, success first and error second; swapping them would report the
    // wrong outcome.
    Extra::Instance().StartExtraUpdate(successCallbackID, resUpdateErrorCallbackID);
  });
  c.fn("PauseExtraUpdate", &refusalOf<&VersionManager::PauseExtraUpdate>);
  c.fn("RestartExtraUpdate", &refusalOf<&VersionManager::RestartExtraUpdate>);
  c.fn("ExtraPackageIsDone", [] { return Extra::Instance().isDone(); });
  // Wrapped in functions, here and below, so that each call reads the value of that moment and not
  // the one at binding time.
  c.fn("GetExtraPackageSize", [] { return Extra::packet_size; });
  c.fn("GetCurrDownExtraPackageSize", [] { return Extra::curr_down_size; });
}

void describe(Bridge& c) {
  // Scripts find the class under this name, so changing it breaks them, as does changing a
  // function's name above.
  c.name("luaBridge.EngineBridge.EngineBridgeManager");
  describeMaps(c);
  describePaths(c);
  describeDisplays(c);
  describeCamera(c);
  describeQuality(c);
  describeResources(c);
  describeEffects(c);
  describePostEffects(c);
  describeExtraPackage(c);
}

}  // namespace

// The rest sits in an unnamed namespace, so this is the one function other code can call to
// register the class with a Lua state.
void bindEngineBridge(LuaState& lua) { bindLua<EngineBridgeManager>(lua); }

}  // namespace client
