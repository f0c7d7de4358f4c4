// CSMessage: base of the few messages that the program writes and reads itself; all others belong to the scripts.
//
//   struct CM_ForceTerminal : CSMessage {
//     static constexpr int16_t ID = -1141;
//     int32_t id = 0;
//     int16_t getId() const override { return ID; }
//     void writing() override { write(id); }
//     void reading() override { read(id); }
//   };
//
// How a field looks in the message follows from its type: int32_t is INT, int16_t SHORT, uint8_t BYTE, int64_t LONG,
// bool, float and std::string what they say; std::shared_ptr<M> is a nested message with its id before it, or none.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "net/PoolFirstTypeCC.h"
#include "net/ProtoBridge.h"
#include "platform/base/ordered_map.h"

namespace client {

class CSMessage {
 public:
  virtual ~CSMessage() = default;
  virtual int16_t getId() const { return 0; }
  // The fields in their order.
  virtual void writing() {}
  virtual void reading() {}

  // Writes it and sends it to the game server; false when there is no connection. Main thread.
  bool F_SendMsg();

 protected:
  static void write(int32_t v) { ProtoBridge::WriteInt(v); }
  static void write(int16_t v) { ProtoBridge::WriteShort(v); }
  static void write(uint8_t v) { ProtoBridge::WriteOneByte(v); }
  static void write(bool v) { ProtoBridge::WriteBool(v); }
  static void write(float v) { ProtoBridge::WriteFloat(v); }
  static void write(int64_t v) { ProtoBridge::WriteLong(v); }
  static void write(const std::string& v) { ProtoBridge::WriteBigString(v); }
  static void write(const char* v) { ProtoBridge::WriteBigString(v); }  // or it would be a bool
  template <class M>
  static void write(const std::shared_ptr<M>& v) {
    write(v ? v->getId() : int16_t(SerializerType::MISSING));
    if (v) v->writing();
  }
  static void writeStringAsc(const std::string& v) { ProtoBridge::WriteBigStringAsc(v); }

  // An ARRAY: the count, then the items.
  template <class T>
  static void writeArray(const std::vector<T>& items) {
    write(int32_t(items.size()));
    for (const T& item : items) write(item);
  }
  // A LIST of LONG, or of messages of one kind. An empty one is sent as a missing one.
  template <class T>
  static void writeList(const std::vector<T>& items) {
    if (items.empty()) return write(int16_t(SerializerType::MISSING));
    write(int16_t(SerializerType::ArrayList_JAVA));
    write(int32_t(items.size()));
    write(uint8_t(1));
    if constexpr (std::is_same_v<T, int64_t>) {
      write(int16_t(SerializerType::LONG_JAVA));
      for (const T& item : items) write(item);
    } else {
      const auto missing = int16_t(SerializerType::MISSING);
      write(items.front() ? items.front()->getId() : missing);
      for (const T& item : items) item ? item->writing() : write(missing);
    }
  }
  // A MAP; none is sent as a missing one.
  template <class K, class V>
  static void writeDic(const OrderedMap<K, V>* dic) {
    if (!dic) return write(int16_t(SerializerType::MISSING));
    write(int16_t(SerializerType::HashMap_JAVA));
    write(int32_t(dic->size()));
    if (dic->empty()) return;
    write(uint8_t(3));
    write(kindOf(K()));
    write(kindOf(V()));
    for (const auto& [key, value] : *dic) {
      write(key);
      write(value);
    }
  }

