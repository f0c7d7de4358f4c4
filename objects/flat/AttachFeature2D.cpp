/*
 * Makes flat parts and riders follow their carrier's main object, sorts them among its parts and
 * hides them until they play. Both kinds go through lead, which links, hides and sorts. Parts then
 * wait in m_vWaitShowObj for Update to show them, while riders get a condition on their
 * visibility. Detaching goes through DettachSpriteObj, which undoes the link and the sorting.
 */
#include "objects/flat/AttachFeature2D.h"

#include "components/GameObjectOption.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/flat/SpriteObject2D.h"

namespace client {

static AnimationObject2D* flat(DynamicObject* object) { return dynamic_cast<AnimationObject2D*>(object); }

// A part that was told its order, or one for each direction, is sorted among those of its carrier. Any other covers
// him, unless it hangs behind him.
static void setRoot(AnimationObject2D& object, bool root, bool isTold = false) {
  GameObjectOption* option = object.GetOption();
  if (!option) return;
  const int32_t order = object.GetObjectBaseInfo()->m_nSortingOrder;
  // An order of 0 in the record counts as not told, so such a part gets its place from the last
  // line here.
  isTold |= order != 0;
  // Only a carried part with an order goes without a group of its own.
  option->UseSortingGroup(root || !isTold);
  option->setIsRoot(root);
  if (order != 0) object.SetSortingOrder(order);
  // By itself it gets 0; as a part, -1 with a local z above 0 and 1 otherwise.
  if (!isTold) option->SetSortingOrder(root ? 0 : object.GetObject()->transform().localPosition().z > 0 ? -1 : 1);
}

bool AttachFeature2D::lead(AnimationObject2D& object, eBoneName bone) {
  // Returns before anything is touched, so a part that can't follow isn't left hidden either.
  if (!flat(m_object)) return false;
  object.SetManager(flat(m_object));
  object.SetVisible(false);
  const bool hasDirections = dynamic_cast<SpriteObject2D*>(&object);
  const std::vector<int32_t>* orders = hasDirections ? m_display->GetSortingOrders(bone) : nullptr;
  // The pointer serves as the flag: any list of orders means that the part was told its place.
  setRoot(object, false, orders);
  object.SetSortingOrders(orders);  // counts more than its own
  return true;
}

void AttachFeature2D::DettachSpriteObj(AnimationObject2D* object) {
  if (!object || object->IsDestroyed()) return;
  object->SetManager(nullptr);
  object->SetSortingOrders(nullptr);
  setRoot(*object, true);
}

// Objects

void AttachFeature2D::OnObjectAttached(AttachInfo& part) {
  AttachFeature::OnObjectAttached(part);
  // Only a part that lead has hidden needs to wait. The list keeps the address of the part, so
  // OnObjectDettached has to take it out again.
  if (auto* object = flat(part.m_obj.get()); object && lead(*object, part.m_bone)) m_vWaitShowObj.push_back(&part);
  m_disyplayobject.OnObjectAttached(part);
}

void AttachFeature2D::OnObjectDettached(AttachInfo& part) {
  DettachSpriteObj(flat(part.m_obj.get()));
  std::erase(m_vWaitShowObj, &part);
}

void AttachFeature2D::Update(float fTime, float fDTime) {
  AttachFeature::Update(fTime, fDTime);
  // A part leaves the list when its object is gone or has begun to play. It then gets the
  // visibility that the part asks for, so one that was hidden on purpose stays hidden.
  std::erase_if(m_vWaitShowObj, [](AttachInfo* part) {
    AnimationObject2D* object = flat(part->m_obj.get());
    if (!object || object->IsDestroyed()) return true;
    if (object->IsPlaying()) object->SetVisible(part->GetVisiable());
    return object->IsPlaying();
  });
}

// Displays

bool AttachFeature2D::isPlaying() const { return !flat(m_object) || flat(m_object)->IsPlaying(); }

void AttachFeature2D::OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) {
  auto* sprite = dynamic_cast<SpriteObject2D*>(child._GetInnerObject());
  // Has to be read before lead, which hides the sprite.
  const bool visible = sprite && sprite->IsVisible();
  if (sprite) child.visibility().SortWithCarrier(true);
  if (sprite && lead(*sprite, info._bone)) {
    // Bound to the child's own feature, so that isPlaying asks about the child's object and not
    // the carrier's.
    child.conditions().AddCondition(bind<&AttachFeature2D::isPlaying>(&child.feature<AttachFeature2D>()));
    if (visible) child.visibility().ResetVisibleCondition();
  }
  child.visibility().FollowLayer(m_disyplayobject.visibility().layer());
  m_disyplayobject.OnDisplayAttached(child, info);
}

void AttachFeature2D::OnDisplayDettached(DisplayObjectVx& child) {
  // Names the same method and the same receiver as OnDisplayAttached did, since that pair is what
  // identifies the condition.
  child.conditions().RemoveCondition(bind<&AttachFeature2D::isPlaying>(child.findFeature<AttachFeature2D>()));
  child.visibility().SortWithCarrier(false);
  DettachSpriteObj(flat(child._GetInnerObject()));
  child.visibility().FollowLayer({});
  m_disyplayobject.OnDisplayDettached(child);
}

}  // namespace client
