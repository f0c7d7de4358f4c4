// MyUIGrid: a grid that scripts fill by count. It makes that many instances of an item template, or uses again those
// that it has, and reports their find ids in order through LuaCallBackMgr.CallListLoadComplete.
//
//   grid.setItemLoadPath("mail_item");
//   grid.SetData(callbackId, 12);      // reports on the next tick of the timer, or when the template has loaded
//
// Items that can't be made have the find id -1; the report tells the index of the last one that is ready.
#pragma once

#include "ui/lists/UIGrid.h"
#include "ui/lists/items/ItemPool.h"
#include "ui/lists/items/UIGridPostionTween.h"

namespace client {

class UIScrollView;

class MyUIGrid : public UIGrid {
 public:
  bool isMoveTween = false;         // the items slide in after each refresh
  bool isJustOneMoveTween = false;  // only after the next one
  bool isRight2Left = true;
  bool customSetPos = false;  // the scripts place the items

  const std::string& itemLoadPath() const { return m_template.path(); }
  // Another template has items of its own: the old ones end.
  void setItemLoadPath(const std::string& path);
  void SetData(int32_t callBackId, int32_t refresNum);
  // Once, on the next tick.
  void Refresh();
  // Starts the slide, if there is to be one.
  void SetPosInteger();

  void Reposition() override;
  void ResetPosition(const TransformList& list) override;
  void DelayReposition();  // on the next tick
  void Preview() { Reposition(); }
  void CallReposition() {}

  // Ends what is under way and lets the template go; the items stay.
  virtual void Clear();
  // Forgets the count as well, and keeps the template unless told otherwise.
  void ClearForRes(bool clearRes);
  // Destroys the items too.
  virtual void OnResDestroy();

  void onDestroyed() override { OnResDestroy(); }
  static void describe(ClassOf<MyUIGrid>& c);

 protected:
  virtual void _DoRefresh() { fill(m_refresNum, true); }
  // Has the first `count` items ready, and no others. `showKept`: fewer than before are all activated.
  void fill(int32_t count, bool showKept);
  // Lengthens the list to `count` items, as far as they can be made.
  void append(TransformList& list, int32_t count);
  // In their order; also those that scripts have hidden.
  TransformList itemsInUse();
  void CallLua(size_t ready);
  bool isRefreshed() const { return m_refreshId == 0 && std::ssize(m_findIds) == m_refresNum; }

  int32_t m_refresNum = -1;  // -1: it has no data

 private:
  void _Refresh();
  void LoadPrefab();
  void LoadFinished(int32_t dynUid);
  void stopWork();
  void number(MyUIGridItem& item, size_t index);

  ItemTemplate m_template{"MyUIGrid"};
  ItemPool m_pool;
  UIGridPostionTween m_slide;
  std::vector<int32_t> m_findIds;
  int32_t m_callBackId = 0;
  int32_t m_refreshId = 0, DelayRepositionKey = 0;  // timers
};

// For long lists: makes a batch of items at first, and another whenever who scrolls comes near the end of those. New
// data keep as many.
class MyUIGridEx : public MyUIGrid {
 public:
  Ref<UIScrollView> m_scrollView;

  // A batch has this many lines; below 1 all items are made at once.
  void SetOnceInitCount(int32_t count);
  void ShowNextOnDrag(int32_t userId);
  void OnResDestroy() override;
  static void describe(ClassOf<MyUIGridEx>& c);

 protected:
  void _DoRefresh() override;

 private:
  void hearOfScrolling(bool on);
  bool isNearTheEnd() const;

  int32_t onceInitMaxCount = 0;  // items
};

}  // namespace client
