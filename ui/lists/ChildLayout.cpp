/*
 * Holds the steps that layouts of children have in common: sorting the list, shifting the finished
 * block to its pivot, fitting the result into the panel or scroll view, and telling listeners. A
 * derived class supplies Reposition and calls these steps from it. Children that glide on a
 * SpringPosition are handled through their targets, so a shift does not disturb their movement.
 */
#include "ui/lists/ChildLayout.h"

#include "platform/base/text.h"
#include "ui/base/PlumeMath.h"
#include "ui/lists/Describing.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIScrollView.h"

namespace client {

namespace {
// Gives 1, 0 or -1 from the two comparisons, so small differences are not lost as they would be in
// a subtraction cast to int.
int32_t compare(float a, float b) { return (a > b) - (a < b); }
}  // namespace

void ChildLayout::describe(ClassOf<ChildLayout>& c) {
  using Self = ChildLayout;
  c.name(INTERACTION "ChildLayout").base<UIWidgetContainer>();
  c.OPEN(sorting).OPEN(pivot).OPEN(hideInactive).OPEN(keepWithinPanel).MSG(Reposition).MSG(ConstrainWithinPanel);
  c.open(
      "repositionNow", +[](const Self& layout) { return layout.mReposition; },
      +[](Self& layout, bool now) { layout.setRepositionNow(now); });
}

void ChildLayout::setRepositionNow(bool now) {
  // Passing false does not take back a request that is already pending.
  if (!now) return;
  mReposition = true;
  setEnabled(true);
}

void ChildLayout::ConstrainWithinPanel() {
  auto* panel = object().getInParent<UIPanel>(true);
  if (!panel) return;
  // Kept to tell whether the call below has really moved the object; the spring is stopped just
  // for more than 0.1.
  const Vec3 before = transform().localPosition();
  panel->ConstrainTargetToBoundsTransform(transform(), true);
  auto* view = panel->object().get<UIScrollView>();
  if (!view) return;
  // A spring that was bringing it back would go on beyond.
  if (glm::distance(transform().localPosition(), before) > 0.1f) view->DisableSpring();
  view->UpdateScrollbars(true);
}

void ChildLayout::settle() {
  if (keepWithinPanel) return ConstrainWithinPanel();
  // The last one that glides to its cell does this again.
  for (const Transform* child : transform().children())
    if (const auto* spring = child->object().get<SpringPosition>())
      if (spring->activeAndEnabled() && spring->updateScrollView) return;
  auto* panel = object().getInParent<UIPanel>(true);
  if (auto* view = panel ? panel->object().get<UIScrollView>() : nullptr) view->KeepInSight();
}

void ChildLayout::alignToPivot(Vec2 size) {
  // Taken from the top left corner, where the offset is (0, 1) and nothing moves. For a centred
  // pivot and a size of 400 by 200 the shift is (200, -100), so children go 200 left and 100 up.
  const Vec3 shift((PlumeMath::GetPivotOffset(pivot) - Vec2(0, 1)) * size, 0);
  for (Transform* child : transform().children()) {
    if (auto* spring = child->object().get<SpringPosition>(); spring && spring->enabled())
      spring->target -= shift;
    else
      child->setLocalPosition(child->localPosition() - shift);
  }
}

void ChildLayout::tellRepositioned() {
  if (const OnReposition callback = onReposition) callback(s_DicReposition.raise(object()));
}

// --- Sorting

int32_t ChildLayout::SortByName(const Transform& a, const Transform& b) { return compareNames(a.name(), b.name()); }

int32_t ChildLayout::SortHorizontal(const Transform& a, const Transform& b) {
  return compare(a.localPosition().x, b.localPosition().x);
}

int32_t ChildLayout::SortVertical(const Transform& a, const Transform& b) {
  // The arguments are swapped because y grows upwards: a child at y = 0 comes before one at -100.
  return compare(b.localPosition().y, a.localPosition().y);
}

void ChildLayout::SortBy(TransformList& list, const ComparisonTransform& compare) {
  std::ranges::stable_sort(list, [&](const Transform* a, const Transform* b) { return compare(*a, *b) < 0; });
}

void ChildLayout::sortAsSet(TransformList& list) {
  switch (sorting) {
    case eSorting::eNone:
      return;
    case eSorting::eAlphabetic:
      return SortBy(list, bind<&SortByName>());
    case eSorting::eHorizontal:
      return SortBy(list, bind<&SortHorizontal>());
    case eSorting::eVertical:
      return SortBy(list, bind<&SortVertical>());
    case eSorting::eCustom:
      // Without a comparison the derived class's Sort decides; the one in ChildLayout leaves the
      // order as it is.
      return onCustomSort ? SortBy(list, onCustomSort) : Sort(list);
  }
}

}  // namespace client
