// EmptyDisplayObject: an anchor: a node without a model of its own, on which one display and any number of features
// hang. ObjectSingleton makes and ends anchors.
//
//   EmptyDisplayObject* stand = objects.GetEmptyDisplayObject(objects.CreateEmptyDisplayObject(world, at, {}, 1));
//   stand->AttachDisplayObject(7, {}, {0, 180, 0}, 1);
//   stand->AttachObject("halo", {0, 2, 0}, {}, 1);
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/LeakTracker.h"
#include "core/config/Enumerations.h"
#include "objects/engine/BoneOffsets.h"
#include "platform/base/value.h"
#include "platform/object/scene_object.h"

namespace client {

class DisplayObjectVx;
class Resource;

class EmptyDisplayObject final : public LeakTracker, public std::enable_shared_from_this<EmptyDisplayObject> {
 public:
  EmptyDisplayObject(uint32_t handle, eWorldType world, Vec3 position, Vec3 direction, float size);

  uint32_t GetHandle() const { return m_nHandle; }
  SceneObject* node() const { return m_emtpy.get(); }
  void SetPosition(Vec3 v);
  void SetDir(Vec3 degrees);
  void SetSize(float s);
  bool IsShow() const { return m_bShow; }
  void SetShow(bool show);
  // With all that hangs on it.
  void SetWorld(eWorldType world);
  eWorldType World() const { return m_world; }
  // Hides it until it has another world. For photo stages.
  void SetOffStage(bool off);

  // Makes a display of that row and answers its handle, as ObjectSingleton does; 0 when it has one already.
  uint32_t AttachDisplayObject(int32_t displayId, Vec3 offset, Vec3 direction, float size);
  // Deletes it.
  void RemoveAttachedDisplayObject();
  std::shared_ptr<DisplayObjectVx> GetAttachedDisplay() const { return m_display.lock(); }

  // By its name in the feature table; it appears when it has loaded.
  void AttachObject(const std::string& name, Vec3 offset, Vec3 rotation, float size);
  // All of that name.
  void DetachObject(const std::string& name);
  // For the first feature, unless it is placed already.
  void SetFirstAttachTransform(Vec3 offset, Vec3 rotation, float size);

  void Destroy() override;

 private:
  struct Attachment {
    std::string name;
    BoneOffsets place;
    std::shared_ptr<Resource> res;
    Ref<SceneObject> node;  // none while it loads
  };
  void OnAttResLoaded(const std::shared_ptr<Resource>& res);
  void OnInitedDisplayObject(DisplayObjectVx& display, int32_t useID, const Value& userData);
  void release(Attachment& attachment);

  const uint32_t m_nHandle;
  eWorldType m_world;
  bool m_bShow = true, m_offStage = false;
  Ref<SceneObject> m_emtpy;
  std::weak_ptr<DisplayObjectVx> m_display;  // not by handle: others may delete it
  uint32_t m_nAttachDisplay = 0;             // of one that couldn't be made
  std::vector<Attachment> m_attachments;
};

}  // namespace client
