// UIToSceneComponent: what UIShowFacade keeps of a view that was opened: its object, where it lies, how it opens and
// closes, and the depths that its panels take.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"

namespace client {

class UIPanel;

// What scripts say each time that they open a view.
struct ViewSettings {
  int32_t layerType = 0;
  int32_t positionType = 0;  // see UIUtilsFacade::UIPanelLayout; only the first opening places it
  float posX = 0, posY = 0;
  bool isLocalPos = true;
  bool isShowMask = false;         // it dims what lies below
  std::string aniDir = "Default";  // the direction node with which it slides
  bool isSelfTween = false;        // with isDefaultUITween: it slides and fades in and out
  bool isCloseCamera = false;      // masked and on the main layer: figures aren't drawn meanwhile
  bool isInitActive = true;
  bool isSetActiveClose = true;   // false: closing moves it away, and switches it off three minutes later
  bool isDefaultUITween = false;  // the main screen's furniture slides out meanwhile
  float maskAlpha = 1;
  int32_t noTweenDirIndex = -1;  // the direction that stays then

  bool fades() const { return isDefaultUITween && isSelfTween; }
};

class UIToSceneComponent : public ViewSettings {
 public:
  // Puts the object on its layer, still invisible. `direction` becomes its parent with AdjustPos.
  UIToSceneComponent(SceneObject& object, Transform& layer, Transform& direction, int32_t uid, int32_t findId,
                     int32_t baseDepth, const ViewSettings& settings);
  UIToSceneComponent(const UIToSceneComponent&) = delete;
  ~UIToSceneComponent() { cancelFakeClose(); }

  const int32_t findId, uId;
  Ref<SceneObject> obj;
  Vec3 layoutPos;
  bool isExistGuide = false;   // it leaves room for a guide below its panels
  bool isHideClose = false;    // its last close was a hide
  bool IsHideView = false;     // hidden, and still in its layer's stack
  bool lastShowState = false;  // open

  // Of its lowest and its highest panel.
  int32_t depth() const { return m_minDepth; }
  int32_t maxDepth() const { return m_maxDepth; }
  // Moves its panels, so that the lowest lies 11 above that depth; with a guide 51.
  void DepthOffest(int32_t baseDepth);
  // Puts the panels of something that is shown within it above its own; or all at its root panel's depth plus this.
  void SetChildDepth(SceneObject& child);
  void SetChildDepthByOffset(SceneObject& child, int32_t depthOffset);
  // Raises a panel and those below it; those of guides by 50 more.
  void ChangeDepthValue(UIPanel* panel, int32_t value);

  void AdjustPos();
  void Show();
  void CloseView();
  // One that was moved away is not switched off later; false when that wasn't due.
  bool cancelFakeClose();
  // Lets go of the object, which UIResFacade destroys.
  void Destory();

 private:
  void placeUnder(Transform& parent);

  Ref<Transform> parentTran;
  int32_t m_minDepth, m_maxDepth, m_initDepth = 0;
  float m_initAlpah = 1;
  int32_t m_fakeInterval = -1;  // the timer that switches it off after it was moved away
};

}  // namespace client
