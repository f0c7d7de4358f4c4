/*
 * Computes a cell for each listed child from its index and puts the child there, at once or by a
 * SpringPosition. Reposition is the full pass: it collects the children, places them, settles and
 * tells that it is done. The component switches itself off after a pass, so enabling it again asks
 * for one more at the next update. Adding and removing children only place them anew.
 */
#include "ui/lists/UIGrid.h"

#include "core/Records.h"
#include "platform/base/geometry.h"
#include "platform/base/rounding.h"
#include "platform/object/transform.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Springs.h"

namespace client {

void UIGrid::describe(ClassOf<UIGrid>& c) {
  using Self = UIGrid;
  c.name(INTERACTION "UIGrid").base<ChildLayout>();
  c.OPEN(arrangement).OPEN(maxPerLine).OPEN(cellWidth).OPEN(cellHeight).OPEN(animateSmoothly).SAVE(sorted);
  FOR_SCRIPTS(GetChild, GetIndex, AddChild, AddChildSort, RemoveChild, GetChildList);
}

void UIGrid::onStarted() {
  setEnabled(false);
  // The first layout puts the children in place without springs; the setting is given back
  // afterwards.
  const bool smooth = std::exchange(animateSmoothly, false);
  Reposition();
  animateSmoothly = smooth;
}

void UIGrid::onUpdate() {
  setEnabled(false);
  Reposition();
}

// --- The children

TransformList UIGrid::GetChildList() {
  TransformList list = transform().children();
  if (hideInactive) std::erase_if(list, [](const Transform* child) { return !child->object().active(); });
  sortUnlessSnapping(list);
  return list;
}

void UIGrid::sortUnlessSnapping(TransformList& list) {
  if (arrangement != eArrangement::eCellSnap) sortAsSet(list);
}

Transform* UIGrid::GetChild(int32_t index) {
  const TransformList list = GetChildList();
  return index >= 0 && index < std::ssize(list) ? list[size_t(index)] : nullptr;
}

int32_t UIGrid::GetIndex(const Transform* child) {
  const TransformList list = GetChildList();
  const auto found = std::ranges::find(list, child);
  return found == list.end() ? -1 : int32_t(found - list.begin());
}

void UIGrid::AddChild(Transform* child) {
  if (!child) return;
  child->setParent(&transform(), Transform::Keep::World);
  // The list is fetched after the change of parent, so it includes the new child. That child has
  // kept its world position, from which it can spring to its cell.
  ResetPosition(GetChildList());
}

bool UIGrid::RemoveChild(const Transform* child) {
  TransformList list = GetChildList();
  if (std::erase(list, child) == 0) return false;
  // The child keeps its parent, so a later Reposition counts it again unless the caller moves it
  // away.
  ResetPosition(list);
  return true;
}

// --- The layout

void UIGrid::Reposition() {
  if (std::exchange(sorted, false) && sorting == eSorting::eNone) sorting = eSorting::eAlphabetic;
  ResetPosition(GetChildList());
  settle();
  tellRepositioned();
}

void UIGrid::ResetPosition(const TransformList& list) {
  mReposition = false;
  const Vec2 cellSize(cellWidth, cellHeight);
  Vec2 lastCell;
  int32_t index = 0;
  for (Transform* child : list) {
    // With four per line, index 5 is column 1, row 1; cells of 90 put it at (90, -90), since rows
    // run downward. When snapping, the child's own position decides: with a width of 200, x = 290
    // goes to 200 and x = 500, a tie at 2.5, to 400. The z value stays.
    const Vec2 cell = cellOf(index++, maxPerLine, arrangement);
    lastCell = glm::max(lastCell, cell);
    Vec3 position = child->localPosition();
    for (int axis : {0, 1}) {
      if (arrangement != eArrangement::eCellSnap)
        position[axis] = cell[axis] * (axis == 0 ? cellWidth : -cellHeight);
      else if (cellSize[axis] > 0)
        position[axis] = float(roundHalfEven(position[axis] / cellSize[axis])) * cellSize[axis];
    }
    place(*child, position);
  }
  // Six children, four per line, give a last cell of (3, 1), thus 270 by 90 with cells of 90: the
  // way from first to last cell, not the full size.
  if (pivot != ePivot::eTopLeft && arrangement != eArrangement::eCellSnap) alignToPivot(lastCell * cellSize);
}

void UIGrid::place(Transform& child, Vec3 position) const {
  // Less than 0.01 units away, a spring is not worth starting.
  if (!animateSmoothly || lengthSquared(child.localPosition() - position) < 0.0001f) {
    SpringPosition::Stop(child.object());  // it may be on its way to a cell of an earlier layout
    return child.setLocalPosition(position);
  }
  SpringPosition& spring = SpringPosition::Begin(child.object(), position, 15);
  spring.updateScrollView = spring.ignoreTimeScale = true;
}

}  // namespace client
