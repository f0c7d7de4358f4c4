// ShieldPolicy: keeps crowds affordable. It counts the displays that would be seen in the main world, and shields those
// beyond the quality's limit: they live on unseen until there is room. The player's own and important ones are never
// shielded, nor is who carries them.
//
// Displays tell it when they come to count and when they cease to. While ObjectSingleton::s_bUseShieldStrategy is off it
// leaves all as they are, and doesn't count.
#pragma once

#include <bitset>
#include <cstdint>
#include <vector>

namespace client {

class DisplayObjectVx;

class ShieldPolicy {
 public:
  static constexpr float cUnShieldTime = 3000;  // milliseconds after a deletion in which none comes back

  ShieldPolicy();

  // It comes to count, or else is only looked at again.
  void CheckShield(uint32_t uHandle, DisplayObjectVx& display, bool bAddToStrategy);
  // It ceases to count and stays as it is, or else goes on counting but must be seen.
  void CheckUnShield(uint32_t uHandle, DisplayObjectVx& display, bool bRemoveFromStrategy);
  // Shows that one; only for those who have switched ObjectSingleton::s_bAutoUnshield off.
  void ForceUnShield(DisplayObjectVx* display);
  // Shows as many as there is room for; soon after a deletion that waits.
  void AutoUnShieldDisplay();

  int32_t ShieldStrategyCount() const { return int32_t(m_counted.count()); }
  int32_t ShieldCount() const { return int32_t(m_setShieldDisHandle.size()); }

  // --- For the manager

  void OnDisplayDeleted(uint32_t uHandle);
  // A script has shielded it, or shown it whether there is room or not.
  void OnSetShield(uint32_t uHandle);
  // Each frame.
  void Update();
  void ClearAllShield();
  // Hides or shows a display as its category allows, and counts it there; false when it is hidden. Once a frame.
  static bool CheckMaskDisplay(DisplayObjectVx& dis);

 private:
  // It is, and will have missed what it is told.
  bool isOff();
  void countAnew();
  void leave(uint32_t uHandle);
  void show(uint32_t uHandle);
  bool hasRoomFor(uint32_t uHandle) const;

  std::bitset<2048> m_counted;
  std::vector<uint32_t> m_setShieldDisHandle;  // who has waited longest first
  int32_t m_limit = INT32_MAX;                 // in the last frame
  bool m_missed = false;                       // some have come or gone while it was off
  float mDelDisplayTimeStamp;
  bool mbToUnShield = false;
};

}  // namespace client
