/*
 * Reads and writes the tree node by node, each followed by its children, and can log entities that
 * are named more than once.
 */
#include "scene/blocks/QuadTreeDataBlock.h"

#include <set>

#include "core/LDebug.h"
#include "scene/blocks/BlockIO.h"
#include "scene/blocks/SceneDBType3D.h"
#include "scene/streaming/Old_QuadTree.h"

namespace client {

void QuadTreeNode::Layout(BlockIO& io, int32_t depth) {
  // The root is depth 0, so 64 levels pass and the next throws before a damaged file can exhaust
  // the stack.
  BlockIO::Require(depth < kMaxDepth, "the tree is too deep");
  io(m_level, m_minNode);
  io.list(m_indecies);
  io.box(m_center, m_extends);
  io.list(m_childs, 37, [&](QuadTreeNode& child) { child.Layout(io, depth + 1); });
}

QuadTreeDataBlock::QuadTreeDataBlock()
    : SceneDataBlock(SceneDBType3D::s_QuadTree, "四叉树划分数据", {.first = 1, .last = 2, .old = 1}) {}

void QuadTreeDataBlock::Layout(BlockIO& io, int32_t version) {
  if (version >= 2) return m_root.Layout(io, 0);
  LDebug::Error("读取了过旧版本的场景数据, 请重新导出当前地图");
  // m_root gets nothing from this old form and stays as it was.
  Old_QuadTree::LoadQuadTree(io.stream());
}

void QuadTreeDataBlock::_SelfTest() const {
  std::set<int32_t> seen;
  m_root.Each([&](const QuadTreeNode& node) {
    for (const int32_t index : node.m_indecies)
      if (!seen.insert(index).second) LDebug::Error(index, "已经存在");
  });
}

}  // namespace client
