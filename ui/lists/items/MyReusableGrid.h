// MyReusableGrid: shows a list of any length through the few items that fit into the clipping panel that is its parent.
// An item that scrolls out of the region comes back for an index that scrolls in.
//
//   grid.SetItemLoadPath("bag_item");
//   grid.SetCallBackIds(madeId, showId, hideId);
//   grid.SetData(1000);
//
// Scripts hear at once, through LuaCallBackMgr.CallListLoadComplete, of the find ids of new items and of each index
// that is shown or hidden. Which item shows an index they know by keeping the same queue as the grid: new and hidden
// items join its end, and an index takes the one at its front. The three ways to set the count first put back all that
// show, by rising index and without a report.
//
// Without a clipping parent every index shows. The item template's pivot is to be the grid's.
#pragma once

#include <optional>

#include "engine/lua/CallBackRecords.h"
#include "ui/lists/items/ItemPool.h"

namespace client {

class UIPanel;
class UIScrollView;
class UIWidget;

class MyReusableGrid : public UIWidgetContainer {
 public:
  eArrangement arrangement = eArrangement::eHorizontal;  // eCellSnap: all cells lie at the origin
  ePivot pivot = ePivot::eTopLeft;
  int32_t maxPerLine = 1;
  float cellWidth = 200, cellHeight = 200;

  // Forgets the callback ids, and loads the template. Items of another one end.
  void SetItemLoadPath(const std::string& loadPath);
  void SetCallBackIds(int32_t loadComplete, int32_t showItem, int32_t hideItem);
  // A new list, shown from its beginning as soon as the template is there.
  void SetData(int32_t count);
  // The list now has so many; it stays where it is scrolled to, and its extent doesn't shrink.
  void AddSomeData(int32_t count);
  void DeleteSomeData(int32_t count) { AddSomeData(count); }
  void ScrollTo(int32_t index);
  Vec2 totalSize() const { return m_totalSize; }

  // Forgets the callback ids and lets the template go; the items stay.
  virtual void Clear();
  // Destroys the items too.
  virtual void OnResDestroy();

  // For tools: places the active children that it has like a plain grid.
  void Reposition();
  virtual void ResetPosition(const TransformList& list);

  void onLate() override;
  void onDestroyed() override { OnResDestroy(); }
  static void describe(ClassOf<MyReusableGrid>& c);

 private:
  struct Shown {
    int32_t index;
    Ref<MyUIGridItem> item;
  };

  void LoadFinished(int32_t dynUid);
  void showList();
  void rewind();
  void spawn(int32_t count);
  int32_t capacity() const;
  void placeMarkers();
  void clearExtent();
  void followView();
  bool ShowItem(int32_t index);  // false when the pool is empty
  void HideItem(size_t place);   // among those that show
  void dropItems();
  void ClearShowItems();
  void report(int32_t callbackId, int32_t index);

  UIPanel* OriginPanel() const;
  UIScrollView* scrollView() const;
  Bounds view() const;  // the panel's region in the grid's space
  Vec2 pivotShift() const;
  Vec2 placeOf(int32_t index) const;
  Bounds boxAt(Vec2 place) const;
  std::pair<int32_t, int32_t> indicesNear(const Bounds& region) const;

  ItemTemplate m_template{"MyReusableGrid"};
  ItemPool poolItems;
  std::vector<Shown> showItems;  // by rising index
  int32_t dataCount = 0;
  int32_t loadCompleteId = 0, showItemId = 0, hideItemId = 0;
  ListLoadCompleteVo lVo;

  bool m_isNewList = true;               // the cells of this one have not been fixed yet
  bool m_waiting = false;                // for the template
  uint32_t m_version = 0;                // tells that a script has changed the list while it was being told of it
  int32_t m_extentCount = 0;             // the most indices that this list has had
  std::optional<int32_t> m_wantedIndex;  // of a ScrollTo while it waits
  Vec2 m_shift, m_totalSize, itemSize;
  Bounds m_extent;  // of all cells
  Bounds m_lastView;
  Ref<UIWidget> leftBomWidget, rightTopWidget;  // invisible; they give the scroll view the whole extent
};

}  // namespace client
