// The scripts' trees and their rows.
#include "luabridge/Bridges.h"
#include "luabridge/Widgets.h"
#include "ui/lists/items/MyTree.h"

namespace client {
namespace {

using Texts = std::vector<std::string>;

// Fills the fields that the tree and both kinds of row have in common. The others, such as level
// and ignoreSelectForBg, keep the defaults of MyTreeData until the caller sets them through the
// shared pointer.
TreeNode makeNode(float offset, const std::string& id, const std::string& parentID, const std::string& name,
                  bool expand) {
  auto node = std::make_shared<MyTreeData>();
  node->offset = offset;
  node->id = id;
  node->parentID = parentID;
  node->name = name;
  node->expand = expand;
  return node;
}

// The lists run in parallel: entry i of each describes node i. The number of offsets decides how
// many nodes there are, so with three offsets and four ids the fourth id is ignored. What the
// tree's SetData returns goes back to the script.
std::vector<int32_t> setNodes(Ui<MyTree> tree, const std::vector<float>& offset, const Texts& id, const Texts& parentID,
                              const Texts& name, const std::vector<bool>& expand) {
  // Tested before any node is made, because the loop's indexing checks no bounds. A list that is
  // too short leaves the tree as it was.
  if (std::min({id.size(), parentID.size(), name.size(), expand.size()}) < offset.size())
    throw OutOfRange("a list of the tree's nodes is shorter than that of their offsets");
  std::vector<TreeNode> nodes;
  for (size_t i = 0; i < offset.size(); ++i)
    nodes.push_back(makeNode(offset[i], id[i], parentID[i], name[i], expand[i]));
  return tree->SetData(std::move(nodes));
}

struct MyTreeBridge {};
void describe(LuaClass<MyTreeBridge>& c) {
  using T = MyTree;
  c.name("luaBridge.UIBridge.MyTreeBridge").fn("SetData", &setNodes);
  Widgets<T> w(c);
  w.fn("SetTitleAndItemName", &T::SetTitleAndItemName).fn("ResetScrollViewPos", &T::ResetScrollViewPos);
  w.rw("GetNeedAutoClose", "SetNeedAutoClose", &T::needAutoClose);
  w.rw("GetNeedAutoCloseSelectOne", "SetNeedAutoCloseSelectOne", &T::needAutoCloseSelectOne);
  w.rw("GetNeedParentEvet", "SetNeedParentEvet", &T::needParentEvet);
}

// A component id below 1 names the row on the root.
template <class Row>
Row& rowAt(int32_t fatherId, int32_t componentId) {
  // Has to come before the directory is asked for the root or a component of this interface.
  requireInterface(fatherId);
  // For interface 7, component 0 looks for the row on the root's own object, while component 3
  // takes the directory's component 3 as a Row. The caller gets a plain reference that doesn't
  // keep the row alive, so it should be used within the call and not stored.
  const Ref<Row> row = componentId < 1 ? uiDirectory().root(fatherId)->get<Row>()
                                       : as<Row>(uiDirectory().component(fatherId, componentId));
  return *row;
}

template <class Row>
Row& filledRowAt(int32_t fatherId, int32_t componentId) {
  // A row exists before its first SetData, and until then treeData is null. Functions that read
  // the node go through here, so that a script gets an error instead of a null being followed;
  // those that need only the row use rowAt.
  Row& row = rowAt<Row>(fatherId, componentId);
  if (!row.treeData) throw NullReference("the row has no node yet");
  return row;
}

template <class Row>
bool isExpanded(int32_t fatherId, int32_t componentId) {
  // Read from the node at each call, so no second copy of the flag has to be kept in step. Each
  // Row type used here needs a treeData with an expand field.
  return filledRowAt<Row>(fatherId, componentId).treeData->expand;
}

struct MyTreeItemBridge {};
void describe(LuaClass<MyTreeItemBridge>& c) {
  using R = MyTreeItem;
  using Text = const std::string&;
  c.name("luaBridge.UIBridge.MyTreeItemBridge").fn("GetTreeItemExpand", &isExpanded<R>);
  c.fn("GetSelected", [](int32_t f, int32_t part) { return rowAt<R>(f, part).selected(); });
  c.fn("SetSelected", [](int32_t f, int32_t part, bool flag) { rowAt<R>(f, part).setSelected(flag); });
  c.fn("SetMyTreeData",
       [](int32_t f, int32_t part, float offset, Text id, Text parentID, int32_t level, Text name, bool expand) {
         const TreeNode node = makeNode(offset, id, parentID, name, expand);
         // Set before the row takes the node, so that SetData already finds the level in it.
         node->level = level;
         rowAt<R>(f, part).SetData(node);
       });
}

struct MyTreeTitleItemBridge {};
void describe(LuaClass<MyTreeTitleItemBridge>& c) {
  using R = MyTreeTitleItem;
  using Text = const std::string&;
  c.name("luaBridge.UIBridge.MyTreeTitleItemBridge").fn("GetMyTreeExpand", &isExpanded<R>);
  // hasChild belongs to the row and not to its node, so it can be read and set before the row has
  // been filled.
  c.fn("GetHasChild", [](int32_t f, int32_t part) { return rowAt<R>(f, part).hasChild; });
  c.fn("SetHasChild", [](int32_t f, int32_t part, bool flag) { rowAt<R>(f, part).hasChild = flag; });
  c.fn("SetTextColor", [](int32_t f, int32_t part) { filledRowAt<R>(f, part).SetTextColor(); });
  c.fn("SetData", [](int32_t f, int32_t part, float offset, Text id, Text parentID, Text name, bool expand,
                     Text selectId, Text selectParentId, bool hasChild, bool ignoreForSelectBg) {
    const TreeNode node = makeNode(offset, id, parentID, name, expand);
    // Like the level of the other kind of row, this must be in the node before SetData hands it
    // over.
    node->ignoreSelectForBg = ignoreForSelectBg;
    rowAt<R>(f, part).SetData(node, selectId, selectParentId, hasChild);
  });
  // A script may still call this with its three ids; nothing happens.
  c.fn("RemoveClick", [](int32_t, int32_t, int32_t) {});  // clicks come through the rows' listeners
}

}  // namespace

void bindTreeBridges(LuaState& lua) {
  bindLua<MyTreeBridge>(lua);
  bindLua<MyTreeItemBridge>(lua);
  bindLua<MyTreeTitleItemBridge>(lua);
}

}  // namespace client
