/*
 * Turns the binders of a view into one table from component id to part, and answers lookups from
 * it. Making a binder the root walks down through the binders that its variables bind and moves
 * their variables into the root's table under combined ids. Later lookups, additions and removals
 * go through that root; its index from object to ids is built on demand and dropped when the table
 * is purged. PrefabBinderGlobal sits on top: it gets an instance's root binder from UIResFacade by
 * find id, then asks it for the component id.
 */
#include "ui/views/PrefabBinder.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/object/object.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/factory.h"
#include "platform/registry/registry.h"
#include "ui/views/UIResFacade.h"

namespace client {

// PrefabVariable

Object* PrefabVariable::GetComponent(SceneObject* on) const {
  if (!on) {
    logError("prefab error, id:" + toText(Id) + " Alias:" + Alias + "type:" + TypeName);
    return nullptr;
  }
  if (isGameObject()) return on;
  // Nearly always it names the component's own class, which needs no search in the registry.
  for (platform::Component* component : on->components())
    if (component->classInfo().name() == TypeName) return component;
  return getComponent(*on, TypeName);
}

Object* PrefabVariable::AddComponent(SceneObject* on) const {
  // An object and its Transform are there already, so adding them comes down to finding them.
  // Without an object, GetComponent() logs the error.
  if (!on || isGameObject() || TypeName == ComponentType::Transform) return GetComponent(on);
  return addComponent(*on, TypeName);
}

std::shared_ptr<PrefabVariable> PrefabVariable::CopyTo() const {
  auto copy = std::make_shared<PrefabVariable>();
  detail::copyFields(classOf<PrefabVariable>(), copy.get(), this);
  return copy;
}

void PrefabVariable::RemoveComponent(bool immediate) {
  // Remembers which component is on its way out. A deferred destroy leaves it alive until the
  // frame ends, and only this mark lets isRemoved() tell it from one that stays.
  m_removed = Component();
  immediate ? destroyNow(m_removed) : destroy(m_removed);
}

// Only lets go of the references; the object in the scene is left alone.
void PrefabVariable::Destory() {
  gObj = nullptr;
  m_component = nullptr;
}

// The order of the reads is the stream's format. One check after the last read covers all three.
bool PrefabVariable::UnSerializable(KerrowStream& stream) {
  gObjId = stream.ReadInt();
  Id = stream.ReadInt();
  TypeName = stream.ReadString();
  return !stream.Overrun();
}

bool PrefabVariable::BuildRef(const UIObjectsById& objects) {
  // -1 stands for no object and is no error. An unknown number fails; a known one that isn't a
  // SceneObject succeeds and leaves gObj null.
  if (gObjId == -1) return true;
  gObj = as<SceneObject>(objects.get(gObjId));
  return objects.contains(gObjId);
}

void PrefabVariable::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  LeakTracker::CloneTo(other, bShallowCopy);
  auto* to = dynamic_cast<PrefabVariable*>(other);
  if (!to) return;
  to->Id = Id;
  to->TypeName = TypeName;
  // The number is copied, not gObj or the component found on it, so that BuildRef() can tie the
  // clone to an object of its own.
  to->gObjId = gObjId;
}

void PrefabVariable::describe(ClassOf<PrefabVariable>& c) {
  using V = PrefabVariable;
  c.name("Core.PrefabBinder.PrefabVariable").base<IUIScriptDataStruct>();
  c.open("Id", &V::Id).open("Alias", &V::Alias).open("gObj", &V::gObj);
  c.open("TypeName", &V::TypeName).open("LuaTypeName", &V::LuaTypeName);
  FOR_SCRIPTS(isGameObject, Component, GetComponent, AddComponent, CopyTo, Destory);
  c.open("GameObj", +[](V& v) { return v.gObj; }).open("Value", +[](V& v) { return v.Component(); });
}

// The table

void PrefabBinder::setIsPrefabRoot(bool root) {
  m_isPrefabRoot = root;
  // For a non-root the test stops before the exchange, so init stays false and a later call with
  // true still builds. After that, repeated calls do nothing until Destory().
  if (!root || std::exchange(init, true)) return;
  InitializeSubBinder(0, *this);
}

bool PrefabBinder::take(int32_t id, const VariablePtr& one) {
  // The first to come keeps the id; a later one is turned away.
  if (!variableCaches.add(id, one).second) return false;
  // The index is kept up only once idsOf() has made it. Before that nothing is lost, since idsOf()
  // builds it from the whole table.
  if (m_idsOfObjects && one->gObj) (*m_idsOfObjects)[one->gObj->instanceId()].push_back(id);
  return true;
}

