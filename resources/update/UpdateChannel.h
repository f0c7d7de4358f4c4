// UpdateChannel: brings one family of resource files from the installed version to the latest: reads the servers' list
// of versions, then downloads and unpacks one packet after the other. VersionManager drives it.
//
//   channel.DownloadVersionList(installed, top, bind<&VersionManager::OnVersionLoaded>(this));
//   ...then, if NeedUpdate():
//   channel.StartUpdate();
//   ...each frame, until IsDone() or GetError() isn't empty:
//   channel.Update();
//   ...
//   channel.Clear();
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/Enum.h"
#include "resources/download/FilePack.h"
#include "resources/update/ServerFile.h"
#include "resources/update/VersionItem.h"

namespace client {

// What the channels for updates and for the extra package have in common: a list, and packets that come one by one.
class PacketDownload {
 public:
  // Whether the list could be had.
  using OnVersionLoaded = Delegate<void(bool good)>;

  // For packets; see ServerFile.
  explicit PacketDownload(double patience = 0) : m_patience(patience) {}
  virtual ~PacketDownload() = default;

  // Asks for downloads that had to wait.
  virtual void Update() { m_file.Update(); }
  // Kilobytes: of all packets, and what is there of them.
  int32_t GetZaiKb() const { return m_item.size_kb; }
  virtual float GetDownloaded() const;
  // Kilobytes a second, without what was there at the start.
  float GetSpeed() const;

  int32_t GetPacketN() const { return int32_t(m_item.packets.size()); }
  // Of the packets' files, complete or not.
  int32_t GetCacheFileSizeKb() const;

  // A packet was asked for and isn't unpacked yet.
  bool IsDownloading() const { return m_bParsing || (m_file.HasBegun() && !m_item.packets.empty()); }
  bool IsParsing() const { return m_bParsing; }  // unpacking
  bool IsDone() const { return m_bDone; }
  const std::string& GetError() const { return m_strError; }
  // Forgets what went on; nobody hears of it any more. What is there stays for another start.
  void Stop();

 protected:
  // Of the folder of downloads.
  static std::string local(const std::string& name);

  // Throws BadData when the list is damaged. Runs on a worker.
  using ReadList = std::function<std::optional<VersionItem>(const std::string& list)>;
  // Then m_item is what it says, if it says anything. For `patience` see ServerFile.
  void fetchList(const std::string& name, int32_t version, const std::string& cache, const ReadList& read,
                 const OnVersionLoaded& loaded, double patience);

  void start();
  void fetchPacket();
  std::string packetPath(size_t i) const { return local(packetName(i)); }
  virtual std::string packetName(size_t i) const = 0;
  // The packet at m_index has come; see ServerFile.
  virtual void OnPacketDownLoaded(const std::string& md5) = 0;
  // Counts it and goes on to the next; false when there is none.
  bool nextPacket();
  void fail(const std::string& error, const std::string& forTheLog = {});
  // Unpacks packets on a worker: `packets` and `options` as they are now. One whose checksum isn't that of `sums`, if
  // there are any, is deleted. Then calls `done`, unless Stop() came between.
  struct Unpacked {
    std::string fault;  // of the last packet that has one; the others are unpacked all the same
    enum { Missing, Changed, Damaged, Other } cause = Other;  // of that fault
    std::string diskFault;                                    // the last of them that the disk is to blame for
  };
  void unpack(const std::vector<std::string>& packets, const FilePack::Options& options,
              const Delegate<void(const Unpacked&)>& done, const std::vector<std::string>& sums = {});
  VersionItem m_item;
  size_t m_index = 0;
  ServerFile m_file;
  int32_t m_downloadedKb = 0;  // of complete packets
  bool m_bParsing = false, m_bDone = false;
  std::string m_strError;

 private:
  const double m_patience;
  double m_downBeginTimer = 0;
  int32_t m_begunKb = 0;        // that were there then
  std::shared_ptr<char> m_run;  // until Stop()
};

CLIENT_ENUM(eUpdateType, eAll, eUpdateA, eUpdateB, eBranch);

class UpdateChannel final : public PacketDownload {
 public:
  // The tag is for eBranch.
  explicit UpdateChannel(eUpdateType updateType, const std::string& branchTag = "");

  // cdnTopVersion: the latest version on the servers, or 0 when it isn't known. For `patience` see ServerFile.
  void DownloadVersionList(int32_t curResVersion, int32_t cdnTopVersion, const OnVersionLoaded& onVersionLoaded,
                           double patience = 0);
  bool NeedUpdate() const { return m_bNeedUpdate; }
  int32_t GetSrcVersion() const { return m_item.src_v; }
  int32_t GetDestVersion() const { return m_bNeedUpdate ? m_item.dest_v : m_curResVersion; }

  void StartUpdate();
  // The end of an update or of a check that found none: deletes the packets. Those of an update that failed stay for
  // the next try.
  void Clear();
  void Reset();

 private:
  std::string packetName(size_t i) const override;
  void OnPacketDownLoaded(const std::string& md5) override;
  void OnParsePacketDone(const Unpacked& unpacked);

  const bool m_bMain;    // the family that every client has
  std::string m_family;  // "a_" in version_list_a.txt and diff_a_1to2_0.zip
  int32_t m_curResVersion = 0;
  bool m_bNeedUpdate = false;
  bool m_bFetchedAgain = false;  // a packet that was gone
};

}  // namespace client
