/*
 * Hands out item slots from groups of a hundred and draws each group with one renderer. An item is
 * a view on one Vec4 in its group's buffer, with the place in xyz and the scale in w; Update sends
 * the buffers to the materials. A group is in m_withRoom exactly while it has free slots, which
 * CreateItem and Release keep true between them.
 */
#include "objects/drops/DPBackground.h"

#include <algorithm>

#include "components/picking/PickResult.h"
#include "platform/base/error.h"
#include "platform/base/number.h"
#include "platform/base/spare.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/object/transform.h"

namespace client {

Vec4& DPItem::slot() const { return m_group.m_buffer[m_index]; }

void DPItem::SetPosition(Vec3 position) {
  if (!m_enable) throw Error("掉落合并物体没有构造px就进行位置赋值操作");
  // Writes the present scale back, so moving an item doesn't resize it.
  slot() = Vec4(position, Scale());
}

void DPItem::SetScale(float scale) {
  if (!m_enable) throw Error("掉落合并物体px没有构造就进行位置px赋值操作");
  slot().w = scale;
}

// The slot is cleared while the item is still enabled, as both setters throw otherwise. That also
// stops a second release before its index could enter m_free twice.
void DPItem::Release() {
  SetPosition({});
  SetScale(0);
  DPBackground& all = m_group.m_parent;
  // Tested before the index is returned: an empty m_free means that the group was full and so not
  // in m_withRoom.
  if (m_group.m_free.empty()) all.m_withRoom.push_back(&m_group);
  m_group.m_free.push_back(m_index);
  all.m_byId.erase(m_id);
  m_enable = false;
  m_id = -1;
  Sender = {};
}

// Each group has its own copy of the material, because each sets its own array of transforms on
// it.
DPGrounp::DPGrounp(DPBackground& parent, int32_t id)
    : m_parent(parent), m_inner("MergePool" + toText(id), parent.m_mesh.get(), create<Material>(*parent.m_mtrl)) {
  m_inner.object().transform().setParent(&parent.m_root->transform(), Transform::Keep::Local);
  for (int32_t slot = 0; slot < s_max; ++slot) {
    m_items.emplace_back(*this, slot);
    m_free.push_back(slot);
  }
}

DPBackground::DPBackground(Mesh& mesh, Material& material)
    : m_mesh(&mesh), m_mtrl(&material), m_root(SceneObject::make("DropMergeObject")) {
  addGroup();
}

DPBackground::~DPBackground() {
  m_groups.clear();
  destroyNow(m_root);
}

void DPBackground::addGroup() {
  m_groups.push_back(std::make_shared<DPGrounp>(*this, GroupCount()));
  m_withRoom.push_back(m_groups.back().get());
}

DPItem& DPBackground::CreateItem(int32_t id) {
  // Released first, so m_byId never has two items for one id.
  if (DPItem* earlier = Find(id)) earlier->Release();
  if (m_withRoom.empty()) addGroup();
  DPGrounp& group = *m_withRoom.back();
  DPItem& item = group.m_items[group.m_free.front()];
  group.m_free.pop_front();
  if (group.m_free.empty()) m_withRoom.pop_back();
  item.m_id = id;
  item.m_enable = true;
  item.Sender = {};
  item.slot() = {0, 0, 0, 1};
  m_byId[id] = &item;
  return item;
}

DPItem* DPBackground::Find(int32_t id) const {
  const auto found = m_byId.find(id);
  return found == m_byId.end() ? nullptr : found->second;
}

void DPBackground::SetRotation(Quat rotation) { m_rotation = glm::mat4_cast(rotation); }

void DPBackground::AddPickResults(PickResultCollection& picks) const {
  constexpr int32_t kWeight = 10;
  if (picks.m_worldType != eWorldType::eTrueWorld) return;
  const Bounds shape = m_mesh->bounds();
  const Vec3 middle = m_rotation * Vec4(shape.center, 1);
  Spare<std::pair<float, PickResultPtr>> hits;
  for (const auto& group : m_groups)
    for (DPItem& item : group->m_items) {
      const Vec3 to = item.Position() + middle * item.Scale() - picks.m_rayOrigin;
      const float aside = glm::length(glm::cross(to, picks.m_rayDirection));
      // The cross product is the distance from the ray if its direction has length 1. With extents
      // (1, 2, 2) the radius is 3, and at scale 0.5 an item is hit within 1.5. Free slots have
      // scale 0 and so can't be hit.
      if (glm::dot(to, picks.m_rayDirection) < 0 || !(aside < glm::length(shape.extents) * item.Scale())) continue;
      // Points to the item but shares ownership of the group, so the item stays valid for as long
      // as the result is held.
      hits.emplace_back(aside, std::make_shared<PickResult>(PickResult{
                                   ._oCustom = std::shared_ptr<DPItem>(group, &item), ._PickWeight = kWeight}));
    }
  // Items lie close to each other. The first counts, and that is to be the one whose middle is next to the ray.
  std::ranges::stable_sort(hits, {}, &std::pair<float, PickResultPtr>::first);
  for (const auto& [aside, result] : hits) picks.Add(result);
}

void DPBackground::Update() {
  static const int rotation = propertyId("_Rotation"), transforms = propertyId("_Transforms");
  for (const auto& group : m_groups) {
    group->m_inner.material().setMatrix(rotation, m_rotation);
    group->m_inner.SetArray(transforms, group->m_buffer);
  }
}

}  // namespace client
