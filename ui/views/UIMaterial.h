// Components through which scripts move and fade the models and effects that a view holds.
#pragma once

#include <string_view>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace platform {
class Material;
class Renderer;
}  // namespace platform

namespace client {

// The properties of the renderer beside it, on its own copy of the material. All but SetAlphaPropertyBlock throw
// NullReference without a renderer.
class UIMaterial : public Component {
 public:
  void SetTextureOffset(std::string_view texName, float x, float y);
  Vec2 GetTextureOffset(std::string_view name) const;
  void SetMainTexOffset(float x, float y) { SetTextureOffset("_MainTex", x, y); }
  Vec2 GetMainTexOffset() const { return GetTextureOffset("_MainTex"); }
  void SetTex2Offset(float x, float y) { SetTextureOffset("_Texture2", x, y); }
  Vec2 GetTex2Offset() const { return GetTextureOffset("_Texture2"); }

  void SetColor(std::string_view name, const Color& value);
  Color GetColor(std::string_view name) const;
  void SetInt(std::string_view name, int32_t value);
  int32_t GetInt(std::string_view name) const;
  void SetFloat(std::string_view name, float value);
  float GetFloat(std::string_view name) const;
  void SetVector(std::string_view name, Vec4 value);
  Vec4 GetVector(std::string_view name) const;

  // The alpha of the main colour: of the shared material, and so of all that use it; of this renderer alone.
  void SetMainTexAlpha(float a);
  void SetAlphaPropertyBlock(float a);

  static void describe(ClassOf<UIMaterial>& c);

 private:
  Material& mMaterial() const;
};

// Fades a renderer's own material by both colours that shaders may have.
class MyRenderItem : public Component {
 public:
  static constexpr const char* COLOR = "_TintColor";
  Ref<Renderer> render;

  // Throws NullReference without a renderer.
  void SetAlpha(float alpha);

  static void describe(ClassOf<MyRenderItem>& c);
};

// Bobs its object up and down around the height at which it started; enabling begins the wave anew.
class ModelSinMotion : public Component {
 public:
  float amplitude = 0;
  float period = 0;  // seconds; with 0 the object stays at height 0

  void SetEnabled() { setEnabled(true); }
  void SetDiabled() { setEnabled(false); }

  void onEnabled() override { time = 0; }
  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<ModelSinMotion>& c);

 private:
  Vec3 initVec;
  float time = 0;
};

}  // namespace client
