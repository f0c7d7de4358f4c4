/*
 * Runs other programs to build a sound project's banks or to open it for editing. FMODPaths
 * derives the places and the builder's arguments from the project file and the platform, and both
 * building and listing start from it. BuildFMODProject moves the earlier output aside, has
 * runBuilder wait for the program, and then keeps either the new folder or the old one.
 */
#include "tools/banks/FMODBuilder.h"

#include <filesystem>

#include "core/LDebug.h"
#include "platform/app/settings.h"
#include "platform/app/time.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/process.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/thread.h"

namespace client {

// Most members are made from earlier ones, so their order of declaration in the struct matters.
// "sound/project.json" for "Mobile" gives "sound/" and then "sound/Build/Mobile/". Without any
// slash rfind gives npos, npos + 1 is 0, and the project's folder is empty, which means the
// working directory.
FMODPaths::FMODPaths(const std::string& projectFilePath, const std::string& platform)
    : m_projectFile(replaceAll(projectFilePath, "\\", "/")),
      m_projectDir(m_projectFile.substr(0, m_projectFile.rfind('/') + 1)),
      m_outputDir(m_projectDir + "Build/"),
      m_bankDir(m_outputDir + platform + "/"),
      m_eventMetaDir(m_projectDir + "Metadata/Event/"),
      m_guidFile(m_outputDir + "GUIDs.txt"),
      m_studioPath(_GetFMODStudio()),
      m_buildArguments{"-build", "-export-guids", "-platforms", platform, m_projectFile} {
  // The platform becomes a folder's name below Build, so dots and slashes, which could lead
  // elsewhere, are refused.
  if (platform.empty() || platform.find_first_of("./\\") != platform.npos)
    throw BadData("\"" + platform + "\" is no platform");
}

std::string FMODPaths::_GetFMODStudio() {
  // /proc/self/exe is Linux's link to the running program, so the default doesn't depend on the
  // working directory.
  return setting("sound.builder",
                 (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tools_banks").string());
}

// --- Building

static bool runBuilder(const FMODPaths& paths) try {
  std::vector<std::string> command = paths.m_buildArguments;
  command.insert(command.begin(), paths.m_studioPath);
  Process builder(command);
  const double began = realSeconds();
  for (int32_t told = 0; builder.running(); sleepFor(0.02)) {
    const auto minutes = int32_t((realSeconds() - began) / 60);
    // exchange stores the present minute and returns the one before, so what follows runs once for
    // each full minute. The continue still passes through the sleep in the loop's head.
    if (minutes == std::exchange(told, minutes)) continue;
    LDebug::Log(formatText("FMOD导出已经等待{0}分钟，FMOD导出结束:{1}", {toText(minutes), toText(false)}));
    if (minutes < 9) continue;
    LDebug::Warning(formatText("已经等待8分钟，FMOD导出结束{0}，请立刻查看Build目录是否有文件，以确认是否正常导出",
                               {toText(false)}));
    // The wait matters: the caller deletes the Build folder next, and the program should no longer
    // be writing there.
    builder.end();
    builder.wait();
    return false;
  }
  // An earlier Build folder has been moved aside by now, so a master bank found here comes from
  // this run.
  return builder.wait() == 0 && fileExists(paths.m_bankDir + kMasterBank);
} catch (const IoError& e) {
  // Turning the error into false lets BuildFMODProject go on to bring the old banks back.
  logException("building the sound banks", e);
  return false;
}

bool FMODBuilder::BuildFMODProject(const std::string& platform, const std::string& projectPath) {
  const FMODPaths paths(projectPath, platform);
  const std::string folder = paths.m_projectDir + "Build", aside = folder + ".old";
  if (folderExists(folder)) {
    // A folder can't be renamed onto one that has files in it, so what an earlier run left aside
    // goes first.
    deleteFolder(aside);
    std::filesystem::rename(folder, aside);
  }
  const bool built = runBuilder(paths);
  // A success drops the old output; a failure drops the unfinished one, and the old takes its
  // place again. If an interrupted run left only the folder aside, that one is brought back too.
  deleteFolder(built ? aside : folder);
  if (!built && folderExists(aside)) std::filesystem::rename(aside, folder);
  return built;
}

std::vector<std::string> FMODBuilder::GetResName(const std::string& platform, const std::string& projectPath) {
  std::vector<std::string> names;
  // Leaving out names with "Master" covers both the master bank and its strings. Putting each name
  // in front turns the order of the listing round.
  for (const std::string& file : listFiles(FMODPaths(projectPath, platform).m_bankDir))
    if (const std::string name = fileName(file); name.find("Master") == name.npos && !name.ends_with(".meta"))
      names.insert(names.begin(), name.substr(0, name.find('.')));
  return names;
}

// --- Editing

std::string FModStudioStart::StudioPath() { return setting("sound.studio"); }

// The program's exit code is not looked at: the result is true once it has ended, and failures to
// start come as IoError.
static bool runStudio(const std::vector<std::string>& command) {
  if (command.front().empty()) throw IoError("the setting \"sound.studio\" names no program");
  Process(command).wait();
  logInfo("打开声音编辑器");
  return true;
}

bool FModStudioStart::_StudioRun(const std::string& studioPath, const std::string& projPath) {
  return runStudio({studioPath, projPath});
}

bool FModStudioStart::_RegRun(const std::string& studioPath, const std::string& projPath) {
  try {
    Process({"xdg-open", std::filesystem::absolute(projPath).string()}).running();
  } catch (const IoError& e) {
    logWarning(e.what());  // the designer can open it himself
  }
  return runStudio({studioPath});
}

}  // namespace client
