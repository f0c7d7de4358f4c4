/*
 * Turns the bytes of one cut's file into its record, and keeps the sound events that the record
 * names acquired from PreloadSounds until _DestoryRes releases them.
 */
#include "cutscenes/CutScenesResource.h"

#include <ranges>

#include "cutscenes/data/CutSceneData.h"
#include "objects/sound/SoundSingleton.h"
#include "resources/ResourceSingleton.h"

namespace client {

void CutScenesResource::Register() {
  ResourceSingleton::Inst()->RegManager<CutScenesResource>(eResType::eCutScene, "cutscenes", 30);
}

bool CutScenesResource::_LoadByCustom() {
  if (!GetStream() || GetStream()->Length() == 0) return false;
  auto data = std::make_shared<CutSceneData>();
  data->Load(*GetStream());  // one that is too new has no items, and ends as it begins
  // Set only after Load has returned, because IsLoaded goes by this pointer alone.
  mCutSceneData = std::move(data);
  return true;
}

void CutScenesResource::PreloadSounds() {
  if (!mCutSceneData || !m_sounds.empty()) return;
  for (const std::string& name : mCutSceneData->GetAllCutSceneSounds() | std::views::reverse) {
    const std::shared_ptr<SoundEvent> event = name.empty() ? nullptr : SoundSingleton::Inst()->eventOrError(name);
    if (!event) continue;
    event->AcquireEvent();
    m_sounds.push_back(event);
  }
}

void CutScenesResource::_DestoryRes() {
  // The list is emptied first, so that each acquired event is released once; one that has ended
  // meanwhile is passed over.
  for (const auto& held : std::exchange(m_sounds, {}))
    if (const auto event = held.lock()) event->ReleaseEvent();
  mCutSceneData = nullptr;
}

}  // namespace client
