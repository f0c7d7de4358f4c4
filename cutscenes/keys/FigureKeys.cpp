#include "cutscenes/keys/FigureKeys.h"

#include <ranges>

#include "cutscenes/items/ObjectSceneItem.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/equipment/EquipFeature.h"
#include "objects/features/AttachFeature.h"

namespace client {

static ObjectSceneItem& roleOf(CutSceneItem& item) { return static_cast<ObjectSceneItem&>(item); }

void AnimKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  _CurAnimKey = static_cast<const CutSceneAnimKey*>(&key);
  DisplayObjectVx* display = roleOf(mItem).displayObj();
  if (_CurAnimKey->mAnim > 0 && _CurAnimKey->mAnim != mLastAnim && display && display->IsInited())
    display->PlayAnim(mLastAnim = _CurAnimKey->mAnim, _CurAnimKey->mCrossTime, true, 0);
  if (bCheckHouse) roleOf(mItem).mount.CheckHouse(*_CurAnimKey);
}

void AnimKeyCallBack::OnDisplayArrived(const CutSceneKeyBase* key) {
  mLastAnim = 0;
  if (key) KeyEnter(*key);
  bCheckHouse = true;
}

void AnimKeyCallBack::Interpolate(float fTime, float) {
  ObjectSceneItem& role = roleOf(mItem);
  const CutSceneAnimKey& key = *_CurAnimKey;
  if (!role.mount.IsRiding() || key.mPlayLength == 0 || fTime < key.mKeyTime + key.mPlayLength) return;
  if (DisplayObjectVx* rider = role.displayObj()) rider->animation().StopPlayAnim();
  mLastAnim = 0;
  role.mount.UnRide();
}

void AnimKeyCallBack::OnKeyPassed(const CutSceneKeyBase& key) {
  if (bCheckHouse) roleOf(mItem).mount.CheckHouse(static_cast<const CutSceneAnimKey&>(key));
}

// Equipment

bool EquipKeyCallBack::Attach(DisplayObjectVx& to, eBoneName bone, int32_t id, bool isDisplay, eWorldType world) {
  DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(bone, id, isDisplay, 0);
  request->world = world;
  return to.attachments().AttachByInfo(request);
}

void EquipKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  using enum eCutSceneEquipType;
  DisplayObjectVx* display = roleOf(mItem).displayObj();
  if (!display || roleOf(mItem).IsCopyAwaited()) return;
  for (const auto& [type, bone, id, name] : static_cast<const CutSceneEquipKey&>(key).mEquipKeyDatas) {
    if (type == eAttachDisplay || (type == eAttachRes && id != 0 && !showOwnObject(*display, bone, id, true))) {
      putOn(*display, bone, id, type == eAttachDisplay);
    } else if (type == eDetachRes && id != 0) {
      const int32_t named = DisplayObjectVx::GetFeatureIDByName(name);
      if (!showOwnObject(*display, bone, named, false)) display->attachments().DetachObject_Engine(bone, named, false);
    } else if (type == eDetachDisplay && id != 0) {
      takeDisplayOff(*display, bone);
    } else if (type == eChangePart) {
      changePart(*display, bone, name.empty() ? 0 : id);
    }
  }
}

void EquipKeyCallBack::TakeBack(DisplayObjectVx& player) {
  for (const auto& undo : std::exchange(m_undo, {}) | std::views::reverse) undo(player);
}

void EquipKeyCallBack::putOn(DisplayObjectVx& display, eBoneName bone, int32_t id, bool isDisplay) {
  if (Attach(display, bone, id, isDisplay, mItem.WorldType()))
    m_undo.push_back([=](DisplayObjectVx& player) { player.attachments().DetachObject_Engine(bone, id, isDisplay); });
}

// What a borrowed player carries is only hidden, so that it keeps the size and the colour that scripts gave it. False
// for other roles, and when he has no such object.
bool EquipKeyCallBack::showOwnObject(DisplayObjectVx& display, eBoneName bone, int32_t resId, bool shown) {
  if (!roleOf(mItem).IsBorrowed()) return false;
  const AttachFeature::Parts& parts = display.feature<AttachFeature>().GetBoneAttachInfo(bone);
  const auto part = std::ranges::find(parts, resId, &AttachInfo::m_uResId);
  if (part == parts.end()) return false;
  m_undo.push_back([=, before = (*part)->GetVisiable()](DisplayObjectVx& player) {
    player.attachments().SetAttachVisible_Engine(bone, resId, before);
  });
  (*part)->SetAttachVisible(shown);
  return true;
}

void EquipKeyCallBack::takeDisplayOff(DisplayObjectVx& display, eBoneName bone) {
  AttachFeature& carrier = display.feature<AttachFeature>();
  DisplayObjectVx* rider = carrier.GetBoneDisplay(bone);
  // Scripts hold the handle of one that they hung there: it waits unseen.
  if (rider && roleOf(mItem).IsBorrowed() && rider->feature<AttachFeature>().AttchToHandle() != 0) {
    rider->DetachFrom(display.GetDisplayHandle());
    const bool shown = rider->visibility().IsShow();
    rider->visibility().SetShow(false);
    m_undo.push_back([=, waiting = WatchedDisplay(rider)](DisplayObjectVx& player) {
      if (!waiting.get()) return;
      waiting.get()->visibility().SetShow(shown);
      if (player.node()) waiting.get()->visibility().SetLayer(eCullLayerDefine(player.node()->layer()));
      waiting.get()->attachments().AttachTo(player, bone, false);
    });
  } else if (const DisplayObjectInfo* info = carrier.GetBoneDisplayInfo(bone)) {
    m_undo.push_back([bone, id = info->_displayID](DisplayObjectVx& player) {
      Attach(player, bone, id, true, player.visibility().worldType());
    });
    carrier.DetachObject(bone, 0, true);
  }
}

void EquipKeyCallBack::changePart(DisplayObjectVx& display, eBoneName part, int32_t suit) {
  const auto wear = [](DisplayObjectVx& who, eBoneName where, int32_t id) {
    id == 0 ? who.equipment().RemoveEquipment(where) : void(who.equipment().ChangeEquipment_Engine(id, where, false));
  };
  const auto suitOf = [](const DisplayObjectVx& who, eBoneName where) {
    const auto* worn = who.findFeature<EquipFeature>();
    return worn ? worn->SuitOf(where) : 0;
  };
  std::vector<std::pair<eBoneName, int32_t>> before;
  for (auto one = eBoneName::ePart_body; one != eBoneName::ePart_end; one = eBoneName(one + 1))
    if (one == part || part == eBoneName::ePart_end) before.emplace_back(one, suitOf(display, one));
  wear(display, part, suit);
  // What the game has given him meanwhile stays on.
  for (const auto [one, own] : before)
    m_undo.push_back([=, lent = suitOf(display, one)](DisplayObjectVx& player) {
      if (suitOf(player, one) == lent) wear(player, one, own);
    });
}

}  // namespace client
