#include "core/Classes.h"

#include "core/DataConfig.h"
#include "core/EngineQualitySet.h"
#include "core/GlobalConfig.h"
#include "core/RenderConfig.h"

namespace client {

void registerCoreClasses() {
  registerClass<DataConfig>();
  registerClass<EngineQualitySet>();
  registerClass<GlobalConfig>();
  registerClass<RenderConfig>();
}

}  // namespace client
