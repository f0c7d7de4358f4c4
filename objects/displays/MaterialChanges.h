// MaterialChanges: materials that a display takes from suits, each loaded when it is asked for. It holds these suits
// for as long as it lives.
#pragma once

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
  MaterialChanges() = default;
  MaterialChanges(const MaterialChanges&) = delete;
  ~MaterialChanges();

  // Takes the place of an earlier request for the bone.
  void Request(const std::string& resName, eBoneName bone, int32_t downloadWeight);
  // Puts the materials that have arrived since the last call on the model; false when there are none.
  bool Apply(GameObjectOption& model);

 private:
  struct Change {
    std::shared_ptr<Resource> suit;
    bool done = false;
  };
  OrderedMap<int32_t, Change> m_bone2ResMap;
};

}  // namespace client
