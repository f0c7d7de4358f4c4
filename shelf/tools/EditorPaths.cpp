/*
 * Looks names up in fixed tables and joins the parts of a path. Each helper has its own table,
 * because a name can stand in more than one: element is both a bytes file and a text. Nothing here
 * checks that the file or folder exists.
 */
#include "shelf/tools/EditorPaths.h"

#include <span>

#include "core/config/GlobalConfig.h"
#include "platform/app/paths.h"

namespace client {

namespace {

struct Place {
  std::string_view name, folder, file;
};
// The parts are joined without separators, so each folder has to begin and end with a slash.
constexpr Place kBytes[] = {
    {"resinfo", "/Editordata/bytes/", "resinfo.bytes"},
    {"animevent", "/Editordata/bytes/", "animevent.bytes"},
    {"csv", "/Editordata/bytes/", "csv.bytes"},
    {"element", "/Editordata/bytes/", "element.bytes"},
    {"floatstring", "/Editordata/bytes/", "floatstring.bytes"},
    {"concomitantevent", "/Editordata/bytes/", "concomitantevent.bytes"},
};
constexpr Place kTexts[] = {
    {"ElementSceneConfig", "/EditorData/Element/", "SceneConfig.txt"},
    {"ElementSceneConfig2D", "/EditorData/Element/", "SceneConfig2D.txt"},
    {"element", "/EditorData/Element/", "element.ini"},
};
constexpr Place kFallbacks[] = {
    {"defaulttex", "/varneldata/errorres/", "defaulttex.png"},
    {"mat_default_sprite", "/varneldata/default/", "mat_default_sprite.mat"},
};

// Names have to match exactly, including case. The result is without the data folder, also for the
// public functions that return just this.
std::string folderOf(std::span<const Place> places, std::string_view name) {
  for (const Place& place : places)
    if (place.name == name) return ProjectVx::Project() + std::string(place.folder);
  return "";
}
// For csv with relative set, this gives the project's folder followed by
// /Editordata/bytes/csv.bytes.
std::string pathOf(std::span<const Place> places, std::string_view name, bool relative) {
  for (const Place& place : places)
    if (place.name == name) return (relative ? "" : dataFolder()) + folderOf(places, name) + std::string(place.file);
  // An unknown name gives an empty path in both modes, not the bare data folder.
  return "";
}

}  // namespace

std::string BytesHelper::GetEditorBytePathByName(std::string_view name) { return folderOf(kBytes, name); }
std::string BytesHelper::GetEditorBytesPath(std::string_view name, bool bRelative) {
  return pathOf(kBytes, name, bRelative);
}
std::string TextHelper::GetEditorTextPathByName(std::string_view name) { return folderOf(kTexts, name); }
std::string TextHelper::GetEditorTextPath(std::string_view name, bool bRelative) {
  return pathOf(kTexts, name, bRelative);
}
std::string ErrorResHelper::GetEditorTextPathByName(std::string_view name) { return folderOf(kFallbacks, name); }
std::string ErrorResHelper::GetEditorResPath(std::string_view name, bool bRelative) {
  return pathOf(kFallbacks, name, bRelative);
}

}  // namespace client
