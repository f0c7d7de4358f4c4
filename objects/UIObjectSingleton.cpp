/*
 * Finds interface resources by name, loads each through ResourceSingleton and makes instances for
 * those who ask. The Create and PreLoad methods all go through ask, which answers at once when the
 * resource is loaded. Otherwise the caller is queued, under its name in m_dicAllCreatedUI while
 * the resource loads, or in m_refused when no load could be started. SingletonUpdate empties both
 * queues, and a finished load also triggers serveEnded directly. Names resolve through the table
 * only after OnEngineInitedAndProLoadResLoaded has fetched it.
 */
#include "objects/UIObjectSingleton.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "platform/base/log.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/gfx/texture/texture.h"
#include "platform/registry/registry.h"
#include "resources/Resource.h"
#include "resources/ResourceSingleton.h"
#include "resources/ui/UIInfoCsv.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

void addBlankWidget(SceneObject& effect) {
  // An effect that already has the widget keeps its size; the sorting group is switched on in
  // either case.
  if (!effect.get<UIBlankWidget>()) {
    UIBlankWidget& widget = effect.add<UIBlankWidget>();
    widget.setWidth(1);
    widget.setHeight(1);
  }
  effect.findOrAdd<SortingGroup>().setEnabled(true);
}

}  // namespace

// Asking

SceneObject* UIObjectSingleton::CreateUIByName(const std::string& name, int32_t useId, const Value& userData,
                                               const OnUIResourceLoaded& callback, int32_t weight, int32_t replaceExr,
                                               const Value& objExr) {
  return InstanceAs<SceneObject>(ask(name, {Wants::Template, callback, useId, userData}, {weight, replaceExr, objExr}));
}

SceneObject* UIObjectSingleton::CreateUIEffectByName(const std::string& name, int32_t useId, const Value& userData,
                                                     const OnUIResourceLoaded& callback, int32_t weight,
                                                     int32_t replaceExr, const Value& objExr) {
  return InstanceAs<SceneObject>(ask(name, {Wants::Effect, callback, useId, userData}, {weight, replaceExr, objExr}));
}

Texture* UIObjectSingleton::CreateUITextureByName(const std::string& name, int32_t useId, const Value& userData,
                                                  const OnUIResourceLoaded& callback, int32_t weight,
                                                  int32_t replaceExr, const Value& objExr) {
  return InstanceAs<Texture>(ask(name, {Wants::Picture, callback, useId, userData}, {weight, replaceExr, objExr}));
}

bool UIObjectSingleton::PreLoadUIResByName(const std::string& name, const OnUIResourceLoaded& callback, int32_t weight,
                                           int32_t replaceExr, const Value& objExr) {
  // For Wants::Resource the value is the resource itself, so anything but none means that it is
  // loaded. The callback isn't called in that case, not even on the first ask.
  return !ask(name, {Wants::Resource, callback}, {weight, replaceExr, objExr}).isNone();
}

bool UIObjectSingleton::mayAsk(const std::string& name, const Caller& caller) const {
  // In the order of Wants. The texts differ slightly, so that a log tells who asked.
  static constexpr struct {
    const char *noCallback, *unknown, *wrongType;
  } complaints[] = {
      {"没有设置ui资源加载完成后的px处理函数", "ui对象名字无法px查找到资源"},
      {"没有设置ui资源加载完px成后的处理函数", "ui对象名字无法查px找到资源", "给予的资源不存在或px者不是特效"},
      {"没有设置ui资源加载px完成后的处理函数", "ui对象名字无法px查找到资源", "资源不px存在或者不是贴图"},
      {"没有设置ui资源加载完成后px的处理函数", "名字无法在uiinfo表中查找到资源"},
  };
  // Indexed by Wants, so both must keep the same order. Templates and plain resources leave
  // wrongType null, which also switches off the type check below.
  const auto& complaint = complaints[size_t(caller.wants)];
  const auto refuse = [&name](const char* why) {
    LDebug::Error(why, name);
    return false;
  };
  const ResourcePtr known = GetUIResourece(name);
  // Only a name without a resource needs a callback. This guarantees that callers in m_refused
  // have one, as tell calls it without looking.
  if (!known && !caller.callback) return refuse(complaint.noCallback);
  // A loaded picture or effect needs neither the table nor the type check any more.
  if (complaint.wrongType && known && known->IsLoaded()) return true;
  const int32_t id = GetUIResourceId(name);
  if (id == 0) return refuse(complaint.unknown);
  if (!complaint.wrongType) return true;
  const eResType type = ResourceSingleton::Inst()->GetResourceType(id);
  const bool fits = caller.wants == Wants::Picture ? type == eResType::eTex
                                                   : type == eResType::eEffect || type == eResType::ePlumeResource;
  return fits || refuse(complaint.wrongType);
}

