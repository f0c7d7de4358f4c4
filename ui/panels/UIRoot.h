// UIRoot: the top of an interface. It scales itself so that everything below is laid out in virtual pixels:
// activeHeight() of them fill an orthographic camera of size 1.
//
//   "UIRoot": {"scalingStyle": "eConstrained", "manualWidth": 1280, "manualHeight": 720, "fitWidth": true}
#pragma once

#include <string_view>
#include <vector>

#include "platform/base/value.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIRoot : public StreamDataBehaviour {
 public:
  eScaling scalingStyle = eScaling::eFlexible;
  // Constrained: the size that the interface was made for, and which of its sides must fit the screen.
  int32_t manualWidth = 1280, manualHeight = 720;
  bool fitWidth = false, fitHeight = true;
  // Flexible: a virtual pixel is a pixel of the screen while its height lies between these.
  int32_t minimumHeight = 320, maximumHeight = 1536;
  bool adjustByDPI = false, shrinkPortraitUI = false;

  // The enabled ones, in the order in which they were enabled.
  static const std::vector<Ref<UIRoot>>& list();

  eRootConstraint constraint() const;
  eScaling activeScaling() const;
  // The screen's height in virtual pixels.
  int32_t activeHeight() const;
  // Virtual pixels for one of the screen: as it is, were it of that height, and for the root above an object (else 1).
  float pixelSizeAdjustment() const;
  float GetPixelSizeAdjustment(int32_t height) const;
  static float GetPixelSizeAdjustmentForGameObject(const SceneObject& go);
  // Runs in every frame.
  void UpdateScale(bool updateAnchors = true);

  // Sends a message to everything at and below all roots. A missing parameter is an error, and nothing is sent.
  static void Broadcast(std::string_view funcName);
  static void BroadcastParam(std::string_view funcName, const Value& param);

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override;
  void onUpdate() override { UpdateScale(); }
  void onDisabled() override;
  static void describe(ClassOf<UIRoot>& c);
};

}  // namespace client
