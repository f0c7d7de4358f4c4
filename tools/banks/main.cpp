// Builds the banks of a sound project into Build/PLATFORM/ beside it.
//
//   tools_banks -build -export-guids -platforms Desktop demo/soundproject/project.json
//
// The project names folders, from its own: {"master": "master", "banks": ["music", "ui"]}. Each becomes a bank that is
// called like it. -export-guids lists the paths of all events, each with an id, in Build/GUIDs.txt.
#include <cstdio>
#include <exception>

#include "platform/base/crypto.h"
#include "platform/base/json.h"
#include "platform/base/pack.h"
#include "platform/io/file.h"
#include "tools/banks/BankFile.h"
#include "tools/banks/FMODBuilder.h"

using namespace client;

static void build(const FMODPaths& paths, bool exportGuids) {
  const Json project = parseJson(readText(paths.m_projectFile));
  if (!project["master"].isText()) throw BadData(paths.m_projectFile + " names no \"master\"");
  std::vector<std::pair<std::string, Bytes>> banks;
  std::string guids;
  const auto add = [&](const std::string& name, const std::string& source) {
    const std::string folder = paths.m_projectDir + source;
    try {
      banks.emplace_back(name, BankOfFolder(folder));
    } catch (const Error& e) {
      throw BadData("the bank " + folder + " can't be played: " + e.what());
    }
    const Json content = parseJson(readText(joinPath(folder, "bank.json")));
    for (const Json& event : content["events"].items())
      guids += "{" + md5(event["path"].text()) + "} " + event["path"].text() + "\n";
  };
  add(kMasterBank, project["master"].text());
  for (const Json& folder : project["banks"].items()) add(fileName(folder.text()) + ".bank", folder.text());
  // Our banks have their paths themselves, so that of the names is empty.
  ZipWriter strings;
  strings.add("bank.json", ByteView("{}").copy());
  banks.emplace_back(kStringsBank, strings.finish());

  for (const auto& [name, bytes] : banks) replaceFile(paths.m_bankDir + name, bytes, false);
  if (exportGuids) replaceFile(paths.m_guidFile, guids, false);
}

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  const bool exportGuids = std::erase(words, "-export-guids") > 0;
  if (words.size() != 4 || words[0] != "-build" || words[1] != "-platforms") {
    std::fputs("usage: tools_banks -build [-export-guids] -platforms PLATFORM PROJECT\n", stderr);
    return 2;
  }
  try {
    build(FMODPaths(words[3], words[2]), exportGuids);
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
