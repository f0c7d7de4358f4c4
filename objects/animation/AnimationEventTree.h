// AnimationEventTree: which events a kind of figure knows, and which may follow which. It has a root for each state of
// the game, like "on foot" or "mounted"; a figure is at one leaf at a time (see VrnAnimationEvent).
#pragma once

#include <map>

#include "objects/animation/AnimationEventNode.h"

namespace client {

class AnimationEventTree;

class AnimationEventLeaf {
 public:
  int32_t m_nNodeID = 0;                    // its event
  std::vector<int32_t> m_reflectionClipID;  // in place of the event's animations
  AnimationEventLeaf* m_parent = nullptr;
  AnimationEventTree* m_root = nullptr;
  std::map<int32_t, std::unique_ptr<AnimationEventLeaf>> m_childs;  // by event

  AnimationEventLeaf* child(int32_t eventId) const;
  // Its event; a plain one without animations when the table lacks it.
  const AnimationEventNode& node() const;
  const std::vector<int32_t>& GetAnim() const;
  int32_t GetConcomitantID() const { return node().m_uConcomitantID; }
  // It never ends: it is a root, or lies right below one of event 0.
  bool IsRootNode() const { return !m_parent || m_parent->m_nNodeID == 0; }
  // Itself for those.
  AnimationEventLeaf* GetParentNode() { return IsRootNode() ? this : m_parent; }
  bool IsProtected(float time, float life) const { return time < node().m_fProtectedTime * life; }
  // None, and logged, for a state that the tree lacks.
  static AnimationEventLeaf* GetCurRootNode(const AnimationEventTree& tree, int32_t state);

  // Where a request for that event leads after `time` of this one's `life`; none when it is refused. When it leads to
  // this leaf, m_replay tells whether that starts again.
  AnimationEventLeaf* GetAnimation(const AnimationEventTree& tree, int32_t state, float time, float life,
                                   int32_t newEvent);
  bool m_replay = false;
  // Where the end of that event leads; none when the figure stays here.
  AnimationEventLeaf* GetEndReturnNode(const AnimationEventTree& tree, int32_t eventId, int32_t state);
  // The last end led to the root.
  bool IsEndReturnRoot() const { return m_bIsRoot; }

  std::unique_ptr<AnimationEventLeaf> Clone() const;
  static constexpr int32_t kMaxDepth = 64;
  // Throws BadData for what is damaged.
  void LoadLeaf(KerrowStream& stream, int32_t version, int32_t depth = 0);

 private:
  bool m_bIsRoot = false;
};

class AnimationEventTree {
 public:
  static constexpr int32_t kMaxTrees = 65536;

  int32_t m_uID = 0;
  std::string m_strName;
  std::vector<std::unique_ptr<AnimationEventLeaf>> m_allStateRoot;
  std::vector<std::string> m_stateNames;
  // None for a state that it lacks.
  AnimationEventLeaf* root(int32_t state) const {
    return size_t(state) < m_allStateRoot.size() ? m_allStateRoot[size_t(state)].get() : nullptr;
  }

  // By their numbers, with gaps. A figure keeps its tree when the file is read again.
  static inline std::vector<std::shared_ptr<AnimationEventTree>> s_AllAnimationEventTree;
  static std::shared_ptr<AnimationEventTree> Find(int32_t id) {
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
