// The engine objects of a 2D map's entities: tiles and the background, which are made of textures, and animated models.
#pragma once

#include "core/Platform.h"
#include "platform/base/math.h"

namespace platform {
class Sprite;
class Texture;
}  // namespace platform

namespace client {

class ObjectSingleton;
class SceneCutData2D;

// How the map that was built last cuts its tiles.
struct SceneSprite2D {
  static void Initialization(const SceneCutData2D& cut);
  // A new one, of the texture's low left square, or what it has of that. The pivot is a share of its size.
  static Sprite* GetSprite(Texture& texture) { return GetSpriteWithPivot(texture, {0, 0}); }
  static Sprite* GetSpriteWithPivot(Texture& texture, Vec2 pivot);

  static inline int32_t s_imageSize = 0;
  static inline float s_unitPixel = 100;
};

// Those of eTerrainObject2D, eSceneObject2D and eSceneBackground2D.
void addSceneFactories2D(ObjectSingleton& objects);

}  // namespace client
