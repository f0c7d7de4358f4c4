/*
 * Runs an image filter as a script beside a camera. Enabling checks what the platform can do,
 * culling asks the camera for depth where the filter reads it, and each picture then makes the
 * missing materials before the subclass draws. Switching off or destroying the script removes the
 * materials. Shader names and createdMaterials run in parallel, so one index serves both.
 */
#include "render/post/PostEffectsBase.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "platform/base/log.h"
#include "platform/gfx/device/capabilities.h"
#include "platform/object/scene_object.h"
#include "platform/registry/registry.h"

namespace client {

// The scripts' share of a camera's depthTextureMode. Whoever needs it asks again before each picture.
constexpr int kDepthForEffects = 1 << 8;

void PostEffectsBase::describe(ClassOf<PostEffectsBase>& c) {
  c.name("PostEffectsBase").base<Component>();
  FOR_SCRIPTS(SetEnable, CanShow);
}

PostEffectsBase::PostEffectsBase(std::initializer_list<std::string_view> shaders)
    : m_shaders(shaders), createdMaterials(shaders.size()) {}

static std::string textOf(const PostEffectsBase& script) {
  return script.name() + " (" + script.classInfo().name() + ")";
}

// The depth format only matters to a filter that says it reads depth; others pass on image effects
// alone.
bool PostEffectsBase::CheckSupport() const {
  return graphicsCapability("supportsImageEffects") == "True" && (!NeedsDepth() || supports(TargetFormat::Depth));
}

void PostEffectsBase::onEnabled() {
  isSupported = CheckSupport();
  if (isSupported) return;
  LDebug::Warning("The image effect ", textOf(*this),
                  " has been disabled as it's not supported on the current platform.");
  setEnabled(false);
}

void PostEffectsBase::onDisabled() {
  RemoveCreatedMaterials();
  if (Camera* camera = object().get<Camera>()) camera->depthTextureMode &= ~kDepthForEffects;
}

void PostEffectsBase::RemoveCreatedMaterials() {
  for (const Ref<Material>& one : createdMaterials) destroyNow(one);
}

bool PostEffectsBase::CheckResources() {
  for (size_t i = 0; i < m_shaders.size(); ++i) {
    // A material that exists is kept, so once all are made the call only walks the list.
    if (createdMaterials[i]) continue;
    Shader* shader = FindShader(m_shaders[i]);
    if (!shader || !shader->supported()) {
      logError("Missing shader in " + textOf(*this));
      setEnabled(false);
      return false;
    }
    createdMaterials[i] = create<Material>(shader);
  }
  return true;
}

void PostEffectsBase::onBeforeCull(Camera& camera) {
  if (NeedsDepth() && filtersImage()) camera.depthTextureMode |= kDepthForEffects;
}

// When a shader is missing the source is still copied, or the destination would get no picture
// from this step.
void PostEffectsBase::onFilterImage(RenderTexture& source, RenderTexture* destination) {
  if (CheckResources())
    Filter(source, destination);
  else
    blit(&source, destination);
}

// The sizes are divided as integers and kept at 1 or more: an image of 1920 by 3 with smaller = 4
// gives 480 by 1, not 480 by 0.
TemporaryTarget temporaryLike(const RenderTexture& image, int smaller) {
  return {std::max(image.width() / smaller, 1), std::max(image.height() / smaller, 1), 0, image.format()};
}

}  // namespace client
