// Loot on the ground, a hundred items a draw. All are copies of one model, whose mesh holds its shape a hundred times.
//
//   DPItem& coin = DropItemHandler::background()->CreateItem(7);
//   coin.SetPosition({x, y, z});
//   coin.Release();
#pragma once

#include <array>
#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

#include "objects/quads/QuadRenderer.h"
#include "platform/base/value.h"

namespace client {

class DPBackground;
class DPGrounp;
struct PickResultCollection;

// One slot of a group. It lasts as long as the background and is used again after its release.
class DPItem {
 public:
  DPItem(DPGrounp& group, int32_t index) : m_group(group), m_index(index) {}

  Value Sender;  // its user's; none after each release

  int32_t ID() const { return m_id; }  // -1 while it is free
  int32_t Index() const { return m_index; }
  bool Enable() const { return m_enable; }
  Vec3 Position() const { return Vec3(slot()); }
  float Scale() const { return slot().w; }
  // These three throw for one that is free. The scale 0 hides it.
  void SetPosition(Vec3 position);
  void SetScale(float scale);
  void Release();

 private:
  friend class DPBackground;
  Vec4& slot() const;

  DPGrounp& m_group;
  int32_t m_index, m_id = -1;
  bool m_enable = false;
};

// What one draw shows.
class DPGrounp {
 public:
  static constexpr int32_t s_max = 100;
  DPGrounp(DPBackground& parent, int32_t id);

 private:
  friend class DPBackground;
  friend class DPItem;
  DPBackground& m_parent;
  QuadRenderer m_inner;
  std::array<Vec4, s_max> m_buffer{};  // place and scale
  std::vector<DPItem> m_items;
  std::deque<int32_t> m_free;
};

class DPBackground {
 public:
  DPBackground(Mesh& mesh, Material& material);
  ~DPBackground();

  // At the origin, with the scale 1. An item that has this id already is released.
  DPItem& CreateItem(int32_t id);
  // nullptr when no item has the id.
  DPItem* Find(int32_t id) const;
  // Of all items, each around its own middle.
  void SetRotation(Quat rotation);
  int32_t GroupCount() const { return int32_t(m_groups.size()); }
  // Adds the items that the ray passes. Figures go before them.
  void AddPickResults(PickResultCollection& picks) const;
  // Each frame.
  void Update();

 private:
  friend class DPGrounp;
  friend class DPItem;
  void addGroup();

  Ref<Mesh> m_mesh;
  Ref<Material> m_mtrl;
  Ref<SceneObject> m_root;
  Mat4 m_rotation{1.0f};
  std::vector<std::shared_ptr<DPGrounp>> m_groups;  // shared with what picks report
  std::vector<DPGrounp*> m_withRoom;                // the last one serves
  std::unordered_map<int32_t, DPItem*> m_byId;
};

}  // namespace client
