/*
 * Steps s_nCurUseHttpUrl round GlobalConfigIP's address list, and opens that index and the other
 * static settings to scripts by name.
 */
#include "core/DataConfig.h"

#include "core/GlobalConfig.h"
#include "platform/registry/registry.h"

namespace client {

void DataConfig::SwitchDynamicResDownLoadUrl() {
  // With three addresses the index runs 0, 1, 2, 0. With an empty list 1 >= 0 holds, so it falls
  // straight back to 0.
  if (++s_nCurUseHttpUrl >= int32_t(GlobalConfigIP::s_vIPAddress.size())) s_nCurUseHttpUrl = 0;
}

void DataConfig::describe(ClassOf<DataConfig>& c) {
  c.name("DataConfig").fn("SwitchDynamicResDownLoadUrl", &SwitchDynamicResDownLoadUrl);
#define OPEN(variable) c.var(#variable, &variable);
  OPEN(s_bStopPreLoadAnimEvent)
  OPEN(s_bStopPreLoadElementCombineRes)
  OPEN(s_bStopPreLoadCCEventRes) OPEN(s_bStopPreLoadFontConfig) OPEN(s_bStopPreLoadEnv)
      OPEN(s_bStopPreLoadSoundConfigRes) OPEN(s_bStopPreLoadTerrainElementRes) OPEN(s_DefaultModelID)
          OPEN(s_ModelDelayTime) OPEN(s_HttpsTempfilePath) OPEN(s_vDynamicResCanStopDownLoad)
              OPEN(s_strLocalDynamicResPath) OPEN(s_nCurUseHttpUrl)
#undef OPEN
}

}  // namespace client
