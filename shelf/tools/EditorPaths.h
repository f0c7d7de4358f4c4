// Where the editor's other files lie: binary data, the texts of element scenes, and fallback resources. Each by a name;
// "" for a name that has no place. The project's folder comes first; the path without bRelative begins with the
// installation's data.
#pragma once

#include <string>
#include <string_view>

namespace client {

// resinfo, animevent, csv, element, floatstring, concomitantevent
struct BytesHelper {
  static std::string GetEditorBytePathByName(std::string_view name);  // the folder
  static std::string GetEditorBytesPath(std::string_view name, bool bRelative);
};

// ElementSceneConfig, ElementSceneConfig2D, element
struct TextHelper {
  static std::string GetEditorTextPathByName(std::string_view name);
  static std::string GetEditorTextPath(std::string_view name, bool bRelative);
};

// defaulttex, mat_default_sprite
struct ErrorResHelper {
  static std::string GetEditorTextPathByName(std::string_view name);
  static std::string GetEditorResPath(std::string_view name, bool bRelative);
};

}  // namespace client
