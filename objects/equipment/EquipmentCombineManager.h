// EquipmentCombineManager: says when the equipment of which model is merged: one a frame, the urgent ones first. A
// model is known by the handle of its engine object.
//
//   manager.CombineInitSuit(handle, parts, boneNames, bones, onMerged, eHigh, false, 0);
//   manager.CombineChangeSuit(handle, {{1, helmet}}, onMerged);
//   manager.RemoveTaskByHandle(handle);
//
// The first merge waits a little, and takes in the changes that come meanwhile. Those that come while a merge runs wait
// for its end. The parts must live until their merge begins. Main thread only.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "core/frame/Singleton.h"
#include "objects/equipment/DisplayEquipmentMerge.h"

namespace client {

class EngineObject;

CLIENT_ENUM(eEquipmentCombineTaskPriority, eLow = 1, eMiddle = 5, eHigh = 9);

class EquipmentCombineManager : public SingletonOf<EquipmentCombineManager> {
 public:
  // Seconds that the first merge waits, and that it waits for a change that is to come.
  static constexpr float kDelay = 0.48f, MAX_WAIT_TIME = 10;

  EquipmentCombineManager()
      : SingletonOf(true, eSingletonInitDeclare::eMergeEquipManager, eSingletonDeclare::eMergeEquipManager) {}

  // Takes the place of what the model waits for.
  void CombineInitSuit(uint32_t handle, EquipParts parts, std::vector<std::string> lisBoneName,
                       std::vector<Ref<Transform>> lisBone, OnCombineEquipDone done,
                       eEquipmentCombineTaskPriority priority, bool bWaitChange, int32_t uvMode);
  // Makes it ready at once. When the first merge takes it in, only that one's callback is called.
  void CombineChangeSuit(uint32_t handle, const EquipChanges& changes, OnCombineEquipDone done);
  // It has a merge that hasn't begun.
  bool IsWaiting(uint32_t handle) const;
  // After its merged object has got another material or shader.
  void ResetMaterialByID(uint32_t handle);

  // Nobody is called back any more, and the merged mesh and material end: now, or with that object.
  void RemoveTaskByHandle(uint32_t handle);
  void AddRealDestroyNotify(EngineObject& obj);

  void InitSingleton() override { m_bReleased = false; }
  void UnInitSingleton() override;
  void SingletonUpdate(float fTime, float fDTime) override;
  static void describe(ClassOf<EquipmentCombineManager>& c);

 private:
  struct EquipmentCombineTask {
    enum { IDLE, READY_INIT, READY_CHANGE } m_state = IDLE;  // what it does next
    bool m_bCombining = false;
    eEquipmentCombineTaskPriority m_nPriority = eEquipmentCombineTaskPriority::eLow;
    float m_fReadyTime = 0, m_fDelay = kDelay;
    int32_t m_iModeUV = 0;
    std::vector<std::string> m_lisBoneName;
    std::vector<Ref<Transform>> m_lisBone;
    EquipParts m_listObject;
    EquipChanges m_mapChangeSuit;
    OnCombineEquipDone m_callback;
    std::shared_ptr<DisplayEquipmentMerge> m_merge;
  };
  void DoTask(uint32_t handle);
  void OnEngineObjectDestroyeNotify(EngineObject& obj);

  std::map<uint32_t, EquipmentCombineTask> m_mapCombineTask;
  std::vector<uint32_t> m_waiting;  // those that aren't idle, in the order in which they came
  bool m_bReleased = false;         // after UnInitSingleton
};

}  // namespace client
