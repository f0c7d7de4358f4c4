/*
 * Finds where images belong on the screen and adds them to the batches of sprites. ProjectToScreen
 * gives a place in units of pixelsPerUnit() pixels, rows are laid out in the same units, and only
 * CollectAllData turns them into device coordinates, which run from -1 to 1.
 */
#include "objects/floating/Image3D.h"

#include "core/config/PictureScale.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "platform/app/screen.h"
#include "platform/object/transform.h"
#include "render/RenderSingleton.h"

namespace client {

// At 2 pixels per unit and a width of 1000 pixels this is 0.004, so the 500 units across the
// screen span 2.
static Vec2 deviceUnit() { return 2 * pixelsPerUnit() / Vec2(screenWidth(), screenHeight()); }

std::optional<Vec2> ProjectToScreen(Vec3 point) {
  const auto& world = RenderSingleton::Inst()->GetCameraWorld(eWorldType::eTrueWorld);
  Vec3 pixel;
  if (world && world->GetScreenPosByWorldPos(point, pixel) && pixel.z > 0) return Vec2(pixel) / pixelsPerUnit();
  return std::nullopt;
}

Vec2 PixelToDevice(Vec2 pixel) {
  const Vec2 place = pixel * deviceUnit();
  // y is turned over: (0, 0) becomes (-1, 1), the top left corner.
  return {place.x - 1, 1 - place.y};
}

Vec3 Image3DPlace(const DisplayObjectVx* target, eBoneName bone) {
  const DynamicObject* object = target ? target->_GetInnerObject() : nullptr;
  if (!object) return {};
  const SceneObject* node = bone != eBoneName::eMax_Bone ? object->GetBone(bone) : nullptr;
  // A bone that isn't there, or eMax_Bone, falls back on the object's own place.
  return node ? node->transform().position() : object->GetMapPos();
}

UICombineSpriteList* Image3DBatches::of(eCombineType type) {
  if (type == eCombineType::eCT_ImageTrans) return &trans;
  return type == eCombineType::eCT_ImageUnTrans ? &unTrans : nullptr;
}

void Image3DContainer::AddToRow(const AtlasInfo& sprite) {
  mChildren.push_back(Image3D::Of(sprite, {0, 0.5f}));
  // Each image starts where the row ended so far: widths of 10 and 20 give offsets 0 and 10, and a
  // row of 30.
  mChildren.back().offset.x = m_rowWidth;
  m_rowWidth += sprite.size.x;
}

void Image3DContainer::Clear() {
  mChildren.clear();
  m_rowWidth = 0;
}

void Image3DContainer::CollectAllData(Image3DBatches& batches, Vec2 anchor) const {
  UICombineSpriteList* batch = batches.of(mType);
  if (!batch) return;
  // With Align at 0 the row starts at the anchor, at 1 it is centred on it, at 2 it ends there.
  anchor.x -= m_rowWidth * mScale.x * float(Align) / 2;
  for (const Image3D& image : mChildren)
    batch->AddData({PixelToDevice(anchor + image.offset * mScale), image.size * mScale * deviceUnit()}, image.uv,
                   mColor);
}

}  // namespace client
