// CombinePlaneObjectListBase: the quads of one type, which UIObjectFactory hands out by id, and what draws them.
#pragma once

#include "objects/engine/ObjectEnums.h"
#include "objects/quads/CombinePlanePools.h"

namespace client {

class CombinePlaneObjectListBase {
 public:
  explicit CombinePlaneObjectListBase(eCombineType type) : m_eType(type) {}
  virtual ~CombinePlaneObjectListBase() = default;

  eCombineType eType() const { return m_eType; }
  // Changes of its records are seen after the next Update.
  virtual CombinePlaneInfoBasePool& pool() = 0;
  virtual int32_t CreateNewObject(Vec4 vertex) {
    const int32_t id = pool().CreateCombineBase();
    pool().SetVertex(id, vertex);
    return id;
  }
  // Each frame.
  virtual void Update() = 0;
  void SetVisible(bool visible) { m_visible = visible; }

 protected:
  bool m_visible = true;

 private:
  const eCombineType m_eType;
};

}  // namespace client
