#include "core/Classes.h"

#include "core/config/DataConfig.h"
#include "core/config/EngineQualitySet.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"

namespace client {

void registerCoreClasses() {
  registerClass<DataConfig>();
  registerClass<EngineQualitySet>();
  registerClass<GlobalConfig>();
  registerClass<RenderConfig>();
}

}  // namespace client
