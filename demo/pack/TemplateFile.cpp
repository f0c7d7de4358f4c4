/*
 * Turns a tree of scene objects into the bytes of an object template, a run of tokens and data.
 * The tree is walked first, which sorts it into nodes, bones and references to other templates.
 * The components are then written to a stream of their own, which gathers ids, meshes and
 * materials as they are asked for, and after that the file is put together from these lists. A
 * combined template holds its materials and textures itself; the other form names materials by
 * resource number.
 */
#include "demo/pack/TemplateFile.h"

#include <algorithm>

#include "components/KerrowBehaviour.h"
#include "demo/pack/ComponentBlocks.h"
#include "graphics/PrimitiveFactory.h"
#include "platform/base/log.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "resources/loaders/ResourceToken.h"

namespace client {

namespace {

using T = ResourceToken;

// Each object once, in the order in which they were asked for.
template <class O>
struct Places {
  std::vector<const O*> objects;
  // Numbers from 0 by first request: asking for a, b, a gives 0, 1, 0. A number stays valid as the
  // list only grows.
  int32_t of(const O* object) {
    const auto found = std::ranges::find(objects, object);
    if (found != objects.end()) return int32_t(found - objects.begin());
    objects.push_back(object);
    return int32_t(objects.size()) - 1;
  }
};

class TemplateWriter {
 public:
  TemplateWriter(TemplateForm form, const NumberOf& resources)
      : m_combined(form == TemplateForm::Combined), m_resources(resources) {}

  Bytes Write(const SceneObject& root) {
    FindNodes(root.transform());
    // Written ahead of the nodes and inner resources though it stands behind them in the file,
    // because writing components fills the lists of meshes and materials that
    // WriteInnerResources() needs complete.
    KerrowStream components;
    for (const Transform* node : m_nodes) WriteComponents(components, node->object());

    KerrowStream out;
    out.WriteInt(T::FLAG_VERSION_TOKEN);
    out.WriteInt(6);
    out.WriteInt(T::FLAG_PREFAB_JOINT_TOKEN);
    out.WriteBool(!m_bones.empty());
    if (!m_bones.empty()) WriteSkeleton(out, m_bones);
    WriteNodes(out);
    WriteInnerResources(out);
    out.WriteInt(T::FLAG_PREFAB_COMPONENT_TOKEN);
    out.CopyTo(components);
    WriteReferences(out);
    out.WriteInt(T::FLAG_PREFAB_END_TOKEN);
    return out.PopBuffer();
  }

 private:
  struct Reference {
    const Transform* parent;
    int32_t resource;
  };

  // An object below that is a template of its own.
  bool IsReference(const Transform& child) {
    // The number -1 means that the object is no resource of its own. A combined template doesn't
    // ask, so everything below goes into it. Each hit adds a reference, so a child must be asked
    // about once.
    const int32_t resource = m_combined ? -1 : m_resources(child.object());
    if (resource != -1) m_references.push_back({child.parent(), resource});
    return resource != -1;
  }
  void FindNodes(const Transform& node) {
    // A parent stands before its children, and the root itself is not asked whether it is a
    // template. The node bip001 enters both lists; what is below it goes to FindBones() and is a
    // bone, not a node.
    m_nodes.push_back(&node);
    const bool bones = node.name() == "bip001";
    if (bones) FindBones(node);
    // The check for bones comes first so that children of bip001, which FindBones() has asked
    // about already, don't leave a second reference.
    for (const Transform* child : node.children())
      if (!bones && !IsReference(*child)) FindNodes(*child);
  }
  void FindBones(const Transform& bone) {
    // The first bone is a node too, so WriteComponents() reaches what it has. The others are in
    // the list of bones alone, and their components would be lost.
    if (!m_bones.empty() &&
        std::ranges::any_of(bone.object().components(), [](Component* c) { return !c->is<Transform>(); }))
      throw Error("the bone " + bone.name() + " has components; what a figure holds is a model that is attached to it");
    m_bones.push_back(&bone);
    for (const Transform* child : bone.children())
      if (!IsReference(*child)) FindBones(*child);
  }
  bool IsBone(const Transform* node) const { return std::ranges::find(m_bones, node) != m_bones.end(); }

  // Transforms, scene objects and components have numbers of their own.
  int32_t IdOf(const Object& object) { return m_ids.of(&object) + 1; }

