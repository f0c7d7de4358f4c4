/*
 * Registers the factories that make 2D objects and the managers that load their resources.
 * register2DObjects is the entry; it leaves early when the game is not 2D, so whatever is added
 * after that check exists in 2D games only. The factories come from one template and differ in the
 * class they make, their type, their name and whether they cache. The cache flags of GlobalConfig
 * are read at registration, so a later change of a flag doesn't reach a factory already made.
 */
#include "objects/flat/Factories2D.h"

#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/engine/EffectObject.h"
#include "objects/flat/BallObject2D.h"
#include "objects/flat/EffectObject2D.h"
#include "objects/flat/SpriteObject2D.h"
#include "resources/ResourceSingleton.h"
#include "resources/templates/IEngineGameObjectResource.h"

namespace client {

namespace {

constexpr int32_t kCacheMax = 32;
constexpr float kCacheSeconds = 30;

template <class T>
class Factory2D : public ObjectFactory {
 public:
  Factory2D(eObjectType type, const char* name, bool cached) : ObjectFactory(type, name) {
    setcacheMax(cached ? kCacheMax : 0);
  }

 private:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override {
    // The type is the factory's own and not tied to T, so that one class can be registered under
    // several types.
    return std::make_shared<T>(handle, info, GetFactoryType(), notify);
  }
};

// Hides and stops the effects whose category is switched off or has shown enough in this frame.
class EffectObject2DFactory final : public Factory2D<EffectObject2D> {
 public:
  explicit EffectObject2DFactory(eObjectType type) : Factory2D(type, "eff2d", GlobalConfig::s_CacheEffect) {}

 private:
  // An object that isn't inited yet may update without being checked; CheckROV is asked only from
  // then on.
  bool MayUpdate(ObjectWrapper& object) override { return !object.IsInited() || EffectObjectFactory::CheckROV(object); }
};

class Skeleton2DResource final : public IEngineGameObjectResource {
 public:
  using IEngineGameObjectResource::IEngineGameObjectResource;
};

template <class T>
void addModels(ObjectSingleton& objects, eObjectType type, const char* name) {
  objects.AddObjectFactory(std::make_unique<Factory2D<T>>(type, name, GlobalConfig::s_CacheModel));
}

template <class T>
void addResources(eResType type, const char* word, bool cached) {
  ResourceSingleton::Inst()->RegManager<T>(type, word, cached ? kCacheSeconds : 0);
}

}  // namespace

void register2DObjects(ObjectSingleton& objects) {
  addResources<SpriteResource>(eResType::eSprite, "overridecontroller", GlobalConfig::s_CacheAnimation);
  addModels<SpriteObject2D>(objects, eObjectType::eSpriteObject2D, "sprite2d");
  addModels<BallObject2D>(objects, eObjectType::eBallObject2D, "animation2d");
  addModels<MinDynamicObject2D>(objects, eObjectType::eMinDynamicObject2D, "MinDynamicObject2D");
  if (!GlobalConfig::Is2DGame()) return;
  addResources<Skeleton2DResource>(eResType::eSkeletonModel2D, "smodel2d", GlobalConfig::s_CacheModel);
  addModels<SkeletonObject2D>(objects, eObjectType::eSkeletonObject2D, "skeleton2d");
  // Both types make an EffectObject2D, and each object is told the type of the factory it came
  // from.
  for (const eObjectType type : {eObjectType::eEffectObject, eObjectType::eEffectObject2D})
    objects.AddObjectFactory(std::make_unique<EffectObject2DFactory>(type));
}

}  // namespace client
