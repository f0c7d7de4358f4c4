// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Records.h"
#include "net/ByteSocket.h"
#include "net/ByteSocketManager.h"
#include "net/ByteUtil.h"
#include "net/CSMessagePool.h"
#include "net/CorvaWebRequestDecorator.h"
#include "net/PoolMessageManage.h"
#include "net/PoolTxtData.h"
#include "net/UnpackManager.h"

namespace client {

RECORD_FOR_SCRIPTS(ByteSocket, isMessageCompress, IsConnected, IsCreateThread, F_Close, F_Connect, F_ConnectState,
                   F_Send, setReadMsg)

MANAGER_FOR_SCRIPTS(ByteSocketManager, F_Connect, F_ConnectState, IsConnected, IsCreateThread,
                    ResetWriteProtoStreamBuffer, F_Send, F_Close, GetSocket, setReadMsg, SetSocketLogLevel)

DESCRIBE(ByteUtil) {
  c.name("ByteUtil");
  FOR_SCRIPTS(revertSign32, shiftSign32);
  // Keeps the low eight bits and reads them as signed: 127 stays 127, 200 becomes -56 and 256
  // becomes 0.
  c.fn("byteToSbyte", +[](int32_t n) { return int32_t(int8_t(n)); });
  // Shifts that fill up with zeros.
  c.fn("IntURightMove", +[](int32_t value, uint32_t pos) { return pos < 32 ? int32_t(uint32_t(value) >> pos) : 0; });
  // The cast to unsigned brings in zeros from the left: -1 moved by 60 gives 15, where a signed
  // shift would give -1. C++ leaves a shift by the full width undefined, so 64 and more are
  // answered with 0 here.
  c.fn("LongURightMove", +[](int64_t value, uint32_t pos) { return pos < 64 ? int64_t(uint64_t(value) >> pos) : 0; });
}

DESCRIBE_RECORD(CorvaWebRequestDecorator, void) {
  using M = CorvaWebRequestDecorator;
  c.name("CorvaWebRequestDecorator");
  // mostBytes stays at its default 0, and the lambda doesn't carry over the default values of the
  // other two.
  c.fn("Get", +[](const std::string& url, int32_t tries, int32_t timeout) { return M::Get(url, tries, timeout); });
  FOR_SCRIPTS(Dispose, IsDone, downloadProgress, url);
}

MANAGER_FOR_SCRIPTS(CSMessagePool, F_Unregister, IsCSMessage)

HELPER_FOR_SCRIPTS(PoolMessageManage, MAX_LIST_LEN, IsLuaMessage)

MANAGER_FOR_SCRIPTS(PoolTxtData, SetMessageTxt, UpdateMessage)

HELPER_FOR_SCRIPTS(UnpackManager, MAX_LIST_LEN)

void registerNetHelpers() {
  // Classes described as records go in the first call, the managers, helpers and ByteUtil in the
  // second.
  registerRecords<ByteSocket, CorvaWebRequestDecorator>();
  registerStandIns<ByteSocketManager, ByteUtil, CSMessagePool, PoolMessageManage, PoolTxtData, UnpackManager>();
}

}  // namespace client
