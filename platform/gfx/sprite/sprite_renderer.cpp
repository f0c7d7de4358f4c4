/*
 * Turns a sprite into a four-vertex mesh in object space and a property block that carries its
 * texture. submit works out the quad and its texture coordinates each time, but rewrites the mesh
 * only when these or the colour differ from what was last written. A caller's property block is
 * copied when its version changes, then the sprite's texture is put on top.
 */
#include "platform/gfx/sprite/sprite_renderer.h"

#include "platform/base/geometry.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

void SpriteRenderer::onCreated() {
  if (sharedMaterial()) return;
  static Ref<Material> common;
  if (!common) common = create<Material>(Shader::find("varnel/2d/sprite/normal"));
  setSharedMaterial(common.get());
}

// The packed part may be smaller than the picture was; the pivot belongs to the whole.
Rect SpriteRenderer::quad() const {
  // Needs a sprite. With a 100 by 50 rect, pivot 0.5, offset (10, 0), a 70 by 50 part and 100
  // pixels per unit, x runs from -0.4 to 0.3; flipped, from -0.3 to 0.4.
  const Sprite& s = *sprite;
  const Vec2 corner = s.textureRectOffset - s.pivot * Vec2(s.rect.width, s.rect.height);
  const float unit = 1 / s.pixelsPerUnit;
  Rect quad{corner.x * unit, corner.y * unit, s.textureRect.width * unit, s.textureRect.height * unit};
  if (flipX) quad.x = -quad.xMax();
  return quad;
}

Bounds SpriteRenderer::bounds() const {
  if (!sprite) return {transform().position(), Vec3(0.0f)};
  const Rect q = quad();
  return transformed(transform().localToWorld(), boundsBetween({q.x, q.y, 0}, {q.xMax(), q.yMax(), 0}));
}

bool SpriteRenderer::submit(Camera&, DrawItem& item) {
  const Texture* texture = sprite ? sprite->texture.get() : nullptr;
  if (!texture || !texture->width() || !texture->height()) return false;

  const Rect at = quad(), &part = sprite->textureRect;
  const Vec2 size(texture->width(), texture->height());
  Rect uv{part.x / size.x, part.y / size.y, part.width / size.x, part.height / size.y};
  // The width turns negative, so that xMax() gives the old left edge: 0.25 to 0.75 becomes 0.75 to
  // 0.25.
  if (flipX) uv = {uv.xMax(), uv.y, -uv.width, uv.height};
  if (!mesh_) {
    mesh_ = create<Mesh>();
    mesh_->setPositions(std::vector<Vec3>(4));
    mesh_->setTriangles(std::vector<int32_t>{0, 1, 2, 0, 2, 3});
  }
  if (at != quad_ || uv != uv_ || color != tint_) {
    mesh_->setPositions({{at.x, at.y, 0}, {at.x, at.yMax(), 0}, {at.xMax(), at.yMax(), 0}, {at.xMax(), at.y, 0}});
    mesh_->setUVs(0, std::vector<Vec2>{{uv.x, uv.y}, {uv.x, uv.yMax()}, {uv.xMax(), uv.yMax()}, {uv.xMax(), uv.y}});
    mesh_->setColors(std::vector<Color>(4, color));
    quad_ = at;
    uv_ = uv;
    tint_ = color;
  }

  const PropertySet* block = propertyBlock();
  if (const uint64_t version = block ? block->version() : 0; version != blockVersion_) {
    values_.clear();
    if (block) values_.copyFrom(*block);
    blockVersion_ = version;
  }
  static const int mainTexture = propertyId("_MainTex");
  // Comes after the copy, so that the sprite's texture wins over one in the block.
  values_.setTexture(mainTexture, sprite->texture.get());

  item.mesh = mesh_.get();
  item.matrix = transform().localToWorld();
  item.material = sharedMaterial();
  item.block = &values_;
  return true;
}

void SpriteRenderer::onDestroyed() {
  // The material may be shared with other sprites, so only the mesh goes.
  if (mesh_) destroyNow(mesh_);
}

void SpriteRenderer::describe(ClassOf<SpriteRenderer>& c) {
  c.name("SpriteRenderer").base<Renderer>();
  c.open("sprite", &SpriteRenderer::sprite).open("color", &SpriteRenderer::color).open("flipX", &SpriteRenderer::flipX);
}

}  // namespace platform
