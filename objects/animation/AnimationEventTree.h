// AnimationEventTree: which events a kind of figure knows, and which may follow which. It has a root for each state of
// the game, like "on foot" or "mounted"; a figure is at one leaf at a time (see VrnAnimationEvent).
// Figures share the trees and change nothing in them.
#pragma once

#include <map>

#include "objects/animation/AnimationEventNode.h"

namespace client {

class AnimationEventTree;

class AnimationEventLeaf {
 public:
  // Where a request or an end leads.
  struct Step {
    const AnimationEventLeaf* leaf = nullptr;  // none: the request is refused, the figure stays
    bool replays = false;                      // the same leaf starts again
    bool toRoot = false;                       // the event is over and its figure goes back to the state's root
  };

  int32_t m_nNodeID = 0;                    // its event
  std::vector<int32_t> m_reflectionClipID;  // in place of the event's animations
  const AnimationEventLeaf* m_parent = nullptr;
  const AnimationEventTree* m_root = nullptr;
  std::map<int32_t, std::unique_ptr<AnimationEventLeaf>> m_childs;  // by event

  const AnimationEventLeaf* child(int32_t eventId) const;
  // Whether it or a leaf below it is that event.
  bool Holds(int32_t eventId) const;
  // Its event; a plain one without animations when the table lacks it.
  const AnimationEventNode& node() const;
  const std::vector<int32_t>& GetAnim() const;
  int32_t GetConcomitantID() const { return node().m_uConcomitantID; }
  // It never ends: it is a root, or lies right below one of event 0.
  bool IsRootNode() const { return !m_parent || m_parent->m_nNodeID == 0; }
  // Itself for those.
  const AnimationEventLeaf* GetParentNode() const { return IsRootNode() ? this : m_parent; }
  bool IsProtected(float time, float life) const { return time < node().m_fProtectedTime * life; }
  // None, and logged, for a state that the tree lacks.
  static const AnimationEventLeaf* GetCurRootNode(const AnimationEventTree& tree, int32_t state);

  // For a request for that event after `time` of this one's `life`.
  Step GetAnimation(const AnimationEventTree& tree, int32_t state, float time, float life, int32_t newEvent) const;
  // For the end of this leaf's event.
  Step GetEndReturnNode(const AnimationEventTree& tree, int32_t state) const;

  std::unique_ptr<AnimationEventLeaf> Clone() const;
  static constexpr int32_t kMaxDepth = 64;
  // Throws BadData for what is damaged.
  void LoadLeaf(KerrowStream& stream, int32_t version, int32_t depth = 0);
};

class AnimationEventTree {
 public:
  static constexpr int32_t kMaxTrees = 65536;

  int32_t m_uID = 0;
  std::string m_strName;
  std::vector<std::unique_ptr<AnimationEventLeaf>> m_allStateRoot;
  std::vector<std::string> m_stateNames;
  // None for a state that it lacks.
  const AnimationEventLeaf* root(int32_t state) const {
    return size_t(state) < m_allStateRoot.size() ? m_allStateRoot[size_t(state)].get() : nullptr;
  }

  // By their numbers, with gaps. A figure keeps its tree when the file is read again.
  static inline std::vector<std::shared_ptr<const AnimationEventTree>> s_AllAnimationEventTree;
  static std::shared_ptr<const AnimationEventTree> Find(int32_t id) {
    return size_t(id) < s_AllAnimationEventTree.size() ? s_AllAnimationEventTree[size_t(id)] : nullptr;
  }

  // With the states of the whole file; in version 2 each tree has its own. Both throw BadData for what is damaged.
  void LoadTree(KerrowStream& stream, int32_t version, const std::vector<std::string>& stateNames);
  void LoadTreeV2(KerrowStream& stream);

 private:
  void loadHead(KerrowStream& stream);
  void loadRoot(KerrowStream& stream, int32_t version, std::string stateName);
};

}  // namespace client
