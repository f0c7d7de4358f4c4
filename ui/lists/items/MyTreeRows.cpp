/*
 * Fills single rows of a tree from the node that a script hands to SetData(). Items are indented
 * by their level and switch between a plain and a selected background. Titles pick icon,
 * background and text colour from whether the node is expanded, has children or matches the
 * selection. Sprites and labels may be absent in a template, so each is checked before use.
 */
#include "ui/lists/items/MyTreeRows.h"

#include "core/Classes.h"
#include "ui/lists/Describing.h"
#include "ui/sprites/UISprite.h"
#include "ui/text/UILabel.h"

namespace client {

namespace {

constexpr Color kHighlighted{224 / 255.f, 226 / 255.f, 179 / 255.f, 1},
    kPlain{150 / 255.f, 128 / 255.f, 107 / 255.f, 1};

void show(const Ref<UISprite>& sprite, bool shown) {
  if (sprite) sprite->object().setActive(shown);
}

void moveTo(const Component* part, float x) {
  if (part) part->transform().setLocalPosition({x, part->transform().localPosition().y, 0});
}

}  // namespace

// --- Items

void MyTreeItem::describe(ClassOf<MyTreeItem>& c) {
  using Self = MyTreeItem;
  c.name(TREE "MyTreeItem").base<StreamDataBehaviour>().mark(MyPlumeMath::kListItem);
  c.OPEN(bg).OPEN(selectedImg).OPEN(text);
  FOR_SCRIPTS(treeData, TreeItemRender, OnClickHandler, selected, setSelected);
}

void MyTreeItem::SetData(TreeNode node) {
  treeData = std::move(node);
  if (text && treeData) text->setText(treeData->name);
  TreeItemRender();
}

void MyTreeItem::TreeItemRender() {
  const float x = treeData ? treeData->offset * float(treeData->level) : 0;
  // Without a node or an indent the parts stay where they are.
  if (x == 0) return;
  moveTo(bg.get(), x);
  moveTo(selectedImg.get(), x);
  // The text starts 10 to the right of the background: offset 20 at level 2 puts the background at
  // 40 and the text at 50.
  moveTo(text.get(), x + 10);
}

void MyTreeItem::setSelected(bool value) {
  _selected = value;
  show(selectedImg, value);
  show(bg, !value);
}

void TestTreeItem::describe(ClassOf<TestTreeItem>& c) {
  c.name(TREE "TestTreeItem").base<MyTreeItem>().open("bgex", &TestTreeItem::bgex);
}

void TestTreeItem::TreeItemRender() {
  MyTreeItem::TreeItemRender();
  // After the base call, which has just moved bg; bgex takes over its x.
  if (bg) moveTo(bgex.get(), bg->transform().localPosition().x);
}

// --- Titles

void MyTreeTitleItem::describe(ClassOf<MyTreeTitleItem>& c) {
  using Self = MyTreeTitleItem;
  c.name(TREE "MyTreeTitleItem").base<StreamDataBehaviour>().mark(MyPlumeMath::kListItem);
  c.OPEN(iconopen).OPEN(iconclose).OPEN(bg).OPEN(openBg).OPEN(text);
  c.OPEN(changeTextColor).OPEN(openColor).OPEN(closeColor).OPEN(hasChild);
  FOR_SCRIPTS(treeData, SetTextColor, OnClickHandler);
}

void MyTreeTitleItem::SetData(TreeNode node, const std::string& selectId, const std::string& selectParentId,
                              bool withChild) {
  treeData = std::move(node);
  hasChild = withChild;
  if (!treeData) return;
  // A title counts as selected also when the selection is one of its children.
  isEqual = treeData->id == selectId || treeData->id == selectParentId;
  if (text) text->setText(treeData->name);
  // The icons are named for what a click would do: iconopen shows while the node is closed.
  show(iconopen, hasChild && !treeData->expand);
  show(iconclose, hasChild && treeData->expand);
  // A title without children ignores expand and looks open only when selected.
  const bool looksOpen = hasChild ? isHighlighted() : isEqual;
  show(openBg, looksOpen);
  show(bg, !looksOpen);
  SetTextColor();
}

// Needs a node; both callers have checked for one.
bool MyTreeTitleItem::isHighlighted() const { return treeData->expand || (isEqual && !treeData->ignoreSelectForBg); }

void MyTreeTitleItem::SetTextColor() {
  // Scripts can call this before SetData() has given a node.
  if (!text || !treeData) return;
  if (changeTextColor)
    text->setColor(treeData->expand ? openColor : closeColor);
  else
    text->setColor(isHighlighted() ? kHighlighted : kPlain);
}

}  // namespace client
