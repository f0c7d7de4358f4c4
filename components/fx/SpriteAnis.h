// Sprites that step through the frames of a sheet, from the moment when they are made. F_Start, or F_Init where
// there is none, plays them once more, also from a clip's event.
//
//   {"type": "FX.EffectMake.SpriteAni_n", "fields": {"m_iRowNum": 4, "m_iColNum": 4, "m_CycleTime": 0.8}}
#pragma once

#include "components/fx/SpriteFrames.h"
#include "components/fx/SpriteMeshes.h"

namespace client {

// While it is stopped, its tint rests too.
class SpriteAni_n final : public SpriteMesh_n, public SpriteGrid {
 public:
  void F_Start();
  int32_t F_GetType() const override { return 2; }

  void onCreated() override { F_Start(); }
  void onLate() override;
  static void describe(ClassOf<SpriteAni_n>& c);
};

class SpriteAni_s final : public SpriteMesh_s, public SpriteGrid {
 public:
  void F_Init();
  void F_UpdateAni();

  void onCreated() override { F_Init(); }
  void onLate() override { F_UpdateAni(); }
  static void describe(ClassOf<SpriteAni_s>& c);
};

// It only chooses the frames; a SpriteLink_o shows them.
class SpriteAni_o final : public SpriteMesh_o, public SpriteList {
 public:
  void F_Init();

  void onCreated() override { F_Init(); }
  void onUpdate() override;
  static void describe(ClassOf<SpriteAni_o>& c);
};

// Sets scale and offset of one texture of its material, which may be that of a line too.
class SpriteSkinAni_o final : public BaseEffect, public SpriteList {
 public:
  std::string v_TexName;  // "" is _MainTex

  void F_Init();

  void onStarted() override { F_Init(); }
  void onUpdate() override;
  static void describe(ClassOf<SpriteSkinAni_o>& c);

 private:
  Ref<Material> m_Mat;
};

}  // namespace client
