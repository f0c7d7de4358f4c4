// Doors for tests: at rest they stand; they open by running, and from the other side by attacking.
#pragma once

#include "objects/animation/AnimationEventResouce.h"
#include "objects/animation/AnimationEventTree.h"
#include "tests/scene/scene_world.h"

namespace client {

struct DoorTree {
  static constexpr int32_t kRest = 1, kOpen = 20, kOpenOutwards = 21;

  DoorTree() {
    const auto tree = std::make_shared<AnimationEventTree>();
    AnimationEventLeaf& root = *tree->m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>());
    for (const auto& [event, clip] : {std::pair(kRest, 1), {kOpen, 2}, {kOpenOutwards, 3}}) {
      const auto node = std::make_shared<AnimationEventNode>();
      node->m_AnimEventID = event;
      node->m_uAnimationID = {clip};
      node->m_fLife = 100;
      AnimationEventNode::AddExrAnimationNode(node);
      AnimationEventLeaf& leaf =
          event == kRest ? root : *(root.m_childs[event] = std::make_unique<AnimationEventLeaf>());
      leaf.m_nNodeID = event;
      leaf.m_parent = event == kRest ? nullptr : &root;
      leaf.m_root = tree.get();
    }
    AnimationEventTree::s_AllAnimationEventTree = {nullptr, tree};
  }
  ~DoorTree() { AnimationEventResouce::Clear(); }

  // For whoever enters that entity's area.
  static EventTriggerEvent event() {
    return {.m_in_tree = 1, .m_in_event = kOpen, .m_out_tree = 1, .m_b_two_dir = true, .m_in_event2 = kOpenOutwards};
  }
};

}  // namespace client
