/*
 * Gives each file the number of the release that last changed it, by comparing new checksums with
 * those kept from the release before.
 */
#include "demo/pack/Releases.h"

namespace client {

Releases::Releases(const Json& stored)
    : installed(int32_t(stored["installed"].whole())), top(int32_t(stored["top"].whole())) {
  for (const auto& [name, file] : stored["files"].members())
    files[name] = {file["sum"].text(), int32_t(file["version"].whole())};
}

Json Releases::stored() const {
  Json all(Json::Object{});
  for (const auto& [name, file] : files)
    all.set(name, Json(Json::Object{}).set("sum", file.sum).set("version", file.version));
  return Json(Json::Object{}).set("installed", installed).set("top", top).set("files", std::move(all));
}

// With `top` at 4, a changed or new file gets version 5 and the others keep theirs; then `top`
// becomes 5. A file that is gone shows in the differing sizes, or else another is new. Equal sums
// leave `top` alone.
void Releases::take(const std::map<std::string, std::string>& sums) {
  std::map<std::string, File> now;
  bool changed = sums.size() != files.size();
  for (const auto& [name, sum] : sums) {
    const auto before = files.find(name);
    const bool same = before != files.end() && before->second.sum == sum;
    now[name] = {sum, same ? before->second.version : top + 1};
    changed |= !same;
  }
  files = std::move(now);
  top += changed;
}

}  // namespace client
