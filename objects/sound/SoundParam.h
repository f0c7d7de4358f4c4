// SoundParam: the request for a sound. The sound copies what it keeps, so the record may go back to its pool at once.
#pragma once

#include <map>
#include <string>

#include "core/config/Enumerations.h"
#include "core/pools/PoolManager.h"
#include "platform/base/delegate.h"

namespace client {

using OnEngineSoundPlayEnd = Delegate<void(int32_t handle, int32_t useId)>;

struct SoundRequest {
  std::string uResName;  // the event
  int32_t uResId = 0;
  int32_t useID = 0;  // comes back with the end
  float fVolumeOrigin = 1;
  float fFadeIn = 0;  // seconds; the studio's events fade as they were designed
  bool bAutoPlay = true, loop = false;
  bool autoDestroy = false;  // when it ends by itself; else it stays until it is stopped and destroyed
  OnEngineSoundPlayEnd onPlayEnd;
  int32_t spatalBlend = 1;
  eSoundGroup group = eSoundGroup::eSG_Group0;
  std::map<std::string, float> FMODParams;
};

class SoundParam final : public PoolObject, public SoundRequest {
 public:
  static constexpr int32_t kPoolSize = 32;
  SoundParam() : PoolObject(ePoolObjectType::eSoundParam) {}
  void Initialize() override {
    static_cast<SoundRequest&>(*this) = {.autoDestroy = true, .group = eSoundGroup::eSG_Group3};
  }
};

}  // namespace client
