/*
 * Puts objects and other displays on the bones of a display and takes them off again. The state of
 * each bone lives in the display's AttachFeature, to which nearly everything here is passed on;
 * only the weak references to displays that follow this one are kept in m_vRefObj. A name is
 * turned into a resource id first, and parts on a bone are then picked by that id. Hanging a
 * display works from the child's side: AddRefObject calls AttachTo on the other display's
 * attachments, and taking it off goes through the child's DetachFrom with this display's handle.
 */
#include "objects/displays/DisplayAttachments.h"

#include <algorithm>

#include "objects/displays/DisplayObjectVx.h"
#include "objects/features/AttachFeature.h"
#include "objects/features/PhysicsFeature.h"

namespace client {

AttachFeature& DisplayAttachments::feature() const { return m_display.feature<AttachFeature>(); }

// Objects

bool DisplayAttachments::AttachByInfo(DisplayAttachInfo* disInfo) {
  // Owns the request from here on, so Destroy runs on every way out, after the feature has
  // answered. A unique_ptr skips its deleter for null, and a null request gives false. The feature
  // gets a mere reference, which ends with this call.
  const std::unique_ptr<DisplayAttachInfo, decltype([](DisplayAttachInfo* info) { info->Destroy(); })> request(disInfo);
  return request && feature().AttachByInfo(*request);
}

bool DisplayAttachments::DetachObject(eBoneName ebone, const std::string& nResName, bool isdisplay) {
  // A display is found by its bone alone, so its name is not looked up and 0 goes along instead.
  return DetachObject_Engine(ebone, isdisplay ? 0 : DisplayObjectVx::GetFeatureIDByName(nResName), isdisplay);
}
bool DisplayAttachments::DetachObject_Engine(eBoneName ebone, int32_t resid, bool isdisplay) {
  auto* attach = m_display.findFeature<AttachFeature>();  // effects tidy up after the display's end, too
  return attach && attach->DetachObject(ebone, resid, isdisplay);
}
bool DisplayAttachments::DetachAllObject(eBoneName ebone) { return feature().DetachAllObject(ebone); }

void DisplayAttachments::SetAttachVisible(eBoneName ebone, const std::string& uResName, bool boo) {
  SetAttachVisible_Engine(ebone, DisplayObjectVx::GetFeatureIDByName(uResName), boo);
}
void DisplayAttachments::SetAttachVisible_Engine(eBoneName ebone, int32_t uResID, bool boo) {
  // Does not stop at the first match: if the same resource hangs there twice, both are switched.
  // Parts with m_bShares set keep their state.
  for (const auto& part : feature().GetBoneAttachInfo(ebone))
    if (part->m_uResId == uResID && !part->m_bShares) part->SetAttachVisible(boo);
}
void DisplayAttachments::SetAttachShow(eBoneName ebone, bool isVisible, int32_t udx) {
  const AttachFeature::Parts& parts = feature().GetBoneAttachInfo(ebone);
  // The cast lets one comparison guard both ends: -1 becomes the largest size_t and fails the
  // test, as does 2 on a bone with two parts.
  if (size_t(udx) < parts.size()) parts[size_t(udx)]->SetAttachVisible(isVisible);
}

void DisplayAttachments::SetAttachSyn(eBoneName ebone, bool isSyn, int32_t udx) {
  m_display.DisplayConfig().SetAttachSyn(ebone, isSyn, udx);
}
void DisplayAttachments::UpdateAttachSyn() { feature().UpdateAttachSyn(); }

void DisplayAttachments::SetPositionOffset(eBoneName bone, Vec3 posOffset) {
  // Reaches the parts that are on the bone now; the offset is not stored here for those that come
  // later.
  for (const auto& part : feature().GetBoneAttachInfo(bone)) part->SetPositionOffset(posOffset);
}
void DisplayAttachments::SetScaleOffset(eBoneName bone, Vec3 scaleOffset) {
  for (const auto& part : feature().GetBoneAttachInfo(bone)) part->SetScaleOffset(scaleOffset);
}
void DisplayAttachments::SetRotationOffset(eBoneName bone, Vec3 rotationOffset) {
  for (const auto& part : feature().GetBoneAttachInfo(bone)) part->SetRotationOffset(rotationOffset);
}

void DisplayAttachments::SetAttachObjectColor(eBoneName eBone, const std::string& resName, float r, float g, float b) {
  const int32_t id = DisplayObjectVx::GetFeatureIDByName(resName);
  for (const auto& part : feature().GetBoneAttachInfo(eBone))
    if (part->m_uResId == id) part->SetColor(Vec3(r, g, b));
}
void DisplayAttachments::ResetAttachObjectColor(eBoneName eBone, const std::string& resName) {
  const int32_t id = DisplayObjectVx::GetFeatureIDByName(resName);
  for (const auto& part : feature().GetBoneAttachInfo(eBone))
    if (part->m_uResId == id) part->ResetColor();
}
void DisplayAttachments::UpdateAttachObjectColor() {
  feature().ForeachObject([](AttachInfo& part) { part.UpdateColor(); });
}

// Displays of their own

bool DisplayAttachments::AttachTo(DisplayObjectVx& attachedObject, eBoneName bone, bool bNeedFlash) {
  if (!feature().AttachTo(attachedObject, bone, bNeedFlash)) return false;
  // Cleared only after the feature has taken the display; a refusal leaves the physics as they
  // were.
  if (auto* physics = m_display.findFeature<PhysicsFeature>()) physics->setPosDirty(false);
  return true;
}

std::vector<std::shared_ptr<DisplayObjectVx>> DisplayAttachments::referenced() const {
  std::vector<std::shared_ptr<DisplayObjectVx>> left;
  // Locking makes the result share ownership, so these displays stay alive as long as the caller
  // holds the list. Displays that are about to be destroyed are left out, though their references
  // stay in m_vRefObj.
  for (const auto& reference : m_vRefObj)
    if (auto display = reference.lock(); display && !display->bWillDestroy()) left.push_back(std::move(display));
  return left;
}

void DisplayAttachments::AddRefObject(DisplayObjectVx* dis, eBoneName ebone, bool bNeedFlash) {
  std::erase_if(m_vRefObj, [](const auto& reference) { return reference.expired(); });
  // A display that is remembered already ends the call here, so asking again with another bone
  // does not move it. Call RemoveRefObject first for that.
  if (!dis || std::ranges::any_of(m_vRefObj, [&](const auto& reference) { return reference.lock().get() == dis; }))
    return;
  m_vRefObj.push_back(dis->weak_from_this());
  // The roles turn round here: the other display is the child, and this one is what it hangs on.
  // The answer is not used, so the reference stays even when AttachTo refuses.
  if (ebone != eBoneName::eMax_Bone) dis->attachments().AttachTo(m_display, ebone, bNeedFlash);
}

void DisplayAttachments::RemoveRefObject(DisplayObjectVx* dis) {
  // erase_if returns how many references went, so DetachFrom is called only for a display that was
  // remembered here.
  if (dis && std::erase_if(m_vRefObj, [&](const auto& reference) { return reference.lock().get() == dis; }))
    dis->DetachFrom(m_display.GetDisplayHandle());
}

void DisplayAttachments::DetachAllDis() {
  // Goes by what hangs on the bones, not by m_vRefObj, so displays that were made by AttachByInfo
  // are reached too, and the references stay.
  for (int32_t bone = 0; bone < eBoneName::eMax_Bone; ++bone)
    if (DisplayObjectVx* child = feature().GetBoneDisplay(eBoneName(bone)))
      child->DetachFrom(m_display.GetDisplayHandle());
}

// For a copy

void DisplayAttachments::CopyAttachFeature(const DisplayObjectVx& tempObject, bool isTrueWorld) {
  const auto* other = tempObject.findFeature<AttachFeature>();
  if (!other) return;
  // Makes a new display for each bone from its id instead of moving the other one's. AttachByInfo
  // destroys the request, so the world has to be set before that call.
  for (const auto& [bone, displayId] : other->GetRealTimeAttachInfo()) {
    DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(bone, displayId, true, 0);
    request->world = isTrueWorld ? eWorldType::eTrueWorld : eWorldType::eCutSceneWorld;
    AttachByInfo(request);
  }
}

void DisplayAttachments::CopyAttachFeatureByInfo(const DisplayObjectVx& tempObj) {
  // Hands over the other feature as a whole, with the world of its display. A source without one
  // changes nothing here.
  if (const auto* other = tempObj.findFeature<AttachFeature>())
    feature().PostChangeAttachDis(*other, tempObj.visibility().worldType());
}

}  // namespace client
