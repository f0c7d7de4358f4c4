/*
 * Reads the JSON of a view and replaces each "use" by the file it names, changed by the node's own
 * members. resolve walks the nodes and loads the files, merge lays the changes over them, and
 * mergeChildren pairs children by name.
 */
#include "demo/pack/views/ViewSource.h"

#include <algorithm>

namespace client {

namespace {

using JsonKind = Json::Kind;

void merge(WrittenJson& base, WrittenJson changes);

void mergeChildren(WrittenJson& base, WrittenJson changes) {
  // Only inherited children can be matched, so two new ones of the same name both stay. The end is
  // worked out anew for each child, since push_back may move the list.
  const size_t inherited = base.parts.size();
  for (WrittenJson& child : changes.parts) {
    const auto end = base.parts.begin() + ptrdiff_t(inherited);
    const auto same = std::find_if(base.parts.begin(), end, [&](const WrittenJson& one) {
      return child.find("name") && one["name"].value == child["name"].value;
    });
    same == end ? base.parts.push_back(std::move(child)) : merge(*same, std::move(child));
  }
}

// null takes a member away.
void merge(WrittenJson& base, WrittenJson changes) {
  for (WrittenJson& member : changes.parts) {
    WrittenJson* old = base.find(member.key);
    if (!old)
      base.parts.push_back(std::move(member));
    else if (member.value.isNull())
      base.parts.erase(base.parts.begin() + (old - base.parts.data()));
    else if (member.key == "children")
      mergeChildren(*old, std::move(member));
    else if (old->value.isObject() && member.value.isObject())
      merge(*old, std::move(member));
    else
      *old = std::move(member);
  }
  // Errors about the merged node then point to the place that uses the file, not into the file.
  base.file = changes.file;
  base.line = changes.line;
}

// within holds the files on the way down to this node. It is a copy, so siblings may use the same
// file, but a file can't lead back to itself.
void resolve(PackJob& job, WrittenJson& node, std::vector<std::string> within) {
  node.as(JsonKind::Object);
  if (WrittenJson* children = node.find("children")) {
    children->as(JsonKind::Array);
    for (WrittenJson& child : children->parts) resolve(job, child, within);
  }
  const WrittenJson* use = node.find("use");
  if (!use) return;
  const std::string name = "views/" + use->text() + std::string(kViewExtension), file = job.content.find(name);
  if (file.empty()) throw use->wrong("there is no file " + name);
  if (std::ranges::count(within, file)) throw use->wrong(name + " uses itself");
  within.push_back(file);
  WrittenJson base = WrittenJson::read(job.use(file));
  resolve(job, base, within);
  // "use" has to go before the merge, or it would end up in the finished node.
  node.parts.erase(node.parts.begin() + (use - node.parts.data()));
  merge(base, std::move(node));
  node = std::move(base);
}

}  // namespace

WrittenJson ReadViewSource(PackJob& job, const std::string& file) {
  WrittenJson root = WrittenJson::read(file);
  resolve(job, root, {file});
  return root;
}

}  // namespace client