  void WriteNodes(KerrowStream& out) {
    out.WriteInt(T::FLAG_PREFAB_TRANSFORM_TOKEN);
    out.WriteInt(int32_t(m_nodes.size()));
    for (const Transform* node : m_nodes) {
      out.WriteInt(IdOf(*node));
      out.WriteInt(IdOf(node->object()));
      out.WriteInt(node->object().layer());
      out.WriteString(node->name());
      out.WriteBool(node->object().active());
      out.WriteVector3(node->localPosition());
      out.WriteVector3(node->localScale());
      out.WriteVector3(node->localEuler());
      // The root has -1, whatever it hangs on in the scene. Any other parent is itself among the
      // nodes and got its id in WriteComponents().
      out.WriteInt(node == m_nodes[0] ? -1 : IdOf(*node->parent()));
    }
  }

  void WriteInnerResources(KerrowStream& out) {
    // Writing a material asks for its textures, so this must be done before the list of textures
    // is written, although materials follow it in the file.
    KerrowStream materials;
    for (const Material* material : m_materials.objects)
      WriteMaterial(materials, *material,
                    [this](const Object& texture) { return m_textures.of(static_cast<const Texture2D*>(&texture)); });

    out.WriteInt(T::FLAG_PREFAB_INNER_RESOURCE_CACHE_TOKEN);
    if (m_combined) {
      out.WriteInt(T::FLAG_PREFAB_INNER_RESOURCE_TEXTURE_TOKEN);
      out.WriteInt(int32_t(m_textures.objects.size()));
      for (const Texture2D* texture : m_textures.objects) WriteTexture(out, *texture);
      out.WriteInt(T::FLAG_PREFAB_INNER_RESOURCE_MATERIAL_TOKEN);
      out.WriteInt(int32_t(m_materials.objects.size()));
      out.CopyTo(materials);
    }
    out.WriteInt(T::FLAG_PREFAB_INNER_RESOURCE_MESH_TOKEN);
    out.WriteInt(int32_t(m_meshes.objects.size()));
    for (const Mesh* mesh : m_meshes.objects) WriteMesh(out, *mesh);
    out.WriteInt(T::FLAG_PREFAB_INNER_RESOURCE_END_TOKEN);
  }

  void WriteReferences(KerrowStream& out) {
    const auto write = [&](int32_t token, bool onBones) {
      const auto fits = [&](const Reference& r) { return IsBone(r.parent) == onBones; };
      if (std::ranges::none_of(m_references, fits)) return;
      out.WriteInt(token);
      out.WriteInt(int32_t(std::ranges::count_if(m_references, fits)));
      for (const Reference& r : m_references) {
        if (!fits(r)) continue;
        if (onBones) {
          std::vector<std::string> path;
          // Goes up from the parent to the first bone, which is left out, and is written from the
          // top down: for hand below spine below bip001 that is 2, spine, hand. For bip001 itself
          // it is 0.
          for (const Transform* bone = r.parent; bone != m_bones[0]; bone = bone->parent())
            path.push_back(bone->name());
          out.WriteInt(int32_t(path.size()));
          for (size_t i = path.size(); i-- > 0;) out.WriteString(path[i]);
        } else {
          out.WriteInt(IdOf(*r.parent));
          out.WriteInt(-1);
        }
        out.WriteInt(r.resource);
      }
    };
    write(T::FLAG_PREFAB_REFERENCE_TOKEN, false);
    write(T::FLAG_PREFAB_REFERENCE_IN_JOINT_TOKEN, true);
  }

