/*
 * Turns a count from a script into that many numbered items below the grid, then reports their
 * find ids. SetData stores the count and books a tick; _Refresh then loads the template if need
 * be, or lets _DoRefresh fill the grid from children in use, pooled items and new instances, in
 * that order. An item's sortIndex is also its slot in m_findIds. The extended grid starts with a
 * batch and appends more on scroll events.
 */
#include "ui/lists/items/MyUIGrid.h"

#include "core/Classes.h"
#include "core/frame/IntervalTimer.h"
#include "engine/lua/CallBackManager.h"
#include "platform/base/log.h"
#include "ui/controls/UIProgressBar.h"
#include "ui/lists/Describing.h"
#include "ui/lists/UIScrollView.h"
#include "ui/lists/dragging/UIDragDropItem.h"
#include "ui/views/PrefabBinder.h"

namespace client {

namespace {

int32_t onNextTick(DelayVoidDelegate action) { return IntervalTimer::Inst()->SetFrameLoop(std::move(action), 1, 1); }
void cancel(int32_t& timer) { IntervalTimer::Inst()->ClearLoop(std::exchange(timer, 0)); }

}  // namespace

void MyUIGrid::describe(ClassOf<MyUIGrid>& c) {
  using Self = MyUIGrid;
  c.name(LIST "MyUIGrid").base<UIGrid>();
  c.OPEN(isMoveTween).OPEN(isJustOneMoveTween).OPEN(isRight2Left).OPEN(customSetPos);
  c.open("itemLoadPath", &Self::itemLoadPath, &Self::setItemLoadPath).MSG(Refresh).MSG(Preview).MSG(DelayReposition);
  FOR_SCRIPTS(SetData, SetPosInteger, CallReposition, Clear, ClearForRes);
}

// --- The template

void MyUIGrid::setItemLoadPath(const std::string& path) {
  // The same path keeps the items. For another one, discardItems has to run before setPath, while
  // m_template still stands for the old items.
  if (path == m_template.path()) return;
  m_slide.Dispose();
  m_pool.discardItems(transform(), m_template);
  m_template.setPath(path);
  if (m_refresNum >= 0) LoadPrefab();
}

void MyUIGrid::LoadPrefab() {
  stopWork();
  m_template.load(bind<&MyUIGrid::LoadFinished>(this));
}

void MyUIGrid::LoadFinished(int32_t dynUid) {
  m_template.finishLoad(dynUid);
  hideInactive = true;
  sorting = eSorting::eCustom;
  onCustomSort = bind<&MyUIGridItem::SortIndex>();
  Refresh();
}

// --- The items

void MyUIGrid::SetData(int32_t callBackId, int32_t refresNum) {
  m_refresNum = ItemTemplate::checkedCount(refresNum);
  m_callBackId = callBackId;
  Refresh();
}

void MyUIGrid::Refresh() {
  // Calls within one tick share one report: SetData(a, 5) and then SetData(b, 8) report 8 items to
  // b, and a hears nothing.
  if (m_refreshId == 0) m_refreshId = onNextTick(bind<&MyUIGrid::_Refresh>(this));
}

void MyUIGrid::_Refresh() {
  // Zeroed first, so that isRefreshed() can hold while the script is told, and a Refresh from
  // there books a new tick.
  m_refreshId = 0;
  if (!m_template.isLoaded()) return LoadPrefab();
  m_slide.Dispose();
  if (m_refresNum >= 0) _DoRefresh();
}

TransformList MyUIGrid::itemsInUse() {
  TransformList list = m_pool.othersBelow(transform());
  sortUnlessSnapping(list);
  return list;
}

void MyUIGrid::fill(int32_t count, bool showKept) {
  UIDragDropItem::sendHome(transform());
  // Sized to the whole count even for a smaller batch: with 100 items and a batch of 20, slots 20
  // to 99 stay 0 until append reaches them. number() writes by index, so count must not exceed
  // m_refresNum.
  m_findIds.assign(size_t(m_refresNum), 0);
  TransformList list = itemsInUse();
  const bool shrinks = count < std::ssize(list);
  for (size_t i = 0; i < list.size(); ++i) {
    MyUIGridItem& item = MyUIGridItem::Of(*list[i]);
    item.Clear();
    if (i >= size_t(count)) {
      m_pool.put(item);
      continue;
    }
    number(item, i);
    if (shrinks && showKept) item.object().setActive(true);
  }
  if (shrinks) list.resize(size_t(count));
  append(list, count);

  // The script may destroy the grid during the report, hence the check. Sliding afterwards
  // measures the items as the script has left them.
  const Ref<MyUIGrid> alive = this;
  Reposition();
  CallLua(list.size());
  if (alive) SetPosInteger();
}

void MyUIGrid::append(TransformList& list, int32_t count) {
  while (std::ssize(list) < count) {
    MyUIGridItem* item = m_pool.take();
    if (!item) {
      item = m_template.make(transform());
      // With 5 wanted and the third impossible, slots 2 to 4 become -1 and the list ends at 2
      // items, so CallLua gives 1 as the last ready index.
      if (!item) return std::fill(m_findIds.begin() + std::ssize(list), m_findIds.end(), -1);
      if (!item->object().get<PrefabBinder>()) logError("MyUIGrid 加载的item要带 PrefabBinder " + m_template.path());
    }
    item->object().setActive(true);
    number(*item, list.size());
    list.push_back(&item->transform());
  }
}

void MyUIGrid::number(MyUIGridItem& item, size_t index) {
  item.sortIndex = int32_t(index);
  m_findIds[index] = item.findId;
}

void MyUIGrid::CallLua(size_t ready) {
  CallBackManager::CallOnListLoadComplete(m_callBackId, {.value0 = m_findIds, .end = int32_t(ready) - 1});
}

// --- Their places

void MyUIGrid::Reposition() {
  m_slide.Redirect([this] { UIGrid::Reposition(); });
}

void MyUIGrid::ResetPosition(const TransformList& list) {
  if (!customSetPos) UIGrid::ResetPosition(list);
}

void MyUIGrid::SetPosInteger() {
  if (isMoveTween) m_slide.Play(GetChildList(), isRight2Left);
  if (isJustOneMoveTween) isMoveTween = false;
}

void MyUIGrid::DelayReposition() {
  // Where Refresh keeps the first booking, this replaces it: the layout waits for the tick after
  // the latest call.
  cancel(DelayRepositionKey);
  DelayRepositionKey = onNextTick(bind<&MyUIGrid::Reposition>(this));
}

// --- Letting go

void MyUIGrid::stopWork() {
  m_pool.clearItems();
  m_slide.Dispose();
  cancel(m_refreshId);
}

void MyUIGrid::Clear() {
  stopWork();
  m_template.release();
}

void MyUIGrid::ClearForRes(bool clearRes) {
  m_refresNum = -1;
  clearRes ? Clear() : stopWork();
}

void MyUIGrid::OnResDestroy() {
  ClearForRes(true);
  m_pool.forgetAll();
  m_template.destroyItems();
  m_template.setPath("");
}

// --- MyUIGridEx

void MyUIGridEx::describe(ClassOf<MyUIGridEx>& c) {
  using Self = MyUIGridEx;
  c.name(LIST "MyUIGridEx").base<MyUIGrid>().OPEN(m_scrollView).SAVE(onceInitMaxCount);
  FOR_SCRIPTS(SetOnceInitCount, ShowNextOnDrag);
}

void MyUIGridEx::SetOnceInitCount(int32_t count) {
  // 3 lines of 4 make 12 items; a maxPerLine of 0 counts as 1. The 64-bit product lets a huge
  // count end at INT32_MAX and a negative one at 0.
  onceInitMaxCount = int32_t(std::clamp<int64_t>(int64_t(count) * std::max(maxPerLine, 1), 0, INT32_MAX));
  if (onceInitMaxCount >= 1) hearOfScrolling(true);
}

void MyUIGridEx::hearOfScrolling(bool on) {
  if (!m_scrollView) return;
  UIScrollView& view = *m_scrollView;
  const OnDragNotification next = bind<&MyUIGridEx::ShowNextOnDrag>(this);
  on ? view.RegistonDragStarted(next) : view.RemoveonDragStarted(next);
  on ? view.RegistonDragFinished(next) : view.RemoveonDragFinished(next);
  on ? view.RegistonMomentumMove(next) : view.RemoveonMomentumMove(next);  // also by the wheel
  for (UIProgressBar* bar : {view.horizontalScrollBar.get(), view.verticalScrollBar.get()})
    if (bar) on ? bar->RegistonDragFinished(next) : bar->RemoveonDragFinished(next);
}

void MyUIGridEx::_DoRefresh() {
  // Whoever has scrolled down goes on seeing items where he is.
  const int32_t batch = std::max(onceInitMaxCount, int32_t(itemsInUse().size()));
  // Batch 20 with 40 in use: 100 new items fill 40, 30 fill 30.
  fill(onceInitMaxCount >= 1 ? std::min(batch, m_refresNum) : m_refresNum, false);
}

// Less than half a batch of cells lies behind the region.
bool MyUIGridEx::isNearTheEnd() const {
  UIPanel* panel = m_scrollView->panel();
  if (!panel) return true;
  const Vec2 end(m_scrollView->bounds().max().x, m_scrollView->bounds().min().y);
  // The corner where the content ends is both min and max, so way is the shift for that point
  // alone. Batch 20 and cellHeight 50 set a limit of 500: a way.y of 480 asks for more, 500
  // doesn't.
  const Vec3 way = panel->CalculateConstrainOffset(end, end);
  const auto cells = float(onceInitMaxCount / 2);
  if (m_scrollView->movement == eMovement::eVertical) return way.y < cellHeight * cells || way.y <= 0;
  if (m_scrollView->movement == eMovement::eHorizontal) return -way.x < cellWidth * cells || way.x >= 0;
  return true;
}

void MyUIGridEx::ShowNextOnDrag(int32_t) {
  // append writes into m_findIds, so a pending refresh or a list of another size rules it out.
  if (!isRefreshed() || onceInitMaxCount < 1 || onceInitMaxCount >= m_refresNum || !m_scrollView) return;
  TransformList list = itemsInUse();
  const auto have = int32_t(list.size());
  if (have >= m_refresNum || !isNearTheEnd()) return;
  // With 100 items and batches of 20, 40 grow to 60, but 90 to 100.
  append(list, have + std::min(onceInitMaxCount, m_refresNum - have));
  ResetPosition(GetChildList());
  m_scrollView->InvalidateBounds();

  const Ref<MyUIGridEx> alive = this;
  CallLua(list.size());
  if (!alive) return;
  for (Transform* item : GetChildList()) {
    const Vec3 place = item->localPosition();
    item->setLocalPosition({std::trunc(place.x), std::trunc(place.y), place.z});
  }
}

void MyUIGridEx::OnResDestroy() {
  MyUIGrid::OnResDestroy();
  // Otherwise the view and its bars would keep a delegate bound to a grid that is gone.
  hearOfScrolling(false);
}

}  // namespace client
