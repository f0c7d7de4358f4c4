// Packs the sources of a world into what a client is installed with and what its content server offers.
//
//   PackWorld("demo/content", "build/demo");
//
// The folder gets:
//   data/assets/     the installation
//   server/          the content server's files, with updates from every release since the installation
//   state.json       releases and their files
//   cache/           every packed file by what it was made from
//
// The content's README tells what its folders hold. Anything wrong in a source throws SourceError, and the folder stays
// as it was.
#pragma once

#include <string>

#include "core/Platform.h"

namespace client {

struct PackResult {
  int32_t resources = 0, scripts = 0;  // releases on the server
  bool released = false;               // one of them is new
  int packed = 0;                      // files that had to be made anew
  bool installed = false;              // so had the installation
};
PackResult PackWorld(const std::string& content, const std::string& output);

}  // namespace client
