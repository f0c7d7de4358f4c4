/*
 * Makes list items from one template and remembers their find ids, so that destroyItems() can end
 * them later, even after the template was released. A small state machine guards the template:
 * load() starts only from Released, finishLoad() leads to Loaded, and release() undoes whichever
 * step was reached.
 */
#include "ui/lists/items/ItemTemplate.h"

#include "core/Classes.h"
#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeMath.h"
#include "ui/lists/Describing.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

// --- MyUIGridItem

void MyUIGridItem::describe(ClassOf<MyUIGridItem>& c) {
  using Self = MyUIGridItem;
  c.name(LIST "MyUIGridItem").base<StreamDataBehaviour>().mark(MyPlumeMath::kListItem);
  c.OPEN(findId).OPEN(sortIndex);
  FOR_SCRIPTS(SetData, GetBounds, Clear, SortIndex);
}

Bounds MyUIGridItem::GetBounds(bool considerInactive) {
  return PlumeMath::CalculateRelativeWidgetBoundConsider(&transform(), considerInactive);
}

MyUIGridItem& MyUIGridItem::Of(const Transform& item) { return item.object().findOrAdd<MyUIGridItem>(); }

int32_t MyUIGridItem::SortIndex(const Transform& a, const Transform& b) {
  return Of(a).sortIndex < Of(b).sortIndex ? -1 : 1;
}

// --- ItemTemplate

int32_t ItemTemplate::checkedCount(int32_t count) {
  constexpr int32_t most = 20'000;
  if (count > most) throw OutOfRange("a list can't have " + std::to_string(count) + " items unless it reuses them");
  return count;
}

void ItemTemplate::setPath(std::string path) {
  release();
  m_path = std::move(path);
}

void ItemTemplate::load(Loaded callback) {
  if (m_path.empty() || m_state != State::Released) return;
  // Set before the call, because ShapeLoad may call back at once; set afterwards, Loading would
  // overwrite the Loaded of finishLoad().
  m_state = State::Loading;
  m_callback = callback;
  UIResFacade::inst().ShapeLoad({m_path}, callback, false);
}

void ItemTemplate::finishLoad(int32_t dynUid) {
  m_dynUid = dynUid;
  m_state = State::Loaded;
}

void ItemTemplate::release() {
  // The state is back to Released before the facade is called, so a second release() does nothing.
  switch (std::exchange(m_state, State::Released)) {
    case State::Released:
      return;
    case State::Loading:
      return UIResFacade::inst().UnloadShapeLoad(m_callback);
    case State::Loaded:
      return UIResFacade::inst().ExeDestroyResourcesByUid(m_dynUid, true);
  }
}

MyUIGridItem* ItemTemplate::make(Transform& parent) {
  const int32_t findId = UIResFacade::GetNewFindId(m_path);
  SceneObject* object = UIResFacade::GetObjByFindId(findId);
  if (!object) {
    // This id never gets into m_made, so destroyItems() would not reach it; it is ended here.
    UIResFacade::DestroyObject(findId);
    logError(m_control + (" can not load " + m_path));
    return nullptr;
  }
  m_made.push_back(findId);
  UIUtilsFacade::SetTransformParent(object->transform(), parent, true);
  MyUIGridItem& item = MyUIGridItem::Of(object->transform());
  item.findId = findId;
  return &item;
}

void ItemTemplate::destroyItems() {
  // Emptied before the first is destroyed, so no id is ended twice.
  for (const int32_t findId : std::exchange(m_made, {})) UIResFacade::DestroyObject(findId);
}

}  // namespace client
