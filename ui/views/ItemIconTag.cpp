/*
 * Gives scripts an icon's kind and size as they were saved, and works out the highest variable id
 * from the binder on the same object.
 */
#include "ui/views/ItemIconTag.h"

#include <algorithm>

#include "platform/registry/registry.h"
#include "ui/views/PrefabBinder.h"

namespace client {

int32_t ItemIconTag::GetMaxBinderId() const {
  int32_t highest = 0;
  // Once a root has taken the binder's variables this list is empty, and the answer is 0.
  if (const PrefabBinder* binder = object().get<PrefabBinder>())
    for (const std::shared_ptr<PrefabVariable>& variable : binder->Variables)
      if (variable) highest = std::max(highest, variable->Id);
  return highest;
}

void ItemIconTag::describe(ClassOf<ItemIconTag>& c) {
  c.name("CCore.UI.ItemIconTag").base<StreamDataBehaviour>();
  c.save("isBaseItem", &ItemIconTag::isBaseItem).save("size", &ItemIconTag::size);
  c.open("IsBaseItem", &ItemIconTag::IsBaseItem).open("Size", &ItemIconTag::Size);
  c.msg("GetMaxBinderId", &ItemIconTag::GetMaxBinderId);
}

}  // namespace client
