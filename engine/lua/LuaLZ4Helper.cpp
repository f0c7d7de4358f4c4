/*
 * Builds packs out of folders and takes them apart, into memory or into files. The items of a pack
 * only view its bytes, so withPack keeps these loaded while a callback works on the items, and
 * turns an error into a log entry and false. Scripts for memory are collected first and then
 * handed to LuaFileUtils; files are shared out among threads. Packing scrambles before it
 * compresses, so unpacked scripts are still scrambled.
 */
#include "engine/lua/LuaLZ4Helper.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

#include "core/log/CLog.h"
#include "core/streams/CryptoUtils.h"
#include "core/streams/KerrowStream.h"
#include "engine/lua/LuaFileUtils.h"
#include "platform/base/error.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/pack.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"
#include "platform/io/safe_path.h"
#include "platform/io/thread.h"

namespace client {

Bytes DiffItem::content() const {
  try {
    return lz4Unpack(packed);
  } catch (const BadData& e) {
    // A file may have been stored as it is.
    if (packed.size() != srcSize) throw BadData(path() + ": " + e.what());
    logWarning("文件解压失败，用原始数据 " + path());
    return packed.copy();
  }
}

std::vector<DiffItem> ReadPack(ByteView pack) {
  KerrowStream in = KerrowStream::Over(pack, KerrowStream::s_bigEndian);
  std::vector<DiffItem> items;
  // Braces evaluate from left to right, so the reads follow the layout of the file. The test for
  // an overrun ends the loop early when a damaged count promises more files than there are bytes.
  for (uint32_t left = in.ReadUInt(); left > 0 && !in.Overrun(); --left)
    items.push_back({in.ReadString(), in.ReadString(), in.ReadUInt(), in.ReadView(in.ReadUInt())});
  if (in.Overrun()) throw BadData("a script pack is cut short");
  return items;
}

Bytes WritePack(std::vector<DiffItem> items) {
  std::ranges::sort(items, {}, &DiffItem::path);
  KerrowStream out(Bytes(), false, KerrowStream::s_bigEndian);
  out.WriteUInt(uint32_t(items.size()));
  for (const DiffItem& item : items) {
    out.WriteString(item.fpath);
    out.WriteString(item.fname);
    out.WriteUInt(item.srcSize);
    out.WriteUInt(uint32_t(item.packed.size()));
    out.Write(item.packed);
  }
  return out.PopBuffer();
}

void LuaLZ4Helper::LZ4Directory(const std::string& strDirectory, const std::string& lz4File, int32_t level,
                                bool scramble) {
  std::vector<DiffItem> items;
  // The items view these blocks until WritePack has copied them. A deque doesn't move its elements
  // when one is added at the end.
  std::deque<Bytes> blocks;
  const std::string folder = replaceAll(strDirectory, "\\", "/");
  // The length of the folder without a closing slash. For "out/lua" it is 7, so
  // "out/lua/Varnel/A.lua" gets the folder "/Varnel" and "out/lua/A.lua" an empty one.
  const size_t root = joinPath(folder, "").size() - 1;
  for (const std::string& path : listFiles(folder, "*", true)) {
    Bytes plain = readFile(path);
    if (scramble) CryptoUtils::EncryptSimple(plain);
    blocks.push_back(lz4Pack(plain, level));
    items.push_back({parentFolder(path).substr(root), fileName(path), uint32_t(plain.size()), blocks.back()});
  }
  replaceFile(lz4File, WritePack(std::move(items)));
}

// Whether `unpack` got through with the pack; its errors are logged.
template <class F>
static bool withPack(const std::string& zipedFile, const F& unpack) {
  try {
    const Bytes pack = readFile(zipedFile);
    const std::vector<DiffItem> items = ReadPack(pack);
    unpack(items);
    double size = 0;
    for (const DiffItem& item : items) size += item.srcSize;
    CLog::Info(zipedFile + "占据内存" + toText(size / 1024 / 1024) + "MB");
    return true;
  } catch (const std::exception& e) {
    logError("UnLz4File error " + zipedFile + ": " + e.what());
    return false;
  }
}

bool LuaLZ4Helper::UnLz4LuaFile(const std::string& bundleName, const std::string& zipedFile,
                                const std::string& luapath) {
  constexpr std::string_view scripts = "/Scripts/", extension = ".lua";
  const std::string names = "bundleName:" + bundleName + "  zipedFile:" + zipedFile;
  CLog::InfoU("UnLz4LuaFile " + names);
  const bool good = withPack(zipedFile, [&](const std::vector<DiffItem>& items) {
    // Every file is unpacked into this list before the first is added, so a damaged one throws
    // while LuaFileUtils is still untouched.
    std::vector<std::pair<std::string, Bytes>> files;
    for (const DiffItem& item : items) {
      const std::string folder = luapath + item.fpath;
      // "/Scripts/Varnel" and "LuaEngineBridge.lua" become "Varnel/LuaEngineBridge". Outside
      // "/Scripts/", and directly in "/Scripts", the key is the bare file name.
      std::string key = folder.starts_with(scripts) ? folder.substr(scripts.size()) + "/" + item.fname : item.fname;
      if (key.ends_with(extension)) key.resize(key.size() - extension.size());
      files.emplace_back(std::move(key), item.content());
    }
    for (auto& [key, content] : files) LuaFileUtils::AddLuaFile(key, std::move(content));
  });
  if (good) CLog::InfoU("UnLz4LuaFile finish " + names);
  return good;
}

// Phones' storage may refuse a write for a moment.
static void writeUnpacked(const std::string& path, const Bytes& content) {
  for (int attempt = 1;; ++attempt) try {
      return replaceFile(path, content, false);
    } catch (const IoError& e) {
      logError(path + " LuaUnPackThreadMgr thread exception:" + e.what() + " tryNum = " + toText(4 - attempt));
      // Three attempts at most; the log counts them down as 3, 2, 1. The third failure, or a false
      // from sleepFor, passes the error on.
      if (attempt < 3 && sleepFor(0.05)) continue;
      logError(path + " LuaUnPackThreadMgr thread error");
      throw;
    }
}

static bool unpackFiles(const std::string& zipedFile, const std::string& strDirectory) {
  static std::atomic<bool> running = false;
  // Tests and sets in one step, so of two callers on different threads only one gets in. withPack
  // answers errors with false, so the flag is cleared after a failure too.
  if (running.exchange(true)) {
    logError("LuaUnPackThreadMgr IsRunning");
    return false;
  }
  const bool good = withPack(zipedFile, [&](const std::vector<DiffItem>& items) {
    const std::string folder = replaceAll(strDirectory, "\\", "/");
    std::atomic<size_t> next = 0;
    std::mutex lock;
    std::string fault;
    const auto work = [&] {
      for (size_t i; (i = next++) < items.size();) try {
          writeUnpacked(under(folder, items[i].fpath, items[i].fname), items[i].content());
        } catch (const std::exception& e) {
          // Leaves no index for the other threads, so they stop after the file they are at.
          next = items.size();
          std::lock_guard hold(lock);
          fault = e.what();
        }
    };
    // hardware_concurrency gives 0 when the number isn't known, hence at least one.
    std::vector<Thread> workers(std::clamp<size_t>(std::thread::hardware_concurrency(), 1, 16));
    for (Thread& worker : workers) worker = Thread("unpack", work);
    // After this no thread uses the locals above, and `fault` can be read without the lock.
    for (Thread& worker : workers) worker.join();
    if (!fault.empty()) throw IoError("解压失败 Result = false " + fault);
  });
  running = false;
  return good;
}

bool LuaLZ4Helper::UnLz4File(const std::string& bundleName, const std::string& zipedFile,
                             const std::string& strDirectory) {
  return unpackFiles(zipedFile, strDirectory) && (IsUnpackLuaBundle[bundleName] = true);
}

void LuaLZ4Helper::UnpackBeside(const std::string& zipedFile, const std::string& strDirectory,
                                Delegate<void(bool)> callback) {
  // The strings are copied into the task, since the caller's may be gone when it runs.
  // IsUnpackLuaBundle isn't changed on this way.
  backgroundPool().run([=, callback = std::move(callback)]() mutable {
    const bool good = unpackFiles(zipedFile, strDirectory);
    runOnMain([callback = std::move(callback), good] { callback(good); });
  });
}

}  // namespace client
