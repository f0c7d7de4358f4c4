// EffectCommon: what the components of this folder share.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"

namespace platform {
class Material;
class SceneObject;
}  // namespace platform

namespace client {

struct EffectCommon {
  // "root/parent/name".
  static std::string F_GetPath(const SceneObject& Obj);
  // The files with this ending below a folder of the installation; with `bRelPath` they begin with "Assets" for that.
  static std::vector<std::string> GetFileList(const std::string& strPath, const std::string& strEx, bool bRelPath);

  // The private material of its mesh renderer, else of its skinned one; nullptr when there is none.
  static Material* OwnMaterial(const SceneObject& Obj);
};

}  // namespace client
