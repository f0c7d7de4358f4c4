/*
 * Reads a bundle by plain positions: the constructor finds where its data begins, and Read undoes
 * the XOR from the position alone, so Seek may go anywhere.
 */
#include "resources/download/ABFileStream.h"

#include "platform/base/text.h"
#include "resources/tables/EncryptResInfo.h"

namespace client {

Bytes ABFileStream::Key() {
  const std::u16string key = toUtf16(EncryptResInfo::s_PackResKey);
  return Bytes(key.begin(), key.end());
}

ABFileStream::ABFileStream(const std::string& path) : m_file(path, FileStream::Read), m_key(Key()) {
  uint8_t head[3] = {};
  // A third byte of 5 gives 3 + 5 = 8: plain position 0 is then byte 8 of the file.
  if (m_file.read(head, sizeof head) == sizeof head && (head[0] == 0xFF || head[1] == 0xFF)) m_begin = 3 + head[2];
  Seek(0);
}

size_t ABFileStream::Read(void* to, size_t size) {
  // Taken before the read moves it. With a key of 4 bytes, position 6 starts at key byte 6 % 4 =
  // 2.
  size_t at = size_t(Position());
  const size_t n = m_file.read(to, size);
  if (!NeedDecode()) return n;
  if (m_key.empty()) throw BadData("the bundle is scrambled, but this build has no key: " + m_file.path());
  auto* bytes = static_cast<uint8_t*>(to);
  for (size_t i = 0; i < n; ++i) bytes[i] ^= m_key[at++ % m_key.size()];
  return n;
}

Bytes ABFileStream::ReadRest() {
  Bytes rest(size_t(std::max<int64_t>(0, Length() - Position())));
  rest.resize(Read(rest.data(), rest.size()));
  return rest;
}

void ABFileStream::SaveTo(const std::string& path) {
  if (fileExists(path)) throw IoError("there is a file already: " + path);
  Seek(0);
  replaceFile(path, ReadRest());
}

}  // namespace client