std::vector<int32_t> PrefabBinder::idsOf(const SceneObject& object) {
  if (!m_idsOfObjects) {
    m_idsOfObjects.emplace();
    for (const auto& [id, one] : variableCaches)
      if (one->gObj) (*m_idsOfObjects)[one->gObj->instanceId()].push_back(id);
  }
  const auto found = m_idsOfObjects->find(object.instanceId());
  return found != m_idsOfObjects->end() ? found->second : std::vector<int32_t>();
}

void PrefabBinder::InitializeSubBinder(int32_t fatherBinderId, PrefabBinder& root) {
  if (std::exchange(m_flattening, true)) return;
  // A binder that was flattened before has empty Variables and is entered again from m_taken, so
  // its parts can go into a table under another father id.
  if (!Variables.empty()) m_taken = std::exchange(Variables, {});
  for (VariablePtr& one : m_taken) {
    if (!one) continue;
    // The root passes 0 and keeps its ids: 5 stays 5. If 5 binds a binder, that one's variable 3
    // becomes 503, and variable 4 of a binder bound there becomes 50304.
    const int32_t key = GetVarId(fatherBinderId, one->Id);
    // Logged, but taken all the same. Below an outermost id of 99, keys two levels down, such as
    // 990101, would fall among the ids handed out while running.
    if (one->Id > kLastId) logError("can not use id 99 " + name());
    if (!root.take(key, one)) {
      logInfo("the same id:" + toText(key) + " prefabbinder gameObject:" + name());
      // Only emptied here, as erasing would upset the loop over m_taken; the erase below removes
      // it.
      one = nullptr;
      continue;
    }
    // Without an object the call with nullptr is made for its log entry, and there is nothing to
    // descend into.
    Object* bound = one->gObj ? one->Component() : one->GetComponent(nullptr);
    if (auto* nested = as<PrefabBinder>(bound)) nested->InitializeSubBinder(key, root);
  }
  // restoreVariables() follows these pointers without a check, so no empty one may stay.
  std::erase(m_taken, nullptr);
  m_flattening = false;
}

void PrefabBinder::Destory() {
  Variables.clear();
  m_taken.clear();
  for (const auto& [id, one] : variableCaches) one->Destory();
  variableCaches.clear();
  m_idsOfObjects.reset();
  m_lastCustomId = CustomVarIdBegin;
  // Lets a later setIsPrefabRoot(true) build the table again, from what Variables holds by then.
  init = false;
}

int32_t PrefabBinder::GetVarId(int32_t binderId, int32_t refId) {
  // 5 and 3 give 503. Under a binder bound while running as 990001, variable 1 is 99000101; a
  // further level would be 9900010102, beyond 32 bits, and wraps. A result below 1 is logged and
  // still returned.
  const auto id = int32_t(binderId * int64_t(100) + refId);  // wrapped, as scripts' numbers are
  if (id < 1) logError("GetVarId error " + toText(binderId) + " " + toText(refId));
  return id;
}

std::vector<int32_t> PrefabBinder::ParseId(int32_t id) {
  std::vector<int32_t> levels;
  // Takes two digits at a time from the right and puts them in front: 50304 gives 4, then 3, then
  // 5, so {5, 3, 4}. Zero and negative ids give an empty list.
  for (; id > 0; id /= 100) levels.insert(levels.begin(), id % 100);
  return levels;
}

// Looking up

PrefabVariable* PrefabBinder::variable(int32_t id) const {
  const std::shared_ptr<PrefabVariable>* found = variableCaches.find(id);
  return found ? found->get() : nullptr;
}

void PrefabBinder::logMiss(int32_t id) const {
  const Transform* parent = transform().parent();
  logError("gameobject : " + name() + ",  find error bind variable id : " + toText(id) +
           (parent ? parent->name() : ""));
}

Object* PrefabBinder::GetComponent(int32_t id, bool logError) const {
  PrefabVariable* one = variable(id);
  Object* found = one ? one->Component() : nullptr;
  if (!found && logError) logMiss(id);
  return found;
}

SceneObject* PrefabBinder::GetGameObj(int32_t id, bool logError) const {
  const PrefabVariable* one = variable(id);
  SceneObject* found = one ? one->gObj.get() : nullptr;
  if (!found && logError) logMiss(id);
  return found;
}

// Binding while running

bool PrefabBinder::mayBind(const std::string& type) const {
  // Only a root's table answers lookups, so an id handed out by a nested binder would lead
  // nowhere.
  if (!m_isPrefabRoot) logError("PrefabBinder can not AddComponent " + type + " " + name());
  return m_isPrefabRoot;
}

