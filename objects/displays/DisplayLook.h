// DisplayLook: colours, shaders, shadow, after-images and light of a display: `display.look()`. What is set before the
// model is there shows once it is. SetCastOutline is the display's own.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <variant>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/base/ordered_map.h"
#include "platform/object/ref.h"

namespace platform {
class Camera;
class SceneObject;
}  // namespace platform

namespace client {

class DisplayObjectVx;

class DisplayLook {
 public:
  explicit DisplayLook(DisplayObjectVx& display) : m_display(display) {}

  // --- Colour

  void SetColor(uint32_t color);  // 0xRRGGBB
  void SetVecColor(float r, float g, float b);
  void ResetColor();
  // What colours are multiplied by; false while there is no model.
  bool SetVecColorScale(float rS, float gS, float bS, float aS);
  Vec4 GetColorScale() const;
  void UseDefaultColorScale();
  // How far it is whitened, from 0 to 1.
  void SetSelfFlashLevel(float val);
  // By an effect, until it is told another; none ends that.
  void LendFlashLevel(std::optional<float> val);
  void ForceSetAlpha(float fA);

  // --- Shaders

  void SetGray(bool bGray);
  // Its shape shows through what stands before it.
  void SetXRayView(bool boo);
  void SetXRayColor(uint32_t uColor);
  void SetCastDistortion(bool value);
  void ChangeToRTShader();
  // Whoever gives the model other materials does it here: they are tinted, faded and outlined as the old ones were.
  void ChangeMaterials(const std::function<void()>& change);

  // Properties of all its materials, by propertyId(); they are set on each new model, too.
  void SetPropertyColor(int32_t propertyID, const Color& col) { SetProperty(propertyID, Vec4(col)); }
  void SetPropertyValue(int32_t propertyID, float fVal) { SetProperty(propertyID, fVal); }
  void SetPropertyVec(int32_t propertyID, Vec4 vec) { SetProperty(propertyID, vec); }
  // Sets them once more: a part has got another material.
  void SetMaterialPropertys();
  // Of one node; false while there is no model.
  bool SetMaterialProperty(const std::string& nodeName, const std::string& propertyName, Vec4 vec);

  // --- After-images: a fading copy is left behind every so many seconds

  bool afterImageEnable() const;
  void setAfterImageEnable(bool enable);
  Color afterImageMixColor() const;
  void setAfterImageMixColor(const Color& color);
  float afterImageDuration() const;
  void setAfterImageDuration(float seconds);
  float afterImageInterval() const;
  void setAfterImageInterval(float seconds);
  void ClearAfterImage();

  // --- Shadow

  bool CastShadow() const;
  // Whatever its row says.
  bool IsShadowOff() const { return m_shadowOff; }
  void setCastShadow(bool value);
  void DisableShadow() { setCastShadow(false); }
  // After the quality level, or what ShadowFeature says for all, has changed.
  void ApplyShadowSetting();
  void RefreshShadow() { ApplyShadowSetting(); }
  void SetQualityLevel(int32_t uNewLevel);
  // 1: its shape on the ground, 2: a blob, else by the quality level.
  void ForceSetShadowModel(int32_t state);
  void SetFakeShadowSize(float fSize);
  // The height of the floor, where that isn't the map's.
  void SetPhotoShadowHeight(float fHeight);
  Vec4 GetShadowDirectionAndHeight() const;

  // --- Light and camera

  // A small light that goes with it.
  void SetHeadLightData(Vec3 relativePos, const Color& color, float range, float intensity, bool bOpen);
  // It shines while the display is seen.
  void SwitchHeadLight();
  // The camera that its billboards face.
  void SetBillBoardCamera(Camera* cam);

 private:
  friend class DisplayObjectVx;
  using Property = std::variant<float, Vec4>;
  void showFlash();
  void SetProperty(int32_t propertyID, const Property& val);
  void apply(int32_t propertyID, const Property& val);
  // On the model, or aside while there is none.
  void placeHeadLight(SceneObject* model);
  void copyHeadLightTo(DisplayLook& other) const;

  DisplayObjectVx& m_display;
  bool m_shadowOff = false;
  float m_flash = 0;
  std::optional<float> m_lentFlash;
  OrderedMap<int32_t, Property> mdicMaterialPropertys;
  std::set<int32_t> m_queued;  // those of them that were told while there was no model
  Ref<SceneObject> headSceneLight;
};

}  // namespace client
