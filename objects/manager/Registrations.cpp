// A line each.
#include "objects/manager/Registrations.h"

#include "components/GAMEOBJECTOPTIONS.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/ConcomitantEffectData.h"
#include "objects/animation/ModelObject.h"
#include "objects/animation/UseEventData.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/engine/EffectObject.h"
#include "objects/engine/TemplateResources.h"
#include "objects/flat/Factories2D.h"
#include "objects/floating/FloatStringResource.h"
#include "objects/sound/SoundObject.h"
#include "objects/tables/CutSceneCsv.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "objects/tables/FeatureCsv.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "objects/tables/Scene2DCsv.h"
#include "objects/tables/VirtualPointCsv.h"
#include "objects/video/VideoObject.h"
#include "resources/ResourceSingleton.h"

namespace client {

// T has to bring its own kPoolSize. Nothing but the calls below ties a type to its enum value, so
// a wrong pair would still compile.
template <class T>
static void addPool(ePoolObjectType type) {
  PoolManager::Inst()->RegObjectPool(type, std::make_unique<Pool<T>>(T::kPoolSize));
}

static void addPools() {
  addPool<ObjectBaseInfo>(ePoolObjectType::eObjectBaseInfo);
  addPool<GAMEOBJECTOPTIONS>(ePoolObjectType::eGameObjectOpS);
  addPool<DisplayObjectInfo>(ePoolObjectType::eDisplayInfo);
  addPool<UseEventData>(ePoolObjectType::eEventData);
}

// The creating functions are handed over, not called, so no table is made by these lines
// themselves. Each key goes with one name and one function.
static void addTables(CsvWrapperManager& tables) {
  tables.AddCSVCreate(eAllCSV::eDisplay, "displayconfig", DisplayConfigCsv::CreateCSV);
  tables.AddCSVCreate(eAllCSV::eObjectAnimationResID, "objectanimationresid", ObjectAnimationResidCsv::CreateCSV);
  tables.AddCSVCreate(eAllCSV::eVirtualPoint, "virtualpoint", VirtualPointCsv::CreateCSV);
  tables.AddCSVCreate(eAllCSV::eFeatureInfo, "featureinfo", FeatureCsv::CreateCSV);
  tables.AddCSVCreate(eAllCSV::eCutSceneInfo, "cutsceneinfo", CutSceneCsv::CreateCSV);
  tables.AddCSVCreate(eAllCSV::eScene2DInfo, "scene2dinfo", Scene2DCsv::CreateCSV);
}

static void addResources() {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  // These three have manager classes of their own, while models and effects below share the
  // templated form and differ in resource type, name and one number.
  resources.RegManager(eResType::eAnimEvent, std::make_unique<AnimationEventResourceManager>());
  resources.RegManager(eResType::eConcomitant, std::make_unique<ConcomitantResourceManager>());
  resources.RegManager(eResType::eFloatString, std::make_unique<FloatStringResourceManager>());
  // The switch is read just once, here: on passes 30, off passes 0. Changing it after the start
  // doesn't alter what was passed.
  resources.RegManager<ModelResource>(eResType::eModel, "model", GlobalConfig::s_CacheModel ? 30 : 0);
  resources.RegManager<EffectResource>(eResType::eEffect, "effect", GlobalConfig::s_CacheEffect ? 30 : 0);
}

static void addFactories(ObjectSingleton& objects) {
  objects.AddObjectFactory(std::make_unique<ModelObjectFactory>());
  objects.AddObjectFactory(std::make_unique<SoundObjectFactory>());
  objects.AddObjectFactory(std::make_unique<VideoObjectFactory>());
  // A 2D game gets no effect factory from here. The kind of game must therefore be settled before
  // registration.
  if (!GlobalConfig::Is2DGame()) objects.AddObjectFactory(std::make_unique<EffectObjectFactory>());
}

// Needs the pool and resource singletons to exist already, and in engine mode 0 the table manager
// too, since their instances are used straight away. GlobalConfig has to be filled in beforehand
// as well.
void registerObjectSystem(ObjectSingleton& objects) {
  addPools();
  // In any other engine mode these tables are left out, while pools, resources and factories are
  // still added.
  if (GlobalConfig::s_EngineMode == 0) addTables(*CsvWrapperManager::Inst());
  addResources();
  addFactories(objects);
  // Called for every kind of game, not just for 2D ones.
  register2DObjects(objects);
}

}  // namespace client
