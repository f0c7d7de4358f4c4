// AttachFeature: hangs objects and other displays on a display's bones as their models arrive, and keeps the display
// hidden until all that it begins with is there. Callers use display.attachments().
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "core/frame/ConditionBase.h"
#include "objects/displays/AttachInfo.h"
#include "objects/displays/DisplayObjectInfo.h"
#include "objects/features/Feature.h"

namespace client {

class AttachFeature : public Feature {
 public:
  static constexpr eFeatureType kSlot = eFeatureType::eFT_Attach;
  using Feature::Feature;
  using Part = std::shared_ptr<AttachInfo>;
  using Parts = std::vector<Part>;

  // --- What hangs on this display

  bool AttachByInfo(const DisplayAttachInfo& request);
  // The bone's display, or its object of that resource; both are deleted. What shares the bone stays.
  bool DetachObject(eBoneName bone, int32_t resId, bool isDisplay);
  // That object itself, for what shares the bone: the pictures and sounds of effects.
  void DetachPart(const AttachInfo& part);
  bool DetachAllObject(eBoneName bone);
  void RemoveAttach();

  const Parts& GetBoneAttachInfo(eBoneName bone) const;
  // None when the bone has no display; the second also when that isn't made yet.
  const DisplayObjectInfo* GetBoneDisplayInfo(eBoneName bone) const;
  DisplayObjectVx* GetBoneDisplay(eBoneName bone) const;
  // The displays of the bones that have no objects.
  std::map<eBoneName, int32_t> GetRealTimeAttachInfo() const;
  // What hangs on each bone: call(const DisplayObjectInfo* display, const Parts& objects); the display may be none.
  void ForeachBone(auto call) const {
    for (const auto& [name, bone] : m_bones) call(bone.rider ? &bone.rider->info : nullptr, bone.parts);
  }
  // In the order of the bones. They may attach and detach.
  void ForeachObject(auto call) const {
    for (const auto& [name, bone] : m_bones)
      for (size_t i = 0; i < bone.parts.size(); ++i) call(*Part(bone.parts[i]));
  }
  void ForeachDisplay(auto call) const {
    for (const auto& [name, bone] : m_bones)
      if (const auto display = bone.rider ? bone.rider->display.lock() : nullptr) call(*display);
  }
  // Only those that hang there already.
  void ForeachRider(auto call) const {
    for (const auto& [name, bone] : m_bones)
      if (const auto display = bone.rider && bone.rider->bound ? bone.rider->display.lock() : nullptr) call(*display);
  }

  // The objects, if the display is seen.
  void showPartsWithIt() const;
  // Tells all objects again whether they play the display's animations.
  void UpdateAttachSyn();
  void ResetAttachAnimTree(AttachInfo& part) const;
  // The objects of the other one are made here, too.
  void PostChangeAttachDis(const AttachFeature& other, eWorldType world);
  // Nothing is waited for.
  bool IsAllAttached() const;
  // Somebody is on his way to a bone, and nobody waits for him.
  bool ExpectsRider() const;

  // --- What this display hangs on

  // False for a bone that is taken, and for a display that hangs on this one.
  bool AttachTo(DisplayObjectVx& parent, eBoneName bone, bool flash);
  virtual bool DetachFrom(uint32_t handle);
  // 0 and eMax_Bone for none.
  uint32_t AttchToHandle() const { return m_uAttchToHandle; }
  eBoneName parentBone() const { return m_eParentBone; }
  std::shared_ptr<DisplayObjectVx> GetCarrier() const { return m_carrier.lock(); }

  bool InitSelf() override;
  void Update(float fTime, float fDTime) override;
  bool ResetFeatureBegin(int32_t uDisplayID) override;
  void ResetFeatureEnd(DynamicObject* object, DISPLAYCONFIG* row) override;
  void WillDestroy() override;
  void Destroy() override;

 protected:
  virtual void OnObjectAttached(AttachInfo& part) { part.UpdateAttachVisible(); }
  virtual void OnObjectDettached(AttachInfo& part) {}
  virtual void OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) {}
  virtual void OnDisplayDettached(DisplayObjectVx& child) {}

 private:
  // A display on a bone: requested, made, and bound once both have their models.
  struct Rider {
    DisplayObjectInfo info;
    std::weak_ptr<DisplayObjectVx> display;
    bool madeHere = false, bound = false;
    Vec3 turn;   // in the saddle, while one of the two gets another model
    Vec3 stood;  // where he is as long as nobody tells him to stand somewhere else
    bool isAwaited() const;
  };
  struct Bone {
    Parts parts;
    std::optional<Rider> rider;
  };

  // Objects; AttachFeature.cpp
  void CreateDisplayPlugins();  // what the row hides stays so until a script shows it
  void DestroyDisplayPlugins();
  // What doesn't share the bone.
  static Parts::iterator findOwn(Parts& parts, int32_t resId);
  bool attachPart(const DisplayAttachInfo& request);
  void createObject(AttachInfo& part);
  bool playsAlong(const AttachInfo& part) const;
  void UpdateSynOnAttached(AttachInfo& part) const;
  void _UpdateAttachPart();
  void _Attach(AttachInfo& part);
  void _Detach(AttachInfo& part);
  void removePart(Parts& parts, size_t index);
  bool isSeen() const;
  void _UpdateAttachShow(AttachInfo& part) const;
  void OnVisibleCondition(bool visible);
  void link(GameObjectOption* attached);
  void unlink(GameObjectOption* attached);

  // Displays; AttachFeatureRiders.cpp
  Rider* addRider(eBoneName bone);
  void seat(Rider& rider, DisplayObjectVx& child);
  bool attachDisplay(const DisplayAttachInfo& request);
  void _UpdateAttachDisplay();
  void makeRider(Bone& bone);
  void bindRider(Rider& rider, DisplayObjectVx& child);
  void unbindRider(Rider& rider, DisplayObjectVx& child);
  void parkRider(Rider& rider);
  std::shared_ptr<DisplayObjectVx> releaseRider(Bone& bone);
  bool deleteRider(Bone& bone);

  std::map<eBoneName, Bone> m_bones;  // those that were ever used

  AttachFeature* carrier() const;
  void leaveCarrier();

  std::weak_ptr<DisplayObjectVx> m_carrier;
  uint32_t m_uAttchToHandle = 0;  // 0 also when the carrier made it
  eBoneName m_eParentBone = eBoneName::eMax_Bone;
};

// Lets the display hear of what comes and goes.
class AttachFeature3D final : public AttachFeature {
 public:
  using AttachFeature::AttachFeature;

 private:
  void OnObjectAttached(AttachInfo& part) override;
  void OnObjectDettached(AttachInfo& part) override;
  void OnDisplayAttached(DisplayObjectVx& child, const DisplayObjectInfo& info) override;
  void OnDisplayDettached(DisplayObjectVx& child) override;
};

}  // namespace client
