/*
 * Applies animation and equipment keys to a role's display, which can arrive later than the keys
 * do. The animation part remembers its current key and the animation it last began, so that
 * OnDisplayArrived can bring a late display up to date. The equipment part acts at once and notes
 * what it lends, shows, hides or takes off. TakeBack works through these notes for a borrowed
 * player, so a new kind of change needs its own way back there.
 */
#include "cutscenes/keys/FigureKeys.h"

#include <ranges>

#include "cutscenes/items/ObjectSceneItem.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/features/AttachFeature.h"

namespace client {

static ObjectSceneItem& roleOf(CutSceneItem& item) { return static_cast<ObjectSceneItem&>(item); }

void AnimKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  _CurAnimKey = static_cast<const CutSceneAnimKey*>(&key);
  DisplayObjectVx* display = roleOf(mItem).displayObj();
  // mLastAnim changes only when an animation really begins. While the display is absent or not
  // inited it keeps its value, so the same key can still begin the animation later.
  if (_CurAnimKey->mAnim > 0 && _CurAnimKey->mAnim != mLastAnim && display && display->IsInited())
    display->PlayAnim(mLastAnim = _CurAnimKey->mAnim, _CurAnimKey->mCrossTime, true, 0);
  if (bCheckHouse) roleOf(mItem).mount.CheckHouse(*_CurAnimKey);
}

void AnimKeyCallBack::OnDisplayArrived(const CutSceneKeyBase* key) {
  mLastAnim = 0;
  if (key) KeyEnter(*key);
  // On the first arrival the key above was entered with bCheckHouse still false, so the mounts are
  // caught up below. On later arrivals KeyEnter has already seen to that.
  if (std::exchange(bCheckHouse, true) || !key) return;
  // The walk skips the head: if the third key holds, the second and third go to CheckHouse, and if
  // the head holds, none does. The key must be in this list, or the walk runs off its end.
  const CutSceneKeyBase* missed = mItem.ItemData().GetHeadKey(eCutSceneKeyType::eAnim);
  while (missed != key) OnKeyPassed(*(missed = missed->_Next));
}

void AnimKeyCallBack::Interpolate(float fTime, float) {
  ObjectSceneItem& role = roleOf(mItem);
  const CutSceneAnimKey& key = *_CurAnimKey;
  // A key at 2 with a play length of 3 ends the ride from 5 on; with a length of 0 the ride isn't
  // ended here.
  if (!role.mount.IsRiding() || key.mPlayLength == 0 || fTime < key.mKeyTime + key.mPlayLength) return;
  if (DisplayObjectVx* rider = role.displayObj()) rider->animation().StopPlayAnim();
  mLastAnim = 0;
  role.mount.UnRide();
}

void AnimKeyCallBack::OnKeyPassed(const CutSceneKeyBase& key) {
  if (bCheckHouse) roleOf(mItem).mount.CheckHouse(static_cast<const CutSceneAnimKey&>(key));
}

// Equipment

bool EquipKeyCallBack::Attach(DisplayObjectVx& to, eBoneName bone, int32_t id, bool isDisplay, eWorldType world,
                              bool shares) {
  DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(bone, id, isDisplay, 0);
  request->world = world;
  request->bShares = shares;
  return to.attachments().AttachByInfo(request);
}

void EquipKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  using enum eCutSceneEquipType;
  DisplayObjectVx* display = roleOf(mItem).displayObj();
  if (!display || roleOf(mItem).IsCopyAwaited()) return;
  const bool borrowed = roleOf(mItem).IsBorrowed();
  for (const auto& [type, bone, id, name] : static_cast<const CutSceneEquipKey&>(key).mEquipKeyDatas) {
    if (type == eAttachDisplay) {
      // An undo step is noted only if Attach succeeded, so that TakeBack doesn't remove what the
      // bone had before the key.
      if (Attach(*display, bone, id, true, mItem.WorldType()))
        m_undo.push_back([=](DisplayObjectVx& player) { player.attachments().DetachObject_Engine(bone, id, true); });
    } else if (type == eAttachRes && id != 0) {
      borrowed ? lendObject(*display, bone, id) : void(Attach(*display, bone, id, false, mItem.WorldType()));
    } else if (type == eDetachRes && id != 0) {
      // The name decides what is detached; the id only has to differ from 0.
      const int32_t named = DisplayObjectVx::GetFeatureIDByName(name);
      borrowed ? hideObject(*display, bone, named)
               : void(display->attachments().DetachObject_Engine(bone, named, false));
    } else if (type == eDetachDisplay && id != 0) {
      takeDisplayOff(*display, bone);
    } else if (type == eChangePart) {
      const int32_t suit = name.empty() ? 0 : id;
      if (borrowed)
        display->equipment().Lend(bone, suit);
      else if (suit == 0)
        display->equipment().RemoveEquipment(bone);
      else
        display->equipment().ChangeEquipment_Engine(suit, bone, false);
    }
  }
}

