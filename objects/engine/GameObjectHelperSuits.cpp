// Putting the parts of one model on another.
#include <algorithm>

#include "components/GameObjectOption.h"
#include "components/PlayerEffectControl.h"
#include "objects/engine/GameObjectHelper.h"
#include "platform/base/log.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/registry/registry.h"

namespace client {

// Only direct children are looked at, and a substring is enough: x_mod_chest_01 fills slot 17,
// ePart_body. Slots outside the equipment range stay null. Of two children for one part the first
// is kept and the second only logged.
bool GameObjectHelper::FindAllSuitPart(SceneObject& gobj, SuitParts& vObjs) {
  vObjs = {};
  bool found = false;
  for (const Transform* child : gobj.transform().children())
    for (int32_t part = BoneName::GetEquipmentStart(); part < BoneName::GetEquipmentEnd(); ++part) {
      const std::string partName(BoneName::GetBoneName(part));
      if (child->name().find(partName) == std::string::npos) continue;
      if (vObjs[part])
        logError(gobj.name() + "套装含有相同的部位" + partName + ": " + vObjs[part]->name() + "，" + child->name());
      else
        vObjs[part] = &child->object();
      found = true;
    }
  return found;
}

// What the model knows of the node that this renderer draws.
static GAMEOBJECTOPTIONS* recordOf(GameObjectOption& option, const Renderer& renderer) {
  GAMEOBJECTOPTIONS& root = option.op();
  // Names decide here, not pointers: a part that shares the name of the root's renderer gets the
  // root's record.
  return root._render && root._render->name() == renderer.name() ? &root : option.GetChildByName(renderer.name());
}

// The part is drawn as the new one is: skinned or not.
template <class T>
static T& rendererLike(SceneObject& part, GAMEOBJECTOPTIONS& record) {
  if (T* fitting = part.get<T>()) return *fitting;
  // The part must have some renderer, which ChangeSuit has checked. It is fetched before the new
  // one is added, so that the lookup cannot return the new one.
  Renderer& old = *part.get<Renderer>();
  T& made = part.add<T>();
  if (old.sharedMaterial()) made.setMaterial(*old.sharedMaterial());
  made.setEnabled(old.enabled());
  // The old renderer goes only after its material and enabled state were read, and the record is
  // then pointed at its successor.
  destroyNow(&old);
  record._render = &made;
  return made;
}

void GameObjectHelper::ChangeGlow(const SceneObject& src, SceneObject& dst) {
  if (const auto* glow = src.get<PlayerEffectControl>())
    glow->CloneTo(dst.findOrAdd<PlayerEffectControl>());
  else
    destroyNow(dst.get<PlayerEffectControl>());
}

void GameObjectHelper::ChangeLook(const Material& src, Material& dst) {
  // Kept for the end, because the copied properties may include a colour. The loop below walks a
  // copy of the entries, since its setters change the material they come from.
  const Color color = dst.color();
  // What only the piece before had set is back at its default. An outline's values are none of the suit's.
  for (const PropertySet::Entry& old : std::vector(dst.values.entries())) {
    // Skips what src does not know and what src sets itself, which the copy below brings. A
    // _Texture2 that src knows but only dst has set becomes null.
    if (!src.hasProperty(old.id) || src.values.has(old.id)) continue;
    if (old.kind == PropertySet::Entry::Kind::Texture)
      dst.setTexture(old.id, nullptr);
    else if (PropertySet::placeOf(old.kind) == PropertySet::Place::Number)
      dst.setVector(old.id, src.getVector(old.id));
  }
  dst.copyPropertiesFrom(src);
  dst.setColor(color);
}

bool GameObjectHelper::ChangeSuit(const SuitParts& vSrcObjs, const SuitParts& vDstObjs, int32_t index,
                                  SceneObject& suitObj, std::span<const std::string> lisBoneName,
                                  std::span<const Ref<Transform>> lisBone, bool bShow) {
  // The cast makes a negative index huge, so one comparison covers both ends: -1 becomes
  // 4294967295.
  if (uint32_t(index) >= vSrcObjs.size() || !vSrcObjs[index]) return false;
  const SceneObject& from = *vSrcObjs[index];
  SceneObject* to = vDstObjs[index].get();
  const Renderer* source = from.get<Renderer>();
  if (to && !source) return false;
  auto* option = suitObj.get<GameObjectOption>();
  const Renderer* worn = to ? to->get<Renderer>() : nullptr;
  GAMEOBJECTOPTIONS* record = option && worn ? recordOf(*option, *worn) : nullptr;
  // A missing target ends here too, since without it there is no worn renderer and so no record.
  // Past this point to, source and option are all set.
  if (!record) {
    logError("model can not find this part!! please check it!!" + suitObj.name() + (to ? "--" + to->name() : ""));
    return false;
  }

  const auto* filter = from.get<MeshFilter>();
  if (const auto* skinned = from.get<SkinnedMeshRenderer>()) {
    auto& target = rendererLike<SkinnedMeshRenderer>(*to, *record);
    target.setSharedMesh(skinned->sharedMesh());
    target.setLocalBounds(skinned->localBounds());
    record->_sharemesh = skinned->sharedMesh();
    ChangeBones(*skinned, target, lisBoneName, lisBone);
  } else if (source->is<MeshRenderer>() && filter) {
    rendererLike<MeshRenderer>(*to, *record);
    to->findOrAdd<MeshFilter>().setSharedMesh(filter->sharedMesh());
    record->_sharemesh = filter->sharedMesh();
  } else {
    // Any other renderer, or a mesh renderer without a filter, is refused before the target is
    // touched.
    return false;
  }

  if (record->_shareMtrl() && source->sharedMaterial()) ChangeLook(*source->sharedMaterial(), *record->_mtrl());
  // This goes to the option of the whole model, not to the changed part alone.
  option->setVisible(bShow);
  ChangeGlow(from, *to);
  return true;
}

// The name of the node so many levels above, behind a label; "" when there is none.
static std::string above(const Component& component, int levels, const char* label = "") {
  const Transform* node = &component.transform();
  while (node && levels-- > 0) node = node->parent();
  return node ? label + node->name() : "";
}

void GameObjectHelper::ChangeBones(const SkinnedMeshRenderer& src, SkinnedMeshRenderer& dst,
                                   std::span<const std::string> lisBoneName, std::span<const Ref<Transform>> lisBone) {
  std::vector<Ref<Transform>> bones;
  bones.reserve(src.bones().size());
  for (const Ref<Transform>& bone : src.bones()) {
    const std::string name = bone ? bone->name() : "";
    // The two lists run in parallel, so a position among the names is also the position of the
    // transform. An unknown name yields the size of the name list, and a name beyond the end of
    // lisBone counts as missing too.
    const auto at = size_t(std::ranges::find(lisBoneName, name) - lisBoneName.begin());
    const bool found = at < lisBoneName.size() && at < lisBone.size();
    // A missing one keeps its place: the weights name the others by theirs.
    bones.push_back(found ? lisBone[at] : nullptr);
    if (!found)
      logError("Can not find bone: " + name + " in res " + dst.name() + above(dst, 1, "  fatherNodeName: ") +
               above(dst, 2, "  grandFatherNodeName: ") + " , " + above(src, 1) + above(src, 2));
  }
  while (!bones.empty() && !bones.back()) bones.pop_back();
  // Only missing bones at the end were dropped, which shifts no index: A, null, B, null becomes A,
  // null, B.
  dst.setBones(std::move(bones));
}

}  // namespace client
