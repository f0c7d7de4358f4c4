/*
 * Fills a table with a counted number of items and hands their find ids to a script, which then
 * has to call Reposition. Refresh works at once when the template is loaded: it keeps the children
 * that count, pools the surplus, and tops up from the pool or the template. Those added last stay
 * inactive in m_unactiveTrans, which Reposition empties by showing them before the layout.
 */
#include "ui/lists/items/MyUITable.h"

#include "core/Classes.h"
#include "engine/lua/CallBackManager.h"
#include "ui/base/PlumeMath.h"
#include "ui/lists/Describing.h"
#include "ui/lists/dragging/UIDragDropItem.h"
#include "ui/panels/UIRect.h"

namespace client {

void MyUITable::describe(ClassOf<MyUITable>& c) {
  using Self = MyUITable;
  c.name(LIST "MyUITable").base<UITable>().OPEN(isMoveTween).OPEN(isRight2Left);
  c.open("itemLoadPath", &Self::itemLoadPath, &Self::setItemLoadPath).MSG(Refresh);
  FOR_SCRIPTS(SetData, SetPosInteger, GetTableSize, Clear);
}

// --- The template

void MyUITable::setItemLoadPath(const std::string& path) {
  if (path == m_template.path()) return;
  m_slide.Dispose();
  // Emptied before the old items end, so that a later Reposition has none of them left to show.
  m_unactiveTrans.clear();
  m_pool.discardItems(transform(), m_template);
  m_template.setPath(path);
  if (m_refresNum >= 0) LoadPrefab();
}

void MyUITable::LoadPrefab() { m_template.load(bind<&MyUITable::LoadFinished>(this)); }

void MyUITable::LoadFinished(int32_t dynUid) {
  m_template.finishLoad(dynUid);
  hideInactive = true;
  sorting = eSorting::eCustom;
  // The order follows the sortIndex that Refresh writes, not the order of the children.
  onCustomSort = bind<&MyUIGridItem::SortIndex>();
  Refresh();
}

// --- The items

void MyUITable::SetData(int32_t callBackId, int32_t refresNum) {
  m_refresNum = ItemTemplate::checkedCount(refresNum);
  m_callBackId = callBackId;
  Refresh();
}

TransformList MyUITable::MyGetChildList() {
  TransformList list = m_pool.othersBelow(transform());
  if (hideInactive) std::erase_if(list, [](const Transform* child) { return !child->object().active(); });
  sortAsSet(list);
  return list;
}

void MyUITable::poolWaiting() {
  // The list is emptied before the loop, and items destroyed while they waited are passed over.
  for (const Ref<MyUIGridItem>& item : std::exchange(m_unactiveTrans, {}))
    if (item) m_pool.put(*item);
}

// Those that scripts have hidden: they are no longer among the children that count.
void MyUITable::poolHidden() {
  if (!hideInactive) return;
  for (const Transform* child : m_pool.othersBelow(transform())) {
    auto* item = child->object().active() ? nullptr : child->object().get<MyUIGridItem>();
    if (!item || item->findId == 0) continue;
    item->Clear();
    m_pool.put(*item);
  }
}

void MyUITable::Refresh() {
  if (!m_template.isLoaded()) return LoadPrefab();
  m_slide.Dispose();
  if (m_refresNum < 0) return;
  UIDragDropItem::sendHome(transform());
  if (!hideInactive) poolWaiting();  // or they would count as children

  std::vector<int32_t> findIds;
  const auto number = [&findIds](MyUIGridItem& item) {
    item.sortIndex = int32_t(findIds.size());
    findIds.push_back(item.findId);
  };
  for (const Transform* child : MyGetChildList()) {
    MyUIGridItem& item = MyUIGridItem::Of(*child);
    item.Clear();
    // From 5 items to 3, the first three are renumbered and two are pooled; from 5 to 8, the five
    // stay and three are added below.
    std::ssize(findIds) < m_refresNum ? number(item) : m_pool.put(item);
  }
  // Waiting and hidden items go back before the loop takes any, so they are used again before the
  // template makes new ones.
  poolWaiting();
  poolHidden();
  while (std::ssize(findIds) < m_refresNum) {
    MyUIGridItem* item = m_pool.take();
    if (!item) item = m_template.make(transform());
    if (!item) break;
    item->object().setActive(false);
    m_unactiveTrans.emplace_back(item);
    number(*item);
  }
  // With 5 wanted and 3 to be had, the last two ids are -1. The list is never longer than the
  // count here, so nothing is cut off.
  findIds.resize(size_t(m_refresNum), -1);
  CallBackManager::CallOnLoadComplete(m_callBackId, LoadCompleteVo{.value0 = std::move(findIds)});
  SetPosInteger();
}

// --- Their places

void MyUITable::Reposition() {
  // Shown before the layout, because inactive children are left out of it while hideInactive is
  // set.
  for (const Ref<MyUIGridItem>& item : std::exchange(m_unactiveTrans, {}))
    if (item) item->object().setActive(true);
  // Frames that are tied to a text would follow it a frame too late.
  for (const Transform* item : transform().children())
    for (UIRect* part : item->object().getAllInChildren<UIRect>()) part->UpdateAnchors();
  m_slide.Redirect([this] { layOut(); });
}

Bounds MyUITable::boundsOf(Transform& child) { return MyUIGridItem::Of(child).GetBounds(!hideInactive); }

void MyUITable::SetPosInteger() {
  if (isMoveTween) m_slide.Play(GetChildList(), isRight2Left);
}

Vec3 MyUITable::GetTableSize() const {
  // Extents are half the size.
  return 2.f * PlumeMath::CalculateRelativeWidgetBoundsTransform(&transform()).extents;
}

// --- Letting go

void MyUITable::Clear() {
  // Waiting items join the pool first, so clearItems reaches them too and a later Reposition
  // doesn't show them.
  poolWaiting();
  m_pool.clearItems();
  m_template.release();
}

void MyUITable::OnResDestroy() {
  Clear();
  m_slide.Dispose();
  m_pool.forgetAll();
  m_template.destroyItems();
  m_template.setPath("");
  m_refresNum = -1;
}

}  // namespace client
