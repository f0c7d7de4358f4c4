// Components that show in a scene what players don't see. They draw while debug::drawing() is on, as it is in test
// scenes.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/object/component.h"

namespace client {

// For tools that draw without a component of their own.
class GizmoHandler final : public Component {
 public:
  Delegate<void()> Draw;

  void onLate() override;
  static void describe(ClassOf<GizmoHandler>& c);
};

// The box of a trigger.
class TriggerAreaDrawer final : public Component {
 public:
  Color m_color{0, 1, 0, 1};
  bool m_visible = true;
  bool m_fromTransform = false;  // else the box is this one:
  Vec3 m_pos, m_scale;
  Quat m_rotation{1, 0, 0, 0};

  void Draw();
  static void DrawCube(Vec3 centre, Vec3 size, const Quat& rotation, const Color& color);

  void onLate() override;
  static void describe(ClassOf<TriggerAreaDrawer>& c);
};

// The sun of a scene's flat shadows: turning it gives their materials the direction.
class ShadowGizmo final : public Component {
 public:
  float m_size = 5;

  void Initialization(float sceneHeight);
  // The child stays where the gizmo is.
  void BindWith(SceneObject* child, std::vector<Ref<Material>> childMtrl);
  Quat Rotation() const;
  void setRotation(Quat rotation);
  Color ShadowColor() const { return m_color; }
  void setShadowColor(Color color);
  // What the materials get, as three lines of text.
  std::string ShaderMessage() const;

  void onLate() override;
  static void describe(ClassOf<ShadowGizmo>& c);

 private:
  Vec3 lightOffset() const { return Rotation() * m_offset; }

  bool m_useShadow = true;
  Vec3 m_offset;  // of the light, in its own frame
  Ref<SceneObject> m_child;
  std::vector<Ref<Material>> m_childsMtrl;
  Ref<Mesh> m_mesh;
  Color m_color = Color::black();
  float m_height = 0;  // it stays there
};

// A scene's settings for its objects: how far those of the layers 26 to 29 are seen. Only the one with Master 1 acts.
class Scene3DObjSC final : public Component {
 public:
  int32_t Master = 0;
  Ref<Transform> PlayerCamera;  // at first the main camera, or else the last one with ears
  bool enabledLayerCul = true;
  float CloseView = 30, NormalView = 60, FarView = 200, BackGroundView = 1000;
  std::vector<float> distances = std::vector<float>(32);  // by layer; 0: to the far plane
  // Told on the screen of a test scene.
  bool LayerCullPreview = false, LODPreview = false;
  std::vector<Vec3> ObjPosition;

  void onCreated() override;
  void onGui() override;
  static void describe(ClassOf<Scene3DObjSC>& c);

 private:
  // Of ground and plants; only stored.
  std::string ConvertType;
  float MaxViewDistance = 60, Interval = 0.5f, WindFrequency = 0.75f, GrassWindFrequency = 1.5f;
  int32_t Mode = 1, Axis = 0;
  Ref<Material> T4MMaterial;
  Ref<MeshFilter> T4MMesh;
  Color TranslucencyColor{0.73f, 0.85f, 0.4f, 1};
  Vec4 Wind{0.85f, 0.075f, 0.4f, 0.5f};
  bool ActiveWind = false;
  Ref<Texture> T4MMaskTex2d, T4MMaskTexd;
};

// Marks a part of such a scene.
class Scene3DPartSC final : public Component {
 public:
  static void describe(ClassOf<Scene3DPartSC>& c);
};

}  // namespace client
