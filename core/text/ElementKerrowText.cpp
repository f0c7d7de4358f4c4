/*
 * Writes values as text tokens and reads them back in the same order. Every typed write ends in
 * WriteString and every typed read starts from ReadString, so these two alone move the positions
 * and know about the chunks. The text names no types: a reader has to ask for the same sequence
 * that the writer produced. Reading and writing have separate positions, and Text gives all
 * tokens, however many were read.
 */
#include "core/text/ElementKerrowText.h"

#include <optional>

#include "core/Errors.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

template <class T>
T parsed(std::optional<T> value) {
  if (!value) throw BadData("读取文件异常");
  return *value;
}

template <class T>
void writeList(ElementKerrowText& text, std::span<const T> items, void (ElementKerrowText::*write)(T)) {
  // Checked before the count goes out, so that a refused list leaves no half-written tokens. The
  // count passes through int16_t: 40000 would become -25536, which readList takes for an empty
  // list.
  if (items.size() > INT16_MAX) throw OutOfRanceError("列表长度");
  text.WriteShort(int32_t(items.size()));
  // The count is of items, not tokens: one Vec3 gives "1;x;y;z", while the integers 5 and 6 give
  // "2;5;6".
  for (const T& item : items) (text.*write)(item);
}

template <class T>
std::vector<T> readList(ElementKerrowText& text, T (ElementKerrowText::*read)()) {
  std::vector<T> items;
  // A count of 0 or below gives an empty list. One that is larger than the tokens left ends in the
  // OutOfRanceError of ReadString.
  for (int32_t left = text.ReadShort(); left > 0; --left) items.push_back((text.*read)());
  return items;
}

}  // namespace

std::string ElementKerrowText::Text() const {
  std::vector<std::string> chunks;
  // No chunk is ever empty, because WriteString makes one only when it has a token to put in.
  // Joining the chunks with the same sign therefore adds no stray ";".
  for (const std::vector<std::string>& chunk : m_texts) chunks.push_back(join(chunk, ";"));
  return join(chunks, ";");
}

void ElementKerrowText::setText(std::string_view text) {
  if (text.empty())
    *this = {};
  else
    for (const std::string_view token : splitViews(text, ";")) WriteString(token);
}

void ElementKerrowText::WriteString(std::string_view token) {
  if (token.find(';') != token.npos) throw BadData("the text form can't hold a \";\": " + std::string(token));
  // The write position is also the number of tokens. At 0, 20000, 40000 and so on the last chunk
  // is full, or there is none yet, and a new one is begun.
  if (m_writePos++ % S_LIST_MAX_VALUE == 0) m_texts.emplace_back();
  m_texts.back().emplace_back(token);
}

std::string ElementKerrowText::ReadString() {
  if (!ReadAvailable()) throw OutOfRanceError("读取位置");
  // The position moves on before the caller parses the token, so one that fails to parse is used
  // up all the same. Token 20001 is found in chunk 1 at place 1.
  const int32_t at = m_readPos++;
  return m_texts[size_t(at / S_LIST_MAX_VALUE)][size_t(at % S_LIST_MAX_VALUE)];
}

void ElementKerrowText::WriteInt(int32_t value) { WriteString(toText(value)); }
void ElementKerrowText::WriteUInt(uint32_t value) { WriteString(toText(value)); }
void ElementKerrowText::WriteFloat(float value) { WriteString(toText(value)); }
void ElementKerrowText::WriteBool(bool value) { WriteString(toText(value)); }
void ElementKerrowText::writeFloats(std::initializer_list<float> parts) {
  for (const float part : parts) WriteFloat(part);
}

int32_t ElementKerrowText::ReadInt() { return parsed(parseInt32(ReadString())); }
uint32_t ElementKerrowText::ReadUInt() { return parsed(parseUInt32(ReadString())); }
float ElementKerrowText::ReadFloat() { return parsed(parseFloat(ReadString())); }
bool ElementKerrowText::ReadBool() { return parsed(parseBool(ReadString())); }

using Tokens = ElementKerrowText;
void Tokens::WriteVectorFloat(std::span<const float> items) { writeList(*this, items, &Tokens::WriteFloat); }
void Tokens::WriteVectorInt(std::span<const int32_t> items) { writeList(*this, items, &Tokens::WriteInt); }
void Tokens::WriteVectorVec3(std::span<const Vec3> items) { writeList(*this, items, &Tokens::WriteVector3); }
std::vector<float> Tokens::ReadVectorfloat() { return readList(*this, &Tokens::ReadFloat); }
std::vector<int32_t> Tokens::ReadVectorInt() { return readList(*this, &Tokens::ReadInt); }
std::vector<Vec3> Tokens::ReadVectorVec3() { return readList(*this, &Tokens::ReadVector3); }

}  // namespace client
