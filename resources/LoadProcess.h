// LoadProcess: a batch of resources that somebody waits for, as a figure for the loading screen.
//
//   process.ResetLoadProcess();
//   for (int32_t id : ids) process.AddNeedDownLoadResources(id, 1, false);
//   ...each frame:
//   bar.setProgress(process.GetPercent());
//   if (process.IsOver()) ...                   // also when some of them failed
//   ...
//   process.UnLoadResource();                   // it holds them until then
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/LeakTracker.h"
#include "platform/base/ordered_map.h"
#include "resources/Resource.h"

namespace client {

// A part of a batch that is no resource.
class LoadProcessSub : public LeakTracker {
 public:
  virtual void Start() {}
  // Does it once more, after the resource table has changed.
  virtual void ReStart() {}
  virtual bool IsDone() { return true; }
  virtual float GetPercent() { return 1; }
};

class LoadProcess : public LeakTracker {
 public:
  LoadProcess() = default;
  ~LoadProcess() override;

  // Asks for a resource, once: with its weight (0 first to 5 last), locked or not, something for its row's m_ResExrobj,
  // and a word for logs. One that can't be had is logged and left out.
  void AddNeedDownLoadResources(int32_t uRes, int32_t uDownLoadWeight, bool bLock, const Value& exr = {},
                                const std::string& strDebug = {});
  // Starts it.
  void AddSubProcess(std::shared_ptr<LoadProcessSub> subPro);
  // Asks for the resource table, once the installed package is ready.
  void QuestResFileDown(const std::string& strDebug);

  // Called once a frame while somebody waits: 0 to 1, and 1 as long as no resource was asked for. It also grows with
  // time, so it doesn't tell the end.
  float GetPercent();
  float m_Percent = 0;
  // GetPercent has found that there are resources, and all have loaded. More of them count once this is taken back.
  bool m_bDone = false;
  // Nothing is waited for: all has loaded or failed, if there is anything.
  bool IsOver() const;
  int32_t GetCurDownLoadedSize() const { return m_CurDownLoadSize; }  // bytes
  int32_t m_TotleDownLoadResNumber = 0, m_DownLoadedResNumber = 0;

  // Gives the resources back; the figures stay.
  void UnLoadResource();
  // The same, and makes it ready for another batch.
  void ResetLoadProcess();
  // Makes it ready for another batch, but its resources keep their references: ResourceSingleton::UnLockResource gives
  // back those of locked ones.
  void Clear();

 private:
  struct NeedLoadResource {
    ResourcePtr res;
    std::string strInfo;
    bool locked = false;
  };
  void add(int32_t id, ResourcePtr res, const std::string& strInfo, bool locked);
  void OnUnpackCallback();

  OrderedMap<int32_t, NeedLoadResource> m_mapNeedDownLoadID;
  std::vector<std::shared_ptr<LoadProcessSub>> m_lstSubProcess;
  int32_t m_TotalDownLoadSize = 0, m_CurDownLoadSize = 0;
  float m_SimulatePercent = 0;
  bool m_bNeedUnpack = false;
  std::string m_strDebug;
  std::shared_ptr<int> m_alive = std::make_shared<int>(0);  // the unpacking may end after the process
};

}  // namespace client
