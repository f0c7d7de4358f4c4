// What keeps the interface from allocating once it runs: the working materials that draw calls have given up, the
// vertex lists of destroyed widgets, and the children lists of rectangles. Main thread only.
//
// What is taken belongs to the taker. A material that is refused is for the caller to destroy.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/object/ref.h"

namespace platform {
class Material;
}

namespace client {

class UIGeometry;
class UIRect;

// Materials of plain draw calls, by the name of the shader that clips nothing.
struct UIDrawCallMaterialCache {
  // Each makes a new one when it holds none; for an unknown shader with the default one, after logging that. More than
  // three levels are logged too, and clip as three.
  static Material& GetDefaultMaterial(const std::string& shaderName);
  static Material& GeClipCountMaterial(const std::string& shaderName, int32_t clipCount);
  static Material& GetTextureClipMaterial(const std::string& shaderName);

  // False when there is no room.
  static bool PushDeafultMaterial(Material& material, const std::string& shaderName);
  static bool PushClipCountMaterial(Material& material, const std::string& shaderName, int32_t clipCount);
  static bool PushTextureClipMaterial(Material& material, const std::string& shaderName);

  // Destroys all that it holds.
  static void ClearAll();
};

// Materials of merged draw calls, by their shader's name.
struct UIDrawCallCache {
  // None when it holds none.
  static Material* GetCacheMaterials(const std::string& shaderName);
  static bool PushMaterialsToCache(Material& material);
  static void ClearAll();
};

struct UICacheGeometries {
  // Gives the geometry empty lists with room for so many vertices.
  static void PullFromCacheGeometries(size_t vertexCount, UIGeometry& geometry);
  // Takes its lists, unless they are very long.
  static void PushToCatchedGeometries(UIGeometry& geometry);
  static void ClearAll();
};

struct UIRectBetterListPool {
  static std::vector<Ref<UIRect>> GetCacheList();
  static void PushCacheList(std::vector<Ref<UIRect>> list);
};

}  // namespace client
