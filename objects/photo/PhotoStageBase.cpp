/*
 * Sets up a stage in the camera world it is given, and puts figures and anchors on its places.
 * Active fetches or makes the world, then the derived class, the camera data and the background
 * follow in that order; Deactive undoes this and hides whoever is still there. Places own nobody:
 * DisplayOn and AnchorOn check at each use whether the held one is still in m_eWorld. Positions
 * come from the stage's own copy of the row, rotations from the place, and both are applied
 * through UpdatePosition and UpdateRotate.
 */
#include "objects/photo/PhotoStageBase.h"

#include <algorithm>
#include <cmath>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "objects/ObjectSingleton.h"
#include "objects/displays/DisplayObjectVx.h"
#include "objects/displays/EmptyDisplayObject.h"
#include "platform/base/geometry.h"
#include "platform/object/transform.h"
#include "render/RenderSingleton.h"

namespace client {

namespace {

constexpr float c_fCameraNear = 0.1f, c_fCameraFar = 200;

// Its camera is never taken for the main one. Figures have edges as smooth as in the world.
class PhotoCameraWorld final : public CameraWorld {
 public:
  explicit PhotoCameraWorld(eWorldType world) : CameraWorld(world) {
    GetRoot()->setTag("Untagged");
    GetCamera()->msaa = true;
  }
};

// Scripts may hand over any number.
bool usable(const PhotoStageRow& row, const char* what, Vec3 value) {
  // An infinite or NaN component spoils the sum, even inf + -inf, which is NaN. Finite values
  // whose sum overflows a float are refused as well.
  const bool finite = std::isfinite(value.x + value.y + value.z);
  if (!finite) LDebug::Error("photostage " + row.m_sStageName + ": no number for the ", what);
  return finite;
}

}  // namespace

PhotoStageBase::PhotoStageBase(const PhotoStageRow& row) : m_row(row) {
  // Each place keeps a reference into m_row.places, so that list must not be changed afterwards.
  for (const PhotoStageRow::Place& table : m_row.places) m_places.emplace_back(table).SetRotation(table.rotation);
}

void PhotoStageBase::Active(eWorldType world) {
  RenderSingleton& render = *RenderSingleton::Inst();
  // A world left by an earlier stage is used again with its camera; if it is of another kind or
  // its camera is gone, a new one is added.
  if (!dynamic_cast<PhotoCameraWorld*>(render.GetCameraWorld(world).get()) || !render.GetCamera(world))
    render.AddCameraWorld(std::make_shared<PhotoCameraWorld>(world));
  m_eWorld = world;
  m_cCameraWorld = render.GetCameraWorld(world);
  m_cCameraWorld->setActive(true);
  _Active(*m_cCameraWorld->GetCamera());
  // Needs m_cCameraWorld to be set, and brings in what was set while the stage was inactive.
  _SetCameraData();
  m_background.ShowTo(*m_cCameraWorld->GetRoot(), CullLayerDefine::World2Layer(world));
}

// m_eWorld stays: LetGo needs it to recognise the stage's figures, and PhotoSingleton::SwitchStage
// hands it on. The spin is dropped, but a rotation from SetRotate remains until ResetDisplay.
void PhotoStageBase::Deactive() {
  m_background.Release();
  m_cCameraWorld->setActive(false);
  _Deactive();
  m_cCameraWorld = nullptr;
  for (Place& place : m_places) {
    place.spin = 0;
    LetGo(place);
    LetGoOfAnchor(place);
  }
}

// --- The camera

void PhotoStageBase::setCameraPosition(Vec3 position) {
  if (!usable(m_row, "camera's position", position)) return;
  m_row.m_vCamPosition = position;
  _SetCameraData();
}

void PhotoStageBase::setCameraRotation(Vec3 degrees) {
  if (!usable(m_row, "camera's rotation", degrees)) return;
  m_row.m_vCamRotation = degrees;
  _SetCameraData();
}

void PhotoStageBase::_SetCameraData() {
  if (!IsActive() || !m_cCameraWorld->GetCamera()) return;  // a script may have destroyed it
  Camera& camera = *m_cCameraWorld->GetCamera();
  camera.transform().setLocalPosition(m_row.m_vCamPosition);
  camera.transform().setLocalEuler(m_row.m_vCamRotation);
  camera.orthographic = m_row.m_bUseOrtho;
  camera.nearPlane = c_fCameraNear;
  camera.farPlane = c_fCameraFar;
  camera.fieldOfView = m_row.m_fCameraFov;
  _SetProjection(camera);
}

// --- The places

void PhotoStageBase::Place::SetRotation(Quat to) {
  rotation = to;
  // This is the place's own up direction, so a tilted place spins about its tilted upright.
  axis = glm::normalize(to * Vec3(0, 1, 0));
}

DisplayObjectVx* PhotoStageBase::DisplayOn(const Place& place) const {
  DisplayObjectVx* found = place.display.lock().get();
  return found && !found->bWillDestroy() && found->visibility().worldType() == m_eWorld ? found : nullptr;
}

EmptyDisplayObject* PhotoStageBase::AnchorOn(const Place& place) const {
  EmptyDisplayObject* found =
      place.anchorNode ? ObjectSingleton::Inst()->GetEmptyDisplayObject(place.anchorHandle) : nullptr;
  return found && found->node() == place.anchorNode.get() && found->World() == m_eWorld ? found : nullptr;
}

PhotoStageBase::Place* PhotoStageBase::FindPlace(int32_t p) {
  if (size_t(p) < m_places.size()) return &m_places[size_t(p)];
  LDebug::Error("photostage " + m_row.m_sStageName + " has no place ", p);
  return nullptr;
}

float PhotoStageBase::GetDisplayHeight(int32_t pid) const {
  if (size_t(pid) >= m_places.size()) throw OutOfRanceError("place " + std::to_string(pid));
  return m_places[size_t(pid)].table.position.y;
}

// Their owners may keep them for the next time, and this world soon belongs to another stage.
void PhotoStageBase::LetGo(Place& place) {
  // Whoever has gone to another world since is forgotten but not hidden, or he would vanish there.
  if (DisplayObjectVx* display = DisplayOn(place)) display->visibility().SetCarrierHidden(true);
  place.display.reset();
}

void PhotoStageBase::LetGoOfAnchor(Place& place) {
  if (EmptyDisplayObject* anchor = AnchorOn(place)) anchor->SetOffStage(true);
  place.anchorNode = nullptr;
}

void PhotoStageBase::SetDisplayObject(DisplayObjectVx* display, int32_t p) {
  Place* place = FindPlace(p);
  if (!place) return;
  LetGo(*place);
  if (!display) return;
  for (Place& other : m_places)
    if (DisplayOn(other) == display) other.display.reset();
  place->display = display->weak_from_this();
  // DisplayOn finds only figures in m_eWorld, so this must precede UpdatePosition, or he would be
  // neither moved nor turned.
  display->visibility().setWorldType(m_eWorld);
  display->visibility().SetCarrierHidden(false);
  display->motion().StopMove();  // or he walks on, off the stage
  // Active itself loads no picture; this asks for the chosen one if it isn't held yet.
  m_background.UseActive();
  UpdatePosition(*place);
}

void PhotoStageBase::SetEmtpyDisplayObject(EmptyDisplayObject* empty, int32_t p) {
  Place* place = FindPlace(p);
  if (!place) return;
  LetGoOfAnchor(*place);
  if (!empty) return;
  for (Place& other : m_places)
    if (AnchorOn(other) == empty) other.anchorNode = nullptr;
  place->anchorNode = empty->node();
  place->anchorHandle = empty->GetHandle();
  empty->SetWorld(m_eWorld);
  if (const auto display = empty->GetAttachedDisplay()) display->visibility().setWorldType(m_eWorld);
  empty->SetOffStage(false);
  m_background.UseActive();
  UpdatePosition(*place);
}

void PhotoStageBase::UpdateDirection(int32_t p, float delta) {
  Place* place = FindPlace(p);
  if (!place || !usable(m_row, "turn", Vec3(delta))) return;
  // Turns add up: two calls with 0.5 make a spin of 1, which UpdateRotate converts to about 57.3
  // degrees.
  place->spin += delta;
  UpdateRotate(*place);
}

void PhotoStageBase::SetRotate(int32_t p, Vec3 euler) {
  SetRotate_IgnoreDefaultYRot(p, euler + Vec3(0, PhotoStageRow::c_fDefaultYRotation, 0));
}

void PhotoStageBase::SetRotate_IgnoreDefaultYRot(int32_t p, Vec3 euler) {
  Place* place = FindPlace(p);
  if (!place || !usable(m_row, "rotation", euler)) return;
  // The spin is kept and comes on top: after a quarter turn by UpdateDirection, an euler of (0,
  // 30, 0) amounts to 120 degrees about y.
  place->SetRotation(quatFromEuler(euler));
  UpdateRotate(*place);
}

void PhotoStageBase::ResetDisplay(int32_t p) {
  Place* place = FindPlace(p);
  if (!place) return;
  place->spin = 0;
  place->SetRotation(place->table.rotation);
  // An empty place asks for no picture.
  if (DisplayOn(*place) || AnchorOn(*place)) m_background.UseActive();
  UpdatePosition(*place);
}

void PhotoStageBase::UpdatePlaces() {
  for (const Place& place : m_places) UpdatePosition(place);
}

void PhotoStageBase::UpdatePosition(const Place& place) {
  const Vec3 at = place.table.position;
  if (DisplayObjectVx* display = DisplayOn(place)) {
    display->motion().SetPosXYZ(at.x, at.y, at.z);
    _OnPlaced(*display, at);
  }
  if (EmptyDisplayObject* anchor = AnchorOn(place)) anchor->SetPosition(at);
  UpdateRotate(place);
}

void PhotoStageBase::UpdateRotate(const Place& place) {
  // The spin stands on the left, so it is applied after the rotation; that fits the axis, which
  // SetRotation has already turned.
  const Vec3 r = eulerFromQuat(quatFromAxis(glm::degrees(place.spin), place.axis) * place.rotation);
  if (DisplayObjectVx* display = DisplayOn(place))
    display->motion().SetEuler(r.x, GlobalConfig::Is2DGame() ? r.y + 180 : r.y, r.z);
  if (EmptyDisplayObject* anchor = AnchorOn(place)) anchor->SetDir(r);
}

}  // namespace client
