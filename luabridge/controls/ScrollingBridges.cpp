// The scroll views, bars and handles of the list controls, and endless lists.
#include "engine/lua/CallBackManager.h"
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "platform/object/transform.h"
#include "ui/base/PlumeMath.h"
#include "ui/lists/MyUIScrollBar.h"
#include "ui/lists/MyUIScrollView.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIDragScrollView.h"
#include "ui/lists/UIWrapContent.h"
#include "ui/lists/items/MyUIGrid.h"
#include "ui/panels/UIPanel.h"

namespace client {
namespace {

struct MyUIScrollBarBridge {};
void describe(LuaClass<MyUIScrollBarBridge>& c) {
  using B = MyUIScrollBar;
  c.name("luaBridge.UIBridge.MyUIScrollBarBridge");
  Widgets<B> w(c);
  w.rw("GetValue", "SetValue", &B::Value, &B::setValue).rw("GetBarSize", "SetBarSize", &B::barSize, &B::setBarSize);
  w.rw("GetBtnStep", "SetBtnStep", &B::btnStep).fn("DoForceUpdate", &B::ForceUpdate);
  c.fn("SetValueForce", [](Ui<B> bar, float value) { bar->SetValueForce(value, true); });
}

// Only the script's callback id arrives here: RegiestGetSection passes it beside the function, and
// it comes back as the argument.
void reportSection(int32_t callbackId) { CallBackManager::CallOnDragStartNotification(callbackId); }

// A view that moves both ways goes to the offset; one that moves one way goes by it, as far as its content reaches.
void startSpring(Ui<MyUIScrollView> view, float xOffset, float yOffset) {
  // While it is hidden its content has no size.
  if (view->LaterToo([found = Ref(view.widget), xOffset, yOffset] {
        // The view may be gone before it is shown, so the closure holds a Ref and tests it. It
        // runs startSpring from the top, because the bounds and the panel's place have to be
        // measured at that time.
        if (found) startSpring({found.get()}, xOffset, yOffset);
      }))
    return;
  const UIPanel& panel = *Ref<UIPanel>(view->panel());
  const Bounds content = PlumeMath::CalculateRelativeWidgetBoundsTransform(&panel.transform());
  const Vec4 region = panel.finalClipRegion();
  const Vec2 now = panel.transform().localPosition();
  // The panel's places at which the content's lower and upper ends meet those of the region.
  const Vec2 room = Vec2(content.extents) - Vec2(region.z, region.w) / 2.f + panel.clipSoftness();
  // Example for y: content extent 300, region height 400 and softness 10 give a room of 300 - 200
  // + 10 = 110. With the region's centre at 0, the panel at 0 and the content's centre at -100,
  // middle is 100, low -10 and high 210.
  const Vec2 middle = Vec2(region) + now - Vec2(content.center), low = middle - room, high = middle + room;
  // True when there is nothing to scroll on this axis: the content and the region differ by less
  // than a unit at each end, or the view may not be dragged when it fits and the whole content,
  // twice its extent, is no larger than the view.
  const auto staysAtStart = [&](int axis) {
    return std::abs(room[axis]) < 1 ||
           (view->disableDragIfFits && content.extents[axis] * 2 <= panel.GetViewSize()[axis]);
  };

  Vec2 target(xOffset, yOffset);
  if (!view->canMoveHorizontally()) {
    const float y = now.y + yOffset;
    // The start of a vertical list is its top, which is low.y. With low -10, high 210 and the
    // panel at 0, an offset of 50 leads to 50, one of 500 to 210 and one of -80 to -10.
    target = {now.x, staysAtStart(1) || y < low.y ? low.y : std::min(y, high.y)};
  }
  if (!view->canMoveVertically()) {
    const float x = now.x + target.x;
    // Sideways the start is the left end, which is high.x, so the test and the fallback are the
    // mirror image of those for y.
    target = {staysAtStart(0) || x > high.x ? high.x : std::max(x, low.x), now.y};
  }
  // The spring takes a place for the panel and not a distance, which is why the one-way cases add
  // the present position first.
  SpringPanel::Begin(panel.object(), Vec3(target, 0), 20);
}

struct MyUIScrollViewBridge {};
void describe(LuaClass<MyUIScrollViewBridge>& c) {
  using V = MyUIScrollView;
  c.name("luaBridge.UIBridge.MyUIScrollViewBridge");
  Widgets<V> w(c);
  w.rw("GetPixelFix", "SetPixelFix", &V::PixelFix).fn("GetVerticalBoundPanelRatio", &V::GetVerticalBoundPanelRatio);
  w.fn("SetDragAmountAndUpdate", &V::SetDragAmountAndUpdate).fn("DoScroll", &V::Scroll);
  c.fn("DoUpdateScrollbars", [](Ui<V> view, bool recalculateBounds) { view->UpdateScrollbars(recalculateBounds); });
  c.fn("DoScrollNoActivite", [](Ui<V> view, float delta) {
    view->ScrollNoActive(delta);
    view->onLate();
  });

  c.fn("RegiestGetSection", [](Ui<V> view, UiMay<MyUIGrid> grid, int32_t callbackId) {
    view->RegiestGetSection(grid.widget, bind<&reportSection>(), callbackId);
  });
  w.fn("RemoveGetSection", &V::RemoveGetSection);

  c.fn("StartSpringPanel", &startSpring);
  c.fn("StopSpringPanel", [](Ui<V> view) {
    // Without this a start put off by a hidden view would still run after the script has stopped
    // the spring.
    view->LaterToo(nullptr);  // what would begin when it shows
    view->DisableSpring();
  });
  // Takes the component off the view's object, where StopSpringPanel only disables it. A start
  // that waits for the view to show is not withdrawn here.
  c.fn("RemoveSpringPanel", [](Ui<V> view) { destroyNow(view->object().get<SpringPanel>()); });
}

struct MyUIDragScrollViewBridge {};
void describe(LuaClass<MyUIDragScrollViewBridge>& c) {
  using D = MyUIDragScrollView;
  c.name("luaBridge.UIBridge.MyUIDragScrollViewBridge");
  Widgets<D>(c).rw("GetAutoFind", "SetAutoFind", &D::mAutoFind).rw("GetStarted", "SetStarted", &D::mStarted);
  c.fn("DoOnPan", [](Ui<D> handle, float x, float y) { handle->OnPan({x, y}); });
}

CallbackIds gameObject2Id;  // by the object of the list

// The handler gets the item but not its list, so it takes the item's direct parent for the list.
// An item without a parent, or under a list that has no entry, is passed over silently.
void InitializeItemHandler(SceneObject* item, int32_t wrapIndex, int32_t realIndex) {
  const Transform* list = item->transform().parent();
  if (list && gameObject2Id.contains(list->object()))
    CallBackManager::CallItemInit(IntParamTwoVo{gameObject2Id.get(list->object()), wrapIndex, realIndex});
}

UIWrapContent& GetWrapContent(Node<RootIds::BelowOne> node) { return *Ref<UIWrapContent>(node->get<UIWrapContent>()); }

struct UIWrapContentBridge {};
void describe(LuaClass<UIWrapContentBridge>& c) {
  c.name("luaBridge.UIBridge.UIWrapContentBridge");
  Widgets<UIWrapContent>(c).fn("SortAlphabetically", &UIWrapContent::SortAlphabetically);
  c.fn("RegOnInitializeItem", [](Node<RootIds::BelowOne> node, int32_t callbackId) {
    GetWrapContent(node).onInitializeItem = bind<&InitializeItemHandler>();
    gameObject2Id.set(*node, callbackId);
  });
  // onInitializeItem stays bound. With the entry gone, InitializeItemHandler finds no id for the
  // list and tells nobody.
  c.fn("UnRegOnInitializeItem",
       [](Node<RootIds::BelowOne> node) { gameObject2Id.remove(GetWrapContent(node).object()); });
}

}  // namespace

void bindScrollingBridges(LuaState& lua) {
  bindLua<MyUIScrollBarBridge>(lua);
  bindLua<MyUIScrollViewBridge>(lua);
  bindLua<MyUIDragScrollViewBridge>(lua);
  bindLua<UIWrapContentBridge>(lua);
}

}  // namespace client
