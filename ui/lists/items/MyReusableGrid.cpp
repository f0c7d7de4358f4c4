/*
 * Lays out dataCount cells by arithmetic alone and puts real items only on those that meet the
 * panel's clip region. Setting a count returns the shown items to the pool; showList() then makes
 * the items it lacks, fixes the extent and calls followView(), which onLate() repeats whenever the
 * region has changed. Callbacks into scripts may change the list midway, so m_version is compared
 * after them. SetItemLoadPath() has to come first, since its Clear() wipes the callback ids and
 * the count.
 */
#include "ui/lists/items/MyReusableGrid.h"

#include "core/Classes.h"
#include "engine/lua/CallBackManager.h"
#include "platform/base/geometry.h"
#include "platform/base/log.h"
#include "platform/base/rounding.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/UICamera.h"
#include "ui/lists/Describing.h"
#include "ui/lists/UIGrid.h"
#include "ui/lists/UIScrollView.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

// The pivot is the corner that the marker stands for, so its 2 by 2 body lies inside the extent
// and doesn't enlarge it.
UIWidget& makeMarker(SceneObject& grid, const char* name, ePivot corner) {
  UIWidget& marker = PlumeTools::AddWidget<UIWidget>(&grid, 0);
  marker.setName(name);
  marker.setRawPivot(corner);
  marker.SetDimensions(2, 2);
  return marker;
}

// From the top left corner of a block of this size to its pivot.
Vec2 toPivot(ePivot pivot, Vec2 size) { return (PlumeMath::GetPivotOffset(pivot) - Vec2(0, 1)) * size; }

}  // namespace

void MyReusableGrid::describe(ClassOf<MyReusableGrid>& c) {
  using Self = MyReusableGrid;
  // After the scroll view, whose momentum moves the panel in a late update too.
  c.name(LIST "MyReusableGrid").base<UIWidgetContainer>().order(1);
  c.OPEN(arrangement).OPEN(pivot).OPEN(maxPerLine).OPEN(cellWidth).OPEN(cellHeight).OPEN(totalSize).MSG(Reposition);
  FOR_SCRIPTS(SetItemLoadPath, SetCallBackIds, SetData, AddSomeData, DeleteSomeData, ScrollTo, Clear);
}

// --- The list

void MyReusableGrid::SetItemLoadPath(const std::string& loadPath) {
  Clear();
  // Compared before setPath() replaces the old path. With the same path the items and their
  // measured size are kept for the next list.
  if (loadPath != m_template.path()) dropItems();
  m_template.setPath(loadPath);
  m_template.load(bind<&MyReusableGrid::LoadFinished>(this));
}

void MyReusableGrid::LoadFinished(int32_t dynUid) {
  m_template.finishLoad(dynUid);
  if (m_waiting) showList();
}

void MyReusableGrid::SetCallBackIds(int32_t loadComplete, int32_t showItem, int32_t hideItem) {
  loadCompleteId = loadComplete;
  showItemId = showItem;
  hideItemId = hideItem;
}

void MyReusableGrid::SetData(int32_t count) {
  m_isNewList = true;
  m_wantedIndex.reset();
  AddSomeData(count);
}

void MyReusableGrid::AddSomeData(int32_t count) {
  dataCount = std::max(count, 0);
  // Also raises m_version, which stops a followView() that is still running further up the stack.
  ClearShowItems();
  m_waiting = dataCount > 0;
  // Only a new list that is empty loses its extent. One that drops to 0 through AddSomeData()
  // keeps its extent and its scroll position.
  if (!m_waiting && m_isNewList) clearExtent();
  if (!m_waiting) return;
  m_template.isLoaded() ? showList() : m_template.load(bind<&MyReusableGrid::LoadFinished>(this));
}

void MyReusableGrid::showList() {
  m_waiting = false;
  if (std::exchange(m_isNewList, false)) {
    rewind();
    // Fixed once for each new list. If it followed the count, AddSomeData() would move the cells
    // that are already in view.
    m_shift = pivotShift();
    m_extentCount = 0;
  }
  // Without a panel that clips, or cells of some size, it reuses nothing. A list that is refused is empty.
  const int32_t items = capacity(), count = std::exchange(dataCount, 0);
  ItemTemplate::checkedCount(items);
  dataCount = count;
  // spawn() reports to scripts, and they may set another count from there. The rest of this call
  // would then work on a list that is already replaced.
  const uint32_t version = m_version;
  // All items are in the pool by now, so this is what is still lacking: a capacity of 12 with 9 in
  // the pool makes 3. A negative difference makes none.
  spawn(items - int32_t(poolItems.size()));
  if (version != m_version) return;
  m_extentCount = std::max(m_extentCount, dataCount);
  placeMarkers();
  // After placeMarkers(), because ScrollTo() measures against m_extent, and before followView(),
  // so that items go straight to the final position.
  if (const auto index = std::exchange(m_wantedIndex, std::nullopt)) ScrollTo(*index);
  followView();
}

