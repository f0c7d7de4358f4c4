/*
 * Takes a version list and its packets through download and worker and back. fetchList fills
 * m_item, start() resets the counters, and fetchPacket asks for the packet at m_index, whose
 * checksum comes back to OnPacketDownLoaded. UpdateChannel unpacks each packet before it fetches
 * the next, and nextPacket moves m_index on. The worker writes to a shared result, and a weak_ptr
 * to m_run tells the finishing callback whether Stop() came between. StartUpdate needs the m_item
 * of a finished DownloadVersionList.
 */
#include "resources/update/UpdateChannel.h"

#include <algorithm>
#include <cctype>
#include <mutex>

#include "core/LDebug.h"
#include "core/workers/ThreadPoolSingleton.h"
#include "platform/app/time.h"
#include "platform/base/error.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "resources/download/MD5Checker.h"

namespace client {

namespace {

constexpr int64_t kMostOfAList = 16 << 20;  // bytes

void deleteLater(std::vector<std::string> paths) {
  const auto work = [paths = std::move(paths)] {
    for (const std::string& path : paths) try {
        deleteFile(path);
      } catch (const IoError& e) {
        LDebug::Warning("清理无用px文件 ", e.what());
      }
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(work, {}, eWorkerThreadType::eWorkerIO);
}

}  // namespace

// What both kinds do

std::string PacketDownload::local(const std::string& name) { return under(ResInfo::s_writablePath, name); }

// With packets of 1000 and 2000 KB and half of the second loaded, this gives 1000 + 0.5 * 2000 =
// 2000. While a packet is unpacked its request is gone and Progress() would be 0, hence the 1.
// After the last packet m_index equals the count and nothing is coming.
float PacketDownload::GetDownloaded() const {
  const float coming = m_index < m_item.packets.size() ? float(m_item.packets[m_index].kb) : 0;
  return float(m_downloadedKb) + (m_bParsing ? 1 : m_file.Progress()) * coming;
}
float PacketDownload::GetSpeed() const {
  const float since = float(secondsSinceStart() - m_downBeginTimer);
  // Files of later packets are in m_begunKb before GetDownloaded() reaches them, so the difference
  // can be negative at first; 0.01 keeps the divisor from being 0.
  return std::max(0.f, GetDownloaded() - float(m_begunKb)) / std::max(0.01f, since);
}

int32_t PacketDownload::GetCacheFileSizeKb() const {
  int32_t kb = 0;
  for (size_t i = 0; i < m_item.packets.size(); ++i)
    if (fileExists(packetPath(i))) kb += int32_t(fileSize(packetPath(i)) / 1024);
  return kb;
}

void PacketDownload::Stop() {
  m_file.Drop();
  // A new token rather than null: the old weak_ptrs expire, while work queued from now on needs a
  // live one, or its result would be ignored. The worker itself isn't interrupted.
  m_run = std::make_shared<char>();
  m_bParsing = m_bDone = false;
  m_strError.clear();
}

void PacketDownload::fetchList(const std::string& name, int32_t version, const std::string& cache, const ReadList& read,
                               const OnVersionLoaded& loaded, double patience) {
  Stop();
  m_item = {};
  const std::string path = local(cache);
  // Fetch would continue an old list as if it were the beginning of the new one.
  deleteFile(path);
  const auto done = [this, path, read, loaded](const std::string& md5) {
    if (md5.empty()) return loaded(false);
    struct Result {
      VersionItem item;
      bool good = false;
    };
    const auto result = std::make_shared<Result>();
    const auto work = [result, path, read] {
      try {
        // No item still means a good list, one with nothing for this installation; an exception
        // leaves good at false.
        result->item = read(readText(path)).value_or(VersionItem());
        result->good = true;
      } catch (const std::exception& e) {
        LDebug::Warning(path + ": ", e.what());
      }
    };
    const auto finished = [this, result, loaded, run = std::weak_ptr(m_run)](int32_t) {
      if (run.expired()) return;
      // Comes before loaded, which looks at m_item to decide whether there is an update.
      m_item = std::move(result->item);
      loaded(result->good);
    };
    ThreadPoolSingleton::Inst()->QueueWorkItem(work, finished, eWorkerThreadType::eWorkerIO);
  };
  ServerFile::BeginWithFirstServer();
  m_file.Fetch(path, name + (version == 0 ? "" : "_" + toText(version)) + ".txt", kMostOfAList, done, patience);
}

void PacketDownload::start() {
  Stop();
  m_index = 0;
  m_downloadedKb = 0;
  m_downBeginTimer = secondsSinceStart();
  m_begunKb = GetCacheFileSizeKb();
  ServerFile::BeginWithFirstServer();
}

// m_index has to be below the number of packets. When the slot is taken the request waits for
// Update(), and HasBegun() is still false for the log.
void PacketDownload::fetchPacket() {
  const auto done = [this](const std::string& md5) { OnPacketDownLoaded(md5); };
  m_file.Fetch(packetPath(m_index), packetName(m_index), ServerFile::kMostBytes, done, m_patience);
  LDebug::Log(m_file.HasBegun() ? "start download packet " : "当前px动态资源通道px忙碌, 稍后再尝试下载px更新 ",
              packetPath(m_index));
}

bool PacketDownload::nextPacket() {
  ServerFile::BeginWithFirstServer();
  // Counted by the list's size, not the file's. After the last packet m_index equals the count,
  // which PauseUpdate takes as finished.
  m_downloadedKb += m_item.packets[m_index].kb;
  return ++m_index < m_item.packets.size();
}

void PacketDownload::fail(const std::string& error, const std::string& forTheLog) {
  LDebug::Error(forTheLog.empty() ? error : error + " " + forTheLog);
  m_strError = error;
}

void PacketDownload::unpack(const std::vector<std::string>& packets, const FilePack::Options& options,
                            const Delegate<void(const Unpacked&)>& done, const std::vector<std::string>& sums) {
  m_bParsing = true;
  const auto result = std::make_shared<Unpacked>();
  const auto work = [result, packets, options, sums] {
    static std::mutex one;  // an earlier run may still be at the same files
    const std::lock_guard lock(one);
    // A fault in one packet doesn't end the loop. Fault and cause are overwritten together, even
    // with the default Other, so that both belong to the same packet.
    for (size_t i = 0; i < packets.size(); ++i) try {
        const std::string& path = packets[i];
        if (!fileExists(path)) {
          result->fault = path;
          result->cause = Unpacked::Missing;
          continue;
        }
        const std::string md5 = i < sums.size() ? MD5Checker::CountMD5ByFile(path) : "";
        if (i < sums.size() && !MD5Checker::Matches(sums[i], md5)) {
          result->fault = path + " 文件MD5: " + md5 + ", 原始MD5" + sums[i];
          result->cause = Unpacked::Changed;
          deleteFile(path);
          continue;
        }
        FilePack pack(path, FilePack::VERSION_DIFF_TAG);
        const std::string what = toText(uint64_t(pack.Files().size())) + " " + ResInfo::s_writablePath;
        LDebug::Log("解压总文件:", what);
        pack.Unpack(ResInfo::s_writablePath, options);
        LDebug::Log("完成 解压总文件:", what);
      } catch (const IoError& e) {
        result->fault = result->diskFault = e.what();
        result->cause = Unpacked::Other;
      } catch (const std::exception& e) {
        result->fault = e.what();
        result->cause = dynamic_cast<const BadData*>(&e) ? Unpacked::Damaged : Unpacked::Other;
      }
  };
  const auto finished = [this, result, done, run = std::weak_ptr(m_run)](int32_t) {
    // Asked before anything else, as this object may be gone too: its end releases m_run just as
    // Stop() does.
    if (run.expired()) return;
    m_bParsing = false;
    ServerFile::s_DiskFault = result->diskFault;
    done(*result);
  };
  ThreadPoolSingleton::Inst()->QueueWorkItem(work, finished, eWorkerThreadType::eWorkerIO);
}

// Updates

UpdateChannel::UpdateChannel(eUpdateType updateType, const std::string& branchTag)
    : PacketDownload(ServerFile::kPatience),
      m_bMain(updateType == eUpdateType::eAll || updateType == eUpdateType::eUpdateA) {
  // Indexed by the enum, so the order has to be that of eUpdateType; eBranch lies beyond the end
  // and is handled first. The tag "x" gives "x_".
  constexpr const char* kFamilies[] = {"", "a_", "b_"};
  m_family = updateType == eUpdateType::eBranch ? branchTag + "_" : kFamilies[updateType];
}

// For family "a_" from 3 to 5, packet 0 is diff_a_3to5_0.zip. src_v is that of the chosen list
// line, which can differ from the installed version.
std::string UpdateChannel::packetName(size_t i) const {
  return "diff_" + m_family + toText(m_item.src_v) + "to" + toText(m_item.dest_v) + "_" + toText(uint64_t(i)) + ".zip";
}

void UpdateChannel::DownloadVersionList(int32_t curResVersion, int32_t cdnTopVersion,
                                        const OnVersionLoaded& onVersionLoaded, double patience) {
  m_curResVersion = curResVersion;
  m_bNeedUpdate = false;
  const std::string name = "version_list" + (m_family.empty() ? "" : "_" + m_family.substr(0, m_family.size() - 1));
  // For the main family a list without a readable line is an error when the servers are known to
  // have something newer; for the others it can simply mean no update.
  const auto read = [curResVersion, missing = m_bMain && cdnTopVersion > curResVersion](const std::string& list) {
    const auto item = VersionItem::Choose(list, curResVersion);
    // Else the page of a network that wants a login first would count as "nothing new", and new scripts would run on
    // old resources.
    if (!item && (missing || trimmed(list).starts_with('<'))) throw BadData("no line can be read");
    return item;
  };
  const auto loaded = [this, onVersionLoaded](bool good) {
    // The chosen line may end at or below the installed version; then nothing is needed.
    m_bNeedUpdate = m_curResVersion < m_item.dest_v && !m_item.packets.empty();
    onVersionLoaded(good);
  };
  fetchList(name, cdnTopVersion, name + ".txt", read, loaded, patience);
}

void UpdateChannel::StartUpdate() {
  start();
  m_bFetchedAgain = false;
  if (m_item.packets.empty())
    m_bDone = true;
  else
    fetchPacket();
}

void UpdateChannel::OnPacketDownLoaded(const std::string& md5) {
  const std::string path = packetPath(m_index);
  const std::string& listed = m_item.packets[m_index].md5;
  if (md5.empty() || !equalsIgnoringCase(listed, md5)) {
    LDebug::Error("diff packet " + toText(uint64_t(m_index)) + " MD5验证失败, 正确MD5=" + listed + ",文件MD5=", md5);
    fail(packetName(m_index) + "下载尚未成功, 文件MD5验证不通过, 请网络稳定后重试 ", path + " " + md5);
    // A complete one goes: nothing can be added to it.
    if (!md5.empty() && deleteFile(path)) LDebug::Error("文件MD5检验失败 ", path);
    return;
  }
  unpack({path}, {.keepExisting = true}, bind<&UpdateChannel::OnParsePacketDone>(this));
}

// One packet in the whole update may be fetched again: the flag is cleared in StartUpdate, not for
// each packet. It is set just when a packet is missing, so other faults don't use it up.
void UpdateChannel::OnParsePacketDone(const Unpacked& unpacked) {
  // Another client that installs into the same folder was done with it, and has deleted it.
  if (unpacked.cause == Unpacked::Missing && !std::exchange(m_bFetchedAgain, true)) return fetchPacket();
  if (unpacked.cause == Unpacked::Missing)
    return fail("差异化更新失败,文件下载失败,请检查配置是否正确 : " + unpacked.fault);
  if (unpacked.cause == Unpacked::Damaged)
    return fail("更新解压文件失败,请检查配置是否正确 ：" + ResInfo::s_writablePath, unpacked.fault);
  if (!unpacked.fault.empty()) return fail("更新解压文件失败：" + ResInfo::s_writablePath + ":" + unpacked.fault);
  m_bDone = !nextPacket();
  LDebug::Log("解压完成 ", uint64_t(m_index), "/" + toText(uint64_t(m_item.packets.size())));
  if (!m_bDone) fetchPacket();
}

void UpdateChannel::Clear() {
  std::vector<std::string> unused;
  if (m_bDone) {
    // Those of earlier tries for other versions too; the extra package has its own.
    const std::string begin = "diff_" + m_family;
    // For the family "" the pattern also finds diff_a_1to2_0.zip; the character after the prefix
    // is then no digit, and the file is kept.
    for (const std::string& path : listFiles(ResInfo::s_writablePath, begin + "*to*.zip"))
      if (std::isdigit(fileName(path)[begin.size()]) && !fileName(path).starts_with("diff_b_0to"))
        unused.push_back(path);
  }
  // An update that failed has m_bNeedUpdate but not m_bDone, so its packets stay. Both flags are
  // cleared below, after they were asked.
  if (m_bDone || !m_bNeedUpdate)
    for (size_t i = 0; i < m_item.packets.size(); ++i) unused.push_back(packetPath(i));
  if (!unused.empty()) deleteLater(std::move(unused));
  Stop();
  m_bNeedUpdate = false;
}

void UpdateChannel::Reset() {
  Stop();
  m_item = {};
  m_bNeedUpdate = false;
}

}  // namespace client
