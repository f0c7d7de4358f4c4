// PlumeTools: the tool box of the interface: making and ending objects, depths, pick boxes, cameras, whole interfaces.
//
//   UISprite& icon = PlumeTools::AddSprite(&window, atlas, "coin");   // in front of everything in the window
//   PlumeTools::AddWidgetCollider(&icon.object());
//
// What is given by pointer may be none. Main thread only.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/base/Corners.h"

namespace platform {
class BoxCollider;
class BoxCollider2D;
class Camera;
}  // namespace platform

namespace client {

class BoxCollider2DQuick;
class UIAtlas;
class UIPanel;
class UISprite;
class UIWidget;

struct PlumeTools {
  PlumeTools() = delete;

  static constexpr int32_t kParentLayer = -1;       // as a layer: that of the parent
  static constexpr int32_t kNextDepth = INT32_MAX;  // as a depth: in front of the widgets that are there

  // --- Making and ending objects. A new child lies at its parent's origin, unturned and unscaled.

  static SceneObject& AddChildStepLayer(SceneObject* parent, bool undo = true, int32_t layer = kParentLayer);
  // A copy of the template; none without one.
  static SceneObject* AddChildPrefab(SceneObject* parent, const SceneObject* prefab, int32_t layer = kParentLayer);
  // A child with that component, named after its class.
  template <class T>
  static T& AddChild_Plume(SceneObject* parent) {
    return static_cast<T&>(AddChild(parent, classOf<T>()));
  }
  template <class T>
  static T& AddMissingComponent(SceneObject& go) {
    return go.findOrAdd<T>();
  }
  // A child with a widget of 100 x 100.
  template <class T>
  static T& AddWidget(SceneObject* go, int32_t depth = kNextDepth) {
    return static_cast<T&>(AddWidget(go, classOf<T>(), depth));
  }
  // Sliced when the picture has a border.
  static UISprite& AddSprite(SceneObject* go, UIAtlas* atlas, const std::string& spriteName,
                             int32_t depth = kNextDepth);
  template <class T>
  static std::vector<T*> FindActive() {
    std::vector<T*> found = findLoaded<T>();
    std::erase_if(found, [](const T* c) { return !GetActiveGameObject(c->owner()); });
    return found;
  }
  // At the end of this frame. A scene object, or that of a transform, leaves its parent at once.
  static void Destroy(Object* object);
  static void DestroyChildren(Transform& parent);
  static void DestroyImmediate(Object* object) { destroy(object); }

  // --- The hierarchy, layers and activation

  static SceneObject& GetRoot(const SceneObject& go);
  // A transform counts as its own child.
  static bool IsChild(const Transform* parent, const Transform* child);
  static void SetLayer(SceneObject& go, int32_t layer) { go.setLayerOfAll(layer); }
  // Everything below it, not itself.
  static void SetChildLayer(const Transform& t, int32_t layer);
  // In compatibility mode, children are activated too where none of them is active.
  static void ActivateCompatibility(const Transform& t, bool compatibilityMode);
  static void Activate(const Transform& t) { ActivateCompatibility(t, false); }
  static void Deactivate(const Transform& t) { t.object().setActive(false); }
  static void SetActiveSelf(SceneObject& go, bool state) { go.setActive(state); }
  // Widgets that become active join their panels at once.
  static void SetActiveCompatiblity(SceneObject* go, bool state, bool compatibilityMode);
  static void SetActive(SceneObject* go, bool state) { SetActiveCompatiblity(go, state, true); }
  static void SetActiveChildren(const SceneObject& go, bool state);
  static void CallCreatePanel(const Transform& t);
  static bool GetActiveBehaviour(const Component* c) { return c && c->activeAndEnabled(); }
  static bool IsActive(const Component* c) { return GetActiveBehaviour(c); }
  static bool GetActiveGameObject(const SceneObject* go) { return go && go->activeInHierarchy(); }
  // To be called after an object got another parent: its rectangles find their parents and panels anew.
  static void MarkParentAsChanged(const SceneObject& go);

  // --- Depths

  // That of its own widget, else the lowest of the enabled ones below; 0 without widgets.
  static int32_t CalculateRaycastDepth(const SceneObject& go);
  // One above the active widgets at and below the object; 0 without any.
  static int32_t CalculateNextDepth(const SceneObject* go) { return CalculateNextDepthIgnoreCollider(go, false); }
  static int32_t CalculateNextDepthIgnoreCollider(const SceneObject* go, bool ignoreChildrenWithColliders);
  // Adds to the depths of the panels at and below an object with a panel (1), else of its widgets (2); 0: nothing.
  static int32_t AdjustDepth(const SceneObject* go, int32_t adjustment);
  static void BringForward(const SceneObject* go);
  static void PushBack(const SceneObject* go);
  // Renumber from 0 without gaps; the order stays.
  static void NormalizeDepths();
  static void NormalizeWidgetDepths();
  static void NormalizeWidgetDepthsGo(const SceneObject& go);
  static void NormalizeWidgetDepthsList(std::vector<UIWidget*> widgets);
  static void NormalizePanelDepths();

