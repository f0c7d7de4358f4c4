// UIPanelTweenExpand: what moves when views open and close. The main screen's furniture hangs below 15 direction nodes
// of the root, which slide out of the screen while a full-screen view is open; such a view may slide and fade itself.
//
//   directions   1 Left, 2 Right, 3 Right2, 4 Right3, 5 Up, 6 Down, 7 Down2, 8 Down3    of the default layer
//                9 Left, 10 Right, 11 Up, 12 Down, 13 Down2                             of the main layer
//                14 Right of the layer for talks, 15 Expbar
//
// Other numbers are ignored. UIShowFacade owns the one there is.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/base/ordered_map.h"
#include "platform/object/routine.h"
#include "ui/views/UIToSceneComponent.h"

namespace client {

class UIPlayTween;

class UIPanelTweenExpand {
 public:
  using View = std::shared_ptr<UIToSceneComponent>;
  static constexpr int32_t tweenCount = 15;

  // Its routines run on that component. A direction node that is missing is logged.
  UIPanelTweenExpand(Component& uiroot, const OrderedMap<int32_t, Ref<Transform>>& layers);
  UIPanelTweenExpand(const UIPanelTweenExpand&) = delete;
  ~UIPanelTweenExpand();

  // --- Views

  // All that moves when it opens or closes; closing closes it too, unless it is only hidden or must fade first.
  void DealAnim(const View& record, bool isOpen, bool isHideClose, bool isKilledClose);
  // It keeps the furniture out no more.
  void Forget(const View& record);
  // Places and shows it in the next frame.
  void StartAdjust(const View& record);
  // The layer's node of that direction, or else the layer itself; nullptr for an unknown layer.
  Transform* GetLayerDirectionTran(int32_t lType, std::string_view aniDir) const;

  // --- The furniture

  // All out but one direction; or all back but those that were pushed out singly.
  void PlayAnim(bool isOpen, int32_t noTweenDirIndex);
  void PlaySingleDirectionAnim(int32_t dir, bool isHide);
  void RemoveSingleDirectionAnim(int32_t dir);
  void RemoveAllSingleDirectionAnim();
  void SetDirVisible(int32_t dir, bool visible);

  bool isOut() const { return m_isOut; }
  bool IsPlayingTween() const;
  bool IsAllDefaultUIHide() const { return anyViewOpen() || singleAnimationDir.size() == tweenCount; }
  bool IsAnyDefaultUIHide() const { return anyViewOpen() || !singleAnimationDir.empty(); }
  bool IsSingleDirectionHide(int32_t dir) const { return anyViewOpen() || isSingle(dir); }
  std::vector<int32_t> GetAllHideUIDirection() const;

  static void describe(ClassOf<UIPanelTweenExpand>& c);

 private:
  struct Direction {
    Ref<Transform> node;
    Ref<UIPlayTween> tween;
    bool running = false, out = false;
  };

  static bool isDirection(int32_t dir) { return dir >= 1 && dir <= tweenCount; }
  bool isSingle(int32_t dir) const;
  bool anyViewOpen() const;
  // By a script, or by a view that doesn't leave it alone.
  bool isKeptOut(int32_t dir) const;
  void play(int32_t dir, bool out);
  void leave(int32_t findId);

  const Ref<Component> uiroot;
  std::array<Direction, tweenCount> m_directions;
  OrderedMap<int32_t, View> animationPanel;  // the open views that keep the furniture out
  std::vector<int32_t> singleAnimationDir;
  bool m_isOut = false;
};

}  // namespace client
