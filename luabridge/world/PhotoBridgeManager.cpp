// How scripts put figures on photo stages. UITextureBridge.SetMainTextureByPhoto shows one in a view.
#include "luabridge/Widgets.h"
#include "objects/ObjectSingleton.h"
#include "objects/photo/PhotoSingleton.h"
#include "ui/sprites/UITexture.h"

namespace client {

namespace {

// Holds nothing: it gives the Lua class a C++ type by which describe is chosen. All state lies in
// the one PhotoSingleton.
struct PhotoBridgeManager {};

PhotoSingleton& photos() { return *PhotoSingleton::Inst(); }

// With the widget that has shown it, unless that view is gone.
void DeactiveStage(int32_t id, int32_t fatherId, int32_t componentId) {
  // A view that has closed is no error: the widget is skipped, and the stage is still deactivated
  // below.
  if (uiDirectory().exists(fatherId)) {
    auto* texture = as<UITexture>(uiDirectory().component(fatherId, componentId));
    // A part of another kind ends the call here, so the stage stays active.
    if (!texture) throw NullReference("the part " + std::to_string(componentId) + " is no texture");
    // Cleared first, so that the widget no longer shows the stage by the time it is deactivated.
    texture->SetMainTexture(nullptr);
  }
  photos().DeactiveStage(id);
}

// A handle that names nothing empties the place.
void describePlaces(LuaClass<PhotoBridgeManager>& c) {
  // Scripts hold only the number of a display. It is looked up anew at each call, and nothing here
  // keeps the result.
  c.fn("SetDisplayObject", [](int32_t stageId, uint32_t uHandle, int32_t placeid) {
    photos().SetDisplayObject(stageId, ObjectSingleton::Inst()->GetDisplayObject(uHandle), placeid);
  });
  // This handle is looked up with GetEmptyDisplayObject, not GetDisplayObject as above, so a
  // script must call the function that fits its handle.
  c.fn("SetEmptyDisplayObject", [](int32_t stageId, uint32_t uHandle, int32_t placeid) {
    photos().SetEmptyDisplayObject(stageId, ObjectSingleton::Inst()->GetEmptyDisplayObject(uHandle), placeid);
  });
  // Emptying uses the same setter with a null display, so the script needs no handle for it, just
  // the stage and the place.
  c.fn("DeleteEmptyDisplayObject",
       [](int32_t stageId, int32_t placeid) { photos().SetEmptyDisplayObject(stageId, nullptr, placeid); });
  c.fn("ResetDisplay", [](int32_t stageId, int32_t placeid) { photos().ResetDisplay(stageId, placeid); });
  c.fn("SetDirection",
       [](int32_t stageId, int32_t posId, float radians) { photos().SetDirection(stageId, posId, radians); });
  c.fn("SetWorldRotation", [](int32_t stageId, int32_t posId, float x, float y, float z) {
    photos().SetWorldRotation(stageId, posId, {x, y, z});
  });
  c.fn("SetWorldRotation_IgnoreDefaultYRot", [](int32_t stageId, int32_t posId, float x, float y, float z) {
    photos().SetWorldRotation_IgnoreDefaultYRot(stageId, posId, {x, y, z});
  });
  c.fn("GetDisplayHeight", [](int32_t id, int32_t pid) { return photos().GetDisplayHeight(id, pid); });
}

void describe(LuaClass<PhotoBridgeManager>& c) {
  c.name("luaBridge.manager.PhotoBridgeManager");
  c.fn("ActiveStage", [](int32_t id) { photos().ActiveStage(id); });
  c.fn("DeactiveStage", &DeactiveStage);
  c.fn("UseBackground", [](int32_t stageId, int32_t index) { photos().UseBackground(stageId, index); });
  c.fn("SetStageCameraPosition", [](int32_t stageId, Vec3 vPos) { photos().SetStageCameraPosition(stageId, vPos); });
  c.fn("GetStageCameraPosition", [](int32_t stageId) { return photos().GetStageCameraPosition(stageId); });
  // The enum reaches scripts as a plain number, so renumbering its values changes what they read.
  c.fn("GetStageWorldType", [](int32_t id) { return int32_t(photos().GetStageWorldType(id)); });
  c.fn("GetWidth", [](int32_t id) { return photos().GetWidth(id); });
  c.fn("GetHeight", [](int32_t id) { return photos().GetHeight(id); });
  // Adds to the same class, so scripts see one table of functions.
  describePlaces(c);

  // Scripts may call these, to no effect.
  c.fn("GetTarget", [](int32_t) { return Value(); });
  // These three accept their arguments and drop them. They return nothing, while GetTarget gives
  // an empty value.
  c.fn("SetLayer", [](int32_t, int32_t) {});
  c.fn("SetStagePosition", [](int32_t, float, float) {});
  c.fn("OnReSize", [](float, float) {});
}

}  // namespace

void bindPhotoBridge(LuaState& lua) { bindLua<PhotoBridgeManager>(lua); }

}  // namespace client
