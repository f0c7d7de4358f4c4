// CutScenesSingleton: plays cutscenes by their names in the table "cutsceneinfo": one cut at a time, and one chain of
// cuts. CutSceneContext.h shows how one is asked for; demo/README.md how one is written.
//
//   idle -> the files of the chain load -> the cut waits for what it shows -> it plays -> the next one, or idle
//
// However a chain ends, the game has its camera, its interface and its sounds back. Main thread only.
#pragma once

#include <optional>
#include <span>

#include "core/Enum.h"
#include "core/frame/Singleton.h"
#include "cutscenes/CutSceneStore.h"
#include "cutscenes/GameStateBackup.h"

namespace platform {
template <class T>
class ClassOf;
}

namespace client {

class CutScenePreview;

CLIENT_ENUM(eCutSceneResInspectionResult, eInit, eAllExist, eChecking, eSomeLost);

class CutScenesSingleton : public SingletonOf<CutScenesSingleton> {
 public:
  CutScenesSingleton()
      : SingletonOf(true, eSingletonInitDeclare::eCutScenesSingleton, eSingletonDeclare::eCutScenesSingleton) {}

  // --- Playing. Contexts may be none. What comes at the wrong time, or from an end callback, is logged and refused.

  // False when it isn't taken. A chain that can't be played is told to the last of its end callbacks, once.
  bool ActiveCutScenes(const std::string& cutName, CutSceneContextPtr context);
  // In place of the one that was to follow.
  void SetSucceedingCut(const std::string& cutName, CutSceneContextPtr context);
  // The same, and the current one ends now.
  void JumpToCut(const std::string& cutName, CutSceneContextPtr context);
  void Stop(bool bStopSucceedingCut);
  void Pause();
  void Resume();

  // From when the first cut is loaded until the last has ended; the second from the request on.
  bool IsInCutSceneMode() const { return m_curCutScene || mIsCutting; }
  bool IsBusy() const { return m_curCutScene || m_wanted; }
  bool IsPaused() const;
  std::string CurrentCutSceneName() const;
  float CurrentTime() const;
  // Whether the files of the latest chain were there.
  eCutSceneResInspectionResult GetCheckResult() const { return mCheckResult; }
  // It is idle again; with the name of the cut at which the chain has ended.
  Event<void(const std::string& cutName)> chainEnded;

  // --- Loading ahead; see CutSceneStore. The first release frees a cut, or stops it while it plays.

  void LoadCutSceneResource(const std::string& cutName, int32_t callbackID, const OnCutSceneResLoaded& onResLoaded) {
    m_store.Preload(cutName, callbackID, onResLoaded);
  }
  void LoadCutSceneListResource(const std::vector<std::string>& cutNames, int32_t callbackID,
                                const OnCutSceneResLoaded& onAllResLoaded) {
    m_store.PreloadList(cutNames, callbackID, onAllResLoaded);
  }
  void DestoryCutSceneResource(const std::string& cutName);
  void DestoryCutSceneListResource(const std::vector<std::string>& cutNames);
  int32_t LoadedCutNums() const { return int32_t(m_store.size()); }

  // --- For cuts and their items

  // A cut of this chain has played before.
  bool IsCutting() const { return mIsCutting; }
  bool bHaveSucceedingCut() const { return m_succeeding.has_value(); }
  void MuteOtherSounds(bool mute) const;
  // A key has turned the camera by the shake in this frame, so that the shake needn't.
  bool isShake = false;

  // --- For editors

  CutScenePreview* mCutScenePreview = nullptr;  // the editor's own
  bool IsInPreviewMode() const { return mCutScenePreview != nullptr; }
  void setPreviewPause(bool paused);
  void setPreviewActive(bool active);
  // While it is set, a cut advances by the steps between the editor's times and not by those of the frames.
  bool mEditorPlaying = false;
  void UpdateTime(float curTime) { mDelta = curTime - std::exchange(mEditorTime, curTime); }

  void InitSingleton() override;
  // Needs the other managers, so the facade calls it before it ends them.
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  static void describe(ClassOf<CutScenesSingleton>& c);

 private:
  // A cut of a chain.
  struct Link {
    std::string name;
    int32_t id = 0;
    CutSceneContextPtr context;
  };
  static Link linkTo(const std::string& name, CutSceneContextPtr context);
  static std::vector<Link> chainFrom(const Link& first);
  static const CutSceneContext* lastListener(std::span<const Link> chain);

  bool mayRedirect(const char* operation) const;
  void follow(const std::string& name, CutSceneContextPtr context);
  void want(Link link);
  void takeWanted();
  void lendGameTo(const CutScenes& cut);
  void keepMainCamera();
  bool play(float fTime, float fDTime);
  void giveUp();
  void tellEnd(const CutSceneContext* listener, const std::string& name);
  void clearCurrent();
  void endChain(std::string name);

  CutSceneStore m_store;
  std::vector<Link> m_chain;  // from the cut that is wanted or current on, as it was asked for
  bool m_wanted = false;      // its files are loading
  std::shared_ptr<CutScenes> m_curCutScene;
  std::optional<Link> m_succeeding;
  eCutSceneResInspectionResult mCheckResult = eCutSceneResInspectionResult::eInit;
  bool mIsCutting = false;
  std::unique_ptr<GameStateBackup> m_backup;  // while a chain plays

  bool mbInEndCallback = false, m_inUpdate = false;
  std::optional<bool> m_stopAfterUpdate;  // asked for by a callback of the cut that is being updated
  float mEditorTime = 0, mDelta = 0;
};

}  // namespace client
