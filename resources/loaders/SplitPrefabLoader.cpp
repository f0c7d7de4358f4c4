/*
 * Fetches the parts of a template that lie in other resources: the stream holds their numbers, and
 * GetResourceFromList turns each into a resource. A clip, material or template that is missing or
 * of the wrong kind ends the load with an error. For templates of the interface only the
 * material's number is noted.
 */
#include "resources/loaders/SplitPrefabLoader.h"

#include "resources/templates/IEngineGameObjectResource.h"

namespace client {

Steps SplitPrefabLoader::LoadAnimation(AnimationConstructor& animation) {
  for (int32_t left = m_stream->ReadCount(4); left > 0; --left) {
    const ResourcePtr resource = GetResourceFromList(m_stream->ReadInt());
    if (!resource || resource->GetResInfo()->m_Type != eResType::eAnim) FailWith("Load Animation Clip fail");
    animation.vAnimationClips.push_back(InstanceAs<AnimationClip>(resource->InstantiateGameObjectAndCombine(0)));
  }
  // With no co_await in the body, this is what makes the function a coroutine.
  co_return;
}

Steps SplitPrefabLoader::LoadMaterial(IRendererConstructor& renderer) {
  renderer.matId = m_stream->ReadInt();
  if (m_bIsUI) co_return;
  const ResourcePtr resource = GetResourceFromList(renderer.matId);
  if (!resource || resource->GetResInfo()->m_Type != eResType::eMaterial) FailWith("Load Material fail");
  renderer.mat = m_dResourcesNeeded.Share<Material>(renderer.matId);
}

std::shared_ptr<IEngineGameObjectResource> SplitPrefabLoader::ReadTemplate() {
  const auto found = std::dynamic_pointer_cast<IEngineGameObjectResource>(GetResourceFromList(m_stream->ReadInt()));
  if (!found) throw Failed("a template is missing");
  return found;
}

void SplitPrefabLoader::LoadReferencePrefabs() {
  // An entry takes at least 12 bytes: the parent, its own number and the template's, 4 each.
  for (int32_t left = m_stream->ReadCount(12); left > 0; --left) {
    const int32_t parent = m_stream->ReadInt();
    m_stream->ReadInt();  // the reference's own number
    m_prefabDatas->vReferenceConstructor.push_back({parent, ReadTemplate()});
  }
}

void SplitPrefabLoader::LoadReferencePrefabsInJoint() {
  for (int32_t left = m_stream->ReadCount(8); left > 0; --left) {
    std::string path;
    // Each part gets a bar in front, the first too: root and hand give |root|hand.
    for (int32_t parts = m_stream->ReadCount(2); parts > 0; --parts) path += "|" + m_stream->ReadString();
    m_prefabDatas->vReferInJointConstructor.push_back({path, ReadTemplate()});
  }
}

}  // namespace client
