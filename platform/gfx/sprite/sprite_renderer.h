// SpriteRenderer: draws a sprite as a quad around its pivot, facing -z.
#pragma once

#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/sprite.h"

namespace platform {

class SpriteRenderer final : public Renderer {
 public:
  Ref<Sprite> sprite;
  Color color = Color::white();
  bool flipX = false;

  // Without a material of its own it gets one that all sprites share.
  void onCreated() override;
  void onDestroyed() override;
  Bounds bounds() const override;
  bool submit(Camera& camera, DrawItem& item) override;
  static void describe(ClassOf<SpriteRenderer>& c);

 private:
  Rect quad() const;  // in the object's space

  // What is drawn, and from what it was made.
  Ref<Mesh> mesh_;
  Rect quad_, uv_;
  Color tint_;
  PropertySet values_;
  uint64_t blockVersion_ = 0;
};

}  // namespace platform
