/*
 * Shows one fixed part of a texture by turning pixels into a UV rectangle, with the offset in x
 * and y and the size in z and w. The mesh sprites give it to their base through setV_UvRect, while
 * the skin variant writes it into the material by ShowUvRect.
 */
#include "components/fx/SpriteAreas.h"

#include "components/fx/EffectCommon.h"
#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/gfx/material/material.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

template <class C>
Vec4 chosenRect(const C& area) {
  // Switched off, the rectangle covers the whole texture: offset 0 and size 1.
  return area.m_RectEnable ? UvRectOf(area.m_PixelRect, area.m_TexWidth, area.m_TexHeight) : Vec4(0, 0, 1, 1);
}

template <class C>
void describeRect(ClassOf<C>& c) {
  c.open("m_TexWidth", &C::m_TexWidth).open("m_TexHeight", &C::m_TexHeight).open("m_PixelRect", &C::m_PixelRect);
  c.msg("F_Start", &C::F_Start).msg("F_SetRect", &C::F_SetRect);
}

template <class C>
void describeArea(ClassOf<C>& c) {
  c.open("v_TexWidth", &C::v_TexWidth).open("v_TexHeight", &C::v_TexHeight);
  c.open("v_StartPixel", &C::v_StartPixel).open("v_PixelNum", &C::v_PixelNum).msg("F_Init", &C::F_Init);
}

}  // namespace

// A rectangle of (0.25, 0.5, 0.25, 0.25) gives scale 0.25 by 0.25 and offset (0.25, 0.5), which is
// one cell of a 4 by 4 sheet.
void ShowUvRect(Material& material, const std::string& texture, Vec4 rect) {
  const int id = propertyId(texture.empty() ? std::string_view("_MainTex") : texture);
  material.setTextureScale(id, {rect.z, rect.w});
  material.setTextureOffset(id, {rect.x, rect.y});
}

void SpriteArea_n::F_Start() {
  F_InitSprite();
  F_SetRect();
}

void SpriteArea_n::F_SetRect() { setV_UvRect(chosenRect(*this)); }

// Doesn't read m_PixelRect again, so whoever changes that must call F_SetRect.
void SpriteArea_n::onLate() {
  UpdateColor();
  UpdateUvScale();
  UpdateUvOffset();
}

void SpriteArea_n::describe(ClassOf<SpriteArea_n>& c) {
  describeRect(c.name("FX.EffectMake.SpriteArea_n").base<SpriteMesh_n>());
}

void SpriteArea_s::F_Start() {
  F_InitSprite();
  F_SetRect();
}

void SpriteArea_s::F_SetRect() { setV_UvRect(chosenRect(*this)); }

void SpriteArea_s::describe(ClassOf<SpriteArea_s>& c) {
  describeRect(c.name("FX.EffectMake.SpriteArea_s").base<SpriteMesh_s>());
}

void SpriteArea_o::F_Init() {
  setV_UvRect(areaUv());
  F_InitSprite();
}

void SpriteArea_o::F_SetUvRect(int32_t iTexWidth, int32_t iTexHeight, Vec2 vStartPixel, Vec2 vPixelNum) {
  // Replaces the PixelArea part as a whole and leaves the sprite alone. The new area takes effect
  // at the next F_GetUvRect or F_Init.
  PixelArea::operator=({iTexWidth, iTexHeight, vStartPixel, vPixelNum});
}

Rect SpriteArea_o::F_GetUvRect() {
  // Converts the pixels anew before answering, so this getter also changes the sprite, and it
  // reflects an F_SetUvRect made just before.
  setV_UvRect(areaUv());
  return GetUvRect();
}

void SpriteArea_o::describe(ClassOf<SpriteArea_o>& c) {
  describeArea(c.name("FX.EffectMake.SpriteArea_o").base<SpriteMesh_o>());
  FOR_SCRIPTS(F_SetUvRect, F_GetUvRect);
}

void SpriteSkinArea_o::F_Init() {
  // The material isn't kept, so a later change of the area needs another F_Init.
  Material* material = EffectCommon::OwnMaterial(object());
  if (!material) return logError("SpriteAni: the material not find!");
  ShowUvRect(*material, v_TexName, areaUv());
}

void SpriteSkinArea_o::describe(ClassOf<SpriteSkinArea_o>& c) {
  describeArea(c.name("FX.EffectMake.SpriteSkinArea_o").base<Component>());
  c.open("v_TexName", &SpriteSkinArea_o::v_TexName);
}

}  // namespace client
