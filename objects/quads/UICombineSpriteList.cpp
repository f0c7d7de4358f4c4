#include "objects/quads/UICombineSpriteList.h"

#include "core/config/ShaderIds.h"
#include "graphics/ScreenQuads.h"
#include "graphics/ShaderManager.h"
#include "platform/app/screen.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"

namespace client {

static constexpr int32_t kPerDraw = UICombineSpriteList::S_MAX_COUNT_PER_TRANS_OBJECT;

UICombineSpriteList::~UICombineSpriteList() { dropObjects(); }

void UICombineSpriteList::dropObjects() {
  for (UICombineSprite& one : mList) one.geometry->Destroy();
  mList.clear();
  m_count = 0;
}

void UICombineSpriteList::SetAtlas(std::span<const AtlasInfo> sprites, Material* material) {
  dropObjects();
  m_atlas.clear();
  for (const AtlasInfo& sprite : sprites) m_atlas.emplace(sprite.iIndex, sprite);
  mMaterial = material;
}

const AtlasInfo* UICombineSpriteList::GetAtlasInfo(int32_t key) const {
  const auto found = m_atlas.find(key);
  return found == m_atlas.end() ? nullptr : &found->second;
}

void UICombineSpriteList::addObject() {
  constexpr const char *kName = "ScreenCombineTransSprite", *kAlpha = "_MainTex_Alpha";
  const bool hasAlpha = mMaterial->hasProperty(kAlpha);
  auto* material = create<Material>(ShaderManager::Inst()->GetShader(hasAlpha ? ShaderIds::QUAD_BASE_IMAGE_TRANS_T2
                                                                              : ShaderIds::QUAD_BASE_IMAGE_TRANS));
  material->setMainTexture(mMaterial->mainTexture());
  if (hasAlpha) material->setTexture(kAlpha, mMaterial->getTexture(kAlpha));
  const auto geometry = MeshEx::Make<ScreenCombineQuad>(kPerDraw, kName);
  mList.push_back({geometry, std::make_unique<QuadRenderer>(kName, geometry->Mesh(), material)});
  mList.back().renderer->object().get<MeshRenderer>()->sortingOrder = int(mList.size());  // later ones lie on top
}

void UICombineSpriteList::Add(const AtlasInfo& sprite, Vec2 corner, Vec2 size, Vec4 color) {
  if (!mMaterial) return;
  const size_t object = size_t(m_count / kPerDraw);
  const int32_t slot = m_count++ % kPerDraw;
  if (object == mList.size()) addObject();
  const Vec2 unit = 2.0f / Vec2(screenWidth(), screenHeight());
  ScreenCombineQuad& quads = *mList[object].geometry;
  quads.SetVertex(slot, corner.x * unit.x - 1, 1 - corner.y * unit.y, size.x * unit.x, size.y * unit.y);
  quads.GetUVOffset()[slot] = sprite.uv;
  quads.GetRGBA()[slot] = color;
}

void UICombineSpriteList::Update() {
  static const int offsets = propertyId(ScreenQuad::s_POSOFFSET), uvs = propertyId(ScreenQuad::s_UVOFFSET),
                   colors = propertyId(ScreenQuad::S_COLOR);
  int32_t left = m_count;
  for (auto& [quads, renderer] : mList) {
    renderer->SetVisible(left > 0);
    if (left <= 0) continue;
    for (int32_t slot = left; slot < kPerDraw; ++slot) quads->SetVertex(slot, 0, 0, 0, 0);
    renderer->SetArray(offsets, quads->GetQuadOffset());
    renderer->SetArray(uvs, quads->GetUVOffset());
    renderer->SetArray(colors, quads->GetRGBA());
    left -= kPerDraw;
  }
}

}  // namespace client
