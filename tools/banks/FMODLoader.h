// Sounds for tools: the banks that a project has built, and numbers for the game's events.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "objects/sound/studio/BankCollection.h"

namespace client {

struct FMODLoader {
  // Those in folders below too. One that doesn't load is left out. With loadBankByte each also keeps its file. None,
  // and an error, when nothing was built.
  static std::unique_ptr<BankCollection> LoadBankCollection(const std::string& platform, const std::string& projectPath,
                                                            bool loadBankByte);
};

// The game's sound events by numbers, for the lists of an effect's editor. No number is given twice in a run.
class ElementSoundData {
 public:
  using Events = std::shared_ptr<std::map<int32_t, std::string>>;
  // A missing or empty map becomes this one's; nothing happens until the game's sounds are known.
  void Load(Events& events);

 private:
  static inline int32_t _handle = 0;
  Events dic_IDEvent;  // none until it is loaded
};

}  // namespace client
