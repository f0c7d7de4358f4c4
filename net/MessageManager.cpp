/*
 * Registers for the message that describes all others; when it comes, its content is unpacked and
 * handed to PoolTxtData, and then the scripts log in.
 */
#include "net/MessageManager.h"

#include "core/log/CLog.h"
#include "core/streams/ZipUtils.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "net/CSMessagePool.h"
#include "net/PoolTxtData.h"

namespace client {

MessageManager& MessageManager::Inst() {
  static MessageManager one;
  return one;
}

MessageManager::MessageManager() {
  CSMessagePool::Inst().F_Register<SM_MessageVersion>(SM_MessageVersion::ID,
                                                      bind<&MessageManager::SM_MessageVersionHandler>(this));
}

void MessageManager::SM_MessageVersionHandler(CSMessage& message) {
  const auto& layout = dynamic_cast<SM_MessageVersion&>(message);
  CLog::Info("SM_MessageVersion " + layout.version);
  PoolTxtData::Inst().UpdateMessage(layout.version, ZipUtils::UnCompressByGZip(layout.content));
  // Has to stay last: if unpacking or updating throws, no login is sent.
  CsCallLuaMgr::SendLogin();
}

}  // namespace client
