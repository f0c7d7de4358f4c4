// ObjectTable: base of the object system's tables, which knows under which number each is found.
#pragma once

#include "core/tables/CsvWrapperManager.h"

namespace client {

template <class T, eAllCSV ID>
class ObjectTable : public CsvWrapper {
 public:
  ObjectTable() { m_bOnlyLoadCsv = false; }
  static std::shared_ptr<CsvWrapper> CreateCSV() { return std::make_shared<T>(); }

  // The game's; an empty one when there is none. Ask for it each time: an update brings another.
  static std::shared_ptr<const T> Table() {
    static const std::shared_ptr<const T> empty = std::make_shared<T>();
    CsvWrapperManager* tables = CsvWrapperManager::Inst();
    const std::shared_ptr<const T> table = tables ? tables->GetOrCreateCsv<T>(ID) : nullptr;
    return table ? table : empty;
  }
};

}  // namespace client
