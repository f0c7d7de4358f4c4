// PhotoSingleton: the manager of photo stages.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

class PhotoSingleton : public SingletonOf<PhotoSingleton> {
 public:
  PhotoSingleton() : SingletonOf(true, eSingletonInitDeclare::ePhotoSingleton, eSingletonDeclare::ePhotoSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
