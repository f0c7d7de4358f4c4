// The views and their nodes: how scripts load and open them, and where all widget bridges find their targets.
#include "luabridge/Widgets.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIIconLoadUtils.h"
#include "ui/views/UIPanelTweenExpand.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIShowFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

void bindGameObjectBridges(LuaState& lua);
void bindTransformBridges(LuaState& lua);
void bindUIManagerBridges(LuaState& lua);
void bindUIUtilBridge(LuaState& lua);

// What the class registry knows of them is what scripts see.
template <class T>
static void describeWhole(LuaClass<T>& c) {
  c.name(classOf<T>().name().c_str()).whole();
}
static void describe(LuaClass<UIIconLoadUtils>& c) { describeWhole(c); }
static void describe(LuaClass<UIPanelTweenExpand>& c) { describeWhole(c); }
static void describe(LuaClass<UIUtilsFacade>& c) { describeWhole(c); }
static void describe(LuaClass<ResLoadCell>& c) { describeWhole(c); }
static void describe(LuaClass<UIResFacade>& c) {
  describeWhole(c);
  c.value("pathDic", [] { return UIResFacade::inst().loadedPaths(); });
}
static void describe(LuaClass<UIShowFacade>& c) {
  describeWhole(c);
  c.value("LayerDepth", [] { return UIShowFacade::LayerDepth(); });
}

static bool exists(int32_t findId) { return UIResFacade::GetBinderByFindId(findId) != nullptr; }

static Component* component(int32_t findId, int32_t componentId) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(findId);
  return binder ? as<Component>(binder->GetComponent(componentId, true)) : nullptr;
}

static SceneObject* node(int32_t findId, int32_t componentId) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(findId);
  return binder ? binder->GetGameObj(componentId, true) : nullptr;
}

void bindNodeBridges(LuaState& lua) {
  uiDirectory() = {bind<&exists>(), bind<&component>(), bind<&node>(), bind<&UIResFacade::GetObjByFindId>()};
  bindLua<ResLoadCell>(lua);
  bindLua<UIIconLoadUtils>(lua);
  bindLua<UIPanelTweenExpand>(lua);
  bindLua<UIResFacade>(lua);
  bindLua<UIShowFacade>(lua);
  bindLua<UIUtilsFacade>(lua);
  bindGameObjectBridges(lua);
  bindTransformBridges(lua);
  bindUIManagerBridges(lua);
  bindUIUtilBridge(lua);
}

}  // namespace client
