// WrittenJson: JSON as people write it, with // comments and commas behind the last item. Each value knows where it
// stands, so that a mistake in it can be named by file and line.
//
//   const WrittenJson atlas = WrittenJson::read(path);
//   for (const WrittenJson& border : atlas["borders"].parts)
//     if (!border.value.isNumber()) throw border.wrong(border.key + " needs a number");
#pragma once

#include <string>
#include <vector>

#include "demo/pack/Sources.h"
#include "platform/base/json.h"

namespace client {

struct WrittenJson {
  // Throws SourceError, also for two members of one name.
  static WrittenJson read(const std::string& file);

  std::string key;                 // of a member
  Json value;                      // of a list or an object only the kind
  std::vector<WrittenJson> parts;  // their items or members
  std::string file;
  int line = 0;

  // nullptr, or one that is null, when there is no such member.
  const WrittenJson* find(std::string_view member) const;
  WrittenJson* find(std::string_view member);
  const WrittenJson& operator[](std::string_view member) const;
  // All of it, without the places.
  Json plain() const;
  // Throws unless it is of this kind.
  const WrittenJson& as(Json::Kind kind) const;
  std::string text() const { return as(Json::Kind::Text).value.text(); }

  SourceError wrong(const std::string& what) const { return {file, line, what}; }
};

}  // namespace client