  // Reads throw what makes no sense; the message is then dropped.
  static void read(int32_t& v) { v = ProtoBridge::ReadInt(); }
  static void read(int16_t& v) { need(sizeof v), v = ProtoBridge::ReadShort(); }
  static void read(uint8_t& v) { v = ProtoBridge::ReadOneByte(); }
  static void read(bool& v) { v = ProtoBridge::ReadOneByte() != 0; }
  static void read(float& v) { need(sizeof v), v = ProtoBridge::ReadFloat(); }
  static void read(int64_t& v) { v = ProtoBridge::ReadLong(); }
  static void read(std::string& v) { v = present(ProtoBridge::ReadBigString()); }
  static void readStringAsc(std::string& v) { v = present(ProtoBridge::ReadBigStringAsc()); }
  template <class M>
  static void read(std::shared_ptr<M>& v) {
    v = bean<M>(readNow<int16_t>());
  }
  // An array replaces what was there.
  template <class T>
  static void readArray(std::vector<T>& to) {
    to.clear();
    for (int32_t count = readCount(); count > 0; --count) to.push_back(readNow<T>());
  }
  static void readArray(Bytes& to) { to = SocketUtils::ReadProtoStreamBuffer.ReadBytesNoReverse(readCount()); }
  // An array of messages, added to the list. One that isn't registered is logged and taken to have no fields.
  template <class M>
  static void readMsgTemplateList(std::vector<std::shared_ptr<M>>& to) {
    for (int32_t count = readCount(); count > 0; --count)
      if (const auto id = readNow<int16_t>(); isReadable(id, "Message", "没有注册，导致无法读取"))
        to.push_back(bean<M>(id));
  }
  // Lists and maps add to what is there. False: the list is missing, which is not the same as empty.
  template <class T>
  static bool readList(std::vector<T>& to) {
    if (readNow<int16_t>() == SerializerType::MISSING) return false;
    int32_t count = readCount();
    if (count == 0) return true;
    const bool isOneKind = readNow<uint8_t>() == 1;
    const int16_t kind = isOneKind || !isMessage<T> ? readNow<int16_t>() : int16_t(0);
    for (; count > 0; --count)
      if constexpr (isMessage<T>)
        to.push_back(bean<typename T::element_type>(isOneKind ? kind : readNow<int16_t>()));
      else
        to.push_back(readNow<T>());
    return true;
  }
  template <class K, class V>
  static void readDic(OrderedMap<K, V>& to) {
    constexpr bool byInt = std::is_same_v<K, int32_t>;
    int32_t count = readNow<int16_t>() == SerializerType::MISSING ? 0 : readNow<int32_t>();
    if (count <= 0) return;
    const uint8_t head = readNow<uint8_t>();
    const bool multiKeys = !(head & 1), multiVals = !(head & 2);
    if (!multiKeys) readNow<int16_t>();
    int16_t kind = multiVals ? int16_t(0) : readNow<int16_t>();
    if (byInt && std::is_same_v<V, int32_t> && isTooLong(count, kind)) return;
    need(count);
    for (; count > 0; --count) {
      if (multiKeys) readNow<int16_t>();
      const K key = readNow<K>();
      if (multiVals) kind = readNow<int16_t>();
      if constexpr (!isMessage<V>)
        to.set(key, readNow<V>());
      else if (!byInt || isReadable(kind, "消息", "没注册"))
        to.set(key, bean<typename V::element_type>(kind));
    }
  }

 private:
  template <class T>
  static constexpr bool isMessage = requires(T item) { item->getId(); };
  static int16_t kindOf(int32_t) { return SerializerType::INT; }
  static int16_t kindOf(uint8_t) { return SerializerType::BYTE; }
  static int16_t kindOf(const std::string&) { return SerializerType::STRING_JAVA; }

  template <class T>
  static T readNow() {
    T v{};
    read(v);
    return v;
  }
  static std::string present(std::optional<std::string> text) {
    if (!text) throw OutOfRanceError("字符串长度");
    return std::move(*text);
  }
  static void need(int32_t size) {
    if (SocketUtils::ReadProtoStreamBuffer.Rest() < size) throw OutOfRanceError();
  }
  static int32_t readCount();
  // Both log what is wrong.
  static bool isTooLong(int32_t count, int16_t kind);
  static bool isReadable(int16_t id, const char* before, const char* after);
  // A nested message, read from here on; none for the ids that stand for none.
  static std::shared_ptr<CSMessage> bean(int16_t id);
  template <class M>
  static std::shared_ptr<M> bean(int16_t id) {
    std::shared_ptr<CSMessage> message = bean(id);
    auto typed = std::dynamic_pointer_cast<M>(message);
    if (message && !typed) throw InvalidCast("Message" + std::to_string(id) + " is of another class than expected");
    return typed;
  }
};

}  // namespace client
