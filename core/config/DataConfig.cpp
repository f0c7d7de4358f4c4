#include "core/config/DataConfig.h"

#include "core/Classes.h"
#include "core/config/GlobalConfig.h"

namespace client {

void DataConfig::SwitchDynamicResDownLoadUrl() {
  if (++s_nCurUseHttpUrl >= int32_t(GlobalConfigIP::s_vIPAddress.size())) s_nCurUseHttpUrl = 0;
}

void DataConfig::describe(ClassOf<DataConfig>& c) {
  c.name("DataConfig").fn("SwitchDynamicResDownLoadUrl", &SwitchDynamicResDownLoadUrl);
  OPEN_VARIABLES(c, s_bStopPreLoadAnimEvent, s_bStopPreLoadElementCombineRes, s_bStopPreLoadCCEventRes,
                 s_bStopPreLoadFontConfig, s_bStopPreLoadEnv, s_bStopPreLoadSoundConfigRes,
                 s_bStopPreLoadTerrainElementRes, s_DefaultModelID, s_ModelDelayTime, s_HttpsTempfilePath,
                 s_vDynamicResCanStopDownLoad, s_strLocalDynamicResPath, s_nCurUseHttpUrl);
}

}  // namespace client
