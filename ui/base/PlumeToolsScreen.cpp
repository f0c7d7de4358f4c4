// The part of PlumeTools that deals with cameras and the screen, and builds whole interfaces.
#include <algorithm>
#include <cmath>
#include <map>

#include "platform/app/screen.h"
#include "platform/base/geometry.h"
#include "platform/gfx/render/camera.h"
#include "platform/media/audio_source.h"
#include "ui/base/PlumeTools.h"
#include "ui/base/Spaces.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIAnchor.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/panels/UIWidget.h"

namespace client {

namespace {

// Maps between a camera's view and the world, keeps content on the screen and on whole pixels, and
// builds whole interfaces. An interface is a root with a panel and a camera on one layer; CreateUI
// looks for a root, then for a panel without one, and makes what it does not find. Draw builds on
// that with a panel of its own and a table of widgets by id. This camera, that panel and that
// table outlast a call. They are held by Ref, so a destroyed object reads as none and is looked up
// or made anew.
Ref<Camera> s_UICamera;

// The mask keeps the shift within 0 to 31, as shifting 32 bits by more, or by a negative number,
// is undefined.
uint32_t layerBit(int32_t layer) { return 1u << (layer & 31); }

float middleDepth(const Camera& cam) { return (cam.nearPlane + cam.farPlane) / 2; }

// Takes points of the viewport, 0..1.
Corners viewToWorld(const Camera& cam, Corners points, float depth) {
  const Vec2 screen = PlumeTools::GetScreenSize();
  const Rect share = cam.viewport();
  // Half the visible size in world units. At 1920 x 1080 with a full viewport and a size of 1 it
  // is about (1.78, 1), so the viewport corner (0, 0) lies at (-1.78, -1) before the camera's turn
  // and place are applied.
  const Vec2 half = Vec2(screen.x / screen.y * share.width / share.height, 1) * cam.orthographicSize;
  const Transform& t = cam.transform();
  for (Vec3& p : points)
    p = cam.orthographic ? t.rotation() * Vec3((Vec2(p) * 2.0f - 1.0f) * half, depth) + t.position()
                         : cam.viewportToWorld({p.x, p.y, depth});
  return points;
}

UIRoot* rootOnLayer(int32_t layer) {
  for (const Ref<UIRoot>& root : UIRoot::list())
    if (root->object().layer() == layer) return root.get();
  return nullptr;
}

UIRoot& makeRoot(bool advanced3D, int32_t layer) {
  SceneObject& go = *SceneObject::make(advanced3D ? "UI Root (3D)" : "UI Root");
  go.setLayer(layer);
  UIRoot& root = go.add<UIRoot>();
  root.scalingStyle = advanced3D ? eScaling::eConstrained : eScaling::eFlexible;
  // The style has to be set before this call, which is there to work out the scale of the new
  // root.
  root.UpdateScale();
  return root;
}

// It draws the root's layer after all other cameras, which no longer do.
void addCamera(UIRoot& root, bool advanced3D) {
  const uint32_t bit = layerBit(root.object().layer());
  bool somebodyClears = false;
  float depth = -1;
  // Runs before the new camera is made. Otherwise the camera would count itself in the depth and
  // lose its own layer.
  for (Camera* other : PlumeTools::FindActive<Camera>()) {
    somebodyClears |= other->clearMode == ClearMode::Color || other->clearMode == ClearMode::Sky;
    depth = std::max(depth, other->depth);
    other->cullingMask &= ~bit;
  }
  Camera& cam = PlumeTools::AddChild_Plume<Camera>(&root.object());
  // When another camera already clears the picture, this one clears only depth; clearing colour
  // too would wipe out what was drawn before it.
  cam.clearMode = somebodyClears ? ClearMode::Depth : ClearMode::Color;
  cam.background = {0.5f, 0.5f, 0.5f, 1};
  cam.cullingMask = bit;
  // With no other camera the depth is -1 + 1 = 0; with others at 0 and 3 it is 4.
  cam.depth = depth + 1;
  cam.orthographic = !advanced3D;
  cam.orthographicSize = 1;
  cam.nearPlane = advanced3D ? 0.1f : -10;
  cam.farPlane = advanced3D ? 4 : 10;
  if (advanced3D) cam.transform().setLocalPosition({0, 0, -700});
  cam.object().add<UICamera>();
  // Adds a listener only when no active one is found, so an existing listener stays the only one.
  if (PlumeTools::FindActive<AudioListener>().empty()) cam.object().add<AudioListener>();
}

// Nothing without a camera.
std::optional<bool> isFlat(const UICamera* events) {
  const Camera* cam = events ? events->cachedCamera() : nullptr;
  return cam ? std::optional(cam->orthographic) : std::nullopt;
}

void adopt(Transform& child, UIPanel& panel) {
  child.setParent(&panel.transform(), Transform::Keep::World);
  // Place and turn are kept from the world, but the scale is not: the child takes on that of the
  // panel.
  child.setLocalScale(Vec3(1.0f));
}

UIPanel& immediatePanel() {
  static Ref<UIPanel> mRoot;
  if (mRoot) return *mRoot;
  for (const Ref<UIRoot>& root : UIRoot::list()) {
    // Unlike false, an empty answer means that there is no camera. Both differ from true, so only
    // roots seen by a flat camera are taken.
    if (isFlat(UICamera::FindCameraForLayer(root->object().layer())) != true) continue;
    mRoot = &PlumeTools::AddChild_Plume<UIPanel>(root->owner());
    break;
  }
  if (!mRoot) mRoot = &PlumeTools::CreateUIRoot(false, layerByName("UI"));
  // Reached only when the panel has just been found a place or made; later calls return above and
  // leave its depth and name alone.
  mRoot->setDepth(100000);
  mRoot->setName("Immediate Mode GUI");
  return *mRoot;
}

}  // namespace

Camera* PlumeTools::FindCameraForLayer(int32_t layer) {
  // The layer matters only while no camera is held. A search that finds none is not remembered, so
  // the next call searches again.
  if (!s_UICamera) s_UICamera = cameraThatDraws(layer);
  return s_UICamera.get();
}

void PlumeTools::ForgetCamera() { s_UICamera = nullptr; }

Sides PlumeTools::GetSidesDepthRelative(const Camera& cam, float depth, const Transform* relativeTo) {
  Sides sides = viewToWorld(cam, sidesBetween({0, 0}, {1, 1}), depth);
  if (cam.orthographic) {
    // The middle of a screen of odd size lies within a pixel.
    const Vec2 screen = GetScreenSize();
    const Vec3 shift(screenWidth() % 2 ? -1 / screen.x : 0, screenHeight() % 2 ? 1 / screen.y : 0, 0);
    for (Vec3& side : sides) side += shift;
  }
  // The half pixel shift is in world units, so it has to come before the move into the space of
  // the other transform.
  return relativeTo ? moved(worldToHome(*relativeTo), sides) : sides;
}

Sides PlumeTools::GetSidesRelative(const Camera& cam, const Transform* relativeTo) {
  return GetSidesDepthRelative(cam, middleDepth(cam), relativeTo);
}

Corners PlumeTools::GetWorldCornersDepthRelative(const Camera& cam, float depth, const Transform* relativeTo) {
  return toLocal(relativeTo, viewToWorld(cam, cornersBetween({0, 0}, {1, 1}), depth));
}

Corners PlumeTools::GetWorldCornersRelative(const Camera& cam, const Transform* relativeTo) {
  return GetWorldCornersDepthRelative(cam, middleDepth(cam), relativeTo);
}

Vec2 PlumeTools::GetScreenSize() { return Vec2(screenWidth(), screenHeight()); }

void PlumeTools::FitOnScreen(const Camera& cam, Transform& transform) {
  const Bounds content = PlumeMath::CalculateRelativeWidgetBoundsTransform(&transform);
  Corners seen = toWorld(&transform, cornersBetween(content.min(), content.max()));
  for (Vec3& corner : seen) corner = cam.worldToScreen(corner);
  const Bounds pixels = boundsOf(seen);
  const Vec2 screen = GetScreenSize(), low = pixels.min(), high = pixels.max();
  Vec3 shift(0.0f);
  // Per axis, the low edge is looked at first. On a screen 800 wide, content from -30 to 100 moves
  // by 30, and content from 700 to 850 by -50. Content that is already inside gives 0.
  for (int axis : {0, 1}) shift[axis] = low[axis] < 0 ? -low[axis] : std::min(0.0f, screen[axis] - high[axis]);
  if (shift == Vec3(0.0f)) return;
  const float z = transform.localPosition().z;
  transform.setPosition(cam.screenToWorld(cam.worldToScreen(transform.position()) + shift));
  // The way through screen space can change the local z, so the old one is put back and only x and
  // y move.
  transform.setLocalPosition({Vec2(transform.localPosition()), z});
}

void PlumeTools::FitOnScreenCenterBound(const Camera* cam, Transform& transform, const Transform& content, Vec3 pos,
                                        Bounds& bounds) {
  bounds = PlumeMath::CalculateRelativeWidgetBounds(&transform, &content);
  const float right = bounds.max().x, below = -bounds.min().y;
  const Vec2 screen = GetScreenSize();
  if (!cam) {
    // Here a unit is a pixel and the origin is the middle of the screen. On a width of 1000 with
    // 200 to the right of the transform, a wish for x = 900 is cut to 800, which gives a local x
    // of 300.
    const Vec2 fitted(std::min(pos.x, screen.x - right), std::max(pos.y, below));
    return transform.setLocalPosition(Vec3(fitted - screen / 2.0f, pos.z));
  }
  const float parentScale = transform.parent() ? transform.parent()->worldScale().y : 1;
  // Pixels per local unit of the parent. With a height of 1000, a size of 1 and a parent scale of
  // 0.002 this is 500 / 500 = 1.
  const float pixelsPerUnit = screen.y * 0.5f / (cam->orthographicSize / parentScale);
  const Vec2 share = glm::clamp(Vec2(pos) / screen, 0.0f, 1.0f);
  // Works in shares of the screen: 200 pixels to the right on a width of 1000 allow x to be 0.8 at
  // most. In the same way, y is at least the share that hangs below.
  transform.setPosition(cam->viewportToWorld({std::min(share.x, 1 - right * pixelsPerUnit / screen.x),
                                              std::max(share.y, below * pixelsPerUnit / screen.y), pos.z}));
  const Vec3 local = transform.localPosition();
  transform.setLocalPosition(Vec3(Vec2(Round(local)), local.z));
}

void PlumeTools::FitOnScreenCenter(const Camera* cam, Transform& transform, const Transform& content, Vec3 pos) {
  Bounds unused;
  FitOnScreenCenterBound(cam, transform, content, pos, unused);
}

// In the default rounding mode halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
Vec3 PlumeTools::Round(Vec3 v) { return {std::nearbyint(v.x), std::nearbyint(v.y), std::nearbyint(v.z)}; }

void PlumeTools::MakePixelPerfect(Transform& t) {
  if (UIWidget* widget = t.object().get<UIWidget>()) widget->MakePixelPerfect();
  // Objects with an anchor or a root keep their place and scale as they are; their children are
  // still visited.
  if (!t.object().get<UIAnchor>() && !t.object().get<UIRoot>()) {
    t.setLocalPosition(Round(t.localPosition()));
    t.setLocalScale(Round(t.localScale()));
  }
  for (int i = 0; i < t.childCount(); ++i) MakePixelPerfect(t.child(i));
}

UIPanel& PlumeTools::CreateUI(Transform* trans, bool advanced3D, int32_t layer) {
  if (layer < 0 || layer > 31) layer = layerByName("UI");
  UIRoot* root = trans ? trans->object().getInParent<UIRoot>(true) : nullptr;
  if (!root) root = rootOnLayer(layer);
  if (!root) {
    for (const Ref<UIPanel>& panel : UIPanel::list()) {
      // A panel below the transform itself is passed over, since adopting into it would make the
      // transform its own ancestor.
      if (panel->object().layer() != layer || IsChild(trans, &panel->transform())) continue;
      if (trans) adopt(*trans, *panel);
      return *panel;
    }
  }
  // Flat and 3D are opposites, so equal values mean a mismatch: a flat camera (true) when 3D is
  // wanted (true). A root without a camera compares unequal to both and is kept.
  if (root && isFlat(root->object().getInChildren<UICamera>()) == advanced3D) {
    root = nullptr;  // it is of the other kind
    trans = nullptr;
  }
  if (!root) root = &makeRoot(advanced3D, layer);

  UIPanel* panel = root->object().getInChildren<UIPanel>();
  if (!panel) {
    addCamera(*root, advanced3D);
    panel = &root->object().add<UIPanel>();
  }
  if (!trans) return *panel;

  Transform& top = trans->root();
  // The transform shares its topmost object with the panel. Moving that object below the panel
  // would close a loop, so it gets or keeps a panel of its own instead.
  if (IsChild(&top, &panel->transform())) return top.object().findOrAdd<UIPanel>();
  adopt(top, *panel);
  top.setLocalPosition(Vec3(0.0f));
  // The adopted objects may come from another layer, which the camera of this interface would not
  // draw.
  SetChildLayer(panel->transform(), panel->object().layer());
  return *panel;
}

UIWidget& PlumeTools::Draw(const std::string& id, const ClassInfo& type, bool& isNew) {
  static std::map<std::string, Ref<UIWidget>> mWidgets;
  Ref<UIWidget>& widget = mWidgets[id];
  // Empty for an id that is new, and also for one whose widget has since been destroyed; both get
  // a new widget.
  isNew = !widget;
  if (isNew) {
    widget = &AddWidget(&immediatePanel().object(), type, kNextDepth);
    widget->setName(id);
  }
  // The template in the header casts to the wanted class without a check of its own, so a mismatch
  // has to stop here. A subclass passes.
  if (!widget->classInfo().isA(type)) throw InvalidCast("the widget \"" + id + "\" is no " + type.name());
  return *widget;
}

}  // namespace client
