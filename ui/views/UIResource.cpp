/*
 * Builds the templates of the interface, makes the copies that are shown, and provides atlases and
 * fonts. UIResource keeps an inactive tree in m_go, from a bundle or from instance data;
 * InstantiateGameObject clones it and ComBinGameobject1 hangs the copy under the common root and
 * marks its labels and pictures. UISharedResource gives out its one object instead of copies.
 * addUIResources registers the kinds with ResourceSingleton.
 */
#include "ui/views/UIResource.h"

#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "platform/assets/bundle.h"
#include "platform/object/clone.h"
#include "resources/DependResources.h"
#include "resources/ResourceSingleton.h"
#include "resources/templates/MasterCopy.h"
#include "resources/ui/UIDataResource.h"
#include "ui/language/ImageLocalization.h"
#include "ui/language/LabelLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/UILabelMark.h"
#include "ui/sprites/UISprite.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabel.h"
#include "ui/text/UILabelExt.h"
#include "ui/text/fonts/UIFont.h"

namespace client {

namespace {

// Labels get their translations and the language's styles now: what scripts write into them later stays as it is, also
// on pages that have never been shown.
void markLabels(SceneObject& copy) {
  for (UILabel* label : copy.getAllInChildren<UILabel>(true)) {
    // A localization that the template brought along is used again; only labels without one get a
    // new one.
    LabelLocalization* translated = label->object().get<LabelLocalization>();
    (translated ? *translated : label->object().add<LabelLocalization>()).Start();
    UILabelMark::addTo(*label, &copy.transform());
  }
  for (UILabelExt* label : copy.getAllInChildren<UILabelExt>(true)) UILabelMark::addTo(*label, &copy.transform());
}

// Pictures get the words that stand on them.
void markPictures(SceneObject& copy) {
  // Other widgets are passed over, and a picture that already has the component keeps it with the
  // root it has.
  for (const UIWidget* widget : copy.getAllInChildren<UIWidget>(true))
    if ((widget->is<UISprite>() || widget->is<UITexture>()) && !widget->object().get<ImageLocalizationEx>())
      widget->object().add<ImageLocalizationEx>().root = &copy.transform();
}

}  // namespace

UIResource::UIResource(ResInfoPtr resinfo) : Resource(std::move(resinfo)) {}
UIResource::~UIResource() = default;

// An effect's bundle may hold further trees, which it copies while it plays: they stay as they are.
void UIResource::LoadNativeAsset(Bundle& assetBundle) {
  // The base class takes over only when the bundle has no tree under the resource's own name.
  if (auto* own = assetBundle.load<SceneObject>(GetOrgName())) return SetGameObject(own);
  Resource::LoadNativeAsset(assetBundle);
}

void UIResource::SetGameObject(Object* obj) {
  auto* tree = as<SceneObject>(obj);
  if (!tree) return;
  // A later tree replaces an earlier one, and anything that isn't a scene object is ignored. The
  // template is inactive so that its copies start inactive too, until whoever asked for them
  // activates them.
  m_go = tree;
  tree->setActive(false);
}

bool UIResource::_LoadByCustomByTimeOut(float, float) {
  UIInstBundle found;
  if (!ResourceSingleton::Inst()->TryGetUIInstBundle(ResID(), found)) return false;
  m_instBundle = std::make_unique<UIInstBundle>(std::move(found));
  // Kept as a member until _DestoryRes, so that it lasts as long as the template. It is filled
  // before Complete runs, and the root is taken only after that.
  m_dResourcesNeeded = std::make_unique<NeededResources>();
  for (const ResourcePtr& need : DependResource().m_listNeedResource) m_dResourcesNeeded->Add(need);
  for (const auto& constructor : m_instBundle->UIData->vComponentsData)
    constructor->LoadRelativeResource(*m_dResourcesNeeded);  // what is missing is logged, the rest is shown
  m_instBundle->UIInstantiates->Complete();
  SetGameObject(m_instBundle->UIInstantiates->Root());
  return true;
}

void UIResource::_DestoryRes() {
  // A tree from m_instBundle isn't destroyed here, so this test must come before the bundle is
  // reset.
  if (!GlobalConfig::UseDevelop() && !m_instBundle) destroyNow(m_go);
  m_go = nullptr;
  m_instBundle = nullptr;
  m_dResourcesNeeded = nullptr;
}

Value UIResource::InstantiateGameObject(int32_t layer) {
  // Without a template the result is an empty value.
  if (!m_go) return {};
  SceneObject* copy = clone(*m_go);
  if (layer != eCullLayerDefine::eCL_UI) copy->setLayerOfAll(layer);
  return copy;
}

void UIResource::ComBinGameobject1(const Value& obj, int32_t) {
  SceneObject& copy = *InstanceAs<SceneObject>(obj);
  // The first object to arrive becomes the root itself: it is activated at once and gets no marks.
  // Later ones keep their local placement below it.
  if (!uiroot) {
    uiroot = &copy.transform();
    copy.keepAcrossScenes();
    return copy.setActive(true);
  }
  copy.transform().setParent(uiroot.get(), Transform::Keep::Local);
  if (LanguageSingleton::s_UILabelStyleEnable) markLabels(copy);
  if (LanguageSingleton::s_RepleceUIAtlasEnable) markPictures(copy);
}

void UIResource::DestroyGameObject(const Value& obj) {
  // The base class gets the copy while it still exists.
  Resource::DestroyGameObject(obj);
  destroy(InstanceAs<SceneObject>(obj));
}

void UISharedResource::SetGameObject(Object* obj) {
  auto* tree = as<SceneObject>(obj);
  // Keeps the first tree that has the wanted component and ignores the rest, unlike UIResource.
  if (!m_go && tree && tree->get(m_component)) m_go = tree;
}

void UISharedResource::_DestoryRes() {
  if (!GlobalConfig::UseDevelop()) destroyNow(m_go);
  m_go = nullptr;
}

Value UISharedResource::InstantiateGameObject(int32_t layer) {
  Resource::InstantiateGameObject(layer);
  // Everyone gets the same object, so a change to it shows wherever it is used.
  return m_go;
}

UIAtlasResource::UIAtlasResource(ResInfoPtr resinfo) : UISharedResource(std::move(resinfo), classOf<UIAtlas>()) {}
UIFontResource::UIFontResource(ResInfoPtr resinfo) : UISharedResource(std::move(resinfo), classOf<UIFont>()) {}

void addUIResources() {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  resources.RegManager<UIResource>(eResType::ePlumeResource, "plumeResource", 30);
  resources.RegManager<UIAtlasResource>(eResType::eUIAtlas, "uiatlas", 30);
  resources.RegManager<UIFontResource>(eResType::eUIFont, "uifont", 30);
}

}  // namespace client
