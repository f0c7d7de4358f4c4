// Small components that level designers put on the objects of scenes and templates.
#pragma once

#include <string>
#include <vector>

#include "components/KerrowBehaviour.h"
#include "platform/base/math.h"

namespace platform {
class Material;
class Mesh;
class Texture;
}  // namespace platform

namespace client {

// Tells the materials on and below its object, which others may share, where a light is: "_LightDir".
class LightSparkHelper final : public KerrowBehaviour {
 public:
  Ref<SceneObject> LightObj;
  bool UseFront = true;

  void onStarted() override;
  void onUpdate() override;
  static void describe(ClassOf<LightSparkHelper>& c);

 private:
  std::vector<Ref<Material>> _vmat;
};

// Ends its object a second and a half after the last call.
class ObstacleDisappear final : public Component {
 public:
  void F_PlayDestroy(const std::string& aniName);

  void onUpdate() override;
  static void describe(ClassOf<ObstacleDisappear>& c);

 private:
  bool m_toDestroy = false;
  float m_time = 0;
};

// Stretches the mesh of its object, not the object.
class MeshSize final : public Component {
 public:
  // Notes the vertices as they are at size 1; without that nothing is stretched.
  void F_InitMesh();
  Vec3 V_Size() const { return v_Size; }
  void setV_Size(Vec3 size);
  void UpdateSize();

  void onCreated() override;
  static void describe(ClassOf<MeshSize>& c);

 private:
  Vec3 v_Size{1, 1, 1}, v_OldSize;
  std::vector<Vec3> m_vVertex;
  Ref<Mesh> m_Mesh;
};

// These two say which trigger area, or which interactive item, an object stands for.
class TriggerMessager final : public Component {
 public:
  int32_t m_triggerAreaIndex = 0;
  std::string m_triggerAreaName;
  std::string Key() const;  // "gate_3"
  static void describe(ClassOf<TriggerMessager>& c);
};

class InteractiveMessager final : public Component {
 public:
  int32_t m_infoIndex = 0;
  int32_t Key() const { return m_infoIndex; }
  static void describe(ClassOf<InteractiveMessager>& c);
};

// Keeps its object at a distance from a target, raised and turned by so many degrees, and looking at it.
class CameraLock final : public Component {
 public:
  Ref<SceneObject> m_target;
  float Dis = 0, RotateX = 0, RotateY = 0;

  void SetTarget(SceneObject* target);
  void LockSight();

  void onLate() override { LockSight(); }
  static void describe(ClassOf<CameraLock>& c);
};

// What a designer has chosen for the grass of a terrain.
class GrassData final : public KerrowBehaviour {
 public:
  int32_t detailObjectDistance = 80, grassBlock = 2;
  float detailObjectDensity = 1, grassLevel = 0;
  bool FixedGrass = false, randomDirection = false;
  Vec2 direction{0, 0.01f};
  Ref<Texture> lightMap;
  Vec2 lightMapOffset, lightMapTiling{1, 1};

  static void describe(ClassOf<GrassData>& c);
};

}  // namespace client
