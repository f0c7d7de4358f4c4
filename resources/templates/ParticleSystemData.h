// ParticleSystemData: a particle system as files hold it. ParticleLoader puts such a block on a system in one call.
// Main thread only.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/streams/KerrowStream.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"

namespace client {

class NeededResources;

struct ParticleSystemData : ParticleModules {
  // The renderer's. Each mode has only some; the others stay as they are.
  bool rendererEnable = false;
  ParticleRenderMode renderMode = ParticleRenderMode::Billboard;
  std::string meshName;
  int32_t shootModelResID = -1;
  std::optional<ParticleAlignment> renderAlignment;
  std::optional<Vec3> sizes;    // normal direction, smallest and largest size
  std::optional<Vec3> stretch;  // by the camera's speed, by length, by their own speed
  ParticleSort sortMode = ParticleSort::None;
  float sortingFudge = 0;
  Vec3 pivot;

  std::string matName, shaderName, texName;
  int32_t shaderid = 0, texResID = 0;
  bool bUseTexture = false;
  Vec2 mainTextureOffset, mainTextureScale;
  Color matBaseColor;
  float matMutiplier = 1;

  // False, with the reason in the log, for a shape that nobody draws and for a block that is cut short. The log
  // names the system that it is meant for, when that is known.
  bool Load(KerrowStream& stream, const ParticleSystem* meantFor = nullptr);
  // Sets the system and its renderer up. Mesh particles are a built-in shape when their number is `builtIn`, and else
  // what `getMesh` finds.
  ParticleRenderer& Instantiate(ParticleSystem& particles, int32_t builtIn,
                                const std::function<Mesh*(int32_t)>& getMesh) const;
  // The caller owns it. Its texture comes with the second call.
  Material* MakeMaterial() const;
  void SetTexture(Material& material, const NeededResources& needed) const;

 private:
  Shader* FindShader() const;  // none, with an error, when there is none of that number
};

struct ParticleLoader {
  // Unlike in a template, 0 stands for a built-in mesh, others are resources, and the renderer owns its material.
  // False, and nothing has changed, when the block is no good.
  static bool Load(ParticleSystem& particles, KerrowStream& stream, const NeededResources& needed);
};

}  // namespace client
