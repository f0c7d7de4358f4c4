// ObjectSceneItem: a role. A new display plays it, or a player who is borrowed and given back, or a copy of one. Until
// the display has its model, the keys move a placeholder.
#pragma once

#include "cutscenes/items/CutSceneItem.h"
#include "cutscenes/keys/CutSceneMount.h"

namespace client {

// What a cut takes from a player whom it borrows. It moves only his node: he himself stays where he is, or goes on his
// way.
struct DynBindOriginInfo {
  explicit DynBindOriginInfo(DisplayObjectVx& display);
  void ResetOriginInfo(DisplayObjectVx& display) const;

  int32_t mnAnimTreeID = 0;  // of the model that he has now
  bool mbShownEarly;         // with it, before he would have appeared by himself
  int32_t mnAnimation;       // for who has no event tree
};

class ObjectSceneItem final : public CutSceneItemOf<ObjectCutSceneData> {
 public:
  ObjectSceneItem(CutScenes& cut, const CutSceneItemBaseData& itemData);
  bool UpdateItem(float fTime) override;
  void Destroy() override;

  DisplayObjectVx* displayObj() const { return mDisplayObject.get(); }
  bool IsBorrowed() const { return m_borrowed; }
  // It plays a copy of a player that has no model yet.
  bool IsCopyAwaited() const { return m_copied && mGameObject == m_placeholder; }
  CutSceneMount mount;

 private:
  bool Start(float fTime) override;
  DisplayObjectVx* castPlayer(size_t playerIdx);
  void makePlaceholder();
  void OnReady(DisplayObjectVx& display, int32_t, const Value&);
  void OnResLoaded(DisplayObjectVx& display);
  void takeNode(DisplayObjectVx& display);

  WatchedDisplay mDisplayObject, m_player;
  bool m_borrowed = false, m_copied = false;
  Ref<SceneObject> m_placeholder;
  std::optional<DynBindOriginInfo> mDynBindOriginInfo;
};

}  // namespace client
