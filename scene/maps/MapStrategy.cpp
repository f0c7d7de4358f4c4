/*
 * Gives the shared part of a map's strategy: the loading progress and the end of the work.
 * Progress is the share of wanted entities that are there, and a map that wants none for many
 * calls gets one check of the player's position.
 */
#include "scene/maps/MapStrategy.h"

#include <algorithm>

#include "core/LDebug.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayMotion.h"
#include "objects/displays/DisplayObjectVx.h"
#include "platform/base/number.h"

namespace client {

void MapStrategy::Destroy() {
  m_released = true;
  m_nLoadedEntity = m_nTotalEntity = 0;
}

float MapStrategy::GetLoadPercent() {
  // With 30 of 40 entities and 5 of 10 extras this gives 35 / 50 = 0.7. The extras count only once
  // there is an entity.
  if (m_nTotalEntity > 0)
    return std::min(1.f, float(m_nLoadedEntity + m_extendLoadedEntity) / float(m_nTotalEntity + m_extendTotalEntity));
  constexpr int32_t m_frameWaiting = 60;
  // The 61st call without entities reports; the counter then stands at 61, so it happens once.
  if (m_frameCount <= m_frameWaiting && m_frameCount++ == m_frameWaiting) reportEmptyView();
  return 0;
}

void MapStrategy::reportEmptyView() const {
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  DisplayObjectVx* player = objects.GetDisplayObject(objects.picking().GetMVPObject());
  if (!player) return LDebug::Error("尝试获取MVP失败");
  const Vec3 at = player->motion().GetMapPos();
  const int32_t w = m_mapcsv->iSize_W, h = m_mapcsv->iSize_H;
  // A player within the map, edges included, explains nothing, so nothing is logged.
  if (at.x >= 0 && at.x <= float(w) && at.z >= 0 && at.z <= float(h)) return;
  LDebug::Error("现在坐px标什么都看不到 请客户端px检查当前地图" + toText(m_mapcsv->nMapID) + "的出生坐标");
  LDebug::Error("大佬 当前MVP坐标为:(" + toText(at.x) + ", " + toText(at.y) + ", " + toText(at.z) +
                ") 地图范围在 w:" + toText(w) + " h:" + toText(h));
}

}  // namespace client
