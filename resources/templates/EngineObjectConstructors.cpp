/*
 * Turns what the loader has stored into components on the nodes of the master copy. Renderers
 * first need their mesh and material, which LoadRelativeResource checks or completes. Scripts
 * named by the file check their field names in Set, while filling, but their values only in
 * Instantiate, when there is an object to write them to. Assets made for one template are kept in
 * m_own and end with their constructor.
 */
#include "resources/templates/EngineObjectConstructors.h"

#include "components/CustomAnimationController.h"
#include "core/LDebug.h"
#include "platform/base/number.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/sprite/sprite_renderer.h"
#include "platform/object/scene_object.h"
#include "resources/templates/DroppedFields.h"

namespace client {

// Destroys what went through Own and leaves shared assets alone. The members of derived classes,
// such as vAnimationClips, are already gone when this runs.
IEngineObjectConstructor::~IEngineObjectConstructor() {
  for (const Ref<Object>& asset : m_own) destroyNow(asset);
}

Component* AnimationConstructor::Instantiate(SceneObject& node, InstantiatedObjects&) {
  auto& animation = node.add<Animation>();
  animation.playAutomatically = bPlayAutomatically;
  animation.culling = tCullingType;
  for (const Ref<AnimationClip>& clip : vAnimationClips)
    if (clip) animation.addClip(*clip);
  return &animation;
}

Component* MergeEffectConstructor::Instantiate(SceneObject& node, InstantiatedObjects&) {
  auto& player = node.add<CustomAnimationController>();
  player.InitCombineData(dMergeEffectData);
  return &player;
}

// tScriptType must be set before the first call. The class's real fields come first, so a name in
// the dropped table still counts if the class has it. A field that is set twice is stored twice,
// and the later value wins.
void ReflectionConstructor::Set(const std::string& field, Value value) {
  const Field* found = tScriptType->field(field);
  if (!found && IsDroppedField(*tScriptType, field)) return;
  if (!found) throw BadData(tScriptType->name() + " has no field " + field);
  vScriptValues.emplace_back(found, std::move(value));
}

Component* ReflectionConstructor::Instantiate(SceneObject& node, InstantiatedObjects&) {
  Component* script = tScriptType->isA(classOf<KerrowBehaviour>()) ? node.add(*tScriptType) : nullptr;
  if (!script) {
    LDebug::Error(tScriptType->name() + " script missing");
    return nullptr;
  }
  // The fields are filled before the component gets its enabled state.
  for (const auto& [field, value] : vScriptValues)
    if (!field->type->unbox(field->in(static_cast<Object*>(script)), value))
      throw BadData(tScriptType->name() + "." + field->name + " can't be " + value.text());
  if (!sScriptName.empty()) script->setName(sScriptName);
  script->setEnabled(bEnable);
  return script;
}

bool IRendererConstructor::LoadRelativeResource(const NeededResources& resources) {
  if (dynamic_cast<SpriteRendererConstructor*>(this)) return true;  // needs neither
  // A material that the loader has set directly needs no lookup, whatever matId is.
  if (mesh && mat) return true;
  if (mesh && resources.Get(matId)) {
    mat = resources.Share<Material>(matId);
    return true;
  }
  // The first cause that applies is logged. With a mesh and matId 7, but no resource 7, it is the
  // last message.
  LDebug::Error(!mesh         ? "resource has unsolved mesh error"
                : matId == -1 ? "resource has unsolved material error"
                              : "perfab has " + toText(matId) + " resource but missing in resourcerelationship");
  return false;
}

Component* MeshRendererConstructor::Instantiate(SceneObject& node, InstantiatedObjects&) {
  node.add<MeshFilter>().setSharedMesh(mesh.get());
  auto& renderer = node.add<MeshRenderer>();
  renderer.setSharedMaterial(mat.get());
  renderer.castShadows = 0;
  renderer.receiveShadows = false;
  return &renderer;
}

// The material of an interface's template is found only after the master is built.
void MeshRendererConstructor::SetDataToInstantiate(const InstantiatedObjects& master) {
  // By the component's own number, so the master must have it registered by then. With matId -1
  // the material was known before Instantiate and stays as it is.
  auto* renderer = as<Renderer>(master.dInstantiatedObjects.get(nObjectId));
  if (renderer && matId != -1) renderer->setSharedMaterial(mat.get());
}

Component* SkinMeshRendererConstructor::Instantiate(SceneObject& node, InstantiatedObjects& master) {
  auto& renderer = node.add<SkinnedMeshRenderer>();
  renderer.setSharedMesh(mesh.get());
  renderer.setSharedMaterial(mat.get());
  // The skeleton's transforms must be in the master before this runs.
  const std::vector<Ref<Transform>>& skeleton = master.bJointInst.vBone;
  std::vector<Ref<Transform>> bones;
  for (const int32_t index : vBoneIndex) {
    // A bone that isn't found keeps its place as null, so that the later ones still match the
    // mesh's numbering. With 5 bones in the skeleton, {2, 9, 3} gives bone 2, null and bone 3.
    bones.push_back(index >= 0 && size_t(index) < skeleton.size() ? skeleton[size_t(index)] : nullptr);
    if (!bones.back()) LDebug::Error("Fail in bone searching ->(" + node.name() + ")");
  }
  // Counts in bones, not in the skeleton: with vBoneIndex {4, 2} and root index 1 it is skeleton
  // bone 2. It must be read before bones is moved away below.
  if (iRootBoneIndex >= 0 && size_t(iRootBoneIndex) < bones.size()) renderer.rootBone = bones[size_t(iRootBoneIndex)];
  renderer.setBones(std::move(bones));
  if (LocalBound) renderer.setLocalBounds(*LocalBound);
  renderer.castShadows = 0;
  renderer.receiveShadows = false;
  return &renderer;
}

// Only the shader of its material counts; without one all sprites share theirs.
Component* SpriteRendererConstructor::Instantiate(SceneObject& node, InstantiatedObjects&) {
  auto& renderer = node.add<SpriteRenderer>();
  if (mat) renderer.setSharedMaterial(Own(create<Material>(&mat->shader())));
  return &renderer;
}

}  // namespace client
