/*
 * Runs AES with the key and start vector fetched from the settings at each call, and an XOR
 * scramble that is its own inverse.
 */
#include "core/streams/CryptoUtils.h"

#include "platform/app/settings.h"
#include "platform/base/crypto.h"
#include "platform/base/error.h"

namespace client {
namespace {

std::string key() { return setting("crypto.aesKey"); }
std::string startVector() { return setting("crypto.aesIV"); }

}  // namespace

std::optional<Bytes> CryptoUtils::EncryptAES(ByteView bytes) { return aesEncrypt(bytes, key(), startVector()); }
std::optional<Bytes> CryptoUtils::DecryptAES(ByteView bytes) { return aesDecrypt(bytes, key(), startVector()); }

void CryptoUtils::EncryptSimple(std::span<uint8_t> bytes) {
  // Must come first: an empty key would make the % below divide by zero.
  if (xorKey.empty()) throw Error("the scramble has no key");
  for (size_t i = 0; i < bytes.size(); i += 2) bytes[i] ^= xorKey[i % xorKey.size()];
}

}  // namespace client
