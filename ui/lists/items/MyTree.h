// MyTree: an outline as a column of rows: titles for the nodes at the top, items for all below them. Scripts own the
// nodes and which are expanded; they hand in the whole list after every change and fill the rows that it answers with.
//
//   tree.SetTitleAndItemName("quest_title", "quest_item");   // templates that the script has loaded
//   tree.SetData(nodes);                                     // {title rows ..., -1, item rows ...}, as find ids
#pragma once

#include <vector>

#include "ui/lists/items/MyTreeRows.h"

namespace client {

class MyUIScrollView;

class MyTree : public StreamDataBehaviour {
 public:
  float itemTitleHeight = 0, itemHeight = 0;
  bool isItemCenter = false;  // for rows with their pivot in the middle
  Ref<MyUIScrollView> uiScrollView;

  // Kept for the scripts, without effect.
  bool needAutoClose = false, needAutoCloseSelectOne = true, needParentEvet = false;

  // Rows of another template end.
  void SetTitleAndItemName(const std::string& titlename, const std::string& itemname);
  // The answer has all rows that were ever made: of each kind first those that show, from the top. A node gets one row
  // at most.
  std::vector<int32_t> SetData(std::vector<TreeNode> nodes);
  // The first with this id, or none.
  TreeNode GetItemData(const std::string& id) const;
  void ResetScrollViewPos();

  void onDestroyed() override;
  static void describe(ClassOf<MyTree>& c);

 private:
  static void destroyRows(std::vector<int32_t>& rows);
  void addRow(const MyTreeData& node);
  void showRow(std::vector<int32_t>& rows, const std::string& path, int32_t index, float down);

  std::vector<TreeNode> dataList;
  std::string treeTitleItemName, treeItemName;
  std::vector<int32_t> itemTitleList, itemList;
  int32_t itemTitleIndex = 0, itemChildIndex = 0;  // how many of them show

  // Only stored.
  float treeHeight = 0;
  Ref<MyTreeTitleItem> uTreeTitleItem;
  Ref<MyTreeItem> uTreeItem;
};

}  // namespace client
