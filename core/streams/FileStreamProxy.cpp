/*
 * Reads a file through a buffer of 4096 bytes and writes straight to it. The file's position runs
 * ahead by what is still unread in m_ahead, so seeking, emptying and writing first call dropAhead
 * to bring it back.
 */
#include "core/streams/FileStreamProxy.h"

namespace client {

// The file's own position is behind what was read ahead; here it comes back to ours.
void FileStreamProxy::dropAhead() {
  // Must precede the clear, because GetOffset subtracts the unread bytes: position 4096 with 10
  // taken gives 4096 - 4086 = 10.
  if (!m_ahead.empty()) m_byte.seek(GetOffset());
  m_ahead.clear();
  m_aheadAt = 0;
}

void FileStreamProxy::Seek(int64_t offset) {
  if (offset < 0 || offset > Length() || IsInvalild()) return;
  dropAhead();
  m_byte.seek(offset);
}

void FileStreamProxy::Reset() {
  if (IsInvalild()) return;
  dropAhead();
  m_byte.resize(0);
}

void FileStreamProxy::Close() { m_byte.close(); }

size_t FileStreamProxy::read(std::span<uint8_t> to) {
  constexpr size_t kAhead = 4096;
  size_t done = 0;
  while (done < to.size()) {
    if (m_aheadAt == m_ahead.size()) {
      m_aheadAt = 0;
      // The buffer is used up here, so a large rest can go directly into the target without bytes
      // getting out of order.
      if (to.size() - done >= kAhead) {
        m_ahead.clear();
        return done + m_byte.read(to.data() + done, to.size() - done);
      }
      m_ahead.resize(kAhead);
      m_ahead.resize(m_byte.read(m_ahead.data(), kAhead));
      if (m_ahead.empty()) break;
    }
    const size_t n = std::min(to.size() - done, m_ahead.size() - m_aheadAt);
    std::copy_n(m_ahead.begin() + ptrdiff_t(m_aheadAt), n, to.begin() + ptrdiff_t(done));
    m_aheadAt += n;
    done += n;
  }
  return done;
}

void FileStreamProxy::get(std::span<uint8_t> to) {
  if (int64_t(to.size()) > GetRest()) throw OutOfRanceError("读取字节超出流限制");
  read(to);
}

ByteView FileStreamProxy::take(uint32_t size, Bytes& scratch) {
  if (IsInvalild()) return {};
  if (int64_t(size) > GetRest()) throw OutOfRanceError("读取字节超出流限制");
  scratch.resize(size);
  get(scratch);
  return scratch;
}

void FileStreamProxy::put(ByteView bytes) {
  dropAhead();
  m_byte.write(bytes);
}

}  // namespace client
