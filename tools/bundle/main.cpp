// Checks bundles before they are shipped: loads every asset and names each wrong class, field and reference.
//
//   tools_bundle login.assetbundle common.assetbundle    // open together, so that they may refer to each other
//   tools_bundle assets/resources                        // a folder of the same files
#include <cstdio>
#include <exception>
#include <utility>
#include <vector>

#include "app/Classes.h"
#include "engine/Classes.h"
#include "platform/assets/bundle.h"
#include "platform/io/file.h"

using namespace platform;

static int run(const std::vector<std::string>& paths) {
  client::registerEngineClasses();
  client::registerAppClasses();
  int faults = 0;
  std::vector<std::pair<std::string, Bundle*>> bundles;
  for (const std::string& path : paths) {
    Bundle* bundle = folderExists(path) ? Bundle::openFolder(path, fileName(path)) : Bundle::open(path);
    if (bundle)
      bundles.emplace_back(path, bundle);
    else
      ++faults;  // the log has said why
  }
  for (const auto& [path, bundle] : bundles)
    for (const std::string& fault : bundle->check()) {
      std::printf("%s: %s\n", path.c_str(), fault.c_str());
      ++faults;
    }
  std::printf("%zu bundles, %d faults\n", bundles.size(), faults);
  return faults ? 1 : 0;
}

int main(int count, char** arguments) {
  if (count < 2) {
    std::fputs("usage: tools_bundle BUNDLE_OR_FOLDER...\n", stderr);
    return 2;
  }
  try {
    return run({arguments + 1, arguments + count});
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 2;
  }
}
