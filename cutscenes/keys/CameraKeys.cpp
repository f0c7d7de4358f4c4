/*
 * Moves the camera by position keys, rotation keys and animation clips, which share the flag
 * mbInCamAnim on the camera item. While it is set, the position and rotation callbacks leave the
 * camera alone. The clip callback sets it in KeyEnter, plays the clip, and at its end samples the
 * last frame and clears the flag in OnKeyEnd. After that leaveClip blends towards what comes next,
 * until the following keys take over.
 */
#include "cutscenes/keys/CameraKeys.h"

#include "core/LDebug.h"
#include "cutscenes/items/CameraSceneItem.h"
#include "platform/base/number.h"
#include "platform/gfx/anim/animation.h"
#include "platform/registry/registry.h"
#include "resources/ResourceSingleton.h"
#include "resources/types/AnimationResource.h"

namespace client {

using enum eCutSceneDirectionType;
using enum eCutSceneTransitionMode;

namespace {

// The cast is unchecked: these callbacks may be given to a CameraSceneItem only.
CameraSceneItem& cameraOf(CutSceneItem& item) { return static_cast<CameraSceneItem&>(item); }

template <class Key>
const CutSceneCamAnimClipKey* clipAfter(const Key& key) {
  // Null when no clip follows the key. The key must really be a CameraKey, as this cast isn't
  // checked either.
  return static_cast<const CameraKey<Key>&>(key)._NextClip;
}

}  // namespace

// Into a clip. Clips have moved the camera before keys are due, so no key touches it while one plays; and a key that
// leads into a clip has nothing more to say once that has begun.

void CamPosKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  // Stored even when the base class isn't called, because Interpolate reads it at every call that
  // isn't stopped by a clip.
  _PosCurKey = static_cast<const CutScenePositionKey*>(&key);
  if (!clipAfter(*_PosCurKey) && !cameraOf(mItem).mbInCamAnim) PosKeyCallBack::KeyEnter(key);
}

void CamPosKeyCallBack::Interpolate(float fTime, float coe) {
  if (cameraOf(mItem).mbInCamAnim) return;
  const CutSceneCamAnimClipKey* clip = clipAfter(*_PosCurKey);
  if (!clip) return PosKeyCallBack::Interpolate(fTime, coe);
  // From the clip's time on the clip has the say, and a key that has no place gives nothing to
  // start from.
  if (fTime >= clip->mKeyTime || !_PosCurKey->Place()) return;
  mTangent = clip->mBeginPos - *_PosCurKey->Place();
  target().setPosition(Between(*_PosCurKey->Place(), clip->mBeginPos, coe, _PosCurKey->mTransitionType));
  if (mItem.UseTangent()) LookAtTangentDir();
}

void CamRotKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  cameraOf(mItem).mbInCamAnim ? take(key) : RotKeyCallBack::KeyEnter(key);
}

void CamRotKeyCallBack::Interpolate(float fTime, float coe) {
  if (cameraOf(mItem).mbInCamAnim) return;
  const CutSceneCamAnimClipKey* clip = clipAfter(*_RotCurKey);
  if (!clip) return RotKeyCallBack::Interpolate(fTime, coe);
  if (fTime >= clip->mKeyTime) return;
  const eCutSceneTransitionMode mode = _RotCurKey->mTransitionType;
  // Who looks at a role has no angles to begin with, and looks at it until the clip.
  if (mode == eLazy || (mode == eSmooth && _RotCurKey->mDirType != eEulerKey)) return Hold();
  SetRotation(Between(_RotCurKey->mEuler, clip->mBeginAngle, coe, mode));
}

// The clip

void CamAnimClipKeyCallBack::KeyEnter(const CutSceneKeyBase& key) {
  _curClip = static_cast<const CutSceneCamAnimClipKey*>(&key);
  // Set even when the clip has no resource. The camera is then held until the clip's end, and
  // leaveClip goes on from the end values stored in the key.
  cameraOf(mItem).mbInCamAnim = true;
  bAnimClipEnd = false;
  if (_curClip->mPosOutType != eLazy) m_posOut = _curClip->mPosOutType;
  if (_curClip->mRotOutType != eLazy) m_rotOut = _curClip->mRotOutType;
  if (_curClip->mAnimationID != 0) return SetCameraAnimClip();
  LDebug::Warning("CamAnimClipKeyCallBack.KeyEnter clip resID = 0, 没有设置clip 或者没有打包csv。 clipName = ",
                  _curClip->mAnimationName);
}

void CamAnimClipKeyCallBack::hangOnBase() {
  const std::optional<CutSceneCtrlData>& ctrl = cameraOf(mItem)._Data.mCtrlData;
  // Without an offset from either the cut or the key, the clip plays under the camera's usual
  // parent and no base is made.
  if (!ctrl && !_curClip->mbUseCtrlData) return;
  Vec3 place = _curClip->mbUseCtrlData ? _curClip->mOffset : Vec3();
  float turn = _curClip->mbUseCtrlData ? _curClip->mYRotAngle : 0;
  if (ctrl) {
    ctrl->ModifyPos(place);
    // Both turns add up: 30 degrees from the key and 90 from the cut make 120. The key's offset
    // goes through ModifyPos first, so the cut's placing is applied on top of it.
    turn += ctrl->mYRotAngle;
  }
  mCameraBase = SceneObject::make("CutSceneCamBase");
  mCameraBase->keepAcrossScenes();
  mCameraBase->transform().setLocalEuler({0, turn, 0});
  mCameraBase->transform().setLocalPosition(place);
  // Remembered for OnKeyEnd, which puts the camera back under it. Changing the parent keeps the
  // world pose, so the camera doesn't jump.
  mOldCamParent = target().parent();
  target().setParent(&mCameraBase->transform(), Transform::Keep::World);
}

