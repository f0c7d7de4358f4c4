/*
 * Holds spare items in a queue of references that read as null once the item is destroyed. put()
 * adds at the back and take() removes from the front, so order of return is order of reuse.
 * discardItems() also empties the queue before it ends the template's items.
 */
#include "ui/lists/items/ItemPool.h"

#include <unordered_set>

#include "platform/object/transform.h"

namespace client {

void ItemPool::put(MyUIGridItem& item) {
  m_items.emplace_back(&item);
  item.object().setActive(false);
}

MyUIGridItem* ItemPool::take() {
  while (!m_items.empty()) {
    MyUIGridItem* item = m_items.front().get();
    m_items.pop_front();
    if (item) return item;  // scripts may have destroyed one
  }
  return nullptr;
}

TransformList ItemPool::othersBelow(const Transform& parent) const {
  std::unordered_set<const Transform*> pooled;
  for (const Ref<MyUIGridItem>& item : m_items)
    if (item) pooled.insert(&item->transform());
  TransformList others = parent.children();
  std::erase_if(others, [&](const Transform* child) { return pooled.contains(child); });
  return others;
}

void ItemPool::discardItems(Transform& list, ItemTemplate& made) {
  forgetAll();
  // Loops over a copy, since setParent() changes the list's children on the way.
  for (Transform* child : TransformList(list.children())) {
    const auto* item = child->object().get<MyUIGridItem>();
    // make() sets findId, so a child with 0 came from elsewhere and stays.
    if (!item || item->findId == 0) continue;
    child->object().setActive(false);
    child->setParent(nullptr, Transform::Keep::Local);
  }
  made.destroyItems();
}

void ItemPool::clearItems() const {
  for (const Ref<MyUIGridItem>& item : m_items)
    if (item) item->Clear();
}

}  // namespace client
