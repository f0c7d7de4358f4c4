/*
 * Finds the assets that a view refers to by packing the resources that hold them on the spot and
 * opening the resulting archives, so links are tested against real bundles. takeFolder opens the
 * view's own folder as a bundle and has to run before find, which looks there first, then among
 * the shaders, then in the bundles of other resources. Those are opened by open and kept by
 * resource id until the destructor unloads them all.
 */
#include "demo/pack/views/ViewAssets.h"

#include <algorithm>
#include <regex>

#include "demo/pack/types/Types.h"
#include "demo/pack/views/ViewSource.h"
#include "platform/gfx/material/shader.h"
#include "platform/io/file.h"

namespace client {

// The assets that find has handed out come from these bundles, so they must not be used after this
// object is gone.
ViewAssets::~ViewAssets() {
  if (own_) own_->unload(true);
  for (const auto& [id, bundle] : open_) bundle->unload(true);
}

const std::vector<std::string>& ViewAssets::takeFolder(const std::string& folder) {
  // Catches links into other resources: "@icons:sword" yields icons, while "@sword" has no colon
  // and is passed over.
  static const std::regex foreign(R"("@([^":]+):)");
  for (const std::string& file : listFiles(folder, "*", true)) {
    if (file.ends_with(kViewExtension) || fileName(file) == "bundle.json") continue;
    if (file.ends_with(".tree.json")) throw SourceError(file, 0, "a view's folder holds no further trees");
    files_.push_back(file);
    if (!file.ends_with(".json")) continue;
    const std::string text = readText(file);
    for (std::sregex_iterator link(text.begin(), text.end(), foreign), end; link != end; ++link) {
      const SourceRow* row = rowNamed((*link)[1]);
      const int line = 1 + int(std::count(text.begin(), text.begin() + link->position(), '\n'));
      if (!row) throw SourceError(file, line, "there is no atlas, font or uitex \"" + (*link)[1].str() + "\"");
      job_.need(row->row->m_ResID);
      open(*row, 0);
    }
  }
  // Opened last, when the bundles that its files link to are open already.
  own_ = Bundle::openFolder(folder, job_.row.m_OrgName);
  CheckBundle(*own_, folder);
  return files_;
}

// The bundles of all other types are closed soon after they have loaded.
const SourceRow* ViewAssets::rowNamed(const std::string& name) const {
  for (const eResType type : {eResType::eUIAtlas, eResType::eUIFont, eResType::eFont, eResType::eUITex})
    if (const SourceRow* row = job_.find(type, name)) return row;
  return nullptr;
}

// A bundle enters open_ only at the very end, so a circle of needs isn't stopped by the lookup but
// by the count: nesting grows when packing leads to another open, depth when needs have needs.
Bundle& ViewAssets::open(const SourceRow& row, int depth) {
  if (const Ref<Bundle>* known = open_.find(row.row->m_ResID)) return **known;
  static int nesting = 0;  // of jobs within jobs
  if (nesting + depth > 8) throw SourceError(row.source, 0, "fonts name each other in a circle");
  PackJob other(row, job_);
  Bytes archive;
  {
    // Lowers the count again even when pack throws.
    const struct Level {
      Level() { ++nesting; }
      ~Level() { --nesting; }
    } level;
    archive = FindPackType(row.row->m_Type)->pack(other);
  }
  job_.use(row.source);
  job_.yield.asked.merge(other.yield.asked);
  // What the resource itself needs is opened before its own bundle is.
  for (const SourceRow& one : job_.all)
    if (std::ranges::count(other.yield.needs, one.row->m_ResID)) open(one, depth + 1);
  return *open_.set(row.row->m_ResID, Bundle::open(std::move(archive), row.row->m_OrgName));
}

ViewAssets::Found ViewAssets::find(const WrittenJson& source, const ClassInfo& wanted) {
  // Cuts off the "@", which the caller has made sure of.
  const std::string name = source.text().substr(1), what = wanted.name().substr(wanted.name().rfind('.') + 1);
  if (Object* own = own_ ? own_->load(name, wanted) : nullptr) return {*own, "@" + name};
  if (Object* shader = &wanted == &classOf<Shader>() ? Shader::find(name) : nullptr) return {*shader, "@" + name};
  const size_t colon = name.find(':');
  // Without a colon both parts are the whole name: "@icons" means the asset icons in the resource
  // icons, and the link returned is "@icons:icons".
  const std::string resource = name.substr(0, colon), asset = colon == name.npos ? name : name.substr(colon + 1);
  const SourceRow* row = rowNamed(resource);
  if (!row && job_.find(eResType::eTex, resource))
    throw source.wrong("the picture \"" + resource +
                       "\" must have the type uitex in resources.csv to be used in a view");
  if (!row) throw source.wrong("there is no " + what + " \"" + resource + "\" in resources.csv");
  Object* found = open(*row, 0).load(asset, wanted);
  if (!found)
    throw source.wrong("\"" + name + "\" is no " + what + ": its type is " + ResType::Type2String(row->row->m_Type));
  job_.need(row->row->m_ResID);
  return {*found, "@" + resource + ":" + asset};
}

}  // namespace client
