// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "graphics/LightmapInfo.h"
#include "graphics/RenderObjectVisiableMask.h"

namespace client {

RECORD_FOR_SCRIPTS_OF(LightmapInfo, LeakTracker, Length, m_idx, m_scaleoffset)

RECORD_FOR_SCRIPTS(RenderObjectVisiableData, mCurCount, mMaxCount)

void registerGraphicsRecords() { registerRecords<LightmapInfo, RenderObjectVisiableData>(); }

}  // namespace client
