// The settings of the interface's event camera, and what it knows of pointers and focus.
#include <algorithm>

#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Widgets.h"
#include "luabridge/input/Bridges.h"
#include "ui/events/UICamera.h"

namespace client {

namespace {

// Callback ids that only the scripts fill and fire; an id may stand in a list twice.
std::vector<int32_t> OnScreenResizeList, OnHoverList;

// The list is a template argument, so each use is a plain function of one id that can be bound as
// it stands, with nothing captured.
template <std::vector<int32_t>& ids>
void append(int32_t callbackId) {
  ids.push_back(callbackId);
}

// Takes out the first match only: from 5, 7, 5 the removal of 5 leaves 7, 5. An id that isn't in
// the list changes nothing.
template <std::vector<int32_t>& ids>
void removeFirst(int32_t callbackId) {
  if (const auto found = std::ranges::find(ids, callbackId); found != ids.end()) ids.erase(found);
}

// Empty: it serves as the type by which bindLua and describe belong together.
struct UICameraBridge {};

void describe(LuaClass<UICameraBridge>& c) {
  using U = UICamera;
  c.name("luaBridge.UIBridge.UICameraBridge");

  Widgets<U> w(c);
// The script's name is made from the member's name, so renaming a member of UICamera also renames
// what scripts call.
#define RW(field) rw(#field, &U::field)
  w.RW(evtsGoToColliders).RW(evtReceiverMask).RW(debug).RW(commandClick).RW(rangeDistance);
  w.RW(useMouse).RW(useTouch).RW(allowMultiTouch).RW(useKeyboard).RW(useController);
  w.RW(stickyTooltip).RW(tooltipDelay).RW(longPressTooltip).RW(doubleClickInterval);
  w.RW(mouseDragThreshold).RW(mouseClickThreshold).RW(touchDragThreshold).RW(touchClickThreshold);
  w.RW(horizontalAxisName).RW(verticalAxisName).RW(horizontalPanAxisName).RW(verticalPanAxisName).RW(scrollAxisName);
#undef RW
  w.fn("ProcessMouse", &U::ProcessMouse).fn("ProcessTouches", &U::ProcessTouches);
  w.fn("ProcessOthers", &U::ProcessOthers).fn("ProcessTouch", &U::ProcessTouch);

// For the static variables: SHARED(isDragging) gives scripts isDragging to read and isDraggingSet
// to write. The setter takes the variable's declared type.
#define SHARED(variable)                                                                          \
  fn(#variable, [] { return U::variable; }).fn(#variable "Set", [](decltype(U::variable) value) { \
    U::variable = value;                                                                          \
  })
  c.SHARED(showTooltips).SHARED(ignoreAllEvents).SHARED(ignoreControllerInput).SHARED(autoResetLockState);
  c.SHARED(isDragging).SHARED(currentTouchID);
#undef SHARED
  c.fn("disableController", &U::disableController).fn("disableControllerSet", &U::setDisableController);
  c.fn("lastWorldPosition", [] { return U::lastWorldPosition; });
  // Scripts hand over the vector as three plain numbers.
  c.fn("lastWorldPositionSet", [](float x, float y, float z) { U::lastWorldPosition = {x, y, z}; });
  c.fn("lastEventPosition", &U::lastEventPosition);
  c.fn("lastEventPositionSet", [](float x, float y) { U::setLastEventPosition({x, y}); });

  c.fn("inputHasFocus", &U::inputHasFocus).fn("isOverUI", &U::isOverUI).fn("uiHasFocus", &U::uiHasFocus);
  c.fn("hoveredObject", &U::hoveredObject);
  c.fn("IsHoveredSameObject", [](int32_t fatherId, int32_t componentId) {
    const UiDirectory& ui = uiDirectory();
    // Only 0 and -1 mean the root here. Any other id, such as -2, is looked up as a part of the
    // view, unlike in bridges where all ids below 1 are the root.
    const bool isRoot = componentId == 0 || componentId == -1;
    if (!isRoot) requireInterface(fatherId);
    const SceneObject* node = isRoot ? ui.root(fatherId) : ui.node(fatherId, componentId);
    // A node that isn't found answers false.
    return node && U::IsHighlighted(node);
  });
  c.fn("CountInputSources", &U::CountInputSources).fn("dragCount", &U::dragCount).fn("RemoveTouch", &U::RemoveTouch);
  c.fn("GetAxis", &U::GetAxis).fn("_Raycast", [](float x, float y, float z) { return U::_Raycast({x, y, z}); });
  c.fn("CancelNextTooltip", &U::CancelNextTooltip).fn("HideTooltip", [] { U::HideTooltip(); });
  c.fn("EngineCallCameraUpdate", [] {});  // the camera updates itself

  c.fn("RegistOnScreenResize", &append<OnScreenResizeList>)
      .fn("RemoveOnScreenResize", &removeFirst<OnScreenResizeList>);
  // Hands over the whole list in one call, where hovering calls id by id.
  c.fn("CallOnScreenResize", [] { CsCallLuaMgr::LuaCallBackMgrCallOnScreenResizeDic(OnScreenResizeList); });
  c.fn("RegistOnHover", &append<OnHoverList>).fn("RemoveOnHover", &removeFirst<OnHoverList>);
  c.fn("CallOnHover", [](int32_t goComponentId, bool boo) {
    // Walks a copy, because a called script may register or remove hover ids, and changing the
    // vector would invalidate the loop's iterators. An id added meanwhile is first called the next
    // time; one removed meanwhile is still called in this round.
    for (const int32_t id : std::vector(OnHoverList))
      CsCallLuaMgr::LuaCallBackMgrCallBoolDelegate(id, goComponentId, boo);
  });
}

}  // namespace

void bindUICameraBridge(LuaState& lua) { bindLua<UICameraBridge>(lua); }

}  // namespace client
