// CutSceneItem: base of what plays an item of a cut. It starts at its record's begin, tells the callbacks of its keys
// (cutscenes/keys) which key holds, and is destroyed at its end or with the cut.
#pragma once

#include "cutscenes/CutScenes.h"
#include "cutscenes/keys/IKeyCallBack.h"

namespace client {

class CutSceneItem {
 public:
  CutSceneItem(CutScenes& cut, const CutSceneItemBaseData& itemData) : mCutScenes(cut), mData(itemData) {}
  virtual ~CutSceneItem() = default;

  // --- For its cut

  // Once it is whole.
  void InitKeyCallBackInfo();
  // With the cut's time; false when it is over.
  virtual bool UpdateItem(float fTime);
  void PauseItem();
  void ResumeItem();
  // Also for one that has never started.
  virtual void Destroy() {}

  // --- For the callbacks of its keys

  CutScenes& cutScene() const { return mCutScenes; }
  const CutSceneItemBaseData& ItemData() const { return mData; }
  CutSceneRoleManager& RoleManager() const { return mCutScenes.Data().RoleManager(); }
  eWorldType WorldType() const { return mCutScenes.Data().WorldType(); }
  // What its keys move.
  SceneObject* ItemGameObject() const { return mGameObject.get(); }
  // That of the rotation key that holds.
  eCutSceneDirectionType curDirType{};
  bool UseTangent() const {
    return curDirType == eCutSceneDirectionType::eTangent || curDirType == eCutSceneDirectionType::eLevelTangent;
  }

 protected:
  // False drops it.
  virtual bool Start(float fTime) { return true; }
  bool HasStarted() const { return m_nCurState != State::eStop; }

  // None before the first one.
  const CutSceneKeyBase* GetCurKeyByType(eCutSceneKeyType type) const { return m_tracks[type].current; }
  IKeyCallBack& CallBackOf(eCutSceneKeyType type) const { return *m_tracks[type].callback; }
  // Now, and not once more when the others are entered.
  void EnterKeyEarly(eCutSceneKeyType type);

  CutScenes& mCutScenes;
  Ref<SceneObject> mGameObject;
  bool mbNeedInterpolateAfterLastKey = false;

 private:
  enum class State { eStop, eStart, ePlaying };
  struct Track {
    std::unique_ptr<IKeyCallBack> callback;  // none for keys that it doesn't play
    const CutSceneKeyBase* current = nullptr;
    bool entered = false;
  };
  void eachTrack(auto call);
  void findFirstKeys(float fTime);
  void Playing(float fTime);
  bool UpdateKeys(eCutSceneKeyType type, float fTime);

  const CutSceneItemBaseData& mData;
  std::array<Track, eCutSceneKeyType::eMax> m_tracks;
  State m_nCurState = State::eStop;
};

// An item that knows the class of its record.
template <class Record>
class CutSceneItemOf : public CutSceneItem {
 public:
  CutSceneItemOf(CutScenes& cut, const CutSceneItemBaseData& itemData)
      : CutSceneItem(cut, itemData), _Data(static_cast<const Record&>(itemData)) {}
  const Record& _Data;
};

}  // namespace client
