// UIFocus: the objects that the player's attention is on: the hovered one, the selected one, the one that the
// controller is at and the one whose tooltip shows. Changing one tells both the old and the new object.
#pragma once

#include "ui/events/UIHandlers.h"

namespace client {

struct UIFocus {
  // Under the mouse, or under the pointer that is dragging; none when it is inactive.
  static SceneObject* hoveredObject();
  static void setHoveredObject(SceneObject* value);
  static bool IsHighlighted(const SceneObject* go) { return hoveredObject() == go; }
  // Listeners of all hovering.
  static void RegistOnHover(const UI::BoolDelegate& listener) { registHandler(m_onHover, listener); }
  static void RemoveOnHover(const UI::BoolDelegate& listener) { removeHandler(m_onHover, listener); }
  static void CallOnHover(SceneObject* go, bool state);

  // What was pressed last; none when it is inactive.
  static SceneObject* selectedObject();
  static void setSelectedObject(SceneObject* value);
  static bool inputHasFocus();  // it is a text field

  // Where the submit key presses. When there is none, the controller begins at a UIKeyNavigation.
  static SceneObject* controllerNavigationObject();
  static void setControllerNavigationObject(SceneObject* value);

  static inline bool showTooltips = true;
  static SceneObject* tooltipObject() { return mTooltip.get(); }
  // False when nothing changes: it shows already, or the right mouse button is the current key.
  static bool ShowTooltip(SceneObject* go);
  static bool HideTooltip() { return ShowTooltip(nullptr); }
  // Nor does a press that is under way become a long one.
  static void CancelNextTooltip();

 protected:
  static inline Ref<SceneObject> mHover, mTooltip;
  static inline double mTooltipTime = 0;  // when a tooltip is due; 0: none is

 private:
  class AsController;
  static void selectPressed(const Ref<SceneObject>& pressed);
  static void hoverAgain(const Ref<SceneObject>& released);
  // False when who heard of it has selected another one, which stays.
  static bool deselect();
  static void announceSelected(const Ref<SceneObject>& userIdOf);

  static inline Ref<SceneObject> mSelected;
  static inline bool mInputFocus = false;
  static inline UI::Handlers<bool> m_onHover;

  friend struct UINotices;
};

}  // namespace client
