// SkinSingleton: pictures and movies of the app that a publisher replaces by its own. A list from the server names the
// skin of each publisher (gid) and the versions of its files, which are downloaded when they are needed.
//
//   if (!SkinSingleton::Instance().LoadTexture("Login/background.jpg", ...)) ...     // this publisher has none
//
// Main thread.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/io/web_request.h"

namespace platform {
class Texture2D;
}

namespace client {

struct SkinVerItem {
  std::string md5;
  int32_t ver = 0;
};

// The list, as far as it concerns one publisher.
class SkinVersionData {
 public:
  // Adds what the file says. A damaged one is logged; what stood before the damage counts.
  void Parse(const std::string& path, const std::string& gid);
  void clear();

  // "" when there is none.
  std::string GetSkinName(const std::string& gid) const;
  // "blue/Login/background_4.jpg"; "" when the skin doesn't replace this file.
  std::string GetResSkinPath(const std::string& gid, const std::string& relpath) const;
  int32_t GetResVersion(const std::string& gid, const std::string& relpath) const;  // 0 in that case
  const std::map<std::string, SkinVerItem>& GetSkinDic() const { return _skinResDic; }

 private:
  const SkinVerItem* Find(const std::string& key) const;

  std::map<std::string, SkinVerItem> _skinResDic;  // by "SKIN/relative path"
  std::map<std::string, std::string> _gid2SkinDic;
};

class SkinSingleton {
 public:
  static SkinSingleton& Instance();
  static constexpr std::string_view folder = "/zoket/";  // on the server and on the disk

  // Takes up the stored list for this publisher, and deletes files that it has newer ones for.
  void init(const std::string& gid);
  // Gets this version of the list unless it is here; calls back with 0. When that fails, the player is asked and
  // `again` begins anew.
  void UpdateSkinVersion(int32_t skinVer, Delegate<void(int32_t)> callback, Delegate<void()> again);

  // The following are "" or 0 for files that the skin doesn't replace.
  std::string GetSkinName() const { return versionData.GetSkinName(_gid); }
  std::string GetResSkinPath(const std::string& relpath) const { return versionData.GetResSkinPath(_gid, relpath); }
  int32_t GetResVersion(const std::string& relpath) const { return versionData.GetResVersion(_gid, relpath); }
  // The file if it was downloaded, else its address.
  std::string GetResSkinPathLocalOrUrl(const std::string& relpath) const;

  // False for a file that the skin doesn't replace. The texture is nullptr when it can't be had.
  bool LoadTexture(const std::string& path, Delegate<void(const std::string& url, Texture2D*)> callback);
  // Calls back with the path of a movie file on the disk, or with an error.
  bool LoadMovie(const std::string& path, Delegate<void(bool ok, const std::string& pathOrError)> callback);

 private:
  static std::string listPath();
  void OnSkinBytesDownloadComplete(WebRequest& request);

  SkinVersionData versionData;
  std::string _gid;
  int32_t _skinVer = 0;
  Delegate<void(int32_t)> OnUpdateSkinCallback;
  Delegate<void()> _again;
};

}  // namespace client
