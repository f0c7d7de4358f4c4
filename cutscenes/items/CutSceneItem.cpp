/*
 * Runs one item of a cut through its states. The first update within its time finds the head keys,
 * calls Start and, except for the camera, waits for the next update; then the found keys are
 * entered and Playing takes over. From there each update moves every track on to the key that
 * holds and lets its callback interpolate. A false from UpdateItem means that the item is over.
 */
#include "cutscenes/items/CutSceneItem.h"

#include "cutscenes/CutSceneFactory.h"

namespace client {

void CutSceneItem::InitKeyCallBackInfo() {
  for (const eCutSceneKeyType type : mData.PlayedKeyTypes())
    m_tracks[type].callback = CutSceneFactory::CreateKeyCallBack(type, *this);
}

void CutSceneItem::eachTrack(auto call) {
  for (const eCutSceneKeyType type : mData.KeyTypeList())
    if (m_tracks[type].callback) call(type, m_tracks[type]);
}

bool CutSceneItem::UpdateItem(float fTime) {
  float begin = mData.m_fBegin, end = mData.m_fEnd;
  if (mCutScenes.IsInLoop) {
    // In a loop only the overlap counts: an item from 2 to 10 in a cut from 4 to 8 plays from 4 to
    // 8.
    begin = std::max(begin, mCutScenes.Data().CutSceneStartTime());
    end = std::min(end, mCutScenes.Data().CutSceneEndTime());
  }
  if (fTime >= end) return false;

  if (m_nCurState == State::eStop) {
    if (!(fTime >= begin)) return true;
    // Before Start, which may ask for the current keys or enter one early.
    findFirstKeys(fTime);
    if (!Start(fTime)) return false;
    m_nCurState = State::eStart;
    if (mData.ItemType() != eCutSceneItemsType::eCSI_Camera) return true;  // only the camera can't wait a frame
  }
  if (mData.PlayedKeyTypes().empty()) return true;
  if (!mGameObject) return false;
  if (std::exchange(m_nCurState, State::ePlaying) == State::eStart)
    eachTrack([](eCutSceneKeyType, Track& track) {
      // Those that EnterKeyEarly has entered are left out, or they would be entered twice.
      if (track.current && !track.entered) track.callback->KeyEnter(*track.current);
    });
  Playing(fTime);
  return true;
}

void CutSceneItem::findFirstKeys(float fTime) {
  eachTrack([&](eCutSceneKeyType type, Track&) { UpdateKeys(type, fTime); });
  if (const CutSceneKeyBase* turn = GetCurKeyByType(eCutSceneKeyType::eRotation))
    curDirType = static_cast<const CutSceneRotateKey*>(turn)->mDirType;
}

void CutSceneItem::EnterKeyEarly(eCutSceneKeyType type) {
  Track& track = m_tracks[type];
  if (!track.current) return;
  track.entered = true;
  track.callback->KeyEnter(*track.current);
}

void CutSceneItem::Playing(float fTime) {
  eachTrack([&](eCutSceneKeyType type, Track& track) {
    if (UpdateKeys(type, fTime)) track.callback->KeyEnter(*track.current);
    if (!track.current) return;
    // HasNext may be true without a _Next, as camera keys can also lead into a clip.
    if (track.current->HasNext())
      track.callback->Interpolate(fTime, track.current->GetInterpolateCoe(fTime));
    else if (type == eCutSceneKeyType::eAnim || mbNeedInterpolateAfterLastKey)
      track.callback->Interpolate(fTime, 0);
  });
}

// True when another key holds now.
bool CutSceneItem::UpdateKeys(eCutSceneKeyType type, float fTime) {
  // The first call takes the head at most, even when later keys are due; the next call catches up.
  // With keys at 0, 1 and 2 and a start at 2.5, key 0 is entered first, then key 1 is only
  // reported as passed, key 0 ends and key 2 is entered. Time has to run forwards, as nothing
  // steps back. The type must have a key, since the head is read unchecked.
  Track& track = m_tracks[type];
  const CutSceneKeyBase* const before = track.current;
  if (!before) {
    const CutSceneKeyBase* head = mData.GetHeadKey(type);
    if (fTime >= head->mKeyTime) track.current = head;
  } else {
    while (track.current->_Next && fTime >= track.current->_Next->mKeyTime) {
      if (track.current != before) track.callback->OnKeyPassed(*track.current);
      track.current = track.current->_Next;
    }
    if (track.current != before) track.callback->OnKeyEnd();
  }
  return track.current != before;
}

void CutSceneItem::PauseItem() {
  eachTrack([](eCutSceneKeyType, Track& track) {
    if (track.current) track.callback->OnKeyPause();
  });
}

void CutSceneItem::ResumeItem() {
  eachTrack([](eCutSceneKeyType, Track& track) {
    if (track.current) track.callback->OnKeyResume();
  });
}

}  // namespace client
