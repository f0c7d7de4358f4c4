// PhotoSingleton: the manager of photo stages.
#pragma once

#include "core/frame/Singleton.h"

namespace platform {
class RenderTexture;
}

namespace client {

class PhotoSingleton : public SingletonOf<PhotoSingleton> {
 public:
  PhotoSingleton() : SingletonOf(true, eSingletonInitDeclare::ePhotoSingleton, eSingletonDeclare::ePhotoSingleton) {}

  // What a stage draws into, for a texture widget to show; none unless stages draw into textures.
  virtual RenderTexture* GetTarget(int32_t id) { return nullptr; }

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
