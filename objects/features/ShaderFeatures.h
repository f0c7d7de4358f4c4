// The features that change how a display's model is shaded. What is asked for before the model is there shows once it
// is. Grey stays through a change of the model; outline, x-ray and distortion end with it.
#pragma once

#include "objects/features/Feature.h"
#include "platform/base/math.h"

namespace client {

class OutlineFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Outline;
  using Feature::Feature;

  struct Outline {
    bool on = false;
    Color first, second;
    float width = 1;
    bool operator==(const Outline&) const = default;
  };
  // Colours and width count only when it is switched on.
  void SetCastOutline(bool value, const Color& col1, const Color& col2, float size);
  // That of what carries it, as long as it has none of its own.
  void Lend(const Outline& ofCarrier);
  const Outline& shown() const { return m_own.on ? m_own : m_lent; }
  // Puts the last request into effect; the display says when, because it may be changing the materials itself.
  void DoCastOutline();
  // Takes it off until then: its materials are about to change.
  void PutOff();

  bool ResetFeatureBegin(int32_t uDisplayID) override;

 private:
  void CastOutline(bool value);

  bool m_preDo = false;  // a request waits
  Outline m_own, m_lent;
};

class GrayFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Gray;
  using Feature::Feature;

  bool CastGray() const;  // as the model is now
  void setCastGray(bool value);

  void OnDisplayBaseInited() override { setCastGray(m_bIsGray); }
  void Destroy() override;

 private:
  bool m_bIsGray = false;
};

// The model's shape shows through what stands before it.
class XRayFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_XRay;
  using Feature::Feature;

  void SetXRayView(bool on);
  void SetXRayColor(uint32_t color);
  // Around a change of the shaders beneath it: takes its own off, and puts them on if they are wanted. While equipment
  // is being merged that waits, for the materials are read meanwhile.
  void ReSetSahders();
  void SetShaders();
  // For whatever else changes shaders: the x-ray always lies on top, as it puts back the ones that it has found.
  static void Beneath(const DisplayObjectVx& display, const std::function<void()>& change);

  void OnDisplayBaseInited() override { SetXRayView(m_wanted); }
  void Update(float fTime, float fDTime) override;
  bool ResetFeatureBegin(int32_t uDisplayID) override;

 private:
  uint32_t m_vXRayColor = 0xffffff;
  bool m_wanted = false;
  bool m_bIsXRay = false;  // the shaders are in place
  bool m_waits = false;
};

// For displays that are effects.
class DistortionFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Distortion;
  using Feature::Feature;

  bool CastDistortion() const { return m_bIsDistortion; }
  void setCastDistortion(bool value);

  void OnDisplayBaseInited() override { setCastDistortion(m_bIsDistortion); }
  bool ResetFeatureBegin(int32_t uDisplayID) override;

 private:
  bool m_bIsDistortion = false;
};

// Marks a display that is drawn into a texture. Its model's shaders can do that as they are; the pieces of a suit that
// it puts on get others.
class RTFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_RT;
  using Feature::Feature;
};

}  // namespace client
