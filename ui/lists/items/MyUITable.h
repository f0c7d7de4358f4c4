// MyUITable: a table that scripts fill by count, for items of different sizes. New items stay hidden until the script
// has filled them and asks for the layout.
//
//   table.setItemLoadPath("chat_line");
//   table.SetData(callbackId, 12);     // the find ids reach the script with the next batch of CallLoadCompleteDic
//   table.Reposition();                // when it has filled them
//
// Items that can't be made have the find id -1.
#pragma once

#include "ui/lists/UITable.h"
#include "ui/lists/items/ItemPool.h"
#include "ui/lists/items/UIGridPostionTween.h"

namespace client {

class MyUITable : public UITable {
 public:
  bool isMoveTween = false;  // the items slide in after each refresh
  bool isRight2Left = true;

  const std::string& itemLoadPath() const { return m_template.path(); }
  // Another template has items of its own: the old ones end.
  void setItemLoadPath(const std::string& path);
  void SetData(int32_t callBackId, int32_t refresNum);
  // At once, or when the template has loaded.
  void Refresh();
  // Shows the items that wait, and places all.
  void Reposition() override;
  // Starts the slide, if there is to be one.
  void SetPosInteger();
  Vec3 GetTableSize() const;

  // Lets the template go; the items that show stay.
  void Clear();
  // Destroys the items too.
  void OnResDestroy();

  void onDestroyed() override { OnResDestroy(); }
  static void describe(ClassOf<MyUITable>& c);

 protected:
  Bounds boundsOf(Transform& child) override;

 private:
  void LoadPrefab();
  void LoadFinished(int32_t dynUid);
  TransformList MyGetChildList();
  void poolWaiting();
  void poolHidden();

  ItemTemplate m_template{"MyUITable"};
  ItemPool m_pool;
  UIGridPostionTween m_slide;
  std::vector<Ref<MyUIGridItem>> m_unactiveTrans;  // they wait for the next layout
  int32_t m_callBackId = 0;
  int32_t m_refresNum = -1;  // -1: it has no data
};

}  // namespace client