Value UIObjectSingleton::ask(const std::string& name, Caller caller, Fetch fetch) {
  if (!mayAsk(name, caller)) return {};
  ResourcePtr resource = GetUIResourece(name);
  const bool first = !resource;
  if (first) {
    GlobalConfig::CurrentCreateObjType = -1;
    resource =
        ResourceSingleton::Inst()->LoadResourceByID(GetUIResourceId(name), bind<&UIObjectSingleton::onResourceLoaded>(),
                                                    fetch.weight, fetch.replaceExr, fetch.objExr);
    // No load was started, so nothing is recorded under the name and a later ask tries again. The
    // caller is told by serveRefused, not from within its own call.
    if (!resource) {
      m_refused.emplace_back(name, std::move(caller));
      return {};
    }
    m_dicAllCreatedUI.set(name, {resource});
    // serveEnded looks only at names in m_loading, so one that is left out would never have its
    // waiting callers served.
    if (!resource->IsLoaded()) m_loading.push_back(name);
  }
  if (!resource->IsLoaded()) {
    // Without a callback there is nobody to tell; the load goes on all the same.
    if (caller.callback) m_dicAllCreatedUI[name].waiting.push_back(std::move(caller));
    return {};
  }
  const Value made = instance(resource, caller.wants);
  // A resource that is loaded on the very first ask reaches the caller twice, by callback and as
  // the result. Both are the same instance, counted once.
  if (first && caller.wants != Wants::Resource) caller.callback(made, caller.useId, caller.userData);
  return made;
}

bool UIObjectSingleton::CheckByData(const std::string& name, int32_t resId) {
  const ResInfoPtr row = ResourceSingleton::Inst()->GetResInfo(resId);
  if (!row || row->m_Type != eResType::ePlumeResource) return false;
  const ResourcePtr resource = ResourceSingleton::Inst()->_ImpLoadResourceByID(row, {});
  if (!resource) return false;
  // The new resource takes the place of the old before the old one is unloaded. Callers waiting
  // under the name stay queued.
  ResourceSingleton::Inst()->UnLoadResource(std::exchange(m_dicAllCreatedUI[name].resource, resource));
  // Done even when the resource is loaded already, so that serveEnded serves those callers. The
  // name may then be listed twice, which is harmless: the second turn finds no callers left or no
  // record.
  m_loading.push_back(name);
  return true;
}

Value UIObjectSingleton::instance(const ResourcePtr& resource, Wants wants) {
  if (wants == Wants::Resource) return resource;
  const Value made = resource->InstantiateGameObjectAndCombine(
      wants == Wants::Picture ? eCullLayerDefine::eCL_IgnoreRaycast : eCullLayerDefine::eCL_UI);
  auto* object = InstanceAs<SceneObject>(made);
  // Only scene objects count, so textures leave the number alone. DestroyUIByName makes the same
  // distinction when it counts down.
  if (object) ++m_nUIObjectNums;
  if (object && wants == Wants::Effect) addBlankWidget(*object);
  return made;
}

// The try covers the whole body, so a standard exception from one callback is logged and the
// remaining callers still get their turn.
void UIObjectSingleton::tell(const std::string& name, const Caller& caller, const ResourcePtr& resource) try {
  caller.callback(resource ? instance(resource, caller.wants) : Value(), caller.useId, caller.userData);
} catch (const std::exception& e) {
  logException("after " + name + " has loaded", e);
}

// Whoever asks again at once waits for the next frame.
void UIObjectSingleton::serveRefused() {
  // The count is taken before any callback runs: with two entries, of which the first asks again,
  // two are told and the third stays. The check for empty is needed because a callback may remove
  // entries through DestroyUIByName.
  for (size_t left = m_refused.size(); left > 0 && !m_refused.empty(); --left) {
    const auto [name, caller] = std::move(m_refused.front());
    // Taken out before the call, since the callback may change m_refused.
    m_refused.erase(m_refused.begin());
    tell(name, caller, nullptr);
  }
}

// A damaged resource calls nobody, so this looks in every frame too. One that is missing may still come. Whoever asks
// again at once waits for the next frame here as well.
void UIObjectSingleton::serveEnded() {
  // The list is swapped out first, because callbacks may start new loads and so add to m_loading
  // during the loop.
  for (const std::string& name : std::exchange(m_loading, {})) {
    const ResourcePtr resource = GetUIResourece(name);
    // The name was destroyed while it loaded, so it is dropped from the list here.
    if (!resource) continue;
    if (!resource->IsLoaded() && (!resource->IsLoadEnd() || resource->IsMissing())) {
      m_loading.push_back(name);
      continue;
    }
    // Must be taken before DestroyUIByName, which clears the waiting callers; those of a failed
    // load still have to be told.
    const std::vector<Caller> waiting = std::exchange(m_dicAllCreatedUI[name].waiting, {});
    // Forgetting a failed name lets the next ask start a new load.
    if (!resource->IsLoaded()) DestroyUIByName(name, nullptr, true);
    for (const Caller& caller : waiting) tell(name, caller, resource->IsLoaded() ? resource : nullptr);
  }
}

