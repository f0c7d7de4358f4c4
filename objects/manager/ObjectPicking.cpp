/*
 * Remembers the player's figure, finds what a screen point hits and aims the main camera. A pick
 * tests the displays of one world against a ray, sorts the hits, offers them to a collection and
 * lets registered functions add theirs; the winner becomes the last result. _LookAndPick moves the
 * camera first and picks afterwards. The figure is known by two handles: that of its display for
 * callers, and that of its engine object for the camera.
 */
#include "objects/manager/ObjectPicking.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "components/picking/PhysicsWorld.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/engine/GameObjectHelper.h"
#include "platform/base/spare.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/object/scene_object.h"
#include "render/RenderSingleton.h"

namespace client {

// --- The player's figure

void ObjectPicking::SetMVPObject(uint32_t uHandle) {
  // Zero is reported but still stored, which leaves no figure to follow.
  if (uHandle == 0) LDebug::Error("MPV 对象不能为空对象");
  const DisplayObjectVx* display = ObjectSingleton::Inst()->GetDisplayObject(uHandle);
  m_uMVPHandle = uHandle;
  m_uMVPOWHandle = display ? display->GetObjectHandle() : 0;
}

void ObjectPicking::OnDisplayDeleted(uint32_t uHandle) {
  if (uHandle == m_uMVPHandle) m_uMVPHandle = m_uMVPOWHandle = 0;
  if (uHandle == m_uLastPickObject) m_uLastPickObject = 0;
}

// --- Picking

// By which figures of 2D games are drawn that are alike in all else.
static int32_t ageOf(const SceneObject& node) {
  const SortingGroup* group = SortingGroup::around(node.transform());
  return group ? group->instanceId() : node.instanceId();
}

void ObjectPicking::_Pick(eWorldType type, Vec3 vPos) {
  const Ray ray = GameObjectHelper::CameraRayDirty(vPos, type);
  m_pickResults.Reset(type, ray);
  // A zero direction counts as no ray: neither displays nor registered functions are asked, and
  // the last result ends up empty.
  if (ray.direction != Vec3()) {
    struct Hit {
      int32_t order;
      float distance;
      int32_t age;
      PickResultPtr result;
    };
    Spare<Hit> hits;
    const bool flat = GlobalConfig::Is2DGame();
    ObjectSingleton::Inst()->displays().Each([&](const DisplayObjectVx& display) {
      const DynamicObject* object = display._GetInnerObject();
      if (!object || display.visibility().worldType() != type || !object->Ray(ray)) return;
      if (!display.visibility().GetDisPlayVisible()) return;
      // The display's handle travels with the result, so that the winner can be named at the end.
      object->GetPickResult()->_Ext1 = display.GetDisplayHandle();
      hits.push_back({flat ? object->GetObjectBaseInfo()->m_nSortingOrder : 0,
                      dot(object->GetMapPos() - ray.origin, ray.direction),
                      flat ? ageOf(*object->GetObject()) : 0, object->GetPickResult()});
    });
    // Of the weightiest the first counts, and that is to be the one in front. Flat ones are drawn in this order.
    std::ranges::stable_sort(hits, [](const Hit& a, const Hit& b) {
      // Higher sorting order comes first, then the nearer one, then the higher instance id. With
      // order 3 at distance 2 and order 5 at distance 10, the latter leads. Outside 2D games order
      // and age are 0, so distance alone decides.
      return std::tie(b.order, a.distance, b.age) < std::tie(a.order, b.distance, a.age);
    });
    for (const Hit& hit : hits) m_pickResults.Add(hit.result);
    s_extendPickResult(m_pickResults);
  }
  const PickResultPtr& best = m_pickResults.m_result;
  m_uLastPickObject = best ? best->_Ext1 : 0;
  m_LastPickResult = best ? best->_oCustom : Value();
}

Value ObjectPicking::RayCastPick(eWorldType type, Vec3 v) {
  Value before = m_LastPickResult;
  _Pick(type, v);
  // Only the value is put back. The last picked handle and the collection afterwards belong to
  // this pick.
  return std::exchange(m_LastPickResult, std::move(before));
}

Value ObjectPicking::ForceRepick(eWorldType type, Vec3 v) {
  _Pick(type, m_vMousePos = v);
  return m_LastPickResult;
}

// --- The camera

void ObjectPicking::_LookAndPick() {
  if (!EnableLookAndPick()) return;
  look();
  if (GlobalConfig::s_bAutoPick) _Pick(eWorldType::eTrueWorld, m_vMousePos);
}

void ObjectPicking::look() {
  const bool flat = GlobalConfig::Is2DGame();
  auto* followed = m_bIsFallow ? ObjectSingleton::Inst()->_GetObject<DynamicObject>(m_uMVPOWHandle, false) : nullptr;
  if (!followed && !flat) return;
  if (followed) m_vLookPos = followed->GetMapPos();
  // The ground plane is x and y in a 2D game, but x and z in a 3D one.
  const Vec2 ground(m_vLookPos.x, flat ? m_vLookPos.y : m_vLookPos.z);
  if (!flat) {
    m_vLookPos.y = PhysicsWorld::TryGetHeight(eWorldType::eTrueWorld, ground.x, ground.y);
    // Past the early return a 3D game always has a followed object. One with a parent or a led
    // pose is not moved here, and an unchanged position is not set again.
    if (!followed->HasParent() && !followed->LedPose() && m_vLookPos != followed->GetPos())
      followed->SetPos(m_vLookPos);
  }

  Vec3 focus = flat ? Vec3(ground, 0) : m_vLookPos;  // without a map nothing limits it
  PhysicsWorld::SetFocus2D(ground.x, ground.y);
  PhysicsWorld::GetFocusLimit(ground.x, ground.y, focus);
  // The limit may shift the focus sideways only; its height remains that of the ground found
  // above.
  if (!flat) focus.y = m_vLookPos.y;
  RenderConfig::Pos2TrueWorld(focus);
  if (RenderSingleton* render = RenderSingleton::Inst()) {
    render->SetLookAtPos(focus);
    render->UpdateMainCameraPos();
  }
}

}  // namespace client
