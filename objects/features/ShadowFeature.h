// ShadowFeature: a display's shadow on the ground: its own shape, which its shaders draw, or on slower devices a blob.
#pragma once

#include "core/config/Enumerations.h"
#include "core/math/CusVec.h"
#include "objects/features/Feature.h"

namespace client {

class ShadowFeature final : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Shadow;
  explicit ShadowFeature(DisplayObjectVx& display);

  // For all displays: where the light comes from, with the ground's height in w; whether the main world has shadows.
  static inline CusVec s_panelShadowDirection;
  static inline bool s_allowCreateTrueworldShadow = true;

  bool Actived() const { return m_enable; }
  // Its shape, not a blob.
  bool IsSoftShadow() const { return m_softShadow; }
  // Only a display whose row wants a shadow gets one.
  void Enable(bool softShadow);
  void Disable();
  void SetShow(bool show) { show ? Enable(m_softShadow) : Disable(); }
  // Decides again whether it has a shadow, and which.
  void ApplySetting() { _ReapplySetting(); }
  void SetByQualityLevel(int32_t level) { _ReapplySetting(); }
  // Any other number: by the quality level.
  enum Model : int32_t { kPanel = 1, kFake = 2 };
  void ForceSetShadowModel(int32_t state);
  void SetFakeShadowSize(float size) { m_fakeShadowSize = size; }
  // Of a floor of its own; only while its shape is drawn.
  void SetShadowHeight(float height);
  Vec4 GetShadowDirectionAndHeight() const;

  void OnDisplayBaseInited() override;
  // Once the figure has moved, or its blob would lie a frame behind; and when it vanishes or appears. Only so many
  // blobs are drawn: one that isn't seen has none, and a shielded one gives way to those who are seen.
  void PlaceBlob();
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) override;
  void WillDestroy() override { Disable(); }
  void Destroy() override;
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;

 private:
  void _UpdateShadowState();
  void _ReapplySetting();
  void removeShadow();
  void removeBlob();
  bool leavesBlob() const;  // its display is shielded
  Vec4 blob() const;

  bool m_inited = false, m_enable = false, m_softShadow = true, m_customHeight = false;
  bool m_switchedOff = false;  // and stays so when the quality changes
  float m_shadowHeight = 0, m_fakeShadowSize;
  eWorldType m_heightWorld = eWorldType::eTrueWorld;  // where that floor is
  int32_t m_shadowModel = 0, m_fakeShadowID = 0;
};

}  // namespace client
