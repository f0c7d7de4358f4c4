/*
 * Wraps OpenSSL for MD5, AES and base64, and makes random ids. Both md5() and md5OfFile() feed an
 * Md5 object, and the two AES functions share aes(), which differs only in its direction flag. Bad
 * input to AES or an unreadable file gives an empty optional, while bad base64 and a system
 * without MD5 or random numbers throw.
 */
#include "platform/base/crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <cstdio>
#include <memory>

#include "platform/base/error.h"
#include "platform/base/text.h"

namespace platform {

static std::string hexDigits(ByteView bytes, HexCase hexCase) {
  const char* digits = hexCase == HexCase::Lower ? "0123456789abcdef" : "0123456789ABCDEF";
  std::string out;
  // The high half comes first: 0x4F becomes "4f".
  for (uint8_t b : bytes) out += {digits[b >> 4], digits[b & 15]};
  return out;
}

static EVP_MD_CTX* md5Context(void* context) { return static_cast<EVP_MD_CTX*>(context); }

Md5::Md5() : context_(EVP_MD_CTX_new()) {
  if (EVP_DigestInit_ex(md5Context(context_), EVP_md5(), nullptr) == 1) return;
  // The destructor doesn't run when a constructor throws, so the context is freed here.
  EVP_MD_CTX_free(md5Context(context_));
  throw Error("this system offers no MD5");
}
Md5::~Md5() { EVP_MD_CTX_free(md5Context(context_)); }
void Md5::add(ByteView bytes) { EVP_DigestUpdate(md5Context(context_), bytes.data(), bytes.size()); }
std::string Md5::finish(HexCase hexCase) {
  uint8_t digest[16];
  EVP_DigestFinal_ex(md5Context(context_), digest, nullptr);
  return hexDigits({digest, sizeof digest}, hexCase);
}

std::string md5(ByteView bytes, HexCase hexCase) {
  Md5 sum;
  sum.add(bytes);
  return sum.finish(hexCase);
}

std::optional<std::string> md5OfFile(const std::string& path, HexCase hexCase) {
  const std::unique_ptr<FILE, int (*)(FILE*)> file(fopen(path.c_str(), "rbe"), &fclose);
  if (!file) return {};
  Md5 sum;
  Bytes buffer(1 << 16);
  while (const size_t count = fread(buffer.data(), 1, buffer.size(), file.get())) sum.add({buffer.data(), count});
  // fread() returns 0 at the end and on an error alike; without this check a file read in part
  // would get a digest.
  if (ferror(file.get())) return {};  // a folder, too
  return sum.finish(hexCase);
}

static std::optional<Bytes> aes(ByteView in, ByteView key, ByteView vector, bool encrypt) {
  // OpenSSL gets no lengths for key and vector and would read 16 bytes of each regardless. It
  // counts in int, and the output may be 16 bytes longer than the input.
  if (key.size() != 16 || vector.size() != 16 || in.size() > INT32_MAX - 16) return {};
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes: 20 become 32, and 16 become 32, too. The surplus is cut off below.
  Bytes out(in.size() + 16);
  int size = 0, rest = 0;
  if (EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, key.data(), vector.data(), encrypt) != 1 ||
      EVP_CipherUpdate(context.get(), out.data(), &size, in.data(), int(in.size())) != 1 ||
      EVP_CipherFinal_ex(context.get(), out.data() + size, &rest) != 1)
    return {};
  out.resize(size_t(size + rest));
  return out;
}

std::optional<Bytes> aesEncrypt(ByteView plain, ByteView key, ByteView vector) { return aes(plain, key, vector, true); }
std::optional<Bytes> aesDecrypt(ByteView packed, ByteView key, ByteView vector) {
  return aes(packed, key, vector, false);
}

std::string toBase64(ByteView bytes) {
  // Four characters for each three bytes begun: 4 bytes give 6 / 3 * 4 = 8, plus the zero that
  // resize() drops again.
  std::string out((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
  out.resize(size_t(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(out.data()), bytes.data(), int(bytes.size()))));
  return out;
}

Bytes fromBase64(std::string_view text) {
  std::string digits(text);
  std::erase_if(digits, isBlank);
  const size_t padding = digits.size() - (digits.find_last_not_of('=') + 1);
  Bytes out(digits.size() / 4 * 3);
  // The library takes "=" anywhere, as a zero, and leaves out what it doesn't know at the end.
  if (digits.size() % 4 != 0 || padding > 2 || digits.find('=') < digits.size() - padding ||
      EVP_DecodeBlock(out.data(), reinterpret_cast<const uint8_t*>(digits.data()), int(digits.size())) !=
          int(out.size()))
    throw BadData("this text is no base64");
  // The library counts each "=" as a zero digit: "TQ==" decodes to 3 bytes, of which 2 are
  // padding, and "M" remains.
  out.resize(out.size() - padding);
  return out;
}

std::string newGuid() {
  uint8_t bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw Error("this system has no random numbers to offer");
  bytes[6] = uint8_t((bytes[6] & 0x0F) | 0x40);  // version 4: random
  bytes[8] = uint8_t((bytes[8] & 0x3F) | 0x80);
  std::string out = hexDigits({bytes, sizeof bytes}, HexCase::Lower);
  // From back to front, so that no dash shifts the places still to come; the groups have 8, 4, 4,
  // 4 and 12 digits.
  for (size_t place : {20, 16, 12, 8}) out.insert(place, 1, '-');
  return out;
}

}  // namespace platform
