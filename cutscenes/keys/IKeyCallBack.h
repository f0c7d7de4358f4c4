// IKeyCallBack: plays the keys of one type for an item. The item tells it which key holds, and in each frame how far
// the way to the next one is.
#pragma once

#include "cutscenes/data/CutSceneKeys.h"

namespace client {

class CutSceneItem;

class IKeyCallBack {
 public:
  explicit IKeyCallBack(CutSceneItem& item) : mItem(item) {}
  virtual ~IKeyCallBack() = default;

  // The key is of the class that its type has.
  virtual void KeyEnter(const CutSceneKeyBase& key) = 0;
  // A long frame has begun before it and ends behind the next one, so it isn't entered. For what outlasts a key.
  virtual void OnKeyPassed(const CutSceneKeyBase& key) {}
  // `coe` goes from 0 to 1, and isn't held between them.
  virtual void Interpolate(float fTime, float coe) {}
  virtual void OnKeyEnd() {}
  virtual void OnKeyPause() {}
  virtual void OnKeyResume() {}

 protected:
  CutSceneItem& mItem;
};

}  // namespace client
