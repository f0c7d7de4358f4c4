// DataBlockFactoryManager: makes blocks by the name or number of their type.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/frame/Singleton.h"
#include "core/streams/DataBlock.h"
#include "platform/base/ordered_map.h"

namespace client {

using CreateBlock = std::function<std::shared_ptr<DataBlock>(int32_t, int32_t)>;

class DataBlockFactoryManager : public SingletonOf<DataBlockFactoryManager> {
 public:
  DataBlockFactoryManager()
      : SingletonOf(false, eSingletonInitDeclare::eDataBlockSingleton, eSingletonDeclare::eDataBlockSingleton) {}
  void InitSingleton() override {}
  void UnInitSingleton() override { UnRegAllEntityFactory(); }

  // The first creator of a name and of a number counts.
  void RegDataBlockFactory(const DBType& type, const CreateBlock& creator) {
    if (m_mapFactory.add(type.Name, creator).second) m_mapString2Enum.set(type.Name, type);
    m_mapIType.add(type.Identity, creator);
  }
  void UnRegDataBlockFactory(const DBType& type) {
    m_mapIType.erase(type.Identity);
    m_mapFactory.erase(type.Name);
  }
  void UnRegAllEntityFactory() {
    m_mapFactory.clear();
    m_mapIType.clear();
    m_mapString2Enum.clear();
  }

  // One that isn't registered throws OutOfRange.
  const CreateBlock& GetFactory(std::string_view name) const { return found(m_mapFactory.find(name)); }
  const CreateBlock& GetFactoryByType(const DBType& type) const { return found(m_mapIType.find(type.Identity)); }
  const OrderedMap<std::string, CreateBlock>& GetAllFactory() const { return m_mapFactory; }
  const OrderedMap<int32_t, CreateBlock>& GetAllIFactory() const { return m_mapIType; }
  // The registered type of that name, or the error type.
  DBType GetTrueEnum(std::string_view name) const { return m_mapString2Enum.get(name); }

 private:
  static const CreateBlock& found(const CreateBlock* creator) {
    if (!creator) throw OutOfRange("no such block is registered");
    return *creator;
  }
  OrderedMap<std::string, CreateBlock> m_mapFactory;
  OrderedMap<int32_t, CreateBlock> m_mapIType;
  OrderedMap<std::string, DBType> m_mapString2Enum;
};

}  // namespace client
