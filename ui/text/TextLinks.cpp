/*
 * Finds the link or the word around a character of a text with markup, and can recolour that link.
 * linkAt() and withLinkColored() share findLink(), which yields positions in UTF-16 units, while
 * the results are UTF-8. An index outside the text gives no result.
 */
#include "ui/text/TextLinks.h"

#include "platform/base/text.h"
#include "ui/text/printer/Markup.h"
#include "ui/text/printer/PlumeText.h"

namespace client {
namespace {

constexpr std::u16string_view kOpener = u"[url=", kCloser = u"[/url]";

struct Link {
  size_t address, addressEnd;
  size_t closer;  // npos without one
};

std::optional<Link> findLink(std::u16string_view text, int index) {
  if (index < 0 || size_t(index) + kCloser.size() >= text.size()) return {};
  const size_t opener = text.rfind(kOpener, size_t(index));
  // Without an opener, rfind() gives npos, the search from there gives npos too, and the next
  // check ends it.
  const size_t addressEnd = text.find(']', opener);
  if (addressEnd == text.npos) return {};
  const size_t closer = text.find(kCloser, addressEnd);
  // For an unclosed link closer is npos, which no index exceeds.
  if (size_t(index) > closer) return {};
  return Link{opener + kOpener.size(), addressEnd, closer};
}

}  // namespace

std::optional<std::string> linkAt(std::u16string_view text, int index) {
  const std::optional<Link> link = findLink(text, index);
  if (!link) return {};
  return toUtf8(text.substr(link->address, link->addressEnd - link->address));
}

std::optional<std::string> withLinkColored(std::u16string_view text, int index, const Color& color) {
  const std::optional<Link> link = findLink(text, index);
  if (!link || link->closer == text.npos) return {};
  const size_t begin = link->addressEnd + 1;
  // An inner [-] would end the new colour early, so these go, and so does the first colour tag.
  std::u16string shown = toUtf16(replaceAll(toUtf8(text.substr(begin, link->closer - begin)), "[-]", ""));
  for (size_t i = 0; i < shown.size(); ++i)
    if (const Tag tag = ParseSymbol(shown, i); tag.kind == Tag::Rgb) {
      shown.erase(i, tag.length);
      break;
    }
  return toUtf8(text.substr(0, begin)) + "[" + PlumeText::EncodeColor24(color) + "]" + toUtf8(shown) + "[-]" +
         toUtf8(text.substr(link->closer));
}

std::optional<std::string> wordAt(std::u16string_view text, int index) {
  if (index < 0 || size_t(index) >= text.size()) return {};
  // With no space before the word, npos + 1 wraps to 0. On a space, begin lies past end and there
  // is no word.
  const size_t begin = text.find_last_of(u" \n", size_t(index)) + 1;
  const size_t end = std::min(text.find_first_of(u" \n,.", size_t(index)), text.size());
  if (end <= begin) return {};
  return toUtf8(PlumeText::StripSymbols(text.substr(begin, end - begin)));
}

}  // namespace client
