/*
 * Keeps bytes in memory and reads or writes them, as the constructor's flag decides. m_content
 * views what the stream holds: its own m_byte or, after Over, bytes that belong to somebody else.
 * Reads of a given length go through ReadView, which checks the bounds and moves m_at towards
 * m_end; writes go through put, which works at m_position and then renews the view. Close drops
 * the content and marks the stream closed. The functions at the end turn bytes into UTF-8 text and
 * text into ASCII.
 */
#include "core/KerrowStream.h"

#include <algorithm>

namespace client {

KerrowStream::KerrowStream(Bytes content, bool bRead, std::string_view strEndian)
    : m_open(true), m_bCanRead(bRead), m_bIsUseBigCode(strEndian == s_bigEndian) {
  setContent(std::move(content));
}

// Copies nothing: m_byte stays empty, so the caller must keep the bytes alive as long as the
// stream reads them.
KerrowStream KerrowStream::Over(ByteView content, std::string_view strEndian) {
  KerrowStream in(Bytes(), true, strEndian);
  in.m_content = content;
  in.m_at = content.data();
  in.m_end = content.data() + content.size();
  return in;
}

void KerrowStream::setContent(Bytes content) {
  m_byte = std::move(content);
  m_content = m_byte;
  m_position = 0;
  // A stream for writing has two null pointers, so the count of bytes left to read is 0.
  m_at = m_bCanRead ? m_content.data() : nullptr;
  m_end = m_bCanRead ? m_content.data() + m_content.size() : nullptr;
}

void KerrowStream::swap(KerrowStream& other) noexcept {
  std::swap(m_byte, other.m_byte);
  std::swap(m_content, other.m_content);
  std::swap(m_at, other.m_at);
  std::swap(m_end, other.m_end);
  std::swap(m_position, other.m_position);
  std::swap(m_open, other.m_open);
  std::swap(m_bCanRead, other.m_bCanRead);
  std::swap(m_bIsUseBigCode, other.m_bIsUseBigCode);
  std::swap(m_overrun, other.m_overrun);
}

void KerrowStream::Seek(int32_t iOff) {
  // The end itself is a valid place: with 10 bytes, 10 is accepted, while 11 is ignored and the
  // place stays.
  if (iOff < 0 || size_t(iOff) > m_content.size()) return;
  if (m_bCanRead)
    m_at = m_content.data() + iOff;
  else
    m_position = size_t(iOff);
}

void KerrowStream::Reset() { setContent({}); }

void KerrowStream::Close() {
  setContent({});
  m_open = false;
}

Bytes KerrowStream::PopBuffer() {
  // Equal sizes mean that the stream owns its bytes, which can then be moved out. After Over,
  // m_byte is empty, so a content of 4 bytes is copied.
  Bytes content = m_byte.size() == m_content.size() ? std::move(m_byte) : m_content.copy();
  Close();
  return content;
}

// Reading

void KerrowStream::readRest(void* to) {
  std::copy(m_at, m_end, static_cast<uint8_t*>(to));
  m_at = m_end;
  m_overrun = true;
}

ByteView KerrowStream::ReadView(uint32_t size) {
  if (!openForReading() && size == 0) return {};
  // Compares with what is left instead of moving the pointer first, so a failed read leaves m_at
  // where it was.
  if (size > size_t(m_end - m_at)) throw OutOfRanceError("读取字节超出流限制");
  return ByteView(std::exchange(m_at, m_at + size), size);
}

int32_t KerrowStream::Read(std::span<uint8_t> to, int32_t iLen) {
  if (!to.data()) return -1;
  if (!openForReading() && iLen < 0) return -1;
  if (iLen == 0) return -1;
  // -2 asks for as much as fits: room for 8 with 5 left reads 5.
  if (iLen == -2) iLen = int32_t(std::min(to.size(), size_t(m_end - m_at)));
  return ReadWithLen(to, iLen);
}

int32_t KerrowStream::ReadWithLen(std::span<uint8_t> to, int32_t len) {
  if (!to.data() || int64_t(to.size()) < len) return -1;
  if (!openForReading() && len <= 0) return -1;
  // A negative length is larger than anything left.
  const ByteView bytes = ReadView(uint32_t(len));
  std::copy(bytes.begin(), bytes.end(), to.begin());
  return len;
}

KerrowStream KerrowStream::ReadStream() {
  const int32_t size = ReadInt();
  return KerrowStream(m_open ? ReadView(uint32_t(size)).copy() : Bytes());
}

KerrowStream KerrowStream::ReadBytes() {
  KerrowStream in = ReadStream();
  if (!m_open) in.Close();
  return in;
}

std::string KerrowStream::ReadLine() {
  openForReading();
  return "";
}

// Writing

void KerrowStream::put(ByteView bytes) {
  // Overwrites up to the old end, then appends. With 10 bytes held and position 8, writing 5
  // replaces 2, adds 3 and ends at 13.
  const size_t over = std::min(bytes.size(), m_byte.size() - m_position);
  std::copy_n(bytes.begin(), over, m_byte.begin() + ptrdiff_t(m_position));
  m_byte.insert(m_byte.end(), bytes.begin() + ptrdiff_t(over), bytes.end());
  m_position += bytes.size();
  // The insertion may have moved the storage, so the old view can't be kept.
  m_content = m_byte;
}

void KerrowStream::Write(ByteView bytes) {
  if (openForWriting()) put(bytes);
}

void KerrowStream::WriteWithLen(ByteView bytes, int32_t len) {
  if (!openForWriting()) return;
  if (len < 0 || size_t(len) > bytes.size()) throw OutOfRanceError();
  put(bytes.first(size_t(len)));
}

// The other stream may be this one, so its content is copied before anything is written.
void KerrowStream::CopyTo(const KerrowStream& ls) { Write(ls.m_content.copy()); }

void KerrowStream::WriteBytes(const KerrowStream& ls) {
  // Copied before WriteInt, which would lengthen the content if ls is this very stream.
  const Bytes content = ls.m_content.copy();
  WriteInt(int32_t(content.size()));
  Write(content);
}

void KerrowStream::WriteStream(KerrowStream& ls) {
  if (!openForWriting() || !ls.m_open) return;
  WriteBytes(ls);
  // Leaves the other stream at its end, as if it had been read through.
  if (&ls != this) ls.Seek(int32_t(ls.Length()));
}

// Texts

namespace {

// Reads what old tools wrote: overlong forms, and surrogates as characters of their own.
std::string decodeLenient(ByteView bytes) {
  const auto append = [](std::string& text, uint32_t c) {
    if (c < 0x80) {
      text += char(c);
    } else if (c < 0x800) {
      text += char(0xC0 | c >> 6);
      text += char(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
      text += char(0xE0 | c >> 12);
      text += char(0x80 | (c >> 6 & 0x3F));
      text += char(0x80 | (c & 0x3F));
    } else {
      text += char(0xF0 | c >> 18);
      text += char(0x80 | (c >> 12 & 0x3F));
      text += char(0x80 | (c >> 6 & 0x3F));
      text += char(0x80 | (c & 0x3F));
    }
  };
  constexpr uint32_t kBad = 0xFFFD;
  std::string text;
  text.reserve(bytes.size());
  uint32_t high = 0;  // the first half of a surrogate pair that waits for its second
  for (size_t i = 0; i < bytes.size();) {
    const uint32_t lead = bytes[i++];
    uint32_t c = lead;
    if (lead >= 0xC0) {
      const int more = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : lead < 0xF8 ? 3 : lead < 0xFC ? 4 : 5;
      // Keeps the payload bits of the first byte. E4 B8 AD has two more bytes, so the mask is 0x0F
      // and c goes 4, 0x138, 0x4E2D.
      c = lead & (0x3F >> more);
      // A character cut off by the end of the input becomes a single U+FFFD and ends the loop.
      if (size_t(more) > bytes.size() - i) {
        c = kBad;
        i = bytes.size();
      } else {
        for (int k = 0; k < more; ++k) c = c << 6 | (bytes[i++] & 0x3F);
      }
    }
    // Joins the halves: D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
    if (high && c >= 0xDC00 && c < 0xE000) {
      append(text, 0x10000 + ((high - 0xD800) << 10) + (c - 0xDC00));
      high = 0;
      continue;
    }
    if (high) append(text, kBad);
    high = c >= 0xD800 && c < 0xDC00 ? c : 0;
    if (!high) append(text, (c >= 0xDC00 && c < 0xE000) || c > 0x10FFFF ? kBad : c);
  }
  if (high) append(text, kBad);
  return text;
}

bool isAscii(ByteView bytes) {
  return std::all_of(bytes.begin(), bytes.end(), [](uint8_t b) { return b < 0x80; });
}

}  // namespace

std::string DecodeText(ByteView bytes) { return isAscii(bytes) ? std::string(bytes.text()) : decodeLenient(bytes); }

std::string DecodeAscii(ByteView bytes) {
  std::string text(bytes.text());
  for (char& c : text)
    if (uint8_t(c) >= 0x80) c = '?';
  return text;
}

std::string EncodeAscii(std::string_view text) {
  std::string ascii;
  for (const char c : text) {
    // Continuation bytes add nothing. A character of four bytes gives two marks, so the length is
    // that of the text in UTF-16.
    if (uint8_t(c) < 0x80)
      ascii += c;
    else if (uint8_t(c) >= 0xC0)
      ascii += uint8_t(c) >= 0xF0 ? "??" : "?";
  }
  return ascii;
}

}  // namespace client