void MyReusableGrid::rewind() {
  UIPanel* panel = OriginPanel();
  if (!panel) return;
  if (UIScrollView* view = scrollView()) {
    view->Halt();
    view->Later(nullptr);  // what was wished for the last list
  }
  // The offset moves into the position, so their sum, the region's centre, stays put while the
  // cells return to their start. With position y 300 and offset y -300 both end at 0.
  panel->transform().setLocalPosition(panel->transform().localPosition() + Vec3(panel->clipOffset(), 0));
  panel->setClipOffset({});
}

void MyReusableGrid::ScrollTo(int32_t index) {
  if (index < 0 || index >= dataCount) return logWarning("MyGrid的ScrollTo方法参数小于0或者大于最大索引");
  UIScrollView* scroller = scrollView();
  if (!scroller) return;
  if (m_waiting) {
    m_wantedIndex = index;
    return;
  }
  // When the view takes the call for later, this one ends here. The index is then checked again,
  // as the count may have changed meanwhile, and the reference tells whether the grid still
  // exists.
  if (scroller->Later([self = Ref(this), index] {
        if (!self) return;
        self->ScrollTo(index);
        self->onLate();  // this frame's one is over
      }))
    return;
  // The cell comes to the region's left and top, as far as the list reaches.
  const Bounds cell = boxAt(placeOf(index));
  // Distance from the extent's left and top to the cell, as a share of what the region can't show.
  // With 100 rows of 100 and a region 500 high, 9500 are hidden: index 20 gives 2000 / 9500, about
  // 0.21, and index 97 would give 9700 / 9500, which is held at 1.
  const Vec2 before(cell.min().x - m_extent.min().x, m_extent.max().y - cell.max().y);
  const Vec2 hidden = 2.f * Vec2(m_extent.extents - view().extents);
  const auto share = [&](int axis) { return hidden[axis] > 0 ? std::clamp(before[axis] / hidden[axis], 0.f, 1.f) : 0; };
  scroller->SetDragAmountAndUpdate(share(0), share(1));
}

// --- The cells

UIPanel* MyReusableGrid::OriginPanel() const {
  auto* panel = transform().parent() ? transform().parent()->object().get<UIPanel>() : nullptr;
  return panel && panel->clipping() != eClipping::eNone ? panel : nullptr;
}

UIScrollView* MyReusableGrid::scrollView() const {
  const UIPanel* panel = OriginPanel();
  return panel ? panel->object().get<UIScrollView>() : nullptr;
}

Bounds MyReusableGrid::view() const {
  const UIPanel* panel = OriginPanel();
  // Half sizes so large that every cell meets the region, so all indices show.
  if (!panel) return {{}, {1e30f, 1e30f, 0}};
  const Vec4 region = panel->finalClipRegion();
  const Vec2 scale = transform().localScale();
  // From the panel's space into the grid's. With region centre y -300, grid y 100 and scale 2 the
  // centre is -200, and a height of 500 becomes a half height of 125. The absolute value keeps the
  // size positive under a mirrored scale.
  return {{(Vec2(region) - Vec2(transform().localPosition())) / scale, 0},
          {glm::abs(Vec2(region.z, region.w) / scale) / 2.f, 0}};
}

Vec2 MyReusableGrid::pivotShift() const {
  // The count has to be above 0, as inLine is a divisor below; showList() runs only for such
  // lists. A maxPerLine of 0 or less puts everything into one line.
  const int32_t inLine = maxPerLine > 0 ? std::min(maxPerLine, dataCount) : dataCount;
  const Vec2 cells(inLine - 1, dataCount / inLine);
  const bool byRows = arrangement == eArrangement::eHorizontal;
  return toPivot(pivot, Vec2(cellWidth, cellHeight) * (byRows ? cells : Vec2(cells.y, cells.x)));
}

// Of the item's pivot.
Vec2 MyReusableGrid::placeOf(int32_t index) const {
  const Vec2 cell = arrangement == eArrangement::eCellSnap ? Vec2() : cellOf(index, maxPerLine, arrangement);
  // Rows go down while y goes up, hence the minus: cell (1, 2) of 200 by 200 lies at (200, -400)
  // before the shift.
  return cell * Vec2(cellWidth, -cellHeight) - m_shift;
}

Bounds MyReusableGrid::boxAt(Vec2 place) const {
  // From the pivot to the box's centre. A top left pivot has offset (0, 1), so an item of 100 by
  // 80 at (0, 0) has its centre at (50, -40).
  return {{place + (0.5f - PlumeMath::GetPivotOffset(pivot)) * itemSize, 0}, {itemSize / 2.f, 0}};
}

