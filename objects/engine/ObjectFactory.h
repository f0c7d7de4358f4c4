// ObjectFactory: makes, keeps and updates the engine objects of one type, and lets deleted ones sleep, so that the next
// object of the same resource needn't be instantiated.
//
//   class VideoObjectFactory final : public ObjectFactory {
//    public:
//     VideoObjectFactory() : ObjectFactory(eObjectType::eVideoObject, "videoobj") { setcacheMax(0); }
//    protected:
//     ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override {
//       return std::make_shared<VideoObject>(handle, info, GetFactoryType(), notify);
//     }
//   };
//   ObjectSingleton::Inst()->AddObjectFactory(std::make_unique<VideoObjectFactory>());
//
// Only ObjectSingleton calls it. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "objects/engine/ObjectCacheQueue.h"
#include "objects/engine/ObjectWrapper.h"
#include "platform/base/ordered_map.h"

namespace client {

using ObjectPtr = std::shared_ptr<ObjectWrapper>;

class ObjectFactory {
 public:
  ObjectFactory(eObjectType type, std::string typeName) : m_Type(type), m_strType(std::move(typeName)) {}
  virtual ~ObjectFactory() = default;

  eObjectType GetFactoryType() const { return m_Type; }
  const std::string& GetTypeName() const { return m_strType; }

  // --- The living ones

  // A revived or a new one, which takes the record. None when it can't be made; then the record stays the caller's.
  virtual ObjectPtr GetOrCreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle);
  // Tells its listeners, then lets it sleep if that is wished and possible, or else ends it.
  virtual void RemoveObject(uint32_t handle, bool bCache);
  // Objects that are made meanwhile take part from the next pass on. One that throws is logged and the others go on.
  virtual void UpdateObjects(float fTime, float fDTime);
  virtual void LateUpdateObjects(float fTime, float fDTime);
  // By handle, oldest first. During a pass it lacks those just made, and has none for those just removed.
  const OrderedMap<uint32_t, ObjectPtr>& GetObjectMap() const { return m_mapFastFindObject; }

  // --- The sleeping ones

  int32_t GetCacheObjectNums() const { return m_uCurCacheNums; }
  // How many may sleep; twice as many on devices with much memory.
  void setcacheMax(int32_t count);
  void Debug_SetCacheMax(int32_t count) { setcacheMax(count); }
  // Ends them all.
  virtual void ReleaseCache();

 protected:
  // Takes the record unless it answers none. The handle is never 0.
  virtual ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) = 0;
  // False: it is left out of this frame's update.
  virtual bool MayUpdate(ObjectWrapper& object) { return true; }
  virtual ObjectPtr TryGetObjectFromCache(ObjectBaseInfo* info, uint32_t handle, const OnCreated& notify);
  // False when it can't sleep.
  virtual bool PushToPool(const ObjectPtr& object);
  // The two steps of that, for subclasses that hide it otherwise: there is room, or some could be made; it sleeps.
  bool HasRoomFor(int32_t resId) { return m_uCurCacheNums < m_uCacheMax || Reduction(resId); }
  void PutToSleep(const ObjectPtr& object);
  // Ends some of other resources that have slept for long; seldom. False when it ended none.
  bool Reduction(int32_t resId);

 private:
  template <class Step>
  void pass(Step step);

  static constexpr float cReductionFreq = 20000, cReductionTime = 180000;  // milliseconds

  const eObjectType m_Type;
  const std::string m_strType;

  OrderedMap<uint32_t, ObjectPtr> m_mapFastFindObject;
  // What a pass has to put off.
  bool m_inMapLoop = false;
  OrderedMap<uint32_t, ObjectPtr> m_mapFastFindObjectAdd;
  std::vector<std::pair<uint32_t, ObjectPtr>> m_vFastFindObjectDelete;

  OrderedMap<int32_t, ObjectCacheQueue> m_mapCache;  // by resource
  int32_t m_uCacheMax = 60, m_uCurCacheNums = 0, cMaxReductionNum = 1;
  float mLastReductionTime = 0;
};

}  // namespace client
