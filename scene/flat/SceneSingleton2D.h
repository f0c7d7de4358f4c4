// SceneSingleton2D: the scene singleton of all games that aren't 3D ones.
#pragma once

#include "scene/SceneSingleton.h"

namespace client {

class Map2D;
class SceneLayer2D;

class SceneSingleton2D final : public SceneSingleton {
 public:
  // None in other games.
  static SceneSingleton2D* Inst2D() { return dynamic_cast<SceneSingleton2D*>(Inst()); }

  // Whether a figure at that place stands behind something. Without a map false, and nothing is set.
  bool GetTransparent(float x, float y) const;
  void SetTransparent(float x, float y, bool trans) const;
  // Of the current map, if there is one.
  std::shared_ptr<SceneLayer2D> Layer() const;

  void InitSingleton() override;
  void PrepareRender() override;
  void OnReSize(float w, float h) override;

 private:
  std::unique_ptr<MapManager> _CreateMapManager() override;
  void InitObjectFactroy() override;
  void InitPhysicsWorld() override;
  Map2D* map() const;
};

}  // namespace client
