// PackageManager: the installation's resources that lie packed in containers, and which resources the installation has
// at all. A resource of a container waits until the container is unpacked into the folder of downloads.
//
// pack_desc.px describes all that.
#pragma once

#include <deque>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "core/frame/Singleton.h"
#include "platform/base/delegate.h"

namespace client {

class KerrowStream;
class ResInfo;

class PackageManager : public SingletonOf<PackageManager> {
 public:
  // The latest local file that is missing or damaged, for scripts that offer a repair.
  static inline bool LocalFileError = false;
  static inline std::string LocalFileErrorMes;
  // The first script that the engine starts, in the folder of unpacked scripts.
  static constexpr const char* LUA_CORE_SCRIPT = "Scripts/Varnel/LuaEngineBridge.lua";

  PackageManager() : SingletonOf(true, eSingletonInitDeclare::ePackageManager, eSingletonDeclare::ePackageManager) {}

  // Reads the description, and calls back once.
  void StartUnpack(const Delegate<void()>& callback);
  // The resource's file is still to come out of a container: have it unpacked.
  bool CheckAndTryUnpack(ResInfo& row);
  // It lies in a container that isn't unpacked yet. Doesn't ask the disk.
  bool IsPacked(const ResInfo& row) const;
  // What had been unpacked was deleted: it is unpacked again when it is needed.
  void ForgetUnpacked();

  // The installation has it: it isn't part of the extra package.
  bool IsFirstRes(const ResInfo& row) const;
  bool IsFirstResId(int32_t id) const { return !m_mapFirstResId.contains(id); }
  // Reads what belongs to the extra package anew, from the description that came with an update. A missing or damaged
  // one changes nothing.
  void CheckParsePackDescConfig(const std::string& filePath);

  // Unpacks the installation's scripts unless that was done. The callback hears whether they are there.
  void CheckUnpackLua(bool b64Bit, const Delegate<void(bool)>& callback);

  void InitSingleton() override {}
  void UnInitSingleton() override;
  bool IsAutoUpdate(bool) override { return true; }
  void UpdateForCreate(float fTime, float fDTime) override;

 private:
  struct Container {
    std::string path;  // below the installation, without ".zip"
    enum { Packed, Waiting, Unpacking, Unpacked } state = Packed;
  };
  struct Description;
  static Description read(KerrowStream& in, const char* wrongHeader);
  Container* containerOf(const ResInfo& row);
  void unpack(size_t container);

  bool m_loaded = false;
  std::vector<Container> m_containers;
  std::unordered_map<int32_t, size_t> m_mapResId;  // resource to container
  std::unordered_set<int32_t> m_mapFirstResId;     // resources of the extra package
  std::deque<size_t> m_waitingKeyList;
  int32_t m_running = 0;
};

}  // namespace client
