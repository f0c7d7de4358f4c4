// VideoResource: a video clip. Each holder gets a copy of its own.
#pragma once

#include "resources/Resource.h"

namespace platform {
class VideoClip;
}

namespace client {

class VideoResource final : public Resource {
 public:
  using Resource::Resource;

  Value InstantiateGameObjectAndCombine(int32_t layer) override;
  void DestroyGameObject(const Value& obj) override;

  bool IsLoadAssetBundle() const override { return true; }
  bool IsLoadBytes() const override;
  // The load has ended; there may be no clip.
  bool IsLoaded() const override { return _bLoaded; }

 protected:
  // The bundle, which has a clip of the resource's name; in development mode the clip itself.
  void SetGameObject(Object* obj) override;
  bool _LoadByCustom() override { return true; }
  void _DestoryRes() override;

 private:
  Ref<VideoClip> _clip;
  bool _bLoaded = false;
};

}  // namespace client
