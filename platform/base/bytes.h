// Raw bytes: `Bytes` owns them, `ByteView` lets a function take bytes and text alike.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

using Bytes = std::vector<uint8_t>;

// Whoever passes one keeps the bytes alive until the call returns.
class ByteView : public std::span<const uint8_t> {
 public:
  ByteView() = default;
  ByteView(const void* data, size_t size) : span(static_cast<const uint8_t*>(data), size) {}
  ByteView(std::span<const uint8_t> bytes) : span(bytes) {}
  ByteView(const Bytes& bytes) : span(bytes) {}
  ByteView(std::string_view text) : ByteView(text.data(), text.size()) {}
  ByteView(const std::string& text) : ByteView(text.data(), text.size()) {}
  ByteView(const char* text) : ByteView(std::string_view(text)) {}

  std::string_view text() const { return {reinterpret_cast<const char*>(data()), size()}; }
  Bytes copy() const { return Bytes(begin(), end()); }
};

}  // namespace platform
