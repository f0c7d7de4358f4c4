// SourceJson: a JSON source that can tell on which line each of its values stands.
//
//   const SourceJson file(path);
//   if (!file.root["speed"].isNumber()) throw file.wrong(file.root["speed"], "the speed is a number");
#pragma once

#include "demo/pack/Sources.h"
#include "platform/base/json.h"

namespace client {

class SourceJson {
 public:
  // What is no JSON throws SourceError.
  explicit SourceJson(const std::string& file);
  // The value is one within root, not a copy; any other has no line.
  SourceError wrong(const Json& value, const std::string& what) const;

  const std::string file, text;
  const Json root;
};

}  // namespace client
