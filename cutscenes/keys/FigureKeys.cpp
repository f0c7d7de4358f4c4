#include "cutscenes/keys/FigureKeys.h"

#include "cutscenes/items/ObjectSceneItem.h"
#include "objects/displays/DisplayObjectVx.h"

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
  if (key) KeyEnter(*key);
  bCheckHouse = true;
}

void AnimKeyCallBack::Interpolate(float fTime, float) {
  ObjectSceneItem& role = roleOf(mItem);
  const CutSceneAnimKey& key = *_CurAnimKey;
  if (!role.mount.IsRiding() || key.mPlayLength == 0 || fTime < key.mKeyTime + key.mPlayLength) return;
  if (DisplayObjectVx* rider = role.displayObj()) rider->animation().StopPlayAnim();
  role.mount.UnRide();
}

void EquipKeyCallBack::Attach(DisplayObjectVx& to, eBoneName bone, int32_t id, bool isDisplay, eWorldType world) {
  DisplayAttachInfo* request = DisplayAttachInfo::NewEmpty_Engine(bone, id, isDisplay, 0);
  request->world = world;
  to.attachments().AttachByInfo(request);
}

void EquipKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  using enum eCutSceneEquipType;
  DisplayObjectVx* display = roleOf(mItem).displayObj();
  if (!display) return;
  for (const auto& [type, bone, id, name] : static_cast<const CutSceneEquipKey&>(key).mEquipKeyDatas) {
    if (type == eAttachDisplay || (type == eAttachRes && id != 0))
      Attach(*display, bone, id, type == eAttachDisplay, mItem.WorldType());
    else if (type == eDetachRes && id != 0)
      display->attachments().DetachObject(bone, name, false);
    else if (type == eDetachDisplay && id != 0)
      display->attachments().DetachObject_Engine(bone, id, true);
    else if (type == eChangePart && name.empty())
      display->equipment().RemoveEquipment(bone);
    else if (type == eChangePart)
      display->equipment().ChangeEquipment_Engine(id, bone, false);
  }
}

}  // namespace client
