// PrefabBinder: the parts of a view that scripts can name, by component id. A template has one on its root, and may
// have more on sub-trees, like an item that is cloned.
//
//   PrefabBinder* binder = UIResFacade::GetBinderByFindId(findId);
//   auto* title = as<UILabel>(binder->GetComponent(3, true));
//
// A binder's variables have the ids 1 to 98; those of a binder that is bound as 5 are 501 to 598. The root binder of an
// instance takes them all into one table, and only that one answers. Parts bound while running get ids from 990001.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "ui/base/IUIScriptDataStruct.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

// Type names are those of the class registry. These three mean something of their own.
struct ComponentType {
  static constexpr std::string_view GameObject = "SceneObject", Transform = "Transform";
  static constexpr std::string_view PrefabBinder = "Core.PrefabBinder.PrefabBinder";
};

// One part: an object, or one of its components.
class PrefabVariable final : public IUIScriptDataStruct {
 public:
  int32_t Id = 0;
  std::string Alias;  // for messages
  Ref<SceneObject> gObj;
  std::string TypeName, LuaTypeName;

  bool isGameObject() const { return TypeName == ComponentType::GameObject; }
  // What it binds, found at the first question; nullptr when the object is gone or has no such component.
  Object* Component() {
    if (!m_component && gObj) m_component = GetComponent(gObj.get());
    return m_component.get();
  }
  // What it would bind on that object; the same after adding one. No object is logged.
  Object* GetComponent(SceneObject* on) const;
  Object* AddComponent(SceneObject* on) const;
  // For a component that was destroyed, or will be at the end of the frame: binds a new one.
  bool isRemoved() { return !Component() || m_component == m_removed; }
  Object* Renew() { return (m_component = AddComponent(gObj.get())).get(); }
  void RemoveComponent(bool immediate);
  std::shared_ptr<PrefabVariable> CopyTo() const;
  void Destory();

  bool UnSerializable(KerrowStream& stream) override;
  bool BuildRef(const UIObjectsById& objects) override;
  LeakTracker* NewEmpty() const override { return new PrefabVariable; }
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  static void describe(ClassOf<PrefabVariable>& c);

 private:
  int32_t gObjId = -1;  // the object's number in a stream
  Ref<Object> m_component, m_removed;
};

class PrefabBinder final : public StreamDataBehaviour {
 public:
  static constexpr int32_t CustomVarIdBegin = 990000, CustomVarIdEnd = 999898;
  static constexpr int32_t kLastId = 98;  // of a template's variables

  // Its own, until a root takes them.
  std::vector<std::shared_ptr<PrefabVariable>> Variables;

  bool isPrefabRoot() const { return m_isPrefabRoot; }
  // Becoming one builds the table.
  void setIsPrefabRoot(bool root);
  // Empties the table.
  void Destory();

  // The component, or the object of a variable that binds one; nullptr when there is none.
  Object* GetComponent(int32_t id, bool logError) const;
  SceneObject* GetGameObj(int32_t id, bool logError) const;

  // The id of this component of this object. With createIfNull it is bound, and added, when it isn't, or isn't any
  // more; else 0.
  int32_t FindComponent(SceneObject& obj, const std::string& type, bool createIfNull);
  // The same on a new child of the object.
  int32_t CreateSubComponent(SceneObject& pObj, const std::string& type);
  // The id stays taken until all have been handed out.
  void DestroyComponent(int32_t id, bool destroyGameObject, bool immediate, bool logError);
  // Gives a nested binder its variables back, so that a clone of it has them too.
  void ResetSubBinderVars(int32_t id);

  static int32_t GetVarId(int32_t binderId, int32_t refId);
  // The ids of a component id's levels, the outermost first: 503 is {5, 3}.
  static std::vector<int32_t> ParseId(int32_t id);

  static void describe(ClassOf<PrefabBinder>& c);

 private:
  using VariablePtr = std::shared_ptr<PrefabVariable>;
  // Takes its variables, and those of the binders that they bind, into the root's table.
  void InitializeSubBinder(int32_t fatherBinderId, PrefabBinder& root);
  // Into this root's table; false when the id is taken.
  bool take(int32_t id, const VariablePtr& one);
  // Of all that is bound on that object, in the table's order.
  std::vector<int32_t> idsOf(const SceneObject& object);
  // For something that is bound while running; CustomVarIdEnd when all are in use.
  int32_t freeCustomId();
  // Its own variables again, and those of the binders below it.
  void restoreVariables();
  PrefabVariable* variable(int32_t id) const;
  void logMiss(int32_t id) const;
  bool mayBind(const std::string& type) const;

  OrderedMap<int32_t, VariablePtr> variableCaches;
  // By the objects' instance ids. Most views never need it, so the first question makes it.
  std::optional<std::unordered_map<int32_t, std::vector<int32_t>>> m_idsOfObjects;
  int32_t m_lastCustomId = CustomVarIdBegin;
  std::vector<VariablePtr> m_taken;  // those of its own that a root has
  bool m_isPrefabRoot = false, init = false;
  bool m_flattening = false;  // a binder that binds itself or an outer one is not entered again
};

// Parts by find id and component id.
struct PrefabBinderGlobal {
  // The names of instances, also of destroyed ones, for messages.
  static inline std::unordered_map<int32_t, std::string> s_fatherIdToName;
  static std::string GetResNameByFatherId(int32_t fatherId);

  // Component ids below 1 are the instance's root.
  static SceneObject* GetGameObject(int32_t fatherId, int32_t com_ref);
  // The root binder, or with a component id above 0 the nested one.
  static PrefabBinder* GetBinderByFindId(int32_t fatherId, int32_t componentId, bool logError);
  // The nearest root binder, from this part upwards; or none.
  static PrefabBinder* GetParentBinderRoot(const SceneObject& node);
  static PrefabBinder* GetParentBinderRoot(int32_t fatherId, int32_t componentId, bool logError);
  static bool IsComponentExist(int32_t fatherId, int32_t com_ref);
  static bool CheckPrefabExist(int32_t) { return true; }

  // What is bound, when it is of this class; a miss in a living instance is logged.
  template <class T>
  static T* GetComponent(int32_t fatherId, int32_t com_ref) {
    return static_cast<T*>(bound(fatherId, com_ref, classOf<T>()));
  }
  // The component of this class on the object that is bound; a miss is logged.
  template <class T>
  static T* GetComponentFromGO(int32_t fatherId, int32_t com_ref) {
    return static_cast<T*>(onObject(fatherId, com_ref, classOf<T>()));
  }

 private:
  static Object* bound(int32_t fatherId, int32_t com_ref, const ClassInfo& wanted);
  static Component* onObject(int32_t fatherId, int32_t com_ref, const ClassInfo& wanted);
};

// On the templates that cutscenes show: which one it is, and the find id that it got.
class PrefabStoryUI final : public StreamDataBehaviour {
 public:
  int32_t UI_ID = 0, findID = 0;
  static void describe(ClassOf<PrefabStoryUI>& c);
};

}  // namespace client
