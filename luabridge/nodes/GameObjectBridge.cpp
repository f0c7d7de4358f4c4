// Nodes of views: their names, activity and ancestry. Component ids below 1 are the root.
#include "components/picking/Collider2DQuick.h"
#include "core/config/Enumerations.h"
#include "luabridge/Widgets.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/object/find.h"
#include "platform/startui/widgets.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/UIEventListener.h"
#include "ui/panels/UIWidget.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIShowFacade.h"

namespace client {

namespace {

using Id = int32_t;
using Text = std::optional<std::string>;

// Nothing fails here: a missing node is logged, and the answer is nil, false or zero.
struct GameObjectBridge {
  static SceneObject* GetGameObject(Id fatherId, Id componentId, bool logError) {
    SceneObject* found = componentId < 1 ? uiDirectory().root(fatherId) : uiDirectory().node(fatherId, componentId);
    // The parameter logError hides the function of that name, hence the qualified call.
    if (!found && logError)
      platform::logError("GameObjectBridge GetGameObject null " + toText(fatherId) + " " + toText(componentId));
    return found;
  }
  // The form that the functions below use: a miss is always logged, and they only have to choose
  // their answer.
  static SceneObject* node(Id fatherId, Id componentId) { return GetGameObject(fatherId, componentId, true); }

  // Keeps what its depth is beyond a multiple of the new base.
  static void SetRuleDepth(Id fatherId, Skip, int32_t curDepth) {
    const SceneObject* root = UIResFacade::GetObjByFindId(fatherId);
    // A missing root or widget is passed over without a log entry.
    UIWidget* widget = root ? root->get<UIWidget>() : nullptr;
    // With base 100 a depth of 57 becomes 157, and a second call leaves 157, as 157 % 100 is 57
    // again. A base of 0 is left out because the remainder would be undefined. The 64 bits keep
    // the remainder and the sum from overflowing before the result is narrowed.
    if (widget && curDepth != 0) widget->setDepth(int32_t(curDepth + int64_t(widget->depth()) % curDepth));
  }
};

void describe(LuaClass<GameObjectBridge>& c) {
  using B = GameObjectBridge;
  c.name("luaBridge.UIBridge.GameObjectBridge")
      .fn("GetGameObject", &B::GetGameObject)
      .fn("SetRuleDepth", &B::SetRuleDepth);
  c.fn("SetActiveByFindByPath", [](std::string_view path, bool act) {
    if (SceneObject* found = findActive(path)) found->setActive(act);
  });
  c.fn("name", [](Id f, Id id) {
    const SceneObject* node = B::node(f, id);
    // Nil tells scripts that the node is missing, which an empty name would not.
    return node ? Text(node->name()) : std::nullopt;
  });
  c.fn("nameSet", [](Id f, Id id, std::string data) {
    if (SceneObject* node = B::node(f, id)) node->setName(data);
  });
  c.fn("activeInHierarchy", [](Id f, Id id) { return PlumeTools::GetActiveGameObject(B::node(f, id)); });
  c.fn("activeSelf", [](Id f, Id id) {
    const SceneObject* node = B::node(f, id);
    return node && node->active();
  });
  c.fn("SetActive", [](Id f, Id id, bool value) {
    if (SceneObject* node = B::node(f, id)) node->setActive(value);
  });
  c.fn("GetBoundsSize", [](Id f, Id id) {
    const SceneObject* node = B::node(f, id);
    // Extents are half the size, so they are doubled: 50 by 20 becomes 100 by 40.
    return node ? PlumeMath::CalculateRelativeWidgetBoundsTransform(&node->transform()).extents * 2.f : Vec3(0.f);
  });
  // Hides by layer and not by activity: the node and what is below it change layer, while
  // activeSelf keeps its answer.
  c.fn("LayerIsShowInCamera", [](Id f, Id id, bool isShow) {
    if (SceneObject* node = B::node(f, id))
      node->setLayerOfAll(isShow ? int32_t(eCullLayerDefine::eCL_UI) : UIShowFacade::kUnseenLayer);
  });
}

// Finds its nodes through PrefabBinderGlobal and not through uiDirectory(). Unlike
// GameObjectBridge it can fail: what goes through needed() throws when the node is missing.
struct GameObjectUtilBridge {
  static SceneObject& needed(Id fatherId, Id componentId) {
    if (SceneObject* node = PrefabBinderGlobal::GetGameObject(fatherId, componentId)) return *node;
    throw NullReference("there is no node " + toText(fatherId) + ", " + toText(componentId));
  }

