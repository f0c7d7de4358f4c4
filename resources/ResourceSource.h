// ResourceSource: what the resource system asks of the downloads. Until they put themselves in place it reads plain
// files: downloaded copies first, then the installation.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"

namespace client {

class ResInfo;
class Resource;

class ResourceSource {
 public:
  static ResourceSource& Inst();
  // None: plain files again.
  static void SetInst(std::unique_ptr<ResourceSource> source);

  virtual ~ResourceSource() = default;

  // Fetches the resource's file. False when it can't now: the resource waits and is offered again.
  // Once the resource has its bytes (SetStream) or its bundle (SetAB, TryLoadAB), or the state eNoFile, it goes to
  // ResourceSingleton::OnDownLoadend; later, or already within this call.
  virtual bool HelpMe(const std::shared_ptr<Resource>& res) = 0;
  // How many wait; once a frame.
  virtual void AdjustDownloadHelper(int32_t nWaitNums) {}
  // At the end of each frame's work.
  virtual void Update() {}

  // The file belongs to the installation, not to the extra package.
  virtual bool IsFirstRes(const ResInfo& resinfo) { return true; }
  // Makes the installed package ready and calls back, once.
  virtual void StartUnpack(const Delegate<void()>& done) { done(); }
  // Reads which resources belong to the installation.
  virtual void CheckParsePackDescConfig(const std::string& filePath) {}
  // The version of the resources that are installed.
  virtual int32_t LoadVersion();
};

}  // namespace client
