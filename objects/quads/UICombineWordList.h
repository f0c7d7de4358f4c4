// UICombineWordList: the glyphs of one font that a frame shows on the screen, 48 a draw, above all sprites. It is
// filled like a UICombineSpriteList.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "objects/quads/QuadRenderer.h"

namespace client {

class UICombineWordList {
 public:
  static constexpr size_t S_MAX_COLOR_COUNT_PER_OBJECT = 48, S_MAX_VUVPOS_COUNT_PER_OBJECT = 192;
  static inline int32_t sDeep = 10000;  // the sorting order of the next draw that any list makes

  void SetTexture(Texture* texture);

  void Clear();
  // Top left, bottom left, bottom right, top right: each a place on the screen and one in the texture.
  void AddData(const std::array<Vec4, 4>& corners, Vec4 color);
  void Update();

 private:
  Ref<Texture> mTexture;
  std::vector<Vec4> mPosUVs, mColors;
  std::vector<std::unique_ptr<QuadRenderer>> mList;  // as many as the busiest frame needed
};

}  // namespace client
