// Figures that are told events, by a tree of a few.
#pragma once

#include "objects/animation/AEvent.h"
#include "objects/animation/AnimationEventTree.h"
#include "objects/animation/ConcomitantEffectData.h"
#include "tests/objects/displays/display_world.h"

namespace client {

// Gives displays a small tree of events and writes down what the events report. The constructor
// registers the nodes, which say what an event plays and how strong it is, and then builds a tree
// with a root for each of two states. figure() supplies a display with its clips loaded, tell()
// sends it an event whose callbacks write into heard, and doing() shows what it is at. The nodes
// and trees are static and shared by all the figures.
class EventWorld : public DisplayWorld {
 protected:
  using Node = AnimationEventNode;
  enum : int32_t { kIdle = 1, kWalk, kSwing, kCombo, kHurt, kDie, kSkill = 10, kUnknown = 50 };

  // In state 1 it idles by running.
  EventWorld() {
    // With kKeep a repeated walk goes on where it was, while swing, which lacks it, starts again.
    // The last number is the level: hurt with 3 breaks into swing with 2, but walk with 1 doesn't.
    add(kIdle, {kStand}, 1).m_sameBreak = Node::kKeep;
    add(kWalk, {kRun}, 1).m_sameBreak = Node::kKeep;
    add(kSwing, {kStrike}, 2);
    add(kCombo, {kStrike, kFall}, 2);
    add(kHurt, {kStrike}, 3);
    add(kDie, {kFall}, 9).m_endReturn = Node::kStay;
    add(kSkill, {kStrike}, 3).m_sameBreak = Node::kKeep;

    const auto tree = std::make_shared<AnimationEventTree>();
    for (int state = 0; state < 2; ++state) {
      AnimationEventLeaf& root = *tree->m_allStateRoot.emplace_back(std::make_unique<AnimationEventLeaf>());
      root.m_nNodeID = kIdle;
      // Both roots are the idle event, whose node says stand. In state 1 the leaf's own clip takes
      // precedence.
      if (state == 1) root.m_reflectionClipID = {kRun};
      for (const int32_t event : {kWalk, kSwing, kCombo, kHurt, kDie, kSkill}) {
        AnimationEventLeaf& leaf = *(root.m_childs[event] = std::make_unique<AnimationEventLeaf>());
        leaf.m_nNodeID = event;
        leaf.m_parent = &root;
      }
    }
    // A tree's place in this list is its number. Place 0 is empty, so the rows with tree 1 get
    // this one, and a tree that a test adds becomes 2.
    AnimationEventTree::s_AllAnimationEventTree = {nullptr, tree};
  }
  // The callbacks hold this object and write to heard, which is destroyed before the base and its
  // displays. Resetting the events here lets the interruptions arrive while the string still
  // exists.
  ~EventWorld() override {
    objects.displays().Each([&](DisplayObjectVx& display) { display.animation().ReSetEvent(0); });  // while it can hear
    AEvent::s_AllEventHandle.clear();
    ConcomitantResource::Clear();
  }

  // The node is registered before it is returned, so the caller's changes apply to the registered
  // one.
  static Node& add(int32_t id, std::vector<int32_t> animations, int32_t level) {
    const auto node = std::make_shared<Node>();
    node->m_AnimEventID = id;
    node->m_uAnimationID = std::move(animations);
    node->m_uBreakLevel = level;
    Node::AddExrAnimationNode(node);
    return *node;
  }

  // With all its clips, so that frames can be counted.
  DisplayObjectVx& figure(int32_t row = kWithTree) {
    DisplayObjectVx& display = make(row);
    for (const int32_t clip : {kStand, kRun, kStrike, kFall})
      EXPECT_TRUE(runUntil([&] { return display.GetAnimationObject()->QuestAnimationByAnimID(clip); }));
    run(3);
    return display;
  }
  // Each report is a word, the number passed to the callback and a space: a finished combo gives
  // "end4 ".
  void tell(DisplayObjectVx& display, int32_t event, float holdAt = 0) {
    display.animation().PassEvent(
        UseEventData::Take({._nEvent = event,
                            ._fEndTime = holdAt,
                            ._onAnimEnd = [this](const Value&, int32_t id) { heard += "end" + toText(id) + " "; },
                            ._onInterrupt = [this](const Value&, int32_t id) { heard += "cut" + toText(id) + " "; },
                            ._exrn = event}));
  }
  // The event and the animation.
  static std::pair<int32_t, int32_t> doing(DisplayObjectVx& display) {
    // Needs a display that has an event; without a tree there is no leaf to look at.
    return {display.animation().GetCurAniEventLeaf()->m_nNodeID, display.animation().GetCurAnim()};
  }
  // Stands in for a pair in braces, which the comma would split into two arguments of the macro.
  static std::pair<int32_t, int32_t> is(int32_t event, int32_t animation) { return {event, animation}; }

  std::string heard;
};

}  // namespace client
