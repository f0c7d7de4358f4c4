/*
 * Splits a file into templates and builds those asked for, within a time budget. SetStream only
 * makes a loader for each; TryGetUIInstBundle queues an id, and _LoadByCustomByTimeOut takes the
 * front of the queue through parsing and building. Whoever asked gets the bundle by asking again.
 */
#include "resources/ui/UIDataResource.h"

#include "core/GF.h"
#include "core/config/Enumerations.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "resources/loaders/SplitPrefabLoader.h"
#include "resources/templates/MasterCopy.h"

namespace client {

bool UIDataResource::Compress() const { return PlatformDefine::EngineRuntimePlatform() == eEnginePlatform::eFlash; }

void UIDataResource::SetStream(StreamPtr b) {
  Resource::SetStream(std::move(b));
  // The number is -1 until a file was split, so a later stream, or null, leaves the templates as
  // they are.
  if (!GetStream() || m_nUINum >= 0) return;
  KerrowStream& file = *GetStream();
  if (file.Length() == 0) return logError("资源不存在 资源" + GetOrgName());
  OrderedMap<int32_t, Template> all;
  for (int32_t left = file.ReadCount(8); left > 0; --left) {
    const auto [one, isNew] = all.add(file.ReadInt());
    if (!isNew) throw BadData("a template stands twice in " + GetOrgName());
    one->loader = std::make_shared<SplitPrefabLoader>(GetOrgName(), std::make_shared<KerrowStream>(file.ReadStream()),
                                                      false, true);
  }
  // Filled aside and moved at the end, so that a file that throws midway leaves no half list.
  m_templates = std::move(all);
  m_nUINum = int32_t(m_templates.size());
}

bool UIDataResource::TryGetUIInstBundle(int32_t uiIndex, UIInstBundle& bundle) {
  if (m_nUINum < 0) return false;
  Template* one = m_templates.find(uiIndex);
  if (!one) {
    logError("不存在的Id " + toText(uiIndex) + "请检查打包报错log");
    return false;
  }
  if (one->built) {
    bundle = *one;
  } else if (!one->queued && m_vFirstLoadUIs.size() < c_nMaxFirstLoadNum) {
    // Each id waits only once. With five waiting, a sixth isn't noted at all and has to be asked
    // for again.
    one->queued = true;
    m_vFirstLoadUIs.push_back(uiIndex);
  }
  return one->built;
}

bool UIDataResource::_LoadByCustomByTimeOut(float, float timeOut) {
  if (m_vFirstLoadUIs.empty()) return false;
  // Time counts from the beginning of the frame, so what other work used of it is gone.
  while (!m_vFirstLoadUIs.empty() && GF::Seconds() - GF::FrameBegin() < timeOut) {
    const int32_t key = m_vFirstLoadUIs.front();
    Template& one = m_templates[key];
    if (!one.UIData) {
      // Out of time: the key stays in front, and the next call goes on with the same loader.
      if (!one.loader->ProceedParsing(GF::FrameBegin(), timeOut)) return false;
      if (!one.loader->IsVaild()) {
        logError("UI数据加载失败 第" + toText(key) + "个ui");
        return true;
      }
      one.UIData = one.loader->GetResult();
      // From here on UIData is set, so a later call skips parsing and goes straight to Build.
      one.UIInstantiates = std::make_shared<MasterCopy>(one.UIData);
    }
    if (!one.UIInstantiates->Build(GF::FrameBegin(), timeOut)) return false;
    one.built = true;
    ++m_nLoadedUINum;
    m_vFirstLoadUIs.pop_front();
  }
  // An empty queue isn't enough: with 3 of 10 templates built this is false.
  return IsLoaded();
}

Value UIDataResource::InstantiateGameObject(int32_t) {
  ValueList all;
  for (const auto& [key, one] : m_templates)
    all.push_back(std::make_shared<UIInstBundle>(one.built ? UIInstBundle(one) : UIInstBundle()));
  return all;
}

}  // namespace client
