// The steps of the start-up that bring the program's own code up to date, where the settings allow it
// (CodeLoader.h). They download and check it; it runs after the program has started anew.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "app/startup/InitCommandQueue.h"
#include "platform/base/bytes.h"
#include "platform/io/web_request.h"

namespace client {

// A patch of the compiled code, from the server's packages for this processor:
//   version_list_V_ABI.txt          a line for each: "START END SIZE MD5"
//   tarvicDiff_STARTtoV_ABI.zip     the package
class TarvicDiffJinHuaStep final : public InitProcessStep {
 public:
  TarvicDiffJinHuaStep()
      : InitProcessStep(eInitStep::TarvicDiffFuHuaStep,
                        {eInitStep::StartConfigStep, eInitStep::VerConfigStep, eInitStep::LuaFirstUnPackStep}) {}
  void Start() override;
  // The server has a newer one, and it can be used here.
  static bool IsDue();

 private:
  // Whether the operator has taken the patch back: a lower version is announced than that of the patch.
  static bool IsTakenBack();
  void DropPatch();
  void DownloadVersionList();
  void OnVersionListDownloadComplete(WebRequest& request);
  void DownloadTarvic();
  void OnDownloadTarvicComplete(WebRequest& request);
  bool Apply(const std::string& package);

  std::map<int32_t, std::string> packages;  // their MD5s by start version
  int32_t _startVersion = 0;
  std::string _tarvicDiffFileName;
};

// A whole module of managed code: NAME_V.dll. The start configuration must tell its MD5 in a line "codeMd5".
// An installation that has a library of code (CodeLoader.h) gets that instead, and its metadata NAME_V.dat with the MD5
// of a line "codeMetaMd5": both files are replaced, or neither.
class DllJinHuaStep final : public InitProcessStep {
 public:
  DllJinHuaStep() : InitProcessStep(eInitStep::DllFuHuaStep, {eInitStep::StartConfigStep}) {}
  void Start() override;
  static bool IsDue();
  static bool CheckPCBuildMode();  // there is such a library

 private:
  void ReqDllHeadInfo();
  void OnHeadInfo(int64_t size);
  void OnOk();
  void LoadDll(WebRequest& request);
  void DownloadMetaData();
  void LoadMetaData(WebRequest& request);
  static void DeleteOldPCDll();

  std::string dllUrl, metaDataUrl;  // the second only with a library
  Bytes tempDllBytes;               // that library, until its metadata is there
  int32_t downloadTimes = 0;
};

// In the former's place: the module in a pack, NAME_V.zip, with its MD5 in a line "codeZipMd5". It is unpacked into
// the installation's folder Managed. The usual start doesn't use it.
class DllZipHotLoaderStep final : public InitProcessStep {
 public:
  DllZipHotLoaderStep() : InitProcessStep(eInitStep::DllFuHuaStep, {eInitStep::StartConfigStep}) {}
  void Start() override;

 private:
  void Download();
  void OnDownloadDllZipComplete(WebRequest& request);
};

}  // namespace client
