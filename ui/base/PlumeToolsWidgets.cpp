// The part of PlumeTools that orders widgets and gives them pick boxes.
#include <algorithm>

#include "components/picking/Collider2DQuick.h"
#include "core/config/GlobalConfig.h"
#include "platform/base/geometry.h"
#include "platform/object/collider.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

// Items that shared a depth keep sharing one.
template <class T, class Compare>
void renumber(std::vector<T*> items, Compare compare) {
  // The first item is read below, so an empty list has to leave here.
  if (items.empty()) return;
  // Stable, so items that compare equal stay in the order in which they came.
  std::ranges::stable_sort(items, [&](T* a, T* b) { return compare(a, b) < 0; });
  int32_t number = 0, current = items[0]->depth();
  for (T* item : items) {
    // Compares the old depths, which is why an item's depth is read before it is overwritten.
    // Sorted depths of 3, 3, 7, 12 become 0, 0, 1, 2. The count is not restarted for the next
    // panel.
    if (item->depth() != current) {
      current = item->depth();
      ++number;
    }
    item->setDepth(number);
  }
}

// New ones, and those that got another atlas, join theirs only before the next picture.
UIPanel* panelOf(const UIWidget& widget) {
  // An inactive or disabled widget answers with what it has, perhaps none. Only an active one
  // without a panel is looked up through the hierarchy.
  return widget.panel() || !widget.activeAndEnabled() ? widget.panel() : UIPanel::Find(widget.transform());
}

void shiftAndRenumber(const SceneObject* go, int32_t adjustment) {
  // The answer tells which kind was moved, so only that kind is renumbered; 0 means that nothing
  // was touched.
  const int32_t adjusted = PlumeTools::AdjustDepth(go, adjustment);
  if (adjusted == 1) PlumeTools::NormalizePanelDepths();
  if (adjusted == 2) PlumeTools::NormalizeWidgetDepths();
}

BoxCollider2DQuick* quickBoxOf(const SceneObject& go) {
  // With the setting off, a quick box on the object is treated as if it were not there, and the
  // other kinds of collider decide.
  return GlobalConfig::s_bUIUseSelfBoxCollider ? go.get<BoxCollider2DQuick>() : nullptr;
}

// What a pick box of this object covers, in its own space.
Bounds pickArea(const SceneObject& go, bool considerInactive) {
  UIWidget* widget = go.get<UIWidget>();
  // The flag for inactive widgets counts only here; an object with a widget of its own is measured
  // by that widget alone.
  if (!widget) return PlumeMath::CalculateRelativeWidgetBoundConsider(&go.transform(), considerInactive);
  // The region is given in shares, so 0, 0, 1, 1 is the whole widget. For a partly drawn one the
  // box covers just the drawn part, with (x, y) and (z, w) as opposite corners.
  if (widget->drawRegion() == Vec4(0, 0, 1, 1)) return widget->CalculateBounds();
  const Vec4 drawn = widget->GetDrawingDimensions();
  return boundsBetween({drawn.x, drawn.y, 0}, {drawn.z, drawn.w, 0});
}

template <class FlatBox>
void fitFlat(FlatBox* box, bool considerInactive) {
  if (!box) return;
  const Bounds area = pickArea(box->object(), considerInactive);
  box->offset = area.center;
  // Extents are half sizes: 50 x 20 gives a box of 100 x 40.
  box->size = area.extents * 2.0f;
}

}  // namespace

int32_t PlumeTools::CalculateRaycastDepth(const SceneObject& go) {
  // The object's own widget answers even when it is disabled; the enabled flag is asked only of
  // the widgets in the loop below.
  if (UIWidget* own = go.get<UIWidget>()) return own->raycastDepth();
  const std::vector<UIWidget*> widgets = go.getAllInChildren<UIWidget>();
  int32_t lowest = widgets.empty() ? 0 : INT32_MAX;
  for (UIWidget* widget : widgets)
    if (widget->enabled()) lowest = std::min(lowest, widget->raycastDepth());
  return lowest;
}

int32_t PlumeTools::CalculateNextDepthIgnoreCollider(const SceneObject* go, bool ignoreChildrenWithColliders) {
  if (!go) return 0;
  // Stays empty until a widget counts, which keeps "none" apart from negative depths: widgets at
  // -5 and -3 give -2, while no widget gives 0.
  std::optional<int32_t> highest;
  for (const UIWidget* widget : go->getAllInChildren<UIWidget>()) {
    const SceneObject& at = widget->object();
    // The object itself counts even with a collider of its own; only those below it are skipped
    // for having one.
    if (ignoreChildrenWithColliders && &at != go && (at.get<Collider>() || at.get<Collider2D>() || quickBoxOf(at)))
      continue;
    highest = std::max(highest.value_or(INT32_MIN), widget->depth());
  }
  return highest ? *highest + 1 : 0;
}

