// What the environment changes by: a Blend tells how far a change is, and a Fading value goes along with it.
#pragma once

#include <optional>

namespace client {

class Blend {
 public:
  // At that time of the engine's clock.
  void Start(float time, float seconds) { m_running = true, m_fStartTime = time, m_fChangeTime = seconds; }
  // 0 to 1, the 1 once; none while no change runs.
  std::optional<float> Update(float time) {
    if (!m_running) return std::nullopt;
    m_running = time - m_fStartTime < m_fChangeTime;
    return m_running ? (time - m_fStartTime) / m_fChangeTime : 1;
  }
  void Stop() { m_running = false; }

 private:
  bool m_running = false;
  float m_fStartTime = 0, m_fChangeTime = 0;
};

template <class T>
struct Fading {
  T now{}, from = now, to = now;

  void FadeTo(T goal) { from = now, to = goal; }
  T Step(float progress) { return now = from + (to - from) * progress; }
};

}  // namespace client