void CamAnimClipKeyCallBack::SetCameraAnimClip() {
  // The base must be there before the clip is loaded, since OnResLoaded samples the first pose at
  // once.
  hangOnBase();
  const int32_t id = _curClip->mAnimationID;
  m_res = ResourceSingleton::Inst()->LoadResourceByID(id, bind<&CamAnimClipKeyCallBack::OnResLoaded>(this), 2);
  // The cast gives null both for a missing resource and for one of another kind, so both get the
  // second message. A clip that is merely not loaded yet gets the first.
  const bool isClip = dynamic_cast<AnimationResource*>(m_res.get());
  if (isClip && m_res->IsLoaded()) return OnResLoaded(m_res);
  LDebug::Error(isClip ? "CamAnimClipKeyCallBack.SetCameraAnimClip 摄像机动画使用的 AnimationRes 需要预先加载！ id = "
                       : "CamAnimClipKeyCallBack.SetCameraAnimClip Load Animation Resource Error ， id = ",
                toText(id) + ",AnimClip Name = " + _curClip->mAnimationName);
}

void CamAnimClipKeyCallBack::OnResLoaded(const ResourcePtr& res) {
  const bool isClip = dynamic_cast<AnimationResource*>(res.get());
  auto* clip = isClip ? InstanceAs<AnimationClip>(res->InstantiateGameObjectAndCombine(0)) : nullptr;
  if (!clip) return LDebug::Error("CamraSceneItem.OnResLoaded AnimationClip==null!");
  clip->legacy = true;
  mAnimation = &target().object().findOrAdd<Animation>();
  mAnimation->addClip(*clip);
  mAnimation->play(clip->name(), StopMode::All);
  m_playing = mAnimation->state(clip->name());
  // A clip that starts late joins at the right moment: with a key at 2 and the cut at 2.5 it
  // begins at 0.5.
  SetAnimPos(mItem.cutScene().CurrentTime() - _curClip->mKeyTime);
  // A pause may have come before there was anything to stop, so the stored state is applied to the
  // new clip.
  setPaused(isAnimClipPaused);
  mAnimation->sample();  // the map looks where the camera is before clips are due
}

void CamAnimClipKeyCallBack::SetAnimPos(float targetTime) {
  // Outside the clip the nearest end counts: for a length of 4, a time of -1 becomes 0 and 5
  // becomes 4.
  if (m_playing) m_playing->time = std::clamp(targetTime, 0.f, m_playing->length());
}

void CamAnimClipKeyCallBack::setPaused(bool paused) {
  if (cameraOf(mItem).mbInCamAnim && !mAnimation) LDebug::Error("mAnimation==null on CamAnimClipKeyCallBack.");
  isAnimClipPaused = paused;
  if (m_playing) m_playing->speed = paused ? 0 : 1;
}

void CamAnimClipKeyCallBack::OnKeyEnd() {
  cameraOf(mItem).mbInCamAnim = false;
  m_playing = nullptr;
  destroyNow(mAnimation);
  ResourceSingleton::Inst()->UnLoadResource(std::exchange(m_res, nullptr),
                                            bind<&CamAnimClipKeyCallBack::OnResLoaded>(this));
  if (!mCameraBase) return;
  // The camera leaves the base before the base is destroyed, and keeps its world pose. If the
  // item's object is gone, there is nothing to put back.
  if (mItem.ItemGameObject()) target().setParent(mOldCamParent.get(), Transform::Keep::World);
  destroyNow(mCameraBase);
}

// Out of it

void CamAnimClipKeyCallBack::Interpolate(float fTime, float) {
  if (fTime < _curClip->ClipTimeEnd()) return;
  // Only the first call after the end gets in here. The last frame is sampled before OnKeyEnd,
  // which drops m_playing and takes the camera off the base that the clip is relative to. With a
  // stored length of 3 and a real one of 2.5, the frame at 2.5 is used.
  if (!std::exchange(bAnimClipEnd, true)) {
    // There it stays when nothing follows.
    if (m_playing && m_playing->clip)
      m_playing->clip->sample(target().object(), std::min(_curClip->mAnimClipTimeLen, m_playing->length()));
    OnKeyEnd();
  }
  leaveClip(fTime);
}

// Until the next keys take over.
void CamAnimClipKeyCallBack::leaveClip(float fTime) {
  const CutSceneCamAnimClipKey &clip = *_curClip, *nextClip = NextOf(clip);
  const float since = fTime - clip.ClipTimeEnd();
  // With a next position key this lasts until its time; without one, the blend goes to the next
  // clip's first place. If neither follows, the camera stays. Two seconds after the end, an
  // _inner_coe_pos of 0.25 gives 0.5. A key without a place holds the clip's last one.
  if (clip.nextPos ? fTime < clip.nextPos->mKeyTime : nextClip != nullptr) {
    const Vec3 to = clip.nextPos ? clip.nextPos->Place().value_or(clip.mEndPos) : nextClip->mBeginPos;
    target().setPosition(Between(clip.mEndPos, to, since * clip._inner_coe_pos, m_posOut));
  }
  if (clip.nextRot ? fTime < clip.nextRot->mKeyTime : nextClip != nullptr) {
    // A key that isn't eEulerKey has no angles to blend to, so the clip's last ones are held until
    // it is due.
    const Vec3 to = !clip.nextRot                         ? nextClip->mBeginAngle
                    : clip.nextRot->mDirType == eEulerKey ? clip.nextRot->mEuler
                                                          : clip.mEndAngle;
    SetRotation(Between(clip.mEndAngle, to, since * clip._inner_coe_rot, m_rotOut));
  }
}

}  // namespace client
