// Releases: which release of a world last changed each of its files. Clients that have an older one are sent only what
// changed since.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "core/Platform.h"
#include "platform/base/json.h"

namespace client {

struct Releases {
  struct File {
    std::string sum;
    int32_t version = 0;
  };
  std::map<std::string, File> files;
  int32_t installed = 0, top = 0;  // with the installation, and on the server

  Releases() = default;
  explicit Releases(const Json& stored);
  Json stored() const;

  // Takes the present checksums of all files. Whatever is new, changed or gone makes it a new release.
  void take(const std::map<std::string, std::string>& sums);
};

}  // namespace client
