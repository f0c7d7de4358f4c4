// What the items of a cut show at any time of a preview. Each follows the changes that an editor makes to its record.
#pragma once

#include "cutscenes/preview/CutScenePreview.h"
#include "cutscenes/preview/KeyPreviews.h"
#include "platform/base/rounding.h"

namespace platform {
class Animator;
}

namespace client {

class BaseItemPreview {
 public:
  BaseItemPreview(CutSceneItemBaseData& itemData, CutScenePreview& commander)
      : commanderPreview(commander), m_itemData(&itemData) {}
  virtual ~BaseItemPreview() = default;

  CutSceneItemBaseData& itemData() const { return *m_itemData; }
  // Another record of its type, which the editor keeps alive. Throws OutOfRange for one of another type.
  virtual void SetItemData(CutSceneItemBaseData& record);
  int32_t EditID = 0;  // the editor's number for it
  CutSceneData& csData() const { return *commanderPreview.mData; }

  virtual void InitItem();
  // Shows that time; nothing while the cut itself plays or is paused.
  void UpDate(float currentTime);
  virtual void SetItemActive(bool isActive, float curTime);
  virtual void Destroy();

  // None while it shows nothing; a placeholder while that loads.
  SceneObject* InnerObj() const { return _innerObj.get(); }
  // Only of a role, once it has its model.
  virtual DisplayObjectVx* DisplayObj() const { return nullptr; }

 protected:
  virtual void show(float currentTime) {}
  void showKeys(float currentTime);
  bool worldChanged() const { return isInTrueWorld != csData().mbTrueWorld; }

  CutScenePreview& commanderPreview;
  std::map<eCutScenePreviewKeyType, std::unique_ptr<KeyPreview>> keyList;
  Ref<SceneObject> _innerObj;

 private:
  CutSceneItemBaseData* m_itemData;
  bool isInTrueWorld = false;
};

class CameraPreview final : public BaseItemPreview {
 public:
  using BaseItemPreview::BaseItemPreview;
  void InitItem() override;
  // Switches all cameras off but its own and that of the interface.
  void ProhibitSceneCams();

 private:
  void show(float currentTime) override;
  bool isOnlyCutScene = false;
};

class ObjectPreview final : public BaseItemPreview {
 public:
  using BaseItemPreview::BaseItemPreview;
  const ObjectCutSceneData& GetObjItemData() const { return static_cast<const ObjectCutSceneData&>(itemData()); }

  void InitItem() override;
  void SetItemActive(bool isActive, float curTime) override;
  void Destroy() override;
  // Makes its display anew.
  void CutDisplay() { Destroy(), InitItem(); }
  DisplayObjectVx* DisplayObj() const override { return resourceLoaded ? _displayObj.get() : nullptr; }

 private:
  void show(float currentTime) override;
  void OnResourseLoaded(DisplayObjectVx& display, int32_t, const Value&);

  WatchedDisplay _displayObj;
  bool curIsInited = false, resourceLoaded = false;
  int32_t curDisplyID = 0;
  float curTime = 0;
};

// Shows nothing; its roles count for the order of the items.
using ElementPreview = BaseItemPreview;

class UIPreview final : public BaseItemPreview {
 public:
  using BaseItemPreview::BaseItemPreview;
  static constexpr float frameRate = 30;

  void SetItemData(CutSceneItemBaseData&) override {}  // a view keeps its record
  void SetItemActive(bool isActive, float curTime) override;
  void Destroy() override;
  // Its animators can be shown in that many frames, up to that time.
  int32_t recordedFrames() const { return truncate(frameRate * (itemData().m_fEnd - itemData().m_fBegin) + 2); }
  float stopTime() const { return (float(recordedFrames()) - 1) / frameRate; }

 private:
  const UICutSceneData& uiData() const { return static_cast<const UICutSceneData&>(itemData()); }
  void show(float currentTime) override;
  void CreateEntity();
  void OnUIResLoaded(const ResourcePtr& res);

  ResourcePtr uiResource;
  int32_t resID = 0;  // that was asked for
  float curTime = 0;
  std::vector<Ref<Animator>> uiAnimator;
};

}  // namespace client
