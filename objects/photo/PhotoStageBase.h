// PhotoStageBase: a small studio apart from the world: places for figures, a background and a camera, as a row of the
// table has them. PhotoStages.h has the two kinds; PhotoSingleton gives each active one a camera world.
//
// A place that it doesn't have is logged and ignored. It only refers to its displays: their owners delete them.
#pragma once

#include "objects/photo/PhotoBackground.h"
#include "render/CameraWorld.h"

namespace client {

class DisplayObjectVx;
class EmptyDisplayObject;

class PhotoStageBase {
 public:
  explicit PhotoStageBase(const PhotoStageRow& row);
  virtual ~PhotoStageBase() = default;

  int32_t TargetHeight() const { return m_row.m_nTargetHeight; }
  int32_t TargetWidth() const { return m_row.m_nTargetWidth; }
  bool IsActive() const { return bool(m_cCameraWorld); }
  // The last one that it had; eMaxWorld before that.
  eWorldType StageWorldType() const { return m_eWorld; }

  // --- Its places. Each holds a display and an anchor; none empties it. Whom a place lets go of isn't seen until
  // another one takes him, or he is given another world. Nobody stands on two.

  void SetDisplayObject(DisplayObjectVx* display, int32_t p);
  void SetEmtpyDisplayObject(EmptyDisplayObject* empty, int32_t p);
  // Turns it further, by radians, about the place's own upright.
  void UpdateDirection(int32_t p, float delta);
  // Degrees; with the first, 0 faces a camera that looks along +z.
  void SetRotate(int32_t p, Vec3 euler);
  void SetRotate_IgnoreDefaultYRot(int32_t p, Vec3 euler);
  // As the table has it.
  void ResetDisplay(int32_t p);
  // Throws OutOfRanceError for a place that it doesn't have.
  float GetDisplayHeight(int32_t pid) const;

  // --- Its view

  void UseBackground(int32_t index) { m_background.Use(index); }
  Vec3 CameraPosition() const { return m_row.m_vCamPosition; }
  Vec3 CameraRotation() const { return m_row.m_vCamRotation; }
  void setCameraPosition(Vec3 position);
  void setCameraRotation(Vec3 degrees);

  // --- For the manager

  void Active(eWorldType world);
  // Lets go of displays, backgrounds and what it draws into. The camera waits for the next stage.
  void Deactive();
  // Before that one is deactivated and this one takes its world.
  virtual void SwitchStage(PhotoStageBase& outgoing) {}

 protected:
  virtual void _Active(Camera& camera) = 0;
  virtual void _Deactive() {}
  // Sizes the camera's view; its place, planes and field of view are set.
  virtual void _SetProjection(Camera& camera) = 0;
  virtual void _OnPlaced(DisplayObjectVx& display, Vec3 position) {}
  void _SetCameraData();
  // Puts displays and anchors there, turned as their places are.
  void UpdatePlaces();

  PhotoStageRow m_row;
  PhotoBackground m_background{m_row};
  std::shared_ptr<CameraWorld> m_cCameraWorld;  // while it is active

 private:
  struct Place {
    const PhotoStageRow::Place& table;
    Quat rotation;
    Vec3 axis;
    float spin = 0;
    std::weak_ptr<DisplayObjectVx> display;
    // The node tells whether the handle still means that anchor.
    uint32_t anchorHandle = 0;
    Ref<SceneObject> anchorNode;

    void SetRotation(Quat to);
  };
  // Whom it holds, unless another stage or the world has taken him since.
  DisplayObjectVx* DisplayOn(const Place& place) const;
  EmptyDisplayObject* AnchorOn(const Place& place) const;
  Place* FindPlace(int32_t p);
  void LetGo(Place& place);
  void LetGoOfAnchor(Place& place);
  void UpdatePosition(const Place& place);
  void UpdateRotate(const Place& place);

  std::vector<Place> m_places;
  eWorldType m_eWorld = eWorldType::eMaxWorld;
};

}  // namespace client
