// PacketChannel: the extra package: the resources that the first installation doesn't carry. All of its packets are
// downloaded, which may be paused and goes on after a restart; then all are unpacked.
#pragma once

#include "resources/update/UpdateChannel.h"

namespace client {

class PacketChannel final : public PacketDownload {
 public:
  // The package of that version. For `patience` see ServerFile.
  void DownloadVersionList(int32_t desVersion, const OnVersionLoaded& onVersionLoaded, double patience = 0);

  // From the first packet on; those that are complete take no time.
  void StartUpdate();
  void Update() override;
  // False when everything is downloaded. What is there stays.
  bool PauseUpdate();
  // Deletes the packets of a package that is unpacked.
  void Clear();
  void Reset();

  // Never goes back.
  float GetDownloaded() const override;

  // A whole file, at once. Throws IoError.
  static KerrowStream LoadStreamSync(const std::string& filePath);

 private:
  std::string packetName(size_t i) const override;
  void OnPacketDownLoaded(const std::string& md5) override;
  void OnUnpacked(const Unpacked& unpacked);

  int32_t m_destVersion = 0;
  bool m_bPausing = false;
  bool m_bStopped = false;  // by somebody else
  mutable float m_lastDownloadedSize = 0;
};

}  // namespace client
