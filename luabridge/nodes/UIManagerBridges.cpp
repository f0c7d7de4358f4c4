// Questions to the interface's camera, and letting go of a template by its name.
#include "luabridge/Widgets.h"
#include "objects/UIObjectSingleton.h"
#include "platform/gfx/render/camera.h"
#include "ui/events/UICamera.h"
#include "ui/views/PrefabBinder.h"

namespace client {

namespace {

struct UICameraBridgeManager {
  // The camera comes in as a function that is called anew for each conversion, so a camera that
  // was replaced since the binding is picked up. Without one this throws, since no point would be
  // a truthful answer.
  template <Camera* (*camera)(), Vec3 (Camera::*convert)(Vec3) const>
  static Vec3 converted(float x, float y, float z) {
    if (const Camera* found = camera()) return (found->*convert)({x, y, z});
    throw NullReference("there is no such camera");
  }
  // NAME answers with a vector, NAMEXYZ with three numbers.
  template <Camera* (*camera)(), Vec3 (Camera::*convert)(Vec3) const>
  static void add(LuaClass<UICameraBridgeManager>& c, const std::string& name) {
    // Goes through the same conversion, so it also throws when the camera is missing.
    c.fn(name.c_str(), &converted<camera, convert>).fn((name + "XYZ").c_str(), [](float x, float y, float z) {
      const Vec3 v = converted<camera, convert>(x, y, z);
      return std::tuple(v.x, v.y, v.z);
    });
  }
};

void describe(LuaClass<UICameraBridgeManager>& c) {
  using B = UICameraBridgeManager;
  c.name("luaBridge.manager.UICameraBridgeManager");
  c.fn("IsOverUI", &UICamera::isOverUI).fn("IsOverUIFinger", &UICamera::IsOverUIFinger);
  c.fn("ExistCurrentTouch", [] { return UICamera::currentTouch != nullptr; });
  // Read inside a lambda, so that scripts get the value at the time of the call and not the one at
  // the time of binding.
  c.fn("CurrentTouchID", [] { return UICamera::currentTouchID; });
  c.fn("LastWorldPosition", [] { return UICamera::lastWorldPosition; });
  // The event's place has two numbers; z is filled with 0 to make a vector.
  c.fn("LastEventPosition", [] { return Vec3(UICamera::lastEventPosition(), 0); });
  c.fn("GetHoveredObjectName", [] {
    const SceneObject* hovered = UICamera::hoveredObject();
    // Nothing under the pointer gives no value at all, which differs from an object whose name is
    // empty.
    return hovered ? std::optional(hovered->name()) : std::nullopt;
  });
  c.fn("CheckHoveredObjectIs", [](int32_t fatherId, int32_t componentId) {
    const SceneObject* node = PrefabBinderGlobal::GetGameObject(fatherId, componentId);
    // The first test matters: a missing node and nothing hovered are both null, and would
    // otherwise count as a match.
    return node && node == UICamera::hoveredObject();
  });
  // Those with a 2 ask the world's camera.
  B::add<&UICamera::mainCamera, &Camera::worldToScreen>(c, "WorldToScreenPoint");
  B::add<&UICamera::mainCamera, &Camera::screenToWorld>(c, "ScreenToWorldPoint");
  B::add<&Camera::main, &Camera::worldToScreen>(c, "WorldToScreenPoint2");
  B::add<&Camera::main, &Camera::screenToWorld>(c, "ScreenToWorldPoint2");
}

// An empty type that gives the second Lua class its own describe; it holds no state.
struct UIObjectBridgeManager {};

void describe(LuaClass<UIObjectBridgeManager>& c) {
  c.name("luaBridge.manager.UIObjectBridgeManager").fn("DestroyUIByName", [](std::string uiName, bool unloadResource) {
    // While there is no singleton the request is dropped without an error.
    if (UIObjectSingleton* objects = UIObjectSingleton::Inst())
      objects->DestroyUIByName(uiName, nullptr, unloadResource);
  });
}

}  // namespace

void bindUIManagerBridges(LuaState& lua) {
  bindLua<UICameraBridgeManager>(lua);
  bindLua<UIObjectBridgeManager>(lua);
}

}  // namespace client
