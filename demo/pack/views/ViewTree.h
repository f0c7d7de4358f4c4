// Turns the short form in which people write views into the object tree that the client reads, and numbers the parts
// that scripts can name. demo/README.md describes the form. Every mistake throws SourceError with its line.
#pragma once

#include "demo/pack/WrittenJson.h"
#include "platform/registry/types.h"

namespace client {

class ViewAssets;

struct ViewTree {
  Json tree;
  std::string script;  // returns the component ids by the parts' names
};
// With `bound` the root gets a binder, whether anything is bound or not.
ViewTree ExpandView(const WrittenJson& root, const std::string& name, ViewAssets& assets, bool bound);

// What a field of this kind takes for the value: for a colour "#RRGGBB" or "#RRGGBBAA" its numbers.
Json PlainFor(const WrittenJson& source, platform::Kind kind);

}  // namespace client