int32_t PlumeTools::AdjustDepth(const SceneObject* go, int32_t adjustment) {
  if (!go) return 0;
  if (go->get<UIPanel>()) {
    // Moving the panels is enough here, so the depths of their widgets stay as they are.
    for (UIPanel* panel : go->getAllInChildren<UIPanel>(true)) panel->setDepth(panel->depth() + adjustment);
    return 1;
  }
  const UIPanel* panel = UIPanel::Find(go->transform());
  if (!panel) return 0;
  for (UIWidget* widget : go->getAllInChildren<UIWidget>(true))
    if (panelOf(*widget) == panel) widget->setDepth(widget->depth() + adjustment);
  return 2;
}

// The large step puts the object past its neighbours, and renumbering then closes the gap. Of
// widgets at 0, 1, 2 in one panel, the middle one goes to 1001 and the order becomes 0, 2, 1001;
// it ends at 2 and the former last at 1. This holds as long as the depths lie less than 1000
// apart.
void PlumeTools::BringForward(const SceneObject* go) { shiftAndRenumber(go, 1000); }

void PlumeTools::PushBack(const SceneObject* go) { shiftAndRenumber(go, -1000); }

void PlumeTools::NormalizeDepths() {
  NormalizeWidgetDepths();
  NormalizePanelDepths();
}

void PlumeTools::NormalizeWidgetDepths() { NormalizeWidgetDepthsList(FindActive<UIWidget>()); }

void PlumeTools::NormalizeWidgetDepthsGo(const SceneObject& go) {
  NormalizeWidgetDepthsList(go.getAllInChildren<UIWidget>());
}

// Takes the list by value, so the sorting does not disturb the caller's own.
void PlumeTools::NormalizeWidgetDepthsList(std::vector<UIWidget*> widgets) {
  // Widgets without a panel come first and among themselves, so that the order is a strict one.
  renumber(std::move(widgets), [](UIWidget* a, UIWidget* b) {
    const UIPanel *first = panelOf(*a), *second = panelOf(*b);
    // True when exactly one of the two has a panel; the one without it sorts first.
    if (!first != !second) return first ? 1 : -1;
    const int32_t panels = UIPanel::CompareFunc(first, second);
    // Depths within a panel decide only when the panels compare equal, so that the widgets of one
    // panel stay together.
    return panels != 0 ? panels : UIWidget::PanelCompareFunc(*a, *b);
  });
}

void PlumeTools::NormalizePanelDepths() { renumber(FindActive<UIPanel>(), &UIPanel::CompareFunc); }

// --- Pick boxes

void PlumeTools::AddWidgetColliderConsider(SceneObject* go, bool considerInactive) {
  if (!go) return;
  if (GlobalConfig::s_bUIUseSelfBoxCollider) {
    // Removed at once, not at the end of the frame, so that the old box and the quick one do not
    // both exist until then.
    destroyNow(go->get<BoxCollider>());
    return UpdateWidgetBoxCollider2DQuick(&go->findOrAdd<BoxCollider2DQuick>(), considerInactive);
  }
  // Any collider of this family keeps a second one from being added. One that is not a box turns
  // into null in the cast, and the call then does nothing.
  if (Collider* solid = go->get<Collider>()) return UpdateWidgetColliderBox(as<BoxCollider>(solid), considerInactive);
  if (!go->get<BoxCollider2D>()) {
    const UICamera* events = UICamera::FindCameraForLayer(go->layer());
    // Without a camera for the layer, the object gets the solid box. Both kinds are made triggers,
    // so they report hits without pushing other bodies.
    if (events &&
        (events->eventType == eUICameraEventType::eWorld_2D || events->eventType == eUICameraEventType::eUI_2D))
      go->add<BoxCollider2D>().isTrigger = true;
    else
      go->add<BoxCollider>().isTrigger = true;
  }
  // Also fits a 2D box that was there before, not just one added above.
  UpdateWidgetColliderConsider(go, considerInactive);
}

void PlumeTools::UpdateWidgetColliderConsider(const SceneObject* go, bool considerInactive) {
  if (!go) return;
  if (BoxCollider2DQuick* quick = quickBoxOf(*go)) return UpdateWidgetBoxCollider2DQuick(quick, considerInactive);
  if (BoxCollider* solid = go->get<BoxCollider>()) return UpdateWidgetColliderBox(solid, considerInactive);
  // Comes last, and may be handed none; without a box of any kind nothing happens.
  UpdateWidgetColliderBox2D(go->get<BoxCollider2D>(), considerInactive);
}

void PlumeTools::UpdateWidgetBoxCollider2DQuick(BoxCollider2DQuick* box, bool considerInactive) {
  fitFlat(box, considerInactive);
}

void PlumeTools::UpdateWidgetColliderBox2D(BoxCollider2D* box, bool considerInactive) {
  fitFlat(box, considerInactive);
}

void PlumeTools::UpdateWidgetColliderBox(BoxCollider* box, bool considerInactive) {
  if (!box) return;
  const Bounds area = pickArea(box->object(), considerInactive);
  box->center = area.center;
  // The box gets no thickness, as a widget is a flat area; only the centre keeps the z of that
  // area.
  box->size = Vec3(Vec2(area.extents) * 2.0f, 0);
}

}  // namespace client
