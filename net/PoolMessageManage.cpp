/*
 * Sorts received messages by id: the program's own go to CSMessagePool, and the others are decoded
 * into a MessagePool for the scripts. Receiving fills that pool under the pool's lock, and the
 * main thread swaps it for an empty one and delivers it without the lock. A message that doesn't
 * fit the layout casts doubt on it, so that PoolTxtData takes the server's next one.
 */
#include "net/PoolMessageManage.h"

#include "core/config/BuildConfig.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "net/CSMessagePool.h"
#include "net/MessageDecoder.h"
#include "net/PoolTxtData.h"
#include "platform/base/log.h"

namespace client {

void PoolMessageManage::read(KerrowStreamQuick& stream, int16_t proId, MessagePool& waiting, const void* connection) {
  if (!IsLuaMessage(proId)) {
    CSMessagePool::Inst().Receive(proId, stream, connection);
    // Scripts may read on where the program stopped.
    const std::lock_guard hold(SocketUtils::readLock);
    SocketUtils::ReadProtoStreamBuffer.ResetBuffer(stream.rest().copy(), stream.Rest());
    return;
  }
  try {
    MessageDecoder(jsonData.get(), waiting, {MAX_LIST_LEN, BuildConfig::UseLongByte}).Read(stream, proId);
  } catch (const std::exception&) {
    PoolTxtData::Inst().Doubt();
    throw;
  }
  // Bytes left over after the last field mean that the layout describes less than the server sent,
  // even though nothing was thrown.
  if (jsonData && stream.Rest() > 0) PoolTxtData::Inst().Doubt();
}

bool PoolMessageManage::IsLuaMessage(int16_t proId) { return !CSMessagePool::Inst().IsCSMessage(proId); }

void PoolMessageManage::DeliverReceived(MessagePool& waiting) {
  static MessagePool taken;  // lasts, because its memory serves again
  {
    const std::lock_guard hold(SocketUtils::poolLock);
    if (waiting.empty()) return;
    // The waiting pool becomes the one that the last delivery emptied, so receiving can go on
    // while the scripts run.
    std::swap(waiting, taken);
  }
  Deliver(taken);
}

void PoolMessageManage::Deliver(MessagePool& pool) {
  try {
    CsCallLuaMgr::ReceiveSocketMessage({.ints = pool.intArr,
                                        .floats = pool.floatArr,
                                        .uints = pool.uintArr,
                                        .longs = pool.longArr,
                                        .text = pool.stringBuffer,
                                        .textPlaces = pool.stringByteDataArr,
                                        .counts = pool.poolTypeDataLength});
  } catch (const std::exception& e) {
    logException("the scripts' messages", e);
  }
  // Needed after a failure too, or the next swap would put old messages back among those that
  // wait.
  pool.Reset();
}

}  // namespace client