  template <int levels>
  static bool IsParent(Id subFatherId, Id subComponentId, Id parentFatherId, Id parentComponent, bool checkselef) {
    // Compares ids before anything is looked up, so equal ids answer true even if there is no such
    // node.
    if (checkselef && subFatherId == parentFatherId && subComponentId == parentComponent) return true;
    const Transform* at = needed(subFatherId, subComponentId).transform().parent();
    const Transform* parent = &needed(parentFatherId, parentComponent).transform();
    // Starts at the direct parent, which is level 1, and climbs until it meets the wanted node,
    // the top or the limit. With 21 levels the 21st ancestor is the last one compared.
    for (int level = 1; at && at != parent && level < levels; ++level) at = at->parent();
    // Past the top the climb ends with null, which never equals the wanted node, so the answer is
    // false.
    return at == parent;
  }

  // For the engine's own images and buttons.
  static void makeGoGray(Id FatherId, Id ComponentId, bool isGray, bool includeChild, bool) {
    const SceneObject* node = PrefabBinderGlobal::GetGameObject(FatherId, ComponentId);
    if (!node) return;
    // The gray state is black with almost no alpha. The way back is plain white, so an image with
    // a tint of its own doesn't get that tint back.
    const Color color = isGray ? Color{0, 0, 0, 0.009f} : Color::white();
    using startui::Image;
    for (Image* image : includeChild ? node->getAllInChildren<Image>(true) : node->getAll<Image>()) {
      image->color = color;
      // A button has a colour for each of its states. All four are set, or the next change of
      // state would bring another colour back.
      if (auto* button = image->object().get<startui::Button>())
        button->normal = button->highlighted = button->pressed = button->disabled = color;
    }
  }

  static void ResetPositionScrollView(Id fatherId, Id componentId) {
    const auto* node = PrefabBinderGlobal::GetComponent<Transform>(fatherId, componentId);
    if (!node) throw NullReference("there is no transform " + toText(fatherId) + ", " + toText(componentId));
    // Searches upwards from the node, so scripts may name an item inside the scroller. Without a
    // scroller nothing happens; only a missing transform is an error.
    if (auto* scroller = node->object().getInParent<startui::ScrollRectangle>(true))
      scroller->setNormalizedPosition({0, 0});
  }

  // The second becomes a sibling of the first.
  static void SetParentToOtherObj(Id fatherId1, Id componentId1, Id fatherId2, Id componentId2) {
    // Only the parent of the first node is used; the first itself stays as it is.
    Transform* parent = needed(fatherId1, componentId1).transform().parent();
    SceneObject& moved = needed(fatherId2, componentId2);
    // Keeps the world position, so the node stays in place while its local values change.
    moved.transform().setParent(parent, Transform::Keep::World);
    // Comes after the move, since it concerns the parent that the node has now.
    PlumeTools::MarkParentAsChanged(moved);
  }

  static void CallClickToBtn(Id fatherId, Id componentId, bool checkEnable) {
    // A Ref and not a plain pointer, because the listener's click may destroy the node. It is
    // tested again before the button is looked for.
    const Ref<SceneObject> node = &needed(fatherId, componentId);
    // Without checkEnable the click goes through even when the node is inactive or its collider is
    // off.
    if (checkEnable && !(node->activeInHierarchy() && hasEnabledCollider(node.get()))) return;
    // A node with both a listener and a button gets both clicks, the listener's first.
    if (auto* listener = node->get<UIEventListener>()) listener->OnClick();
    if (auto* button = node ? node->get<startui::Button>() : nullptr) button->clicked();
  }
};

void describe(LuaClass<GameObjectUtilBridge>& c) {
  using B = GameObjectUtilBridge;
  c.name("luaBridge.UIBridge.GameObjectUtilBridge");
  c.fn("GetGameObjectName", [](Id f, Id id) {
    const SceneObject* node = PrefabBinderGlobal::GetGameObject(f, id);
    return node ? Text(node->name()) : std::nullopt;
  });
  c.fn("GetPathLua", [](Id f, Id id) {
    const SceneObject* node = PrefabBinderGlobal::GetGameObject(f, id);
    return node ? Text(node->transform().path()) : std::nullopt;
  });
  // Scripts count on the answer 0; only what is missing is logged.
  c.fn("GetComponentInParentPrefabBinder", [](Id f, Id id, bool, bool) {
    // The node is looked up only when its view exists, so a missing view isn't followed by a
    // second miss for the node.
    if (PrefabBinderGlobal::GetBinderByFindId(f, 0, true)) PrefabBinderGlobal::GetGameObject(f, id);
    return 0;
  });
  // The same search with two limits: the first climbs to the top in practice, the second gives up
  // after 21 levels and answers false for anything higher.
  c.fn("IsParentLua", &B::IsParent<INT32_MAX>).fn("IsParentCheckSafe", &B::IsParent<21>);
  c.fn("makeGoGray", &B::makeGoGray).fn("ResetPositionScrollView", &B::ResetPositionScrollView);
  c.fn("SetParentToOtherObj", &B::SetParentToOtherObj).fn("CallClickToBtn", &B::CallClickToBtn);
}

}  // namespace

void bindGameObjectBridges(LuaState& lua) {
  bindLua<GameObjectBridge>(lua);
  bindLua<GameObjectUtilBridge>(lua);
}

}  // namespace client
