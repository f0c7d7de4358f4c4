// VectorCacheManager: the typed caches that all share; see VectorCache.h.
#pragma once

#include <string>

#include "core/frame/Singleton.h"
#include "core/pools/VectorCache.h"
#include "platform/gfx/mesh/mesh.h"

namespace platform {
class Transform;
}

namespace client {

class GameObjectOption;

class VectorCacheManager : public SingletonOf<VectorCacheManager> {
 public:
  VectorCacheManager()
      : SingletonOf(true, eSingletonInitDeclare::eVectorCacheManager, eSingletonDeclare::eVectorCacheManager) {}

  VectorCache<uint8_t> boolCache;
  VectorCache<float> floatCache;
  VectorCache<int32_t> intCache;
  VectorCache<std::string> strCache;
  VectorCache<uint8_t> byteCache;
  VectorCache<Vec2> vec2Cache;
  VectorCache<Vec3> vec3Cache;
  VectorCache<Vec4> vec4Cache;
  VectorCache<Color> colorCache;
  VectorCache<BoneWeight> weightCache;
  VectorCache<Mat4> matrixCache;
  VectorCache<Transform*> transCache;
  VectorCache<GameObjectOption*> gameOptionCache;

  // Makes the first lists of the sizes that are wanted most.
  void InitSingleton() override;
  void UnInitSingleton() override {}
  // Frees big arrays that lie idle, now and then one.
  void SingletonUpdate(float fTime, float fDTime) override;

 private:
  static constexpr float m_fDurationTime = 5;  // seconds between clean-ups
  float m_fDeltaTime = 0;
};

}  // namespace client