int32_t PrefabBinder::freeCustomId() {
  const auto next = [this] {
    // The search starts behind the last id handed out, so a freed id isn't reused at once. The
    // first is 990001 and the last 999897.
    int32_t id = m_lastCustomId + 1;
    while (variable(id)) ++id;
    return id;
  };
  if (const int32_t id = next(); id < CustomVarIdEnd) return id;
  // A chat copies a line for each message and destroys it: what is gone gives its id back.
  m_lastCustomId = CustomVarIdBegin;
  // Dropped before the table is refilled, so that take() doesn't add to lists that still name
  // purged ids; the next idsOf() makes it anew.
  m_idsOfObjects.reset();
  for (const auto& [id, one] : std::exchange(variableCaches, {}))
    if (one->gObj) take(id, one);
  // Now starts from the bottom and finds the lowest gap. If there is none, the result is
  // CustomVarIdEnd or more, which the caller must test for.
  return next();
}

int32_t PrefabBinder::FindComponent(SceneObject& obj, const std::string& type, bool createIfNull) {
  if (!mayBind(type)) return 0;
  const auto refuse = [&] {
    logError("PrefabBinder AddComponent error " + type + " " + name());
    return 0;
  };
  for (const int32_t id : idsOf(obj)) {
    PrefabVariable& one = *variable(id);
    // The index isn't told when a variable lets go of its object, as in DestroyComponent(), so the
    // object is compared again.
    if (one.gObj.get() != &obj || one.TypeName != type) continue;
    // A removed component is replaced behind its old id, so scripts that kept the id can go on
    // using it. Without createIfNull nothing is replaced.
    return createIfNull && one.isRemoved() && !one.Renew() ? refuse() : id;
  }
  if (!createIfNull) return 0;
  const int32_t id = freeCustomId();
  if (id >= CustomVarIdEnd) {
    logError("FindComponent maxId>=CustomVarIdEnd Error " + toText(id));
    return 0;
  }
  const VariablePtr one = std::make_shared<PrefabVariable>();
  one->Id = id;
  one->gObj = &obj;
  one->TypeName = type;
  // A component that the object already has is bound as it is; a second one isn't added.
  if (!one->Component() && !one->AddComponent(&obj)) return refuse();
  take(id, one);
  // Moved on only after success, so a refused type uses up no id.
  m_lastCustomId = id;
  // A binder bound while running brings its parts along: its variable 3 under 990001 answers to
  // 99000103.
  if (auto* nested = as<PrefabBinder>(one->Component())) nested->InitializeSubBinder(id, *this);
  return id;
}

int32_t PrefabBinder::CreateSubComponent(SceneObject& pObj, const std::string& type) {
  // Asked before the child is made, since FindComponent() would refuse only after a stray object
  // had been created.
  if (!mayBind(type)) return 0;
  SceneObject& child = *SceneObject::make("__n" + type);
  // Parent and layer are set first, so that the component is added to an object already in its
  // place.
  child.transform().setParent(&pObj.transform(), Transform::Keep::Local);
  child.setLayer(pObj.layer());
  return FindComponent(child, type, true);
}

void PrefabBinder::DestroyComponent(int32_t id, bool destroyGameObject, bool immediate, bool logError) {
  PrefabVariable* one = variable(id);
  if (!one) {
    if (logError) logMiss(id);
    return;
  }
  if (!destroyGameObject) return one->RemoveComponent(immediate);
  // Cleared before the destruction, which may wait until the end of the frame: GetGameObj() finds
  // nothing from now on, and a purge may free the id.
  const Ref<SceneObject> doomed = std::exchange(one->gObj, nullptr);
  immediate ? destroyNow(doomed) : destroy(doomed);
}

void PrefabBinder::ResetSubBinderVars(int32_t id) {
  if (auto* nested = as<PrefabBinder>(GetComponent(id, true))) nested->restoreVariables();
}

void PrefabBinder::restoreVariables() {
  if (std::exchange(m_flattening, true)) return;
  // Replaces whatever Variables held, so it expects that a root has taken them before. The
  // variables are shared with the root's table, not copied, and m_taken keeps them too.
  Variables = m_taken;
  for (const VariablePtr& one : m_taken)
    if (auto* nested = as<PrefabBinder>(one->Component())) nested->restoreVariables();
  m_flattening = false;
}

void PrefabBinder::describe(ClassOf<PrefabBinder>& c) {
  using B = PrefabBinder;
  c.name(ComponentType::PrefabBinder.data()).base<StreamDataBehaviour>();
  c.open("Variables", &B::Variables).open("isPrefabRoot", &B::isPrefabRoot, &B::setIsPrefabRoot);
  c.msg("GetComponent", &B::GetComponent).msg("GetGameObj", &B::GetGameObj).msg("FindComponent", &B::FindComponent);
  c.msg("CreateSubComponent", &B::CreateSubComponent).msg("DestroyComponent", &B::DestroyComponent);
  c.msg("ResetSubBinderVars", &B::ResetSubBinderVars);
  // Sets the flag to the value it has: a root whose table isn't built yet builds it, any other
  // binder is unchanged.
  c.msg("InitializeRoot", +[](PrefabBinder& b) { b.setIsPrefabRoot(b.isPrefabRoot()); });
  FOR_SCRIPTS(CustomVarIdBegin, CustomVarIdEnd, Destory, GetVarId, ParseId);
}

