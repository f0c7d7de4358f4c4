// EngineBridge: makes and starts all managers of the engine, drives them frame by frame, and offers what they do in one
// place.
//
//   EngineBridge engine(bind<&InitEngineStep::OnEngineInitOK>(this));
//   engine.AddSingleton(&voices);      // managers of the app
//   engine.EndAddSingleton();          // starts them all
//   ...each frame:
//   engine.OnFrame();
//   engine.OnLateFrame();              // after the updates of all components
//   ...
//   engine.OnExit();
//
// The start takes some frames: the resource table is loaded, then what everybody needs from the first moment on.
// Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/config/EngineQualitySet.h"
#include "core/config/Enumerations.h"
#include "engine/EngineForwards.h"
#include "engine/Stage.h"
#include "platform/base/delegate.h"
#include "platform/base/value.h"
#include "render/post/PostEffectType.h"

namespace client {

class LoadProcess;
class SingletonManager;

using OnEngineInited = Delegate<void()>;
using OnLazyCsvLoaded = Delegate<void(bool)>;
using OnResLoaded = Delegate<void(const Value& userData)>;

class EngineBridge : public EngineForwards {
 public:
  // The switches that every program sets before it makes one.
  static void ChooseSwitches(bool useLuaScript, bool useDevelop);

  // `engineOK` is called once, when the engine is ready. Without `bNeedRuntime` that is within EndAddSingleton, and no
  // resources are loaded.
  explicit EngineBridge(OnEngineInited engineOK, bool bNeedRuntime = true);
  ~EngineBridge();

  flash::display::Stage stage;
  flash::display::Stage3D stage3D;

  // Called when the resource table can't be had, without which the start stands still. Its argument tries again.
  Delegate<void(const Delegate<void()>& again)> m_ResinfoFailed;

  // --- Managers from outside; the caller keeps owning them. One that comes after EndAddSingleton is started by the
  // caller.

  static void BeginAddSingleton();  // only tells the log
  // False for nullptr, and when its type number is taken.
  bool AddSingleton(Singleton* sin);
  // Ends and removes it; always true.
  bool RemoveSingleton(Singleton* sin);
  // Starts everything, with the first of the content servers. Another call chooses the server anew and starts the
  // managers that have come since; those that run go on, and an engine that is ready stays so.
  void EndAddSingleton();
  void AddToStage() { EndAddSingleton(); }
  // The same with this server.
  void Start(const std::string& strFileServerIP);

  // --- The shell's calls

  void OnFrame();
  void OnLateFrame();
  void EndFrameCall();  // lets managers use what is left of the frame's time
  void OnPause(bool pauseStatus);
  void OnFocus(bool hasFocus);
  void OnDeviceReCreate(Stage3DProxy* stage);
  // Ends the scripts, then all managers; after that the calls above do nothing.
  void OnExit();
  eGameState GetGameState() const { return m_gameState; }
  void SetGameState(eGameState e) { m_gameState = e; }  // once the engine is ready, nothing follows from it

  // --- Tables that come after the start

  // Calls back with true once the table pack is loaded, with false when that failed, or at once when the start has
  // loaded it. Does nothing when there are scripts, which load their own.
  void LazyLoadCsv(const OnLazyCsvLoaded& callback);
  // Reads all tables of the pack that haven't been read yet, or those of these names.
  void LazyInitCsv();
  bool LoadCsvByNames(const std::vector<std::string>& nameList);

  // --- Resources ahead of their use

  // Calls back with the user data once all are there, at once when there is nothing to load. Another call meanwhile,
  // unless its list is empty, takes the place of this one, which is never called back. Ids that don't exist are left
  // out.
  void PreLoadResources(const std::vector<int32_t>& resIDs, bool bLockRes, const OnResLoaded& loadComCall,
                        const Value& userData);
  // Lets go of locked ones.
  void UnPreLoadResources(const std::vector<int32_t>& resIDs);
  // The same two for what effect combines show.
  void PreLoadElementsResource(const std::vector<int32_t>& elementIds, bool bLockRes, const OnResLoaded& onLoaded,
                               const Value& userData);
  void UnLockPreLoadElementsResource(const std::vector<int32_t>& elementIds);

