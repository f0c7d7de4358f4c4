// Components that let effects and other things of the world live inside the interface: in its order, cut off by its
// panels, shown and hidden with its objects.
//
//   effect.add<UIEffectSortOrderBind>().orderOffset = 1;   // in front of its panel
//   effect.add<UIEffectClip>();                            // and only inside that panel's region
#pragma once

#include <vector>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/scene_object.h"

namespace platform {
class Material;
class Renderer;
}  // namespace platform

namespace client {

class UIBasicSprite;
class UIPanel;

// Has the renderers at and below it drawn just after a sprite.
class UILayer : public Component {
 public:
  Ref<UIBasicSprite> m_BackUI;  // at first the nearest one above

  // Collects their materials anew; these are drawn in queue 3500 until the sprite is.
  void F_InitMatList();
  void F_SetBackUI(UIBasicSprite* sp);

  void onStarted() override;
  static void describe(ClassOf<UILayer>& c);

 private:
  void UpdateDepth(Material& ofSprite);

  std::vector<Ref<Renderer>> m_MatList;  // not their materials: a copy that is held outlives its renderer
};

// Cuts the particles and ribbons at and below it off at the region of the nearest panel.
class UIEffectClip : public Component {
 public:
  // Looks for the panel again, and then for the materials.
  void ResetPanel();
  void UpdateMatList();
  // Runs whenever the region has moved.
  void UpdateClipRange();

  void onStarted() override { ResetPanel(); }
  void onLate() override;
  static void describe(ClassOf<UIEffectClip>& c);

 private:
  // Left, top, right, bottom in the world.
  Vec4 worldRange() const;
  bool hasRegion() const;

  Ref<UIPanel> m_TargetPanel;
  std::vector<Ref<Renderer>> matList;  // as in UILayer
  Vec4 applied_{0.0f};
};

// Gives the renderers at and below it the sorting order of a panel.
class UIEffectSortOrderBind : public Component {
 public:
  Ref<UIPanel> m_TargetPanel;  // the nearest one, unless another is named
  int32_t orderOffset = 0;
  bool isForce = false;  // sets it in every frame

  // To be called after renderers were added.
  void UpdateRenderList();
  void ResetSortingOrder();

  void onEnabled() override { follow(true); }
  void onStarted() override;
  void onLate() override { follow(isForce); }
  static void describe(ClassOf<UIEffectSortOrderBind>& c);

 private:
  void follow(bool always);

  Ref<UIPanel> m_found;
  int32_t m_SortOrder = 0;
  std::vector<Ref<Renderer>> list;
};

// On the former parent of an object that was moved elsewhere: shows, hides and destroys it with itself.
class UIActiveBinderComponent : public Component {
 public:
  Ref<SceneObject> target;

  // Whenever it is shown, the target is put as far from this object as it is now.
  void SetTarget(SceneObject* go);
  // False keeps the target hidden.
  void SetValue(bool val);

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;
  void onDestroyed() override { destroy(target); }
  static void describe(ClassOf<UIActiveBinderComponent>& c);

 private:
  void placeTarget(bool active);

  Vec3 offsetPos;
  bool value = true;
};

// On that object: whom it follows.
class UIActiveBinderComponentRef : public Component {
 public:
  Ref<UIActiveBinderComponent> binder;

  static void describe(ClassOf<UIActiveBinderComponentRef>& c);
};

}  // namespace client
