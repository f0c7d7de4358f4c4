/*
 * Collects sprites and draws them in batches of perDraw(), each with its own mesh and renderer.
 * SetMaterial comes first, then AddData fills the batches in order and adds one when the last is
 * full. Update sends their arrays to the shaders and hides the batches that m_count doesn't reach.
 */
#include "objects/quads/UICombineSpriteList.h"

#include "core/config/ShaderIds.h"
#include "graphics/ScreenQuads.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"

namespace client {

constexpr const char *kPicture = "_MainTex", *kAlpha = "_MainTex_Alpha";

void UICombineSpriteList::SetMaterial(Material* material) {
  // Batches copy the textures of the material when they are made, so those of the old one can't be
  // kept.
  mList.clear();
  m_count = 0;
  mMaterial = material;
  // Or sprites that grow would show the edges of their neighbours.
  for (const char* name : {kPicture, kAlpha})
    if (Texture* texture = material ? material->getTexture(name) : nullptr) texture->setFilterMode(FilterMode::Point);
}

// m_count isn't changed, so the sprites counted must fit into `draws` before AddData goes on.
void UICombineSpriteList::Trim(int32_t draws) { mList.resize(std::min(mList.size(), size_t(draws))); }

void UICombineSpriteList::CreateNewObject() {
  constexpr int32_t kShaders[2][2] = {{ShaderIds::QUAD_BASE_IMAGE_UNTRANS, ShaderIds::QUAD_BASE_IMAGE_UNTRANS_T2},
                                      {ShaderIds::QUAD_BASE_IMAGE_TRANS, ShaderIds::QUAD_BASE_IMAGE_TRANS_T2}};
  const char* name = m_isTrans ? "ScreenCombineTransSprite" : "ScreenCombineUnTransSprite";
  const bool hasAlpha = mMaterial->hasProperty(kAlpha);
  const auto geometry = MeshEx::Make<ScreenCombineQuad>(perDraw(), name);
  mList.push_back({geometry, std::make_unique<QuadRenderer>(name, geometry, kShaders[m_isTrans][hasAlpha])});
  QuadRenderer& made = *mList.back().renderer;
  made.material().setMainTexture(mMaterial->mainTexture());
  if (hasAlpha) made.material().setTexture(kAlpha, mMaterial->getTexture(kAlpha));
  made.SetDeep(int32_t(mList.size()));  // later ones lie on top
}

void UICombineSpriteList::AddData(Vec4 vert, Vec4 uv, Vec4 color) {
  if (!mMaterial) return;
  // With 100 to a draw, sprite 250 goes to batch 2, slot 50. The count rises by one at a time, so
  // at most one batch is lacking.
  const size_t object = size_t(m_count / perDraw()), slot = size_t(m_count++ % perDraw());
  if (object == mList.size()) CreateNewObject();
  ScreenCombineQuad& quads = *mList[object].geometry;
  quads.GetQuadOffset()[slot] = vert;
  quads.GetUVOffset()[slot] = uv;
  quads.GetRGBA()[slot] = color;
}

void UICombineSpriteList::Update() {
  static const int offsets = propertyId(ScreenQuad::s_POSOFFSET), uvs = propertyId(ScreenQuad::s_UVOFFSET),
                   colors = propertyId(ScreenQuad::S_COLOR);
  int32_t left = m_count;
  for (auto& [quads, renderer] : mList) {
    renderer->SetVisible(left > 0);
    if (left <= 0) continue;
    // Slots past the last sprite may still hold older quads, so they get size 0. With 250 sprites
    // and 100 to a draw, `left` is 250, 150, then 50, and the third batch clears slots 50 to 99.
    for (int32_t slot = left; slot < perDraw(); ++slot) quads->SetVertex(slot, 0, 0, 0, 0);
    renderer->SetArray(offsets, quads->GetQuadOffset());
    renderer->SetArray(uvs, quads->GetUVOffset());
    if (m_isTrans) renderer->SetArray(colors, quads->GetRGBA());
    left -= perDraw();
  }
}

}  // namespace client
