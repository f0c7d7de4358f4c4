/*
 * Moves single values between memory and a block's stream, in the direction that the BlockIO was
 * made for.
 */
#include "scene/blocks/BlockIO.h"

#include "core/math/ColorEx.h"

namespace client {

void BlockIO::Require(bool holds, const char* fault) {
  if (!holds) throw BadData(fault);
}

void BlockIO::bytes(void* at, size_t size) {
  if (size == 0) return;
  if (!m_reading) return m_stream.Write(ByteView(at, size));
  Require(size <= m_stream.GetRest(), "a block ends too early");
  std::memcpy(at, m_stream.ReadView(uint32_t(size)).data(), size);
}

void BlockIO::field(bool& value) {
  uint8_t byte = value;
  field(byte);
  value = byte != 0;
}

void BlockIO::field(std::string& text) {
  if (!m_reading) return m_stream.WriteString(text);
  // The 16-bit length is checked against the bytes left before any text is read; a negative one
  // throws.
  text = m_stream.ReadNumString(uint32_t(count<int16_t>(0, 1)));
}

void BlockIO::packed(Color& color) {
  uint32_t stored = ColorEx::argbFromFloat(color.a, color.r, color.g, color.b);
  field(stored);
  if (m_reading) color = ColorEx::VectorToColor(ColorEx::ToVector(stored));
}

void BlockIO::box(Vec3& center, Vec3& half) {
  // A half size of 1.5 is stored as 3 and comes back as 1.5.
  Vec3 size = half * 2.f;
  (*this)(center, size);
  half = size * 0.5f;
}

}  // namespace client
