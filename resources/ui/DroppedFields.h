// DroppedFields: stored views also name fields that are only worked out while they are shown. These names are accepted,
// and their values are read and dropped.
//
//   void UIWidget::describe(ClassOf<UIWidget>& c) {
//     dropFields(c, {"panelIndex", "mMergerIndex"});
#pragma once

#include "platform/registry/registry.h"

namespace client {

template <class T>
void dropFields(ClassOf<T>& c, std::initializer_list<const char*> names) {
  for (const char* name : names) c.mark("dropped", name);
}

inline bool dropsField(const ClassInfo& type, std::string_view name) {
  const ClassInfo* at = &type;
  while (at && !at->hasMark("dropped", name)) at = at->base();
  return at != nullptr;
}

}  // namespace client
