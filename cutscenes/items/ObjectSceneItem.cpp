/*
 * Casts a display for a role: a new one, a borrowed player, or a clone of a player. Start puts a
 * placeholder on stage, which the keys move until the display has a node; takeNode then hands the
 * pose over to that node. From then on UpdateItem lets the base class run the keys on the node,
 * and afterwards tells the display and its mount the resulting place. Destroy gives a borrowed
 * player back through DynBindOriginInfo and deletes any other display.
 */
#include "cutscenes/items/ObjectSceneItem.h"

#include <utility>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "cutscenes/keys/FigureKeys.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "objects/ObjectSingleton.h"
#include "objects/animation/AnimationObject.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/AnimationEventFeature.h"

namespace client {

using enum eCutSceneKeyType;

// A borrowed player

DynBindOriginInfo::DynBindOriginInfo(DisplayObjectVx& display)
    : mbShownEarly(!display.objectInfo()->m_bVisbile),
      mnAnimation(display.GetAnimationObject() ? display.GetAnimationObject()->GetCurrentAnimId() : 0) {}

void DynBindOriginInfo::ResetOriginInfo(DisplayObjectVx& display) const {
  using Object = DynamicObject;
  Object* object = display._GetInnerObject();
  // Comes before the choice of animation below, which asks for the display's current tree. An id
  // of 0 means that takeNode found no tree, so none is switched on.
  if (mnAnimTreeID > 0) display.animation().SetUseAnimationEventTree(true, mnAnimTreeID);
  // Who hasn't had all that he begins with yet, or gets a new model, appears with it.
  const bool waits =
      mbShownEarly ? !display.IsCreated() || !display.conditions().IsTrue() : !object || !object->IsVisible();
  display.visibility().TakeBack(waits);
  if (object) object->LetGo();
  // Who is still on his way goes on as he was told to: running, say.
  auto* events = display.findFeature<AnimationEventFeature>();
  if (events && object && object->DynamicState() & (Object::STATE_MOVING | Object::STATE_MULPOINTMOVING))
    events->UpdateEventTo(events);
  else if (display.animation().GetAnimationTreeID() > 0)  // also when an earlier scene has given it back
    display.animation().FastPassEvent(0, {}, {}, 0);
  else
    display.PlayAnim(mnAnimation, 0.2f, false, 0);
}

// The role

ObjectSceneItem::ObjectSceneItem(CutScenes& cut, const CutSceneItemBaseData& itemData)
    : CutSceneItemOf(cut, itemData), mount(WorldType()) {
  mbNeedInterpolateAfterLastKey = true;
}

bool ObjectSceneItem::Start(float) {
  const int32_t player = mCutScenes.Data().GetPlayerIdxByRoleEditID(_Data.mRoleEditId);
  mDisplayObject =
      player >= 0 ? castPlayer(size_t(player))
                  : CutSceneStage::CreateRole(_Data.mDisplayId, WorldType(), bind<&ObjectSceneItem::OnReady>(this));
  DisplayObjectVx* display = displayObj();
  // A role without a display can still be looked at, and be the place of effects.
  if (!display && player >= 0) return false;
  // Must come before OnResLoaded, which can run at once for a borrowed player: takeNode copies the
  // placeholder's pose to his node, and the placeholder is destroyed after that.
  makePlaceholder();
  if (m_borrowed && display->IsInited())
    OnResLoaded(*display);
  else if (m_borrowed)
    display->AddCreatedCallBack(bind<&ObjectSceneItem::OnReady>(this));
  EnterKeyEarly(eEquip);
  return true;
}

DisplayObjectVx* ObjectSceneItem::castPlayer(size_t playerIdx) {
  const std::vector<uint32_t> handles = CsCallLuaMgr::GetAllPlayerHandles();
  // With no display for a player, Start fails. A role that is no player goes on without one.
  if (playerIdx >= handles.size()) return nullptr;
  const uint32_t handle = handles[playerIdx];
  ObjectSingleton& objects = *ObjectSingleton::Inst();
  // Kept also when a clone plays, since OnReady copies the equipment and attachments from him.
  m_player = objects.GetDisplayObject(handle);
  if (_Data.m_useClone) {
    DisplayObjectVx* clone = objects.GetDisplayObject(
        objects.CloneCutSceneObject(handle, mCutScenes.Data().mbTrueWorld, bind<&ObjectSceneItem::OnReady>(this)));
    if (!clone) LDebug::Error("信息复制错误");
    if (clone && m_player.get()) clone->_GetInnerObject()->SetLogicSize(CutSceneStage::SizeOf(m_player.get()));
    m_copied = clone != nullptr;
    return clone;
  }
  m_borrowed = true;
  if (handle == 0)
    LDebug::Error("ObjectSceneItem.DynamicBindMVP ObjectSingleton.Inst.GetMVPObject = 0!");
  else if (!m_player.get())
    LDebug::Error("ObjectSceneItem.DynamicBindMVP mDisplayObject = null!  mDisplayId = ", _Data.mDisplayId);
  return m_player.get();
}

void ObjectSceneItem::makePlaceholder() {
  mGameObject = m_placeholder = SceneObject::make("_Fake " + _Data.mDisplayName);
  mGameObject->transform().setPosition(_Data.GetInitialPos());
  mGameObject->transform().setLocalScale(CutSceneStage::SizeOf(displayObj()));
  if (GetCurKeyByType(eRotation) && curDirType == eCutSceneDirectionType::eEulerKey)
    mGameObject->transform().setEuler(_Data.GetInitialEuler());
  // Whoever looks the role up by its id finds the placeholder for now, and with it a place.
  // takeNode registers the real node under the same id.
  if (_Data.mRoleEditId != 0) RoleManager().SetRoleInfo(_Data.mRoleEditId, displayObj(), mGameObject.get());
}

void ObjectSceneItem::OnReady(DisplayObjectVx& display, int32_t, const Value&) {
  display.RemoveCreatedCallBack(bind<&ObjectSceneItem::OnReady>(this));
  const DisplayObjectVx* copied = m_borrowed ? nullptr : m_player.get();
  const bool isTrueWorld = mCutScenes.Data().mbTrueWorld;
  if (copied) display.equipment().CopyChangePart(*copied);
  if (!m_borrowed && !isTrueWorld) display.visibility().TakeToCutSceneWorld();
  OnResLoaded(display);
  if (copied) {
    display.attachments().CopyAttachFeature(*copied, isTrueWorld);
    display.attachments().CopyAttachFeatureByInfo(*copied);
  }
  if (!m_copied) return;
  // Enters the equip keys again from the head up to the current one, on top of the copied parts.
  // With keys A, B, C and B current, it enters A, then B, and stops. With no current key, both
  // pointers are null and nothing is entered. The current key must be in the chain, as nothing
  // else ends the walk.
  const CutSceneKeyBase *key = nullptr, *last = GetCurKeyByType(eEquip);
  while (key != last) CallBackOf(eEquip).KeyEnter(*(key = key ? key->_Next : _Data.GetHeadKey(eEquip)));
}

void ObjectSceneItem::OnResLoaded(DisplayObjectVx& display) {
  if (!display.node()) return;
  if (m_borrowed) {
    if (display.IsCreated()) display.conditions().Update();  // who has everything by now appears before he is borrowed
    // Recorded before Lend and takeNode, so that it holds his visibility and animation as they
    // were before the cut. takeNode adds the tree id to this record, so the record has to exist by
    // then.
    mDynBindOriginInfo.emplace(display);
    display.visibility().Lend(WorldType());
  }
  // The placeholder must still exist here, because its pose is what the node gets.
  takeNode(display);
  destroy(std::exchange(m_placeholder, {}));  // from now on he is told his place
  if (m_borrowed) return;
  display.visibility().setImportantDisplayObject(true);  // no crowd takes his place
  display.visibility().SetVisible(true);
}

void ObjectSceneItem::takeNode(DisplayObjectVx& display) {
  display.motion().SetShake({});
  if (mGameObject) ObjectPose(mGameObject.get()).PutOn(*display.node());
  mGameObject = display.node();
  CutSceneStage::TellDisplayItsPlace(display, m_borrowed);
  if (_Data.mRoleEditId != 0) RoleManager().SetRoleInfo(_Data.mRoleEditId, &display, mGameObject.get());
  // Read before the next line switches the tree off, so that ResetOriginInfo can switch the same
  // one on again. A new model brings its own id, hence the reading at every change of node.
  if (mDynBindOriginInfo) mDynBindOriginInfo->mnAnimTreeID = display.animation().GetAnimationTreeID();
  display.animation().SetUseAnimationEventTree(false, 0);
  if (!m_borrowed) display.visibility().EnablePhysicsFeature(false);
  static_cast<AnimKeyCallBack&>(CallBackOf(eAnim)).OnDisplayArrived(GetCurKeyByType(eAnim));
  display.animation().SetAniCullingAlwaysType();
}

bool ObjectSceneItem::UpdateItem(float fTime) {
  if (!HasStarted() || m_placeholder) return CutSceneItem::UpdateItem(fTime);
  // Scripts may delete a player, or give him another model; his old node is somebody else's then.
  DisplayObjectVx* display = displayObj();
  if (!display) return false;
  // Without a model no keys run, but the item lasts out its time: with an end of 12 it goes on at
  // 11.9 and is over at 12.
  if (!display->IsInited()) return fTime < _Data.m_fEnd;
  // A blow shakes him beside the place that his keys give him.
  const Vec3 shake = display->motion().GetShake();
  display->motion().SetShake({});
  // The pose moves from the old node to the new one. Clearing mbShownEarly makes ResetOriginInfo
  // judge a player by whether his present object is visible, no longer by his conditions.
  if (mGameObject != display->node()) {
    takeNode(*display);
    if (mDynBindOriginInfo) mDynBindOriginInfo->mbShownEarly = false;
  }
  // Done before the keys run, so that whatever they set replaces this pose.
  if (GlobalConfig::Is2DGame()) CutSceneStage::PoseOf(*display).PutOn(*mGameObject);
  if (!CutSceneItem::UpdateItem(fTime)) return false;
  // After the keys, when the node has its place for this update. The shake is put back last, once
  // display and mount have been told.
  CutSceneStage::TellDisplayItsPlace(*display, m_borrowed);
  mount.Follow(*display);
  display->motion().SetShake(shake);
  return true;
}

void ObjectSceneItem::Destroy() {
  // Role, mount and placeholder go before the check for a display, so they are cleared up even
  // when the display is gone or there never was one.
  if (_Data.mRoleEditId != 0 && HasStarted()) RoleManager().DestroyRole(_Data.mRoleEditId);
  mount.UnRide();
  destroy(m_placeholder);
  DisplayObjectVx* display = displayObj();
  if (!display) return;
  // The callback is bound to this item, and a borrowed display lives on after it.
  display->RemoveCreatedCallBack(bind<&ObjectSceneItem::OnReady>(this));
  if (mDynBindOriginInfo) mDynBindOriginInfo->ResetOriginInfo(*display);
  if (!m_borrowed) return mDisplayObject.Delete();  // with the displays that keys have hung on it
  static_cast<EquipKeyCallBack&>(CallBackOf(eEquip)).TakeBack(*display);
  if (display->IsCreated()) display->conditions().Update();  // who has everything by now is in the next picture
}

}  // namespace client
