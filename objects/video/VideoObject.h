// VideoObject: a video as an engine object, with the player of the main camera, which all share.
#pragma once

#include "objects/engine/DynamicObject.h"
#include "objects/engine/ObjectFactory.h"
#include "platform/media/video_player.h"

namespace client {

class VideoObject final : public DynamicObject {
 public:
  using DynamicObject::DynamicObject;

  // None until it is ready.
  VideoPlayer* Player() const { return _player.get(); }
  Delegate<void(EngineObject&)> PlayEndCall;

 protected:
  bool _GetGameObjectByRes(const ResourcePtr& res) override;
  void _SyncBone() override {}
  void _UpdateObjectInfo(const ResourcePtr&) override {}
  void _DestroyInnerObject() override;

 private:
  Ref<VideoPlayer> _player;
  Value _clip;
};

class VideoObjectFactory final : public ObjectFactory {
 public:
  VideoObjectFactory() : ObjectFactory(eObjectType::eVideoObject, "videoobj") { setcacheMax(0); }

 protected:
  ObjectPtr CreateObject(ObjectBaseInfo* info, const OnCreated& notify, uint32_t handle) override {
    return std::make_shared<VideoObject>(handle, info, GetFactoryType(), notify);
  }
};

}  // namespace client
