// BlockIO: reads or writes the fields of a scene file, so that every record tells its layout once.
//
//   void BlockPackage::Layout(BlockIO& io) {
//     io(m_id, m_name, m_position);
//     io.list(m_runs, 8, [&](Run& run) { io(run.first, run.last); });   // a run takes 8 bytes or more
//   }
//
// What doesn't fit, into the bytes that are left or into its stored form, throws.
#pragma once

#include <type_traits>
#include <vector>

#include "core/streams/KerrowStream.h"

namespace client {

class BlockIO {
 public:
  static BlockIO Reader(KerrowStream& stream) { return {stream, true}; }
  static BlockIO Writer(KerrowStream& stream) { return {stream, false}; }
  bool reading() const { return m_reading; }
  KerrowStream& stream() const { return m_stream; }

  // Numbers, bools, texts, vectors, turns and colours of four floats.
  template <class... T>
  void operator()(T&... fields) {
    (field(fields), ...);
  }
  // Whole numbers that the file keeps in a smaller type.
  template <class Stored, class... T>
  void as(T&... fields) {
    (narrow<Stored>(fields), ...);
  }
  void packed(Color& color);           // as 0xAARRGGBB
  void box(Vec3& center, Vec3& half);  // as centre and whole size

  // The length of a list whose items take at least that many bytes each.
  template <class Count = int32_t>
  size_t count(size_t length, size_t smallestItem) {
    auto number = int64_t(length);
    narrow<Count>(number);
    Require(number >= 0 && holds(uint64_t(number), smallestItem), "a list is longer than its block");
    return size_t(number);
  }
  // A length, then the items: by a function, by their own Layout, or plain numbers and vectors.
  template <class Count = int32_t, class T, class Each>
  void list(std::vector<T>& items, size_t smallestItem, const Each& each) {
    items.resize(count<Count>(items.size(), smallestItem));
    for (T& item : items) each(item);
  }
  template <class Count = int32_t, class T>
  void list(std::vector<T>& items, size_t smallestItem) {
    list<Count>(items, smallestItem, [this](T& item) { item.Layout(*this); });
  }
  template <class Count = int32_t, class T>
  void list(std::vector<T>& items) {
    array(items, count<Count>(items.size(), sizeof(T)));
  }
  // Plain numbers or vectors whose number is known from elsewhere.
  template <class T>
  void array(std::vector<T>& items, uint64_t length) {
    static_assert(kPlain<T>);
    Require(m_reading ? holds(length, sizeof(T)) : items.size() == length, "a grid has another size than it should");
    items.resize(length);
    bytes(items.data(), items.size() * sizeof(T));
  }
  // Whether that many items of this size can still be read.
  bool holds(uint64_t items, size_t size) const { return !m_reading || items <= m_stream.GetRest() / size; }

  // Throws BadData with this text unless it holds.
  static void Require(bool holds, const char* fault);

 private:
  // Stored as it lies in memory.
  template <class T>
  static constexpr bool kPlain = std::is_standard_layout_v<T> && std::is_trivially_destructible_v<T>;

  BlockIO(KerrowStream& stream, bool reading) : m_stream(stream), m_reading(reading) {}

  template <class T>
  void field(T& value) {
    static_assert(kPlain<T>);
    bytes(&value, sizeof value);
  }
  void field(bool& value);
  void field(std::string& text);
  void field(Quat& turn) { (*this)(turn.x, turn.y, turn.z, turn.w); }
  template <class Stored, class T>
  void narrow(T& value) {
    auto stored = Stored(value);
    Require(m_reading || T(stored) == value, "a number is too large for a scene file");
    field(stored);
    value = T(stored);
  }
  void bytes(void* at, size_t size);

  KerrowStream& m_stream;
  const bool m_reading;
};

}  // namespace client
