/*
 * Blurs a half-size copy of the image, first across and then down, and lays it over the full-size
 * source. The two materials are made for the first image and destroyed when the component is
 * switched off.
 */
#include "platform/gfx/render/lens_bloom.h"

#include <algorithm>

#include "platform/gfx/material/material.h"
#include "platform/registry/registry.h"

namespace platform {

void LensBloom::describe(ClassOf<LensBloom>& c) {
  c.name("LensBloom").base<Component>();
  c.open("blurRadius", &LensBloom::blurRadius).open("delta", &LensBloom::delta);
}

void LensBloom::onFilterImage(RenderTexture& source, RenderTexture* destination) {
  if (!blur_) blur_ = create<Material>(Shader::find("varnel/imageeffect/dof_gaussian"));
  if (!add_) add_ = create<Material>(Shader::find("varnel/imageeffect/screen_add"));
  // At least 1, so that a source one pixel wide doesn't ask for an empty target.
  const int width = std::max(source.width() / 2, 1), height = std::max(source.height() / 2, 1);
  const TemporaryTarget across(width, height), blurred(width, height);
  blur_->setVector("_Offsets", {blurRadius, 0, 0, 0});
  blit(&source, across.get(), blur_.get());
  blur_->setVector("_Offsets", {0, blurRadius, 0, 0});
  blit(across.get(), blurred.get(), blur_.get());
  add_->setTexture("_Texture2", blurred.get());
  // Scales the copy by delta.
  add_->setColor({delta, delta, delta, 1});
  blit(&source, destination, add_.get());
}

void LensBloom::onDisabled() {
  destroyNow(blur_);
  destroyNow(add_);
}

}  // namespace platform
