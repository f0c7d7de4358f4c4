// Digests, a block cipher, bytes as text and unique names.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"

namespace platform {

enum class HexCase { Lower, Upper };

// 32 hexadecimal digits.
std::string md5(ByteView bytes, HexCase hexCase = HexCase::Lower);
// Nothing when the file cannot be read.
std::optional<std::string> md5OfFile(const std::string& path, HexCase hexCase = HexCase::Lower);

// For data that comes in pieces.
class Md5 {
 public:
  Md5();
  ~Md5();
  Md5(const Md5&) = delete;
  Md5& operator=(const Md5&) = delete;
  void add(ByteView bytes);
  std::string finish(HexCase hexCase = HexCase::Lower);  // once

 private:
  void* context_;
};

// AES-128 in CBC mode with PKCS#7 padding; key and start vector have 16 bytes each. Nothing on any failure.
std::optional<Bytes> aesEncrypt(ByteView plain, ByteView key, ByteView vector);
std::optional<Bytes> aesDecrypt(ByteView packed, ByteView key, ByteView vector);

// The usual alphabet, with "=" at the end.
std::string toBase64(ByteView bytes);
// Blanks and line ends are skipped; throws BadData for anything else that is no base64.
Bytes fromBase64(std::string_view text);

// A new random id: "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string newGuid();

}  // namespace platform
