/*
 * Lays children out as a grid whose columns and rows are as large as their largest child.
 * Reposition goes through layOut, which passes a list that isn't empty to RepositionVariableSize;
 * that measures the children, keeps the boxes in m_boxes and places them. layOutIfResized compares
 * fresh boxes with the kept ones, so a change of size brings a new layout. The component disables
 * itself at start and in onLate.
 */
#include "ui/lists/UITable.h"

#include "core/Records.h"
#include "platform/base/geometry.h"
#include "ui/base/PlumeMath.h"
#include "ui/lists/Describing.h"
#include "ui/panels/FirstLayout.h"

namespace client {

void UITable::describe(ClassOf<UITable>& c) {
  using Self = UITable;
  c.name(INTERACTION "UITable").base<ChildLayout>();
  c.OPEN(columns).OPEN(direction).OPEN(cellAlignment).OPEN(padding);
  FOR_SCRIPTS(xOffset, yOffset, GetChildList);
}

void UITable::onStarted() {
  setEnabled(false);
  Reposition();
  LayOutLater(transform(), bind<&UITable::layOutIfResized>(this));
}

void UITable::layOutIfResized() {
  if (measure(GetChildList()) != m_boxes)
    Reposition();
  else if (keepWithinPanel)
    ConstrainWithinPanel();
}

void UITable::onLate() {
  setEnabled(false);
  if (mReposition) Reposition();
}

// With hideInactive a hidden child gets no cell, and those behind it move up.
TransformList UITable::GetChildList() {
  TransformList list = transform().children();
  if (hideInactive) std::erase_if(list, [](const Transform* child) { return !child->object().activeInHierarchy(); });
  sortAsSet(list);
  return list;
}

void UITable::Sort(TransformList& list) { SortBy(list, bind<&SortByName>()); }

Bounds UITable::boundsOf(Transform& child) {
  return PlumeMath::CalculateRelativeWidgetBoundConsider(&child, !hideInactive);
}

void UITable::Reposition() {
  layOut();
  tellRepositioned();
}

void UITable::layOut() {
  // On a hidden page none of them counts as active.
  if (hideInactive && !object().activeInHierarchy()) return setRepositionNow(true);
  mReposition = false;
  if (const TransformList children = GetChildList(); !children.empty()) RepositionVariableSize(children);
  settle();
}

std::vector<Bounds> UITable::measure(const TransformList& children) {
  std::vector<Bounds> boxes;
  for (Transform* child : children) {
    const Bounds own = boundsOf(*child);
    // A negative scale mirrors the centre but mustn't make the size negative: an extent of 50 at
    // scale -1 stays 50.
    boxes.push_back({own.center * child->localScale(), glm::abs(own.extents * child->localScale())});
  }
  return boxes;
}

void UITable::RepositionVariableSize(const TransformList& children) {
  // Without a column count perRow exceeds count, so the row never ends: 3 children give perRow 4.
  const size_t count = children.size(), perRow = columns > 0 ? size_t(columns) : count + 1;
  m_boxes = measure(children);
  // Columns and rows begin as the origin alone, so each reaches at least from there to its widgets.
  std::vector<Bounds> columnBoxes(std::min(count, perRow)), rowBoxes(count / perRow + 1);
  for (size_t i = 0; i < count; ++i) {
    columnBoxes[i % perRow] = merged(columnBoxes[i % perRow], m_boxes[i]);
    rowBoxes[i / perRow] = merged(rowBoxes[i / perRow], m_boxes[i]);
  }

  const Vec2 alignment = PlumeMath::GetPivotOffset(cellAlignment);
  m_offset = {};
  for (size_t i = 0; i < count; ++i) {
    const Vec2 cell = 2.f * Vec2(columnBoxes[i % perRow].extents.x, rowBoxes[i / perRow].extents.y);
    // With eDown, padding 4 and cells 30 high, the first row's bottom is at -34; the offset grows
    // to 38, and the second's is at -72.
    const float bottom =
        direction == eUITableDirection::eUp ? m_offset.y + padding.y : -m_offset.y - padding.y - cell.y;
    // The alignment shares out the room that the child leaves in its cell: 0 puts it left or at
    // the bottom, 1 right or at the top.
    const Vec2 corner = Vec2(m_offset.x + padding.x, bottom) + (cell - 2.f * Vec2(m_boxes[i].extents)) * alignment;
    // The box is relative to the child's origin, so taking off its minimum puts the box, not the
    // origin, at the corner.
    children[i]->setLocalPosition({corner - Vec2(m_boxes[i].min()), children[i]->localPosition().z});
    m_offset.x += cell.x + 2 * padding.x;
    if ((i + 1) % perRow == 0) m_offset = {0, m_offset.y + cell.y + 2 * padding.y};
  }
  if (pivot != ePivot::eTopLeft)
    alignToPivot(2.f * Vec2(PlumeMath::CalculateRelativeWidgetBoundsTransform(&transform()).extents));
}

}  // namespace client
