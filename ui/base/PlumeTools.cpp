// Objects, the hierarchy, files and names. Depths and pick boxes stand in PlumeToolsWidgets.cpp, cameras and whole
// interfaces in PlumeToolsScreen.cpp.
#include "ui/base/PlumeTools.h"

#include <algorithm>

#include "platform/app/input.h"
#include "platform/app/paths.h"
#include "platform/base/log.h"
#include "platform/io/file.h"
#include "platform/io/safe_path.h"
#include "platform/object/clone.h"
#include "ui/sprites/UISprite.h"

namespace client {

namespace {

// Makes, ends, switches and names scene objects, and keeps files in the persistent folder. The
// makers build on one another: the sprite maker calls the widget maker, that one the component
// maker, and that one the maker of empty objects. Ending an object first takes it out of the
// hierarchy and then hands it over for destruction. Switching on goes from the parent down, and a
// second walk then lets the widgets create their panels. No state is held between calls.
void placeAtOrigin(SceneObject& child, const SceneObject& parent, int32_t layer) {
  Transform& t = child.transform();
  t.setLocalPosition(Vec3(0.0f));
  t.setLocalRotation(Quat(1, 0, 0, 0));
  t.setLocalScale(Vec3(1.0f));
  // Replaced first, so that the range check sees the parent's layer. Other numbers outside 0 to 31
  // leave the child on the layer it has.
  if (layer == PlumeTools::kParentLayer) layer = parent.layer();
  if (layer >= 0 && layer < 32) child.setLayer(layer);
}

}  // namespace

SceneObject& PlumeTools::AddChildStepLayer(SceneObject* parent, bool, int32_t layer) {
  SceneObject& child = *SceneObject::make("New Object");
  if (parent) {
    child.transform().setParent(&parent->transform(), Transform::Keep::Local);
    placeAtOrigin(child, *parent, layer);
  }
  return child;
}

SceneObject* PlumeTools::AddChildPrefab(SceneObject* parent, const SceneObject* prefab, int32_t layer) {
  if (!prefab) return nullptr;
  // The copy is made right under the parent; the place, turn and scale of the template are then
  // overwritten, but only when there is a parent.
  SceneObject* child = clone(*prefab, parent ? &parent->transform() : nullptr);
  if (child && parent) placeAtOrigin(*child, *parent, layer);
  return child;
}

Component& PlumeTools::AddChild(SceneObject* parent, const ClassInfo& type) {
  SceneObject& child = AddChildStepLayer(parent);
  child.setName(GetTypeName(type));
  return *child.add(type);
}

UIWidget& PlumeTools::AddWidget(SceneObject* go, const ClassInfo& type, int32_t depth) {
  // Has to be worked out before the widget exists, or the new one would count itself. With widgets
  // at 0 and 4 below the object, the new one gets 5.
  if (depth == kNextDepth) depth = CalculateNextDepth(go);
  auto& widget = static_cast<UIWidget&>(AddChild(go, type));
  widget.setWidth(100);
  widget.setHeight(100);
  widget.setDepth(depth);
  return widget;
}

UISprite& PlumeTools::AddSprite(SceneObject* go, UIAtlas* atlas, const std::string& spriteName, int32_t depth) {
  // Without an atlas, or when it has no such picture, the sprite is still made, as a simple one
  // that keeps the name it was given.
  const std::shared_ptr<UISpriteData> picture = atlas ? atlas->GetSprite(spriteName) : nullptr;
  UISprite& sprite = AddWidget<UISprite>(go, depth);
  sprite.setSpriteType(picture && picture->hasBorder() ? eUISpriteType::eSliced : eUISpriteType::eSimple);
  sprite.setAtlas(atlas);
  sprite.setSpriteName(spriteName);
  return sprite;
}

void PlumeTools::Destroy(Object* object) {
  // A transform stands for its whole object. Other components are destroyed alone, and their
  // object stays where it is.
  if (Transform* t = as<Transform>(object)) object = t->owner();
  if (SceneObject* go = as<SceneObject>(object)) {
    if (!go->activeInHierarchy()) go->setActive(false);  // without what hides it, it would wake and be seen
    // Destruction waits for the end of the frame, so without this the parent would still count the
    // object as a child until then.
    go->transform().setParent(nullptr, Transform::Keep::World);
  }
  destroy(object);
}

void PlumeTools::DestroyChildren(Transform& parent) {
  // Walks a copy, because Destroy takes each child out of the very list that is being read.
  for (Transform* child : std::vector(parent.children())) Destroy(child);
}

// --- The hierarchy. Callbacks may change it, so children are walked by number.

SceneObject& PlumeTools::GetRoot(const SceneObject& go) { return go.transform().root().object(); }

bool PlumeTools::IsChild(const Transform* parent, const Transform* child) {
  return parent && child && child->isChildOf(*parent);
}

void PlumeTools::SetChildLayer(const Transform& t, int32_t layer) {
  for (Transform* child : t.children()) child->object().setLayerOfAll(layer);
}

void PlumeTools::ActivateCompatibility(const Transform& t, bool compatibilityMode) {
  t.object().setActive(true);
  const auto isActive = [](const Transform* child) { return child->object().active(); };
  // Asks for the children's own flags, not whether they are seen. If all are off, all are switched
  // on, and so on downwards; if one of three is on, the other two stay off.
  if (!compatibilityMode || std::ranges::any_of(t.children(), isActive)) return;
  for (int i = 0; i < t.childCount(); ++i) ActivateCompatibility(t.child(i), true);
}

void PlumeTools::SetActiveCompatiblity(SceneObject* go, bool state, bool compatibilityMode) {
  if (!go) return;
  if (!state) return go->setActive(false);
  // Activation can run callbacks that destroy the object. The Ref is empty then, and the walk over
  // its widgets is left out.
  const Ref<SceneObject> alive = go;
  ActivateCompatibility(go->transform(), compatibilityMode);
  if (alive) CallCreatePanel(go->transform());
}

void PlumeTools::SetActiveChildren(const SceneObject& go, bool state) {
  const Transform& t = go.transform();
  for (int i = 0; i < t.childCount(); ++i) t.child(i).object().setActive(state);
}

void PlumeTools::CallCreatePanel(const Transform& t) {
  if (UIWidget* widget = t.object().get<UIWidget>()) widget->CreatePanel();
  for (int i = 0; i < t.childCount(); ++i) CallCreatePanel(t.child(i));
}

void PlumeTools::MarkParentAsChanged(const SceneObject& go) {
  for (UIRect* rect : go.getAllInChildren<UIRect>()) rect->ParentHasChanged();
}

// --- The clipboard and files

std::string PlumeTools::clipboard() { return input::clipboard(); }

void PlumeTools::setClipboard(const std::string& text) { input::setClipboard(text); }

bool PlumeTools::Save(const std::string& fileName, std::optional<ByteView> bytes) {
  try {
    // Stands inside the try, so that an Error from building the path is also logged and answered
    // with false.
    const std::string path = under(persistentFolder(), fileName);
    // Only a missing value deletes. An empty view still counts as bytes and writes a file of
    // length 0.
    if (bytes)
      replaceFile(path, *bytes);
    else
      deleteFile(path);
    return true;
  } catch (const Error& e) {
    logError(e.what());
    return false;
  }
}

std::optional<Bytes> PlumeTools::Load(const std::string& fileName) {
  const std::string path = under(persistentFolder(), fileName);
  // A missing file is an ordinary answer, not an error. Errors from the path or from reading are
  // not caught here and reach the caller, unlike in Save.
  if (!fileExists(path)) return std::nullopt;
  return readFile(path);
}

// --- Names

std::string PlumeTools::GetHierarchy(const SceneObject* go) {
  if (!go) return "";
  std::string path = go->name();
  // Each parent goes in front: "c" becomes "b\c", then "a\b\c".
  for (const Transform* t = go->transform().parent(); t; t = t->parent()) path = t->name() + "\\" + path;
  return path;
}

std::string PlumeTools::GetTypeName(const ClassInfo& type) {
  // Without a dot, rfind gives npos, and adding 1 wraps it to 0, so the whole name is kept.
  // "a.UILabel" gives "UILabel" here and "Label" below.
  const std::string name = type.name().substr(type.name().rfind('.') + 1);
  return name.starts_with("UI") ? name.substr(2) : name;
}

std::string PlumeTools::GetTypeNameByObj(const Object* object) {
  return object ? GetTypeName(object->classInfo()) : "Null";
}

std::string PlumeTools::GetFuncName(const Object* object, std::string_view method) {
  if (!object) return "<null>";
  const std::string& type = object->classInfo().name();
  // Uses the full class name, without the shortening of GetTypeName. Without a method, the class
  // stands alone and no slash is added.
  return method.empty() ? type : type + "/" + std::string(method);
}

}  // namespace client
