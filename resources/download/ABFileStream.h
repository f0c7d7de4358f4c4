// ABFileStream: an asset bundle's file, which may be scrambled with the build's key; what it reads is the plain bundle.
//
// A scrambled file: 0xFF, 0xFF, the length of an extra header, that header, and the bundle with each byte XOR the next
// one of the key.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/io/file.h"

namespace client {

class ABFileStream {
 public:
  // Throws IoError.
  explicit ABFileStream(const std::string& path);

  // It is scrambled. Reading throws BadData when the build has no key.
  bool NeedDecode() const { return m_begin > 0; }
  // Of the plain bundle, as are all positions.
  int64_t Length() const { return m_file.size() - m_begin; }
  int64_t Position() const { return m_file.position() - m_begin; }
  void Seek(int64_t position) { m_file.seek(position + m_begin); }
  // Up to that many bytes; fewer only at the end.
  size_t Read(void* to, size_t size);
  // From the position to the end.
  Bytes ReadRest();
  // The plain bundle as a new file. Throws IoError, also when there is one.
  void SaveTo(const std::string& path);

  // EncryptResInfo::s_PackResKey as bytes: the low halves of its UTF-16 units.
  static Bytes Key();

 private:
  FileStream m_file;
  int64_t m_begin = 0;
  const Bytes m_key;
};

}  // namespace client
