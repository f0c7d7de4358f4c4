// What scripts can do with any part of a view: switch it and its pick box on and off, and ask whether it is there.
#include "components/picking/Collider2DQuick.h"
#include "luabridge/Widgets.h"
#include "luabridge/widgets/Bridges.h"
#include "platform/object/transform.h"
#include "ui/controls/FilterScript.h"
#include "ui/panels/UIPanel.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"

namespace client {

namespace {

// Stands before every read and write of the enabled state, and before collider changes too. It
// throws for a transform, so in enabledSet nothing has been changed yet when the call is refused.
Component& switchable(Ui<Component> part) {
  if (part->is<Transform>()) throw InvalidCast("a transform can't be switched on and off");
  return *part;
}

// Looks only on the part's own object. If there is no collider on it, nothing is switched.
void enableCollider(const Component& part, bool enabled) {
  if (auto* collider = part.object().get<Collider2DQuick>()) collider->setEnabled(enabled);
}

// Both ids stand for the father's own root object instead of a part listed in its binder.
bool isRoot(int32_t componentId) { return componentId == 0 || componentId == -1; }

// Without a word in the log.
template <auto Find>
bool exists(int32_t fatherId, int32_t componentId) {
  // For the root the template argument plays no role: with the ids 7 and 0, IsObjectExist and
  // IsComponentExist give the same answer, which is whether the root object of 7 is found.
  if (isRoot(componentId)) return UIResFacade::GetObjByFindId(fatherId);
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(fatherId);
  // Find is a member function chosen at compile time, so one body serves objects and components. A
  // father without a binder answers false before Find is called.
  return binder && (binder->*Find)(componentId, false);
}

// Null means either that there is no root or that the root has no T, so callers need a single
// test.
template <class T>
T* onRoot(int32_t fatherId) {
  const SceneObject* root = UIResFacade::GetObjByFindId(fatherId);
  return root ? root->get<T>() : nullptr;
}

struct ComponentBridge {};
void describe(LuaClass<ComponentBridge>& c) {
  c.name("luaBridge.UIBridge.ComponentBridge");
  c.fn("enabled", [](Ui<Component> part) { return switchable(part).enabled(); });
  c.fn("isActiveAndEnabled", [](Ui<Component> part) { return switchable(part).activeAndEnabled(); });
  c.fn("enabledSet", [](Ui<Component> part, bool data, bool isSetCollider) {
    if (isSetCollider) enableCollider(switchable(part), data);  // first: a button without it takes itself for disabled
    switchable(part).setEnabled(data);
  });
  c.fn("SetColliderEnable", [](Ui<Component> part, bool data) { enableCollider(switchable(part), data); });

  c.fn("IsObjectExist", &exists<&PrefabBinder::GetGameObj>)
      .fn("IsComponentExist", &exists<&PrefabBinder::GetComponent>);
  c.fn("IsPrefabBinderExist", [](int32_t fatherId, int32_t componentId) -> bool {
    // Apart from the root ids, the component id isn't looked up: 12 and 13 under the same father
    // both just ask whether that father has a binder.
    return isRoot(componentId) ? onRoot<PrefabBinder>(fatherId) : UIResFacade::GetBinderByFindId(fatherId);
  });
  c.fn("GetPanelDeepth", [](int32_t fatherId, int32_t componentId) {
    // Only the panel on the root is asked. A component id of 5 gives -1 without any lookup, just
    // as a missing root or a root without a panel does.
    const UIPanel* panel = isRoot(componentId) ? onRoot<UIPanel>(fatherId) : nullptr;
    return panel ? panel->depth() : -1;
  });
}

struct BoxCollider2DQuickBridge {};
void describe(LuaClass<BoxCollider2DQuickBridge>& c) {
  using Box = Ui<BoxCollider2DQuick>;
  c.name("luaBridge.UIBridge.BoxCollider2DQuickBridge");
  c.fn("offset", [](Box box) { return box->offset; });
  c.fn("offsetSet", [](Box box, float x, float y) { box->offset = {x, y}; });
  c.fn("size", [](Box box) { return box->size; }).fn("sizeSet", [](Box box, float x, float y) { box->size = {x, y}; });
  c.fn("OverlapPoint", [](Box box, float x, float y) { return box->OverlapPoint({x, y}); });
  c.fn("SetThrough", [](Box box, bool isThrough) { box->isThrough = isThrough; });
}

struct FilterScriptBridge {};
void describe(LuaClass<FilterScriptBridge>& c) {
  c.name("luaBridge.UIBridge.FilterScriptBridge");
  Widgets<FilterScript>(c).rw("GetScaleVal", "SetScaleVal", &FilterScript::ScaleVal, &FilterScript::setScaleVal);
}

}  // namespace

void bindComponentBridges(LuaState& lua) {
  bindLua<ComponentBridge>(lua);
  bindLua<BoxCollider2DQuickBridge>(lua);
  bindLua<FilterScriptBridge>(lua);
}

}  // namespace client