  // --- Pick boxes, fitted to the object's widget, or without one to the widgets below it

  static void AddWidgetColliderConsider(SceneObject* go, bool considerInactive);
  static void AddWidgetCollider(SceneObject* go) { AddWidgetColliderConsider(go, false); }
  // Only fits the box that is there.
  static void UpdateWidgetColliderConsider(const SceneObject* go, bool considerInactive);
  static void UpdateWidgetCollider(const SceneObject* go) { UpdateWidgetColliderConsider(go, false); }
  static void UpdateWidgetBoxCollider2DQuick(BoxCollider2DQuick* box, bool considerInactive);
  static void UpdateWidgetColliderBox(BoxCollider* box, bool considerInactive);
  static void UpdateWidgetColliderBox2D(BoxCollider2D* box, bool considerInactive);

  // --- Cameras and the screen

  // The camera that draws the layer, or none. The first one found answers for every layer, until it is destroyed or
  // forgotten.
  static Camera* FindCameraForLayer(int32_t layer);
  static void ForgetCamera();
  // What a camera sees at a distance; unless given, halfway between its planes and in the world.
  static Sides GetSidesDepthRelative(const Camera& cam, float depth, const Transform* relativeTo);
  static Sides GetSidesDepth(const Camera& cam, float depth) { return GetSidesDepthRelative(cam, depth, nullptr); }
  static Sides GetSidesRelative(const Camera& cam, const Transform* relativeTo);
  static Sides GetSides(const Camera& cam) { return GetSidesRelative(cam, nullptr); }
  static Corners GetWorldCornersDepthRelative(const Camera& cam, float depth, const Transform* relativeTo);
  static Corners GetWorldCornersDepth(const Camera& cam, float depth) {
    return GetWorldCornersDepthRelative(cam, depth, nullptr);
  }
  static Corners GetWorldCornersRelative(const Camera& cam, const Transform* relativeTo);
  static Corners GetWorldCorners(const Camera& cam) { return GetWorldCornersRelative(cam, nullptr); }
  static Vec2 GetScreenSize();
  // Shifts the transform so that its widgets lie on the screen.
  static void FitOnScreen(const Camera& cam, Transform& transform);
  // Puts it at a screen point, but so that `content` leaves the screen neither on the right nor below.
  static void FitOnScreenCenterBound(const Camera* cam, Transform& transform, const Transform& content, Vec3 pos,
                                     Bounds& bounds);
  static void FitOnScreenCenter(const Camera* cam, Transform& transform, const Transform& content, Vec3 pos);
  static void FitOnScreenPos(const Camera* cam, Transform& transform, Vec3 pos) {
    FitOnScreenCenter(cam, transform, transform, pos);
  }
  static Vec3 Round(Vec3 v);
  // Rounds places and scales at and below the transform, and gives sprites the size of their pictures.
  static void MakePixelPerfect(Transform& t);

  // --- Whole interfaces

  // The panel for a transform that has none: that of a root on the layer (-1: "UI"), which is made with its camera when
  // there is none.
  static UIPanel& CreateUI(Transform* trans, bool advanced3D, int32_t layer);
  static UIPanel& CreateUIRoot(bool advanced3D, int32_t layer) { return CreateUI(nullptr, advanced3D, layer); }
  // The widget of that id in a panel above all others; `onInit` sets up a new one. Throws InvalidCast when the id is in
  // use for another class.
  template <class T>
  static T& Draw(const std::string& id, const std::function<void(T&)>& onInit = {}) {
    bool isNew = false;
    T& widget = static_cast<T&>(Draw(id, classOf<T>(), isNew));
    if (isNew && onInit) onInit(widget);
    return widget;
  }

  // --- Colours, the clipboard, files

  // Multiplies red, green and blue by the alpha.
  static constexpr Color ApplyPMA(Color c) { return {c.r * c.a, c.g * c.a, c.b * c.a, c.a}; }
  static std::string clipboard();
  static void setClipboard(const std::string& text);
  // A file in the persistent folder. No bytes delete it. A failure is logged, and false.
  static bool Save(const std::string& fileName, std::optional<ByteView> bytes);
  static std::optional<Bytes> Load(const std::string& fileName);

  // --- Names for messages

  // "root\parent\object"
  static std::string GetHierarchy(const SceneObject* go);
  // "Label" for a UILabel; "Null" for none.
  static std::string GetTypeNameByObj(const Object* object);
  template <class T>
  static std::string GetTypeName() {
    return GetTypeName(classOf<T>());
  }
  // "Class/method"; "<null>" for none.
  static std::string GetFuncName(const Object* object, std::string_view method);

 private:
  static Component& AddChild(SceneObject* parent, const ClassInfo& type);
  static UIWidget& AddWidget(SceneObject* go, const ClassInfo& type, int32_t depth);
  static UIWidget& Draw(const std::string& id, const ClassInfo& type, bool& isNew);
  static std::string GetTypeName(const ClassInfo& type);
};

}  // namespace client
