/*
 * Packs a folder into an archive in memory and unpacks that once as a bank, so that a damaged
 * sound is found before the caller gets the bytes.
 */
#include "tools/banks/BankFile.h"

#include "platform/base/pack.h"
#include "platform/io/file.h"
#include "platform/media/studio.h"

namespace client {

Bytes BankOfFolder(const std::string& folder) {
  ZipWriter zip;
  // Cutting off the folder and its slash leaves names relative to it, with those of folders below
  // intact.
  for (const std::string& file : listFiles(folder, "*", true))
    zip.add(file.substr(joinPath(folder, "").size()), readFile(file), 0);
  Bytes archive = zip.finish();
  if (!Bank(archive).unpack()) throw BadData("a sound is damaged");
  return archive;
}

}  // namespace client
