// AnimationEventResouce: the one file with all events, their trees and their fades. Loading it fills the tables of
// AnimationEventNode, AnimationEventTree and AnimationEventGroup.
#pragma once

#include "resources/ResourceManager.h"

namespace client {

class AnimationEventResouce final : public Resource {
 public:
  static constexpr int32_t s_Version = 4;
  using Resource::Resource;

  // Replaces the trees, and the events of the same numbers. A damaged file throws, and leaves these as they were.
  static bool LoadFromStream(KerrowStream& stream);
  // Empties all tables.
  static void Clear();
  // The file was missing or damaged, and no good one has come since.
  static bool HasFailed();

  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_bLoaded; }
  void OnLoadFailed() override;

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override;

 private:
  bool m_bLoaded = false;
};

class AnimationEventResourceManager final : public ResourceManager {
 public:
  AnimationEventResourceManager() : ResourceManager(eResType::eAnimEvent, "animevent") { m_fCacheTime = kKeep; }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override {
    return std::make_shared<AnimationEventResouce>(resInfo);
  }
};

}  // namespace client
