// Sprites on the screen beside a point of the world. Pixels count from the screen's bottom left.
#pragma once

#include <optional>
#include <vector>

#include "objects/engine/ObjectEnums.h"
#include "objects/floating/Atlas.h"
#include "objects/quads/UICombineSpriteList.h"

namespace client {

class DisplayObjectVx;

// Where a point of the world is on the screen; nowhere when it is behind the camera, or there is no camera.
std::optional<Vec2> ProjectToScreen(Vec3 point);
// A pixel as the lists of sprites and words want it.
Vec2 PixelToDevice(Vec2 pixel);

// A bone of a figure; without it, the figure's feet; without a figure, the origin.
Vec3 Image3DPlace(const DisplayObjectVx* target, eBoneName bone);

// All images of a frame.
struct Image3DBatches {
  UICombineSpriteList trans{eCombineType::eCT_ImageTrans}, unTrans{eCombineType::eCT_ImageUnTrans};
  // nullptr for a type that isn't one of images.
  UICombineSpriteList* of(eCombineType type);
};

struct Image3D {
  Vec2 offset{}, size{};  // its bottom left corner from the anchor, in pixels before the scale
  Vec4 uv{};

  // With that point of the sprite at the anchor: (0, 0) is its bottom left, (1, 1) its top right.
  static Image3D Of(const AtlasInfo& sprite, Vec2 pivot) { return {-sprite.size * pivot, sprite.size, sprite.uv}; }
};

enum class eImage3DAlign { eAlign_Left, eAlign_Center, eAlign_Right };

// Images that move, grow and fade together.
struct Image3DContainer {
  eCombineType mType = eCombineType::eCT_ImageTrans;
  std::vector<Image3D> mChildren;
  eImage3DAlign Align = eImage3DAlign::eAlign_Left;  // of the row
  Vec2 mScale{1};
  Vec4 mColor{1};

  // At the right end of the row, whose middle line is at the anchor.
  void AddToRow(const AtlasInfo& sprite);
  void Clear();
  void CollectAllData(Image3DBatches& batches, Vec2 anchor) const;

 private:
  float m_rowWidth = 0;
};

}  // namespace client
