/*
 * Loads interface templates by path for scripts and controls, gives out find ids for their
 * instances and unloads templates that are no longer wanted. A request goes through ExeLoad, which
 * starts what is missing, through LoadOver, which runs as a path ends, and through complete and
 * report, which tell whoever asked. A cell in pathDic stands for a loaded template; its m_useCount
 * counts find ids, and uIdsDic counts the uids that hold the path. When both are gone,
 * DestroyResource puts the path on deleteList, and UpdateDeleteInfo unloads it after the delay.
 */
#include "ui/views/UIResFacade.h"

#include <algorithm>

#include "core/frame/IntervalTimer.h"
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "objects/UIObjectSingleton.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"
#include "ui/sprites/UISprite.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIIconLoadUtils.h"
#include "ui/views/UIShowFacade.h"

namespace client {

// The loading functions fill the first fields by position through make_shared, so their order must
// stay. One object is shared by the waiting lists of all the paths it lacks.
struct UIResFacade::ResLoadComponent {
  Paths allPaths;
  bool isTexture = false;
  // Scripts: the ids of the two reports; none once nobody wants to hear.
  std::optional<int32_t> callId, allResCallId;
  // Lets complete see whether the uid was released in the meantime; null for ShapeLoad and for the
  // uid 0.
  const std::unordered_map<int32_t, Paths>* uids = nullptr;  // where their uid is, as long as it holds the paths
  int32_t uid = 0;
  // Controls.
  LoadCallBack loadBack;
  // Set by ShapeLoad only; 0 tells complete that the request came from scripts.
  int32_t dynUid = 0;

