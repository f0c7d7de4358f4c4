/*
 * Unpacks zlib-packed script packages into a folder, and reads and writes a small binary version
 * file. UnpackLuaFile loads a package and hands its bytes to UnpackLuaStream. The version methods
 * meet in readVersions and writeVersions, so the file's layout lives in these two and must change
 * in both together. LoadVersion and SaveVersion carry values between the file and GlobalConfig,
 * while WriteVersionConf and ReadVersionConf work on the file alone. A number read past the end of
 * a stream only sets its overrun flag, so both parsers have to ask for it before they accept a
 * result.
 */
#include "core/streams/FileHelper.h"

#include <optional>

#include "core/Hooks.h"
#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "core/streams/UtilCompress.h"
#include "platform/app/paths.h"
#include "platform/base/console.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"

namespace client {

namespace {

std::string withStack(const std::exception& e) { return std::string(e.what()) + " " + stackTrace(); }

// The defaults are what LoadVersion puts into GlobalConfig when it finds no good file. No patches
// and an empty map differ: the first has no table in the file, the second a table with count 0.
struct Versions {
  int32_t a = 1, b = 1;
  bool downloadedB = false;
  std::optional<OrderedMap<int32_t, int32_t>> patches;
};

// Nothing when it is missing; a damaged one throws BadData.
std::optional<Versions> readVersions(const std::string& path) {
  if (!fileExists(path)) return {};
  KerrowStream in(readFile(path));
  Versions v;
  v.a = in.ReadInt();
  v.b = in.ReadInt();
  const uint8_t flag = in.ReadOneByte();
  v.downloadedB = flag == 1;
  // A file of 4 + 4 + 1 = 9 bytes ends here and has no patch table. With 13 bytes and a count of 0
  // the table is there but empty, and writeVersions keeps that difference.
  if (!in.Overrun() && in.GetRest() > 0) {
    v.patches.emplace();
    // Without the overrun test a damaged count of 2000000000 would keep the loop running long
    // after the data has ended.
    for (int32_t n = in.ReadInt(); n > 0 && !in.Overrun(); --n) {
      // Read in a statement of its own, because C++ doesn't fix the order in which arguments are
      // evaluated, and the id comes first in the file.
      const int32_t id = in.ReadInt();
      v.patches->add(id, in.ReadInt());  // the first of equal ids counts
    }
  }
  // One check at the end covers the reads above, since missing numbers don't throw. Negative
  // versions are refused, which leaves -1 free for ReadVersionConf to mean that there is no good
  // file.
  if (in.Overrun() || v.a < 0 || v.b < 0 || flag > 1) throw BadData("the version file is damaged: " + path);
  return v;
}

bool writeVersions(const std::string& path, int32_t a, int32_t b, bool downloadedB,
                   const OrderedMap<int32_t, int32_t>* patches) {
  KerrowStream out;
  out.WriteInt(a);
  out.WriteInt(b);
  out.WriteBool(downloadedB);
  if (patches) {
    out.WriteInt(int32_t(patches->size()));
    for (const auto& [id, version] : *patches) {
      out.WriteInt(id);
      out.WriteInt(version);
    }
  }
  return out.SaveTo(path);
}

}  // namespace

bool FileHelper::UnpackLuaFile(const std::string& luaZipPath, const std::string& outputDir) {
  if (!fileExists(luaZipPath)) {
    LDebug::Warning(" UnpackLuaFile file not exist : ", luaZipPath);
    return false;
  }
  try {
    makeFolders(outputDir);
    return UnpackLuaStream(readFile(luaZipPath), outputDir);
  } catch (const std::exception& e) {
    LDebug::Error("UnpackLuaFile : ", withStack(e));
    return false;
  }
}

bool FileHelper::UnpackLuaStream(ByteView bytes, const std::string& outputDir) {
  try {
    KerrowStream in(UtilCompress::UncompressZlib(bytes));
    const std::string magic = in.ReadString();
    if (magic != DataConfig::s_magicHeader) {
      logError("magic header " + magic);
      return false;
    }
    for (int32_t n = in.ReadInt(); n > 0; --n) {
      const std::string name = in.ReadString();
      const int32_t size = in.ReadInt();
      // The test stands before the cast, which would turn -1 into 4294967295. A size beyond the
      // rest makes ReadView throw, and 0 gives an empty file.
      if (size < 0 || in.Overrun()) throw OutOfRanceError();
      replaceFile(under(outputDir, name), in.ReadView(uint32_t(size)), false);
    }
    // A package that ends right after the magic text yields a count of 0 and skips the loop, so
    // the test inside never sees it.
    if (in.Overrun()) throw OutOfRanceError();
    return true;
  } catch (const std::exception& e) {
    LDebug::Error("UnpackLuaStream : ", withStack(e));
    return false;
  }
}

int32_t FileHelper::LoadVersion(const std::string& loadPath) {
  Versions v;
  std::optional<Versions> found;
  try {
    found = readVersions(loadPath);
  } catch (const BadData& e) {
    // As if it were missing: a false word of resource pack B would have the start ask for its list for ever.
    LDebug::Warning(e.what());
  }
  if (found) {
    v = std::move(*found);
    if (v.patches)
      for (const auto& [id, version] : *v.patches)
        LDebug::Log("初始化px单独热px更文件的resID和版本px号：", toText(id) + "," + toText(version), "", 2);
    LDebug::Log("资px源大版本px号:" + toText(v.a) + ", B包版本px号:" + toText(v.b), " B包下载px标志:", v.downloadedB,
                2);
    // Moved only after the log lines above, which still read the patches.
    GlobalConfig::s_mapResID2Version = std::move(v.patches);
  } else if (!fileExists(loadPath)) {
    const LogAs routine(LogOrigin::Routine);  // at every first start
    LDebug::Warning("res_version配置not exist : ", loadPath);
  }
  GlobalConfig::s_nResVersion = v.a;
  GlobalConfig::s_nResVersionB = v.b;
  GlobalConfig::s_bExtraPackDownloaded = v.downloadedB;
  return v.a;
}

bool FileHelper::SaveVersion(const std::string& savePath, const OrderedMap<int32_t, int32_t>* mapResID2Version) {
  const int32_t a = GlobalConfig::s_nResVersion, b = GlobalConfig::s_nResVersionB;
  const bool downloaded = GlobalConfig::s_bExtraPackDownloaded;
  hooks().appLog("SaveVersion " + toText(a) + " " + toText(b) + " " + toText(downloaded));
  if (mapResID2Version)
    for (const auto& [id, version] : *mapResID2Version)
      LDebug::Log("保存px单独热px更文件的resID和version：", toText(id) + "," + toText(version), "", 2);
  return writeVersions(savePath, a, b, downloaded, mapResID2Version);
}

std::string FileHelper::VersionPath() { return persistentFolder() + "/res_version.px"; }

int32_t FileHelper::WriteVersionConf(int32_t va, int32_t vb, bool bDownloadedB) {
  try {
    const std::string path = VersionPath();
    const auto old = readVersions(path);
    if (!old) {
      LDebug::Log("WriteVersionConf ", path, " 文件不存在。", 0);
      return 0;
    }
    // The whole file is rewritten, so the old patches go along or they would be lost.
    if (!writeVersions(path, va, vb, bDownloadedB, old->patches ? &*old->patches : nullptr)) return -1;
    LDebug::Log("逻辑层设px置版本信px息: A包" + toText(old->a) + " -> " + toText(va) + ", B包 " + toText(old->b) +
                    " -> " + toText(vb) + ",B包下载标志 " + toText(old->downloadedB) + " -> ",
                bDownloadedB, "", 2);
    return 1;
  } catch (const std::exception& e) {
    LDebug::Error("逻辑层设px置版本信息px异常:", withStack(e));
    return -1;
  }
}

std::array<int32_t, 3> FileHelper::ReadVersionConf() {
  try {
    const std::string path = VersionPath();
    if (const auto v = readVersions(path)) {
      LDebug::Log("引擎px读取的版px本信息，A包:" + toText(v->a), ", B包:", v->b, 2);
      return {v->a, v->b, v->downloadedB};
    }
    LDebug::Log("ReadVersionConf 传px入的路px径不存在: ", path, "", 0);
  } catch (const std::exception& e) {
    LDebug::Error("逻px辑层读px取版本信px息异常:", withStack(e));
  }
  return {-1, -1, 0};
}

void FileHelper::CheckCreateDir(const std::string& filePath) {
  try {
    makeFoldersFor(filePath);
  } catch (const std::exception& e) {
    LDebug::Log(e.what());
  }
}

void FileHelper::ClearFilesByPreSuffix(const std::string& dirPath, const std::string& prefix,
                                       const std::string& suffix) {
  if (dirPath.empty() || prefix.empty() || suffix.empty()) return;
  try {
    for (const std::string& path : listFiles(dirPath)) {
      const std::string name = fileName(path);
      // Compares the bare name, not the path. A deletion that throws ends the loop, and the files
      // after it stay.
      if (name.starts_with(prefix) && name.ends_with(suffix)) deleteFile(path);
    }
  } catch (const std::exception& e) {
    LDebug::Warning(" ", withStack(e));
  }
}

void FileHelper::DeleteFolder(const std::string& dir) { emptyFolder(dir); }

}  // namespace client
