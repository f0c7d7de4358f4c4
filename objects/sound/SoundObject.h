// SoundObject: a sound in the world, as an engine object. It goes by itself when the sound has ended.
//
//   ObjectBaseInfo* info = SoundSingleton::Inst()->GetSoundObjectInfo("splash");
//   info->m_vPos = lake;
//   ObjectSingleton::Inst()->_CreateBaseObject({}, info);
#pragma once

#include "objects/displays/AttachInfo.h"
#include "objects/engine/DynamicObject.h"
#include "objects/engine/ObjectFactory.h"

namespace client {

class EngineSound3D;

class SoundObject final : public DynamicObject {
 public:
  using DynamicObject::DynamicObject;

  // From its beginning again.
  void Start();
  void SetVolumeScale(float scale);
  void SetAnimTime(float seconds) override;

 protected:
  bool _GetGameObjectByRes(const ResourcePtr& res) override;
  void _SyncBone() override {}
  void _ReSetResInfo(const ResourcePtr& res) override;
  void _SetSleep() override;
  void _DestroyInnerObject() override;

 private:
  void beginSound();
  void endSound();
  std::shared_ptr<EngineSound3D> m_snd;
};

class SoundObjectFactory final : public ObjectFactory {
 public:
  SoundObjectFactory() : ObjectFactory(eObjectType::eSoundObject, "sndobj") { setcacheMax(32); }

 protected:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override {
    return std::make_shared<SoundObject>(handle, info, GetFactoryType(), notify);
  }
};

// A sound on a bone of a display; `m_strResName` is its event.
class AttachSoundInfo final : public AttachInfo {
 public:
  using AttachInfo::AttachInfo;
  bool NeedCreate() const override { return m_bNeedCreat && !m_strResName.empty(); }
  void CreateAttach() override;
  void SetAttachVisible(bool visible) override;
  void Destroy() override;

 private:
  void onSoundGone(EngineObject& object);
  bool m_bNeedCreat = true;
};

}  // namespace client
