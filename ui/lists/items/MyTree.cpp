/*
 * Turns a flat list of nodes, linked by parent ids, into a column of title and item rows.
 * SetData() walks the expanded nodes depth first and gives each visited one the next row of its
 * kind through addRow() and showRow(), which reuse rows from earlier calls and make new ones only
 * at the end. Rows left over are hidden, not destroyed. The two counters are both the next free
 * row and the measure of how far down it goes, so they restart at 0 with each call.
 */
#include "ui/lists/items/MyTree.h"

#include <unordered_map>

#include "core/Classes.h"
#include "ui/base/PlumeTools.h"
#include "ui/lists/Describing.h"
#include "ui/lists/MyUIScrollView.h"
#include "ui/lists/dragging/UIDragDropItem.h"
#include "ui/lists/items/MyTreeRows.h"
#include "ui/views/UIResFacade.h"
#include "ui/views/UIUtilsFacade.h"

namespace client {

void MyTree::describe(ClassOf<MyTree>& c) {
  using Self = MyTree;
  c.name(TREE "MyTree").base<StreamDataBehaviour>();
  c.OPEN(itemTitleHeight).OPEN(itemHeight).OPEN(isItemCenter).OPEN(uiScrollView);
  c.OPEN(treeTitleItemName).OPEN(treeItemName).OPEN(needAutoClose).OPEN(needAutoCloseSelectOne).OPEN(needParentEvet);
  c.SAVE(treeHeight).SAVE(uTreeTitleItem).SAVE(uTreeItem).MSG(ResetScrollViewPos);
  FOR_SCRIPTS(SetTitleAndItemName, GetItemData);
}

void MyTree::SetTitleAndItemName(const std::string& titlename, const std::string& itemname) {
  // exchange() hands back the old name, so rows are destroyed only when the template really
  // changes.
  if (std::exchange(treeTitleItemName, titlename) != titlename) destroyRows(itemTitleList);
  if (std::exchange(treeItemName, itemname) != itemname) destroyRows(itemList);
}

std::vector<int32_t> MyTree::SetData(std::vector<TreeNode> nodes) {
  UIDragDropItem::sendHome(transform());
  dataList = std::move(nodes);
  // Nodes are dereferenced without a check from here on, so null ones go first.
  std::erase(dataList, nullptr);
  itemTitleIndex = itemChildIndex = 0;

  // Depth first. The children of an id are taken only once, so parents that form a ring come to an end.
  std::unordered_map<std::string_view, std::vector<MyTreeData*>> children;
  // The keys are views into the nodes' own strings; dataList keeps the nodes alive as long as the
  // map is used.
  for (const TreeNode& node : dataList) children[node->parentID].push_back(node.get());
  std::vector<MyTreeData*> pending;
  const auto open = [&](std::string_view id, int32_t level) {
    const auto found = children.extract(id);
    if (!found) return;
    for (MyTreeData* child : found.mapped()) child->level = level;
    // Pushed in reverse, because the stack is popped from its end. Children A and B go in as B, A,
    // so A and everything below it get their rows before B.
    pending.insert(pending.end(), found.mapped().rbegin(), found.mapped().rend());
  };
  open("0", 0);
  while (!pending.empty()) {
    const MyTreeData& node = *pending.back();
    pending.pop_back();
    addRow(node);
    // A node that isn't expanded keeps its whole branch out of the walk, whatever the nodes in it
    // say.
    if (node.expand) open(node.id, node.level + 1);
  }

  for (const auto& [rows, shown] : {std::pair(&itemTitleList, itemTitleIndex), {&itemList, itemChildIndex}})
    for (auto i = size_t(shown); i < rows->size(); ++i)
      PlumeTools::SetActive(UIResFacade::GetObjByFindId((*rows)[i]), false);
  if (uiScrollView) {
    uiScrollView->UpdateScrollbars(true);
    if (uiScrollView->restrictWithinPanel && uiScrollView->activeAndEnabled()) uiScrollView->RestrictWithinBounds(true);
  }

  std::vector<int32_t> findIds = itemTitleList;
  // Separates titles from items for the script.
  findIds.push_back(-1);
  findIds.insert(findIds.end(), itemList.begin(), itemList.end());
  return findIds;
}

void MyTree::addRow(const MyTreeData& node) {
  // Sum of the rows above: 2 titles of 60 and 3 items of 40 give 240. Centred items are then moved
  // by half the difference, (40 - 60) / 2 = -10, so that an item right below the first title has
  // its middle at 50, where the title's lower edge is 30.
  const float down = itemTitleHeight * float(itemTitleIndex) + itemHeight * float(itemChildIndex);
  if (node.level == 0)
    showRow(itemTitleList, treeTitleItemName, itemTitleIndex++, down);
  else
    showRow(itemList, treeItemName, itemChildIndex++, down + (isItemCenter ? (itemHeight - itemTitleHeight) / 2 : 0));
}

void MyTree::showRow(std::vector<int32_t>& rows, const std::string& path, int32_t index, float down) {
  // A row is made only when the index is the next one. If that fails, the counter still moves on
  // and the index stays ahead of the rows, so the rest of this SetData() gets no new rows of that
  // kind.
  if (index == std::ssize(rows)) {
    const int32_t findId = UIResFacade::GetNewFindId(path);
    SceneObject* made = UIResFacade::GetObjByFindId(findId);
    if (!made) return void(UIResFacade::DestroyObject(findId));
    UIUtilsFacade::SetGameObjectParent(*made, object(), true);
    rows.push_back(findId);
  }
  SceneObject* row = index < std::ssize(rows) ? UIResFacade::GetObjByFindId(rows[size_t(index)]) : nullptr;
  if (!row) return;
  row->transform().setLocalPosition({0, -down, 0});
  PlumeTools::SetActive(row, true);
}

TreeNode MyTree::GetItemData(const std::string& id) const {
  const auto found = std::ranges::find(dataList, id, &MyTreeData::id);
  return found == dataList.end() ? nullptr : *found;
}

void MyTree::ResetScrollViewPos() {
  if (uiScrollView) uiScrollView->SpringResetPosition();
}

void MyTree::destroyRows(std::vector<int32_t>& rows) {
  for (const int32_t findId : std::exchange(rows, {})) {
    PlumeTools::SetActive(UIResFacade::GetObjByFindId(findId), false);  // it ends with the frame, but counts no longer
    UIResFacade::DestroyObject(findId);
  }
}

void MyTree::onDestroyed() {
  destroyRows(itemTitleList);
  destroyRows(itemList);
}

}  // namespace client
