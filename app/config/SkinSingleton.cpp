#include "app/config/SkinSingleton.h"

#include "app/util/HttpUtils.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"

namespace client {
namespace {

constexpr std::string_view folder = SkinSingleton::folder;

std::string cacheFolder() { return BuildConfig::GetWritePath() + std::string(folder); }

// "a/b.jpg" in version 4 is the file "a/b_4.jpg".
std::string versioned(const std::string& key, int32_t version) {
  const size_t dot = std::min(key.rfind('.'), key.size());
  return key.substr(0, dot) + "_" + toText(version) + key.substr(dot);
}

}  // namespace

// --- The list: texts with a uint16 length, int32, little-endian. A text and a number that nobody needs; the number of
// publishers, and for each its gid and its skin; the number of files, and for each "SKIN/path", MD5 and version.

void SkinVersionData::Parse(const std::string& path, const std::string& gid) {
  if (!fileExists(path)) return;
  try {
    KerrowStream list(readFile(path));
    const auto whole = [&](auto read) {
      if (list.Overrun()) throw BadData("the list is cut short");
      return read;
    };
    const auto text = [&] { return whole(list.ReadString()); };
    const auto number = [&] { return whole(list.ReadInt()); };
    const auto add = [](auto& map, const std::string& key, auto value) {
      if (!map.emplace(key, std::move(value)).second) throw BadData("twice in the list: " + key);
    };
    text();
    number();
    for (int32_t left = number(); left > 0; --left) {
      const std::string key = text(), name = text();
      if (key.ends_with(gid)) add(_gid2SkinDic, key, name);
    }
    const auto own = _gid2SkinDic.find(gid);
    const std::string skin = gid.empty() ? "" : own == _gid2SkinDic.end() ? "NAN" : own->second;
    for (int32_t left = number(); left > 0; --left) {
      const std::string key = text(), md5 = text();
      const int32_t version = number();
      if (key.starts_with(skin)) add(_skinResDic, key, SkinVerItem{md5, version});
    }
  } catch (const std::exception& e) {
    CLog::Error(std::string("SkinVersionData Parse Error ") + e.what());
  }
}

void SkinVersionData::clear() {
  _skinResDic.clear();
  _gid2SkinDic.clear();
}

std::string SkinVersionData::GetSkinName(const std::string& gid) const {
  if (const auto found = _gid2SkinDic.find(gid); found != _gid2SkinDic.end()) return found->second;
  if (!gid.empty()) CLog::Warn("gid：" + gid + "映射不到皮肤");
  return "";
}

const SkinVerItem* SkinVersionData::Find(const std::string& key) const {
  const auto found = _skinResDic.find(key);
  return found == _skinResDic.end() ? nullptr : &found->second;
}

std::string SkinVersionData::GetResSkinPath(const std::string& gid, const std::string& relpath) const {
  const std::string skin = GetSkinName(gid), key = skin + "/" + relpath;
  if (const SkinVerItem* item = Find(key)) return versioned(key, item->ver);
  if (!skin.empty()) CLog::Warn("gid：" + gid + " relpath:" + relpath + "获取不到皮肤资源");
  return "";
}

int32_t SkinVersionData::GetResVersion(const std::string& gid, const std::string& relpath) const {
  const SkinVerItem* item = Find(GetSkinName(gid) + "/" + relpath);
  return item ? item->ver : 0;
}

// --- The skin of this installation's publisher

SkinSingleton& SkinSingleton::Instance() {
  static SkinSingleton instance;
  return instance;
}

std::string SkinSingleton::listPath() { return BuildConfig::GetWritePath() + "/skin.bytes"; }

void SkinSingleton::init(const std::string& gid) {
  const SkinVersionData old = versionData;
  const std::string oldSkin = GetSkinName();
  _gid = gid;
  versionData.clear();
  versionData.Parse(listPath(), gid);
  try {
    makeFolders(cacheFolder());
  } catch (const IoError& e) {
    CLog::Error(e.what());
  }
  if (oldSkin.empty() || GetSkinName().empty()) return;
  for (const auto& [key, item] : old.GetSkinDic()) {
    const auto now = versionData.GetSkinDic().find(key);
    if (now != versionData.GetSkinDic().end() && now->second.ver <= item.ver) continue;
    try {
      deleteFile(under(cacheFolder(), versioned(key, item.ver)));
    } catch (const std::exception& e) {
      CLog::Error("skin file " + key + ": " + e.what());
    }
  }
}

std::string SkinSingleton::GetResSkinPathLocalOrUrl(const std::string& relpath) const {
  const std::string path = GetResSkinPath(relpath);
  if (path.empty()) return "";
  const std::string local = under(cacheFolder(), path);
  return fileExists(local) ? local : BuildConfig::CdnUrl + std::string(folder) + path;
}

bool SkinSingleton::LoadTexture(const std::string& path, Delegate<void(const std::string&, Texture2D*)> callback) {
  const std::string skin = GetResSkinPath(path);
  if (skin.empty()) return false;
  const std::string file = under(cacheFolder(), skin), remote = BuildConfig::CdnUrl + std::string(folder) + skin;
  const auto download = [=] { HttpUtils::Inst().GetTextureStr(remote, callback, file); };
  if (fileExists(file))
    HttpUtils::Inst().GetTextureStr(BuildConfig::ToUrlPath(file), [=](const std::string& url, Texture2D* texture) {
      texture ? callback(url, texture) : download();  // a damaged file is replaced
    });
  else
    download();
  return true;
}

bool SkinSingleton::LoadMovie(const std::string& path, Delegate<void(bool, const std::string&)> callback) {
  const std::string from = GetResSkinPathLocalOrUrl(path);
  if (from.empty()) return false;
  const std::string file = under(cacheFolder(), GetResSkinPath(path));
  if (from == file) {
    callback(true, file);
    return true;
  }
  HttpUtils::Inst().DownloadFile(from, file, [callback, file](WebRequest& request) {
    if (request.failed()) return callback(false, "error:networkerror");
    try {
      callback(true, file);
    } catch (const std::exception& e) {
      logException("A skin's movie", e);
      callback(false, "error:unknow");
    }
  });
  return true;
}

}  // namespace client
