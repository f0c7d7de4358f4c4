// UILabelStyleManager: the label styles of the current language, by the hash of each label's path in its view.
//
// The label Title with the text Enter, under Panel in the view LoginView, has the path "loginview.Panel.Title_Enter".
#pragma once

#include <optional>

#include "ui/language/UILabelStyleData.h"

namespace platform {
class Component;
}

namespace client {

class UILabelStyleManager {
 public:
  UILabelStyleManager() = delete;

  // Takes the styles at the end of a dictionary's stream. Damage throws and changes nothing.
  static void InitData(KerrowStream& stream) { m_allConfigDatas() = UILabelStyleSysData::ReadFromStreamData(stream); }
  static bool ContainsStyle(int32_t hash) { return m_allConfigDatas().m_allLabelDatas.contains(hash); }
  // Nothing happens without a style of that hash or a label on the object. Always true.
  static bool ApplyUILabelStyle(int32_t hash, const Transform& label);

  // --- Paths. Without a root they begin at the top of the scene.

  // None, with a log line, when the label's parent has no name.
  static std::optional<std::string> GetNodePath(const Component& label, const Transform* root,
                                                const std::string& prefix = {});
  // Stored styles rely on it.
  static int32_t GetStringHashCode(std::string_view text);
  // That of its path; 0 without one.
  static int32_t GetNewLabelHashCode(const Component& label, const Transform* root);
  // The one in its UILabelMark; 0 without one.
  static int32_t GetLabelHashCode(const Transform& label, const Transform& root);

  // --- For tools that edit styles. They keep a JSON file for each language.

  static UILabelStyleSysData& m_allConfigDatas();
  // It has a label or an extended one.
  static bool IsNeedCollectNode(const Transform& node);
  // Refused with a log line: the hash 0, and one that belongs to another path.
  static bool AddStyleDataToSysData(const UILabelStyleMainData& record);
  // Whether it would be taken, and its hash is that of its path.
  static bool EnabelSaveToStyleData(const UILabelStyleMainData& record);
  static void RemoveStyleDataToSysData(int32_t hash) { m_allConfigDatas().m_allLabelDatas.erase(hash); }

  // No language means the current one; "" when there is none.
  static std::string GetJsonLanguagePath(std::string language = {});
  // What goes wrong is logged; then there are no styles.
  static UILabelStyleSysData ReadDataFromJsonPath(const std::string& path);
  static UILabelStyleSysData ReadDataFromJson(const std::string& language) {
    return ReadDataFromJsonPath(GetJsonLanguagePath(language));
  }
  // False for an empty path; throws IoError.
  static bool SaveDataToJson(const UILabelStyleSysData& data = m_allConfigDatas(),
                             const std::string& path = GetJsonLanguagePath());
  static void SaveDataToStream(KerrowStream& stream) { m_allConfigDatas().SaveToStreamData(stream); }
  static void EditorSaveDataToStream(const std::string& language, KerrowStream& stream) {
    ReadDataFromJson(language).SaveToStreamData(stream);
  }
};

}  // namespace client
