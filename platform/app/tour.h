// Tour: plays the player's part from a text file, a command a line; `#` in front begins a comment.
//
//   wait TEXT                  until a logged line holds TEXT; lines count from the one that the last wait met
//   frames N                   lets N frames pass
//   tap PLACE                  a short touch
//   drag PLACE PLACE [N]       touches, moves for N frames (10) and lets go
//   down F PLACE               finger F (0 to 9) touches ...
//   move F PLACE [N]           ... moves for N frames; with `&` at the end the next line begins at once
//   up F                       ... and lets go
//   mouse PLACE | wheel N      the mouse, where it is no finger; its buttons are the keys Mouse0 ...
//   key NAME                   a stroke of a key of key.h; `hold NAME` and `release NAME` are its halves
//   type TEXT                  typed text
//   size WxH                   the window gets this size
//   shot FILE                  saves the picture as PNG, in the tour's folder for pictures
//   pixel PLACE [not] RRGGBB [N] [within R]
//                              the picture has this colour there, give or take N (24) in each part; or at least
//                              somewhere up to R pixels away
//   always PLACE [not] RRGGBB [N] [within R]
//                              the same in every frame from this one on, until a line has nothing behind `always`
//   objects [N]                counts the living objects; no class may have N more than at the last count
//   heap [PERCENT]             tells the heap's size, which may be so much above the last; not with the sanitizers
//   lowmemory                  the system says that memory runs short
//   shake N                    N frames of random input, half of it at named places
//   time N                     lets N frames pass and tells where the main thread's time went
//   hitches [MS]               from here on tells each frame that costs the main thread more than so many
//                              milliseconds, and where they went; without MS it ends that, and fails if there were any
//   tolerate                   errors that are logged from here on don't fail the tour
//   hurry SECONDS [N]          for long tours: waits may last so long, don't slow the frames down and end at an
//                              error; no sound is kept, and only every Nth frame (1) is drawn, beside those that
//                              `shot` and `pixel` look at
//   hear LEFT RIGHT [N]        the last 0.2 seconds were so loud, in percent, give or take N (2); only with --sound
//   waitexit                   until the program ends by itself
//
// A PLACE is two shares of the picture from its top left, `0.5 0.5`, or a name. The program gives names by logging
// "place NAME X Y", with pixels from the bottom left, and takes them back by "place NAME gone".
//
// The variable SEED (1) sets the random input and the game's random numbers. How many frames a load takes still differs
// from run to run, so a pixel needs `within` where grass sways, sparks fly or a figure breathes.
//
// The tour fails, with the line's number, when a line can't be read, a wait isn't met in time or a pixel or a level is
// wrong. It also fails when an error was logged that it did not wait for; then no wait lasts more than ten seconds.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/app/frame_times.h"
#include "platform/app/random_player.h"
#include "platform/base/log.h"
#include "platform/base/math.h"

namespace platform {

class Tour {
 public:
  // `name` is for messages. A wait lasts `patience` seconds of real time at most.
  Tour(std::string name, const std::string& text, std::string pictures = "", double patience = 120);
  ~Tour();
  Tour(const Tour&) = delete;

  // Between two frames: goes on as far as it can.
  void advance();
  // Whether it waits for something to be logged.
  bool waiting() const { return waitingSince_ >= 0; }
  bool hurries() const { return hurries_; }
  bool over() const { return !failure_.empty() || (next_ == lines_.size() && rest_ == 0 && moves_.empty()); }
  // Empty when it reached its end and all was well.
  std::string failure() const;

  // What `objects` counts beside the engine's own, by name. The program fills it.
  using Counts = std::map<std::string, int>;
  static inline std::function<Counts()> programsCounts;

 private:
  class Words;
  struct Logged {
    std::string text;
    bool isError;
  };
  struct Move {
    int finger;
    Vec2 to;
    int frames;
    bool lift;
  };

  void hear(const std::string& text, LogKind kind);
  bool run(Words& words);  // false: the same line again after the next frame
  bool wait(const std::string& text);
  // False; throws when its patience is over.
  bool goOnWaiting(const std::string& complaint);
  void touch(int finger, Vec2 at);
  void move(Move how, bool meanwhile = false);
  void moveFingers();
  void checkPixel(Words& words);
  void checkAlways();
  void countObjects(int tooMany);
  void weighHeap(int percent);
  bool shake(int frames);
  bool time(int frames);
  void watchFrames(double most);
  static void checkSound(Words& words);
  Vec2 place(Words& words) const;

  const std::string name_, pictures_;
  double patience_;
  bool hurries_ = false, tolerates_ = false;
  int drawnEvery_ = 1;                        // frames
  bool drawn_ = true, wantsPicture_ = false;  // the last frame, the next one
  std::vector<std::string> lines_;
  size_t next_ = 0;
  int rest_ = 0;  // frames before the next line
  double waitingSince_ = -1;
  std::string failure_;
  Counts objects_;    // the last count, by class
  int64_t heap_ = 0;  // its last size
  std::optional<RandomPlayer> shaker_;
  std::optional<LongFrames> longFrames_;
  int played_ = 0;      // frames of the present line
  std::string always_;  // what each frame's picture must have

  std::deque<Logged> unread_;
  std::optional<std::string> error_;  // the first that no wait has met
  std::map<std::string, Vec2> places_;
  std::map<int, Vec2> fingers_;
  std::vector<Move> moves_;
  const LogEvent::Handler listener_;
};

}  // namespace platform
