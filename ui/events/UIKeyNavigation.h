// UIKeyNavigation: lets arrow keys, a stick and Tab move from element to element. Each element carries one; the way
// leads to the object that a link names, else to the nearest element in that direction.
#pragma once

#include <vector>

#include "platform/app/key.h"
#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIEnum.h"

namespace client {

class UIKeyNavigation : public StreamDataBehaviour {
 public:
  // Along which axis it searches. An explicit one neither searches nor is found.
  eConstraint constraint = eConstraint::eNone;
  Ref<SceneObject> onUp, onDown, onLeft, onRight, onClick, onTab;
  bool startsSelected = false;

  static inline std::vector<UIKeyNavigation*> list;  // the enabled ones
  static UIKeyNavigation* current();                 // of the hovered object

  // None where there is no way.
  SceneObject* GetLeft() const { return step(onLeft, {-1, 0}); }
  SceneObject* GetRight() const { return step(onRight, {1, 0}); }
  SceneObject* GetUp() const { return step(onUp, {0, 1}); }
  SceneObject* GetDown() const { return step(onDown, {0, -1}); }

  // All elements together take one step a frame.
  virtual void OnNavigate(Key key);
  virtual void OnKey(Key key);  // Tab, and back with Shift
  virtual void OnClick();

  void onEnabled() override;
  void onStarted() override;
  void onDisabled() override { std::erase(list, this); }
  static void describe(ClassOf<UIKeyNavigation>& c);

 private:
  SceneObject* step(const Ref<SceneObject>& link, Vec2 direction) const;
  SceneObject* nearest(Vec2 direction) const;
  bool mStarted = false;
};

}  // namespace client
