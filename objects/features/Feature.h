// Feature: one aspect of a display, like its shadow or what hangs on its bones. A display has a slot for each kind and
// drives those that are there in the order of the slots.
//
//   class GlowFeature final : public Feature {
//    public:
//     static constexpr eFeatureType kSlot = eFeatureType::eFT_Glow;
//     using Feature::Feature;
//     void OnDisplayBaseInited() override { ... }   // there is a model now
//   };
//
//   display.feature<GlowFeature>().SetLevel(1);     // made when it is first needed
//
// A feature lives through changes of its display's model.
#pragma once

#include <cstdint>

#include "core/Enum.h"
#include "core/LeakTracker.h"

namespace client {

class ConditionBase;
class DISPLAYCONFIG;
class DisplayObjectVx;
class DynamicObject;
class GameObjectOption;

CLIENT_ENUM(eFeatureType, eFT_EquitManager, eFT_Attach, eFT_Colorful, eFT_AnimationEvent, eFT_FindPath, eFT_Distortion,
            eFT_Outline, eFT_Gray, eFT_Physics, eFT_XRay, eFT_AferImage, eFT_EquitFlash, eFT_Shadow, eFT_RT, eFT_Warp,
            eFT_View, eFT_VP, eFT_Max);

class Feature : public LeakTracker {
 public:
  explicit Feature(DisplayObjectVx& display);

  // --- What the display calls, in this order

  // Once, right after it is made.
  virtual bool InitSelf() { return true; }
  // The main object has got its model; again for each new one. A feature that is made later doesn't hear of the first.
  virtual void OnDisplayBaseInited() {}
  // Each frame, once there is a model.
  virtual void Update(float fTime, float fDTime) {}
  // Around a change of the model. Whoever uses the old one next gets it with its look restored.
  virtual bool ResetFeatureBegin(int32_t uDisplayID) { return false; }
  virtual void ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row);
  // The display was deleted, and is destroyed in one of the next frames.
  virtual void WillDestroy() {}
  void Destroy() override;

  // The main object has its model.
  bool IsInited() const;
  bool Important() const;
  DisplayObjectVx& displayObject() const { return m_disyplayobject; }

 protected:
  // Of the main object; none without a model.
  GameObjectOption* option() const;

  DisplayObjectVx& m_disyplayobject;
  DynamicObject* m_object;  // none when the display's resource is of no type that can be shown
  DISPLAYCONFIG* m_display;
  ConditionBase& m_con;  // the display appears once all of these hold
};

}  // namespace client