void UIObjectSingleton::DestroyUIByName(const std::string& name, Object* instance, bool unload) {
  // Comes before the lookup, as a refused name may have no record.
  std::erase_if(m_refused, [&name](const auto& one) { return one.first == name; });
  Named* named = m_dicAllCreatedUI.find(name);
  if (!named) return;
  // A copy, because erasing the record below would take the resource with it.
  const ResourcePtr resource = named->resource;
  named->waiting.clear();
  if (instance) {
    // Has to be asked while the instance still exists.
    if (instance->is<SceneObject>()) --m_nUIObjectNums;
    resource->DestroyGameObject(instance);
  }
  if (!unload) return;
  m_dicAllCreatedUI.erase(name);
  ResourceSingleton::Inst()->UnLoadResource(resource);
}

// Questions

int32_t UIObjectSingleton::GetUIResourceId(const std::string& name) const {
  // Before the table is fetched every name gives 0, just like a missing row.
  const UIINFO_STRUCT* row = m_uiCsv ? m_uiCsv->GetUICSV(name) : nullptr;
  return row ? row->iResId : 0;
}

bool UIObjectSingleton::UIResourceIsExit(const std::string& name, bool logErr) const {
  if (const int32_t id = GetUIResourceId(name)) return ResourceSingleton::Inst()->HasResource(id);
  if (logErr) LDebug::Warning("UIInfo表查找px不到UI ，", name);
  return false;
}

ResourcePtr UIObjectSingleton::GetUIResourece(const std::string& name) const {
  const Named* named = m_dicAllCreatedUI.find(name);
  return named ? named->resource : nullptr;
}

bool UIObjectSingleton::IsAwaited(const std::string& name) const {
  const Named* named = m_dicAllCreatedUI.find(name);
  // serveEnded takes the waiting callers out before it calls them, so during those callbacks the
  // name counts as awaited only if somebody asked again.
  return (named && !named->waiting.empty()) ||
         std::ranges::any_of(m_refused, [&name](const auto& one) { return one.first == name; });
}

float UIObjectSingleton::GetUIProcessByName(const std::string& name) const {
  if (GetUIResourceId(name) == 0) {
    LDebug::Error("ui对象名字无法查找到资源", name);
    return -1;
  }
  const ResourcePtr resource = GetUIResourece(name);
  // Only the upper end is limited: 1.2 becomes 1.
  return resource ? std::min(resource->GetDownLoadProcess(), 1.f) : -1;
}

// Its life

void UIObjectSingleton::InitSingleton() {
  // This only registers how the table is created; it is fetched later, once the engine is ready.
  if (GlobalConfig::s_EngineMode == 0)
    CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::eUIInfo, "uiinfo", UIInfoCsv::CreateCSV);
}

void UIObjectSingleton::OnEngineInitedAndProLoadResLoaded() {
  if (!m_uiCsv) m_uiCsv = CsvWrapperManager::Inst()->GetOrCreateCsv<UIInfoCsv>(eAllCSV::eUIInfo);
}

void UIObjectSingleton::SingletonUpdate(float, float) {
  serveRefused();
  serveEnded();
}

void UIObjectSingleton::UnInitSingleton() {
  // Fired while the records still exist, so listeners can give their instances back. The swap
  // keeps the event from firing twice.
  fireAll("ending the interface", std::exchange(ending, {}));
  const auto all = std::exchange(m_dicAllCreatedUI, {});
  // The resource singleton may be gone already; then the records are just dropped.
  if (ResourceSingleton* resources = ResourceSingleton::Inst())
    for (const auto& [name, named] : all) resources->UnLoadResource(named.resource);
  m_loading.clear();
  m_refused.clear();
  m_nUIObjectNums = 0;
}

void UIObjectSingleton::describe(ClassOf<UIObjectSingleton>& c) {
  using U = UIObjectSingleton;
  c.name("Varnel.ObjectSystem.UIObjectSingleton").open("Inst", &U::Inst);
  c.msg("GetUIResourceId", &U::GetUIResourceId).msg("UIResourceIsExit", &U::UIResourceIsExit);
  c.msg("GetUIProcessByName", &U::GetUIProcessByName).msg("GetUIObjectNums", &U::GetUIObjectNums);
  c.msg("CheckByData", &U::CheckByData).msg("DestroyUIByName", &U::DestroyUIByName);
  FOR_SCRIPTS(GetUIResourece);
}

}  // namespace client
