/*
 * Keeps the rows of the resource table in memory, by number in m_mapResinfo and by name in
 * m_mapNameResInfo; both share the same ResInfo objects. _Load fills them from the parsed table,
 * and _Save writes the rows back from the map by number. Loading fills the name map only in
 * development or debug mode. Apart from that, kRanges says which numbers belong to a type, for
 * checking numbers and handing out new ones.
 */
#include "resources/tables/AllResinfo_Csv.h"

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/base/text.h"

namespace client {

namespace {

// The numbers of a type: the first of them, and the first beyond.
struct Range {
  eResType type;
  int32_t base, end;
};
constexpr int32_t kOpen = INT32_MAX, kNone = 0;  // none: numbers are handed out, but no range is checked
using G = GlobalConfig;
// Many ranges end where another's begins: eTex at eAnim's first number, eAnim at eMaterial's.
// Types with the same range, such as eShader and eMaterial, also share one counter in
// EditorGenResID, so it gives them different numbers.
constexpr Range kRanges[] = {
    {eResType::eTex, G::s_TexResBeing, G::s_AnimResBeing},
    {eResType::eUITex, G::s_TexResBeing, G::s_AnimResBeing},
    {eResType::eBone, G::s_BoneResBeing, G::s_StroyResBeing},
    {eResType::eEffect, G::s_EffectResBeing, G::s_ExtEffectResBeing},
    {eResType::eModel, G::s_ModelResBeing, G::s_EffectResBeing},
    {eResType::eSceneCfg, G::s_SceneCfgResBeing, G::s_EnvironmentResBeing},
    {eResType::eShader, G::s_MaterialResBeing, G::s_SceneCfgResBeing},
    {eResType::eMaterial, G::s_MaterialResBeing, G::s_SceneCfgResBeing},
    {eResType::eSprite2D, G::s_Sprite2DBeing, G::s_UIAtlasResBeing},
    {eResType::eAnim, G::s_AnimResBeing, G::s_MaterialResBeing},
    {eResType::eUVAnim, G::s_UVAnimResBeing, G::s_SoundResBeing},
    {eResType::eTerrain, G::s_TerrainResBeing, G::s_SpriteResBeing},
    {eResType::eMerger, G::s_MergerBeing, G::s_TerrainResBeing},
    {eResType::ePlumeResource, G::s_PlumeResBeing, G::s_MeshBeing},
    {eResType::eMesh, G::s_MeshBeing, G::s_MergerBeing},
    {eResType::eSound, G::s_SoundResBeing, G::s_Sprite2DBeing},
    {eResType::eCutScene, G::s_CutSceneResBeing, kOpen},
    {eResType::eEnvironment, G::s_EnvironmentResBeing, G::s_BoneResBeing},
    {eResType::eUIAtlas, G::s_UIAtlasResBeing, G::s_UIFontResBeing},
    {eResType::eUIFont, G::s_UIFontResBeing, G::s_UITextureResBeing},
    {eResType::eSprite, G::s_SpriteResBeing, G::s_Skeleton2DResBeing},
    {eResType::eSkeletonModel2D, G::s_Skeleton2DResBeing, G::s_CutSceneResBeing},
    {eResType::eOriginMovie, G::s_MovieResBeing, kOpen},
    {eResType::eFont, G::s_FontResBeing, kNone},
    {eResType::eCustom, G::s_CustomResBeing, kNone},
    {eResType::eVideo, G::s_VideoResBeing, kNone},
};
const Range* rangeOf(int32_t type) {
  for (const Range& range : kRanges)
    if (range.type == type) return &range;
  return nullptr;
}

using Type = eCsvValueType;
struct Column {
  const char *name, *title;
  Type type;
};
// The order is that of the idx_ constants, ResID 0 to ExtString 8, and of the values in _Save; all
// three must change together.
constexpr Column kColumns[] = {
    {"ResID", "ID", Type::eTypeInt},
    {"ResName", "文件", Type::eTypeString},
    {"Size", "大小", Type::eTypeInt},
    {"version", "版本只会增加", Type::eTypeInt},
    {"url", "路径", Type::eTypeString},
    {"type", "类型（只能是如下几种 model tex bone effect sceneCfg csvList resinfo model）", Type::eTypeString},
    {"resexr", "资源信息扩展", Type::eTypeInt},
    {"MD5", "资源码", Type::eTypeString},
    {"ExtString", "扩展字符串", Type::eTypeString},
};

}  // namespace

AllResinfo_Csv::AllResinfo_Csv() {
  m_bOnlyLoadCsv = false;
  // All checksums differ, so they would only fill the pool.
  if (!GlobalConfig::s_IsMiniClient) m_mapSkipStrPool = {idx_MD5};
}

void AllResinfo_Csv::ReCreateCSVTitle() {
  CsvEx::Texts names, titles;
  std::vector<Type> types;
  for (const Column& column : kColumns) {
    names.push_back(column.name);
    titles.push_back(column.title);
    types.push_back(column.type);
  }
  SetTitle(titles, names, types);
}

// m_EditorMapResinfo stays, so EditorGenResID goes on counting after the table is cleared.
void AllResinfo_Csv::ClearCsv() {
  CsvWrapper::ClearCsv();
  m_mapNameResInfo.clear();
  m_mapResinfo.clear();
}

eCsvErrorInfo AllResinfo_Csv::LoadStream(KerrowStream& stream) {
  Csv().m_bReadSkipped = true;  // repairs check files against their checksums
  return CsvWrapper::LoadStream(stream);
}

void AllResinfo_Csv::_Load() {
  // Only tables read as text get the checks of development; a binary one skips them, whatever the
  // mode.
  const bool develop = GlobalConfig::UseDevelop() && !m_csv->IsBytes;
  const bool byName = m_csv->IsBytes ? GlobalConfig::UseDebug() : develop;
  if (m_csv->IsBytes) LDebug::Warning("Resinfo表暂时还添加name的字典，之后发布版本要去掉");
  for (int32_t row = 0, rows = m_csv->GetRows(); row < rows; ++row) {
    const int32_t id = m_csv->GetIntData(row, idx_ResID);
    const std::string name = m_csv->GetData(row, idx_ResName);
    const int32_t size = m_csv->GetIntData(row, idx_Size), version = m_csv->GetIntData(row, idx_version);
    std::string url = m_csv->GetData(row, idx_url);
    eResType type = ResType::String2Type(m_csv->GetData(row, idx_type), false);
    const int32_t exr = m_csv->GetIntData(row, idx_resexr);
    std::string md5 = m_csv->GetData(row, idx_MD5), text = m_csv->GetData(row, idx_ExtString);

    const auto label = [&] { return toText(id) + "--" + name; };
    if (develop && toLower(url) != url) {
      logError("ResInfo表中url不允许存在大写！！" + url);
      url = toLower(url);
    }
    if (type == eResType::eUnDefine) {
      if (m_csv->IsBytes) LDebug::Error("不支持的资源：", label());
      continue;
    }
    // The start of the path decides: ui/icon becomes eUITex, maps/ui/icon stays eTex. In
    // development the url is in lower case by now, so UI/icon counts as well.
    if (type == eResType::eTex && url.starts_with("ui/")) type = eResType::eUITex;
    const auto info = std::make_shared<ResInfo>(name, std::move(url), version, type, size, id);
    if (!info->IsSafe()) {
      LDebug::Error("the resource's path leads out of its folder: ", label());
      continue;
    }
    if (develop) info->setName(toLower(name));
    info->m_ResExr = exr;
    info->m_MD5 = std::move(md5);
    info->m_ExtString = std::move(text);

    // In development the first row wins: after 5 named a, a row 6 named a goes into neither map.
    // Outside it, neither this check nor the next one runs.
    if (develop && m_mapNameResInfo.contains(name)) {
      LDebug::Error("读取到一个重名资源(" + name + ") 新id(" + toText(id) + "), 抛弃新id");
      continue;
    }
    if (const ResInfoPtr* old = develop ? m_mapResinfo.find(id) : nullptr) {
      LDebug::Error(
          "读取到一个重复资源Id(" + toText(id) + ") 原资源名(" + (*old)->m_OrgName + ") 新资源名(" + name + "),",
          "新资源在表中有一个重名资源，抛弃新资源信息");
      continue;
    }
    m_mapResinfo.set(id, info);
    // Without byName the loaded rows are missing from the name map, and AddRes meets them by
    // number only.
    if (byName) m_mapNameResInfo.set(name, info);
  }
}

void AllResinfo_Csv::_Save(bool bClearOldData) {
  CsvWrapper::_Save(bClearOldData);
  for (const auto& [id, info] : m_mapResinfo)
    addRow({id, info->m_OrgName, info->m_Size, info->m_Version, info->m_Url, ResType::Type2String(info->m_Type),
            info->m_ResExr, info->m_MD5, info->m_ExtString});
}

std::string AllResinfo_Csv::GetNameById(int32_t uID) const {
  const ResInfoPtr row = GetResInfo(uID);
  return row ? row->m_OrgName : "nullres";
}

int32_t AllResinfo_Csv::GetIdByName(std::string_view strname) const {
  // The error doesn't end the call: the lookup goes on and finds what _Load or AddRes put into the
  // name map.
  if (!GlobalConfig::UseDevelop()) LDebug::Error("GetIdByName is forbidden when UseDevelop is false !!!");
  const ResInfoPtr row = m_mapNameResInfo.get(strname);
  return row ? row->m_ResID : 0;
}

// One new row can push out two: with 1001 named a and 1002 named b, adding 1001 named b removes
// 1002 for its name, then the old 1001 for its number, and leaves one row.
void AllResinfo_Csv::AddRes(const ResInfoPtr& info) {
  if (!info) return LDebug::Error("nani!!");
  const bool tool = GlobalConfig::s_EngineMode == 1;
  if (const ResInfoPtr old = m_mapNameResInfo.get(info->m_OrgName)) {
    // The pointer is a copy and keeps the row alive while RemoveRes, which gets a reference,
    // erases it from both maps.
    RemoveRes(*old);
    if (!tool) LDebug::Error("添加了重名资源", info->m_OrgName);
  }
  if (const ResInfoPtr old = m_mapResinfo.get(info->m_ResID)) {
    RemoveRes(*old);
    if (!tool) LDebug::Error("添加了重复的id" + info->m_OrgName + " ", info->m_ResID);
  }
  m_mapResinfo.set(info->m_ResID, info);
  m_mapNameResInfo.set(info->m_OrgName, info);
}

void AllResinfo_Csv::AddExrIfNoPng(const ResInfoPtr& info) {
  if (!info) return LDebug::Error("nani!!");
  if (!m_mapNameResInfo.contains(info->m_OrgName) && !m_mapResinfo.contains(info->m_ResID)) AddRes(info);
}

// Null comes back when the number was new. The name map isn't touched: GetResInfoByName goes from
// name to number to row, so the old name now leads to the new row. The info must not be null.
ResInfoPtr AllResinfo_Csv::Replace(const ResInfoPtr& info) { return std::exchange(m_mapResinfo[info->m_ResID], info); }

void AllResinfo_Csv::RemoveRes(const ResInfo& res) {
  m_mapResinfo.erase(res.m_ResID);
  m_mapNameResInfo.erase(res.m_OrgName);
}

bool AllResinfo_Csv::CheckIdInCorrectRange(int32_t res, int32_t id) {
  if (id < GlobalConfig::s_GameResBeing) return true;
  const Range* range = rangeOf(res);
  // The first number of a range counts, its end doesn't. For a type whose end is kNone, no number
  // that gets this far fits.
  return range && id >= range->base && id < range->end;
}

// Gives the lowest free number above the base but sets nothing aside: until a row is added, the
// next call gives the same one.
int32_t AllResinfo_Csv::GenResID(int32_t res) const {
  const Range* range = rangeOf(res);
  if (!range) return 0;
  int32_t id = range->base + 1;
  while (m_mapResinfo.contains(id)) ++id;
  return id;
}

// Counts on from the base without looking at the table: the first call for a range gives base + 1,
// the second base + 2.
int32_t AllResinfo_Csv::EditorGenResID(int32_t res) {
  const Range* range = rangeOf(res);
  return range ? ++*m_EditorMapResinfo.add(range->base, range->base).first : 0;
}

}  // namespace client
