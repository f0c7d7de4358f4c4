// Where the nodes of views lie, and the tables of their parts.
#include "luabridge/Widgets.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/object/clone.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIShowFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

namespace {

using Id = int32_t;

// Each function that answers with a vector has a second form, NAMEXYZ, that answers with three numbers.
struct TransformBridge {
  // The struct is both the type that scripts see and the short-lived helper with which describe
  // fills the class in. It holds a reference, so it must not outlive the call that made it.
  LuaClass<TransformBridge>& c;

  static std::tuple<float, float, float> numbers(Vec3 v) { return {v.x, v.y, v.z}; }
  // A layer that isn't there answers the origin instead of raising an error, so a script can't
  // tell that case from a point that really lies at the layer's origin.
  static Vec3 inLayer(float x, float y, float z, int32_t layer) {
    const Transform* node = UIShowFacade::inst().GetLayer(layer);
    return node ? node->toLocal({x, y, z}) : Vec3(0.f);
  }

  // The accessor is a template argument and not a parameter, so the lambdas below capture nothing
  // and a wrong signature already fails to compile.
  template <Vec3 (Transform::*get)() const>
  void getter(const std::string& name) {
    c.fn(("Get" + name).c_str(), [](Node<> node) { return (node->transform().*get)(); });
    // The Skip places stand for three arguments that scripts may pass and whose values are not
    // read here; the answer comes from the node alone.
    c.fn(("Get" + name + "XYZ").c_str(),
         [](Node<> node, Skip, Skip, Skip) { return numbers((node->transform().*get)()); });
  }
  // Adds three functions for a name: "Position" gives GetPosition, GetPositionXYZ and SetPosition.
  // The setter takes loose numbers, so it needs no second form.
  template <Vec3 (Transform::*get)() const, void (Transform::*set)(Vec3)>
  void both(const std::string& name) {
    getter<get>(name);
    c.fn(("Set" + name).c_str(), [](Node<> node, float x, float y, float z) { (node->transform().*set)({x, y, z}); });
  }
  // Adds the conversion twice with the same arguments: "TransformPoint" gives TransformPoint,
  // which answers a vector, and TransformPointXYZ, which answers three numbers.
  template <Vec3 (Transform::*convert)(Vec3) const>
  void conversion(const std::string& name) {
    c.fn(name.c_str(), [](Node<> node, float x, float y, float z) { return (node->transform().*convert)({x, y, z}); });
    c.fn((name + "XYZ").c_str(),
         [](Node<> node, float x, float y, float z) { return numbers((node->transform().*convert)({x, y, z})); });
  }
};

void describe(LuaClass<TransformBridge>& c) {
  using T = Transform;
  c.name("luaBridge.UIBridge.TransformBridge");
  TransformBridge add{c};
  add.both<&T::position, &T::setPosition>("Position");
  add.both<&T::localPosition, &T::setLocalPosition>("LocalPosition");
  // Both words reach the same Euler angles, so GetRotate and GetEulerAngles agree, as do their
  // Local forms. The variable is a std::string because the braces hold plain character pointers,
  // which "Local" + name could not join.
  for (const std::string name : {"Rotate", "EulerAngles"}) {
    add.both<&T::euler, &T::setEuler>(name);
    add.both<&T::localEuler, &T::setLocalEuler>("Local" + name);
  }
  // The world scale gets no setter; scripts change a node's size through SetLocalScale.
  add.getter<&T::worldScale>("Scale");
  add.both<&T::localScale, &T::setLocalScale>("LocalScale");
  add.conversion<&T::toWorld>("TransformPoint");
  add.conversion<&T::toLocal>("InverseTransformPoint");
  // A second name for the conversion above. Both have to stay on toLocal to give equal answers.
  add.conversion<&T::toLocal>("WorldToLocalMatrixMultiplyPoint3x4");
  // Whatever the name says, the layer is the fourth argument, and any layer that GetLayer knows
  // will do.
  c.fn("WorldToLocalMatrixMultiplyPoint3x4InHeadPanel", &TransformBridge::inLayer);
  c.fn("WorldToLocalMatrixMultiplyPoint3x4InHeadPanelXYZ", [](float x, float y, float z, int32_t layer) {
    return TransformBridge::numbers(TransformBridge::inLayer(x, y, z, layer));
  });

  c.fn("ResetTransform", [](Node<> node) { UIUtilsFacade::ResetTransform(node->transform(), true); });
  c.fn("RemoveParent", [](Node<> node) { node->transform().setParent(nullptr, T::Keep::World); });
  // The interface is required before the node is looked up, except for the root ids 0 and -1. A
  // node that isn't found after that is passed over quietly, and its parent stays as it was.
  c.fn("SetParentToLayer", [](Id f, Id id, int32_t layerType) {
    if (id != 0 && id != -1) requireInterface(f);
    if (const SceneObject* node = UIResFacade::GetObjByFindIdAndComponentID(f, id))
      UIUtilsFacade::SetTransformParent(node->transform(), UIShowFacade::inst().GetLayerDirectionTran(layerType, ""),
                                        false);
  });
  // Either node may be missing here. The parent changes when both are there, and the answer tells
  // the script whether that was so.
  c.fn("SetParent", [](NodeMay<> child, NodeMay<> parent, Opt<bool, true> isResetPos) {
    if (child && parent) UIUtilsFacade::SetGameObjectParent(*child, *parent, isResetPos);
    return child && parent;
  });
  c.fn("SetParentActive",
       [](Node<> node, Opt<bool, true> isActive) { UIUtilsFacade::SetGameObjectParentActive(*node, isActive); });
}

// Component ids below 1 are the root. What fails answers 0 or nil.
struct PrefabBinderBridge {
  // Answers null for an unknown instance and logs it when asked to. Callers may hand that null
  // straight to nodeOf.
  static PrefabBinder* binderOf(Id fatherId, bool logErr) {
    PrefabBinder* binder = UIResFacade::GetBinderByFindId(fatherId);
    if (!binder && logErr) logError("can not find binder id:" + toText(fatherId));
    return binder;
  }
  // Picks one of three: null without a binder, the binder's owner for ids of 0 and below, and the
  // named part otherwise. So -1 gives the owner and 7 asks for part 7. An answer other than null
  // proves that the binder exists, which is why the callers test just the node before they use the
  // binder.
  static SceneObject* nodeOf(const PrefabBinder* binder, Id componentId, bool logErr) {
    return !binder ? nullptr : componentId <= 0 ? binder->owner() : binder->GetGameObj(componentId, logErr);
  }