void MyReusableGrid::placeMarkers() {
  if (!OriginPanel()) return;
  if (!leftBomWidget) leftBomWidget = &makeMarker(object(), "_leftBomSign", ePivot::eBottomLeft);
  if (!rightTopWidget) rightTopWidget = &makeMarker(object(), "_rightTopSign", ePivot::eTopRight);
  for (const Ref<UIWidget>& marker : {leftBomWidget, rightTopWidget}) marker->object().setActive(true);
  const int32_t last = m_extentCount - 1, endOfFirstLine = maxPerLine > 0 ? std::min(maxPerLine - 1, last) : last;
  // Three boxes span the whole grid. For 10 items by rows of 3 they are index 0 for the top left,
  // 2 for the right edge and 9 for the bottom.
  m_extent = merged(merged(boxAt(placeOf(0)), boxAt(placeOf(endOfFirstLine))), boxAt(placeOf(last)));
  leftBomWidget->transform().setLocalPosition(m_extent.min());
  rightTopWidget->transform().setLocalPosition(m_extent.max());
  m_totalSize = 2.f * m_extent.extents;
  if (UIScrollView* scroller = scrollView()) scroller->UpdateScrollbars(true);
}

// An empty list has nothing to scroll.
void MyReusableGrid::clearExtent() {
  rewind();
  m_totalSize = {};
  for (const Ref<UIWidget>& marker : {leftBomWidget, rightTopWidget})
    if (marker) marker->object().setActive(false);
  if (UIScrollView* scroller = scrollView()) scroller->UpdateScrollbars(true);
}

// The first and the last index of the lines that may touch the region.
std::pair<int32_t, int32_t> MyReusableGrid::indicesNear(const Bounds& region) const {
  // In a single line each cell counts as one.
  const bool goesDown = (arrangement == eArrangement::eHorizontal) == (maxPerLine > 0);
  // Lines follow each other downwards for rows of limited length, and to the right for columns of
  // limited length. Without a limit it is the cells of the single line that advance, so the axis
  // is the other one.
  const int axis = goesDown ? 1 : 0;
  const double step = goesDown ? -cellHeight : cellWidth, perLine = std::max(maxPerLine, 1);
  // Cells that all share one place give no step to divide by, so the whole range is returned.
  if (arrangement == eArrangement::eCellSnap || step == 0) return {0, dataCount - 1};
  const Bounds first = boxAt(placeOf(0));
  const double middle = (region.center[axis] - first.center[axis]) / step;
  const double reach = (region.extents[axis] + first.extents[axis]) / std::abs(step);
  return {std::max(truncate(std::floor(middle - reach) * perLine), 0),
          std::min(truncate((std::ceil(middle + reach) + 1) * perLine - 1), dataCount - 1)};
}

// --- The items

int32_t MyReusableGrid::capacity() const {
  if (!OriginPanel() || !(cellWidth > 0 && cellHeight > 0)) return dataCount;
  // Whole cells that cover the region, plus two lines and two items for those cut off at the
  // edges. A region of 400 by 500 with cells of 200 and 2 per line gives 2 * 3 + 4 + 2 = 12.
  const Vec2 cells = glm::ceil(2.f * Vec2(view().extents) / Vec2(cellWidth, cellHeight));
  return std::min(truncate(double(cells.x) * cells.y + 2.0 * std::max(maxPerLine, 0) + 2), dataCount);
}

void MyReusableGrid::spawn(int32_t count) {
  ListLoadCompleteVo made{.end = lVo.end};
  while (std::ssize(made.value0) < count) {
    MyUIGridItem* item = m_template.make(transform());
    if (!item) break;
    // The first item made is measured for all. In an inactive grid its widgets are inactive too,
    // so they have to be considered or the size would be empty.
    if (itemSize == Vec2()) itemSize = 2.f * item->GetBounds(!object().activeInHierarchy()).extents;
    made.value0.push_back(item->findId);
    poolItems.put(*item);
  }
  // One report for the whole batch, and only once the items are in the pool, since the script may
  // call back into the grid.
  if (!made.value0.empty()) CallBackManager::CallOnListLoadComplete(loadCompleteId, made);
}

void MyReusableGrid::onLate() {
  if (dataCount > 0 && !m_waiting && view() != m_lastView) followView();
}

