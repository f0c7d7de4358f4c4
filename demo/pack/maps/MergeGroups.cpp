/*
 * Sorts standing copies of models into the records of a merge block. For every part of a copy,
 * add() asks lookOf for the places of its texture and shader and meshOf for that of its mesh; the
 * part then becomes a static record of its own or one more instance in the group that groupFor
 * finds or opens. Records refer to each other by their places in the lists of `data`, so these may
 * only grow at the end. `items_` names each record by kind and index, and `open_` leads to the
 * item that still takes copies.
 */
#include "demo/pack/maps/MergeGroups.h"

#include <algorithm>

#include "graphics/ShaderManager.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"

namespace client {

static constexpr int32_t kMost = 65535;  // vertices and indices that a file can count

// The place of the first element for which `is` holds; one is added when there is none.
template <class T>
static int32_t placeIn(std::vector<T>& list, const auto& is, T added) {
  // When nothing matches, this is the old size, which is just where push_back puts the addition.
  const auto place = int32_t(std::ranges::find_if(list, is) - list.begin());
  if (place == std::ssize(list)) list.push_back(std::move(added));
  return place;
}

// Refuses a part that can't be merged before it touches the lists. The result holds places in the
// block's own lists, not the numbers of the resources.
MergeItem MergeGroups::lookOf(const Standing& one, const Prop::Part& part) {
  const bool flash = one.merge == eMergeKind::eFlashGroup;
  if (flash && !part.solid) throw job_.wrong("only solid models are merged as \"flash\"; " + one.model + " isn't");
  if (part.texture.empty()) throw job_.wrong("to be merged, " + one.model + " needs a picture on all its materials");
  if (!job_.find(eResType::eTex, part.texture))
    throw job_.wrong("to be merged, " + one.model + " needs its picture \"" + part.texture +
                     "\" as a file of its own, with a row of that name and the type tex");
  // Every part must fit into an empty group, as groupFor doesn't check again when it opens one.
  if (std::max(part.mesh.m_vertices.size(), part.mesh.m_triangles.size()) > kMost)
    throw job_.wrong(one.model + " has too many triangles to be merged");
  const int32_t texture = job_.numberOf(eResType::eTex, part.texture);
  const int32_t shader =
      ShaderManager::Inst()->GetShaderIdByName(flash && part.first ? "Hidden/merge/scenelight/flash_group_first"
                                               : flash             ? "Hidden/merge/scenelight/flash_group"
                                               : part.solid        ? "Hidden/merge/scene_light/sl_lightmap_diffuse"
                                                                   : "Hidden/merge/scene_light/sl_lightmap_cutout");
  return {
      placeIn(data->m_textures, [&](const auto& has) { return has.m_textureID == texture; }, {texture, part.texture}),
      placeIn(data->m_shaderIndecies, [&](int32_t has) { return has == shader; }, shader)};
}

// A part is known by its address, so the props must stay where they are while merging goes on.
int32_t MergeGroups::meshOf(const Prop::Part& part) {
  const auto [found, isNew] = meshes_.try_emplace(&part, int32_t(data->m_meshes.size()));
  if (isNew) data->m_meshes.push_back(part.mesh);
  return found->second;
}

// Every kind but eGroup is looked up among the flash groups, so items of static meshes must not
// come here.
MergeGroup& MergeGroups::groupOf(const Item& item) const {
  return item.kind == eMergeKind::eGroup ? data->m_group[size_t(item.index)] : data->m_flashGroup[size_t(item.index)];
}

MergeGroups::Item& MergeGroups::groupFor(const Standing& one, const Prop::Part& part, const MergeItem& look) {
  constexpr size_t kMostRows = 128;  // that the shader has
  const bool flash = one.merge == eMergeKind::eFlashGroup;
  // A copy at (35.5, 10) is cut to (35, 10) and falls on tile (2, 0).
  const glm::ivec2 tile = glm::ivec2(one.at) / MapSource::kTile;
  const auto [found, isNew] =
      open_.try_emplace({one.merge, one.far, one.quality, tile.x, tile.y, look.m_textureIndex, look.m_shaderIndex});
  if (!isNew) {
    Item& item = items_[found->second];
    const MergeGroup& group = groupOf(item);
    // The sum may reach the limit: on top of 65000 vertices 535 more fit, while 536 open a new
    // group. The full one stays in `items_` but gets no more copies.
    if (group.m_verticesCount + std::ssize(part.mesh.m_vertices) <= kMost &&
        group.m_trianglesCount + std::ssize(part.mesh.m_triangles) <= kMost &&
        (!flash || data->m_flashGroup[size_t(item.index)].m_rows.size() < kMostRows))
      return item;
  }
  const auto index = int32_t(flash ? data->m_flashGroup.size() : data->m_group.size());
  MergeGroup& group = flash ? data->m_flashGroup.emplace_back() : data->m_group.emplace_back();
  static_cast<MergeItem&>(group) = look;
  group.m_groupIndex = index;
  if (!flash) group.m_lightmapIndex = 0;
  // Replaces the zero of a new key or the number of a full item. It must come before emplace_back,
  // as the size is then the place of the new item.
  found->second = items_.size();
  return items_.emplace_back(Item{one.merge, index, &one, one.bounds()});
}

// The map's light and that of lamps nearby, a little different for every copy. What has no two tones shines by itself.
FlashMergeGroup::Row MergeGroups::tonesOf(const Standing& one, const Prop::Part& part) const {
  const Vec4 own(part.color);
  if (!part.twoTone) return {own, own, {0, 1, 0}};
  // The seed comes from the place alone, so all parts of a copy get the same tint in every run.
  // The step through int64_t keeps a negative sum defined.
  RandomSequence dice{uint64_t(int64_t(one.at.x * 977 + one.at.y * 131071))};
  const float bright = dice.nextFloat(0.9f, 1.05f), warm = dice.nextFloat(-0.05f, 0.05f);
  const Vec4 tint(bright + warm, bright, bright - warm, 1), sun(map_.light.sun);
  Vec4 shade(map_.light.shade);
  for (const Standing& lamp : scenery_.all())
    if (lamp.glowRange > 0) shade += Vec4(lamp.glow) * (0.5f * lamp.glowAt(one.at));
  return {(shade + sun) * own * tint, shade * own * tint, map_.towardsSun()};
}

void MergeGroups::add(const Standing& one) {
  if (one.prop->parts.empty()) throw job_.wrong(one.model + " has no mesh to be merged");
  const MergePlace place{one.position, Vec3(one.size), quatFromEuler({0, one.turn, 0})};
  for (const Prop::Part& part : one.prop->parts) {
    const MergeItem look = lookOf(one, part);
    const int32_t mesh = meshOf(part);
    if (one.merge == eMergeKind::eStaticMesh) {
      // Must come before the push into m_static, whose size is now the index of the new record.
      items_.push_back({one.merge, int32_t(data->m_static.size()), &one, one.bounds()});
      data->m_static.push_back({look, place, mesh});
      continue;
    }
    Item& item = groupFor(one, part, look);
    MergeGroup& group = groupOf(item);
    group.m_bounds = item.bounds = merged(item.bounds, one.bounds());
    group.m_uvCount = group.m_verticesCount += int32_t(part.mesh.m_vertices.size());
    group.m_trianglesCount += int32_t(part.mesh.m_triangles.size());
    // The rows of a flash group follow its copies, so only the last set takes more.
    if (group.m_meshes.empty() || group.m_meshes.back().m_meshIndex != mesh) group.m_meshes.push_back({mesh});
    // A plain one is all as bright as the ground on its sunny side.
    const Vec3 beside = one.position + map_.towardsSun() * glm::length(one.bounds().extents);
    // The last two numbers are a share of the map: (32, 16) on a map of 64 by 64 gives (0.5,
    // 0.25).
    group.m_meshes.back().m_instances.push_back({place, {0, 0, Vec2(beside.x, beside.z) / Vec2(map_.size)}});
    if (one.merge != eMergeKind::eFlashGroup) continue;
    group.m_normalsCount = group.m_verticesCount;
    data->m_flashGroup[size_t(item.index)].m_rows.push_back(tonesOf(one, part));
  }
}

}  // namespace client
