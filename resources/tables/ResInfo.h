// ResInfo: the row of one resource: what it is, and under which paths its file is looked for.
//
// A file lies in the installation (s_readonlyPath), in the folder of downloads (s_writablePath) or on the content
// server. The resource table and everybody who uses the resource share the row.
#pragma once

#include <memory>
#include <string>

#include "core/LeakTracker.h"
#include "platform/base/value.h"
#include "resources/tables/ResType.h"

namespace client {

class KerrowStream;
class ResInfo;
using ResInfoPtr = std::shared_ptr<ResInfo>;

class ResInfo : public LeakTracker {
 public:
  // Both end in "/"; the engine facade sets them at start.
  static inline std::string s_writablePath, s_readonlyPath;

  int32_t m_ResID;
  std::string m_OrgName;  // as the table writes it; name() may be in lower case
  std::string m_Url;      // the folder, ending in "/"
  eResType m_Type;
  int32_t m_Version;
  int32_t m_Size;  // bytes of the file
  std::string m_MD5 = "0";
  int32_t m_ResExr = 0;          // what it says depends on the type
  std::string m_ExtString;       // so does this
  Value m_ResExrobj;             // what the last request handed on to its callback
  int32_t m_DownLoadWeigth = 2;  // 0 is fetched first, 5 last
  bool m_bIsFirstRes = true;     // the file came with the installation
  bool m_CheckCache = true, m_bFromServer = true;

  ResInfo(std::string sName, std::string sUrl, int32_t nVer, eResType nType, int32_t nSize, int32_t uRID);

  // False when the name or the folder would lead out of the folder that holds all resources. Rows that come from
  // outside are checked before they are used.
  bool IsSafe() const;

  // Folder, name and extension: "ui/button.assetbundle". The longer ones are kept once they were made.
  const std::string& GetShortPath();
  std::string GetResFilePath() const;
  std::string GetShortPathWithoutExt() const { return m_Url + name(); }
  // The same as the installation has it, and the one of the two that holds for this row.
  const std::string& GetChangedShortPath();
  const std::string& GetRealShortPath() { return m_bIsFirstRes ? GetChangedShortPath() : GetShortPath(); }
  // Where the file is read from unless it was downloaded: a path or an address.
  std::string GetDefaultPrefixUrl() const;
  const std::string& GetFullPath();
  std::string ReCreateFullPath();
  std::string AppendVersionStrToUrl(const std::string& url) const;
  // Where a download of it lies, with its version in the name: of the row, or of a later patch of this one file.
  const std::string& GetWritablePath();
  const std::string& GetWritablePathWithMaxVersion(int32_t maxVersion);
  std::string WritablePath(int32_t version) const;  // of that version

  // Reading throws BadData for a row that isn't safe.
  void LoadFromStream(KerrowStream& f);
  void WriteToStream(KerrowStream& f) const;
  // All of it, for logs.
  std::string ToString() const;

 private:
  std::string extension() const { return ResType::Type2ExtString(m_Type); }

  std::string m_writableFullPath, m_shortPath, m_fullPath, m_changedUrl, m_changedShortPath;
  bool m_bFullPathIsFirst = true;  // what m_bIsFirstRes was for m_fullPath
};

}  // namespace client