  // Goes from instance to node to the object at the path, and answers the id that the binder gives
  // for that object's component. Each step that fails answers 0.
  static Id FindComponent(Id fatherId, Id componentId, std::string type, std::string path, bool createIfNull,
                          bool logErr) {
    PrefabBinder* binder = binderOf(fatherId, logErr);
    const SceneObject* node = nodeOf(binder, componentId, logErr);
    if (!node) return 0;
    // The path counts from the node, not from the instance's root; an empty one means the node
    // itself.
    const Transform* target = path.empty() ? &node->transform() : node->transform().find(path);
    if (!target && logErr) logError("path can't find obj:" + path);
    return target ? binder->FindComponent(target->object(), type, createIfNull) : 0;
  }

  // Unlike FindComponent this takes no path: the type is created for the node that the id names.
  static Id CreateSubComponent(Id fatherId, Id componentId, std::string type, bool logErr) {
    PrefabBinder* binder = binderOf(fatherId, logErr);
    SceneObject* node = nodeOf(binder, componentId, logErr);
    return node ? binder->CreateSubComponent(*node, type) : 0;
  }

  // A copy of the node beside it, bound in the same instance or in another.
  static Id InstantiateComponent(Id fatherId, Id componentId, std::string type, bool logErr,
                                 Opt<Id, 0> binderFatherId) {
    PrefabBinder* binder = binderOf(fatherId, logErr);
    const SceneObject* node = nodeOf(binder, componentId, logErr);
    if (!node) return 0;
    // This has to come before the clone, so that the copy is taken from a part whose variables are
    // reset already. The root is left out, as it is the binder's own object and not one of its
    // parts.
    if (type == ComponentType::PrefabBinder && componentId > 0) binder->ResetSubBinderVars(componentId);
    SceneObject& copy = *clone(*node, node->transform().parent());
    // If no binder is found for this id, the copy is bound where its source is. That happens
    // without a log entry.
    PrefabBinder* other = UIResFacade::GetBinderByFindId(binderFatherId);
    return (other ? other : binder)->FindComponent(copy, type, true);
  }

  // With getGameObject the answer is a node, otherwise a component. For the root that component is
  // the binder itself, and for an unknown instance both ways answer null.
  static Object* GetComponent(Id fatherId, Id componentId, bool getGameObject, bool logErr) {
    PrefabBinder* binder = binderOf(fatherId, logErr);
    if (getGameObject) return nodeOf(binder, componentId, logErr);
    return binder && componentId > 0 ? binder->GetComponent(componentId, logErr) : binder;
  }
};

void describe(LuaClass<PrefabBinderBridge>& c) {
  using B = PrefabBinderBridge;
  using Global = PrefabBinderGlobal;
  c.name("luaBridge.UIBridge.PrefabBinderBridge").fn("FindComponent", &B::FindComponent);
  // FindComponent with an empty path and creation switched on, so what the node has already is
  // looked for before something is made.
  c.fn("AddComponent",
       [](Id f, Id id, std::string type, bool logErr) { return B::FindComponent(f, id, type, "", true, logErr); });
  c.fn("CreateSubComponent", &B::CreateSubComponent).fn("InstantiateComponent", &B::InstantiateComponent);
  c.fn("DestroyComponent", [](Self, Id f, Id id, bool destroyGameObject, bool immediate, Opt<bool, true> logErr) {
    if (PrefabBinder* binder = B::binderOf(f, logErr))
      binder->DestroyComponent(id, destroyGameObject, immediate, logErr);
  });
  c.fn("GetComponent", &B::GetComponent).fn("GetResNameByFatherId", &Global::GetResNameByFatherId);
  c.fn("IsBinder", [](Id f, Id refId) { return Global::GetBinderByFindId(f, refId, false) != nullptr; });
  c.fn("HasBinder", [](Id f) { return Global::GetBinderByFindId(f, 0, false) != nullptr; });
  // An instance without a binder counts as having 0 variables, so scripts can loop up to the
  // answer without a test.
  c.fn("GetBinderVarCount", [](Id f, Id refId) {
    const PrefabBinder* binder = Global::GetBinderByFindId(f, refId, true);
    return binder ? int32_t(binder->Variables.size()) : 0;
  });
  // Tables of scripts can't be bound to parts; scripts still ask.
  c.fn("BindLuaObj", [](Id, Id, Skip) {}).fn("IsCanBindLuaObj", [](Id, Id) { return false; });
  c.fn("BindLuaTableComponentByGO", [](Skip, Skip) {}).fn("IsBindedLuaTableComponentByGO", [](Skip) { return false; });
}

}  // namespace

void bindTransformBridges(LuaState& lua) {
  bindLua<TransformBridge>(lua);
  bindLua<PrefabBinderBridge>(lua);
}

}  // namespace client
