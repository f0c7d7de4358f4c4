/*
 * Builds, searches and measures scene objects for the rest of the engine layer. InitGameObject
 * puts the components on a node and notes them in its GameObjectOption, where later calls such as
 * the bound cubes look them up. The tree functions share eachBelow, which leaves out the root, so
 * a caller that wants the root handles it itself. The lookups answer a miss with a plain value,
 * such as 0, -1, null or a default ray, and don't throw.
 */
#include "objects/engine/GameObjectHelper.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "components/picking/ECCollider.h"
#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/tables/ObjectAnimationResidCsv.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/anim/animator.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/collider.h"
#include "platform/registry/registry.h"
#include "render/RenderSingleton.h"

namespace client {

// Depth first, without the object itself.
static void eachBelow(const SceneObject& object, const auto& call) {
  // The call comes before the descent and the count is read anew each round, so children that the
  // call adds below its node are visited too. A call that takes its node out of the tree would
  // make the loop skip the next sibling.
  for (int i = 0; i < object.transform().childCount(); ++i) {
    SceneObject& child = object.transform().child(i).object();
    call(child);
    eachBelow(child, call);
  }
}

// --- Bare objects

SceneObject* GameObjectHelper::CreateGameObject(const std::string& strName, uint32_t ROVMask, eWorldType world,
                                                int32_t nNeedRender, int32_t nNeedAni, bool bDefaultShow,
                                                int32_t nBoundType) {
  SceneObject* object = SceneObject::make(strName);
  InitGameObject(*object, ROVMask, world, nNeedRender, nNeedAni, bDefaultShow, nBoundType);
  return object;
}

void GameObjectHelper::InitGameObject(SceneObject& object, uint32_t ROVMask, eWorldType world, int32_t nNeedRender,
                                      int32_t nNeedAni, bool bDefaultShow, int32_t nBoundType) {
  auto& option = object.add<GameObjectOption>();
  GAMEOBJECTOPTIONS& record = option.op();
  option.setVisible(bDefaultShow);
  option._eWorldType = world;
  record._ROVMask = ROVMask;

  // 1 gives a skinned renderer, 2 or more a plain one with its mesh filter, and anything less
  // none, which leaves _render empty.
  if (nNeedRender == 1) record._render = &object.add<SkinnedMeshRenderer>();
  if (nNeedRender >= 2) {
    record._render = &object.add<MeshRenderer>();
    object.add<MeshFilter>();
  }
  if (record._render) record._render->setEnabled(bDefaultShow);
  record.RememberLook();
  // Chosen in the same way: 1 is an Animation, 2 or more an Animator.
  if (nNeedAni == 1) record._ani = &object.add<Animation>();
  if (nNeedAni >= 2) record._ator = &object.add<Animator>();
  // 1 and 2 are picking volumes that the record holds and that follow the transform; 3 is a 2D
  // collider on the node itself. Other numbers give none.
  if (nBoundType == 1) record._collider = std::make_shared<ECBoxCollider>(object.transform());
  if (nBoundType == 2) record._collider = std::make_shared<ECSphereCollider>(object.transform());
  if (nBoundType == 3) record._collider2D = &object.add<BoxCollider2D>();
}

void GameObjectHelper::CheckPrefab(SceneObject& object) { object.findOrAdd<GameObjectOption>(); }

// --- Trees

void GameObjectHelper::UpdateActive(SceneObject& object, bool active) {
  object.setActive(active);
  // Each node's own switch is set, so nodes that were off by themselves come on as well.
  eachBelow(object, [&](SceneObject& node) { node.setActive(active); });
}

void GameObjectHelper::SetVisible(SceneObject& object, bool visible) {
  // Only the renderers are switched; the nodes stay as active as they were.
  for (Renderer* renderer : object.getAllInChildren<Renderer>(true)) renderer->setEnabled(visible);
}

void GameObjectHelper::GetBones(std::span<Ref<SceneObject>> bones, SceneObject& root) {
  eachBelow(root, [&](SceneObject& node) {
    const eBoneName bone = BoneName::StringToType(node.name());
    // Names that are no bone are passed over, and so are bones beyond the caller's span. If two
    // nodes bear the same bone name, the later one in the walk wins. A bone that isn't found
    // leaves its slot as it was, so clear the span before using it again for another model.
    if (bone != eBoneName::eMax_Bone && size_t(bone) < bones.size()) bones[bone] = &node;
  });
}

void GameObjectHelper::GetNonRendererTransform(SceneObject& root, OrderedMap<std::string, Ref<Transform>>& transforms) {
  eachBelow(root, [&](SceneObject& node) {
    // A node with a renderer is left out, but the walk still goes on to its children.
    if (!node.get<Renderer>()) transforms.set(node.name(), &node.transform());
  });
}

Renderer* GameObjectHelper::GetSoloRenderer(SceneObject& object) {
  const std::vector<Renderer*> renderers = object.getAllInChildren<Renderer>();
  if (renderers.size() == 1) return renderers[0];
  LDebug::Warning("renderer not exist or more than one renderer : ", object.name());
  return nullptr;
}

void GameObjectHelper::AddUIChild(Transform& parent, Transform& child, bool worldPositionStays) {
  child.setParent(&parent, worldPositionStays ? Transform::Keep::World : Transform::Keep::Local);
  auto *above = parent.object().get<GameObjectOption>(), *below = child.object().get<GameObjectOption>();
  // The nodes are linked in any case, the options only when both have one.
  if (above && below) above->Carry(*below);
}

void GameObjectHelper::RemoveUIChild(Transform& parent, Transform& child) {
  // The child leaves whichever node it hangs on; parent serves only to find the option that drops
  // it.
  child.setParent(nullptr, Transform::Keep::Local);
  auto *above = parent.object().get<GameObjectOption>(), *below = child.object().get<GameObjectOption>();
  if (above && below) above->Drop(*below);
}

void GameObjectHelper::SetCastDistortion(SceneObject& object, bool b) {
  if (auto* option = object.get<GameObjectOption>()) option->_bDistortion = b;
}

void GameObjectHelper::SetColliderSize(SceneObject& object, Vec3 center, Vec3 size) {
  if (GlobalConfig::s_GameType == GlobalConfig::s_GamePelqPelq) {
    auto& circle = object.findOrAdd<CircleCollider2D>();
    circle.offset = Vec2(center);
    // Only the width counts for a circle: a size of 4 by 6 gives a radius of 2.
    circle.radius = size.x / 2;
  } else {
    auto& box = object.findOrAdd<BoxCollider>();
    box.center = center;
    box.size = size;
  }
}

Ray GameObjectHelper::CameraRayDirty(Vec3 screenPoint, eWorldType world) {
  const RenderSingleton* render = RenderSingleton::Inst();
  // The cast turns a negative world into a huge number, so one comparison rejects both ends before
  // GetCamera is asked.
  const Camera* camera = render && uint32_t(world) < eWorldType::eMaxWorld ? render->GetCamera(world) : nullptr;
  return camera ? camera->rayThrough(Vec2(screenPoint)) : Ray();
}

// --- Animations, effects and textures

int32_t GameObjectHelper::GetAnimationResId(int32_t displayResId, int32_t aniId) {
  const auto table = ObjectAnimationResidCsv::Table();
  const OBJECTANIMTION* row = table->GetObjectAnimResIDCSV(displayResId);
  return row ? row->ResIdOf(aniId) : 0;
}

// Seconds until the last particle is gone. With a constant life that is one born at the very end:
// a duration of 2, a life of up to 3, a delay of 1 and a speed of 2 give (1 + 2 + 3) / 2 = 3.
// Looping isn't considered, so it is the time of one round.
static float timeOfLastParticle(const MainModule& main) {
  using Mode = MinMaxCurve::Mode;
  const MinMaxCurve& life = main.startLifetime;
  float last = 0;
  if (life.mode == Mode::Constant || life.mode == Mode::TwoConstants) {
    last = main.duration + life.constantMax;
  } else {
    // When the life changes over the duration, an early particle may outlast the last one, so 21
    // moments of birth are tried, each with both ends of the random range.
    for (int i = 0; i <= 20; ++i) {
      const float s = float(i) / 20;
      last = std::max(last, main.duration * s + std::max(life.evaluate(s, 0), life.evaluate(s, 1)));
    }
  }
  // A system that stands still would divide by zero; it counts as 0.
  return main.simulationSpeed > 0 ? (main.startDelay.constantMax + last) / main.simulationSpeed : 0;
}

// The longest part decides, not the sum: a clip of 1.5 seconds beside particles of 3 gives 3.
// Without either it is 0.
float GameObjectHelper::GetEffectTimeLen(SceneObject& object) {
  float length = 0;
  for (const Animator* animator : object.getAllInChildren<Animator>(true))
    if (animator->controller()) length = std::max(length, animator->controller()->longestClip());
  for (const ParticleSystem* particles : object.getAllInChildren<ParticleSystem>(true))
    length = std::max(length, timeOfLastParticle(particles->main));
  return length;
}

// The place in this list is the id, so changing the order changes the ids.
static constexpr std::string_view kTextureNames[] = {
    GameObjectHelper::s_MainTexName,  GameObjectHelper::s_NameTexTwo,  GameObjectHelper::s_NameTexThree,
    GameObjectHelper::s_NameTexFour,  GameObjectHelper::s_NameTexFive, GameObjectHelper::s_NameTexSix,
    GameObjectHelper::s_NameTexSeven, GameObjectHelper::s_NameTexEight};

int32_t GameObjectHelper::TextureName2ID(std::string_view name) {
  const auto* found = std::ranges::find(kTextureNames, name);
  return found == std::end(kTextureNames) ? -1 : int32_t(found - kTextureNames);
}

std::string_view GameObjectHelper::TextureID2Name(int32_t id) {
  // An id out of range gives the first name. The -1 of an unknown name is one of these, since the
  // cast makes it huge.
  return kTextureNames[uint32_t(id) < std::size(kTextureNames) ? id : 0];
}

// --- For developers

void GameObjectHelper::ShowVisibleBound(SceneObject& object) {
  auto* option = object.get<GameObjectOption>();
  // A cube that is there already stays, and isn't fitted again.
  if (!option || option->op()._visibleBoundObject) return;
  const Bounds mesh = option->GetVisibleBound();  // the cube has the figure's size by itself
  // The position is added because ShowBound expects a box in the world and takes it off again.
  option->op()._visibleBoundObject = ShowBound(object, {mesh.center + object.transform().position(), mesh.extents});
}

void GameObjectHelper::ShowPhysicalBound(SceneObject& object) {
  auto* option = object.get<GameObjectOption>();
  if (option && !option->op()._physicalBoundObject)
    option->op()._physicalBoundObject = ShowBound(object, option->GetPhysicalBound());
}

SceneObject* GameObjectHelper::ShowBound(SceneObject& object, const Bounds& box) {
  SceneObject* cube = makePrimitive(Shape::Cube, "Cube");
  cube->transform().setParent(&object.transform(), Transform::Keep::Local);
  cube->transform().setLocalPosition(box.center - object.transform().position());
  // Extents are half sizes, hence the doubling. The lower limit keeps a flat box visible: extents
  // of (1, 0, 2) become a scale of (2, 0.01, 4).
  cube->transform().setLocalScale(glm::max(box.extents * 2.f, Vec3(0.01f)));
  return cube;
}

}  // namespace client
