// A bundle of the source file, or of all files of the source folder.
#include "demo/pack/types/Types.h"
#include "platform/assets/bundle.h"
#include "platform/assets/importer.h"
#include "platform/base/pack.h"
#include "platform/gfx/texture/texture.h"
#include "platform/io/file.h"

namespace client {

// The last step for both atlases and plain bundles. The id is always the name in the row, even if
// the source's bundle.json has another. The archive is then opened and checked, so one that can't
// be read stops the packing here.
Bytes FinishBundle(const PackJob& job, ZipWriter& files) {
  const std::string ownFile = joinPath(job.source, "bundle.json");
  Json settings = fileExists(ownFile) ? parseJson(readText(ownFile)) : Json();
  files.add("bundle.json", ByteView(writeJson(settings.set("id", job.row.m_OrgName))).copy());
  Bytes archive = files.finish();
  Ref<Bundle> opened = Bundle::open(archive, job.row.m_OrgName);
  if (!opened) throw job.wrong("the bundle can't be opened");
  CheckBundle(*opened, job.source);
  opened->unload(true);
  return archive;
}

Bytes PackBundle(PackJob& job) {
  const ResInfo& row = job.row;
  const std::string& source = job.source;
  ZipWriter zip;
  if (folderExists(source)) {
    // The folder's own bundle.json is left out, since FinishBundle reads it and adds it with the
    // id. Other files keep their paths relative to the folder.
    for (const std::string& file : listFiles(source, "*", true))
      if (file != joinPath(source, "bundle.json")) zip.add(file.substr(joinPath(source, "").size()), readFile(file));
  } else {
    const std::string name = fileName(source);
    const size_t point = name.find('.');
    if (point == name.npos) throw SourceError(source, 0, "the file needs an extension");
    const bool picture = row.m_Type == eResType::eTex || row.m_Type == eResType::eUITex;
    // Starts as the part before the first point, but findImporter gets its address and may move
    // the end. What lies behind it is kept as the extension: hero.png in a row called Icon becomes
    // Icon.png.
    std::string_view stem = std::string_view(name).substr(0, point);
    if (const Importer* importer = findImporter(name, &stem);
        picture && (!importer || importer->makes != &classOf<Texture2D>()))
      throw SourceError(source, 0, "a picture is a .png or .jpg file");
    zip.add(row.m_OrgName + name.substr(stem.size()), readFile(source), 1);
  }
  return FinishBundle(job, zip);
}

}  // namespace client
