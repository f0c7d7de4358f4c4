/*
 * Cuts the model into the fixed texts around its placeholders, then finds these in the source one
 * after the other and takes what lies between them as the values. Both passes shorten their view
 * from the front, so a search starts behind the previous match.
 */
#include "shelf/tools/StringExtractor.h"

#include "core/Platform.h"
#include "platform/base/error.h"

namespace client {

constexpr std::string_view kBegin = "{-", kEnd = "-}";

std::optional<std::vector<StringExtractNode>> StringExtractor::Extract(std::string_view model,
                                                                       std::string_view source) {
  constexpr size_t none = std::string_view::npos;
  std::vector<StringExtractNode> nodes;
  std::vector<std::string_view> pieces;  // the text before each node, and that behind the last
  for (;;) {
    const size_t begin = model.find(kBegin), end = model.find(kEnd);
    if (begin == none && end == none) break;
    // "{-}" ends here too: its closing marker at 1 overlaps the opening one at 0, and the length 1
    // - 0 - 2 below would wrap around.
    if (begin == none || end == none || end < begin + kBegin.size() || model.find(kBegin, begin + 1) < end) return {};
    pieces.push_back(model.substr(0, begin));
    nodes.push_back({std::string(model.substr(begin + kBegin.size(), end - begin - kBegin.size()))});
    model.remove_prefix(end + kEnd.size());
  }
  for (const std::string_view piece : pieces)
    if (piece.empty()) throw BadData("a placeholder has no text in front of it");
  pieces.push_back(model);

  for (size_t i = 0; i < nodes.size(); ++i) {
    const size_t at = source.find(pieces[i]);
    if (at == none) return {};
    source.remove_prefix(at + pieces[i].size());
    // Just the last text can be empty, as the loop above throws for the others; the value then
    // runs to the end of the source.
    const size_t length = pieces[i + 1].empty() ? source.size() : source.find(pieces[i + 1]);
    if (length == none) return {};
    nodes[i].Value = source.substr(0, length);
  }
  return nodes;
}

}  // namespace client
