// UIDragDropItem: lets the player pick its object up, or a copy of it, and drop it on a UIDragDropContainer. Dropped
// anywhere else it goes back; a copy ends wherever it is dropped. Grids and tables that lose or gain it lay out again.
// Its `mDepth` stays: within one panel it must lie above the pictures of all containers, or they cover it there.
//
//   {"name": "card", "UISprite": {...}, "BoxCollider2DQuick": {...}, "UIDragDropItem": {"restriction": "eVertical"}}
#pragma once

#include <optional>

#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIRoot;
struct UICameraMouseOrTouch;

// Where items may be dropped: on its object and on everything below it.
class UIDragDropContainer : public StreamDataBehaviour {
 public:
  Ref<Transform> reparentTarget;  // their new parent; none: its own object

  void onStarted() override;
  static void describe(ClassOf<UIDragDropContainer>& c);
};

// The parent of whatever is being dragged, so that no panel clips it: the one that was enabled last. Without any it is
// the interface's layer for dragged things.
class UIDragDropRoot : public StreamDataBehaviour {
 public:
  static inline Ref<Transform> root;

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<UIDragDropRoot>& c);

 private:
  static inline std::vector<UIDragDropRoot*> list;  // the enabled ones
  Ref<Transform> mBefore;                           // the root that it has taken the place of
};

class UIDragDropItem : public StreamDataBehaviour {
 public:
  static inline std::vector<UIDragDropItem*> draggedItems;
  // Those that were picked up there are dropped on nothing: who fills a list anew counts what belongs to it.
  static void sendHome(const Transform& parent);

  eRestriction restriction = eRestriction::eNone;  // a drag in another direction is left to the scroll view
  float pressAndHoldDelay = 1;                     // seconds
  bool cloneOnDrag = false, interactable = true;

  virtual void StartDragging();
  // As if it were dropped on that, which may be none.
  void StopDragging(SceneObject* surface);

  // The messages of UICamera.
  virtual void OnPress(bool pressed);
  virtual void OnDragStart();
  virtual void OnDrag(Vec2 delta);
  virtual void OnDragEnd();

  void onUpdate() override;
  void onFocus(bool focused) override;
  void onDisabled() override;
  static void describe(ClassOf<UIDragDropItem>& c);

 protected:
  // Called on a new copy, with the object of the item that was picked up.
  virtual void OnClone(SceneObject& original) {}
  virtual void OnDragDropStart();
  virtual void OnDragDropMove(Vec2 delta);
  virtual void OnDragDropRelease(SceneObject* surface);
  virtual void OnDragDropEnd();

  // The pointer that has pressed it, or none.
  UICameraMouseOrTouch* touch() const;
  virtual bool isHeldLongEnough() const;
  void dragItself();
  // Panels of its own lie as far above that of their new place as they did above that of the old one.
  static void moveOwnPanels(const SceneObject& item, const Transform* from, const Transform* to);
  // The copy is dragged in its place.
  void handOverTo(UIDragDropItem& copy);

  bool mDragging = false;

 private:
  bool isOwnTouch() const;
  bool isScrolledBy(Vec2 way) const;  // the list that it lies in
  bool isOrphaned() const;
  bool followsTouch() const { return interactable && enabled() && isOwnTouch(); }
  void setInputEnabled(bool on);
  void takePlaceBack();
  void EnableDragScrollView();
  void requestLayout() const;

  std::optional<int32_t> mTouch;  // its id
  double mDragStartTime = 0;
  bool mPressed = false;
  Ref<Transform> mParent;               // where it came from
  std::vector<Ref<Transform>> mSiblings;  // there, itself among them
  Vec3 mPositionInParent;
  Ref<Transform> mSource;  // the same for a copy, whose parent may be another one from its start
  Ref<UIRoot> mRoot;
};

}  // namespace client
