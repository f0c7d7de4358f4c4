// CryptoUtils: one cipher for data that must not be read, and a scramble that only keeps scripts from being read at a
// glance.
//
// The cipher's key and start vector, 16 characters each, are the settings "crypto.aesKey" and "crypto.aesIV"; whoever
// writes and whoever reads must have the same ones. Without them nothing is ciphered.
#pragma once

#include <optional>
#include <span>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

struct CryptoUtils {
  // AES-128, CBC with padding; nothing on any failure.
  static std::optional<Bytes> EncryptAES(ByteView encryptBytes);
  static std::optional<Bytes> DecryptAES(ByteView decryptBytes);

  // Changes every second byte in place; done twice it gives back the first.
  static void EncryptSimple(std::span<uint8_t> bytes);
  static void DecryptSimple(std::span<uint8_t> bytes) { EncryptSimple(bytes); }
  static inline Bytes xorKey{0x5A, 0xC3};  // packers use the same; at least one byte
};

}  // namespace client
