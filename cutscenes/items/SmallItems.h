// The items beside the camera and the roles: effects, views, sounds, shakes.
#pragma once

#include "cutscenes/items/CutSceneItem.h"

namespace client {

class ElementCombine;

class ElementItem final : public CutSceneItemOf<ElementCutSceneData> {
 public:
  using CutSceneItemOf::CutSceneItemOf;
  void Destroy() override;

 private:
  bool Start(float fTime) override;
  uint32_t mHandle = 0;
  std::weak_ptr<ElementCombine> m_combine;  // it may end by itself, and its handle is given again
};

// Its keys move a placeholder until the template is there.
class UIItem final : public CutSceneItemOf<UICutSceneData> {
 public:
  using CutSceneItemOf::CutSceneItemOf;
  void Destroy() override;

 private:
  bool Start(float fTime) override;
  void OnLoaded(const ResourcePtr& res);
  ResourcePtr mUIResource;
  bool mbFake = true;
};

// The weather is only stored.
using EnvCutSceneItem = CutSceneItemOf<EnvCutSceneData>;

class SoundItem final : public CutSceneItemOf<SoundCutSceneData> {
 public:
  using CutSceneItemOf::CutSceneItemOf;
  void Destroy() override;

 private:
  bool Start(float fTime) override;
  int32_t _mHandle = 0;
};

// A camera has one shake at a time: the latest. The one before goes on when that is over.
class ShakeCutSceneItem final : public CutSceneItemOf<ShakeCutSceneData> {
 public:
  using CutSceneItemOf::CutSceneItemOf;
  bool UpdateItem(float fTime) override;
  void Destroy() override;

 private:
  bool Start(float fTime) override;
  // As it is so many seconds after its beginning.
  void shake(float since);
  void steady(const CameraWorld& world) const;
  int32_t m_shake = 0;   // the camera's number of it
  bool m_faded = false;  // before its time is over
  Quat m_before{1, 0, 0, 0}, m_turned{1, 0, 0, 0};
};

}  // namespace client
