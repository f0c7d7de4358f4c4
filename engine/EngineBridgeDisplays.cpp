// What the facade does for displays beyond handing calls on: loading them ahead, and the developers' switches.
#include <set>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "effects/combines/ElementCombineSingleton.h"
#include "engine/EngineBridge.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/sound/SoundSingleton.h"
#include "objects/tables/DisplayConfigCsv.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "render/RenderSingleton.h"
#include "resources/LoadProcess.h"
#include "resources/ResourceSingleton.h"

namespace client {

// --- Loading ahead

// The model and what hangs on it from the start.
static std::vector<int32_t> templatesOf(const DISPLAYCONFIG& row) {
  // The model's own id comes first, then the ids attached to each bone. An id that occurs twice
  // stays twice: model 10 with 20, 21 and 10 on one bone gives 10, 20, 21, 10. The list is never
  // empty, as the model's id is put in unconditionally.
  std::vector<int32_t> ids{row._uResID};
  for (const auto& [bone, attached] : row._mapDefaultDisplay) ids.insert(ids.end(), attached.begin(), attached.end());
  return ids;
}

// Shared by loading and unlocking, so an unknown display id gets the same warning in both. The
// result is then null, and the callers go on without that display.
static auto rowToPreload(int32_t displayId) {
  const auto row = DisplayConfigCsv::Table()->GetDisplayCSV(displayId);
  if (!row) LDebug::Warning("PreLoadResource 形象信息没找到 displayID = ", displayId);
  return row;
}

static void preloadDisplay(LoadProcess& process, int32_t displayId, bool lock) {
  const auto row = rowToPreload(displayId);
  if (!row) return;
  for (const int32_t id : templatesOf(*row)) {
    const std::string label = id == row->_uResID ? "跳地图预加载形象资源" : "跳地图预加载形象的预编辑挂接物的资源";
    // An id without a resource is left out with a warning, and the rest of the display is still
    // loaded.
    if (EngineBridge::HasResource(id))
      process.AddNeedDownLoadResources(id, 1, lock, label);
    else
      LDebug::Warning("PreLoadResource: a resource of the display " + toText(displayId) + " doesn't exist: ", id);
  }
  // These clips go in without the check above and without a label.
  for (const int32_t id : DisplayEquipment::FirstClipsOf(*row)) process.AddNeedDownLoadResources(id, 1, lock);
}

void EngineBridge::PreLoadResource(const std::vector<int32_t>& displayID, const std::vector<int32_t>& elementIds,
                                   bool bLockRes, const std::vector<std::string>& soundName) {
  if (!m_newPreLoadProcess) m_newPreLoadProcess = std::make_unique<LoadProcess>();
  m_newPreLoadProcess->m_bDone = false;  // it may grow after its end
  for (const int32_t id : ElementCombineSingleton::Inst()->GetElementsNeedResIDs(elementIds))
    m_newPreLoadProcess->AddNeedDownLoadResources(id, 1, bLockRes, std::string("跳地图预加载元素资源"));
  for (const int32_t id : displayID) preloadDisplay(*m_newPreLoadProcess, id, bLockRes);
  // Sounds don't join the batch: GetPreLoadProgress doesn't count them, bLockRes doesn't reach
  // them, and UnLockResource leaves them alone. UnloadSounds is their counterpart.
  PreloadSounds(soundName);
}

void EngineBridge::PreloadSounds(const std::vector<std::string>& soundName) {
  for (const std::string& name : soundName) SoundSingleton::Inst()->PreloadSound(name);
}

void EngineBridge::UnloadSounds(const std::vector<std::string>& soundNames) {
  for (const std::string& name : soundNames) SoundSingleton::Inst()->UnloadSound(name);
}

float EngineBridge::GetPreLoadProgress() { return m_newPreLoadProcess ? m_newPreLoadProcess->GetPercent() : 1; }

void EngineBridge::UnLockResource(const std::vector<uint32_t>& roleHandle, const std::vector<int32_t>& displayID,
                                  const std::vector<int32_t>& elementIds) {
  // A set, because displays, effects and roles may share resources: if two displays both need 20,
  // it is unlocked once in this call.
  std::set<int32_t> ids;
  const auto add = [&](const std::vector<int32_t>& some) { ids.insert(some.begin(), some.end()); };
  add(ElementCombineSingleton::Inst()->GetElementsNeedResIDs(elementIds));
  // Collects from the same two sources as preloadDisplay. A resource that is added there must be
  // added here too, or its lock would stay.
  for (const int32_t displayId : displayID)
    if (const auto row = rowToPreload(displayId)) add(templatesOf(*row)), add(DisplayEquipment::FirstClipsOf(*row));
  // For living displays the ids come from their equipment, not from the table row. A handle
  // without a display is skipped with a warning.
  for (const uint32_t handle : roleHandle)
    if (DisplayObjectVx* role = GetDisplayObject(handle))
      add(role->equipment().GetNeededResID());
    else
      LDebug::Warning("PreLoadResource 无效的角色handle = ", handle);
  // Resets the whole batch, whatever ids were passed in, before the locks go. The object itself
  // stays, so the next PreLoadResource fills the same one.
  if (m_newPreLoadProcess) m_newPreLoadProcess->ResetLoadProcess();
  for (const int32_t id : ids) ResourceSingleton::Inst()->UnLockResource(id);
}

// An unknown display gives false, without the warning of rowToPreload. The first clips aren't
// looked at, so true says nothing about them.
bool EngineBridge::HasResourceByDisplayId(int32_t displayId) {
  const auto row = DisplayConfigCsv::Table()->GetDisplayCSV(displayId);
  return row && std::ranges::all_of(templatesOf(*row), HasResource);
}

// --- One display

void EngineBridge::ForceShowDisplay(uint32_t handle) {
  DisplayObjectVx* display = GetDisplayObject(handle);
  if (!display) return LDebug::Error("EngineBridge.ForceDisplayShow Invalid display handle = ", handle);
  display->visibility().SetShow(true);
  display->visibility().SetVisible(true);
  display->visibility().ForceUnShield();
}

bool EngineBridge::IsDisplayReallyShow(uint32_t handle, bool ignore_mbVisible) {
  const DisplayObjectVx* display = GetDisplayObject(handle);
  return display && display->visibility().IsDisplayReallyShow(ignore_mbVisible);
}

// --- All of them

void EngineBridge::SetFov(float fov) {
  // Must be written before the two calls below, which aren't handed the new value.
  RenderConfig::FOV = fov;
  RenderSingleton::Inst()->UpdateConfig();
  ObjectSingleton::Inst()->OnMapScaleChange();
}

void EngineBridge::SetShadowInfo(bool bTrueWorldShadow, Vec4 dir) {
  GlobalConfig::s_DefaultShadowHeight = dir.w;
  ObjectSingleton::Inst()->ApplyShadowSetting(dir, bTrueWorldShadow);
}

static void setCaching(const char* label, bool& flag, bool on, eObjectType objects, int32_t count, eResType resources) {
  // Asking for the current state does nothing at all, so a changed `count` isn't passed on until
  // caching is switched off and on again.
  if (flag == on) return;
  // The flag is changed inside this log call; without the line the switch would never flip. It
  // changes even if there is no factory or manager below.
  logInfo(label + toText(flag = on));
  if (ObjectFactory* factory = ObjectSingleton::Inst()->GetObjectFactory(objects)) {
    // The limit falls to 0 before the cache is emptied. Objects are released ahead of the
    // resources below, since a resource that is still referred to isn't one for
    // UnLoadUnRefResource.
    factory->Debug_SetCacheMax(on ? count : 0);
    if (!on) factory->ReleaseCache();
  }
  if (ResourceManager* manager = ResourceSingleton::Inst()->GetManager(resources)) {
    manager->SetCacheTime(on ? 30 : 0);
    if (!on) manager->UnLoadUnRefResource();
  }
}

void EngineBridge::Debug_SetCacheModel(bool bCache) {
  // The flag goes by reference, so setCaching changes the global setting itself.
  setCaching("Debug_SetCache Model ", GlobalConfig::s_CacheModel, bCache, eObjectType::eModelObject,
             GlobalConfig::s_nModelCacheMax, eResType::eModel);
}

void EngineBridge::Debug_SetCacheEffect(bool bCache) {
  setCaching("Debug_SetCache Effect ", GlobalConfig::s_CacheEffect, bCache, eObjectType::eEffectObject,
             GlobalConfig::s_nEffectCacheMax, eResType::eEffect);
}

}  // namespace client
