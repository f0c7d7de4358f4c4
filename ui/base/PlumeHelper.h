// PlumeHelper: the shaders of the interface, and the codes by which stored interface objects name their parts.
#pragma once

#include <cstdint>
#include <string_view>

#include "core/Platform.h"

namespace platform {
class Material;
class Shader;
class Texture;
}  // namespace platform

namespace client {

struct PlumeHelper {
  PlumeHelper() = delete;

  static constexpr int32_t s_DefaultShaderID = 33201, s_DefaultShaderT2ID = 33221, s_DefaultPhotoShaderID = 33263;
  // Stored interface objects begin with a text that the loader skips.
  static inline bool IS_DEBUG = true;

  static constexpr int16_t Plume_FINISH = 0, Plume_TYPE_GAMEOBJECT = 1, Plume_TYPE_SCRIPT = 2, Plume_TYPE_TRANSFORM = 3,
                           Plume_TYPE_BOXCOLLIDER = 4, Plume_TYPE_AUDIOSOURCE = 5, Plume_TYPE_CAMERA = 6,
                           Plume_TYPE_ANIMATOR = 7, Plume_TYPE_ANIMATION = 8, Plume_TYPE_PARTICLESYSTEM = 9,
                           Plume_TYPE_MES33201HFILTER = 10, Plume_TYPE_MESHRENDER = 11;

  // For widgets without a material; GlobalConfig::s_bUIDrawCallUseT2 chooses it at the first use.
  static Shader* DefaultShader();
  // For pictures of photo stages, whose colours hold their alpha already.
  static Shader* DefaultPhotoShader();
  // None for an unknown name.
  static Shader* GetShaderByName(std::string_view name);

  // Whether it wants colours that hold their alpha already. False for none.
  static bool isPremultiplied(const Shader* shader);
  static bool isPremultiplied(const Material* material);
  // The second texture of a material whose main one has no alpha, or none.
  static Texture* alphaTextureOf(const Material* material);
};

}  // namespace client
