#include "resources/tables/ResInfo.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/number.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "platform/io/url.h"
#include "resources/Resource.h"
#include "resources/tables/EncryptResInfo.h"

namespace client {

ResInfo::ResInfo(std::string sName, std::string sUrl, int32_t nVer, eResType nType, int32_t nSize, int32_t uRID)
    : LeakTracker(sName),
      m_ResID(uRID),
      m_OrgName(std::move(sName)),
      m_Url(std::move(sUrl)),
      m_Type(nType),
      m_Version(nVer),
      m_Size(nSize) {}

bool ResInfo::IsSafe() const {
  try {
    under("", GetShortPathWithoutExt());
    return true;
  } catch (const BadData&) {
    return false;
  }
}

const std::string& ResInfo::GetShortPath() {
  if (m_shortPath.empty()) m_shortPath = GetResFilePath();
  return m_shortPath;
}

std::string ResInfo::GetResFilePath() const { return GetShortPathWithoutExt() + extension(); }

const std::string& ResInfo::GetChangedShortPath() {
  if (m_changedShortPath.empty()) {
    m_changedUrl = EncryptResInfo::GetEncodeUrl(m_Url);
    m_changedShortPath = m_changedUrl + EncryptResInfo::GetEncodeStr(name() + extension());
  }
  return m_changedShortPath;
}

std::string ResInfo::GetDefaultPrefixUrl() const {
  if (!GlobalConfig::s_PlatformFlash && !GlobalConfig::s_IsMiniClient && m_bIsFirstRes) return s_readonlyPath;
  return Resource::s_FilePath + "/StreamingAssets/";
}

const std::string& ResInfo::GetFullPath() {
  if (!m_fullPath.empty() && m_bFullPathIsFirst == m_bIsFirstRes) return m_fullPath;
  m_bFullPathIsFirst = m_bIsFirstRes;
  const std::string prefix = GetDefaultPrefixUrl();
  const auto escaped = [](const std::string& path) { return escapeUrlPath(replaceAll(path, "\\", "/")); };
  if (!prefix.starts_with("http"))
    m_fullPath = prefix + GetRealShortPath();
  else if (m_Version == 0)
    m_fullPath = prefix + escaped(GetRealShortPath());
  else
    m_fullPath = joinPath(joinPath(replaceAll(prefix, "\\", "/"), escaped(m_Url)),
                          escaped(name() + "_v" + toText(m_Version) + extension()));
  return m_fullPath;
}

std::string ResInfo::ReCreateFullPath() {
  return GlobalConfig::s_IsMiniClient ? AppendVersionStrToUrl(GetFullPath()) : GetFullPath();
}

std::string ResInfo::AppendVersionStrToUrl(const std::string& url) const {
  return url + "?" + (GlobalConfig::s_UseCache ? toText(m_Version) : toText(randomFloat() * 100000000));
}

std::string ResInfo::WritablePath(int32_t version) const {
  return s_writablePath + GetShortPathWithoutExt() + "_v" + toText(version) + extension();
}

const std::string& ResInfo::GetWritablePath() {
  const auto& patches = GlobalConfig::s_mapResID2Version;
  const int32_t* patched = patches ? patches->find(m_ResID) : nullptr;
  if (patched && m_Version < *patched) {
    m_writableFullPath = WritablePath(*patched);
    LDebug::Log("资源" + toText(m_ResID), "的加载px路径是", m_writableFullPath, 2);
  } else if (m_writableFullPath.empty()) {
    m_writableFullPath = WritablePath(m_Version);
  }
  return m_writableFullPath;
}

// A later version's path becomes the row's own.
const std::string& ResInfo::GetWritablePathWithMaxVersion(int32_t maxVersion) {
  if (maxVersion > m_Version) return m_writableFullPath = WritablePath(maxVersion);
  if (m_writableFullPath.empty()) m_writableFullPath = WritablePath(m_Version);
  return m_writableFullPath;
}

void ResInfo::LoadFromStream(KerrowStream& f) {
  m_ResID = f.ReadInt();
  m_OrgName = f.ReadString();
  setName(m_OrgName);
  m_Size = f.ReadInt();
  m_Version = f.ReadInt();
  m_Url = f.ReadString();
  m_Type = ResType::String2Type(f.ReadString(), true);
  m_ResExr = f.ReadInt();
  m_MD5 = f.ReadString();
  m_ExtString = f.ReadString();
  m_writableFullPath = m_shortPath = m_fullPath = m_changedUrl = m_changedShortPath = "";
  if (!IsSafe()) throw BadData("resource " + toText(m_ResID) + " has the path " + GetShortPathWithoutExt());
}

void ResInfo::WriteToStream(KerrowStream& f) const {
  f.WriteInt(m_ResID);
  f.WriteString(m_OrgName);
  f.WriteInt(m_Size);
  f.WriteInt(m_Version);
  f.WriteString(m_Url);
  f.WriteString(ResType::Type2String(m_Type));
  f.WriteInt(m_ResExr);
  f.WriteString(m_MD5);
  f.WriteString(m_ExtString);
}

std::string ResInfo::ToString() const {
  const std::pair<const char*, std::string> fields[] = {
      {"m_CheckCache:", toText(m_CheckCache)},
      {" m_bFromServer:", toText(m_bFromServer)},
      {" m_Type:", ResType::MemberName(m_Type)},
      {" m_Version:", toText(m_Version)},
      {" m_ResExr:", toText(m_ResExr)},
      {" m_ExtString:", m_ExtString},
      {" m_ResID:", toText(m_ResID)},
      {" m_MD5:", m_MD5},
      {" m_OrgName:", m_OrgName},
      {" m_Url:", m_Url},
      {" m_bIsFirstRes:", toText(m_bIsFirstRes)},
      {" m_writableFullPath:", m_writableFullPath},
      {" m_shortPath:", m_shortPath},
      {" m_fullPath:", m_fullPath},
      {" m_changedUrl:", m_changedUrl},
      {" m_changedShortPath:", m_changedShortPath},
  };
  std::string text;
  for (const auto& [label, value] : fields) text += label + value;
  return text;
}

}  // namespace client
