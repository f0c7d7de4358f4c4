// ContainerDebug: a developers' look at the sizes of lists and maps that live long. They are held weakly: an entry goes
// with its container.
//
//   auto list = ContainerDebug::Inst().NewList<int>("ids");
//   ContainerDebug::Inst().RecordContainerInfo();
//   ContainerDebug::Inst().Lists().find("ids");                      // its size at that moment
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "core/containers/BetterList.h"
#include "platform/base/ordered_map.h"

namespace client {

class ContainerDebug {
 public:
  static ContainerDebug& Inst();
  // Forgets everything; the next Inst() begins anew.
  static void Destroy();

  template <class F>
  std::shared_ptr<BetterList<F>> NewList(const std::string& strDebug) {
    auto list = std::make_shared<BetterList<F>>();
    AddList(list, strDebug);
    return list;
  }
  template <class F, class S>
  std::shared_ptr<OrderedMap<F, S>> NewDic(const std::string& strDebug) {
    auto dic = std::make_shared<OrderedMap<F, S>>();
    AddDictionary(dic, strDebug);
    return dic;
  }
  // An empty name throws Error; one that is taken is logged, and nothing is added.
  template <class F>
  void AddList(const std::shared_ptr<BetterList<F>>& obj, const std::string& strDebug) {
    m_lists.add(obj, strDebug, [](const void* list) { return static_cast<const BetterList<F>*>(list)->Count; });
  }
  template <class Map>
  void AddDictionary(const std::shared_ptr<Map>& obj, const std::string& strDebug) {
    m_dictionaries.add(obj, strDebug, [](const void* dic) { return int32_t(static_cast<const Map*>(dic)->size()); });
  }

  // Counts all containers that still live.
  void RecordContainerInfo();
  // The sizes last recorded, by name.
  const OrderedMap<std::string, int32_t>& Lists() const { return m_lists.counts; }
  const OrderedMap<std::string, int32_t>& Dictionaries() const { return m_dictionaries.counts; }

 private:
  struct Registry {
    struct Entry {
      std::weak_ptr<void> container;
      std::string name;
      int32_t (*size)(const void*);
    };
    std::vector<Entry> entries;
    OrderedMap<std::string, int32_t> counts;
    void add(std::weak_ptr<void> container, const std::string& name, int32_t (*size)(const void*));
    void record();
  };
  Registry m_lists, m_dictionaries;
};

}  // namespace client