// PrefabBinderGlobal

std::string PrefabBinderGlobal::GetResNameByFatherId(int32_t fatherId) {
  const auto found = s_fatherIdToName.find(fatherId);
  return found == s_fatherIdToName.end() ? "" : found->second;
}

SceneObject* PrefabBinderGlobal::GetGameObject(int32_t fatherId, int32_t com_ref) {
  if (com_ref >= 1) {
    // A missing instance gives nullptr without a log entry here, unlike the root's case below.
    const PrefabBinder* binder = UIResFacade::GetBinderByFindId(fatherId);
    return binder ? binder->GetGameObj(com_ref, true) : nullptr;
  }
  SceneObject* root = UIResFacade::GetObjByFindId(fatherId);
  if (!root) logError("找不到 GameObject fatherId:" + toText(fatherId));
  return root;
}

PrefabBinder* PrefabBinderGlobal::GetBinderByFindId(int32_t fatherId, int32_t componentId, bool logError) {
  PrefabBinder* binder = UIResFacade::GetBinderByFindId(fatherId);
  if (binder && componentId > 0) binder = as<PrefabBinder>(binder->GetComponent(componentId, logError));
  // The parameter hides the function of the same name, hence the namespace. s_fatherIdToName
  // outlives the instances, so the message can still name a destroyed one.
  if (!binder && logError)
    platform::logError("已经销毁了还在访问 fatherId:" + toText(fatherId) + " 已销毁的资源名：" +
                       (s_fatherIdToName.contains(fatherId) ? GetResNameByFatherId(fatherId) : "不清楚"));
  return binder;
}

PrefabBinder* PrefabBinderGlobal::GetParentBinderRoot(const SceneObject& node) {
  // Includes inactive objects and passes over nested binders. In a view that lies inside another
  // view, the inner root is found first.
  for (PrefabBinder* binder : node.getAllInParent<PrefabBinder>(true))
    if (binder->isPrefabRoot()) return binder;
  return nullptr;
}

PrefabBinder* PrefabBinderGlobal::GetParentBinderRoot(int32_t fatherId, int32_t componentId, bool logError) {
  // Tested first so that logError decides about this message; GetGameObject() logs its own misses
  // regardless.
  if (!UIResFacade::GetBinderByFindId(fatherId)) {
    if (logError) platform::logError("can not find binder id:" + toText(fatherId));
    return nullptr;
  }
  const SceneObject* node = GetGameObject(fatherId, componentId);
  return node ? GetParentBinderRoot(*node) : nullptr;
}

bool PrefabBinderGlobal::IsComponentExist(int32_t fatherId, int32_t com_ref) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(fatherId);
  return binder && binder->GetComponent(com_ref, true);
}

// Returns nullptr so that callers with different pointer types can log and return in one
// expression.
static std::nullptr_t logNoComponent(int32_t fatherId, int32_t com_ref, const SceneObject* at) {
  logError("找不到 GetComponent " + toText(fatherId) + " " + toText(com_ref) +
           " 所在 PrefabBinder:" + (at ? at->transform().path() : "找不到"));
  return nullptr;
}

Object* PrefabBinderGlobal::bound(int32_t fatherId, int32_t com_ref, const ClassInfo& wanted) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(fatherId);
  if (!binder) return nullptr;
  Object* found = binder->GetComponent(com_ref, true);
  // Subclasses of the wanted class pass. The templates in the header cast the result without a
  // check of their own, so this test must come before it.
  return found && found->classInfo().isA(wanted) ? found : logNoComponent(fatherId, com_ref, binder->owner());
}

Component* PrefabBinderGlobal::onObject(int32_t fatherId, int32_t com_ref, const ClassInfo& wanted) {
  const SceneObject* object = GetGameObject(fatherId, com_ref);
  // Looks on the object, not at what the id binds: an id that binds one component can so lead to
  // another one beside it.
  Component* found = object ? object->get(wanted) : nullptr;
  return found ? found : logNoComponent(fatherId, com_ref, object);
}

void PrefabStoryUI::describe(ClassOf<PrefabStoryUI>& c) {
  c.name("Core.PrefabBinder.PrefabStoryUI").base<StreamDataBehaviour>();
  c.open("UI_ID", &PrefabStoryUI::UI_ID).open("findID", &PrefabStoryUI::findID);
}

}  // namespace client
