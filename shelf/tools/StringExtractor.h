// Takes named values out of a text that follows a model.
//
//   StringExtractor::Extract("id={-id-};name={-name-}", "id=12;name=abc")      // <id, 12> <name, abc>
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

struct StringExtractNode {
  std::string Name, Value;
  std::string ToString() const { return "<" + Name + ", " + Value + ">"; }
};

struct StringExtractor {
  // None when the source doesn't match, or the model's markers don't pair up. Each placeholder needs some text in front
  // of it; a model without throws BadData.
  static std::optional<std::vector<StringExtractNode>> Extract(std::string_view model, std::string_view source);
};

}  // namespace client