  std::string mainPanelPath;  // the first that was missing
  // Counts list entries, not different paths: a path that is listed twice also waits twice, so
  // LoadOver still gets down to 0. Failed paths are taken off too.
  size_t missing = 0;
  std::vector<int32_t> findIds;  // from the first report on
  // How many reports may still own findIds, shared with the reports that go to the scripts. See
  // loseBearer.
  std::shared_ptr<int32_t> bearers;
  // Three paths give three find ids for textures but one for other templates; an empty list gives
  // none.
  size_t idsCount() const { return isTexture ? allPaths.size() : std::min<size_t>(1, allPaths.size()); }
};

namespace {

UIObjectSingleton& objects() {
  if (!UIObjectSingleton::Inst()) throw Error("the interface can't be used before the engine has started");
  return *UIObjectSingleton::Inst();
}

// The tables compare exact text, so "Bag" and "bag" must become the same key. The list is taken by
// value, which leaves the caller's own as it was.
std::vector<std::string> lowered(std::vector<std::string> paths) {
  for (std::string& path : paths) path = toLower(path);
  return paths;
}

}  // namespace

UIResFacade::UIResFacade() = default;
UIResFacade::~UIResFacade() = default;

UIResFacade& UIResFacade::inst() {
  // Never deleted, so the callbacks that capture this stay valid; forgetAll empties it when the
  // engine ends.
  static auto* facade = new UIResFacade;
  return *facade;
}

// From the first use until the engine ends.
void UIResFacade::watchEngine() {
  // A timer id other than 0 means that both registrations are done. forgetAll sets it back to 0,
  // so the next use registers again.
  if (m_loop) return;
  objects().ending.add(bind<&UIResFacade::forgetAll>(this));
  m_loop = IntervalTimer::Inst()->SetFrameLoop(bind<&UIResFacade::UpdateDeleteInfo>(this), 1, -1);
}

// Instances go first, because DestroyObject still needs their cells and fills deleteList, which is
// cleared at the end. The loop asks for the last one anew each time, since closing a view can
// remove other instances as well. m_key and m_dynUid keep counting, so an old id can't come to
// mean something new.
void UIResFacade::forgetAll() {
  UIIconLoadUtils::inst().Clear();
  while (!m_instances.empty()) DestroyObject(m_instances.back().first);
  IntervalTimer::Inst()->ClearLoop(std::exchange(m_loop, 0));
  pathDic.clear();
  m_nowLoads.clear();
  m_unloadDic.clear();
  uIdDic.clear();
  dynUIdDic.clear();
  uIdsDic.clear();
  deleteList.clear();
}

// Loading

void UIResFacade::LoadByPath(int32_t callIds, int32_t allResCallIds, bool m_OpenValues, const Paths& m_pathList,
                             bool m_isTexture, int32_t uid) {
  const auto request = std::make_shared<ResLoadComponent>(lowered(m_pathList), m_isTexture, callIds, allResCallIds);
  // Must come before ExeLoad, which may complete the request within the call: complete takes a uid
  // that isn't in the table for one that was released.
  if (uid != 0) inst().hold(*request, inst().uIdDic, uid);
  inst().ExeLoad(request, m_OpenValues);
}

int32_t UIResFacade::LoadByPathWithAutoUid(int32_t callIds, int32_t allResCallIds, bool m_OpenValues,
                                           const Paths& m_pathList, bool m_isTexture) {
  const auto request = std::make_shared<ResLoadComponent>(lowered(m_pathList), m_isTexture, callIds, allResCallIds);
  const int32_t uid = ++m_dynUid;
  hold(*request, dynUIdDic, uid);
  ExeLoad(request, m_OpenValues);
  return uid;
}

void UIResFacade::hold(ResLoadComponent& request, std::unordered_map<int32_t, Paths>& uids, int32_t uid) {
  // The lists in the table and in the request are both in lower case, so the counts in uIdsDic fit
  // the keys of pathDic.
  BuildUidResCount(uids, uid, request.allPaths);
  request.uids = &uids;
  request.uid = uid;
}

void UIResFacade::ShapeLoad(const Paths& paths, const LoadCallBack& loadBack, bool isTexture) {
  const auto request = std::make_shared<ResLoadComponent>(lowered(paths), isTexture);
  request->loadBack = loadBack;
  // The control learns this uid from its callback, so request->uids stays null and complete has no
  // early release to look for.
  request->dynUid = ++m_dynUid;
  BuildUidResCount(dynUIdDic, request->dynUid, request->allPaths);
  ExeLoad(request, false);
}

void UIResFacade::ExeLoad(const Request& request, bool openValues) {
  watchEngine();
  Paths needed;
  for (const std::string& path : request->allPaths) {
    // Stops a running countdown, or UpdateDeleteInfo could unload the path while this request
    // relies on it.
    std::erase(deleteList, path);
    const std::shared_ptr<ResLoadCell> cell = pathDic.get(path);
    ResourcePtr resource = objects().GetUIResourece(path);
    // One that lacks a picture which can be had by now is read anew, unless somebody uses it.
    if (resource && resource->IsOutdated() && cell && cell->m_useCount == 0 && !uIdsDic.contains(path)) {
      pathDic.erase(path);
      objects().DestroyUIByName(path, nullptr, true);
      resource = nullptr;
    }
    // Scripts can unload a resource behind the facade's back.
    if (!pathDic.contains(path) || !resource || !resource->IsLoaded()) needed.push_back(path);
  }
  // An empty path list ends here too, with no find ids. The first report goes out before complete
  // sends the second.
  if (needed.empty()) {
    if (openValues && request->callId) report(*request, *request->callId, true);
    return complete(*request);
  }
  // Both fields are set before the first load starts, because LoadOver compares the one and counts
  // down the other.
  request->mainPanelPath = needed[0];
  request->missing = needed.size();
  for (const std::string& path : needed) {
    // Requests for the same path share one load: only the first starts it, and later ones just
    // join the list. It is started again if UIObjectSingleton no longer awaits the path.
    const auto [waiting, first] = m_nowLoads.add(path);
    waiting->push_back(request);
    if (!first && objects().IsAwaited(path)) continue;
    // Captures the path by value, since the callback can come long after this loop. If a path ends
    // twice, the second LoadOver finds nobody waiting and returns.
    const auto over = [this, path](const Value& loaded, int32_t, const Value&) { LoadOver(path, !loaded.isNone()); };
    // What nobody awaits then has failed; that is told with the next frame, as scripts may ask again at once.
    if (objects().PreLoadUIResByName(path, over, 0)) LoadOver(path, true);
  }
}

// Whoever was told find ids, or is to be, no longer wants them.
static void loseBearer(const std::shared_ptr<int32_t>& bearers, const std::vector<int32_t>& findIds) {
  // With two reports the count starts at 2. If only one is refused it stays at 1 and the ids live
  // on for the other; if both are, it reaches 0 and the ids are destroyed. Before the first report
  // there is no count and nothing to destroy.
  if (bearers && --*bearers == 0) std::ranges::for_each(findIds, UIResFacade::DestroyObject);
}

void UIResFacade::LoadOver(const std::string& path, bool good) {
  // A copy, taken before the entry goes: those who are told may ask for the same path again and so
  // start a new list.
  const std::vector<Request> waiting = m_nowLoads.get(path);
  if (!m_nowLoads.erase(path)) return;
  if (good)
    pathDic.add(path, std::make_shared<ResLoadCell>(path));
  else
    logError("The interface's template \"" + path + "\" can't be loaded");
  // Uses up the mark that Unload left, so one mark drops one report. Clearing the id keeps
  // complete from telling it later.
  const auto isUnwanted = [this](const Request& request, std::optional<int32_t>& id) {
    if (!id || !m_unloadDic.erase(*id)) return false;
    id.reset();
    loseBearer(request->bearers, request->findIds);
    return true;
  };
  // The try block stands inside the loop, so one request that throws doesn't keep the others from
  // being told.
  for (const Request& request : waiting) try {
      // The first report precedes the countdown, so a request that lacked a single path gets both
      // reports here in the right order. A first id of 0 means that no such report is wanted.
      if (path == request->mainPanelPath && request->callId.value_or(0) != 0 && !isUnwanted(request, request->callId))
        report(*request, *request->callId, true);
      if (--request->missing > 0) continue;
      // The result isn't needed: if the id was dropped, complete finds it empty and lets go of the
      // paths instead.
      isUnwanted(request, request->allResCallId);
      complete(*request);
    } catch (const std::exception& e) {
      logException("after " + path + " has loaded", e);
    }
}

// Exactly one of the four endings runs. The last one touches just the paths that would have got
// find ids: the first, or all of them for textures.
void UIResFacade::complete(ResLoadComponent& request) {
  if (request.allResCallId)
    report(request, *request.allResCallId, false);
  else if (request.loadBack.alive())
    request.loadBack(request.dynUid);
  else if (request.dynUid != 0)
    ExeDestroyResourcesByUid(request.dynUid, true);  // nobody else knows it
  else                                               // nobody wants to hear, as if he had let go of it at once
    for (size_t i = 0; i < request.idsCount(); ++i) DestroyResource(request.allPaths[i]);
  // The release came when these paths had no cells yet, so DestroyResource could do nothing for
  // them then. Now it starts their countdown, except where find ids or other uids keep them.
  if (request.uids && !request.uids->contains(request.uid))  // it was released while they loaded
    for (const std::string& path : request.allPaths) DestroyResource(path);
}

void UIResFacade::report(ResLoadComponent& request, int32_t callId, bool isFirst) {
  // 2 when this is the first report and a second will follow, otherwise 1. The second report finds
  // the count already there.
  if (!request.bearers) request.bearers = std::make_shared<int32_t>(1 + (isFirst && request.allResCallId));
  // A texture that is still on its way at the first report gets its find id with the second.
  request.findIds.resize(request.idsCount(), -1);
  // Only gaps are filled, so both reports bring the same ids and no path is counted twice. A path
  // that failed has no cell and stays -1.
  for (size_t i = 0; i < request.findIds.size(); ++i)
    if (request.findIds[i] == -1) request.findIds[i] = GetNewFindId(request.allPaths[i]);
  CallBackManager::CallOnLoadComplete(callId, LoadCompleteVo{.value0 = request.findIds, .bearers = request.bearers});
}

void UIResFacade::Unload(int32_t callId) {
  // Stays until a load ends under this id. Being a set, it drops one report however often Unload
  // was called before that.
  inst().m_unloadDic.insert(callId);
  for (const auto& report : CallBackManager::TakeBackLoadComplete(callId)) loseBearer(report->bearers, report->value0);
  CsCallLuaMgr::LuaCallBackMgrRemoveCallBackLoadComplete(callId);
}

void UIResFacade::UnloadShapeLoad(const LoadCallBack& loadBack) {
  // The load itself goes on. When it ends, complete finds no living callback and releases the
  // dynamic uid.
  for (const auto& [path, waiting] : m_nowLoads)
    for (const Request& request : waiting)
      if (request->loadBack == loadBack) request->loadBack = nullptr;
}

// Asks the facade's own table, so a path that is still loading or has failed counts as not loaded.
bool UIResFacade::IsResLoaded(const std::string& path) { return inst().pathDic.contains(toLower(path)); }
bool UIResFacade::HasResByPath(const std::string& path, bool logErr) {
  return objects().UIResourceIsExit(toLower(path), logErr);
}
int32_t UIResFacade::GetResId(const std::string& path) {
  return ResourceSingleton::Inst()->GetResourceID(toLower(path));
}

// Instances

int32_t UIResFacade::GetNewFindId(const std::string& path) {
  std::shared_ptr<ResLoadCell> cell = inst().pathDic.get(toLower(path));
  return cell ? inst().addInstance(std::move(cell)) : -1;
}

// The counterpart of DestroyObject, which takes the use off again. Find ids count up from 1, so
// neither 0 nor -1 belongs to an instance.
int32_t UIResFacade::addInstance(std::shared_ptr<ResLoadCell> cell) {
  std::erase(deleteList, cell->path);
  ++cell->m_useCount;
  m_instances.set(++m_key, {std::move(cell)});
  return m_key;
}

void UIResFacade::take(ResInstance& instance, SceneObject& root) {
  // Keeps instantiated from making a second object for this find id.
  instance._instanced = true;
  instance.m_obj = &root;
  instance.m_binder = root.get<PrefabBinder>();
  if (instance.m_binder) instance.m_binder->setIsPrefabRoot(true);
}

UIResFacade::ResInstance* UIResFacade::instantiated(int32_t findId) {
  ResInstance* instance = m_instances.find(findId);
  // The flag is set before the object is made, so a failed creation isn't tried again; the
  // instance then stays without an object.
  if (!instance || std::exchange(instance->_instanced, true)) return instance;
  SceneObject* root = objects().CreateUIByName(instance->m_cell->path, 0, {}, {}, 0);
  if (!root) return instance;
  take(*instance, *root);
  // The name is entered and the object taken before it becomes active, because its components run
  // then and may ask for this find id. They may also destroy it, which is why the instance is
  // looked up again afterwards.
  PrefabBinderGlobal::s_fatherIdToName[findId] = root->name();
  root->setActive(true);
  return m_instances.find(findId);  // its components have run
}

PrefabBinder* UIResFacade::GetBinderByFindId(int32_t findId) {
  const ResInstance* instance = inst().instantiated(findId);
  return instance ? instance->m_binder.get() : nullptr;
}

SceneObject* UIResFacade::GetObjByFindId(int32_t findId) {
  const ResInstance* instance = inst().instantiated(findId);
  return instance ? instance->m_obj.get() : nullptr;
}

Texture* UIResFacade::GetTextureByFindId(int32_t findId) {
  // Doesn't go through instantiated, so no scene object is made for a texture. A texture that
  // couldn't be created is tried again at the next call.
  ResInstance* instance = inst().m_instances.find(findId);
  if (!instance) return nullptr;
  if (!instance->m_texture) instance->m_texture = objects().CreateUITextureByName(instance->m_cell->path, 0, {}, {}, 1);
  return instance->m_texture.get();
}

SceneObject* UIResFacade::GetObjByFindIdAndComponentID(int32_t fatherId, int32_t componentId) {
  if (componentId == 0 || componentId == -1) return GetObjByFindId(fatherId);
  // No binder means either that the find id doesn't live or that its root has none; both are
  // logged alike.
  if (const PrefabBinder* binder = GetBinderByFindId(fatherId)) return binder->GetGameObj(componentId, true);
  logError("can not find PrefabBinder by fatherId = " + toText(fatherId));
  return nullptr;
}

std::shared_ptr<ResLoadCell> UIResFacade::GetResCell(int32_t findId) const {
  const ResInstance* instance = m_instances.find(findId);
  return instance ? instance->m_cell : nullptr;
}

int32_t UIResFacade::CreateCellByGameObject(SceneObject& go) {
  watchEngine();
  // The path is the text of the find id that addInstance is about to give: with m_key at 6 it is
  // "7", and so is the id. DestroyObject and DestoryStoryObject know such objects by this match,
  // so no other id may be given in between.
  const std::string path = toText(m_key + 1);
  const int32_t findId = addInstance(pathDic.set(path, std::make_shared<ResLoadCell>(path)));
  take(m_instances[findId], go);
  return findId;
}

void UIResFacade::DestoryStoryObject(int32_t findId) {
  // Fetched first, because DestroyObject removes the instance. The cell is null only for an id
  // that doesn't live, and then the next line stops before using it.
  const std::shared_ptr<ResLoadCell> cell = inst().GetResCell(findId);
  // The made-up cell goes at once instead of after the delay; UpdateDeleteInfo later just drops
  // its path from deleteList.
  if (DestroyObject(findId) && cell->path == toText(findId)) inst().pathDic.erase(cell->path);
}

// Letting go

bool UIResFacade::DestroyObject(int32_t findId) {
  if (!inst().m_instances.contains(findId)) return false;
  UIShowFacade::inst().DestoryComp(findId);
  // A copy, which keeps the cell and its path alive after the entry is erased. Erasing before the
  // cleanup makes a nested call for the same id return false instead of cleaning up twice.
  const ResInstance instance = inst().m_instances.get(findId);
  if (!inst().m_instances.erase(findId)) return true;  // closing its view has done it
  const std::string& path = instance.m_cell->path;
  if (instance.m_binder) instance.m_binder->Destory();
  if (instance.m_obj) objects().DestroyUIByName(path, instance.m_obj.get(), false);
  // Scripts may have had its template unloaded and forgotten. An object that was only given a find id stays.
  if (!objects().GetUIResourece(path) && path != toText(findId)) destroy(instance.m_obj);
  if (instance.m_texture) objects().DestroyUIByName(path, instance.m_texture.get(), false);
  // Has to come before DestroyResource, which does nothing while the count is above 0.
  --instance.m_cell->m_useCount;
  DestroyResource(path);
  return true;
}

void UIResFacade::DestroyResource(const std::string& path) {
  UIResFacade& self = inst();
  const std::shared_ptr<ResLoadCell> cell = self.pathDic.get(toLower(path));
  if (!cell || cell->m_useCount > 0 || self.uIdsDic.contains(cell->path)) return;
  // Each call starts the delay anew, also for a path that is already on the list; the path itself
  // is listed once.
  cell->destoryTime = gameTime();
  if (std::ranges::find(self.deleteList, cell->path) == self.deleteList.end()) self.deleteList.push_back(cell->path);
}

void UIResFacade::BuildUidResCount(std::unordered_map<int32_t, Paths>& uids, int32_t uid, const Paths& paths) {
  // A uid that already has a list keeps it and nothing is counted, so the counts match what
  // ExeDestroyResourcesByUid takes off later.
  if (!uids.emplace(uid, paths).second) return;
  for (const std::string& path : paths) ++uIdsDic[path];
}

void UIResFacade::ExeDestroyResourcesByUid(int32_t uid, bool isDynUid) {
  // Taking the entry out first makes a second release of the same uid do nothing. The two tables
  // are separate because a script's uid may equal a dynamic one.
  const auto held = (isDynUid ? dynUIdDic : uIdDic).extract(uid);
  if (!held) return;
  for (const std::string& path : held.mapped()) {
    // The entry must go at 0, since others only ask whether the path is contained. With two uids
    // on "item" the first release leaves 1 and the path stays held; the second erases it, and the
    // countdown can begin.
    if (--uIdsDic[path] <= 0) uIdsDic.erase(path);
    DestroyResource(path);
  }
}

void UIResFacade::StoreResCell(std::shared_ptr<ResLoadCell> cell) {
  if (!cell) throw NullReference("there is no cell to store");
  // Makes an empty slot if the path has none, which the given cell then fills.
  std::shared_ptr<ResLoadCell>& stored = pathDic[cell->path];
  if (!stored) stored = cell;
  if (stored == cell) return;
  // Instances and their count move together, because DestroyObject takes the use off the cell its
  // instance points to. A stored cell with 1 use that takes over 2 ends with 3, and the other with
  // 0.
  for (auto& [findId, instance] : m_instances)
    if (instance.m_cell == cell) instance.m_cell = stored;
  stored->m_useCount += std::exchange(cell->m_useCount, 0);
  if (stored->m_useCount > 0) std::erase(deleteList, cell->path);
}

void UIResFacade::UpdateDeleteInfo() {
  // Scripts can make UIObjectSingleton forget who waits.
  const auto forgotten = [](const auto& load) { return !objects().IsAwaited(load.first); };
  // At most one lost load is ended per call, since LoadOver changes the table. The name is copied
  // because LoadOver erases the entry it comes from.
  if (const auto lost = std::ranges::find_if(m_nowLoads, forgotten); lost != m_nowLoads.end())
    LoadOver(std::string(lost->first), false);

  std::erase_if(deleteList, [this](const std::string& path) {
    const std::shared_ptr<ResLoadCell> cell = pathDic.get(path);
    // With a delay of 30, a path let go at game time 100 stays up to and including 130 and goes in
    // the first frame after that. A path without a cell is dropped from the list and nothing is
    // unloaded.
    if (cell && gameTime() - cell->destoryTime <= DelayToUnLoad) return false;
    if (pathDic.erase(path)) objects().DestroyUIByName(path, nullptr, true);
    return true;
  });
}

// Icons

void UIResFacade::SetItemIcon(int32_t parentId, int32_t findId, const std::string& spName, int32_t type,
                              bool adjustSize, int32_t secondParentId, int32_t secondFindId) {
  const auto spriteOf = [](int32_t instance, int32_t componentId) -> UISprite* {
    if (componentId == -1) {
      const SceneObject* root = GetObjByFindId(instance);
      return root ? root->get<UISprite>() : nullptr;
    }
    const PrefabBinder* binder = GetBinderByFindId(instance);
    return binder ? as<UISprite>(binder->GetComponent(componentId, true)) : nullptr;
  };
  // Looking up the sprite makes the instance if it hasn't been accessed yet.
  UISprite* sprite = spriteOf(parentId, findId);
  if (!sprite) throw NullReference("there is no sprite " + toText(parentId) + ", " + toText(findId));
  sprite->object().setActive(true);
  // A second parent of -1 matches no instance, so spriteOf gives nullptr without logging.
  UIIconLoadUtils::inst().SetItemIcon(*sprite, spName, type, adjustSize, spriteOf(secondParentId, secondFindId));
}

void UIResFacade::AddIconTypeAtlas(int32_t type, const std::string& atlasName) {
  if (type < 0) return UIIconLoadUtils::inst().RemoveIconType(atlasName);
  UIIconLoadUtils::inst().AddIconTyp(type, atlasName);
}

void ResLoadCell::describe(ClassOf<ResLoadCell>& c) {
  c.name("CCore.UI.ResLoadCell");  // scripts may look, not change
  c.open("path", +[](const ResLoadCell& cell) { return cell.path; });
  c.open("m_useCount", +[](const ResLoadCell& cell) { return cell.m_useCount; });
  c.open("destoryTime", +[](const ResLoadCell& cell) { return cell.destoryTime; });
}

void UIResFacade::describe(ClassOf<UIResFacade>& c) {
  using F = UIResFacade;
  // Static functions are opened with fn, and those that need the instance with msg. Scripts call
  // them by these names, so the spelling must stay.
  c.name("CCore.UI.UIResFacade").open("inst", &F::Inst);
  c.var("DelayToUnLoad", &DelayToUnLoad).var("CSHAPE_CALL_ID", &CSHAPE_CALL_ID);
  c.fn("LoadByPath", &LoadByPath).msg("LoadByPathWithAutoUid", &F::LoadByPathWithAutoUid).fn("Unload", &Unload);
  c.fn("IsResLoaded", &IsResLoaded).fn("HasResByPath", &HasResByPath).fn("GetResId", &GetResId);
  c.fn("GetNewFindId", &GetNewFindId).fn("GetBinderByFindId", &GetBinderByFindId);
  c.fn("GetObjByFindId", &GetObjByFindId).fn("GetTextureByFindId", &GetTextureByFindId);
  c.fn("GetObjByFindIdAndComponentID", &GetObjByFindIdAndComponentID).msg("GetResCell", &F::GetResCell);
  c.msg("CreateCellByGameObject", &F::CreateCellByGameObject).fn("DestoryStoryObject", &DestoryStoryObject);
  c.fn("DestroyObject", &DestroyObject).fn("DestroyResource", &DestroyResource);
  c.fn("DestroyResourcesByUid", &DestroyResourcesByUid).msg("ExeDestroyResourcesByUid", &F::ExeDestroyResourcesByUid);
  c.fn("SetItemIcon", &SetItemIcon).fn("AddIconTypeAtlas", &AddIconTypeAtlas);
  c.msg("StoreResCell", &F::StoreResCell);
  c.msg("ExeNewFindId", +[](F&, const std::string& path) { return GetNewFindId(path); });
  // Scripts call these two around what they suspect of leaking; livingObjects() answers that question here.
  c.msg("CacheCurrentState", +[](F&, int32_t) {}).msg("CompareCurrentState", +[](F&, int32_t) {});
}

}  // namespace client
