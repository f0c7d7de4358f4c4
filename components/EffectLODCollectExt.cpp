/*
 * Thins out the effects below an object according to a shared level of detail. DoCollect groups
 * the childless nodes by parent, sorts each group by the shared settings and sets "lod" nodes
 * apart; UpdateLod then shows the front of each group, or its smaller nodes, and the "lod" nodes
 * up to the level. Changing the level just updates the collectors, while changing the sorting
 * settings makes them collect again.
 */
#include "components/EffectLODCollectExt.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "core/Classes.h"
#include "platform/base/rounding.h"
#include "platform/base/text.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace client {

// --- In which order the leaves of a parent go

namespace {

using Self = EffectLODCollectExt;
using Group = std::vector<Ref<SceneObject>>;

// About how much of the screen it covers.
int32_t _GetSortV(const Ref<SceneObject>& node) {
  // A mesh of size 1 by 1 by 0 at scale 1 gives 10000. If the mesh gives 0 or is missing, the
  // particles' start size is squared instead, so 0.5 gives 2500. With neither, the result is 0.
  const Vec3 scale = node->transform().worldScale();
  const auto value = [&](float area) { return truncate(area * scale.x * scale.y * 10000); };
  if (const auto* filter = node->get<MeshFilter>(); filter && filter->sharedMesh()) {
    const Vec3 size = filter->sharedMesh()->bounds().extents * 2.f;
    if (const int32_t ofMesh = value(size.x * size.y + size.x * size.z + size.y * size.z)) return ofMesh;
  }
  const auto* particles = node->get<ParticleSystem>();
  const float side = particles ? particles->main.startSize.x.scale() : 0;
  return value(side * side);
}

void _SortListByBound(Group& group) {
  // Type 2 puts the largest first, any other type the smallest. Equal ones keep their order.
  if (Self::BoundSortType == 2)
    std::ranges::stable_sort(group, std::greater(), _GetSortV);
  else
    std::ranges::stable_sort(group, std::less(), _GetSortV);
}

// Merged effects go to every second place from the front.
void _SortByMerger(Group& group) {
  // The rotation moves a merged node forward to `place` and shifts those between back by one: a,
  // b, merger0, merger1 becomes merger0, a, merger1, b. It ends once `place` has passed `scan`,
  // since nodes can only be moved forward.
  for (size_t scan = 0, place = 0; scan < group.size(); ++scan) {
    if (!group[scan]->name().starts_with("merger")) continue;
    std::rotate(&group[place], &group[scan], &group[scan] + 1);
    if ((place += 2) > scan) return;
  }
}

void sortByName(Group& group) {
  if (Self::BoundSortType == 1)
    std::ranges::stable_sort(group, NameLess(), [](const Ref<SceneObject>& node) -> auto& { return node->name(); });
  if (Self::BoundSortType == 2) _SortByMerger(group);
}

// By the sum of its places in both orders.
void sortByBoth(Group& group) {
  OrderedMap<int32_t, size_t> places;
  // A node at places 0 and 3 has the sum 3 and goes before one at 2 and 2. Equal sums keep the
  // order of the second sort.
  for (const auto sort : {sortByName, _SortListByBound}) {
    sort(group);
    for (size_t i = 0; i < group.size(); ++i) places[group[i].instanceId()] += i;
  }
  std::ranges::stable_sort(group, {}, [&](const Ref<SceneObject>& node) { return places.get(node.instanceId()); });
}

void sortLeaves(Group& group) {
  if (Self::LodType == 1) sortByName(group);
  if (Self::LodType == 2 || Self::LodType == 4) _SortListByBound(group);
  if (Self::LodType == 3) sortByBoth(group);
}

// With MinShowNum at 2, three leaves are left alone and four are thinned. The sum is made in 64
// bits so that it can't overflow.
bool worthThinning(int64_t leaves) { return leaves > int64_t(Self::MinShowNum) + 1; }

}  // namespace

// --- For all

void EffectLODCollectExt::SetEffectLOD(int32_t lod) {
  LodLv = lod;
  for (const auto& [id, collector] : GlobalEffectDic) collector->UpdateLod();
}

void EffectLODCollectExt::RecollectEffectLOD() {
  for (const auto& [id, collector] : GlobalEffectDic) collector->DoCollect();
}

void EffectLODCollectExt::SetEffectLODConfig(bool lodEnable, int32_t minNum, int32_t lodType, int32_t boundSort,
                                             std::vector<float> showNumConfig, std::vector<float> boundlimtConfig) {
  // The tables are read anew by UpdateLod and don't affect the grouping, so they are stored
  // without a new collection.
  LodShowNumConfig = std::move(showNumConfig);
  LodBoundLimitConfig = std::move(boundlimtConfig);
  auto settings = std::tie(LodEnable, MinShowNum, LodType, BoundSortType);
  const auto wanted = std::tuple(lodEnable, minNum, lodType, boundSort);
  if (settings == wanted) return;
  // Assigning to the tie writes through its references into the four static settings.
  settings = wanted;
  RecollectEffectLOD();
}

