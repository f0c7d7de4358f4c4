/*
 * Brings the extra package in two stages: one packet after the other is downloaded and compared
 * with the list, and after the last one all of them go to the worker together. The list has to be
 * loaded first, since m_item gives StartUpdate its packets and m_destVersion their names.
 * OnPacketDownLoaded moves m_index on, and OnUnpacked sets m_bDone. An own pause and a stop from
 * elsewhere both work through two global flags, so m_bPausing and m_bStopped tell them apart.
 */
#include "resources/update/PacketChannel.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/FileHelper.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/console.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "resources/download/DownLoadHelperManager.h"

namespace client {

namespace {

constexpr const char* kListCache = "pack_version_list.txt";

// Both together stop the download into a file.
void setStopped(bool stop) { DataConfig::s_vDynamicResCanStopDownLoad = DownLoadHelperManager::s_bStopHttps = stop; }
bool isStopped() { return DataConfig::s_vDynamicResCanStopDownLoad && DownLoadHelperManager::s_bStopHttps; }

}  // namespace

// Needs the version set by DownloadVersionList: packet 0 of version 7 is diff_b_0to7_0.zip.
// Clear() deletes by this prefix and UpdateChannel::Clear spares it, so all three have to agree.
std::string PacketChannel::packetName(size_t i) const {
  return "diff_b_0to" + toText(m_destVersion) + "_" + toText(uint64_t(i)) + ".zip";
}

void PacketChannel::DownloadVersionList(int32_t desVersion, const OnVersionLoaded& onVersionLoaded, double patience) {
  m_destVersion = desVersion;
  {
    const LogAs routine(LogOrigin::Routine);
    const auto urls = ServerFile::Urls("version_list_b" + (desVersion == 0 ? "" : "_" + toText(desVersion)) + ".txt");
    if (!urls.empty()) LDebug::Warning("DownHttpDyResource: ", urls.front());
    LDebug::Warning("m_versionListCachePath: ", ResInfo::s_writablePath, kListCache);
  }
  // Just the first line counts, and it may have more parts than its packet count asks for. The
  // exception makes fetchList report false.
  const auto read = [](const std::string& list) {
    const auto item = VersionItem::Parse(list.substr(0, list.find('\n')), true);
    if (!item) throw BadData("the first line is damaged");
    return item;
  };
  fetchList("version_list_b", desVersion, kListCache, read, onVersionLoaded, patience);
}

void PacketChannel::StartUpdate() {
  if (m_file.HasBegun()) LDebug::Warning("扩展包已px经在下载中,flag=", false, " : " + toText(true));
  start();
  setStopped(false);
  m_bPausing = m_bStopped = false;
  // Includes partial files and packets not reached yet, so the figure shown doesn't drop to 0 when
  // the counting begins again at packet 0.
  m_lastDownloadedSize = float(GetCacheFileSizeKb());
  if (m_item.packets.empty()) return fail("扩展包下载失败, 请检查网络和CDN配置!");  // there is no list
  fetchPacket();
}

void PacketChannel::Update() {
  PacketDownload::Update();
  // m_index still points at the interrupted packet, so once a flag is down its partial file is
  // continued.
  if (!m_bStopped || isStopped()) return;
  m_bStopped = false;
  fetchPacket();
}

void PacketChannel::OnPacketDownLoaded(const std::string& md5) {
  const std::string path = packetPath(m_index);
  const std::string& listed = m_item.packets[m_index].md5;
  const std::string detail = "文件MD5为" + md5 + ",原始MD5为" + listed + " ,path=" + path;
  const bool complete = !md5.empty();
  if (!complete || !equalsIgnoringCase(listed, md5)) {
    // An own pause is no error and isn't resumed by Update(); a stop from elsewhere waits there
    // for the flags.
    m_bStopped = !m_bPausing && isStopped();
    if (m_bStopped) {
      LDebug::Warning(complete ? "MD5验证失败，文件下载失败," : "下载尚px未完成, MD5 is null,", path);
      LDebug::Warning("请求px了暂停,主动中断下px载连接");
    } else if (!m_bPausing) {
      if (!complete && !fileExists(path))
        fail("扩展包下载失败, 请检查网络和CDN配置!", "扩展包px文件不存在:" + path);
      else
        fail(complete ? "扩展包MD5验证不通过, 请检测下载地址!" : "扩展包尚未下载完成, 请网络稳定后重试!", detail);
    }
    if (complete && deleteFile(path)) LDebug::Error("文件已损坏 ： ", path);  // or it would fail when it goes on
    return;
  }
  const std::string ofAll = " / " + toText(uint64_t(m_item.packets.size()));
  if (m_bPausing) return LDebug::Warning("暂停下载weibaozip文件 ", uint64_t(m_index), ofAll);
  LDebug::Log("OnDownLoaded  " + path + " ", uint64_t(m_index), ofAll);
  if (nextPacket()) return fetchPacket();
  LDebug::Log("AB OnAllDownloaded : ", 0, ofAll);
  std::vector<std::string> packets, sums;
  for (size_t i = 0; i < m_item.packets.size(); ++i) {
    packets.push_back(packetPath(i));
    sums.push_back(m_item.packets[i].md5);
  }
  unpack(packets, {.checkMD5 = GlobalConfig::s_bOpenMD5VerifyB, .restAfter = GlobalConfig::s_nSleepVerifyB},
         bind<&PacketChannel::OnUnpacked>(this), sums);
}

void PacketChannel::OnUnpacked(const Unpacked& unpacked) {
  setStopped(false);
  if (unpacked.cause == Unpacked::Missing) return fail("扩展包文件不存在,请检查资源路径, ", unpacked.fault);
  if (unpacked.cause == Unpacked::Changed)
    return fail("扩展包下载尚未成功, 文件MD5验证不通过", " ,文件路径:" + unpacked.fault);
  if (unpacked.cause == Unpacked::Damaged)
    return fail("扩展包解压失败。", ", 请检查资源版本px号是否正确," + unpacked.fault);
  if (!unpacked.fault.empty()) return fail("扩展包解压文件失败," + unpacked.fault);
  m_bDone = true;
}

bool PacketChannel::PauseUpdate() {
  // Without a list both are 0, which doesn't count as finished.
  if (m_index > 0 && m_index >= m_item.packets.size()) {
    LDebug::Warning("已经下载完, 不能暂停下载了, ", m_bPausing);
    return false;
  }
  m_bPausing = true;
  // The flags act on the client's one download. While this request still waits, that one is
  // somebody else's, so the request is withdrawn instead.
  m_file.HasBegun() ? setStopped(true) : m_file.Drop();
  return true;
}

void PacketChannel::Clear() {
  // Has to come before start(), which clears m_bDone.
  if (m_bDone) FileHelper::ClearFilesByPreSuffix(ResInfo::s_writablePath, "diff_b_0to", ".zip");
  start();
}

void PacketChannel::Reset() {
  start();
  m_item = {};
  m_bStopped = false;  // nothing is left that could go on
}

KerrowStream PacketChannel::LoadStreamSync(const std::string& filePath) { return KerrowStream(readFile(filePath)); }

float PacketChannel::GetDownloaded() const {
  // The packets' sum can fall short of the total, as each is rounded down: two of 1600 bytes count
  // 1 KB each, their 3200 bytes together 3.
  if (m_bDone) return float(GetZaiKb());
  return m_lastDownloadedSize = std::max(PacketDownload::GetDownloaded(), m_lastDownloadedSize);
}

}  // namespace client
