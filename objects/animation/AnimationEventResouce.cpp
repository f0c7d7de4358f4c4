/*
 * Turns the event file into the shared tables of trees, events and fades. The stream holds the
 * trees first, then the events, and from version 3 on the fades. Trees and events are read into
 * locals and published only after the last read, so an exception on the way leaves the tables
 * alone.
 */
#include "objects/animation/AnimationEventResouce.h"

#include <algorithm>

#include "core/streams/KerrowStream.h"
#include "objects/animation/AnimationEventGroup.h"
#include "objects/animation/AnimationEventTree.h"

namespace client {
namespace {

bool s_failed = false;

// By their numbers; a state that the file doesn't name has no name.
std::vector<std::string> readStates(KerrowStream& stream) {
  std::vector<std::string> names(size_t(stream.ReadCount(6)));
  for (size_t i = 0; i < names.size(); ++i) {
    const auto state = size_t(stream.ReadInt());
    std::string name = stream.ReadString();
    // A negative number becomes a huge size_t, so this test drops it too.
    if (state < names.size()) names[state] = std::move(name);
  }
  return names;
}

std::vector<std::shared_ptr<const AnimationEventTree>> readTrees(KerrowStream& stream, int32_t version) {
  // In version 2 the state names stand in front of each root instead.
  const std::vector<std::string> states = version == 2 ? std::vector<std::string>() : readStates(stream);
  std::vector<std::shared_ptr<const AnimationEventTree>> trees;
  for (int32_t left = stream.ReadCount(6); left > 0; --left) {
    const auto tree = std::make_shared<AnimationEventTree>();
    version == 2 ? tree->LoadTreeV2(stream) : tree->LoadTree(stream, version, states);
    // Trees 0 and 3 give a size of 4, with 1 and 2 empty; a repeated number replaces the earlier
    // tree.
    trees.resize(std::max(trees.size(), size_t(tree->m_uID) + 1));
    trees[size_t(tree->m_uID)] = tree;
  }
  return trees;
}

}  // namespace

bool AnimationEventResouce::LoadFromStream(KerrowStream& stream) {
  const int32_t version = std::max(stream.ReadInt(), 0);
  auto trees = readTrees(stream, version);
  std::vector<std::shared_ptr<AnimationEventNode>> nodes;
  for (int32_t left = stream.ReadCount(35); left > 0; --left)
    nodes.emplace_back(std::make_shared<AnimationEventNode>())->LoadNode(stream, version);
  if (stream.Overrun()) throw BadData("the animation events are cut off");
  // It must come before the tables change, as it can still throw.
  if (version >= 3) AnimationEventGroup::LoadStream(stream);

  AnimationEventTree::s_AllAnimationEventTree = std::move(trees);
  // Goes slot by slot: events that this file lacks stay from an earlier load.
  std::ranges::for_each(nodes, AnimationEventNode::AddExrAnimationNode);
  s_failed = false;
  return true;
}

void AnimationEventResouce::Clear() {
  AnimationEventTree::s_AllAnimationEventTree.clear();
  AnimationEventNode::s_AllAnimationNodes = {};
  s_failed = false;
}

bool AnimationEventResouce::HasFailed() { return s_failed; }

void AnimationEventResouce::OnLoadFailed() {
  Resource::OnLoadFailed();
  s_failed = true;
}

bool AnimationEventResouce::_LoadByCustom() {
  m_bLoaded = GetStream() && GetStream()->Length() > 0 && LoadFromStream(*GetStream());
  return m_bLoaded;
}

void AnimationEventResouce::_DestoryRes() {
  // The tables are shared, so only a resource that did load empties them, and only once per load.
  if (std::exchange(m_bLoaded, false)) Clear();
}

}  // namespace client
