// UIResFacade: how scripts and controls get parts of the interface. They load templates by path, which is a name of the
// table "uiinfo" in any case, and know each instance by its find id.
//
//   CCore.UI.UIResFacade.LoadByPath(0, callbackId, true, {'bag'}, false, 0)      -- is told {findId}, or {-1}
//
//   UIResFacade::inst().ShapeLoad({"item"}, bind<&Grid::onLoaded>(this), false); // a control; it is told a uid
//   const int32_t findId = UIResFacade::GetNewFindId("item");                    // then one for each instance
//   SceneObject* item = UIResFacade::GetObjByFindId(findId);
//   ...
//   UIResFacade::DestroyObject(findId);
//   UIResFacade::inst().ExeDestroyResourcesByUid(uid, true);
//
// An instance is made at the first access. A template stays loaded while it has find ids or a uid holds it, and for
// DelayToUnLoad seconds after. A load that fails ends like any other; its paths then give the find id -1.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/base/ordered_map.h"
#include "platform/object/scene_object.h"

namespace platform {
class Texture;
}

namespace client {

class PrefabBinder;

// Is told the dynamic uid of the load.
using LoadCallBack = Delegate<void(int32_t dynUid)>;

// A template that is loaded.
struct ResLoadCell {
  std::string path;
  int32_t m_useCount = 0;  // its find ids
  double destoryTime = 0;  // the game time at which it was last let go

  static void describe(ClassOf<ResLoadCell>& c);
};

class UIResFacade {
 public:
  static UIResFacade& inst();
  static UIResFacade* Inst() { return &inst(); }  // as the class registry knows managers
  static inline float DelayToUnLoad = 30;
  static constexpr int32_t CSHAPE_CALL_ID = -100;

  // --- Loading

  // The scripts hear under the first id when the first missing path is there (when none is missing: only with
  // m_OpenValues), and under the second when all are. Both bring the same find ids: one of the first path, or for
  // textures one of each. A uid other than 0 holds the paths until DestroyResourcesByUid.
  static void LoadByPath(int32_t callIds, int32_t allResCallIds, bool m_OpenValues,
                         const std::vector<std::string>& m_pathList, bool m_isTexture, int32_t uid);
  // The same under a new dynamic uid, which it returns.
  int32_t LoadByPathWithAutoUid(int32_t callIds, int32_t allResCallIds, bool m_OpenValues,
                                const std::vector<std::string>& m_pathList, bool m_isTexture);
  // The scripts don't want to hear under this id. A report that waits for them is taken back, and the next load that
  // ends under it isn't told; it is as if they let go of it when it has come.
  static void Unload(int32_t callId);
  // For the program's own controls; calls back within the call when all is there. A new dynamic uid holds the paths.
  void ShapeLoad(const std::vector<std::string>& paths, const LoadCallBack& loadBack, bool isTexture);
  // It isn't called back, so its uid is released for it.
  void UnloadShapeLoad(const LoadCallBack& loadBack);

  static bool IsResLoaded(const std::string& path);
  // Scripts may change it.
  OrderedMap<std::string, std::shared_ptr<ResLoadCell>>& loadedPaths() { return pathDic; }
  // Puts a cell back there. Another one that is there for its path stays, and takes its instances.
  void StoreResCell(std::shared_ptr<ResLoadCell> cell);
  // It could be loaded.
  static bool HasResByPath(const std::string& path, bool logErr);
  static int32_t GetResId(const std::string& path);

  // --- Instances; nullptr for find ids that don't live

  // Another instance of a loaded path; -1 when it isn't loaded.
  static int32_t GetNewFindId(const std::string& path);
  static PrefabBinder* GetBinderByFindId(int32_t findId);
  static SceneObject* GetObjByFindId(int32_t findId);
  static Texture* GetTextureByFindId(int32_t findId);
  // The component ids 0 and -1 are the root. Other misses are logged.
  static SceneObject* GetObjByFindIdAndComponentID(int32_t fatherId, int32_t componentId);
  std::shared_ptr<ResLoadCell> GetResCell(int32_t findId) const;
  // A find id for an object that stays its maker's; and its end.
  int32_t CreateCellByGameObject(SceneObject& go);
  static void DestoryStoryObject(int32_t findId);

  // --- Letting go

  // With its view, if it was opened. False when it didn't live.
  static bool DestroyObject(int32_t findId);
  // Begins the path's countdown, unless it has find ids or a uid holds it.
  static void DestroyResource(const std::string& path);
  static void DestroyResourcesByUid(int32_t uid) { inst().ExeDestroyResourcesByUid(uid, false); }
  void ExeDestroyResourcesByUid(int32_t uid, bool isDynUid);

  // --- Icons; see UIIconLoadUtils. The component id -1 is the root; secondParentId -1: there is no second sprite

  static void SetItemIcon(int32_t parentId, int32_t findId, const std::string& spName, int32_t type, bool adjustSize,
                          int32_t secondParentId, int32_t secondFindId);
  // A type below 0 releases the atlas instead.
  static void AddIconTypeAtlas(int32_t type, const std::string& atlasName);

  static void describe(ClassOf<UIResFacade>& c);

 private:
  struct ResInstance {
    std::shared_ptr<ResLoadCell> m_cell;
    Ref<SceneObject> m_obj;
    Ref<PrefabBinder> m_binder;
    Ref<Texture> m_texture;
    bool _instanced = false;
  };
  // A request that waits for paths.
  struct ResLoadComponent;
  using Request = std::shared_ptr<ResLoadComponent>;
  using Paths = std::vector<std::string>;

  UIResFacade();
  ~UIResFacade();
  void watchEngine();
  void forgetAll();

  void ExeLoad(const Request& request, bool openValues);
  void LoadOver(const std::string& path, bool good);
  void complete(ResLoadComponent& request);
  void report(ResLoadComponent& request, int32_t callId, bool isFirst);
  void hold(ResLoadComponent& request, std::unordered_map<int32_t, Paths>& uids, int32_t uid);
  void BuildUidResCount(std::unordered_map<int32_t, Paths>& uids, int32_t uid, const Paths& paths);
  void UpdateDeleteInfo();

  int32_t addInstance(std::shared_ptr<ResLoadCell> cell);
  ResInstance* instantiated(int32_t findId);
  static void take(ResInstance& instance, SceneObject& root);

  int32_t m_key = 0, m_dynUid = 0;  // the last ones; never used again
  OrderedMap<std::string, std::shared_ptr<ResLoadCell>> pathDic;
  OrderedMap<int32_t, ResInstance> m_instances;
  OrderedMap<std::string, std::vector<Request>> m_nowLoads;
  std::set<int32_t> m_unloadDic;  // the ids whose next report is dropped
  std::unordered_map<int32_t, Paths> uIdDic, dynUIdDic;
  OrderedMap<std::string, int32_t> uIdsDic;  // how many uids hold a path
  Paths deleteList;                          // their countdown runs
  int32_t m_loop = 0;                        // the timer that looks at them
};

}  // namespace client
