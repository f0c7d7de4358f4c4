/*
 * Helpers without state for the effect components: an object's path in its scene, a file search
 * below the data folder, and a renderer's private material.
 */
#include "components/fx/EffectCommon.h"

#include "platform/app/paths.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/io/file.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// Drops the leading slash; an empty path would make substr throw.
std::string EffectCommon::F_GetPath(const SceneObject& Obj) { return Obj.transform().path().substr(1); }

std::vector<std::string> EffectCommon::GetFileList(const std::string& strPath, const std::string& strEx,
                                                   bool bRelPath) {
  const std::string data = dataFolder();
  // The comparison counts as 1 or 0, so "/fx" and "fx" name the same folder.
  std::vector<std::string> files = listFiles(joinPath(data, strPath.substr(strPath.starts_with('/'))), "*", true);
  std::erase_if(files, [&](const std::string& file) { return !file.ends_with(strEx); });
  // Relies on listed paths beginning with the data folder exactly as it was passed in.
  if (bRelPath)
    for (std::string& file : files) file.replace(0, data.size(), "Assets");
  return files;
}

Material* EffectCommon::OwnMaterial(const SceneObject& Obj) {
  Renderer* renderer = Obj.get<MeshRenderer>();
  if (!renderer) renderer = Obj.get<SkinnedMeshRenderer>();
  return renderer ? renderer->material() : nullptr;
}

}  // namespace client
