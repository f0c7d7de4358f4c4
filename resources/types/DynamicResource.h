// DynamicResource: a file that no row of the resource table describes, fetched by a path or an address; see
// ResourceSingleton::DownDynamicResource. Its number is one of eleven that are lent in turn.
#pragma once

#include <string>

#include "resources/ResourceManager.h"

namespace client {

class DynamicResource final : public Resource {
 public:
  // The row's m_ResExr: where the address comes from.
  static constexpr int32_t FLAG_DYNAMIC_LOCAL = 0, FLAG_DYNAMIC_HTTP = 1;

  explicit DynamicResource(const ResInfoPtr& resinfo);

  // Of the file that a download by addresses has saved; "" until it is complete.
  std::string m_strMD5;
  std::string m_strDiskFault;  // why that file can't be written, if so
  std::string m_strTrouble;    // why nothing of it has come for a while, if so
  bool m_bDropped = false;     // nobody waits for it any more: its download ends
  double m_fPatience = 0;      // after so many seconds without a byte it is given up; 0: never
  // The most bytes that the next such file may have.
  static inline int64_t s_nMostBytes = 0;
  // The requester takes the bytes.
  bool IsPopStream = false;
  StreamPtr PopStream();

  // The address that is the next to try; "" when there is none left.
  std::string GetFullUrl() override;
  bool UseHttp() const override { return m_bUseHttp; }
  bool IsDynamicRes() const override { return true; }
  bool IsAskedAgain() const override { return false; }  // whoever asked hears of the failure
  bool IsLoadAssetBundle() const override { return false; }
  bool IsLoadBytes() const override { return true; }
  bool Compress() const override { return false; }
  bool IsLoaded() const override { return m_bIsLoaded || GetStream(); }
  void OnLoaded(int32_t nUseData) override;
  void OnLoadFailed() override;

 protected:
  bool _LoadByCustom() override { return true; }
  void _DestoryRes() override { m_bIsLoaded = false; }
  const std::vector<int32_t>* GetNeedResources() override { return nullptr; }

 private:
  bool m_bIsLoaded = false, m_bUseHttp = false;
};

class DynamicResourceManager final : public ResourceManager {
 public:
  DynamicResourceManager() : ResourceManager(eResType::eDynamic, "dynamic_res") {
    m_fCacheTime = 0;
    m_bCanAutoUnload = true;
  }
  // The next free number, or 0.
  int32_t GetFreeResId();
  bool CheckIsFree(int32_t resId);

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override { return std::make_shared<DynamicResource>(resInfo); }

 private:
  int32_t m_nLastResId = 0;
};

}  // namespace client
