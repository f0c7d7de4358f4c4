// SceneEntity2D: one thing that a 2D map shows. It has an engine object while it is in view.
#pragma once

#include "scene/flat/EntityBlocks2D.h"

namespace client {

class ObjectWrapper;

class SceneEntity2D {
 public:
  // The record gets the layer.
  SceneEntity2D(int32_t index, std::shared_ptr<ObjectBaseInfo> record, const StaticInfo2D& staticInfo);

  int32_t m_index;  // in its list; -1 is the background
  std::shared_ptr<ObjectBaseInfo> m_info;
  uint32_t m_handle = 0;          // of its object
  bool m_refused = false;         // none could be made
  ObjectWrapper* Object() const;  // may still be loading

  // Counts for the objects that it will have, too.
  void SetNeedShow(bool visible);
  // Gives a new object that, and the record's delay.
  void ResetObjectWrapper() const;

 private:
  bool m_needShow = true;
};

}  // namespace client
