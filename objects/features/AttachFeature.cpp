// The objects on a display's bones, and the feature's life. Displays on its bones are in AttachFeatureRiders.cpp.
#include "objects/features/AttachFeature.h"

#include <algorithm>

#include "components/GameObjectOption.h"
#include "core/LDebug.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/sound/SoundObject.h"
#include "platform/object/transform.h"

namespace client {

// What hangs on this display

bool AttachFeature::AttachByInfo(const DisplayAttachInfo& request) {
  // The cast turns a negative bone into a huge number, so this single comparison refuses values on
  // both sides of the range.
  if (uint32_t(request.ebone) >= eBoneName::eBoneCount) {
    LDebug::Error("nothing can be attached to the bone ", int32_t(request.ebone));
    return false;
  }
  // Needs the model, as attachPart reads its base info. A display about to be destroyed takes
  // nothing more, since whatever came now would miss the clean-up in WillDestroy.
  if (!m_object || m_disyplayobject.bWillDestroy()) return false;
  return request.bIsDisplay ? attachDisplay(request) : attachPart(request);
}

// Parts with m_bShares are passed over, so a resource that is there only as a sharer counts as
// absent. Gives parts.end() when nothing fits.
AttachFeature::Parts::iterator AttachFeature::findOwn(Parts& parts, int32_t resId) {
  return std::ranges::find_if(parts, [&](const Part& part) { return !part->m_bShares && part->m_uResId == resId; });
}

// Without bShares a resource can hang on a bone once, and a second request is refused. Sharers
// skip that test and may repeat. The part enters the list before its object exists;
// _UpdateAttachPart puts it on the bone later.
bool AttachFeature::attachPart(const DisplayAttachInfo& request) {
  Parts& parts = m_bones[request.ebone].parts;
  if (!request.bShares && findOwn(parts, request.uResID) != parts.end()) return false;

  // The row's offsets for the bone are the base, and only the position comes from the request.
  // With bUseDisplaySize the scale is multiplied by the display's own: fScale 2 and _fR 1.5 give
  // 3.
  BoneOffsets offsets = m_display->_mapOffsets.get(request.ebone);
  offsets.position = request.vpos;
  const float size = request.bUseDisplaySize ? request.fScale * m_display->_fR : request.fScale;
  const Part part = request.bIsSound         ? std::make_shared<AttachSoundInfo>(request, size, offsets)
                    : request.bIsScaleOffset ? std::make_shared<AttachScaleOffsetInfo>(request, size, offsets)
                                             : std::make_shared<AttachInfo>(request, size, offsets);
  part->m_cullLayer = m_object->GetObjectBaseInfo()->m_eCulllayer;
  part->m_bNeedShield = m_disyplayobject.visibility().IsShielded();
  parts.push_back(part);
  if (part->NeedCreate()) createObject(*part);
  return true;
}

// The animation settings go in before CreateAttach, so that the object is created with them. m_obj
// may still be none afterwards, hence the test.
void AttachFeature::createObject(AttachInfo& part) {
  UpdateSynOnAttached(part);
  part.CreateAttach();
  if (part.m_obj) part.m_obj->SetImportObjectWrapper(Important());
}

// Looks the bone up with find, because operator[] would add an entry for a bone that was never
// used. With isDisplay set, resId plays no part.
bool AttachFeature::DetachObject(eBoneName bone, int32_t resId, bool isDisplay) {
  const auto found = m_bones.find(bone);
  if (found == m_bones.end()) return false;
  if (isDisplay) return deleteRider(found->second);
  Parts& parts = found->second.parts;
  const auto part = findOwn(parts, resId);
  if (part == parts.end()) return false;
  removePart(parts, size_t(part - parts.begin()));
  return true;
}

// Compares addresses, not resource ids, as several sharers may have the same id. A part that is no
// longer in the list is ignored.
void AttachFeature::DetachPart(const AttachInfo& part) {
  const Parts& parts = GetBoneAttachInfo(part.m_bone);
  const auto found = std::ranges::find_if(parts, [&](const Part& one) { return one.get() == &part; });
  if (found != parts.end()) removePart(m_bones[part.m_bone].parts, size_t(found - parts.begin()));
}

// The first one takes its place: scripts that name objects by their places count on that.
void AttachFeature::removePart(Parts& parts, size_t index) {
  // With A, B, C, D and index 2, A moves into C's place and the front is erased, which leaves B,
  // A, D. Index 0 simply drops the front. The local Part keeps the object alive through _Detach
  // and Destroy, and whoever is told there finds it gone from the list already.
  const Part part = std::exchange(parts[index], parts.front());
  parts.erase(parts.begin());
  _Detach(*part);
  part->Destroy();
}

// True also for a bone that was never used. The bone's entry stays in m_bones, emptied, which lets
// RemoveAttach call this while it walks the map.
bool AttachFeature::DetachAllObject(eBoneName bone) {
  const auto found = m_bones.find(bone);
  if (found == m_bones.end()) return true;
  deleteRider(found->second);
  for (Parts& parts = found->second.parts; !parts.empty();) removePart(parts, parts.size() - 1);
  return true;
}

void AttachFeature::RemoveAttach() {
  for (const auto& [name, bone] : m_bones) DetachAllObject(name);
}

// For an unknown bone this is one shared empty list. Otherwise it is the live list, which changes
// with each attach and detach.
const AttachFeature::Parts& AttachFeature::GetBoneAttachInfo(eBoneName bone) const {
  static const Parts none;
  const auto found = m_bones.find(bone);
  return found == m_bones.end() ? none : found->second.parts;
}

// Sounds and bones from eMax_Bone on are left out. The look is copied to the bone's last object,
// which relies on a successful request having put its part at the end of the list.
void AttachFeature::PostChangeAttachDis(const AttachFeature& other, eWorldType world) {
  if (m_display == other.m_display) DestroyDisplayPlugins();  // the other one may have hidden or dropped its own
  other.ForeachObject([&](const AttachInfo& part) {
    if (part.m_bone >= eBoneName::eMax_Bone || part.m_eObject == eObjectType::eSoundObject) return;
    DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(part.m_bone, part.m_uResId, false, 0);
    request->world = world;
    if (m_disyplayobject.attachments().AttachByInfo(request)) part.CopyLookTo(*m_bones.at(part.m_bone).parts.back());
  });
}

// What the row hangs on it

void AttachFeature::CreateDisplayPlugins() {
  // The place i in the bone's list picks the flag for GetAttachShow, so the order of the ids in
  // the row matters.
  for (const auto& [bone, ids] : m_display->_mapDefaultDisplay)
    for (size_t i = 0; i < ids.size(); ++i) {
      DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(eBoneName(bone), ids[i], false, 0);
      request->bDefaultShow = m_display->GetAttachShow(eBoneName(bone), int32_t(i));
      m_disyplayobject.attachments().AttachByInfo(request);
    }
}

// Goes by the ids of the current row, so it has to run while m_display is still the row that
// CreateDisplayPlugins used. Ids already detached are skipped, and so are sharers with the same
// id.
void AttachFeature::DestroyDisplayPlugins() {
  for (const auto& [bone, ids] : m_display->_mapDefaultDisplay)
    for (const int32_t id : ids) DetachObject(eBoneName(bone), id, false);
}

// Playing along

// The row has a flag for each of its own things on a bone; others stand behind these.
bool AttachFeature::playsAlong(const AttachInfo& part) const {
  // The place in the row's list is the index of the flag. With ids 7 and 9, a part of resource 9
  // asks for flag 1, and one of resource 12 isn't found and asks for flag 2, just past the row's
  // own.
  const std::vector<int32_t> ids = m_display->_mapDefaultDisplay.get(part.m_bone);
  return m_display->GetAttachSyn(part.m_bone, int32_t(std::ranges::find(ids, part.m_uResId) - ids.begin()));
}

// SetAttachSyn comes first, and the tree is handed over only to a part that has m_bSyncAnimation
// afterwards.
void AttachFeature::UpdateSynOnAttached(AttachInfo& part) const {
  part.SetAttachSyn(playsAlong(part));
  if (part.m_bSyncAnimation && m_object) part.SetAttachAnimTree(m_object->GetObjectBaseInfo()->m_nAnimTree);
}

void AttachFeature::UpdateAttachSyn() {
  ForeachObject([&](AttachInfo& part) { UpdateSynOnAttached(part); });
}

void AttachFeature::ResetAttachAnimTree(AttachInfo& part) const {
  if (playsAlong(part)) part.SetAnimationTree();
}

// Putting them on, as they arrive

void AttachFeature::Update(float fTime, float fDTime) {
  // Nothing is put on before the display's model is ready and merged, since the bones are looked
  // up on it.
  if (m_bones.empty() || !IsInited() || !m_disyplayobject.GetMergeOver()) return;
  _UpdateAttachDisplay();
  _UpdateAttachPart();
}

void AttachFeature::_UpdateAttachPart() {
  for (auto& [name, bone] : m_bones)
    for (size_t i = 0; i < bone.parts.size() && IsInited(); ++i) {  // whoever is told may change the model
      AttachInfo& part = *bone.parts[i];
      // Removal is tested first, so a part marked for it isn't attached any more. removePart
      // leaves the next unvisited part at index i, so i steps back to meet it; at 0 it wraps round
      // and the loop's ++i brings it to 0 again.
      if (part.m_bNeedDettach)
        removePart(bone.parts, i--);
      else if (part.IsNeedAttach())
        _Attach(*Part(bone.parts[i]));  // whoever is told may take it off again
      else if (part.NeedCreate())
        createObject(part);
    }
}

// When the model lacks the bone, one is added under its root. If that fails too, the part stays
// unattached and a later Update can try again.
void AttachFeature::_Attach(AttachInfo& part) {
  SceneObject* bone = m_disyplayobject._GetBoneObject(part.m_bone);
  if (!bone) bone = m_object->AddBone(part.m_bone, &m_object->GetObject()->transform());
  if (!bone) return;

  part.m_ent->setActive(isSeen());
  part.m_ent->transform().setLocalScale(part.GetScaleOnBone());
  part.SetAttached(true);
  part.SetParent(m_disyplayobject._GetAttachTransform(&bone->transform()), m_disyplayobject.GetAbsoluteScale().x);
  part.UpdateAbsSize(m_disyplayobject.motion().GetAbsoluteSize());

  // The part is marked as attached by now, so IsAllAttached doesn't go on waiting for an object
  // without an option.
  GameObjectOption* attached = part.option();
  if (!attached) return LDebug::Error("attach System.Object can not find gameobjectoption!");
  attached->_bCreateShadow = false;
  _UpdateAttachShow(part);
  part.m_obj->SetCarrierHidden(!m_disyplayobject.visibility().GetDisPlayVisible());
  if (part.m_eObject != eObjectType::eSoundObject) link(attached);  // sounds have no look
  part.SetWorldType(m_disyplayobject.visibility().worldType());
  part.m_ent->setLayerOfAll(m_object->GetObject()->layer());  // it may have one of its own
  part.UpdateColor();
  OnObjectAttached(part);
  part.TellCreated();
}

// Does nothing for a part that isn't on, so it can follow an earlier _Detach, as when
// ResetFeatureBegin has taken a part off and removePart deletes it afterwards. The part stays in
// its list here.
void AttachFeature::_Detach(AttachInfo& part) {
  if (!part.IsAttached()) return;
  part.SetParent(nullptr, 0);
  part.SetAttached(false);
  if (part.m_ent) part.m_ent->setActive(false);
  unlink(part.option());
  OnObjectDettached(part);
}

void AttachFeature::link(GameObjectOption* attached) {
  if (option() && attached && !option()->Carry(*attached)) LDebug::Error("duplicate attach gameobjectoption!");
}

void AttachFeature::unlink(GameObjectOption* attached) {
  if (option() && attached) option()->Drop(*attached);
}

// Appearing

bool AttachFeature::IsAllAttached() const {
  // Objects that failed to load count as settled, or one bad resource would hide the display for
  // good. With no bones in use the answer is true.
  for (const auto& [name, bone] : m_bones) {
    if (bone.rider && bone.rider->isAwaited()) return false;
    for (const Part& part : bone.parts)
      if (!part->IsAttached() && !part->HasFailed()) return false;
  }
  return true;
}

bool AttachFeature::isSeen() const { return option() && option()->visible(); }

void AttachFeature::_UpdateAttachShow(AttachInfo& part) const { part.SetAttachShow(isSeen() && m_object->IsVisible()); }

// Appear comes first, because showPartsWithIt asks for the display's visibility as it is then.
void AttachFeature::OnVisibleCondition(bool visible) {
  if (!m_object) return;
  m_disyplayobject.visibility().Appear();
  showPartsWithIt();
}

void AttachFeature::showPartsWithIt() const {
  ForeachObject([&](AttachInfo& part) {
    if (part.IsAttached()) _UpdateAttachShow(part);
  });
}

// Its life

bool AttachFeature::InitSelf() {
  // The row's objects are requested before the condition is added. Otherwise IsAllAttached would
  // find no bones and answer true too early.
  CreateDisplayPlugins();
  m_con.AddCondition(bind<&AttachFeature::IsAllAttached>(this));
  m_con.SetOnAllTrue(bind<&AttachFeature::OnVisibleCondition>(this));
  return true;
}

// What stays is taken off until the new model is there.
bool AttachFeature::ResetFeatureBegin(int32_t uDisplayID) {
  // The row's own objects go for good, while the rest stay in their lists, detached, for
  // _UpdateAttachPart to put on the new model. If this display rides on another, its carrier parks
  // it, too, so that it is bound again once its new model is there.
  DestroyDisplayPlugins();
  ForeachObject([&](AttachInfo& part) { _Detach(part); });
  for (auto& [name, bone] : m_bones)
    if (bone.rider) parkRider(*bone.rider);
  if (AttachFeature* mount = carrier()) mount->parkRider(*mount->m_bones[m_eParentBone].rider);
  return true;
}

// The base gets the new object and row before CreateDisplayPlugins reads m_display. ReCheck comes
// last, so that the condition sees the new requests.
void AttachFeature::ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) {
  Feature::ResetFeatureEnd(object, row);
  CreateDisplayPlugins();
  m_con.ReCheck();
}

// Leaves the carrier first, so that it keeps no rider that is going away. A second call finds no
// carrier and empty bones, which is why Destroy may repeat it.
void AttachFeature::WillDestroy() {
  leaveCarrier();
  RemoveAttach();
}

void AttachFeature::Destroy() {
  WillDestroy();
  Feature::Destroy();
}

// These overrides replace the base's version, so UpdateAttachVisible isn't called from here.
void AttachFeature3D::OnObjectAttached(AttachInfo& part) { m_disyplayobject.OnObjectAttached(part); }
void AttachFeature3D::OnObjectDettached(AttachInfo& part) { m_disyplayobject.OnObjectDettached(part); }
void AttachFeature3D::OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) {
  m_disyplayobject.OnDisplayAttached(child, info);
}
void AttachFeature3D::OnDisplayDettached(DisplayObjectVx& child) { m_disyplayobject.OnDisplayDettached(child); }

}  // namespace client
