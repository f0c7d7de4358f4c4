/*
 * Gathers the glyphs of a frame in two parallel arrays, four corners and one colour each, and
 * hands them out in slices to a row of renderers. Clear comes first, then AddData for each glyph,
 * then Update, which needs a texture to have been set. Renderers are added when a frame needs more
 * of them and are hidden, not destroyed, when it needs fewer.
 */
#include "objects/quads/UICombineWordList.h"

#include "core/LDebug.h"
#include "core/config/ShaderIds.h"
#include "graphics/ScreenQuads.h"
#include "platform/gfx/texture/texture.h"

namespace client {

void UICombineWordList::SetTexture(Texture* texture) {
  mTexture = texture;
  for (const auto& one : mList) one->material().setMainTexture(texture);
}

void UICombineWordList::Clear() {
  mPosUVs.clear();
  mColors.clear();
}

void UICombineWordList::AddData(const std::array<Vec4, 4>& corners, Vec4 color) {
  mPosUVs.insert(mPosUVs.end(), corners.begin(), corners.end());
  mColors.push_back(color);
}

void UICombineWordList::Update() {
  constexpr size_t kGlyphs = S_MAX_COLOR_COUNT_PER_OBJECT, kCorners = S_MAX_VUVPOS_COUNT_PER_OBJECT;
  static const int posUVs = propertyId(ScreenQuad::s_POSUVSET), colors = propertyId(ScreenQuad::S_COLOR);
  if (!mTexture) return LDebug::Error("UICombineWordList:请先设置贴图，再创建对象");

  // Rounded up: 50 glyphs give (50 + 47) / 48 = 2 draws, and no glyphs give 0, which hides them
  // all.
  const size_t draws = (mColors.size() + kGlyphs - 1) / kGlyphs;
  // Filling up to whole draws keeps the slices below in range: 50 glyphs grow from 200 corners to
  // 384. The filling stays in the arrays, so glyphs added later without a Clear would land behind
  // it.
  mPosUVs.resize(draws * kCorners, Vec4(0));  // the last draw's rest has no size
  mColors.resize(draws * kGlyphs, Vec4(0));
  while (mList.size() < draws) {
    mList.push_back(std::make_unique<QuadRenderer>("UICombineWord",
                                                   MeshEx::Make<ScreenCombineWord>(kCorners, "ScreenCombineWord"),
                                                   ShaderIds::QUAD_BASE_TEXT_SHADER));
    mList.back()->material().setMainTexture(mTexture.get());
    mList.back()->SetDeep(sDeep++);
  }
  for (size_t i = 0; i < mList.size(); ++i) {
    mList[i]->SetVisible(i < draws);
    if (i >= draws) continue;
    mList[i]->SetArray(posUVs, std::span(mPosUVs).subspan(i * kCorners, kCorners));
    mList[i]->SetArray(colors, std::span(mColors).subspan(i * kGlyphs, kGlyphs));
  }
}

}  // namespace client
