/*
 * Fetches a list of single resources one after another with one ServerFile. ParseResNames fills
 * the list, StartUpdate begins at its front, and each success starts the next file, as long as
 * Update keeps being called. A failure stops the chain, with the reason in GetError and IsDone
 * still false.
 */
#include "resources/update/JinhuaChannel.h"

#include <algorithm>
#include <cmath>

#include "core/LDebug.h"
#include "platform/app/time.h"
#include "platform/base/number.h"
#include "resources/ResourceSingleton.h"

namespace client {

namespace {

// The local name never has a version below the table's: with 5 in the table, a request for 3 gives
// 5 and one for 7 gives 7.
std::string pathOf(const ResInfo& row, int32_t version) { return row.WritablePath(std::max(row.m_Version, version)); }
// The version goes before the extension, as in "_3004"; below 1 the plain path is used.
std::string serverPath(ResInfo& row, int32_t version) {
  if (version < 1) return row.GetShortPath();
  return row.GetShortPathWithoutExt() + "_" + toText(version) + ResType::Type2ExtString(row.m_Type);
}

}  // namespace

void JinhuaChannel::ParseResNames(const std::vector<std::string>& vResIDAndVersion) {
  Clear();
  for (const std::string& text : vResIDAndVersion) {
    const size_t bar = text.find('_');
    // Without a bar, find gives npos and substr takes the whole text as the id.
    const auto id = parseInt32(std::string_view(text).substr(0, bar));
    const auto version = bar == text.npos ? 0 : parseInt32(std::string_view(text).substr(bar + 1));
    if (!id || !version) {
      m_strError = version ? "单独热px更传入的参数" + text + "格式不对,正确px格式例如:资源ID_版本号,请检查!"
                           : "单独jinhua传px入的参数" + text + "格式不对,正确格px式例如:2_3004,请检查!";
      return LDebug::Error(m_strError);
    }
    const ResInfoPtr row = ResourceSingleton::Inst()->GetResInfo(*id);
    if (!row) {
      LDebug::Warning("单独热px更传入资源ID和版本号找不到相px应配置,请检查参px数是否正常:", text);
      continue;
    }
    // Of a repeated id the first version stays, and its size is counted once.
    if (!m_mapResID2Version.add(*id, *version).second) continue;
    m_jinhuaResList.push_back({row, *version});
    m_jinhuaResSize += row->m_Size;
    LDebug::Log("jinhua res " + row->m_OrgName, " resIDAndVersion=", text);
  }
}

// Keeps the parsed list, so after a failure this starts again from the first file.
void JinhuaChannel::StartUpdate() {
  m_strError.clear();
  m_jinhuaIndex = 0;
  m_currentSize = 0;
  m_beginTimer = secondsSinceStart();
  ServerFile::BeginWithFirstServer();
  Download();
}

void JinhuaChannel::Download() {
  // An empty list is done at once, without a request.
  m_bDone = m_jinhuaIndex >= m_jinhuaResList.size();
  if (m_bDone) return;
  const auto& [row, version] = m_jinhuaResList[m_jinhuaIndex];
  m_file.FetchAnew(pathOf(*row, version), serverPath(*row, version), ServerFile::kMostBytes, "",
                   bind<&JinhuaChannel::OnDownLoaded>(this), ServerFile::kPatience);
}

void JinhuaChannel::OnDownLoaded(const std::string& md5) {
  const auto& [row, version] = m_jinhuaResList[m_jinhuaIndex];
  if (md5.empty()) {
    m_strError = "单独jinhua下载失败,请检查服务器配置是否正确: " + serverPath(*row, version);
    return LDebug::Warning(m_strError);
  }
  // Rounded down for each file: two of 1800 bytes give 2, while the total of 3600 bytes gives 3.
  // GetDownloaded therefore returns the total once all is done.
  m_currentSize += row->m_Size / 1024;
  ++m_jinhuaIndex;
  LDebug::Log("jinhua download ok ", pathOf(*row, version),
              " " + toText(uint64_t(m_jinhuaIndex)) + " / " + toText(uint64_t(m_jinhuaResList.size())));
  Download();
}

float JinhuaChannel::GetDownloaded() const {
  if (m_bDone) return float(GetJinHuaKb());
  const int32_t coming = m_jinhuaIndex < m_jinhuaResList.size() ? m_jinhuaResList[m_jinhuaIndex].row->m_Size : 0;
  return float(m_currentSize) + std::floor(m_file.Progress() * float(coming) / 1024);
}
float JinhuaChannel::GetSpeed() const {
  // The lower bound avoids a division by zero right after the start.
  return GetDownloaded() / std::max(0.01f, float(secondsSinceStart() - m_beginTimer));
}

void JinhuaChannel::Clear() {
  // Dropped before the list is emptied, because OnDownLoaded indexes into it.
  m_file.Drop();
  m_jinhuaResList.clear();
  m_mapResID2Version.clear();
  m_jinhuaResSize = 0;
  m_bDone = false;
  m_strError.clear();
}

}  // namespace client
