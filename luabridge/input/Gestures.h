// What the bridges for dragging a node, turning a figure and turning a dial share. Scripts register a gesture on a
// trigger node; an event on that node makes it the active one, which follows the finger that presses it in every frame
// until the script ends it with DoEndDragHandler. Lifting the finger doesn't, but then the next press begins anew.
#pragma once

#include <memory>

#include "core/frame/EveryFrame.h"
#include "platform/base/ordered_map.h"
#include "platform/lua/bind.h"
#include "platform/object/scene_object.h"
#include "ui/events/UICamera.h"

namespace client {

// `Data` is a registration, with its trigger node `traggle` and its id `idx`.
template <class Data>
struct Gestures {
  // Scripts read and write these.
  int32_t idx = 0;             // the last id given out
  int32_t currentDragIdx = 0;  // the active one; 0: none
  int32_t loopId = 0;          // 1 while there is one
  int32_t beginX = 0, beginY = 0, lastMouseX = 0, lastMouseY = 0;
  OrderedMap<int32_t, std::shared_ptr<Data>> dragDic;

  std::shared_ptr<Data> find(int32_t id) const {
    const auto* found = dragDic.find(id);
    return found ? *found : nullptr;
  }
  std::shared_ptr<Data> active() const { return find(currentDragIdx); }
  // The first one with this trigger.
  std::shared_ptr<Data> triggeredBy(const SceneObject* node) const {
    for (const auto& [id, data] : dragDic)
      if (node && data && data->traggle == node) return data;
    return nullptr;
  }

  bool mayBegin() const { return currentDragIdx == 0 || !m_isHeld; }
  // It will be measured by the finger that presses its trigger; one that a script begins without any, by the first.
  void follow(const Data& data) {
    m_finger = UICamera::pointerOn(data.traggle.get());
    m_isHeld = true;
  }
  // Where that finger is on the screen, or was when it lifted.
  Vec2 place() {
    m_isHeld = m_isHeld && (m_finger == UICamera::kNoTouch || UICamera::isPressing(m_finger));
    if (m_isHeld) m_place = UICamera::placeOf(m_finger);
    return m_place;
  }
  // In place of one that is active.
  void begin(const Data& data, glm::ivec2 pointer, EveryFrame::Step step) {
    m_steps.start(std::move(step));
    loopId = 1;
    currentDragIdx = data.idx;
    beginX = pointer.x;
    beginY = pointer.y;
  }
  // False when it is where it was.
  bool moveTo(glm::ivec2 pointer) {
    const glm::ivec2 last(std::exchange(lastMouseX, pointer.x), std::exchange(lastMouseY, pointer.y));
    return pointer != last;
  }
  void end() {
    m_steps.stop();
    loopId = currentDragIdx = lastMouseX = lastMouseY = 0;
  }

  template <class Bridge>
  void describeVariables(LuaClass<Bridge>& c) {
    registerClass<Data>();  // scripts read what DragDic holds
    c.var("idx", &idx).var("currentDragIdx", &currentDragIdx).var("loopId", &loopId);
    c.var("beginX", &beginX).var("beginY", &beginY).var("lastMouseX", &lastMouseX).var("lastMouseY", &lastMouseY);
    c.var("DragDic", &std::as_const(dragDic));
  }

 private:
  EveryFrame m_steps;
  int32_t m_finger = UICamera::kNoTouch;
  bool m_isHeld = false;  // the finger hasn't lifted since
  Vec2 m_place;
};

}  // namespace client
