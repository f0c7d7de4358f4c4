// Object pools: small records that are made and dropped often are used again instead.
//
//   SoundParam* param = PoolManager::Inst()->New<SoundParam>(ePoolObjectType::eSoundParam);
//   ...
//   PoolManager::Inst()->Delete(param);
//
// A record belongs to whoever took it until it is given back. Main thread only.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "core/Enum.h"
#include "core/LeakTracker.h"
#include "core/frame/Singleton.h"

namespace client {

CLIENT_ENUM(ePoolObjectType, eRenderState = 0, eObjectBaseInfo = 1, eDisplayInfo = 2, eVector3D = 3, eStaticMat = 4,
            eDynamicMat = 5, eBitAny = 6, eBit32 = 7, eBit64 = 8, eBit128 = 9, eLong = 10, eBounds = 11,
            eParticleMinMaxCurve = 12, eParticleInstData = 13, eSaveFileTask = 14, eElementLocation = 15,
            eEventData = 16, eGameObjectOpS = 17, eObjectCacheNode = 18, eUIMergerDrawNode = 19, eSoundParam = 20,
            eThreadWorkItem = 21,
            eOutPoolObject = 64,    // a record that belongs to no pool
            eMaxPoolObject = 256);  // the number of pools; for ClearCache: all of them

struct PoolObjectType {
  // The kinds that files may name; eMaxPoolObject for every other number.
  static ePoolObjectType Uint2Type(uint32_t u);
};

class PoolObject : public LeakTracker {
 public:
  explicit PoolObject(int32_t type = ePoolObjectType::eOutPoolObject, std::optional<std::string> strName = std::nullopt)
      : LeakTracker(std::move(strName)), m_type(type) {}

  int32_t TypeValue() const { return m_type; }
  // Resets a record that is used again. A new one comes fresh from its constructor.
  virtual void Initialize() { throw AbstractMethodError(); }

 private:
  friend class PoolBase;
  int32_t m_type;
  bool m_bKept = false;  // it waits in its pool
};

// The records of one kind that wait for their next use.
class PoolBase {
 public:
  explicit PoolBase(int32_t capacity) : m_MaxPoolSize(size_t(capacity)) { m_vObjectPool.reserve(m_MaxPoolSize); }
  virtual ~PoolBase() { Clear(); }
  PoolBase(const PoolBase&) = delete;
  PoolBase& operator=(const PoolBase&) = delete;

  // The one given back last, initialised, or a new one.
  PoolObject* Create() {
    if (m_vObjectPool.empty()) return _Create();
    PoolObject* obj = m_vObjectPool.back();
    m_vObjectPool.pop_back();
    obj->m_bKept = false;
    obj->Initialize();
    return obj;
  }
  // Keeps it, or ends it when the pool is full. Throws Error for one that was given back already.
  void Delete(PoolObject* obj) {
    if (obj->m_bKept) [[unlikely]]
      throw Error("a pooled record was given back twice");
    if (m_vObjectPool.size() >= m_MaxPoolSize) return end(obj);
    m_vObjectPool.push_back(obj);
    obj->m_bKept = true;
  }
  void Clear();
  int32_t Count() const { return int32_t(m_vObjectPool.size()); }

  static void end(PoolObject* obj);

 protected:
  virtual PoolObject* _Create() = 0;

 private:
  std::vector<PoolObject*> m_vObjectPool;
  const size_t m_MaxPoolSize;
};

// The pool of a record class that can be made without arguments. A quarter of it is made at once.
template <class T>
class Pool final : public PoolBase {
 public:
  explicit Pool(int32_t capacity) : PoolBase(capacity) {
    for (int32_t i = 0; i < capacity / 4; ++i) Delete(new T());
  }

 protected:
  PoolObject* _Create() override { return new T(); }
};

class PoolManager : public SingletonOf<PoolManager> {
 public:
  PoolManager() : SingletonOf(false, eSingletonInitDeclare::ePoolSingleton, eSingletonDeclare::ePoolSingleton) {}
  void InitSingleton() override {}
  void UnInitSingleton() override;

  // Takes the place of an earlier pool of the type, which ends with the records that wait in it.
  void RegObjectPool(int32_t type, std::unique_ptr<PoolBase> pool);
  // None when the type has no pool.
  PoolObject* New(int32_t type) {
    PoolBase* pool = find(type);
    return pool ? pool->Create() : nullptr;
  }
  // As the class that the type's pool was registered with; without a pool a new one.
  template <class T>
  T* New(int32_t type) {
    PoolObject* obj = New(type);
    return obj ? static_cast<T*>(obj) : new T();
  }
  // None is ignored.
  void Delete(PoolObject* obj) {
    if (!obj) return;
    if (PoolBase* pool = find(obj->TypeValue()))
      pool->Delete(obj);
    else
      PoolBase::end(obj);
  }
  void ClearCache(int32_t type);

 private:
  PoolBase* find(int32_t type) const {
    return uint32_t(type) < m_vObjectpools.size() ? m_vObjectpools[size_t(type)].get() : nullptr;
  }
  std::array<std::unique_ptr<PoolBase>, ePoolObjectType::eMaxPoolObject> m_vObjectpools;
};

}  // namespace client
