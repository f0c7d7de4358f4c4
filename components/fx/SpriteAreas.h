// Sprites that show one rectangle of their texture, given in pixels from its lower left corner.
#pragma once

#include "components/fx/SpriteMeshes.h"

namespace client {

// The rectangle as (x, y, width, height) ...
struct PixelRect {
  int32_t m_TexWidth = 512, m_TexHeight = 512;
  Vec4 m_PixelRect{0, 0, 512, 512};
};

// ... and as corner and size.
struct PixelArea {
  int32_t v_TexWidth = 512, v_TexHeight = 512;
  Vec2 v_StartPixel, v_PixelNum{32, 32};
  Vec4 areaUv() const { return UvRectOf(Vec4(v_StartPixel, v_PixelNum), v_TexWidth, v_TexHeight); }
};

class SpriteArea_n final : public SpriteMesh_n, public PixelRect {
 public:
  void F_Start();
  void F_SetRect();
  int32_t F_GetType() const override { return 1; }

  void onCreated() override { F_Start(); }
  void onLate() override;
  static void describe(ClassOf<SpriteArea_n>& c);
};

class SpriteArea_s final : public SpriteMesh_s, public PixelRect {
 public:
  void F_Start();
  void F_SetRect();

  void onCreated() override { F_Start(); }
  void onLate() override { F_UpdateRender(); }
  static void describe(ClassOf<SpriteArea_s>& c);
};

// A SpriteLink_o changes it from frame to frame.
class SpriteArea_o final : public SpriteMesh_o, public PixelArea {
 public:
  void F_Init();
  // Only stores them.
  void F_SetUvRect(int32_t iTexWidth, int32_t iTexHeight, Vec2 vStartPixel, Vec2 vPixelNum);
  Rect F_GetUvRect();

  void onCreated() override { F_Init(); }
  static void describe(ClassOf<SpriteArea_o>& c);
};

// Sets scale and offset of one texture of its material, once.
class SpriteSkinArea_o final : public Component, public PixelArea {
 public:
  std::string v_TexName;  // "" is _MainTex

  void F_Init();

  void onCreated() override { F_Init(); }
  static void describe(ClassOf<SpriteSkinArea_o>& c);
};

// Shows that part of the material's texture; "" is _MainTex.
void ShowUvRect(Material& material, const std::string& texture, Vec4 rect);

}  // namespace client
