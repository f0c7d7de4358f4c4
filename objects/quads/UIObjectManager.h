// UIObjectManager: plain quads on the screen by id, each with a texture and a draw of its own. A vertex is the top left
// corner, from (-1, -1) at the screen's top left to (1, 1), and the size; a new quad has none.
#pragma once

#include <map>
#include <memory>

#include "objects/quads/CombinePlanePools.h"
#include "objects/quads/QuadRenderer.h"

namespace client {

class UIQuadObject {
 public:
  CombinePlaneInfo m_data;  // seen after the next Update
  const bool m_isUI;

  UIQuadObject(Texture* texture, bool isUI);
  void Update();
  void SetVisible(bool isShow) { m_object.SetVisible(isShow); }
  // The deeper lies on top.
  void SetDepth(int32_t depth) { m_object.SetDeep(depth); }

 private:
  QuadRenderer m_object;
};

class UIObjectManager {
 public:
  // The id that was freed first, else a new one, from 0.
  int32_t CreateNewObject(Texture* texture, bool isUI);
  // nullptr, with a warning, when there is none.
  UIQuadObject* Find(int32_t id);
  void DestroyByID(int32_t id);
  // Of those that aren't part of the interface.
  void SetAllVisible(bool isShow);
  void Update();

 private:
  int32_t m_iMaxId = 0;
  std::deque<int32_t> m_vWaitId;
  std::map<int32_t, UIQuadObject> m_listObject;
};

}  // namespace client
