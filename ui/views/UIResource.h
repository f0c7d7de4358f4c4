// UIResource: the template of a view, a list item or any other part of the interface. Its bundle holds an object tree
// of its name; holders get copies of it.
//
// The first copy that anybody asks for becomes the root of the whole interface. All later ones are put below it,
// switched off, and made ready for the current language.
#pragma once

#include "platform/object/transform.h"
#include "resources/Resource.h"

namespace client {

class NeededResources;
struct UIInstBundle;

class UIResource final : public Resource {
 public:
  static inline Ref<Transform> uiroot;

  explicit UIResource(ResInfoPtr resinfo);
  ~UIResource() override;

  bool Compress() const override { return false; }
  bool IsLoadAssetBundle() const override { return true; }
  bool IsLoaded() const override { return m_go != nullptr; }
  void DestroyGameObject(const Value& obj) override;

 protected:
  void LoadNativeAsset(Bundle& assetBundle) override;
  void SetGameObject(Object* obj) override;
  bool _LoadByCustom() override { return IsLoaded(); }
  // Takes the template out of the UI data bundle instead; only web platforms have one.
  bool _LoadByCustomByTimeOut(float lastFrameTime, float timeOut) override;
  void _DestoryRes() override;
  Value InstantiateGameObject(int32_t layer) override;
  void ComBinGameobject1(const Value& obj, int32_t layer) override;
  void UnComBinGameobject1(const Value&) override {}

 private:
  std::unique_ptr<NeededResources> m_dResourcesNeeded;  // of a template from the UI data bundle
  std::unique_ptr<UIInstBundle> m_instBundle;
};

// An atlas or a font of the interface: one object with such a component, which all holders share.
class UISharedResource : public Resource {
 public:
  bool Compress() const override { return false; }
  bool IsLoadAssetBundle() const override { return true; }
  bool IsLoaded() const override { return m_go != nullptr; }
  void OnIOEnd() override {}  // views find it through its bundle

 protected:
  UISharedResource(ResInfoPtr resinfo, const ClassInfo& component)
      : Resource(std::move(resinfo)), m_component(component) {}

  void SetGameObject(Object* obj) override;
  bool _LoadByCustom() override { return IsLoaded(); }
  void _DestoryRes() override;
  Value InstantiateGameObject(int32_t layer) override;
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

 private:
  const ClassInfo& m_component;
};

class UIAtlasResource final : public UISharedResource {
 public:
  explicit UIAtlasResource(ResInfoPtr resinfo);
};

class UIFontResource final : public UISharedResource {
 public:
  explicit UIFontResource(ResInfoPtr resinfo);
};

// Makes the three types known to the ResourceSingleton.
void addUIResources();

}  // namespace client
