/*
 * Keeps the figures and decides where each goes next. They live in one map by id, except slain
 * wolves, which strike() moves to a list and passSecond() brings back. It takes no lock and reads
 * no clock: a second passes with each call of passSecond(), so the caller must see to both.
 */
#include "demo/server/Valley.h"

#include <algorithm>

namespace {
enum Kind { kHero = 1, kFarmer, kMaid, kGatekeeper, kWolf = 6 };
constexpr int32_t kSecondsOfALeg = 8, kSecondsOfDeath = 15;
}  // namespace

Valley::Valley() {
  for (Figure one :
       std::initializer_list<Figure>{{-1, kGatekeeper, "The gatekeeper", {{57.5f, 67.5f}}},
                                     {-2, kFarmer, "Old Wen", {{50, 52}, {44, 53}, {55.5f, 56}, {58, 45.5f}}},
                                     {-3, kMaid, "Mira", {{62.5f, 55.5f}, {56, 52.5f}, {57, 47}, {62, 50.5f}}},
                                     {-4, kWolf, "Wolf", {{65, 33}, {67, 35}}, kWolfsLife},
                                     {-5, kWolf, "Wolf", {{70, 36.5f}, {72.5f, 35}}, kWolfsLife},
                                     {-6, kWolf, "Wolf", {{72, 31.5f}, {69, 31}}, kWolfsLife}}) {
    // So they set out one by one: Old Wen, -2, at the second call of passSecond(), the last wolf
    // at the sixth.
    one.rest = -one.id;
    figures_.emplace(one.id, one);
  }
}

const Valley::Figure& Valley::walk(int32_t player, const std::string& name, platform::Vec2 to) {
  Figure& figure = figures_.try_emplace(player, Figure{player, kHero, name, {}}).first->second;
  figure.round = {to};
  return figure;
}

const Valley::Figure* Valley::dress(int32_t player, std::string wears) {
  const auto found = figures_.find(player);
  if (found == figures_.end()) return nullptr;
  found->second.wears = std::move(wears);
  return &found->second;
}

std::optional<Valley::Blow> Valley::strike(int32_t id) {
  const auto found = figures_.find(id);
  if (found == figures_.end() || found->second.life == 0) return std::nullopt;
  Figure& wolf = found->second;
  // Damage is from 100 to 139. The first three blows do 137, 134 and 131, and leave a wolf of 300
  // with 163, 29 and 0.
  const int32_t damage = 100 + ++blows_ * 37 % 40, life = std::max(wolf.life - damage, 0);
  wolf.life = life;
  wolf.rest = kSecondsOfDeath;  // who lives stands and fights
  if (life == 0) slain_.push_back(figures_.extract(found).mapped());
  return Blow{damage, life};
}

std::vector<Valley::Figure> Valley::passSecond() {
  std::vector<Figure> news;
  std::erase_if(slain_, [&](Figure& wolf) {
    if (--wolf.rest > 0) return false;
    wolf.life = kWolfsLife;
    // Its `rest` is 0 now, so the loop below takes it up in this same call, sends it on its next
    // leg and puts it in the news.
    figures_.emplace(wolf.id, wolf);
    return true;
  });
  for (auto& [id, one] : figures_) {
    if (one.round.size() < 2 || --one.rest > 0) continue;
    one.rest = kSecondsOfALeg;
    std::ranges::rotate(one.round, one.round.begin() + 1);
    news.push_back(one);
  }
  return news;
}
