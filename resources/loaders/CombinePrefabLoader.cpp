/*
 * Reads the parts of a template one after the other from a single stream, pausing between them.
 * LoadInnerResource() chooses by token; textures gather in m_vTextures, which is handed to each
 * material loader, and LoadMaterial() gives a renderer its material by number from
 * m_vMaterialLoaders. Both lists only grow, so a number stays valid.
 */
#include "resources/loaders/CombinePrefabLoader.h"

#include "components/animation/AnimationDataParseUtil.h"

namespace client {

constexpr int32_t c_nLoadAnimationBreak = 3;  // clips between two looks at the clock
constexpr uint32_t kSmallestClip = 21;

Steps CombinePrefabLoader::LoadInnerResource(int32_t token) {
  switch (token) {
    case FLAG_PREFAB_INNER_RESOURCE_TEXTURE_TOKEN:
      co_await LoadTextures();
      break;
    case FLAG_PREFAB_INNER_RESOURCE_MATERIAL_TOKEN:
      co_await LoadMaterials(m_stream->ReadCount(4));
      break;
    case FLAG_PREFAB_INNER_RESOURCE_PREFAB_TOKEN:  // further templates that nothing refers to
      for (int32_t left = m_stream->ReadCount(4); left > 0; --left) {
        // It has to be read to get past it in the stream; the result goes away with the loader.
        CombinePrefabLoader unused(m_sResourceName, m_stream, m_bParseAtOnce);
        co_await LoadWithin(unused, "Load Prefab fail");
      }
      break;
    default:
      co_await PrefabLoader::LoadInnerResource(token);
  }
}

// One that can't be made leaves its place empty.
Steps CombinePrefabLoader::LoadTextures() {
  for (int32_t left = m_stream->ReadCount(4); left > 0; --left) {
    m_vTextureLoaders.push_back(
        std::make_unique<TextureLoader>(m_sResourceName, m_stream, TextureLoader::NextHandle()));
    co_await LoadWithin(*m_vTextureLoaders.back(), "Load texture fail");
    m_vTextures.push_back(m_vTextureLoaders.back()->GetResult());
    co_await Pause();
  }
}

Steps CombinePrefabLoader::LoadMaterials(int32_t count) {
  for (; count > 0; --count) {
    m_vMaterialLoaders.push_back(
        std::make_unique<CombineMaterialLoader>(m_sResourceName, m_stream, m_bParseAtOnce, m_vTextures));
    co_await LoadWithin(*m_vMaterialLoaders.back(), "Load Material fail");
  }
}

// Older files have a renderer's material right there.
Steps CombinePrefabLoader::LoadMaterial(IRendererConstructor& renderer) {
  // Before version 3 the material about to be read is appended, so with four loaders present its
  // number is 4.
  size_t index = m_vMaterialLoaders.size();
  if (m_version >= 3)
    index = size_t(m_stream->ReadInt());
  else
    co_await LoadMaterials(1);
  // A negative number from the file has become a huge size_t and fails this test too.
  if (index >= m_vMaterialLoaders.size()) FailWith("Load Material fail");
  renderer.mat = m_vMaterialLoaders[index]->GetResult();
}

Steps CombinePrefabLoader::LoadAnimation(AnimationConstructor& animation) {
  const int32_t count = m_stream->ReadCount(kSmallestClip);
  for (int32_t i = 1; i <= count; ++i) {
    animation.OwnClip(AnimationDataParseUtil::LoadAnimationToClipByStream(*m_stream));
    // As i starts at 1, the clock is looked at after clips 3, 6, 9 and so on.
    co_await Pause(i % c_nLoadAnimationBreak == 0);
  }
}

void CombinePrefabLoader::LoadReferencePrefabs() {
  Fail("出于效率考虑不再支持合并资源的节点信息缓存，请重新打包" + m_sResourceName);
}

}  // namespace client
