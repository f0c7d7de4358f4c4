// UICombineSpriteList: the sprites of one texture that a frame shows on the screen: 80 a draw when they are tinted and
// blended (eCT_ImageTrans), else 120.
//
//   sprites.Clear();
//   sprites.AddData(vertex, uv, colour);   // for each
//   sprites.Update();
#pragma once

#include <memory>
#include <vector>

#include "objects/engine/ObjectEnums.h"
#include "objects/quads/QuadRenderer.h"

namespace client {

class ScreenCombineQuad;

class UICombineSpriteList {
 public:
  static constexpr int32_t S_MAX_COUNT_PER_TRANS_OBJECT = 80, S_MAX_COUNT_PER_UNTRANS_OBJECT = 120;
  explicit UICombineSpriteList(eCombineType type) : m_isTrans(type == eCombineType::eCT_ImageTrans) {}

  // An atlas's; only its textures are used. Without one nothing is drawn.
  void SetMaterial(Material* material);

  void Clear() { m_count = 0; }
  // The bottom left corner, from (-1, 1) at the screen's bottom left to (1, -1), and the size, 2 for the whole screen;
  // the corner and the size in the texture, from its top left.
  void AddData(Vec4 vert, Vec4 uv, Vec4 color);
  // Has those drawn that were added since Clear.
  void Update();

  // The draws that they take.
  int32_t RenderCount() const { return (m_count + perDraw() - 1) / perDraw(); }
  // Gives up what is kept for more draws than these.
  void Trim(int32_t draws);

 private:
  struct UICombineSprite {
    std::shared_ptr<ScreenCombineQuad> geometry;
    std::unique_ptr<QuadRenderer> renderer;
  };
  int32_t perDraw() const { return m_isTrans ? S_MAX_COUNT_PER_TRANS_OBJECT : S_MAX_COUNT_PER_UNTRANS_OBJECT; }
  void CreateNewObject();

  const bool m_isTrans;
  Ref<Material> mMaterial;
  std::vector<UICombineSprite> mList;  // as many as the busiest frame needed
  int32_t m_count = 0;
};

}  // namespace client
