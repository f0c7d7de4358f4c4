// The blocks by which a 3D scene answers the player: areas that set entities going when the focus enters or leaves
// them, and things that can be tapped.
#pragma once

#include <array>
#include <limits>
#include <optional>
#include <span>

#include "components/picking/PickResult.h"
#include "scene/blocks/SceneDataBlock.h"

namespace client {

class SceneEntity;

// Events of an animation tree.
struct EventTriggerEvent {
  int32_t m_in_tree = 0, m_in_state = 0, m_in_event = 0;
  int32_t m_out_tree = 0, m_out_state = 0, m_out_event = 0;
  // A door that swings away from the player has two more, for those who enter on carpet.
  bool m_b_two_dir = false;
  int32_t m_in_event2 = 0, m_out_event2 = 0;
};

// What happens to one entity.
struct EventTriggerObject {
  static constexpr int32_t kHiddenInside = 1, kShownInside = 2;

  int32_t m_modelIndex = -1, m_farModelIndex = -1;  // its place among the near ones, or else the far ones
  std::optional<EventTriggerEvent> m_event;
  int32_t m_visibleState = 0;
  SceneEntity* m_sceneObject = nullptr;  // once it is bound

  void DoEnterEvent(float x, float z);
  void DoLeaveEvent();
  void TellInside() const;  // the entering event once more, from the same side
  void Show(bool inside) const;
  void Layout(BlockIO& io);

 private:
  void pass(int32_t tree, int32_t state, int32_t event) const;
  bool m_bInnerDir = true;
};

struct EventTriggerArea {
  std::array<Vec2, 4> m_area;                              // two triangles that share the middle two corners
  float m_left = 0, m_right = 0, m_top = 0, m_bottom = 0;  // around them: the least and greatest x, and z
  std::vector<EventTriggerObject> m_objects;
  bool m_onTriggering = false;  // the focus is inside

  bool CrashWith(float x, float z) const;  // its edges count
  void Layout(BlockIO& io);
};

class EventTrigger final : public SceneDataBlock {
 public:
  EventTrigger();
  std::vector<EventTriggerArea> m_areas;

  // Binds the objects of its areas; the entities must stay where they are.
  void LoadUpReferencePointer(std::span<SceneEntity> near, std::span<SceneEntity> far);
  // The focus is outside all areas again, and what is shown inside them is hidden.
  void Reset();
  // Each frame; does nothing while the focus stands still.
  void Update(Vec3 focus);
  // A door that comes back into view is open when the player stands in it.
  void OnObjectMade(const SceneEntity& entity) const;

 protected:
  void Layout(BlockIO& io, int32_t version) override;

 private:
  bool holds(const SceneEntity* entity) const;
  static constexpr float kNowhere = std::numeric_limits<float>::lowest();
  Vec2 m_last{kNowhere, kNowhere};
};

// A thing that a figure uses: a seat, a well.
struct InteractiveItem {
  int32_t m_index = 0;  // its place in the block
  // How the figure does that.
  int32_t m_animationID = 0;
  Vec3 m_charPosition;
  Quat m_charRotation{1, 0, 0, 0};
  // The box that taps meet.
  Vec3 m_colliderPosition, m_colliderScale{1, 1, 1};
  Quat m_colliderRotation{1, 0, 0, 0};
  // While the scene is shown, it holds the item: _oCustom.shared<InteractiveItem>().
  PickResultPtr m_pickResult = std::make_shared<PickResult>();

  // How far the ray goes until it meets that; -1 when it doesn't.
  float Distance(Vec3 origin, Vec3 direction) const;
  bool IsRayCast(Vec3 origin, Vec3 direction) const { return Distance(origin, direction) >= 0; }
  void Layout(BlockIO& io);
};

class InteractiveData final : public SceneDataBlock {
 public:
  InteractiveData();
  std::vector<std::shared_ptr<InteractiveItem>> m_items;

  // The first that it meets, or none.
  InteractiveItem* Pick(const Ray& ray) const;
  // Lets the items take part in the picks of the main world, and ends that.
  void Enable();
  void Disable();

 protected:
  void Layout(BlockIO& io, int32_t version) override;

 private:
  void AddPickResults(PickResultCollection& picked) const;
};

}  // namespace client
