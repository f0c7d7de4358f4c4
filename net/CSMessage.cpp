/*
 * Sends a message of the program's own and checks what its fields read. F_SendMsg lets the message
 * write itself into the shared buffer and sends that by the main connection. When reading, bean
 * makes the nested message for an id and has it read its fields from the same stream, so nesting
 * is recursion.
 */
#include "net/CSMessage.h"

#include "net/ByteSocketManager.h"
#include "net/CSMessagePool.h"
#include "platform/base/log.h"

namespace client {

bool CSMessage::F_SendMsg() {
  ByteSocketManager* sockets = ByteSocketManager::Inst();
  if (!sockets) return false;
  sockets->ResetWriteProtoStreamBuffer();
  writing();
  return sockets->F_Send(getId(), true);
}

// Every item takes a byte at least.
int32_t CSMessage::readCount() {
  const auto count = readNow<int32_t>();
  // Checked before a list grows: a count of 5 with 3 bytes left throws, while -2 passes and is
  // taken as 0.
  if (count > SocketUtils::ReadProtoStreamBuffer.Rest()) throw OutOfRanceError("列表长度");
  return std::max(count, 0);
}

bool CSMessage::isTooLong(int32_t count, int16_t kind) {
  // 100000 is still accepted, 100001 is not.
  if (count <= 100000) return false;
  logWarning("长度超过限制，两端协议有可能不匹配，消息" + std::to_string(kind) + "被忽略");
  return true;
}

bool CSMessage::isReadable(int16_t id, const char* before, const char* after) {
  // The two ids for "none" count as readable, since bean answers them with nullptr and reads
  // nothing more.
  if (id == SerializerType::MISSING || id == SerializerType::BEAN_NULL || CSMessagePool::Inst().IsCSMessage(id))
    return true;
  logError(before + std::to_string(id) + after);
  return false;
}

std::shared_ptr<CSMessage> CSMessage::bean(int16_t id) {
  if (id == SerializerType::MISSING || id == SerializerType::BEAN_NULL) return nullptr;
  std::shared_ptr<CSMessage> message = CSMessagePool::Inst().F_GetMessage(id);
  // Nobody knows where it ends, so nothing behind it can be read either.
  if (!message) throw BadData("Message" + std::to_string(id) + "没有注册，导致无法读取");
  message->reading();
  return message;
}

}  // namespace client
