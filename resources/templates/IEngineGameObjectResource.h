// Resources that are object templates: models, effects, 2D figures. Each instance is a scene object of its own, awake,
// with a GameObjectOption; whoever asked for it gives it back by DestroyGameObject.
#pragma once

#include "platform/object/scene_object.h"
#include "resources/loaders/PrefabLoader.h"
#include "resources/templates/MasterCopy.h"

namespace client {

class IEngineGameObjectResource : public Resource {
 public:
  using Resource::Resource;

  bool Compress() const override;
  bool IsLoadBytes() const override { return true; }
  bool IsSupportTimeOutLoad() const override { return true; }
  bool IsLoaded() const override { return m_go != nullptr; }
  // A new instance that still sleeps; none when the template hasn't loaded.
  Value InstantiateGameObject(int32_t layer) override;
  // Counts an instance no more, nor the parts that hang on it and end with it.
  void ReleasePart(const Value& whole);
  void DestroyGameObject(const Value& obj) override;

 protected:
  bool _LoadByCustom() override;
  bool _LoadByCustomByTimeOut(float lastFrameTime, float timeOut) override;
  void _DestoryRes() override;
  void ComBinGameobject1(const Value& obj, int32_t layer) override;
  void UnComBinGameobject1(const Value&) override {}

 private:
  bool proceed(float timeOut);

  std::unique_ptr<PrefabLoader> m_prefabLoader;
  std::unique_ptr<MasterCopy> m_master;
};

}  // namespace client