void EquipKeyCallBack::TakeBack(DisplayObjectVx& player) {
  // Backwards, since changes can build on each other: if a key took display A off a bone and then
  // hung B there, B has to go before A returns. The lists are emptied as they are read, so a
  // second call repeats none of these steps.
  for (const auto& undo : std::exchange(m_undo, {}) | std::views::reverse) undo(player);
  for (const auto& part : std::exchange(m_lent, {})) player.feature<AttachFeature>().DetachPart(*part);
  for (const auto& part : std::exchange(m_own, {})) part->ShowMeanwhile({});
  player.equipment().TakeBack();
}

// What a borrowed player carries himself is only shown or hidden, so that it keeps what scripts gave it. What he is
// lent shares the bone: scripts may hang the same there.
AttachInfo* EquipKeyCallBack::ownObject(DisplayObjectVx& display, eBoneName bone, int32_t resId) {
  const AttachFeature::Parts& parts = display.feature<AttachFeature>().GetBoneAttachInfo(bone);
  const auto own =
      std::ranges::find_if(parts, [&](const auto& one) { return !one->m_bShares && one->m_uResId == resId; });
  return own == parts.end() ? nullptr : m_own.emplace_back(*own).get();
}

EquipKeyCallBack::Objects::iterator EquipKeyCallBack::lentObject(eBoneName bone, int32_t resId) {
  return std::ranges::find_if(m_lent, [&](const auto& one) { return one->m_bone == bone && one->m_uResId == resId; });
}

void EquipKeyCallBack::lendObject(DisplayObjectVx& display, eBoneName bone, int32_t resId) {
  if (lentObject(bone, resId) != m_lent.end()) return;
  if (AttachInfo* own = ownObject(display, bone, resId)) return own->ShowMeanwhile(true);
  // The part just attached is taken to be the last in the bone's list, so this relies on new parts
  // being appended.
  if (Attach(display, bone, resId, false, mItem.WorldType(), true))
    m_lent.push_back(display.feature<AttachFeature>().GetBoneAttachInfo(bone).back());
}

void EquipKeyCallBack::hideObject(DisplayObjectVx& display, eBoneName bone, int32_t resId) {
  // Both kinds can be there, since scripts may hang the same resource after a key has lent it. The
  // lent one is detached, his own is only hidden.
  if (const auto lent = lentObject(bone, resId); lent != m_lent.end()) {
    display.feature<AttachFeature>().DetachPart(**lent);
    m_lent.erase(lent);
  }
  if (AttachInfo* own = ownObject(display, bone, resId)) own->ShowMeanwhile(false);
}

void EquipKeyCallBack::takeDisplayOff(DisplayObjectVx& display, eBoneName bone) {
  AttachFeature& carrier = display.feature<AttachFeature>();
  DisplayObjectVx* rider = carrier.GetBoneDisplay(bone);
  // Scripts hold the handle of one that they hung there: it waits unseen.
  if (rider && roleOf(mItem).IsBorrowed() && rider->feature<AttachFeature>().AttchToHandle() != 0) {
    rider->DetachFrom(display.GetDisplayHandle());
    const std::shared_ptr<bool> shown = rider->visibility().ShowMeanwhile(false);
    // The display may be gone by the time this runs, so it is watched. Its visibility is read from
    // the shared value at that moment, and its layer from the player's node, as both may have
    // changed meanwhile.
    m_undo.push_back([=, waiting = WatchedDisplay(rider)](DisplayObjectVx& player) {
      if (!waiting.get()) return;
      waiting.get()->visibility().SetShow(*shown);
      if (player.node()) waiting.get()->visibility().SetLayer(eCullLayerDefine(player.node()->layer()));
      waiting.get()->attachments().AttachTo(player, bone, false);
    });
  } else if (const DisplayObjectInfo* info = carrier.GetBoneDisplayInfo(bone)) {
    // The id is copied out, so the undo step doesn't need the info after the detach.
    m_undo.push_back([bone, id = info->_displayID](DisplayObjectVx& player) {
      Attach(player, bone, id, true, player.visibility().worldType());
    });
    carrier.DetachObject(bone, 0, true);
  }
}

}  // namespace client
