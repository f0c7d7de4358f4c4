/*
 * Turns what picking has met into the flat records that scripts read. A fresh pick and the list of
 * the last one both pass through GetPickResultVo, which builds records for interactive items and
 * drop items. The list casts no ray: it reads what an earlier pick has stored.
 */
#include "luabridge/world/PickResultBridge.h"

#include "objects/ObjectSingleton.h"
#include "objects/drops/DPBackground.h"
#include "scene/blocks/TriggerBlocks.h"

namespace client {

PickResultBridge::Ptr PickResultBridge::GetPickResult(Vec3 screenPoint) {
  return GetPickResultVo(ObjectSingleton::Inst()->picking().RayCastPick(eWorldType::eTrueWorld, screenPoint));
}

std::vector<PickResultBridge::Ptr> PickResultBridge::GetPickResultList() {
  std::vector<Ptr> list;
  for (const PickResultPtr& candidate : ObjectSingleton::Inst()->picking().GetPickResultCollection().m_resultList)
    list.push_back(GetPickResultVo(candidate->_oCustom));
  // As long as the collection, since unknown things keep their place as null.
  return list;
}

PickResultBridge::Ptr PickResultBridge::GetPickResultVo(const Value& obj) {
  if (const auto item = obj.shared<InteractiveItem>())
    return std::make_shared<PickResultBridge>(PickResultBridge{
        INTERACTIVEITEM, item->m_pickResult->_EngineHandle, item->m_charPosition, item->m_animationID, item->m_index});
  if (const auto item = obj.shared<DPItem>())
    return std::make_shared<PickResultBridge>(PickResultBridge{DP_ITEM, item->ID(), item->Position()});
  // A record that the owner holds already is handed on shared, not copied.
  return obj.shared<PickResultBridge>();
}

}  // namespace client