  void WriteComponents(KerrowStream& out, const SceneObject& node) {
    out.WriteInt(IdOf(node.transform()));
    const NumberOf meshes = [this](const Object& mesh) { return m_meshes.of(static_cast<const Mesh*>(&mesh)); };
    for (Component* component : node.components()) {
      // Also taken by components that are then left out, so the ids in the file can have gaps.
      const int32_t id = IdOf(*component);
      if (auto* renderer = as<MeshRenderer>(component)) {
        const auto* filter = node.get<MeshFilter>();
        const bool skeletons = node.get<SkeletonRenderer>();  // which makes its own
        if (filter && filter->sharedMesh() && !skeletons) WriteRenderer(out, id, *renderer, filter->sharedMesh());
      } else if (auto* skinned = as<SkinnedMeshRenderer>(component)) {
        if (skinned->sharedMesh()) WriteRenderer(out, id, *skinned, skinned->sharedMesh());
      } else if (auto* sprite = as<SpriteRenderer>(component)) {
        WriteRenderer(out, id, *sprite, nullptr);
      } else if (auto* animation = as<Animation>(component)) {
        WriteAnimation(out, id, *animation);
      } else if (const auto block = WriteBlock(*component, m_resources, meshes)) {
        // A special block has the common token first and its own behind it, and names its script
        // between the id and the data.
        out.WriteInt(block->special ? T::FLAG_GAMEOBJECT_SPECIAL_CUSTOM_TOKEN : block->token);
        if (block->special) out.WriteInt(block->token);
        out.WriteInt(id);
        if (block->special) WriteScript(out, *component);
        out.WriteBytes(block->data);
      } else if (component->is<KerrowBehaviour>()) {
        out.WriteInt(T::FLAG_GAMEOBJECT_CUSTOM_SCRIPTS_TOKEN);
        out.WriteInt(1);
        out.WriteInt(id);
        WriteScript(out, *component);
        // The loop writes nothing; it warns of each field that refers to an object.
        for (const Field* field : component->classInfo().fields()) {
          const Value value = field->type->box(field->in(static_cast<const Object*>(component)));
          if (const auto* reference = value.as<Ref<Object>>(); reference && *reference)
            logWarning("left out, as such files can't hold it: " + field->name + " of " + node.name());
        }
      } else if (!component->is<Transform>() && !component->is<MeshFilter>() && !component->is<ParticleRenderer>()) {
        // Those three are written with the node and with their renderer or particles.
        logWarning("left out, as such files can't hold it: " + component->classInfo().name() + " of " + node.name());
      }
    }
    out.WriteInt(T::FLAG_GAMEOBJECT_END_TOKEN);
  }

  // That of a sprite has no mesh, and no sprite either: its animations bring those.
  void WriteRenderer(KerrowStream& out, int32_t id, const Renderer& renderer, const Mesh* mesh) {
    const auto* skinned = as<SkinnedMeshRenderer>(const_cast<Renderer*>(&renderer));
    out.WriteInt(T::FLAG_GAMEOBJECT_RENDERER_TOKEN);
    // The last number tells the kind: 1 for a skin, 0 for a plain mesh, 2 for a sprite.
    for (const int32_t number : {0, id, 0, skinned ? 1 : mesh ? 0 : 2}) out.WriteInt(number);
    if (mesh) {
      out.WriteInt(T::FLAG_MESHTYPE_TOKEN);
      const int32_t shape = ShapeOf(mesh);
      // Counts on the tokens standing in the order of eMeshType. A shape other than the normal
      // mesh is told by its token alone and doesn't enter the list from here.
      out.WriteInt(T::FLAG_NORMALMESH_TOKEN + shape);
      if (shape == eMeshType::eNormalMesh) out.WriteInt(m_meshes.of(mesh));
    }
    if (const Material* material = renderer.sharedMaterial()) {
      out.WriteInt(T::FLAG_GAMEOBJECT_MATERIAL_TOKEN);
      out.WriteInt(m_combined ? m_materials.of(material) : m_resources(*material));
    }
    if (skinned) {
      const auto placeOf = [](const auto& list, const Transform* bone) {
        const auto found = std::ranges::find_if(list, [&](const auto& one) { return one == bone; });
        return found == list.end() ? -1 : int32_t(found - list.begin());
      };
      out.WriteInt(T::FLAG_GAMEOBJECT_BONE_TOKEN);
      // The root bone is a place in the skin's own list, but each bone after it one in the
      // skeleton. With skeleton bip001, spine, hand and a skin of spine and hand whose root is
      // spine, this gives 0, then the count 2, then 1 and 2. A bone that isn't found is -1.
      out.WriteInt(skinned->rootBone ? placeOf(skinned->bones(), skinned->rootBone.get()) : -1);
      out.WriteInt(int32_t(skinned->bones().size()));
      for (const Ref<Transform>& bone : skinned->bones()) out.WriteInt(placeOf(m_bones, bone.get()));
      out.WriteInt(T::FLAG_GAMEOBJECT_LOCAL_BOUND_TOKEN);
      out.WriteVector3(skinned->localBounds().center);
      out.WriteVector3(skinned->localBounds().extents);
    }
    out.WriteInt(T::FLAG_GAMEOBJECT_RENDERER_END_TOKEN);
  }

