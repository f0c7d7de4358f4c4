/*
 * Builds a name path for a label, hashes it, and uses that number to find the label's style in one
 * shared table. For a new style, GetNewLabelHashCode takes the path from GetNodePath, and
 * AddStyleDataToSysData stores the record under the result. ApplyUILabelStyle looks a hash up and
 * lets the record write itself to the label. The JSON functions read or write whole sets; a set
 * that was read is returned, not put into the shared table. A hash of 0 stands for none, so no
 * record can be added under it.
 */
#include "ui/language/UILabelStyleManager.h"

#include "core/LDebug.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/io/file.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/language/LabelLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/UILabelMark.h"
#include "ui/text/UILabel.h"

namespace client {
namespace {

constexpr const char* s_jsonSavePathPrefix = "Assets/EditorData/Localization/labelstyle/";
constexpr const char* s_jsonSaveFileName = "labelstyle.json";

// Appends the names between the root and the node.
bool GetNodeFatherPath(const Transform& node, const Transform* root, std::string& path) {
  const Transform* parent = node.parent();
  if (!root && !parent) path += toLower(node.name()) + ".";
  // The root's name isn't added here: GetNodePath has already put it, or the caller's prefix, in
  // front.
  if (!parent || parent == root) return true;
  if (parent->name().empty()) {
    logError("父节点名字为空！" + node.name());
    return false;
  }
  // Recursing before appending puts the outer names first: a label in Box, in Panel, under the
  // root gets "Panel.Box.".
  GetNodeFatherPath(*parent, root, path);
  path += parent->name() + ".";
  return true;
}

// A record may replace the one stored for its own path, so a label can be saved again. When two
// paths share a hash, the stored record stays and the new one is refused.
bool hashIsFreeFor(const UILabelStyleMainData& record) {
  const UILabelStyleMainData* stored = UILabelStyleManager::m_allConfigDatas().m_allLabelDatas.find(record.m_hashID);
  if (!stored || stored->m_objPath == record.m_objPath) return true;
  logError(formatText("已经存在相同的guid，无法写入！！{0}({1}--{2}",
                      {std::to_string(record.m_hashID), record.m_objPath, stored->m_objPath}));
  return false;
}

bool refuse(const std::string& why) {
  logError(why);
  return false;
}

}  // namespace

UILabelStyleSysData& UILabelStyleManager::m_allConfigDatas() {
  static UILabelStyleSysData data;
  return data;
}

bool UILabelStyleManager::ApplyUILabelStyle(int32_t hash, const Transform& label) {
  if (const UILabelStyleMainData* record = m_allConfigDatas().m_allLabelDatas.find(hash))
    record->m_styleInfo.Apply(label);
  return true;
}

// --- Paths

std::optional<std::string> UILabelStyleManager::GetNodePath(const Component& label, const Transform* root,
                                                            const std::string& prefix) {
  // Only the root's name is put in lower case. A given prefix replaces it and is used as it
  // stands, so it must bring its own final dot.
  std::string path = prefix.empty() && root ? toLower(root->name()) + "." : prefix;
  if (!GetNodeFatherPath(label.transform(), root, path)) return {};
  path += label.name();
  // The text is part of the path, so a label with another text gets another hash. Where there is a
  // LabelLocalization, its PrefabText counts and not what the label shows.
  if (LabelLocalization* translated = label.object().get<LabelLocalization>())
    path += "_" + translated->PrefabText();
  else if (const UILabel* plain = label.object().get<UILabel>())
    path += "_" + plain->text();
  if (!path.empty()) return path;
  logError("节点名字为空！");
  return {};
}

// Works on UTF-16 units, so a character outside the basic plane counts as two. Unsigned arithmetic
// lets the sum wrap, and the result may be negative. "ab" gives 97 * 31 + 98 = 3105; an empty text
// gives 0.
int32_t UILabelStyleManager::GetStringHashCode(std::string_view text) {
  uint32_t hash = 0;
  for (const char16_t unit : toUtf16(text)) hash = hash * 31 + unit;
  return int32_t(hash);
}

int32_t UILabelStyleManager::GetNewLabelHashCode(const Component& label, const Transform* root) {
  if (const std::optional<std::string> path = GetNodePath(label, root)) return GetStringHashCode(*path);
  logError("获取UILabel hash数值异常!!  " + (root ? root->name() : "") + "(" + label.name());
  return 0;
}

// Reads the stored number and computes nothing, unlike GetNewLabelHashCode. A missing mark gives 0
// silently, while a mark that holds 0 is logged.
int32_t UILabelStyleManager::GetLabelHashCode(const Transform& label, const Transform& root) {
  const UILabelMark* mark = label.object().get<UILabelMark>();
  if (mark && mark->m_hashID == 0)
    logError("获取UILabel hashID数值异常,UILabelMark中标记为0!!  " + root.name() + "(" + label.name());
  return mark ? mark->m_hashID : 0;
}

// --- For tools

bool UILabelStyleManager::IsNeedCollectNode(const Transform& node) { return node.object().get<TextWidget>(); }

// Doesn't compare the hash with the path; EnabelSaveToStyleData does, but stores nothing.
bool UILabelStyleManager::AddStyleDataToSysData(const UILabelStyleMainData& record) {
  if (record.m_hashID == 0) return refuse("guid 数值为0，无法写入！！");
  if (!hashIsFreeFor(record)) return false;
  m_allConfigDatas().m_allLabelDatas.set(record.m_hashID, record);
  return true;
}

bool UILabelStyleManager::EnabelSaveToStyleData(const UILabelStyleMainData& record) {
  if (record.m_hashID == 0) return refuse("hash 数值为0，无法写入！！");
  if (record.m_hashID != GetStringHashCode(record.m_objPath))
    return refuse("数据hashid 和 label路径字符串hash值不匹配！！" + record.m_objPath);
  return hashIsFreeFor(record);
}

std::string UILabelStyleManager::GetJsonLanguagePath(std::string language) {
  // The singleton matters only when no language is given. "fr" leads to
  // "Assets/EditorData/Localization/labelstyle/fr/labelstyle.json".
  const LanguageSingleton* languages = LanguageSingleton::Inst();
  if (language.empty() && languages) language = languages->GetCurLanguage();
  if (!language.empty()) return s_jsonSavePathPrefix + language + "/" + s_jsonSaveFileName;
  LDebug::Warning(languages ? "请引擎启动时设置当前语言!!" : "获取语言信息，LanguageSingleton.Inst为null!!");
  return "";
}

UILabelStyleSysData UILabelStyleManager::ReadDataFromJsonPath(const std::string& path) {
  if (path.empty()) {
    LDebug::Warning("UILabel样式文件路径为空!");
  } else if (!fileExists(path)) {
    LDebug::Log("UILabel样式文件不存在!", path);
  } else {
    // A failure to read or to parse ends as an empty set, which callers can't tell from a file
    // without styles.
    try {
      UILabelStyleSysData data = UILabelStyleSysData::ReadFromJson(readText(path));
      logInfo("UILabel样式Json读取成功！" + path);
      return data;
    } catch (const std::exception& e) {
      logError(std::string("读取UILabel样式文件失败!") + e.what());
    }
  }
  return {};
}

bool UILabelStyleManager::SaveDataToJson(const UILabelStyleSysData& data, const std::string& path) {
  if (path.empty()) return false;
  makeFoldersFor(path);
  // ToJson finishes before replaceFile is entered, so if it throws, the old file is still
  // untouched.
  replaceFile(path, data.ToJson());
  logInfo("UILabel样式保存成功！" + path);
  return true;
}

}  // namespace client
