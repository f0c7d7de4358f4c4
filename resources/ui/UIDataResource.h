// UIDataResource: one file with the token data of many templates of the interface, for web platforms. A template is
// built only when it is asked for; ResourceSingleton::TryGetUIInstBundle asks.
//
// The file: their number, then for each its resource id and a nested stream with a split template.
#pragma once

#include <deque>

#include "platform/object/scene_object.h"
#include "resources/Resource.h"

namespace client {

class MasterCopy;
class PrefabLoader;
struct PrefabDataBundle;

// One of its templates.
struct UIInstBundle {
  std::shared_ptr<PrefabLoader> loader;  // owns the meshes
  std::shared_ptr<PrefabDataBundle> UIData;
  std::shared_ptr<MasterCopy> UIInstantiates;
};

class UIDataResource final : public Resource {
 public:
  using Resource::Resource;

  // True when that template is built. Else it is queued, if fewer than five are: ask again later.
  bool TryGetUIInstBundle(int32_t uiIndex, UIInstBundle& bundle);
  // 1 once all are built, else 0.
  float UIDataLoadProgress() const { return m_nUINum > 0 && IsLoaded() ? 1 : 0; }

  bool Compress() const override;
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_nLoadedUINum == m_nUINum; }
  bool IsSupportTimeOutLoad() const override { return true; }
  void SetStream(StreamPtr b) override;
  // With a budget of its own.
  bool LoadCustomByTimeOut(float lastFrameTime, float) override {
    return _LoadByCustomByTimeOut(lastFrameTime, m_fLoadTimeOut);
  }

 protected:
  bool _LoadByCustomByTimeOut(float lastFrameTime, float timeOut) override;
  void _DestoryRes() override {}  // holders may still use the templates
  // A list of all its UIInstBundle in the order of the file, empty ones for those that aren't built.
  Value InstantiateGameObject(int32_t layer) override;
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

 private:
  static constexpr size_t c_nMaxFirstLoadNum = 5;
  static constexpr float m_fLoadTimeOut = 3;

  struct Template : UIInstBundle {
    bool queued = false, built = false;
  };
  OrderedMap<int32_t, Template> m_templates;
  std::deque<int32_t> m_vFirstLoadUIs;  // queued; the first is being built
  int32_t m_nUINum = -1, m_nLoadedUINum = 0;
};

}  // namespace client
