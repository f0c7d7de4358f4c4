#include "tools/banks/BankFile.h"

#include "platform/base/pack.h"
#include "platform/io/file.h"
#include "platform/media/studio.h"

namespace client {

std::optional<Bytes> BankOfFolder(const std::string& folder) {
  ZipWriter zip;
  for (const std::string& file : listFiles(folder, "*", true))
    zip.add(file.substr(joinPath(folder, "").size()), readFile(file), 0);
  Bytes archive = zip.finish();
  studio::System system;
  studio::Bank bank;
  studio::System::create(system);
  system.initialize(1, 0);
  const bool loads =
      system.loadBankMemory(archive, bank) == studio::Result::Ok && bank.loadSampleData() == studio::Result::Ok;
  system.release();
  if (!loads) return {};
  return archive;
}

}  // namespace client
