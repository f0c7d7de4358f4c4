/*
 * Draws helper shapes while debug drawing is on, and applies a scene's cull distances to its
 * camera. The drawing components work from onLate and look at debug::drawing() there first.
 * ShadowGizmo does more than draw: in the same pass it holds itself at the scene's height, moves
 * the bound child and gives the light's direction to the materials. Scene3DObjSC sets up the
 * camera in onCreated, whether debug drawing is on or not, and its onGui only reports the preview
 * switches.
 */
#include "tools/editor/Gizmos.h"

#include "core/Classes.h"
#include "platform/assets/resources.h"
#include "platform/base/geometry.h"
#include "platform/base/number.h"
#include "platform/gfx/debug/debug_draw.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/texture.h"
#include "platform/media/audio_source.h"
#include "platform/object/transform.h"
#include "platform/startui/debug_gui.h"

namespace client {

void GizmoHandler::onLate() {
  if (debug::drawing()) Draw();
}

void GizmoHandler::describe(ClassOf<GizmoHandler>& c) { c.name("GizmoHandler").base<Component>(); }

// --- Triggers

void TriggerAreaDrawer::DrawCube(Vec3 centre, Vec3 size, const Quat& rotation, const Color& color) {
  debug::box(transformMatrix(centre, rotation, size), color);
}

void TriggerAreaDrawer::Draw() {
  if (!m_visible) return;
  Transform& own = transform();
  if (m_fromTransform) return DrawCube(own.position(), own.worldScale(), own.rotation(), m_color);
  // This turns the object itself, by a further degree with each call. The box doesn't show it,
  // being drawn from m_rotation, and the branch above returns before it.
  own.setEuler(own.euler() + Vec3(1, 0, 0));  // an editor draws anew when something has moved
  DrawCube(m_pos, m_scale, m_rotation, m_color);
}

void TriggerAreaDrawer::onLate() {
  if (debug::drawing()) Draw();
}

void TriggerAreaDrawer::describe(ClassOf<TriggerAreaDrawer>& c) {
  using T = TriggerAreaDrawer;
  c.name("TriggerAreaDrawer").base<Component>();
  c.open("m_color", &T::m_color).open("m_fromTransform", &T::m_fromTransform).open("m_visible", &T::m_visible);
  c.open("m_pos", &T::m_pos).open("m_scale", &T::m_scale).open("m_rotation", &T::m_rotation);
  FOR_SCRIPTS(Draw, DrawCube);
}

// --- Shadows

void ShadowGizmo::Initialization(float sceneHeight) {
  m_color = Color::black();
  transform().setLocalScale(Vec3(m_size));
  // The light stands m_size above the gizmo in the gizmo's own frame: size 5 gives (0, 5, 0),
  // which lightOffset() then turns with the object. A later change of m_size doesn't reach
  // m_offset by itself.
  m_offset = {0, m_size, 0};
  m_height = sceneHeight;
  if (const MeshFilter* filter = object().get<MeshFilter>()) m_mesh = filter->sharedMesh();
}

void ShadowGizmo::BindWith(SceneObject* child, std::vector<Ref<Material>> childMtrl) {
  m_child = child;
  // Nothing is written to the new materials yet: the direction comes with the next onLate that
  // draws, the colour with setShadowColor.
  m_childsMtrl = std::move(childMtrl);
}

Quat ShadowGizmo::Rotation() const { return transform().rotation(); }
void ShadowGizmo::setRotation(Quat rotation) { transform().setRotation(rotation); }

void ShadowGizmo::setShadowColor(Color color) {
  m_color = color;
  for (const Ref<Material>& material : m_childsMtrl)
    if (material) material->setColor("_Color", color);
}

std::string ShadowGizmo::ShaderMessage() const {
  const auto list = [](std::initializer_list<float> numbers, int decimals) {
    std::string text;
    // The opening bracket takes the place of the comma before the first number: 0, 1, 0 with one
    // decimal gives "(0.0, 1.0, 0.0)".
    for (const float number : numbers) text += (text.empty() ? "(" : ", ") + fixed(number, decimals);
    return text + ")";
  };
  const Vec3 to = normalized(lightOffset());
  return "_Dir:" + list({to.x, to.y, to.z}, 1) + "\r\n_Color:RGBA" +
         list({m_color.r, m_color.g, m_color.b, m_color.a}, 3) + "\r\n_SceneHeight:" + toText(m_height);
}

void ShadowGizmo::onLate() {
  // With drawing off, the child and the materials aren't updated either.
  if (!debug::drawing()) return;
  constexpr Color yellow{1, 0.92f, 0.016f, 1};
  // The height is forced, x and z are free: from (3, 9, 4) with m_height 2 the gizmo goes to (3,
  // 2, 4), and an unturned offset of (0, 5, 0) puts the light at (3, 7, 4).
  const Vec3 at(transform().position().x, m_height, transform().position().z), light = at + lightOffset();
  transform().setPosition(at);
  if (Texture* icon = builtIn().load<Texture>("editor/DirectLight")) debug::icon(light, *icon, yellow);
  debug::line(light, at, yellow);
  if (m_mesh) debug::wire(*m_mesh, transformMatrix(at, Rotation(), transform().localScale()), {1, 1, 0, 0.05f});
  if (m_child) m_child->transform().setPosition(at);
  // The vector points from the ground towards the light and has length 1, so the size of the gizmo
  // doesn't alter it.
  for (const Ref<Material>& material : m_childsMtrl)
    if (material) material->setVector("_Dir", Vec4(normalized(lightOffset()), 0));
}

void ShadowGizmo::describe(ClassOf<ShadowGizmo>& c) {
  using T = ShadowGizmo;
  c.name("ShadowGizmo").base<Component>();
  c.open("m_size", &T::m_size).save("m_useShadow", &T::m_useShadow).save("m_offset", &T::m_offset);
  c.save("m_child", &T::m_child).save("m_childsMtrl", &T::m_childsMtrl).save("m_mesh", &T::m_mesh);
  c.save("m_color", &T::m_color).save("m_height", &T::m_height);
  c.open("Rotation", &T::Rotation, &T::setRotation).open("ShadowColor", &T::ShadowColor, &T::setShadowColor);
  FOR_SCRIPTS(Initialization, BindWith, ShaderMessage);
}

// --- A scene's settings

static Camera* playersCamera() {
  if (Camera* main = Camera::main()) return main;
  Camera* found = nullptr;
  // The loop has no break, so the last camera with a listener wins; the result is null when none
  // has one.
  for (Camera* camera : Camera::all())
    if (camera->object().get<AudioListener>()) found = camera;
  return found;
}

void Scene3DObjSC::onCreated() {
  if (Master != 1) return;
  // A PlayerCamera whose object has no Camera ends the setup; no other camera is looked for.
  Camera* camera = PlayerCamera ? PlayerCamera->object().get<Camera>() : playersCamera();
  if (!camera) return;
  PlayerCamera = &camera->transform();
  if (!enabledLayerCul) return;
  distances.resize(camera->layerCullDistances.size());
  // Layers 26 to 29 get 30, 60, 200 and 1000 by default, over whatever distances held there; the
  // others keep their values. The camera's list sets the length, so it must have at least 30
  // entries.
  std::ranges::copy(std::array{CloseView, NormalView, FarView, BackGroundView}, distances.begin() + 26);
  std::ranges::copy(distances, camera->layerCullDistances.begin());
}

void Scene3DObjSC::onGui() {
  if (Master != 1 || !debug::drawing()) return;
  const auto tell = [](float y, bool on, const char* text) {
    gui::label({0, y, 200, 200}, text, {.color = on ? Color{0, 1, 0, 1} : Color{1, 0, 0, 1}});
  };
  const bool culls = LayerCullPreview && enabledLayerCul, details = LODPreview && !ObjPosition.empty();
  tell(0, culls, culls ? "LayerCull Preview ON" : "LayerCull Preview OFF");
  tell(20, details, details ? "LOD Preview ON" : LODPreview ? "Activate the LOD First" : "LOD Preview OFF");
}

void Scene3DObjSC::describe(ClassOf<Scene3DObjSC>& c) {
  using T = Scene3DObjSC;
  c.name("Scene3DObjSC").base<Component>();
  c.open("Master", &T::Master).open("PlayerCamera", &T::PlayerCamera).open("enabledLayerCul", &T::enabledLayerCul);
  c.open("CloseView", &T::CloseView).open("NormalView", &T::NormalView).open("FarView", &T::FarView);
  c.open("BackGroundView", &T::BackGroundView).open("distances", &T::distances);
  c.open("LayerCullPreview", &T::LayerCullPreview).open("LODPreview", &T::LODPreview);
  c.open("ObjPosition", &T::ObjPosition);
  c.save("ConvertType", &T::ConvertType).save("MaxViewDistance", &T::MaxViewDistance).save("Interval", &T::Interval);
  c.save("Mode", &T::Mode).save("Axis", &T::Axis).save("T4MMaterial", &T::T4MMaterial).save("T4MMesh", &T::T4MMesh);
  c.save("TranslucencyColor", &T::TranslucencyColor).save("Wind", &T::Wind).save("WindFrequency", &T::WindFrequency);
  c.save("GrassWindFrequency", &T::GrassWindFrequency).save("ActiveWind", &T::ActiveWind);
  c.save("T4MMaskTex2d", &T::T4MMaskTex2d).save("T4MMaskTexd", &T::T4MMaskTexd);
}

void Scene3DPartSC::describe(ClassOf<Scene3DPartSC>& c) { c.name("Scene3DPartSC").base<Component>(); }

}  // namespace client