  void WriteAnimation(KerrowStream& out, int32_t id, const Animation& animation) {
    // Needs both a default clip and automatic play; such an animation takes its clips into the
    // file in either form.
    if (animation.defaultClip() && animation.playAutomatically) return WriteSelfStarting(out, id, animation);
    out.WriteInt(T::FLAG_GAMEOBJECT_ANIMATION_TOKEN);
    out.WriteInt(id);
    out.WriteBool(animation.playAutomatically);
    out.WriteInt(int32_t(animation.culling));
    out.WriteInt(int32_t(animation.states().size()));
    for (const Animation::State& state : animation.states())
      m_combined ? WritePlayed(out, animation, *state) : out.WriteInt(m_resources(*state->clip));
  }

  // Only this block has a clip that starts by itself: its first.
  static void WriteSelfStarting(KerrowStream& out, int32_t id, const Animation& animation) {
    const AnimationClip* first = animation.defaultClip();
    std::vector<Animation::State> states = animation.states();
    const auto isFirst = [&](const Animation::State& state) { return state->clip == first; };
    if (std::ranges::none_of(states, isFirst)) {
      states.push_back(std::make_shared<AnimationState>());
      states.back()->clip = animation.defaultClip();
    }
    // Brings the default clip to the front and keeps the order of the rest: idle, run, walk with
    // run as default becomes run, idle, walk.
    std::ranges::stable_partition(states, isFirst);
    KerrowStream block;
    block.WriteInt(0);
    block.WriteBool(true);
    block.WriteFloat(1);
    block.WriteInt(int32_t(animation.culling));
    block.WriteInt(int32_t(states.size()));
    for (const Animation::State& state : states) WritePlayed(block, animation, *state);
    out.WriteInt(T::FLAG_GAMEOBJECT_ANIMATOR_TOKEN);
    out.WriteInt(id);
    out.WriteBytes(block);
  }

  // The file holds clips alone, so each takes along how the animation plays it.
  static void WritePlayed(KerrowStream& out, const Animation& animation, const AnimationState& state) {
    // Name, wrap mode and speed are changed on a clone, as the clip itself may be used elsewhere.
    const Ref<AnimationClip> clip = as<AnimationClip>(cloneAsset(*state.clip));
    if (!state.name.empty()) clip->setName(state.name);
    if (state.wrapMode != WrapMode::Default) clip->wrapMode = state.wrapMode;
    // The state's mode goes before the clip's, and the clip's before the animation's.
    if (clip->wrapMode == WrapMode::Default) clip->wrapMode = animation.wrapMode;
    // Speed is worked into the times of the keys by division, which zero doesn't allow and a
    // negative one would turn around; the clip then keeps its own pace.
    if (state.speed <= 0)
      logWarning("left out, as such files can't hold it: the speed of " + clip->name());
    else
      for (const BoundCurve& curve : state.clip->curves())
        clip->bind(curve.path, curve.className, curve.property, Faster(curve.curve, state.speed));
    WriteClip(out, *clip);
    destroyNow(clip);
  }
  static Curve Faster(Curve curve, float speed) {
    std::vector<CurveKey> keys = curve.keys();
    // A tangent is value per time, so it grows as the times shrink: at speed 2 a key at 1 with
    // tangent 3 moves to 0.5 with tangent 6.
    for (CurveKey& key : keys) key.time /= speed, key.inTangent *= speed, key.outTangent *= speed;
    curve.setKeys(std::move(keys));
    return curve;
  }

  const bool m_combined;
  // Held by reference, so it must outlive the writer.
  const NumberOf& m_resources;
  std::vector<const Transform*> m_nodes, m_bones;
  std::vector<Reference> m_references;
  Places<Object> m_ids;
  Places<Mesh> m_meshes;
  Places<Material> m_materials;
  Places<Texture2D> m_textures;
};

}  // namespace

Bytes WriteTemplate(const SceneObject& root, TemplateForm form, const NumberOf& resources) {
  // A new writer for each template, since its lists are never emptied and the numbers would go on
  // from the last one.
  return TemplateWriter(form, resources).Write(root);
}

}  // namespace client
