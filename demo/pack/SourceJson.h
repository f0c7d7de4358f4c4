// SourceJson: a JSON source as plain Json, that can still tell on which line each of its values stands.
//
//   const SourceJson file(path);
//   if (!file.root["speed"].isNumber()) throw file.wrong(file.root["speed"], "the speed is a number");
#pragma once

#include "demo/pack/WrittenJson.h"

namespace client {

class SourceJson {
 public:
  // What is no JSON throws SourceError.
  explicit SourceJson(const std::string& file);
  // The value is one within root, not a copy; any other has no line.
  SourceError wrong(const Json& value, const std::string& what) const;

  const std::string file;
  const WrittenJson written;
  const Json root;
};

}  // namespace client
