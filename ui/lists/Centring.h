// Components that spring a scroll view so that one of its items comes to the middle.
//
//   {"name": "pages", "UIGrid": {"cellWidth": 600}, "UICenterOnChild": {"nextPageThreshold": 50}, "children": [...]}
#pragma once

#include "platform/base/math.h"
#include "ui/base/EventDelegate.h"

namespace client {

class UIPanel;
class UIScrollView;

using OnCenterCallback = Delegate<void(SceneObject* centred)>;

// On the parent of the items: after each drag the child that is nearest to the middle goes there.
class UICenterOnChild : public StreamDataBehaviour {
 public:
  float springStrength = 8;
  // A swipe of more pixels than this (core/config/PictureScale.h) goes on to the neighbour; 0: none does.
  float nextPageThreshold = 0;
  OnCenterCallback onCenter;  // it sets out, maybe for none
  OnFinished onFinished;      // it is there

  void Recenter();
  // Of an item that is named before the start, it sets out for that one.
  void CenterOnTranform(const Transform* target);
  SceneObject* centeredObject() const { return mCenteredObject.get(); }
  // After a new layout: the same item at once, or else the nearest one.
  void KeepCentred();
  void OnDragFinished(int32_t userID);

  void onCreated() override;
  void onEnabled() override;
  void onStarted() override;
  void onDisabled() override;
  static void describe(ClassOf<UICenterOnChild>& c);

 private:
  void begin();
  bool joinScrollView();
  int32_t pagesSwiped() const;

  Ref<UIScrollView> mScrollView;
  Ref<SceneObject> mCenteredObject;
  Vec3 mPlace;          // of the panel, at which that lies in the middle
  bool mBegun = false;  // region and items have had their first layout
};

// On an item: a click brings it to the middle.
class UICenterOnClick : public StreamDataBehaviour {
 public:
  void OnClick();
  static void describe(ClassOf<UICenterOnClick>& c);
};

// On an item: being selected brings it as near to the middle as the ends of the list allow.
class UICenterOnSelect : public StreamDataBehaviour {
 public:
  bool isAutoTrigger = true;  // a click selects it
  float centerOffset = 0;     // along the axis that scrolls
  float delay = 0;            // seconds

  void OnItemSelect();
  void OnClick();
  // Halts the spring of a scroll view; nothing for anything else.
  static void StopSpring(Object* obj);

  void onUpdate() override;
  static void describe(ClassOf<UICenterOnSelect>& c);

 private:
  void centre();

  Ref<UIPanel> panel;
  float timer = 0;
  bool startTimer = false;
};

}  // namespace client
