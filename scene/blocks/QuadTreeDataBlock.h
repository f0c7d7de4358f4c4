// QuadTreeDataBlock: a tree of boxes whose leaves name the near entities in them. See SceneQuadTreeCuller.
#pragma once

#include "scene/blocks/SceneDataBlock.h"

namespace client {

struct QuadTreeNode {
  static constexpr int32_t kMaxDepth = 64;

  int32_t m_level = 0;
  bool m_minNode = false;            // a leaf: its entities count. Of other nodes the children do.
  std::vector<uint16_t> m_indecies;  // places in the list of near entities
  Vec3 m_center, m_extends;
  std::vector<QuadTreeNode> m_childs;

  // Calls it for this node, then for all below it.
  template <class Visit>
  void Each(const Visit& visit) const {
    visit(*this);
    for (const QuadTreeNode& child : m_childs) child.Each(visit);
  }
  void Layout(BlockIO& io, int32_t depth);
};

class QuadTreeDataBlock final : public SceneDataBlock {
 public:
  QuadTreeDataBlock();
  QuadTreeNode m_root;

  // Logs every entity that stands in the tree once more.
  void _SelfTest() const;

 protected:
  void Layout(BlockIO& io, int32_t version) override;
};

}  // namespace client
