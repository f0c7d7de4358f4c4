/*
 * Lets a 3D scene react to where the focus is and to what is tapped. The Layout methods read or
 * write the blocks; LoadUpReferencePointer then ties trigger objects to entities, without which
 * they do nothing. Update compares the focus with the areas, flips m_onTriggering where a border
 * was crossed, and passes animation events and visibility on. Tappable items are apart from this:
 * between Enable and Disable they offer their pick results, nearest first, to the main world's
 * picking.
 */
#include "scene/blocks/TriggerBlocks.h"

#include <algorithm>

#include "components/picking/ECCollider.h"
#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/UseEventData.h"
#include "platform/base/spare.h"
#include "scene/SceneSingleton.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/streaming/SceneEntity.h"

namespace client {

// Triggers

void EventTriggerObject::Layout(BlockIO& io) {
  bool hasEvent = m_event.has_value();
  io(m_modelIndex, m_farModelIndex, hasEvent);
  if (hasEvent) {
    EventTriggerEvent& e = m_event ? *m_event : m_event.emplace();
    io(e.m_in_tree, e.m_in_state, e.m_in_event, e.m_out_tree, e.m_out_state, e.m_out_event, e.m_b_two_dir,
       e.m_in_event2, e.m_out_event2);
    if (e.m_in_tree == -1) LDebug::Error("场景事件触发区动画 eventid 不能为-1");
  }
  io(m_visibleState);
}

void EventTriggerObject::DoEnterEvent(float x, float z) {
  // The side is chosen on entering and kept, so that the leaving event matches it even if the
  // ground under the focus is different by then. It is false only for a two-way event entered on
  // carpet.
  m_bInnerDir =
      !m_event || !m_event->m_b_two_dir || SceneSingleton::Inst()->GetTerrainTypeFast(x, z) != eTerrainType::eTT_Carpet;
  TellInside();
}

void EventTriggerObject::TellInside() const {
  if (!m_event) return;
  pass(m_event->m_in_tree, m_event->m_in_state, m_bInnerDir ? m_event->m_in_event : m_event->m_in_event2);
}

void EventTriggerObject::DoLeaveEvent() {
  if (!m_event) return;
  pass(m_event->m_out_tree, m_event->m_out_state, m_bInnerDir ? m_event->m_out_event : m_event->m_out_event2);
}

// An entity without an object gets nothing; OnObjectMade makes up for a missed entering. The
// request comes from a pool, and when PassFullEvent refuses it, it has to go back from here.
void EventTriggerObject::pass(int32_t tree, int32_t state, int32_t event) const {
  ObjectWrapper* object = m_sceneObject ? m_sceneObject->Object() : nullptr;
  if (!object) return;
  UseEventData* request = UseEventData::Take();
  request->_nState = state;
  request->_nEvent = event;
  if (!object->PassFullEvent(tree, request)) PoolManager::Inst()->Delete(request);
}

void EventTriggerObject::Show(bool inside) const {
  if (m_sceneObject && (m_visibleState == kShownInside || m_visibleState == kHiddenInside))
    m_sceneObject->SetNeedShow(inside == (m_visibleState == kShownInside));
}

void EventTriggerArea::Layout(BlockIO& io) {
  io(m_area, m_left, m_right, m_top, m_bottom);
  io.list(m_objects, 13);
}

static bool inTriangle(Vec2 a, Vec2 b, Vec2 c, Vec2 point) {
  const Vec2 v0 = c - a, v1 = b - a, v2 = point - a;
  const float d00 = glm::dot(v0, v0), d01 = glm::dot(v0, v1), d02 = glm::dot(v0, v2), d11 = glm::dot(v1, v1),
              d12 = glm::dot(v1, v2);
  // u and v are the weights of c and b times area, so no division is needed. For a (0, 0), b (0,
  // 2), c (2, 0) and the point (1, 1), area is 16 and u and v are 8 each; their sum of 16 still
  // counts as inside. A flat triangle has area 0 and holds nothing.
  const float area = d00 * d11 - d01 * d01, u = d11 * d02 - d01 * d12, v = d00 * d12 - d01 * d02;
  return area > 0 && u >= 0 && v >= 0 && u + v <= area;
}

bool EventTriggerArea::CrashWith(float x, float z) const {
  // The stored box is tested first and also limits the triangles. Corners run in strip order: a
  // square is (0, 0), (1, 0), (0, 1), (1, 1), not a walk around its rim.
  return m_left <= x && x <= m_right && m_top <= z && z <= m_bottom &&
         (inTriangle(m_area[0], m_area[1], m_area[2], {x, z}) || inTriangle(m_area[1], m_area[2], m_area[3], {x, z}));
}

EventTrigger::EventTrigger() : SceneDataBlock(SceneDBType3D::s_EventTrigger, "触发器配置数据", {.old = 1}) {}
void EventTrigger::Layout(BlockIO& io, int32_t) { io.list(m_areas, 52); }

void EventTrigger::LoadUpReferencePointer(std::span<SceneEntity> near, std::span<SceneEntity> far) {
  for (EventTriggerArea& area : m_areas)
    for (EventTriggerObject& object : area.m_objects) {
      const bool isFar = object.m_modelIndex == -1;
      // With both indices at -1 the cast gives a huge number, which fails the bounds test and
      // leaves the object unbound.
      const auto index = size_t(isFar ? object.m_farModelIndex : object.m_modelIndex);
      const std::span<SceneEntity> entities = isFar ? far : near;
      object.m_sceneObject = index < entities.size() ? &entities[index] : nullptr;
    }
}

void EventTrigger::Reset() {
  // Makes the next Update count as a move, so that it enters the areas around the focus anew. No
  // leaving events are sent here.
  m_last = {kNowhere, kNowhere};
  for (EventTriggerArea& area : m_areas) {
    area.m_onTriggering = false;
    for (const EventTriggerObject& object : area.m_objects) object.Show(false);
  }
}

void EventTrigger::Update(Vec3 focus) {
  constexpr float s_eps = 1e-5f;
  const Vec2 at(focus.x, focus.z), moved = glm::abs(at - std::exchange(m_last, at));
  if (moved.x <= s_eps && moved.y <= s_eps) return;
  // All flags are flipped before any event goes out, since holds must see the areas as they are
  // after the move.
  std::vector<EventTriggerArea*> changed;
  for (EventTriggerArea& area : m_areas)
    if (area.CrashWith(at.x, at.y) != area.m_onTriggering) {
      area.m_onTriggering = !area.m_onTriggering;
      changed.push_back(&area);
    }
  if (changed.empty()) return;

  // A house with a wing needs two areas that name the same roof and door. Those that the focus is in have the last
  // word.
  for (EventTriggerArea* area : changed)
    if (!area->m_onTriggering)
      for (EventTriggerObject& object : area->m_objects)
        if (!holds(object.m_sceneObject)) object.DoLeaveEvent();
  for (EventTriggerArea* area : changed)
    if (area->m_onTriggering)
      for (EventTriggerObject& object : area->m_objects) object.DoEnterEvent(at.x, at.y);
  // Goes through all areas, not just the changed ones, and those with the focus inside come last.
  // When two areas hide the same roof and the focus leaves one but stays in the other, the first
  // round shows the roof and the second hides it again.
  for (const bool inside : {false, true})
    for (const EventTriggerArea& area : m_areas)
      if (area.m_onTriggering == inside)
        for (const EventTriggerObject& object : area.m_objects) object.Show(inside);
}

bool EventTrigger::holds(const SceneEntity* entity) const {
  return std::ranges::any_of(m_areas, [&](const EventTriggerArea& area) {
    return area.m_onTriggering && std::ranges::any_of(area.m_objects, [&](const EventTriggerObject& object) {
             return object.m_sceneObject == entity && object.m_event;
           });
  });
}

// Compares addresses, so it needs the very entity that was bound. TellInside keeps the side chosen
// on entering, where DoEnterEvent would choose anew.
void EventTrigger::OnObjectMade(const SceneEntity& entity) const {
  for (const EventTriggerArea& area : m_areas)
    if (area.m_onTriggering)
      for (const EventTriggerObject& object : area.m_objects)
        if (object.m_sceneObject == &entity) object.TellInside();
}

// Things to tap

void InteractiveItem::Layout(BlockIO& io) {
  io(m_animationID, m_charPosition, m_charRotation, m_colliderPosition, m_colliderScale, m_colliderRotation,
     m_pickResult->_PickWeight);
}

float InteractiveItem::Distance(Vec3 origin, Vec3 direction) const {
  return StaticECBoxCollider(m_colliderPosition, m_colliderScale, m_colliderRotation).Distance(origin, direction);
}

InteractiveData::InteractiveData() : SceneDataBlock(SceneDBType3D::s_InteractiveData, "场景互动物配置", {.old = 1}) {}

void InteractiveData::Layout(BlockIO& io, int32_t) {
  int32_t index = 0;
  io.list(m_items, 76, [&](std::shared_ptr<InteractiveItem>& item) {
    if (!item) item = std::make_shared<InteractiveItem>();
    item->m_index = index++;
    item->Layout(io);
  });
}

InteractiveItem* InteractiveData::Pick(const Ray& ray) const {
  for (const auto& item : m_items)
    if (item->IsRayCast(ray.origin, ray.direction)) return item.get();
  return nullptr;
}

void InteractiveData::Enable() {
  Disable();
  // Item and pick result now hold each other, so the items stay alive until Disable clears
  // _oCustom.
  for (const auto& item : m_items) item->m_pickResult->_oCustom = item;
  ObjectSingleton::Inst()->picking().AddPickFunction(bind<&InteractiveData::AddPickResults>(this));
}

void InteractiveData::Disable() {
  for (const auto& item : m_items) item->m_pickResult->_oCustom = {};
  ObjectSingleton::Inst()->picking().RemovePickFunction(bind<&InteractiveData::AddPickResults>(this));
}

void InteractiveData::AddPickResults(PickResultCollection& picked) const {
  if (picked.m_worldType != eWorldType::eTrueWorld) return;
  Spare<std::pair<float, const InteractiveItem*>> hits;
  for (const auto& item : m_items)
    if (const float way = item->Distance(picked.m_rayOrigin, picked.m_rayDirection); way >= 0)
      hits.emplace_back(way, item.get());
  // Of equal weights the first counts, and that is to be the one in front.
  std::ranges::stable_sort(hits, {}, [](const auto& hit) { return hit.first; });
  for (const auto& [way, item] : hits) picked.Add(item->m_pickResult);
}

}  // namespace client
