// The scripts' tab bars, pagers and menus.
#include "engine/lua/CallBackManager.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "ui/controls/MyMenuList.h"
#include "ui/controls/MyUITab.h"
#include "ui/controls/PageComponent.h"
#include "ui/controls/UIButton.h"
#include "ui/panels/UIWidget.h"

namespace client {
namespace {

// Serves as a tab bar's selectHandler and is bound for scripts as well; the id picks the script
// callback, so different bars can share this function.
void SelectTabCallback(int32_t callbackId, int32_t index) { CallBackManager::CallTabSelectHandler(callbackId, index); }

// None for a part that is missing or of another class.
template <class W>
W* partOf(int32_t fatherId, int32_t componentId) {
  // A dead interface throws even here; none is the answer for the part alone.
  requireInterface(fatherId);
  return as<W>(uiDirectory().component(fatherId, componentId));
}

// The index -1 appends it.
template <class W>
void put(std::vector<Ref<W>>& list, int32_t index, W* entry) {
  // Must be tested first, for the range check below would refuse -1.
  if (index == -1) return list.push_back(entry);
  // The cast makes a negative index huge, so one comparison refuses both ends: with three entries
  // 0 to 2 pass, while 3 and -2 throw and leave the list as it was.
  if (size_t(index) >= list.size()) throw OutOfRange("there is no tab " + std::to_string(index));
  list[size_t(index)] = entry;
}

struct MyUITabBridge {};
void describe(LuaClass<MyUITabBridge>& c) {
  using T = MyUITab;
  c.name("luaBridge.UIBridge.MyUITabBridge");
  Widgets<T> w(c);

  c.fn("GetSelectHandler", [](Ui<T> tab) { return tab->selectHandlerId; });
  c.fn("SetSelectHandler", [](Ui<T> tab, int32_t callbackId) {
    // The id 0 takes the handler away. For other ids the handler is the same function, and the id
    // stored beside it is what GetSelectHandler reads back.
    tab->selectHandler = callbackId != 0 ? TabSelectHandler(bind<&SelectTabCallback>()) : nullptr;
    tab->selectHandlerId = callbackId;
  });
  c.fn("SelectTabCallback", &SelectTabCallback);  // also behind the two numbers that all others begin with
  // The two are told apart by the number of arguments: (9, 2) and (5, 12, 9, 2) both call callback
  // 9 with index 2.
  c.fn("SelectTabCallback", [](int32_t, int32_t, int32_t id, int32_t index) { SelectTabCallback(id, index); });
  w.fn("GetSelectIndex", &T::selectIndex).fn("SetSelectIndex", &T::SetIndex).fn("ClearIndex", &T::ClearIndex);
  w.fn("ResetNoClick", &T::ResetNoClick).fn("ResetClickOne", &T::ResetClickOne);
  w.fn("SetCurIndexBtnEnable", &T::SetCurIndexBtnEnable);
  c.fn("SetEnableSelect", [](Ui<T> tab, bool flag) { tab->EnableSelect = flag; });

  w.fn("InActiveTab", &T::InActiveTab).fn("ActiveTab", &T::ActiveTab).fn("Destory", &T::Destory);
  c.fn("Layout", [](Ui<T> tab) { tab->Layout(false); });
  // The first two numbers name the tab bar, the next two the button, which may be in another
  // interface.
  c.fn("SetTab", [](Ui<T> tab, int32_t fatherId, int32_t componentId, int32_t index) {
    UIButton* button = partOf<UIButton>(fatherId, componentId);
    put(tab->buttons, index, button);
    tab->Layout(false);
    // Comes last, so on this error the empty entry is already in the list and the layout has run.
    // An index that put refuses throws earlier, before anything has changed.
    if (!button) throw NullReference("the tab is no button");
  });
  // A missing part is stored as an empty entry without an error, unlike a missing button, and no
  // layout follows.
  c.fn("SetTabContent", [](Ui<T> tab, int32_t fatherId, int32_t componentId, int32_t index) {
    put(tab->contents, index, partOf<UIWidget>(fatherId, componentId));
  });
  w.fn("ClearTab", &T::Clear);
  c.fn("GetTabIndex", [](Ui<T> tab, int32_t fatherId, int32_t componentId) {
    const auto found = std::find(tab->buttons.begin(), tab->buttons.end(), partOf<UIButton>(fatherId, componentId));
    // Here -1 means not found, but in SetTab it means append, so a script should test it before
    // passing it on. A button listed twice gives its first index.
    return found == tab->buttons.end() ? -1 : int32_t(found - tab->buttons.begin());
  });
}

struct PageComponentBridge {};
void describe(LuaClass<PageComponentBridge>& c) {
  using P = PageComponent;
  c.name("luaBridge.UIBridge.PageComponentBridge");
  Widgets<P> w(c);
  w.rw("GetCurrentPage", "SetCurrentPage", &P::CurrentPage, &P::setCurrentPage);
  w.rw("GetTotalPage", "SetTotalPage", &P::TotalPage, &P::setTotalPage).fn("PageSetting", &P::PageSetting);
  w.rw("GetFrontPage", "SetFrontPage", &P::frontPage).rw("GetIsPageLoop", "SetIsPageLoop", &P::isPageLoop);
  w.rw("GetIsBorderGray", "SetIsBorderGray", &P::IsBorderGray, &P::setIsBorderGray);
  // SetHandler below keeps no id, so the script passes it here; the first two numbers aren't
  // looked at.
  c.fn("CallonHandler", [](int32_t, int32_t, int32_t id) { CsCallLuaMgr::LuaCallBackMgrCallPagehandler(id); });

  // A pager needs no start and reports nothing: the scripts turn its pages themselves.
  c.fn("Start", [](Ui<P>) {});
  c.fn("SetHandler", [](int32_t, int32_t, int32_t) {}).fn("RemoveHandler", [](int32_t, int32_t, int32_t) {});
}

struct MyMenuListBridge {};
void describe(LuaClass<MyMenuListBridge>& c) {
  using M = MyMenuList;
  c.name("luaBridge.UIBridge.MyMenuListBridge");
  Widgets<M> w(c);
  // SetState just assigns curState; it doesn't call MenuActive, as DoMenuActive does.
  w.rw("GetIsAutoCreatePos", "SetIsAutoCreatePos", &M::isAutoCreatePos).rw("GetState", "SetState", &M::curState);
  w.fn("DoMenuActive", &M::MenuActive);
  // The loose x, y and z become one argument of the method, which w.fn couldn't do.
  c.fn("DoMenuActiveEX", [](Ui<M> menu, bool show, float x, float y, float z) { menu->MenuActiveEX(show, {x, y, z}); });
  c.fn("DoAgainstMenuActive", [](Ui<M> menu, float x, float y, float z) { menu->AgainstMenuActive({x, y, z}); });
}

}  // namespace

void bindNavigationBridges(LuaState& lua) {
  bindLua<MyUITabBridge>(lua);
  bindLua<PageComponentBridge>(lua);
  bindLua<MyMenuListBridge>(lua);
}

}  // namespace client
