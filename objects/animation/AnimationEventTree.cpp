/*
 * Builds event trees from a stream and answers, for a figure at some leaf, where a request or an
 * ended event leads. A tree has one root per state; each leaf knows its parent and finds its
 * children by event id. Leaves hold ids and replacement animations, while levels, protection and
 * end rules are looked up in the shared event table at each call, so newly loaded events also
 * change how existing trees behave.
 */
#include "objects/animation/AnimationEventTree.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/streams/KerrowStream.h"
#include "objects/animation/AEvent.h"
#include "platform/base/number.h"

namespace client {
namespace {

constexpr uint32_t kSmallestLeaf = 8;
constexpr float kRepeats = 999998;  // an event that lives longer has an animation that repeats

}  // namespace

// A leaf

const AnimationEventLeaf* AnimationEventLeaf::child(int32_t eventId) const {
  const auto found = m_childs.find(eventId);
  return found == m_childs.end() ? nullptr : found->second.get();
}

bool AnimationEventLeaf::Holds(int32_t eventId) const {
  return m_nNodeID == eventId ||
         std::ranges::any_of(m_childs, [&](const auto& one) { return one.second->Holds(eventId); });
}

const AnimationEventNode& AnimationEventLeaf::node() const {
  // Static, because callers keep a reference to it or to its empty animation list.
  static const AnimationEventNode plain;
  const AnimationEventNode* node = AnimationEventNode::Find(m_nNodeID);
  return node ? *node : plain;
}

const std::vector<int32_t>& AnimationEventLeaf::GetAnim() const {
  return m_reflectionClipID.empty() ? node().m_uAnimationID : m_reflectionClipID;
}

const AnimationEventLeaf* AnimationEventLeaf::GetCurRootNode(const AnimationEventTree& tree, int32_t state) {
  const AnimationEventLeaf* root = tree.root(state);
  if (!root) LDebug::Error(tree.m_strName + "没有对应的动画状态" + toText(state), "请检查！");
  return root;
}

AnimationEventLeaf::Step AnimationEventLeaf::GetAnimation(const AnimationEventTree& tree, int32_t state, float time,
                                                          float life, int32_t newEvent) const {
  const AnimationEventNode* wanted = AnimationEventNode::Find(newEvent);
  if (!wanted) {
    LDebug::Error("无效的动画事件", newEvent);
    return {};
  }
  const bool release = AEvent::IsReleasetionEvent(m_nNodeID, newEvent);
  // An event of life 2 with a protected part of 0.6 is protected until 1.2. For one that repeats,
  // that limit would lie hundreds of thousands of seconds away, so a change from or to a skill
  // skips it.
  const bool isProtected = IsProtected(time, life) && !(release && life > kRepeats);

  // Stands before the protection tests, so an event that replays can restart at any time.
  if (newEvent == m_nNodeID && wanted->m_sameBreak == AnimationEventNode::kReplay) return {this, true};
  if (release && isProtected) return {};
  if (newEvent == m_nNodeID && wanted->m_sameBreak == AnimationEventNode::kKeep) return {this};
  // Skill phases side by side under one parent follow each other whatever their levels; without
  // such a sibling the levels decide.
  if (const AnimationEventLeaf* sibling = release && m_parent ? m_parent->child(newEvent) : nullptr) return {sibling};

  // Equal levels pass: a level 2 request interrupts 2 and 1, but not 3.
  if (wanted->m_uBreakLevel < node().m_uBreakLevel) return {};
  // Looks only right below the state's root; an event that isn't there gives an empty step, a
  // refusal.
  if (wanted->m_uBreakLevel != 0)
    if (const AnimationEventLeaf* root = GetCurRootNode(tree, state)) return {root->child(newEvent)};
  if (isProtected) return {};
  const AnimationEventLeaf* next = child(newEvent);
  // An event that isn't a child leads back to the parent instead of being refused; for a root node
  // that is the leaf itself, without a replay.
  return {next ? next : GetParentNode()};
}

AnimationEventLeaf::Step AnimationEventLeaf::GetEndReturnNode(const AnimationEventTree& tree, int32_t state) const {
  const int32_t leadsTo = node().m_endReturn;
  if (leadsTo == AnimationEventNode::kToRoot) return {.leaf = GetCurRootNode(tree, state), .toRoot = true};
  return {leadsTo == AnimationEventNode::kToParent ? GetParentNode() : nullptr};
}

std::unique_ptr<AnimationEventLeaf> AnimationEventLeaf::Clone() const {
  auto copy = std::make_unique<AnimationEventLeaf>();
  copy->m_nNodeID = m_nNodeID;
  copy->m_reflectionClipID = m_reflectionClipID;
  copy->m_parent = m_parent;
  copy->m_root = m_root;
  // Each child is cloned with the old parent and then tied to the copy. The topmost copy keeps the
  // original's parent until the caller changes it.
  for (const auto& [id, leaf] : m_childs) (copy->m_childs[id] = leaf->Clone())->m_parent = copy.get();
  return copy;
}

void AnimationEventLeaf::LoadLeaf(KerrowStream& stream, int32_t version, int32_t depth) {
  // Bounds the recursion: a root has depth 0, and leaves down to depth 64 are accepted.
  if (depth > kMaxDepth) throw BadData("an event tree is too deep");
  m_nNodeID = stream.ReadInt();
  if (!AnimationEventNode::IsEventId(m_nNodeID)) throw BadData("无效的动画事件" + toText(m_nNodeID));
  // A clip of 0 leaves the list empty, and GetAnim then falls back on the event's own animations.
  if (const int32_t clip = version >= 1 ? stream.ReadInt() : 0)
    m_reflectionClipID = AnimationEventNode::ReadAnimations(stream, clip);
  if (version == 3) stream.ReadInt();

  for (int32_t left = stream.ReadCount(kSmallestLeaf); left > 0; --left) {
    auto leaf = std::make_unique<AnimationEventLeaf>();
    leaf->m_parent = this;
    // Set before the call below, which hands it on to the leaf's own children.
    leaf->m_root = m_root;
    leaf->LoadLeaf(stream, version, depth + 1);
    const int32_t id = leaf->m_nNodeID;
    // A second child with the same event replaces the first.
    m_childs[id] = std::move(leaf);
  }
}

// A tree

void AnimationEventTree::loadHead(KerrowStream& stream) {
  m_uID = stream.ReadInt();
  if (m_uID < 0) throw BadData("动画树id不能传负数");
  // The number becomes an index when the trees are collected, so this limit also bounds the size
  // of that table.
  if (m_uID >= kMaxTrees) throw BadData("no event tree can have the number " + toText(m_uID));
  m_strName = stream.ReadString();
}

void AnimationEventTree::loadRoot(KerrowStream& stream, int32_t version, std::string stateName) {
  m_stateNames.push_back(std::move(stateName));
  // The root lives on the heap, so the parent pointers of its children stay valid when the vector
  // grows.
  AnimationEventLeaf& root = *m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>());
  root.m_root = this;
  root.LoadLeaf(stream, version);
}

void AnimationEventTree::LoadTree(KerrowStream& stream, int32_t version, const std::vector<std::string>& stateNames) {
  loadHead(stream);
  // The position of a name is the number of its state, by which root() finds it.
  for (const std::string& name : stateNames) loadRoot(stream, version, name);
}

void AnimationEventTree::LoadTreeV2(KerrowStream& stream) {
  loadHead(stream);
  for (int32_t left = stream.ReadCount(kSmallestLeaf); left > 0; --left) loadRoot(stream, 2, stream.ReadString());
}

}  // namespace client