void EffectLODCollectExt::AddEffAtObj(SceneObject& obj) {
  if (!obj.name().starts_with("pre_eff"))
    for (const Transform* child : obj.transform().children()) AddEffAtObj(child->object());
  else if (ValidateCount(obj.transform()))
    obj.findOrAdd<EffectLODCollectExt>();
}

// Counts direct children, with or without children of their own, so it is a rougher test than the
// one in DoCollect, which counts leaves.
bool EffectLODCollectExt::ValidateCount(const Transform& transform) {
  return worthThinning(transform.childCount()) || std::ranges::any_of(transform.children(), [](const Transform* child) {
           return child->name().starts_with("lod") || ValidateCount(*child);
         });
}

// --- One of them

void EffectLODCollectExt::DoCollect() {
  const std::vector<Group> before = std::exchange(effList, {});
  effListLod = {};
  ForEachCollectEffect(transform());
  // Noted before the small groups are dropped, to tell an object without leaves from one whose
  // groups are all too small. The latter isn't entered below, but stays if it already was.
  const bool hadLeaves = !effList.empty();
  std::erase_if(effList, [](const Group& group) { return !worthThinning(std::ssize(group)); });
  // A group that has become too small is thinned no more, so nobody would show the rest of it again.
  for (const Group& group : before)
    for (const Ref<SceneObject>& node : group)
      if (node && !worthThinning(std::ssize(group))) node->setActive(true);
  if (!hadLeaves || !effList.empty()) GlobalEffectDic.set(instanceId(), this);
  if (GlobalEffectDic.contains(instanceId())) UpdateLod();
}

void EffectLODCollectExt::ForEachCollectEffect(const Transform& tr) {
  // "lod3" goes to list 3; a missing digit or one outside 1 to 6 goes to list 0. For the bare name
  // "lod", name[3] is the terminating null, which may be read. Nothing below such a node is
  // collected.
  if (const std::string& name = tr.name(); name.starts_with("lod"))
    return effListLod[name[3] >= '1' && name[3] <= '6' ? name[3] - '0' : 0].push_back(&tr.object());
  Group leaves;
  for (const Transform* child : tr.children())
    if (child->childCount() > 0)
      ForEachCollectEffect(*child);
    else
      leaves.push_back(&child->object());
  if (leaves.empty()) return;
  sortLeaves(leaves);
  effList.push_back(std::move(leaves));
}

void EffectLODCollectExt::setIgnoreLod(bool ignore) {
  if (std::exchange(_IgnoreLod, ignore) != ignore) UpdateLod();
}

// Catches up on an update that was put off while the object was inactive.
void EffectLODCollectExt::onEnabled() {
  if (needUpdateLod) UpdateLod();
}

void EffectLODCollectExt::UpdateLod() {
  needUpdateLod = !object().activeInHierarchy();
  if (needUpdateLod) return;
  const bool all = !LodEnable || _IgnoreLod;
  const auto ofLevel = [](const std::vector<float>& table, float otherwise) {
    // The cast turns a negative level into a huge number, so it gets the default like a level
    // beyond the table.
    return uint32_t(LodLv) < table.size() ? table[size_t(LodLv)] : otherwise;
  };
  // Without an entry nothing is hidden: a limit of 0 means none, and a share of 1 covers the whole
  // group.
  const float limit = ofLevel(LodBoundLimitConfig, 0), share = ofLevel(LodShowNumConfig, 1);
  for (const Group& group : effList)
    for (int32_t i = 0; i < std::ssize(group); ++i) {
      const Ref<SceneObject>& node = group[size_t(i)];
      if (!node) continue;
      // Type 4 keeps nodes up to the size limit, measured at their present scale. Otherwise the
      // place decides: a share of 0.5 of ten nodes keeps places 0 to 5, which is six.
      const bool fits =
          LodType == 4 ? limit == 0 || limit >= float(_GetSortV(node)) : share * float(group.size()) >= float(i);
      node->setActive(all || i < MinShowNum || fits);
    }
  // A node in list 3 shows from level 3 upwards.
  for (int32_t level = 0; level < std::ssize(effListLod); ++level)
    for (const Ref<SceneObject>& node : effListLod[size_t(level)])
      if (node) node->setActive(all || LodLv >= level);
}

void EffectLODCollectExt::describe(ClassOf<EffectLODCollectExt>& c) {
  c.name("EffectLODCollectExt").base<Component>();
  c.open("IgnoreLod", &EffectLODCollectExt::IgnoreLod, &EffectLODCollectExt::setIgnoreLod);
  FOR_SCRIPTS(LodEnable, MinShowNum, LodType, BoundSortType, LodShowNumConfig, LodBoundLimitConfig, SetEffectLOD,
              RecollectEffectLOD, SetEffectLODConfig, AddEffAtObj, LodLv, ValidateCount);
}

}  // namespace client
