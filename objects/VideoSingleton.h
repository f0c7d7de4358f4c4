// VideoSingleton: the manager of videos.
#pragma once

#include "core/frame/Singleton.h"

namespace client {

// A singleton that only hands its two identifying enum values to the base; starting or stopping it
// does nothing more.
class VideoSingleton : public SingletonOf<VideoSingleton> {
 public:
  VideoSingleton() : SingletonOf(false, eSingletonInitDeclare::eVideoSingleton, eSingletonDeclare::eVideoSingleton) {}

  void InitSingleton() override {}
  void UnInitSingleton() override {}
};

}  // namespace client
