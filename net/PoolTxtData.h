// PoolTxtData: the layout of the server's messages, kept from one run to the next so that the server's answer is only
// unpacked into files when it has changed. Main thread.
#pragma once

#include <atomic>
#include <string>

#include "core/Platform.h"

namespace client {

class PoolTxtData {
 public:
  static PoolTxtData& Inst();

  // Loads what an earlier run has stored. It comes in force when the server names the same version.
  void InitData();
  // Takes the place of what InitData has loaded.
  void SetMessageTxt(const std::string& str);
  // What the server says: its version, and the layout as JSON. The player hears of a layout that can't be stored.
  void UpdateMessage(const std::string& version, const std::string& content);
  // A message didn't fit the layout in force, so the server's next one counts, whatever its version. Any thread.
  void Doubt();

 private:
  bool DataFunc();  // puts the text in force
  void UpdateLocalMessageVersion(const std::string& version, const std::string& text);

  std::string textStr;
  bool inForce = false;  // the text is
  std::atomic<bool> isWrong = false;
};

}  // namespace client
