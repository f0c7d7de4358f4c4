// ItemPool: the items that a list control doesn't need just now. They stay its inactive children, and the one that came
// first is used first.
#pragma once

#include <deque>

#include "ui/lists/ChildLayout.h"
#include "ui/lists/items/ItemTemplate.h"

namespace client {

class ItemPool {
 public:
  // Deactivates it.
  void put(MyUIGridItem& item);
  // Still inactive; nullptr when there is none.
  MyUIGridItem* take();
  size_t size() const { return m_items.size(); }
  // The children that are not in the pool.
  TransformList othersBelow(const Transform& parent) const;
  // Calls each one's Clear.
  void clearItems() const;
  void forgetAll() { m_items.clear(); }
  // Ends all items that the list has of a template. They are destroyed with the frame, but leave the list at once.
  void discardItems(Transform& list, ItemTemplate& made);

 private:
  std::deque<Ref<MyUIGridItem>> m_items;
};

}  // namespace client