// It takes as long for a long list as for a short one, however far the panel has jumped.
void MyReusableGrid::followView() {
  const Bounds region = m_lastView = view();
  const uint32_t version = m_version;
  const auto isVisible = [&](int32_t index) { return intersects(boxAt(placeOf(index)), region); };

  // HideItem() erases the entry at i, so i then already names the next one. Its report may also
  // replace the whole list, which the version check catches.
  for (size_t i = 0; i < showItems.size() && version == m_version;) {
    // Who has hold of one goes on pulling the list by it.
    const MyUIGridItem* item = showItems[i].item.get();
    if (isVisible(showItems[i].index) || (item && UICamera::isPressedWithin(item->owner())))
      ++i;
    else
      HideItem(i);
  }
  const auto [first, last] = indicesNear(region);
  // Snapped cells share one box, so testing the first answers for all.
  if (first > last || (arrangement == eArrangement::eCellSnap && !isVisible(first))) return;
  // The panel may have stopped clipping, or the cells have shrunk, since the list was set.
  if (arrangement != eArrangement::eCellSnap) ItemTemplate::checkedCount(last - first + 1);
  for (int32_t index = first; index <= last && version == m_version; ++index) {
    if (!isVisible(index) || std::ranges::binary_search(showItems, index, {}, &Shown::index)) continue;
    // Items that are larger than their cells, or a region that has grown, need more than were thought of. Without a
    // size not even the first could be made.
    if (poolItems.size() == 0 && itemSize != Vec2() && arrangement != eArrangement::eCellSnap) spawn(1);
    if (version != m_version || !ShowItem(index)) return;
  }
}

bool MyReusableGrid::ShowItem(int32_t index) {
  MyUIGridItem* item = poolItems.take();
  if (!item) return false;
  // Inserted in order, because followView() finds shown indices by binary search.
  showItems.insert(std::ranges::lower_bound(showItems, index, {}, &Shown::index), {index, item});
  item->sortIndex = index;
  item->transform().setLocalPosition({placeOf(index), item->transform().localPosition().z});
  item->object().setActive(true);
  // Reported last: the item is placed and active by then, and the script may change the list from
  // here.
  report(showItemId, index);
  return true;
}

void MyReusableGrid::HideItem(size_t place) {
  // A copy, as the entry is erased before its item and index are used. The item joins the pool
  // before the report, in step with the script's own queue.
  const Shown gone = showItems[place];
  showItems.erase(showItems.begin() + ptrdiff_t(place));
  if (gone.item) poolItems.put(*gone.item);
  report(hideItemId, gone.index);
}

void MyReusableGrid::ClearShowItems() {
  ++m_version;
  // Takes the list out as a whole and returns its items by rising index, the order that scripts
  // count on.
  for (const Shown& shown : std::exchange(showItems, {}))
    if (shown.item) poolItems.put(*shown.item);
}

void MyReusableGrid::report(int32_t callbackId, int32_t index) {
  lVo.end = index;
  CallBackManager::CallOnListLoadComplete(callbackId, lVo);
}

// --- Letting go

void MyReusableGrid::Clear() {
  // Nobody would hear of what scrolls in or out.
  ++m_version;
  m_waiting = false;
  dataCount = 0;
  SetCallBackIds(0, 0, 0);
  m_template.release();
}

void MyReusableGrid::dropItems() {
  showItems.clear();
  // Makes spawn() measure the first item of the next template.
  itemSize = {};
  poolItems.discardItems(transform(), m_template);
}

void MyReusableGrid::OnResDestroy() {
  Clear();
  showItems.clear();
  poolItems.forgetAll();
  m_template.destroyItems();
  m_template.setPath("");
}

// --- For tools

void MyReusableGrid::Reposition() {
  maxPerLine = std::max(maxPerLine, 1);
  TransformList list = transform().children();
  std::erase_if(list, [this](const Transform* child) {
    const auto* widget = child->object().get<UIWidget>();
    return !child->object().active() || (widget && (leftBomWidget == widget || rightTopWidget == widget));
  });
  ResetPosition(list);
}

void MyReusableGrid::ResetPosition(const TransformList& list) {
  const Vec2 cellSize(cellWidth, cellHeight);
  Vec2 lastCell;
  int32_t index = 0;
  for (Transform* child : list) {
    const Vec2 cell = cellOf(index++, maxPerLine, arrangement);
    lastCell = glm::max(lastCell, cell);
    child->setLocalPosition({cell * Vec2(cellWidth, -cellHeight), child->localPosition().z});
  }
  // Cells count from 0, so one is added: a last cell of (2, 3) makes 3 by 4 cells, or 600 by 800
  // at 200 each.
  if (arrangement != eArrangement::eCellSnap) m_totalSize = list.empty() ? Vec2() : (lastCell + 1.f) * cellSize;
  const Vec3 shift(toPivot(pivot, lastCell * cellSize), 0);
  for (Transform* child : transform().children()) child->setLocalPosition(child->localPosition() - shift);
}

}  // namespace client
