/*
 * Adds three kinds of things to the layer of the current 2D map and keeps track of them for
 * clearing. Backgrounds are kept in a list that only grows, so their numbers stay valid. Single
 * pieces are owned here and borrow a material from a pool with one entry per texture. Animated
 * objects belong to ObjectSingleton; only their handles are kept, and they are looked up again
 * when they are cleared.
 */
#include "shelf/scene/SceneMergedManager.h"

#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/texture/texture.h"
#include "scene/flat/SceneLayer2D.h"
#include "scene/flat/SceneSingleton2D.h"

namespace client {

SceneMergedManager::SceneMergedManager() {
  if (const SceneSingleton2D* scene = SceneSingleton2D::Inst2D()) m_layer = scene->Layer();
  if (!m_layer) throw NullReference("there is no 2D map");
}

SceneMergedManager::~SceneMergedManager() {
  // The single pieces have to go before the materials that they draw with.
  ClearAll();
  for (const auto& [texture, material] : m_singlePool) destroyNow(material);
}

void SceneMergedManager::Update() {
  for (const auto& one : m_backgrounds) one->Update();
}

void SceneMergedManager::ClearAll() {
  ClearMergedObject();
  ClearSingleObject();
  ClearDynamicObject();
}

// Backgrounds

int32_t SceneMergedManager::CreateNewBackground(float width, float height,
                                                std::shared_ptr<const SceneMergedObjectFactory> factory) {
  if (m_backgrounds.size() == s_backgroundMax) throw OutOfRange("there are too many backgrounds");
  m_backgrounds.push_back(std::make_unique<SceneMergedBackground>(width, height, std::move(factory)));
  m_layer->SetParent(*m_backgrounds.back()->node(), eSortingLayer::eDefault);
  return BackgroundCount() - 1;
}

SceneMergedBackground& SceneMergedManager::background(int32_t index) const {
  // The cast makes a negative number huge, so this one check covers both ends.
  if (size_t(index) >= m_backgrounds.size()) throw OutOfRange("there is no such background");
  return *m_backgrounds[size_t(index)];
}

void SceneMergedManager::ClearMergedObject() {
  for (const auto& one : m_backgrounds) one->Clear();
}

// Single pieces

SceneSingleObject& SceneMergedManager::CreateSingleObject(Texture& texture, const Rect& sourceRect) {
  // For a new texture this adds an empty entry, and the reference lets the lines below fill it in
  // place.
  Ref<Material>& material = m_singlePool[texture.instanceId()];
  if (!material) {
    material = SceneMergedObjectFactory().CreateBaseMaterial();
    material->setMainTexture(&texture);
    material->setName(texture.name());
  }
  auto quad = std::make_unique<SceneSingleObject>(texture, *material, sourceRect);
  m_layer->SetOther(*quad->InnerObject());
  // DestroySingleObject asks the piece for this same id to find its entry.
  const int32_t id = quad->InstanceID();
  return *(m_singleMap[id] = std::move(quad));
}

// Animated objects

ObjectWrapper* SceneMergedManager::CreateDynamicObject(const ObjectBaseInfo& info) {
  if (info.m_uResID == 0) return nullptr;
  // The type is changed below, so a clone keeps the caller's record as it was.
  ObjectBaseInfo* copy = info.Clone();
  copy->m_eObjectType = eObjectType::eSceneObject2D;
  // The layer is captured by value, so the callback keeps it alive even if this manager ends
  // first.
  const auto _OnModelLoaded = [layer = m_layer](EngineObject& made, uint32_t, const Value&) {
    layer->SetParent(static_cast<ObjectWrapper&>(made));
  };
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  ObjectWrapper* object = objects._GetObject(objects._CreateBaseObject(_OnModelLoaded, copy), info.m_bStatic);
  // A failure is logged and not recorded, and the caller gets null.
  object ? AddDynamicObject(*object) : LDebug::Error("CreateEntity Fail");
  return object;
}

void SceneMergedManager::AddDynamicObject(const ObjectWrapper& object) {
  // The flag is kept because _GetObject needs it along with the handle.
  m_dynamicMap[object.GetObjectHandle()] = object.IsStaticObject();
}

void SceneMergedManager::DestroyDynamicObject(ObjectWrapper* object) {
  if (!object) return;
  // The handle is read before the object is deleted.
  m_dynamicMap.erase(object->GetObjectHandle());
  SceneLayer2D::DeleteObject(*object);
}

void SceneMergedManager::ClearDynamicObject() {
  // The map is emptied into a temporary first, because DestroyDynamicObject erases from the member
  // and would otherwise break this loop. Handles without an object give null, which it ignores.
  for (const auto& [handle, isStatic] : std::exchange(m_dynamicMap, {}))
    if (ObjectSingleton* objects = ObjectSingleton::Inst()) DestroyDynamicObject(objects->_GetObject(handle, isStatic));
}

}  // namespace client
