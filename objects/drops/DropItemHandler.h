// DropItemHandler: loads the model of loot on the ground, and holds the one DPBackground that is made of it.
#pragma once

namespace client {

class DPBackground;

struct DropItemHandler {
  // Asks for the model.
  static void Initialization();
  // nullptr until it is loaded.
  static DPBackground* background();
  static void Update();
  // With the engine's end; items outlast changes of the map.
  static void End();
};

}  // namespace client
