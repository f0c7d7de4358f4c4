#include "app/config/CodeLoader.h"

#include <algorithm>

#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"
#include "platform/app/paths.h"
#include "platform/app/program.h"
#include "platform/app/settings.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"

namespace client {

bool CodeLoader::Trusts(const std::string& url) {
  constexpr std::string_view plain = "http://";
  if (!url.starts_with(plain)) return url.starts_with("https://");
  const std::string server = url.substr(plain.size(), url.find('/', plain.size()) - plain.size());
  const std::vector<std::string> parts = split(server, ":");
  if (parts.empty() || parts.size() > 2 || (parts.size() == 2 && !parseInt32(parts[1]))) return false;
  const std::vector<std::string> numbers = split(parts[0], ".");
  // With any other number it would be a host's name.
  const auto isByte = [](const std::string& text) { return toText(parseInt32(text).value_or(0) & 255) == text; };
  return parts[0] == "localhost" ||
         (numbers.size() == 4 && numbers[0] == "127" && std::ranges::all_of(numbers, isByte));
}

std::string CodeLoader::LibraryPath() { return joinPath(parentFolder(dataFolder()), "client_library.dll"); }
std::string CodeLoader::MetaDataPath() { return joinPath(dataFolder(), "client_metadata.dat"); }

void startCodeLoader(char** arguments) {
  if (!settingFlag("codeUpdates")) return;
  CodeLoader& loader = codeLoader();
  loader.usePatchFolder = [](const std::string& folder, const std::string&) -> std::string {
    try {
      useReplacement(joinPath(folder, CodeLoader::ProgramName), toText(StartConfig::tarvicVersion));
      return "";
    } catch (const IoError& e) {
      return e.what();
    }
  };
  loader.isPatchComplete = [] { return replacement().starts_with(BuildConfig::PatchFolder()); };
  loader.reset = bind<&dropReplacement>();
  loader.useModule = [](const std::string& path) { useReplacement(path, toText(StartConfig::codeVersion)); };
  runReplacement(arguments);
}

}  // namespace client
