/*
 * Adds to the shared display what 3D games need: changed materials, flashing equipment and things
 * hung on its bones. Material requests are gathered in m_materials and applied from Update once
 * they are due, while attaching and detaching take effect at once and undo each other.
 */
#include "objects/displays/DisplayObject3D.h"

#include "components/GameObjectOption.h"
#include "objects/displays/MaterialChanges.h"
#include "objects/engine/ObjectBaseInfo.h"
#include "objects/equipment/EquipFlashFeature.h"
#include "objects/equipment/MergeEquipFeature.h"
#include "objects/features/AttachFeature.h"
#include "objects/features/FindPathFeature.h"
#include "objects/features/ShaderFeatures.h"

namespace client {

DisplayObject3D::DisplayObject3D(uint32_t handle, ObjectBaseInfo* object1Info, OnMoveEnd moveend,
                                 OnInitedDisplayObject initedNotify, OnDestroyDisplayObject destroyNotify)
    : DisplayObjectVx(handle, object1Info, std::move(moveend), std::move(initedNotify), std::move(destroyNotify)) {
  // Called here and not in the base constructor, because it reaches the virtual _InitFeatures,
  // which would not yet be this class's version there.
  Build(object1Info);
}

// Runs again after each change of display ID; features that exist are then kept.
void DisplayObject3D::_InitFeatures() {
  feature<AttachFeature3D>();
  feature<FindPathFeature>();
  feature<EquipFlashFeature>();
}

void DisplayObject3D::ChangeDisplayMaterial(const std::string& resName, eBoneName e) {
  if (!objectInfo()) return;
  // Made on the first request, so that Update can leave early for displays that never change a
  // material.
  if (!m_materials) m_materials = std::make_shared<MaterialChanges>();
  m_materials->Request(resName, e, objectInfo()->m_uDownWeigth);
}

void DisplayObject3D::CloneSelf(DisplayObjectVx& clone, bool isTrueWorld) {
  DisplayObjectVx::CloneSelf(clone, isTrueWorld);
  auto* copy = dynamic_cast<DisplayObject3D*>(&clone);
  if (!copy) return;
  // A copy of its own, so that later requests to one display don't reach the other.
  if (m_materials) copy->m_materials = std::make_shared<MaterialChanges>(*m_materials);
  if (const auto* flash = findFeature<EquipFlashFeature>()) flash->CloneTo(&copy->feature<EquipFlashFeature>(), false);
}

void DisplayObject3D::SetEquipmentFlash(eBoneName bone) {
  const auto* suit = findFeature<EquipFeature>();
  if (!suit || !EquipFeature::IsPart(bone)) return;
  // Merged equipment is one object, so the flash needs the part's index in it, counted from
  // kFirstPart: the third part gives 2. Otherwise the part has its own object, and -1 goes in
  // place of an index.
  if (const auto* merged = dynamic_cast<const MergeEquipFeature*>(suit); merged && merged->GetCombinedObj())
    OnEquipmentChanged(merged->GetCombinedObj(), bone - EquipFeature::kFirstPart);
  else
    OnEquipmentChanged(suit->GetShownObject(bone), -1);
}

void DisplayObject3D::OnEquipmentChanged(SceneObject* equip, int32_t idx) {
  feature<EquipFlashFeature>().SetKeepEyeOnEquip(equip, 1, idx);
}

void DisplayObject3D::endFlash(const SceneObject* node) {
  // Ending a flash must not create the feature.
  if (auto* flash = findFeature<EquipFlashFeature>()) flash->RemoveFeature(node);
}

void DisplayObject3D::OnObjectAttached(AttachInfo& attInfo) {
  if (attInfo.m_bNeedFlash) OnEquipmentChanged(attInfo.m_ent.get(), -1);
  // What is hung on a hidden display stays hidden with it.
  attInfo.SetAttachShow(visibility().IsNeedShow() && visibility().IsShowing());
  if (GameObjectOption* option = attInfo.option()) option->setIsRoot(false);
  animation().PlayOnAttach(attInfo);
}

void DisplayObject3D::OnObjectDettached(AttachInfo& attInfo) {
  endFlash(attInfo.m_ent.get());
  if (GameObjectOption* option = attInfo.option()) option->setIsRoot(true);
}

void DisplayObject3D::OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) {
  if (info._bNeedFlash) OnEquipmentChanged(child.node(), -1);
  child.visibility().setIsRoot(false);
  // The child takes this display's layer while it hangs here; the empty value on detaching ends
  // that.
  child.visibility().FollowLayer(visibility().layer());
}

void DisplayObject3D::OnDisplayDettached(DisplayObjectVx& child) {
  endFlash(child.node());
  child.visibility().setIsRoot(true);
  child.visibility().FollowLayer({});
}

bool DisplayObject3D::Update(float fTime, float fDTime) {
  const bool result = DisplayObjectVx::Update(fTime, fDTime);
  auto* outline = findFeature<OutlineFeature>();
  if ((!m_materials && !outline) || !IsInited() || !option()) return result;
  // Materials are swapped inside ChangeMaterials, which outlines the new ones itself. The outline
  // is therefore refreshed only in frames without a swap, and not before the equipment is merged.
  if (m_materials && m_materials->IsDue(GetObjectHandle()))
    look().ChangeMaterials([&] { m_materials->Apply(*option(), GetObjectHandle()); });
  else if (outline && GetMergeOver())
    outline->DoCastOutline();
  return result;
}

void DisplayObject3D::Destroy() {
  DisplayObjectVx::Destroy();
  m_materials = nullptr;
}

}  // namespace client
