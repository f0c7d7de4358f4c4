// RandomPlayer: taps, drags with several fingers, presses keys, types, resizes the window and goes away for a moment,
// all without sense. The same seed and aims give the same input. Tours shake the program with it.
#pragma once

#include <vector>

#include "platform/app/key.h"
#include "platform/base/random.h"

namespace platform {

class RandomPlayer {
 public:
  // The window's size at this moment is the largest that it will give it.
  explicit RandomPlayer(uint64_t seed);

  // Feeds one frame's input. Half of its touches begin or end on one of the aims, which are places on the screen.
  void play(const std::vector<Vec2>& aims);
  // Lets go of everything, comes back and gives the window its size again.
  void finish();

 private:
  struct Finger {
    int64_t id;
    Vec2 at, to;
    int frames;
  };
  struct HeldKey {
    Key key;
    int frames;
  };

  int below(int count) { return int(random_.next() % uint32_t(count)); }
  bool onceIn(int times) { return below(times) == 0; }
  Vec2 aim(const std::vector<Vec2>& aims) { return aims[size_t(below(int(aims.size())))]; }
  void rest(const std::vector<Vec2>& aims);
  Vec2 place(const std::vector<Vec2>& aims);
  void touch(Vec2 at, Vec2 to, int frames);
  void press();
  void hold(Key key, int frames);
  void type();
  void goAway();
  void letGo();
  void comeBack();
  void goOn();

  RandomSequence random_;
  const int width_, height_;
  std::vector<Finger> fingers_;
  std::vector<HeldKey> keys_;
  int64_t lastFinger_ = 0;
  int away_ = 0, resting_ = 0, busy_ = 0;  // frames
};

}  // namespace platform
