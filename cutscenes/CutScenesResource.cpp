#include "cutscenes/CutScenesResource.h"

#include "cutscenes/data/CutSceneData.h"
#include "objects/sound/SoundSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

void CutScenesResource::Register() {
  ResourceSingleton::Inst()->RegManager(eResType::eCutScene, std::make_unique<ResourceManagerOf<CutScenesResource>>(
                                                                 eResType::eCutScene, "cutscenes", 30));
}

bool CutScenesResource::_LoadByCustom() {
  if (!GetStream() || GetStream()->Length() == 0) return false;
  auto data = std::make_shared<CutSceneData>();
  data->Load(*GetStream());  // one that is too new has no items, and ends as it begins
  mCutSceneData = std::move(data);
  return true;
}

void CutScenesResource::PreloadSounds() {
  if (!mCutSceneData || !m_preloadedSounds.empty()) return;
  for (const std::string& name : mCutSceneData->GetAllCutSceneSounds())
    if (!name.empty() && SoundSingleton::Inst()->PreloadSound(name)) m_preloadedSounds.push_back(name);
}

void CutScenesResource::_DestoryRes() {
  SoundSingleton* sounds = SoundSingleton::Inst();
  for (const std::string& name : std::exchange(m_preloadedSounds, {}))
    if (sounds && sounds->Collection()) sounds->UnloadSound(name);
  mCutSceneData = nullptr;
}

}  // namespace client
