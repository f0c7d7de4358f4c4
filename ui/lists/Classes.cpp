/*
 * Makes the list components known to the registry, in one call that covers scroll views, springs,
 * centring, layouts, dragging and the items of lists and trees. A class that is missing from this
 * list is not registered by it, however complete its description is.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/lists/Centring.h"
#include "ui/lists/MyUIScrollBar.h"
#include "ui/lists/MyUIScrollView.h"
#include "ui/lists/PanelHelpers.h"
#include "ui/lists/Springs.h"
#include "ui/lists/UIDragScrollView.h"
#include "ui/lists/UIWrapContent.h"
#include "ui/lists/dragging/CommonDragDropItem.h"
#include "ui/lists/dragging/UIDragObject.h"
#include "ui/lists/dragging/UIDraggableCamera.h"
#include "ui/lists/items/MyReusableGrid.h"
#include "ui/lists/items/MyTree.h"
#include "ui/lists/items/MyUIGrid.h"
#include "ui/lists/items/MyUITable.h"

namespace client {

// Just the type is given here; a class's name, base and open fields come from its static describe,
// so a renamed field is changed there.
void registerListClasses() {
  registerClass<UIScrollView>();
  registerClass<MyUIScrollView>();
  registerClass<MyUIScrollBar>();
  registerClass<UIDragScrollView>();
  registerClass<MyUIDragScrollView>();
  registerClass<SpringPanel>();
  registerClass<SpringPosition>();
  registerClass<UICenterOnChild>();
  registerClass<UICenterOnClick>();
  registerClass<UICenterOnSelect>();
  registerClass<MyScrollViewControl>();
  registerClass<MyProgressBar>();
  registerClass<AutoPanelCenterPosition>();
  registerClass<EnvelopContent>();

  // ChildLayout describes itself too but has no line here: its Reposition is pure virtual, so no
  // object can be made of it.
  registerClass<UIWidgetContainer>();
  registerClass<UIGrid>();
  registerClass<UITable>();
  registerClass<UIWrapContent>();

  registerClass<UIDragDropContainer>();
  registerClass<UIDragDropRoot>();
  registerClass<UIDragDropItem>();
  registerClass<CommonDragDropItem>();
  registerClass<UIDragObject>();
  registerClass<UIDragResize>();
  registerClass<UIDraggableCamera>();
  registerClass<UIDragCamera>();

  registerClass<MyUIGridItem>();
  registerClass<MyUIGrid>();
  registerClass<MyUIGridEx>();
  registerClass<MyUITable>();
  registerClass<MyReusableGrid>();
  registerClass<MyTree>();
  registerClass<MyTreeItem>();
  registerClass<TestTreeItem>();
  registerClass<MyTreeTitleItem>();
}

}  // namespace client
