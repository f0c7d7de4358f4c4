/*
 * Finds out which container holds a resource and unpacks containers when something in them is
 * needed. The description, read on a worker, fills a map from resource to container index.
 * CheckAndTryUnpack puts a container into the queue, UpdateForCreate takes one out per call, a
 * worker unpacks it through FilePack, and the completion marks it as done. Callers ask again until
 * the resource no longer has to wait. The states of the containers tie these steps together, and
 * keep one from being queued twice.
 */
#include "resources/download/PackageManager.h"

#include <memory>

#include "core/LDebug.h"
#include "core/config/BuildConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/FileHelper.h"
#include "core/streams/KerrowStream.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "resources/download/ABFileStream.h"
#include "resources/download/FilePack.h"
#include "resources/download/URLLoaders.h"
#include "resources/tables/EncryptResInfo.h"
#include "resources/tables/ResInfo.h"

namespace client {

namespace {

constexpr std::string_view PACK_DESC_HEADER = "vrn_pack_desc";
constexpr int32_t PACK_VERSION_2 = 2, PACK_VERSION_3 = 3;
constexpr int32_t kAtATime = 3;  // containers

std::vector<int32_t> readIds(KerrowStream& in) {
  std::vector<int32_t> ids(size_t(in.ReadCount(4)));
  for (int32_t& id : ids) id = in.ReadInt();
  return ids;
}

}  // namespace

// The description

struct PackageManager::Description {
  std::vector<std::pair<std::string, std::vector<int32_t>>> containers;
  std::vector<int32_t> extra;
  // Starts from the present setting, because a description of version 2 says nothing about it and
  // must leave it as it is.
  bool hasExtraPack = GlobalConfig::s_bHasExtraPack;
};

PackageManager::Description PackageManager::read(KerrowStream& in, const char* wrongHeader) {
  if (in.ReadString() != PACK_DESC_HEADER) throw BadData(wrongHeader);
  const int32_t version = in.ReadInt();
  if (version != PACK_VERSION_2 && version != PACK_VERSION_3) throw BadData("pack_desc 非法文件 版本不一致");
  Description d;
  // What version 2 means without saying so: containers follow, but no list of extra resources.
  bool zip = true, extra = false;
  if (version == PACK_VERSION_3) {
    zip = in.ReadBool();
    extra = in.ReadBool();
    d.hasExtraPack = in.ReadBool();
    const int32_t extraSize = in.ReadInt(), zips = in.ReadInt(), sums = in.ReadCount(6);
    LDebug::Log("bzip=" + toText(zip) + " bex=" + toText(extra) + " bexpak=" + toText(d.hasExtraPack) +
                " exsize=" + toText(extraSize) + " nzip=" + toText(zips) + " nMD5=" + toText(sums));
    // Read only to get past them; otherwise the containers would be read from the wrong place.
    for (int32_t i = 0; i < sums; ++i) {
      in.ReadString();
      in.ReadInt();
    }
  }
  if (zip)
    for (int32_t n = in.ReadCount(6); n > 0; --n) {
      // Read into a variable first: as two arguments of one call, the path and the ids could be
      // read in either order.
      std::string path = in.ReadString();
      d.containers.emplace_back(std::move(path), readIds(in));
    }
  if (extra) {
    logInfo("LoadExtraDesc");
    d.extra = readIds(in);
    logInfo("mapFirstResId:" + toText(uint64_t(d.extra.size())));
  }
  // The caller gets a complete description or an exception, so its own fields are still untouched
  // when this fails.
  if (in.Overrun()) throw BadData("pack_desc is cut short");
  return d;
}

void PackageManager::StartUnpack(const Delegate<void()>& callback) {
  if (GlobalConfig::UseDevelop()) return callback();
  if (m_loaded) {
    logError("eUnpackState is loaded ");
    return callback();
  }
  // Shared by both functions: the worker fills it and the completion empties it.
  const auto file = std::make_shared<Bytes>();
  // Path and key are worked out here, by the caller's thread; the worker gets copies.
  const auto load = [file, path = ResInfo::s_readonlyPath + EncryptResInfo::GetEncodeStr("pack_desc.px"),
                     key = ABFileStream::Key()] {
    if (fileExists(path)) *file = readFile(path);
    URLLoaderBase::DecodeVxFileStream(*file, key);
  };
  const auto loaded = [this, file, callback](int32_t) {
    // Set before parsing, so a description that turns out bad isn't read again by a later call.
    m_loaded = true;
    try {
      KerrowStream in(std::move(*file));
      Description d = read(in, "非法pack_desc文件 头部不一致");
      m_containers.clear();
      m_mapResId.clear();
      for (auto& [path, ids] : d.containers) {
        // The size is the index that this container gets two lines below, so the push must come
        // after. With A holding 1 and 2, and B holding 2 and 3, the map says 1 and 2 are in 0, 3
        // is in 1.
        for (const int32_t id : ids) m_mapResId.emplace(id, m_containers.size());  // the first that has it counts
        m_containers.push_back({std::move(path)});
      }
      m_mapFirstResId = {d.extra.begin(), d.extra.end()};
      GlobalConfig::s_bHasExtraPack = d.hasExtraPack;
    } catch (const std::exception& e) {  // all resources are plain files then
      LDebug::Warning(e.what());
    }
    // Outside the try: it is called after a bad description too, and an exception of its own isn't
    // taken for one.
    callback();
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(load, loaded, eWorkerThreadType::eWorkerIO, "pack_desc");
}

void PackageManager::CheckParsePackDescConfig(const std::string& filePath) {
  if (!fileExists(filePath)) return LDebug::Log("pack_desc不px存在: ", filePath, {}, 2);
  LDebug::Log("解px析pack_desc配置: ", filePath);
  try {
    KerrowStream in(readFile(filePath));
    logInfo("ParseExtraPackDescConfig");
    const Description d = read(in, "非法pack_desc文件, 头部不一致");
    // Only this list changes; containers and s_bHasExtraPack stay. A description without extra
    // resources empties it, and then IsFirstResId is true for all.
    m_mapFirstResId = {d.extra.begin(), d.extra.end()};
    LDebug::Log("解析pack_desc配置px结束");
  } catch (const std::exception& e) {
    LDebug::Warning("check parse pack_desc : ", e.what());
  }
}

bool PackageManager::IsFirstRes(const ResInfo& row) const {
  // In such a build the list is asked only for these two kinds of address; for others the answer
  // is no.
  if (BuildConfig::isMicroend && !row.m_Url.starts_with("bytes") && !row.m_Url.starts_with("errorres")) return false;
  return IsFirstResId(row.m_ResID);
}

// Containers

PackageManager::Container* PackageManager::containerOf(const ResInfo& row) {
  // A microend build has no containers to look in, whatever the description says.
  const auto found = BuildConfig::isMicroend ? m_mapResId.end() : m_mapResId.find(row.m_ResID);
  return found == m_mapResId.end() ? nullptr : &m_containers[found->second];
}

bool PackageManager::IsPacked(const ResInfo& row) const {
  // The cast does no harm to the promise of const: containerOf only looks up, and the result is
  // only read here.
  const Container* container = const_cast<PackageManager*>(this)->containerOf(row);
  return container && container->state != Container::Unpacked;
}

bool PackageManager::CheckAndTryUnpack(ResInfo& row) {
  Container* container = GlobalConfig::s_NeedUnpackRes ? containerOf(row) : nullptr;
  if (!container) return false;
  // Already on its way: the caller waits, without a look at the disk and without a second place in
  // the queue.
  if (container->state == Container::Waiting || container->state == Container::Unpacking) return true;
  // An earlier run may have unpacked it. The container then stays Packed, and is unpacked only
  // when one of its files is really missing.
  if (fileExists(row.GetWritablePath())) return false;
  if (container->state == Container::Packed) {
    container->state = Container::Waiting;
    m_waitingKeyList.push_back(size_t(container - m_containers.data()));
    return true;
  }
  // Only an unpacked container gets here, and its file isn't there. False lets the caller go on
  // without waiting for it.
  LocalFileError = true;
  LocalFileErrorMes = "解压过为啥不在 本地文件 中 1 " + row.GetWritablePath() + " " + container->path;
  logError(LocalFileErrorMes);
  return false;
}

void PackageManager::ForgetUnpacked() {
  // Those that wait or are being unpacked keep their state, since their work is still to be
  // finished.
  for (Container& container : m_containers)
    if (container.state == Container::Unpacked) container.state = Container::Packed;
}

void PackageManager::UpdateForCreate(float, float) {
  // One start a call: of five waiting containers three start in three calls, and the fourth waits
  // until a completion lowers m_running.
  if (m_running < kAtATime && !m_waitingKeyList.empty()) {
    unpack(m_waitingKeyList.front());
    m_waitingKeyList.pop_front();
  }
}

// One that can't be unpacked counts as unpacked too: what it holds is looked for elsewhere.
void PackageManager::unpack(size_t index) {
  ++m_running;
  m_containers[index].state = Container::Unpacking;
  const auto fault = std::make_shared<std::string>(), alert = std::make_shared<std::string>();
  // The path is copied, so the worker needs nothing of m_containers. BadData is caught first, as
  // the general handler would take it too and alert the player.
  const auto work = [fault, alert, path = m_containers[index].path] {
    try {
      FilePack(under(ResInfo::s_readonlyPath, path + ".zip"), FilePack::PACK_HEADER).Unpack(ResInfo::s_writablePath);
    } catch (const BadData& e) {  // nothing that the player could change
      *fault = e.what();
    } catch (const std::exception& e) {
      *fault = e.what();
      *alert = "解压合并文件失败，原因：" + *fault;
    }
  };
  const auto done = [this, index, fault, alert](int32_t) {
    --m_running;
    // Set after a failure as well, which keeps CheckAndTryUnpack from queueing it again and again;
    // ForgetUnpacked allows another attempt.
    m_containers[index].state = Container::Unpacked;
    if (fault->empty()) return;
    LDebug::Error("unpack zip failed " + m_containers[index].path + " : ", *fault);
    if (!alert->empty()) CsCallLuaMgr::LuaGlobalAlertMessage(*alert);
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(work, done, eWorkerThreadType::eWorkerIO);
}

// Scripts

void PackageManager::CheckUnpackLua(bool b64Bit, const Delegate<void(bool)>& callback) {
  // This one script stands for all of them, in any of three folders. When it is found, the
  // callback runs within this call, otherwise after the worker is done.
  for (const char* folder : {"", "32/", "64/"})
    if (fileExists(ResInfo::s_writablePath + folder + LUA_CORE_SCRIPT)) return callback(true);
  // Stays false unless the worker reports success, and outlives this call because both functions
  // hold it.
  const auto good = std::make_shared<bool>(false);
  const auto work = [good, archive = ResInfo::s_readonlyPath + (b64Bit ? "lua64.zip" : "lua32.zip")] {
    *good = FileHelper::UnpackLuaFile(archive, ResInfo::s_writablePath);
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(
      work, [good, callback](int32_t) { callback(*good); }, eWorkerThreadType::eWorkerIO, "unpack lua ");
}

void PackageManager::UnInitSingleton() {
  m_containers.clear();
  m_mapResId.clear();
  m_mapFirstResId.clear();
  m_waitingKeyList.clear();
}

}  // namespace client
