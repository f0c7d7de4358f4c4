/*
 * Registers the graphics classes with the registry, one call for each, and leaves those of
 * animation to registerAnimClasses().
 */
#include "platform/gfx/classes.h"

#include "platform/gfx/anim/classes.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/lens_bloom.h"
#include "platform/gfx/render/light.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/gfx/text/font.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/registry/registry.h"

namespace platform {

// Several classes here, such as MeshRenderer and Material, have no include named after them and
// come in through the other headers. An include that looks unused may therefore still be needed by
// this list.
void registerGraphicsClasses() {
  registerClass<Texture>();
  registerClass<Texture2D>();
  registerClass<RenderTexture>();
  registerClass<Sprite>();
  registerClass<Font>();
  registerClass<Shader>();
  registerClass<Material>();
  registerClass<Mesh>();
  registerClass<MeshFilter>();
  registerClass<Renderer>();
  registerClass<MeshRenderer>();
  registerClass<SkinnedMeshRenderer>();
  registerClass<SpriteRenderer>();
  registerClass<ParticleRenderer>();
  registerClass<ParticleSystem>();
  registerClass<LineRenderer>();
  registerClass<TrailRenderer>();
  registerClass<SortingGroup>();
  registerClass<Camera>();
  registerClass<Light>();
  registerClass<LensBloom>();
  registerClass<SkeletonRenderer>();
  registerClass<SkeletonAnimation>();
  registerClass<SkeletonUtility>();
  registerClass<SkeletonUtilityBone>();
  // Runs last, when the renderers, meshes and materials above are already registered. The
  // animation folder keeps its own list, so its classes are not repeated here.
  registerAnimClasses();
}

}  // namespace platform
