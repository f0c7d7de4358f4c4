// UIToSceneComponent: what UIShowFacade keeps of a view that was opened: its object, where it lies, how it opens and
// closes, and the depths that its panels take.
#pragma once

#include <functional>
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

// Where a view is. `Leaving`: it fades, and is Parked or Off then. `Parked`: moved far away, and switched off three
// minutes later. One that is `Off` is hidden when its layer still lists it, and closed when not.
//
//   Off ── Open() ──> Open ── Leave() ──> Leaving ── its fade is over ──> Parked ── three minutes ──> Off
//                     Open ── CloseView() ──────────────────────────────> Parked, or Off at once
//
// Open() leads back from each.
enum class ViewState { Off, Open, Leaving, Parked };

class UIToSceneComponent : public ViewSettings {
 public:
  // Puts the object on its layer, still invisible. `direction` becomes its parent with AdjustPos.
  UIToSceneComponent(SceneObject& object, Transform& layer, Transform& direction, int32_t uid, int32_t findId,
                     int32_t baseDepth, const ViewSettings& settings);
  UIToSceneComponent(const UIToSceneComponent&) = delete;
  ~UIToSceneComponent() { enter(ViewState::Off); }

  const int32_t findId, uId;
  Ref<SceneObject> obj;
  Vec3 layoutPos;
  bool isExistGuide = false;  // it leaves room for a guide below its panels

  ViewState state() const { return m_state; }
  bool isOpen() const { return m_state == ViewState::Open && obj; }
  // Open, and no longer waiting for its first picture.
  bool isSeen() const;
  // Nothing takes it away any more that was to come.
  void Open() { enter(ViewState::Open); }
  // After the time of its fade it closes and, when `isEnd` says so, the scripts are told to destroy it.
  void Leave(bool isEnd);
  // Takes its object away. While it leaves, what was to come still comes.
  void CloseView();
  // It doesn't wait for its fade, and nobody is told.
  void StopLeaving();
  // One that scripts take away themselves.
  void LetGo() { enter(ViewState::Off); }
  // One that is parked stays on, far away; false for others.
  bool RemoveFakeClose();

  // Of its lowest and its highest panel.
  int32_t depth() const { return m_minDepth; }
  int32_t maxDepth() const { return m_maxDepth; }
  // Moves its panels, so that the lowest lies 11 above that depth; with a guide 51.
  void DepthOffest(int32_t baseDepth);
  bool holds(const SceneObject& child) const;
  // Puts the panels of something that is shown within it above its own; or all at its root panel's depth plus this.
  void SetChildDepth(SceneObject& child);
  void SetChildDepthByOffset(SceneObject& child, int32_t depthOffset);
  // Raises a panel and those below it; those of guides by 50 more.
  void ChangeDepthValue(UIPanel* panel, int32_t value);

  void AdjustPos();
  bool isFarAway() const;
  // Before it slides in: in its place and switched on, but not to be seen. So all that it is anchored to is measured
  // where it will be.
  void StandReady();
  void Show();
  // Lets go of the object, which UIResFacade destroys.
  void Destory();

 private:
  // The only writer of the state. `then` comes after that time, unless another state does.
  void enter(ViewState next, int32_t milliseconds = 0, const std::function<void()>& then = nullptr);
  void placeUnder(Transform& parent);

  ViewState m_state = ViewState::Off;
  int32_t m_timer = -1;  // ends this state
  Ref<Transform> parentTran;
  int32_t m_minDepth, m_maxDepth, m_initDepth = 0;
  float m_initAlpah = 1;
};

}  // namespace client
