// CutScenes: one loaded cut. It loads what it shows, waits for that, and plays its items. CutScenesSingleton leads it:
//
//   made -> Init -> CheckActive, until it is -> Update ... -> Stop -> Clear -> Init, for another play
#pragma once

#include <optional>

#include "cutscenes/CutSceneContext.h"
#include "cutscenes/CutSceneStage.h"
#include "cutscenes/data/CutSceneData.h"

namespace client {

class CutSceneItem;
class CutScenesResource;

class CutScenes : public std::enable_shared_from_this<CutScenes> {
 public:
  // Takes the caller's reference of the loaded resource over. The context may be none until Init.
  explicit CutScenes(std::shared_ptr<CutScenesResource> res, CutSceneContextPtr context = nullptr);
  ~CutScenes();

  // --- What it is

  int32_t ID() const;
  std::string CutSceneName() const;
  // The resource's record, or a copy of it that was moved to where it plays.
  CutSceneData& Data() const { return *mData; }
  const CutSceneContext& Context() const { return *mContext; }
  CutSceneUILayer& UILayer() { return m_uiLayer; }
  // That it has begun, but those that it has ended: they pause with it, and end when it is broken off.
  std::vector<int32_t> sounds;
  // For editors: it plays between the borders of its record.
  bool IsInLoop = false;

  // --- Its resources

  // Whatever couldn't be had a moment ago is tried at once and waited for, as a new play gives it a new chance.
  static ResourcePtr Ask(int32_t id, const OnResourceLoaded& loaded, int32_t weight);
  // `allLoaded` is called once, perhaps within the call; never when one of them fails.
  void LoadAllNeedResource(Delegate<void()> allLoaded);
  bool IsAllResLoaded() const { return mLoadedResCount == int32_t(mNeedResList.size()); }
  // This installation has all of them.
  bool ActivePermition() const { return mActivePermition; }
  // It can never begin: it isn't permitted, or something that it relies on has failed.
  bool IsLost() const;

  // --- Playing

  void Init(CutSceneContextPtr context);
  // Starts it when it has waited enough; whether it plays.
  bool CheckActive(float fTime);
  // False when it is over.
  bool Update(float fDTime);
  void Pause();
  void Resume();
  // Tells its end.
  void Stop();
  // Ends its items.
  void Clear();

  bool IsActive() const { return mbActive; }
  bool IsPause() const { return mbPause; }
  float CurrentTime() const { return m_CurrentTime; }

 private:
  using Items = std::vector<std::unique_ptr<CutSceneItem>>;
  static constexpr float cForceActiveTime = 6;

  void OnLoaded(const ResourcePtr& res);
  void OnAllResLoaded();
  bool IsAllRelyResLoaded() const;
  void Start();
  void setPaused(bool paused, const char* notActive);
  bool isOver() const;

  const std::shared_ptr<CutScenesResource> m_res;
  const std::shared_ptr<CutSceneData> m_original;
  std::shared_ptr<CutSceneData> mData;
  CutSceneContextPtr mContext = std::make_shared<CutSceneContext>();
  std::optional<CutSceneCtrlData> mCtrlData;

  const CutSceneNeeds mNeedResList;
  bool mActivePermition = true;
  std::map<int32_t, ResourcePtr> mAllRes;  // none for one that couldn't be asked for
  int32_t mLoadedResCount = 0;
  Delegate<void()> m_allLoaded;
  float mResWaitTimeStart = 0;

  CutSceneUILayer m_uiLayer;
  Items m_listCSItem, m_elementList;  // effects come last: they need the roles in their places
  bool mbActive = false, mbPause = false;
  float m_CurrentTime = 0;
  std::optional<Vec2> m_originFog;  // start and end, while it keeps the fog away
};

}  // namespace client
