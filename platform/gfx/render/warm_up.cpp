#include "platform/gfx/render/warm_up.h"

#include <algorithm>

#include "platform/gfx/device/gl.h"
#include "platform/gfx/render/draw_list.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/registry/registry.h"

namespace platform {

static bool skipping = false;

void skipWarmUps() { skipping = true; }

void warmUp(Shader& shader) {
  if (skipping) return;
  const Ref<Mesh> triangle = create<Mesh>();
  triangle->copyLook(fullTargetMesh());
  triangle->setBoneWeights(std::vector<BoneWeight>(3, {.weight = {1}}));
  const Ref<Material> material = create<Material>(&shader);
  Shader::Programs& programs = shader.programs();
  // Passes that wait for a value are drawn too.
  for (const ShaderPass& pass : programs.passes)
    if (pass.needs >= 0) material->setVector(pass.needs, {0, -1, 0, 0});

  DrawList list({});
  list.add(*triangle, *material, {});
  const Mat4 pose[] = {Mat4(1.0f), Mat4(1.0f)};
  if (std::ranges::count(programs.switches, "FIGURE")) list.add(*triangle, *material, {.pose = pose});
  const TemporaryTarget target(4, 4, 24);
  glBindFramebuffer(GL_FRAMEBUFFER, target.get()->glFramebuffer());
  glViewport(0, 0, 4, 4);
  list.draw();
  glFlush();
  destroyNow(material);
  destroyNow(triangle);
}

}  // namespace platform
