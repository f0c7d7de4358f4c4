// AnimationEventNode: an event that figures can be told, like "run" or "attack": the animations that it plays, what may
// interrupt it, and what follows it. All trees share one table of them.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace client {

class KerrowStream;

class AnimationEventNode {
 public:
  static constexpr int32_t kMaxEvents = 128;
  enum EndReturn : int32_t { kToParent, kToRoot, kStay };  // any other number stays, too
  enum SameBreak : int32_t { kReplay, kKeep, kLikeOthers };

  std::string m_strName;
  int32_t m_AnimEventID = 0;
  std::vector<int32_t> m_uAnimationID;  // played one after the other
  int32_t m_uBreakLevel = 1;            // it interrupts events of this level and lower ones
  float m_fProtectedTime = 0.6f;        // the part of its life in which skills and events of level 0 must wait
  int32_t m_endReturn = kToRoot;        // where the figure goes when it is over
  int32_t m_sameBreak = kReplay;        // what a request for it does while it plays
  int32_t m_nGroup = 0;                 // see AnimationEventGroup
  int32_t m_uConcomitantID = 0;
  float m_fLife = 2, m_fAnimationFade = 0.2f;  // only stored

  // By event; those that don't exist are empty.
  static inline std::array<std::shared_ptr<AnimationEventNode>, kMaxEvents> s_AllAnimationNodes;
  static bool IsEventId(int32_t id) { return id >= 0 && id < kMaxEvents; }
  // None for any number that is no event.
  static const AnimationEventNode* Find(int32_t id) { return IsEventId(id) ? s_AllAnimationNodes[id].get() : nullptr; }
  // Takes the place of the event of the same number.
  static void AddExrAnimationNode(std::shared_ptr<AnimationEventNode> node);
  // The seconds that each animation of that event plays at least.
  static void SetMinAnimationTime(int32_t id, float fTime);

  // As a file of that version holds it; written in the newest.
  void LoadNode(KerrowStream& stream, int32_t version);
  void SaveNode(KerrowStream& stream) const;
  // The list behind the number `first`: that one animation, or, after a negative number, a count and as many.
  static std::vector<int32_t> ReadAnimations(KerrowStream& stream, int32_t first);
  static void WriteAnimations(KerrowStream& stream, const std::vector<int32_t>& animations);
};

}  // namespace client
