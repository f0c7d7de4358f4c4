// StreamDataBehaviour: base of the interface's components. It also keeps under which callback id the scripts want to
// hear of which event on which object:
//
//   StreamDataBehaviour::s_DicClickID.set(button, callbackId);       // a bridge, when a script registers
//   onClick(object, s_DicClickID.raise(object));                     // whoever raises the event
#pragma once

#include <cstdint>
#include <unordered_map>

#include "core/Platform.h"
#include "platform/object/scene_object.h"

namespace client {

// The callback ids of one kind of event, by object. An entry ends with its object.
class CallbackIds {
 public:
  // Replaces the one that the object had.
  void set(const SceneObject& object, int32_t callbackId);
  // Keeps the one that the object had; false then.
  bool add(const SceneObject& object, int32_t callbackId);
  void remove(const SceneObject& object) { ids_.erase(object.instanceId()); }
  bool contains(const SceneObject& object) const { return ids_.contains(object.instanceId()); }
  // 0 when it has none.
  int32_t get(const SceneObject& object) const;
  // The same, and it becomes StreamDataBehaviour::s_UserID: for whoever is about to call the event's handlers.
  int32_t raise(const SceneObject& object) const;
  // How many living objects have one.
  size_t size();

 private:
  std::unordered_map<int32_t, int32_t> ids_;
  size_t sweepAt_ = 64;  // entries of dead objects are dropped when there are this many in all
};

class StreamDataBehaviour : public Component {
 public:
  // The callback id of the event that is being raised.
  static inline int32_t s_UserID = 0;

  // Listeners.
  static inline CallbackIds s_DicSubmitID, s_DicBeforeClickID, s_DicClickID, s_DicAfterClickID, s_DicDoubleClickID,
      s_DicPressID, s_DicTooltipID, s_DicKey, s_DicScroll, s_DicSelect, s_DicHover;
  // Dragging: s_DicDragID also while a scroll view moves, s_DicProgressFiniish when it or a bar is let go.
  static inline CallbackIds s_DicDragID, s_DicDrop, s_DicDragEnd, s_DicDragOut, s_DicDragOver, s_DicDragStart,
      s_DicProgressFiniish;
  static inline CallbackIds s_DicTouch, s_DicTouchPress, s_DicTouchDragged;
  // Controls.
  static inline CallbackIds s_DicReposition, s_DicPopListChange, s_DicFinish, s_Dictoggle, s_DicTextLabelChange,
      s_DicSliderChange, s_DicCheckChange;

  static void describe(ClassOf<StreamDataBehaviour>& c);
};

}  // namespace client
