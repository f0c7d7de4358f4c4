// CutScenesResource: the file of one cut. What the cut shows is loaded by CutScenes.
#pragma once

#include "resources/Resource.h"

namespace client {

class CutSceneData;
class SoundEvent;

class CutScenesResource final : public Resource {
 public:
  using Resource::Resource;
  static void Register();

  // None until it has loaded.
  const std::shared_ptr<CutSceneData>& Data() const { return mCutSceneData; }
  // Holds them ready until the resource ends.
  void PreloadSounds();

  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return mCutSceneData != nullptr; }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override;
  const std::vector<int32_t>* GetNeedResources() override { return nullptr; }

 private:
  std::shared_ptr<CutSceneData> mCutSceneData;
  std::vector<std::weak_ptr<SoundEvent>> m_sounds;  // theirs is the sound configuration
};

}  // namespace client
