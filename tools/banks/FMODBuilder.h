// Builds the banks of a sound project, and opens it for editing, with other programs. Both wait for these to end.
//
//   if (FMODBuilder::BuildFMODProject(FMODPlatforms::s_Mobile, "sound/project.json")) ...
//
// The setting "sound.builder" names the program that builds; without it that is tools_banks beside this one.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"

namespace client {

struct FMODPlatforms {
  static constexpr const char *s_Desktop = "Desktop", *s_Mobile = "Mobile";
};

constexpr const char *kMasterBank = "Master Bank.bank", *kStringsBank = "Master Bank.strings.bank";

// What lies where in a project. Folders end with a slash.
struct FMODPaths {
  FMODPaths(const std::string& projectFilePath, const std::string& platform);  // throws BadData for a path as platform
  static std::string _GetFMODStudio();

  std::string m_projectFile, m_projectDir, m_outputDir, m_bankDir, m_eventMetaDir, m_guidFile, m_studioPath;
  std::vector<std::string> m_buildArguments;
};

struct FMODBuilder {
  // Replaces all that was built before. False when the program fails, writes no master bank or takes nine minutes:
  // then the old banks stay.
  static bool BuildFMODProject(const std::string& platform, const std::string& projectPath);
  // The banks that were built, without the master's: "Music" for Music.Stream.bank. The last one comes first.
  static std::vector<std::string> GetResName(const std::string& platform, const std::string& projectPath);
};

// The sound designers' own program, which the setting "sound.studio" names. Both throw IoError when it can't be
// started.
struct FModStudioStart {
  static std::string StudioPath();
  // With the project as its argument.
  static bool _StudioRun(const std::string& studioPath, const std::string& projPath);
  // Without; the desktop opens the project with whatever it has for such files.
  static bool _RegRun(const std::string& studioPath, const std::string& projPath);
};

}  // namespace client
