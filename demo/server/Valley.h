// Valley: who is about in the demo world. Villagers and wolves make their rounds; wolves can be slain and come back.
// It knows no map: it names where a figure goes, and each client finds the way.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/math.h"

class Valley {
 public:
  struct Figure {
    int32_t id, kind;  // the kind is a row of tables/displayconfig.csv
    std::string name;
    std::vector<platform::Vec2> round;  // it goes to the first of these, and later to the next
    int32_t life = 0;                   // 0 for those that can't be struck
    int32_t rest = 0;                   // seconds until it goes on, or comes back
    std::string wears = "";             // what a player has told of that
  };
  static constexpr int32_t kWolfsLife = 300;

  Valley();

  const std::map<int32_t, Figure>& figures() const { return figures_; }
  // A player appears with his first walk. His id is above 0; those of the others are below.
  const Figure& walk(int32_t player, const std::string& name, platform::Vec2 to);
  // None before his first walk.
  const Figure* dress(int32_t player, std::string wears);
  bool leave(int32_t player) { return figures_.erase(player); }

  struct Blow {
    int32_t damage, life;
  };
  // None when it can't be struck.
  std::optional<Blow> strike(int32_t id);
  // Answers those who set out, or are back.
  std::vector<Figure> passSecond();

 private:
  std::map<int32_t, Figure> figures_;
  std::vector<Figure> slain_;
  int32_t blows_ = 0;
};
