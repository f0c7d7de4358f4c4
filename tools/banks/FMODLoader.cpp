/*
 * Reads the banks that a project has built into a collection, and gives the game's sound events
 * numbers. LoadAllBanks opens the two master banks and then the others; LoadBank fills each one,
 * and LoadBankEvents enters its events under their names in lower case. ElementSoundData is
 * separate: it takes the names from the running game's collection, not from a project's folder.
 */
#include "tools/banks/FMODLoader.h"

#include "core/LDebug.h"
#include "objects/sound/SoundSingleton.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "tools/banks/FMODBuilder.h"

namespace client {
namespace {

bool LoadBank(BankData& bank, const std::string& name, const std::string& path, bool loadBankByte) {
  if (!loadBankByte && !fileExists(path)) return false;  // only who wants the file itself can't do without
  bank.SetName(name);
  bank.m_data = readFile(path);
  // The name and the bytes have to be set before this call, which takes no arguments. The bytes
  // are dropped only after it.
  bank._CreateBank();
  if (!loadBankByte) bank.m_data.clear();
  return bank.bank() != nullptr;
}

// Those of the last bank of the list.
void LoadBankEvents(BankCollection& collection, const std::shared_ptr<BankData>& bank) {
  for (const std::string& path : bank->bank()->events()) {
    const auto event = std::make_shared<FModEvent>();
    const std::string name = toLower(fileName(path));
    event->m_eventPath = path;
    event->setName(name);
    event->m_data = bank;
    // Relies on the caller having just appended this bank: for the first one the size is 1 and the
    // index 0.
    event->m_dataIndex = int32_t(collection.m_soundDataList.size()) - 1;
    // Only the last part of the path counts, so "ui/Click" and "music/click" are both "click". The
    // first one stays and the later is only reported.
    if (collection.GetEvent(name))
      LDebug::Error("音效重复name:", name);
    else
      collection.m_soundEventMap.set(name, event);
  }
}

void LoadAllBanks(const std::string& folder, BankCollection& collection, bool loadBankByte) {
  const std::vector<std::string> files = listFiles(folder, "*.bank", true);
  // The results of these two are not checked, so without loadBankByte a missing master bank
  // doesn't keep the others from loading.
  LoadBank(collection.m_master_string, kStringsBank, folder + kStringsBank, loadBankByte);
  LoadBank(collection.m_master, kMasterBank, folder + kMasterBank, loadBankByte);
  for (const std::string& file : files) {
    const std::string name = fileName(file);
    const auto bank = std::make_shared<BankData>();
    if (name == kStringsBank || name == kMasterBank) continue;
    // Only the last ending is cut: "Music.Stream.bank" is "Music.Stream" here, while
    // FMODBuilder::GetResName calls it "Music".
    if (!LoadBank(*bank, name.substr(0, name.rfind('.')), file, loadBankByte)) continue;
    collection.m_soundDataList.push_back(bank);
    LoadBankEvents(collection, bank);
  }
}

}  // namespace

std::unique_ptr<BankCollection> FMODLoader::LoadBankCollection(const std::string& platform,
                                                               const std::string& projectPath, bool loadBankByte) try {
  auto collection = std::make_unique<BankCollection>();
  LoadAllBanks(FMODPaths(projectPath, platform).m_bankDir, *collection, loadBankByte);
  return collection;
} catch (const IoError& e) {
  // One IoError gives up the whole collection, including the banks that had loaded before it.
  LDebug::Error(e.what());
  return nullptr;
}

void ElementSoundData::Load(Events& events) {
  const SoundCollection* sounds = SoundSingleton::Inst() ? SoundSingleton::Inst()->Collection() : nullptr;
  // Filled once for each object and then kept, so events that the game learns later don't appear.
  // The counter is shared by all objects: if the first takes 1 to 3, the next begins at 4.
  if (!dic_IDEvent && sounds) {
    dic_IDEvent = std::make_shared<Events::element_type>();
    for (const auto& [name, event] : sounds->m_soundEventMap) dic_IDEvent->emplace(++_handle, name);
  }
  // The caller gets the same map and not a copy, so a change made through one holder shows in all.
  // A map that has entries is left alone.
  if (dic_IDEvent && (!events || events->empty())) events = dic_IDEvent;
}

}  // namespace client
