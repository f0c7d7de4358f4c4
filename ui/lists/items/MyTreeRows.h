// The rows of a MyTree. Each is given a node and shows it; what a row's template lacks is left out.
#pragma once

#include <memory>
#include <string>

#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "platform/base/value.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class UILabel;
class UISprite;

struct MyTreeData {
  float offset = 0;  // pixels that each level is indented by
  std::string id;
  std::string parentID;  // "0" at the top
  int32_t level = 0;     // the tree writes it
  std::string name;
  Value data;
  bool expand = false;
  bool ignoreSelectForBg = false;  // a title looks open only when it is, not when it is selected
};
using TreeNode = std::shared_ptr<MyTreeData>;
using ItemClick = Delegate<void(const TreeNode& node)>;
using TitleItemClick = ItemClick;

// A node below the top.
class MyTreeItem : public StreamDataBehaviour {
 public:
  Ref<UISprite> bg, selectedImg;
  Ref<UILabel> text;
  TreeNode treeData;
  ItemClick itemClick;

  virtual void SetData(TreeNode node);
  // Indents it.
  virtual void TreeItemRender();
  virtual void OnClickHandler(SceneObject* go, int32_t userId) { itemClick(treeData); }
  bool selected() const { return _selected; }
  virtual void setSelected(bool value);

  static void describe(ClassOf<MyTreeItem>& c);

 private:
  bool _selected = false;
};

// With a second background.
class TestTreeItem : public MyTreeItem {
 public:
  Ref<UISprite> bgex;

  void TreeItemRender() override;
  static void describe(ClassOf<TestTreeItem>& c);
};

// A node at the top.
class MyTreeTitleItem : public StreamDataBehaviour {
 public:
  Ref<UISprite> iconopen, iconclose;  // what a tap would do
  Ref<UISprite> bg, openBg;
  Ref<UILabel> text;
  bool changeTextColor = false;  // these two take the place of the usual colours
  Color openColor = Color::white(), closeColor = Color::white();
  TreeNode treeData;
  bool hasChild = false;
  TitleItemClick itemClick;

  virtual void SetData(TreeNode node, const std::string& selectId, const std::string& selectParentId, bool withChild);
  void SetTextColor();
  void OnClickHandler(SceneObject* go, int32_t userId) { itemClick(treeData); }

  static void describe(ClassOf<MyTreeTitleItem>& c);

 private:
  bool isHighlighted() const;

  bool isEqual = false;  // it is the selected node, or that one's parent
};

}  // namespace client
