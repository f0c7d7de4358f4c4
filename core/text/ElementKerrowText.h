// ElementKerrowText: the stream of the editable text forms: tokens with ";" between them, without names or escapes.
//
//   ElementKerrowText out;
//   out.WriteInt(3);
//   out.WriteBool(true);        // out.Text() is "3;True"
//
//   ElementKerrowText in;
//   in.setText(readText(path));
//   const int32_t count = in.ReadInt();
//
// A token that isn't what is asked for throws BadData, a read behind the last one OutOfRanceError.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"

namespace client {

class ElementKerrowText {
 public:
  // Tokens are kept in chunks of this many, so that a long text never needs one huge block.
  static constexpr int32_t S_LIST_MAX_VALUE = 20000;

  std::string Text() const;
  // Appends the tokens of the text; an empty one drops all that are there.
  void setText(std::string_view text);

  bool ReadAvailable() const { return m_readPos < m_writePos; }
  int32_t GetRest() const { return m_writePos - m_readPos; }

  // A text with ";" in it throws BadData.
  void WriteString(std::string_view token);
  void WriteInt(int32_t value);
  void WriteUInt(uint32_t value);
  void WriteShort(int32_t value) { WriteInt(int16_t(value)); }
  void WriteFloat(float value);
  void WriteBool(bool value);
  void WriteVector2(Vec2 v) { writeFloats({v.x, v.y}); }
  void WriteVector3(Vec3 v) { writeFloats({v.x, v.y, v.z}); }
  void WriteVector4(Vec4 v) { writeFloats({v.x, v.y, v.z, v.w}); }
  void WriteCorvaColor(const Color& c) { writeFloats({c.r, c.g, c.b, c.a}); }

  std::string ReadString();
  int32_t ReadInt();
  uint32_t ReadUInt();
  int16_t ReadShort() { return int16_t(ReadInt()); }
  float ReadFloat();
  bool ReadBool();
  Vec2 ReadVector2() { return {ReadFloat(), ReadFloat()}; }
  Vec3 ReadVector3() { return {ReadFloat(), ReadFloat(), ReadFloat()}; }
  Vec4 ReadVector4() { return {ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat()}; }
  Color ReadCorvaColor() { return {ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat()}; }
  void ReadRefVector2(Vec2& to) { to = ReadVector2(); }
  void ReadRefVector3(Vec3& to) { to = ReadVector3(); }
  void ReadRefVector4(Vec4& to) { to = ReadVector4(); }

  // Lists: their count, then the items. More than 32767 throw OutOfRanceError and write nothing.
  void WriteVectorFloat(std::span<const float> items);
  void WriteVectorInt(std::span<const int32_t> items);
  void WriteVectorVec3(std::span<const Vec3> items);
  std::vector<float> ReadVectorfloat();
  std::vector<int32_t> ReadVectorInt();
  std::vector<Vec3> ReadVectorVec3();

 private:
  void writeFloats(std::initializer_list<float> parts);

  std::vector<std::vector<std::string>> m_texts;
  int32_t m_readPos = 0, m_writePos = 0;
};

}  // namespace client
