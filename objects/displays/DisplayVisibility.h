// DisplayVisibility: whether a display is drawn, by which camera, and whether taps meet it: `display.visibility()`.
//
// It is drawn while it is visible (the engine's switch: all its parts are there), shown (the game's switch), not hidden
// with its category and not shielded (there are too many on the screen). What hangs on it is hidden with it, and keeps
// its own switches.
#pragma once

#include <memory>
#include <optional>

#include "core/config/Enumerations.h"
#include "platform/base/geometry.h"
#include "platform/base/value.h"

namespace client {

class DisplayObjectVx;
struct PickResult;

class DisplayVisibility {
 public:
  explicit DisplayVisibility(DisplayObjectVx& display) : m_display(display) {}

  // --- Its switches

  void SetShow(bool bShow);
  // Its own switch is on, and so is that of what it hangs on, unless it was shown after that was hidden.
  bool IsShow() const;
  bool IsNeedShow() const;  // its own
  // Shown or hidden by an effect, until the last one lets go of the answer: how it is to be shown then. SetShow goes on
  // counting meanwhile.
  std::shared_ptr<bool> ShowMeanwhile(bool bShow);
  // As it is without such effects.
  bool IsToBeShown() const;
  void SetVisible(bool bVisible);
  // It is visible, or will be as soon as all its conditions hold.
  bool IsToBeVisible() const;
  bool IsVisibleAndShow() const;
  // Visible, shown and not shielded, and so is what it hangs on.
  bool GetDisPlayVisible() const { return IsDisplayReallyShow(false); }
  bool IsDisplayReallyShow(bool ignore_mbVisible) const;
  // Its renderer is on.
  bool IsShowing() const;
  // It becomes visible once more when all its conditions hold.
  void ResetVisibleCondition();
  // They do. Only the first time counts for each model: it may have been hidden since.
  void Appear();
  // The display that it hangs on isn't seen, or its category is hidden.
  void SetCarrierHidden(bool hidden);
  void SetCategoryHidden(bool hidden);

  // --- The crowd

  // It is shielded, or what it hangs on is.
  bool bShield() const;
  bool IsShielded() const { return m_bShield; }  // itself
  void SetShield(bool bShield);
  // The shield policy's own, which takes off no other.
  void SetShieldForCrowd(bool bShield);
  bool IsShieldedForCrowd() const { return m_bShield && m_shieldedForCrowd; }
  bool IsShieldedByScript() const { return m_bShield && !m_shieldedForCrowd; }
  void ForceUnShield();
  // It is one of the crowd of the main world.
  bool inPolicy() const;
  // An important display is never shielded.
  bool ImportantDisplayObject() const { return m_ImportantedObject; }
  void setImportantDisplayObject(bool value);
  void SetImprotRenderObjectChild();
  // Tells the shield policy of a change that the main object is about to get.
  void ShieldStrategySetVisible(bool bVisible);
  // It leaves the crowd when it gets on another display, and joins it again when it gets off.
  void SetBound(bool bound);

  // --- Cameras

  eWorldType worldType() const { return m_world; }
  void setWorldType(eWorldType value);
  // What hangs on it is drawn on the same layer, unless it was given one of its own.
  void SetLayer(eCullLayerDefine eLayer);
  // That of what it hangs on; none once it is off.
  void FollowLayer(std::optional<eCullLayerDefine> carriers);
  eCullLayerDefine layer() const;
  void SetSortingOrder(int32_t order);
  // That of the mount, if it has one.
  int32_t sortingOrder() const;
  // In 2D games a rider is sorted with his mount; his own order counts again when he gets off.
  void SortWithCarrier(bool rides);
  // It hangs on no other display.
  bool IsRoot() const;
  void setIsRoot(bool root);
  // Its category, see RenderObjectVisiableMask.
  uint32_t ROVMask() const;

  // --- Lent to a story

  // Seen there even if it was hidden. What scripts tell it meanwhile counts at once, and afterwards.
  void Lend(eWorldType world);
  // With `waits` it appears when all its conditions hold.
  void TakeBack(bool waits);
  void TakeToCutSceneWorld();

  // --- Picking

  void SetCanPick(bool bPick);
  // None when the ray misses it.
  PickResult* IsPick(const Ray& ray);
  // What a pick answers for it; among several the one of the highest weight wins.
  Value PickResultObj() const;
  void setPickResultObj(const Value& custom);
  int32_t PickWeight() const;
  void setPickWeight(int32_t weight);
  void SetNeedCollider(bool bCollider);
  // Without it, the display isn't put on the ground of a new map either. Another model has it again.
  void EnablePhysicsFeature(bool bEnable);

 private:
  friend class DisplayObjectVx;
  void show(bool bShow);
  void makeVisible(bool bVisible);
  void count(bool joins);
  void shield(bool bShield, bool forCrowd);
  // Hides what hangs on it while it isn't seen itself.
  void takeAlong();
  void applyLayer();

  DisplayObjectVx& m_display;
  eWorldType m_world = eWorldType::eTrueWorld;
  std::optional<eCullLayerDefine> m_layer, m_carriersLayer;  // in place of the world's
  std::optional<int32_t> m_orderOnFoot;                      // while it is sorted with its carrier
  bool m_bShield = false, m_ImportantedObject = false;
  bool m_appeared = false;
  bool m_shieldedForCrowd = false;
  bool m_shieldedAtHome = false;  // by a script; it has left the main world meanwhile
  std::weak_ptr<bool> m_shownLater;
  // By scripts, the last of each, while a story has it.
  struct Told {
    bool visible, important;
    eWorldType world;
    std::optional<eCullLayerDefine> layer;
  };
  std::optional<Told> m_told;
};

}  // namespace client
