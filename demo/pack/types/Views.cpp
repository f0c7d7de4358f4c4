// A view, or a font of the interface, which is a view with a UIFont. The source is NAME.view.json, or a folder with
// that file and the materials, clips and pictures that only this view uses. A view also yields the script
// Views/NAME.lua. A folder with NAME.tree.json is an effect, and is packed as it is.
#include "demo/pack/types/Types.h"
#include "demo/pack/views/ViewAssets.h"
#include "demo/pack/views/ViewSource.h"
#include "demo/pack/views/ViewTree.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

Bytes PackBundle(PackJob& job);

Bytes PackView(PackJob& job) {
  NeedPackManagers();
  const std::string& name = job.row.m_OrgName;
  const bool isFolder = folderExists(job.source), isFont = job.row.m_Type == eResType::eUIFont;
  if (!isFont && fileExists(joinPath(job.source, name + ".tree.json"))) return PackBundle(job);
  const std::string file = isFolder ? joinPath(job.source, name + std::string(kViewExtension)) : job.source;
  if (!file.ends_with(kViewExtension) || !fileExists(file))
    throw job.wrong("it must be a .view.json file, or a folder with " + name + ".view.json");

  ZipWriter zip;
  ViewAssets assets(job);
  if (isFolder)
    for (const std::string& own : assets.takeFolder(job.source))
      zip.add(own.substr(joinPath(job.source, "").size()), readFile(own));
  const WrittenJson source = ReadViewSource(job, file);
  if (isFont && !source.find("UIFont")) throw source.wrong("a font needs a \"UIFont\" on its root");
  const ViewTree view = ExpandView(source, name, assets, !isFont);
  zip.add(name + ".tree.json", ByteView(writeJson(view.tree)).copy());
  if (!isFont) job.addScript("Views/" + toLower(name) + ".lua", view.script);
  return FinishBundle(job, zip);
}

}  // namespace client
