// ByteReader: reads UTF-8 text line by line, as "key = value" pairs or as comma-separated records.
//
//   ByteReader reader(bytes);
//   while (const std::vector<std::string>* fields = reader.ReadCSV()) ...
//
// In values and fields the two characters \n stand for a line feed. No content makes it fail.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "platform/base/ordered_map.h"

namespace client {

class ByteReader {
 public:
  explicit ByteReader(Bytes bytes) : mBuffer(std::move(bytes)) {}
  // Throws IoError.
  static ByteReader Open(const std::string& path);

  bool canRead() const { return mOffset < mBuffer.size(); }
  // The text of these bytes; throws OutOfRange when the buffer lacks them.
  static std::string ReadLine(ByteView buffer, size_t start, size_t count);
  // Up to the next CR or LF; none at the end. Skipping passes over all control characters in front of it.
  std::optional<std::string> ReadLineSkipLines(bool skipEmptyLines);
  std::optional<std::string> ReadALine() { return ReadLineSkipLines(true); }

  // All that is left. Lines that begin with // are comments; of equal keys the last counts.
  OrderedMap<std::string, std::string> ReadDictionary();
  // The fields of the next record, until this is called again; nullptr at the end. Quoted fields may hold commas, line
  // ends and doubled quotes.
  const std::vector<std::string>* ReadCSV();

 private:
  Bytes mBuffer;
  size_t mOffset = 0;
  std::vector<std::string> mTemp;
};

}  // namespace client
