// Components that write their fields into the private material of the renderer beside them, so that clips can move
// these. Without a material they do nothing.
#pragma once

#include <string>

#include "components/fx/EffectControl.h"
#include "platform/base/math.h"

namespace platform {
class Material;
}

namespace client {

class TweenColor;
class TweenPosition;

// A colour, written when it starts and when it is set.
class MaterialColor final : public BaseEffect {
 public:
  std::string v_ColorName = "_TintColor";  // "" is the main colour

  void F_Init();
  void F_SetColor(Color vColor);
  Color F_GetColor() const { return v_Color; }

  void onStarted() override { F_Init(); }
  static void describe(ClassOf<MaterialColor>& c);

 private:
  Color v_Color = Color::white();
};

// A texture's offset, likewise.
class MaterialUv final : public BaseEffect {
 public:
  std::string v_TexName;  // "" is _MainTex

  void F_Init();
  void F_SetUv(Vec2 UVOffset);

  void onStarted() override { F_Init(); }
  static void describe(ClassOf<MaterialUv>& c);

 private:
  Vec2 v_UVOffset;
};

// Base of those that give a mask shader all its values, every frame.
class ColorMask : public Component {
 public:
  Color m_color = Color::white();
  Vec2 m_mainScale{1, 1}, m_mainOff;

  // For editing a template, which never woke: there it writes into the shared material.
  void F_SetValue();

  void onCreated() override { onLate(); }
  void onLate() override;
  static void describe(ClassOf<ColorMask>& c);

 protected:
  virtual void write(Material& material, bool undeclaredToo) const = 0;

 private:
  Ref<Material> m_material;
};

// For "varnel/other/mask_add".
class ColorMaskAdd_o final : public ColorMask {
 public:
  Color m_alphaColor{0.5f, 0.5f, 0.5f, 0.5f};
  float m_alphaCon = 1;
  Vec2 m_maskScale{1, 1}, m_maskOff;
  static void describe(ClassOf<ColorMaskAdd_o>& c);

 private:
  void write(Material& material, bool undeclaredToo) const override;
};

// For "varnel/other/mask_flow", and shaders that have some of its properties.
class ColorMaskFlow_o final : public ColorMask {
 public:
  float m_scrollX = 1, m_scrollY = 0, m_scrollX2 = 1, m_scrollY2 = 0;
  float m_times = 2;  // as bright
  Vec2 m_detailScale{1, 1}, m_detailOff;
  static void describe(ClassOf<ColorMaskFlow_o>& c);

 private:
  void write(Material& material, bool undeclaredToo) const override;
};

// For "varnel/specific/fx/cut": where the mesh is cut, and which side stays.
class CutEffect final : public Component {
 public:
  float a = 0;
  bool isReverce = false;

  void onLate() override;
  static void describe(ClassOf<CutEffect>& c);
};

// While it is on, the rim of the first skinned mesh below its parent blinks. Effects are used again, on other bodies.
class MonsterWarnEffect final : public Component {
 public:
  Ref<TweenColor> m_tc;     // the rim's colour
  Ref<TweenPosition> m_tp;  // its x is how long a blink takes

  void onUpdate() override;
  void onDisabled() override;
  static void describe(ClassOf<MonsterWarnEffect>& c);

 private:
  void findBody();
  void setRim(Color color, float value);

  Color m_preColor;
  float m_preRim = 0;
  Ref<Material> mt;
};

}  // namespace client
