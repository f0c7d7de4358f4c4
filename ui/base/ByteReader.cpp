/*
 * Splits a buffer of bytes into lines and builds pairs or records from them. Each read moves one
 * shared offset forward, so the ways of reading can be mixed and none goes back. Both parsers get
 * their text through ReadLineSkipLines.
 */
#include "ui/base/ByteReader.h"

#include "platform/base/error.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

static std::string withLineFeeds(std::string_view text) { return replaceAll(text, "\\n", "\n"); }

ByteReader ByteReader::Open(const std::string& path) { return ByteReader(readFile(path)); }

std::string ByteReader::ReadLine(ByteView buffer, size_t start, size_t count) {
  // Subtracting avoids the overflow that start + count could have. With 10 bytes, start 8 and
  // count 3 throw, as 3 exceeds 2.
  if (start > buffer.size() || count > buffer.size() - start) throw OutOfRange("a line beyond the end of its buffer");
  return validUtf8({reinterpret_cast<const char*>(buffer.data()) + start, count});
}

std::optional<std::string> ByteReader::ReadLineSkipLines(bool skipEmptyLines) {
  while (skipEmptyLines && canRead() && mBuffer[mOffset] < ' ') ++mOffset;
  if (!canRead()) return std::nullopt;
  const size_t start = mOffset;
  while (canRead() && mBuffer[mOffset] != '\n' && mBuffer[mOffset] != '\r') ++mOffset;
  // The count is taken before the offset steps over the line end. Of a CR LF pair the LF remains,
  // which a skipping read then passes over.
  return ReadLine(mBuffer, start, mOffset++ - start);
}

OrderedMap<std::string, std::string> ByteReader::ReadDictionary() {
  OrderedMap<std::string, std::string> pairs;
  while (const std::optional<std::string> read = ReadALine()) {
    const std::string_view line = *read;
    const size_t sign = line.find('=');
    // Lines without a sign, a key or a value are left out. The first sign divides, so a=b=c gives
    // b=c for a.
    if (line.starts_with("//") || sign == line.npos || sign == 0 || sign + 1 == line.size()) continue;
    pairs.set(trimmed(line.substr(0, sign)), withLineFeeds(trimmed(line.substr(sign + 1))));
  }
  return pairs;
}

const std::vector<std::string>* ByteReader::ReadCSV() {
  mTemp.clear();
  const std::optional<std::string> first = ReadALine();
  if (!first) return nullptr;
  std::string line = withLineFeeds(*first);
  size_t start = 0;  // of the field
  bool quoted = false;
  for (size_t i = 0;;) {
    for (; i < line.size(); ++i) {
      // At the last character this reads the string's closing null, which is neither a quote nor a
      // comma.
      const char next = line[i + 1];
      if (line[i] == ',' && !quoted) {
        mTemp.push_back(line.substr(start, i - start));
        start = i + 1;
      } else if (line[i] != '"') {
        continue;
      } else if (!quoted) {
        quoted = true;
        start = i + 1;
      } else if (next == '"') {
        ++i;
      } else {
        mTemp.push_back(replaceAll(line.substr(start, i - start), "\"\"", "\""));
        if (i + 1 == line.size()) return &mTemp;
        quoted = false;
        // Steps over the comma as well, lest it count as the end of another, empty field.
        if (next == ',') start = ++i + 1;
      }
    }
    if (start >= line.size()) return &mTemp;
    if (!quoted) break;
    // Blank lines count inside quotes, so none are skipped. The scan resumes at the joined line
    // feed, because i keeps its value.
    const std::optional<std::string> more = ReadLineSkipLines(false);
    if (!more) return nullptr;
    line += "\n" + withLineFeeds(*more);
  }
  mTemp.push_back(line.substr(start));
  return &mTemp;
}

}  // namespace client
