// The steps of the start-up that bring the scripts up to date. The installation holds a pack of all scripts; it is
// copied to the writable folder, where updates merge newer scripts into it.
//
// The server has for each version V, with "64" for the width of pointers:
//   version_list_64_V.txt    a line for each package that leads to V: "START END SIZE MD5"; START 0 is the whole pack
//   LuaDiff64_0toV.txt       the paths of all scripts of V, a line each
//   LuaDiff64_STARTtoV.zip   these packages
//
// The pack is replaced only by one with the MD5 that is listed for the whole pack. Scripts in files have no such pack,
// so there each package's own MD5 counts.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "app/startup/InitCommandQueue.h"
#include "platform/base/bytes.h"
#include "platform/io/web_request.h"

namespace client {

struct LuaDiffHelper {
  static std::string PackPath();       // the writable pack
  static std::string InstalledPath();  // the installation's
  // Puts the latter in the former's place. Maybe in a later frame; the error is "" when that went well.
  static void CopyInstalled(const Delegate<void(const std::string& error)>& copied);

  // Unpacks a pack of the writable folder, into memory or to files, and notes the version. False when that fails.
  static bool UnPackDiff(const std::string& name, int32_t version);
  // Forgets all scripts but the installation's, and lets the player start anew.
  static void ClearLuaCache();
};

// Copies the installation's pack.
class LuaFirstUnPackStep final : public InitProcessStep {
 public:
  LuaFirstUnPackStep() : InitProcessStep(eInitStep::LuaFirstUnPackStep, {eInitStep::InitBuildConfigStep}) {}
  void Start() override;

 private:
  void LoadComplete(const std::string& error);
  void UnpackFinish(bool ok);
};

// Both updates: the list of packages, then the one that leads from the own version to the new one.
class LuaUpdateStep : public InitProcessStep {
 public:
  using InitProcessStep::InitProcessStep;

 protected:
  void DownloadVersionList();
  // The list is here and good.
  virtual void OnVersionList(const std::string& text) = 0;
  void DownloadLua(int32_t from);
  // The package is here and good.
  virtual void OnPackage(const Bytes& package) = 0;
  // There is one from this version.
  bool HasPackage(int32_t from) const { return versionConfigDic.count(from) != 0; }
  bool ParseVersionList(const std::string& text);

  std::string Url(const std::string& file) const;
  std::string PackageName() const;

  int32_t startVersion = 0;
  std::map<int32_t, std::string> versionConfigDic;  // the packages' MD5s by start version

 private:
  void OnVersionListDownloadComplete(WebRequest& request);
  void OnDownloadLuaComplete(WebRequest& request);
};

// Scripts in memory.
class LuaDiffJinHuaExStep final : public LuaUpdateStep {
 public:
  LuaDiffJinHuaExStep()
      : LuaUpdateStep(eInitStep::LuaDiffFuHuaExStep,
                      {eInitStep::LuaFirstUnPackStep, eInitStep::StartConfigStep, eInitStep::VerConfigStep}) {}
  void Start() override;

 private:
  bool IsListedPack(const std::string& md5);
  void OnVersionList(const std::string& text) override;
  void DownloadDiffVer();
  void OnDiffVerDownloadComplete(WebRequest& request);
  void OnPackage(const Bytes& package) override;
  void LoadLuaFromZip(int32_t version);
  void RestorePack();

  bool restored = false;
  std::string versionList;
  std::set<std::string> difflistDic;  // the paths of all scripts
};

// Scripts in files.
class LuaDiffJinHuaStep final : public LuaUpdateStep {
 public:
  LuaDiffJinHuaStep()
      : LuaUpdateStep(eInitStep::LuaDiffFuHuaStep,
                      {eInitStep::LuaFirstUnPackStep, eInitStep::StartConfigStep, eInitStep::VerConfigStep}) {}
  void Start() override;

 private:
  void OnVersionList(const std::string& text) override;
  void OnPackage(const Bytes& package) override;
};

}  // namespace client
