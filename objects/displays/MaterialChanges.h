// MaterialChanges: materials that a display takes from suits, each loaded when it is asked for. Every model that it
// gets wears them.
//
// A copy takes them over, also those that either asks for later. The suits are held for as long as one of them lives.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "core/Platform.h"
#include "objects/engine/ObjectEnums.h"
#include "platform/base/ordered_map.h"

namespace client {

class GameObjectOption;
class Resource;

class MaterialChanges {
 public:
  // Takes the place of an earlier request for the bone.
  void Request(const std::string& resName, eBoneName bone, int32_t downloadWeight);
  // There are materials that have arrived and that this engine object doesn't wear.
  bool IsDue(uint32_t object) const;
  void Apply(GameObjectOption& model, uint32_t object);

 private:
  struct Suits : OrderedMap<int32_t, std::shared_ptr<Resource>> {  // by bone; none for one that can't be had
    ~Suits();
  };
  struct Worn {
    int32_t suit = 0;
    uint32_t object = 0;
    bool operator==(const Worn&) const = default;
  };
  bool isDue(int32_t bone, const Resource* suit, uint32_t object) const;

  std::shared_ptr<Suits> m_suits = std::make_shared<Suits>();
  std::map<int32_t, Worn> m_worn;
};

}  // namespace client
