// The views and their nodes: how scripts load and open them, and where all widget bridges find their targets.
#include "luabridge/Widgets.h"
#include "platform/lua/shared.h"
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

namespace {

// A script's function that waits for a load. The same function gives an equal callback, so that it can be cancelled.
struct WaitingScript {
  // Compared in of() to recognise a function that is already waiting.
  LuaFunction function;

  void loaded(int32_t uid) {
    if (function) function.call(uid);
  }
  static LoadCallBack of(const std::optional<LuaFunction>& function) {
    // No function gives an empty callback, so a script may leave the argument out.
    if (!function) return nullptr;
    // Holds its entries weakly: a WaitingScript lives only as long as some callback made from it.
    static std::vector<std::weak_ptr<WaitingScript>> all;
    // Has to come before the search, which uses what lock() returns without a test; an expired
    // entry would give null there.
    std::erase_if(all, [](const auto& one) { return one.expired(); });
    const auto same = std::ranges::find_if(all, [&](const auto& one) { return one.lock()->function == *function; });
    // If a script passes f to ShapeLoad and later to UnloadShapeLoad, both callbacks are bound to
    // this one object and so compare equal.
    if (same != all.end()) return bind<&WaitingScript::loaded>(same->lock());
    const auto made = std::make_shared<WaitingScript>(*function);
    all.push_back(made);
    // The callback must share ownership of what was made, since the list does not keep it alive.
    return bind<&WaitingScript::loaded>(made);
  }
};

}  // namespace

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
  // Passes the address of the facade's own map, not a copy, so the facade has to outlive the
  // scripts' state.
  shareVariable(c, "pathDic", &UIResFacade::inst().loadedPaths());
  // Written out by hand, as a script's function must first become a LoadCallBack.
  c.fn("ShapeLoad", [](UIResFacade& self, const std::vector<std::string>& paths, std::optional<LuaFunction> loadBack,
                       bool isTexture) { self.ShapeLoad(paths, WaitingScript::of(loadBack), isTexture); });
  // Names the load by its function: of() returns the callback that ShapeLoad was given, as long as
  // that one still exists.
  c.fn("UnloadShapeLoad", [](UIResFacade& self, std::optional<LuaFunction> loadBack) {
    self.UnloadShapeLoad(WaitingScript::of(loadBack));
  });
}
static void describe(LuaClass<UIShowFacade>& c) {
  describeWhole(c);
  c.value("LayerDepth", [] { return UIShowFacade::LayerDepth(); });
}

static bool exists(int32_t findId) { return UIResFacade::GetBinderByFindId(findId) != nullptr; }

// An unknown find id gives null, as it does in node() below, so callers need only one test.
static Component* component(int32_t findId, int32_t componentId) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(findId);
  return binder ? as<Component>(binder->GetComponent(componentId, true)) : nullptr;
}

static SceneObject* node(int32_t findId, int32_t componentId) {
  const PrefabBinder* binder = UIResFacade::GetBinderByFindId(findId);
  return binder ? binder->GetGameObj(componentId, true) : nullptr;
}

void bindNodeBridges(LuaState& lua) {
  // Fills in the lookups that the widget bridges call, so it has to run before a script uses any
  // of them. The values go by position: exists, component, node and root.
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