  // The same for the next map: what these displays, effects and sounds need is added to one batch without a callback.
  void PreLoadResource(const std::vector<int32_t>& displayID, const std::vector<int32_t>& elementIds, bool bLockRes,
                       const std::vector<std::string>& soundName);
  static void PreloadSounds(const std::vector<std::string>& soundName);
  static void UnloadSounds(const std::vector<std::string>& soundNames);
  float GetPreLoadProgress();  // 1 before there is one
  // Ends the batch, and the locks on what these need, and the living displays of those handles.
  void UnLockResource(const std::vector<uint32_t>& roleHandle, const std::vector<int32_t>& displayID,
                      const std::vector<int32_t>& elementIds);

  // --- Displays

  // Its model and all that hangs on it from the start can be had.
  static bool HasResourceByDisplayId(int32_t displayId);
  static void ForceShowDisplay(uint32_t handle);
  static bool IsDisplayReallyShow(uint32_t handle, bool ignore_mbVisible);
  // Where shadows fall, with the floor's height in w.
  static void SetShadowInfo(bool bTrueWorldShadow, Vec4 dir);
  // Whether unused objects and their resources are kept for a while.
  static void Debug_SetCacheModel(bool bCache);
  static void Debug_SetCacheEffect(bool bCache);

  // --- Quality: 0 low, 1 middle, 2 high

  void SetEnegineQuality(int32_t val);
  void SetGameQuality(eEngineQuality quality) { SetEnegineQuality(quality); }
  void OnQLevelChange(int32_t qLevel);  // only tells the managers
  // What the levels allow, from the next change of the level on. Ignored unless 0 < level0 < level1 < level2.
  static void SetMaxShowComplexObjectNum(int32_t level2, int32_t level1, int32_t level0);
  static void SetMaxSameTimeElementCombineNums(int32_t level2, int32_t level1, int32_t level0);
  static void SetMaxSameTimeCreatedEleNums(int32_t level2, int32_t level1, int32_t level0);
  static void SetMaxTrailBehaviour(int32_t level2, int32_t level1, int32_t level0);
  // One value for all levels, at once.
  static void Debug_SetMaxShowComplexObjectNum(int32_t count);
  static void Debug_SetMaxShowElementNums(int32_t count);
  // Objects that are instantiated in a frame; ignored unless above 0.
  static void SetInstObjectLimit(int32_t count);

  // --- Maps

  // Both happen in the next frame. The first also points the camera there, and gives what tells how far the files are;
  // the second is false for the map that is the current one.
  LoadProcess& GoToMap(int32_t uSceneID, Vec3 vPosition);
  bool Go(int32_t uMapID);
  static bool HasResourceBySceneId(int32_t sceneId);
  // Gives a display the light of the current scene, or takes it away.
  static void SetHeadLight(uint32_t displayObjectHandler, bool bOpen);
  // Shows developers the blocked cells of a 3D map, or no longer.
  static void ToggleDrawBlock();
  // An orthographic view takes the screen's size and RenderConfig anew; the factors have no effect.
  static void ScaleViewPort(float fMapScale, float f3DObjectScale);

  // --- Cameras

  static void SetFov(float fov);
  static float GetCameraFar(int32_t world);  // 20 for a world without a camera
  static void SetCameraFar(int32_t world, float fFar);

  // --- Post effects. At the highest quality eDistortion also switches the distortion of objects.

  static void OpenPostEffect(ePostEffectType et, eWorldType ew);
  static void ClosePostEffect(ePostEffectType et, eWorldType ew);
  static void DeletePostEffect(ePostEffectType et, eWorldType ew) { ClosePostEffect(et, ew); }

 private:
  template <class... T>
  void make();
  template <class T>
  void makeFor(int32_t resource);
  void makeScene();
  void InitEngine();
  void _UpdateGameState();
  void loadResinfo();
  void preLoad();
  void engineReady();
  void callWaiting();
  void OnLowMemoryCallback();

  std::unique_ptr<SingletonManager> m_EngineSystems;  // none after the exit
  std::vector<std::unique_ptr<Singleton>> m_managers;
  OnEngineInited m_EngineStarted;
  const bool m_bNeedRuntime;
  bool m_started = false;
  eGameState m_gameState = eGameState::eUnInit, m_LoggameState = eGameState::eUnInit;
  std::unique_ptr<LoadProcess> m_InitLoadProcess, m_mapLoadProcess;

  // What somebody waits for, with its callback; without one nobody does.
  std::unique_ptr<LoadProcess> m_tryPreLoadProcess, m_newPreLoadProcess, m_csvProcess;
  OnResLoaded m_PreLoadProcessDownLoad;
  Value m_preLoadUserData;
  OnLazyCsvLoaded m_LazyCsvLoaded;
};

}  // namespace client
