// UITable: places the children of its object in rows and columns, each as large as the largest child in it. A child's
// size is that of its widgets.
//
//   {"name": "lines", "UITable": {"columns": 1, "padding": [0, 4]}, "children": [...]}
#pragma once

#include "ui/lists/ChildLayout.h"

namespace client {

class UITable : public ChildLayout {
 public:
  int32_t columns = 0;  // 0: all in one row
  eUITableDirection direction = eUITableDirection::eDown;
  ePivot cellAlignment = ePivot::eTopLeft;  // of a child in its cell
  Vec2 padding;                             // on each side of a cell

  UITable() : ChildLayout(true) {}

  // The children that it places, in their order.
  TransformList GetChildList();
  void Reposition() override;
  void RepositionVariableSize(const TransformList& children);
  // Where the last layout ended: the width of the row that isn't full, and the height of those that are.
  float xOffset() const { return m_offset.x; }
  float yOffset() const { return m_offset.y; }

  void onStarted() override;
  void onLate() override;
  static void describe(ClassOf<UITable>& c);

 protected:
  void Sort(TransformList& list) override;
  // In the child's own space.
  virtual Bounds boundsOf(Transform& child);
  // All of Reposition but telling of it.
  void layOut();

 private:
  std::vector<Bounds> measure(const TransformList& children);
  void layOutIfResized();

  std::vector<Bounds> m_boxes;  // of the children at the last layout
  Vec2 m_offset;
};

}  // namespace client
