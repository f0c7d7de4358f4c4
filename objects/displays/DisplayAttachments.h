// DisplayAttachments: what hangs on a display's bones: `display.attachments()`. A bone carries any number of objects,
// like weapons, effects and sounds, and one other display, like a rider.
//
//   hero.attachments().AttachByInfo(DisplayAttachInfo::NewEmpty(eBoneName::eWeapon_r, "sword", false, 0, 0));
//   horse.attachments().AddRefObject(&hero, eBoneName::eRide_link, false);
//
// Objects are named as in the feature table; the operations that end in _Engine take their resources.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "objects/displays/DisplayAttachInfo.h"

namespace client {

class AttachFeature;
class DisplayObjectVx;

class DisplayAttachments {
 public:
  explicit DisplayAttachments(DisplayObjectVx& display) : m_display(display) {}

  // --- Objects, and displays that are made for the purpose

  // Takes the request over. False when the bone has that object already, or a display.
  bool AttachByInfo(DisplayAttachInfo* disInfo);
  // All three delete what they take off.
  bool DetachObject(eBoneName ebone, const std::string& nResName, bool isdisplay);
  bool DetachObject_Engine(eBoneName ebone, int32_t resid, bool isdisplay);
  bool DetachAllObject(eBoneName ebone);

  void SetAttachVisible(eBoneName ebone, const std::string& uResName, bool boo);
  void SetAttachVisible_Engine(eBoneName ebone, int32_t uResID, bool boo);
  // By the place on the bone.
  void SetAttachShow(eBoneName ebone, bool isVisible, int32_t udx);
  // Whether the objects of a bone play the display's animations: changes the row; the second puts it into effect.
  void SetAttachSyn(eBoneName ebone, bool isSyn, int32_t udx);
  void UpdateAttachSyn();

  // For all objects on the bone.
  void SetPositionOffset(eBoneName bone, Vec3 posOffset);
  void SetScaleOffset(eBoneName bone, Vec3 scaleOffset);
  void SetRotationOffset(eBoneName bone, Vec3 rotationOffset);

  void SetAttachObjectColor(eBoneName eBone, const std::string& resName, float r, float g, float b);
  void ResetAttachObjectColor(eBoneName eBone, const std::string& resName);
  void UpdateAttachObjectColor();

  // --- Displays of their own. One that still hangs on a display when that is deleted is deleted with it.

  // Hangs this display on a bone of that one, once both have their models. DetachFrom is the display's own.
  bool AttachTo(DisplayObjectVx& attachedObject, eBoneName bone, bool bNeedFlash);
  // Remembers that display as one that follows this one, and hangs it on the bone unless that is eMax_Bone.
  void AddRefObject(DisplayObjectVx* dis, eBoneName ebone, bool bNeedFlash);
  void RemoveRefObject(DisplayObjectVx* dis);
  // Those of them that are left.
  std::vector<std::shared_ptr<DisplayObjectVx>> referenced() const;
  // Lets all displays get off.
  void DetachAllDis();

  // --- For a copy: the displays, and the objects, that the other one has now

  void CopyAttachFeature(const DisplayObjectVx& tempObject, bool isTrueWorld);
  void CopyAttachFeatureByInfo(const DisplayObjectVx& tempObj);

 private:
  friend class DisplayObjectVx;
  AttachFeature& feature() const;

  DisplayObjectVx& m_display;
  std::vector<std::weak_ptr<DisplayObjectVx>> m_vRefObj;
};

}  // namespace client
