// ExtraPackageLoaderController: the scripts download the extra package of resources while the player is in the game.
// Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"

namespace client {

class ExtraPackageLoaderController {
 public:
  static ExtraPackageLoaderController& Instance();

  // There is one that isn't here yet: its version, its size and what is here of it, in KiB. The start-up finds out.
  static inline bool IsExtraPackage = false;
  static inline int32_t res_version = 0, packet_size = 0, curr_down_size = 0;
  // Nothing is left to download.
  bool isDone() const;

  // The callback ids of the scripts; the second one is told the error's text.
  void StartExtraUpdate(int32_t successCallbackID, int32_t resUpdateErrorCallbackID);

 private:
  void OnResUpdateSuccessHandler();
  void OnResUpdateProgressHandler(int32_t type, float progress, int32_t size, float speed);
  void OnResUpdateErrHander(const std::string& error);

  int32_t successID = 0, errorID = 0;
};

}  // namespace client
