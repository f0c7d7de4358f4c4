/*
 * Creates photo stages from table rows on first request, keeps them by id, and gives each active
 * one a camera world that no other active stage has. Calls reach a stage through GetPhotoStage, or
 * through GetActiveStage where it must already have its world. Activating, deactivating and
 * switching share the list of active stages and the index where the search for a free world
 * starts; _ActiveStage and _DeactiveStage keep the two in step. The two classes at the end decide
 * which kind of stage is made.
 */
#include "objects/photo/PhotoSingleton.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "objects/photo/PhotoStages.h"

namespace client {

namespace {

constexpr const char* kNoStage = "不存在此photoStage";
constexpr const char* kNoDirection = "unable to set direction in an unactive stage";
constexpr const char* kNoDisplay =
    "unable to set Display in an unactive stage, 就是说使用前记得激活对应的statge,使用完记得销毁";
constexpr const char* kNoEmptyDisplay =
    "unable to set Display in an unactive stage. 就是说使用前记得激活对应的statge,使用完记得销毁";
constexpr const char* kNoReset =
    "unable to reset Display in an unactive stage, 就是说使用前记得激活对应的statge,使用完记得销毁";

int32_t worldAfter(int32_t world) {
  return world == PhotoSingleton::c_iPhotoWorldTypeEnd ? PhotoSingleton::c_iPhotoWorldTypeStart : world + 1;
}

}  // namespace

void PhotoSingleton::InitSingleton() {
  if (!GlobalConfig::s_EngineMode)
    CsvWrapperManager::Inst()->AddCSVCreate(eAllCSV::ePhotoStage, "photostage", PhotoStageCsv::CreateCSV);
}

void PhotoSingleton::UnInitSingleton() {
  while (!m_vActivePhotoStages.empty()) _DeactiveStage(*m_vActivePhotoStages.back());
  // The active list holds bare pointers to these stages, so it must be empty before they are
  // destroyed.
  m_vPhotoStages.clear();
}

// A stage, once made, stays until UnInitSingleton, so camera settings given to it outlast its
// deactivation. An id without a row isn't remembered: each call looks it up and logs again.
PhotoStageBase* PhotoSingleton::GetPhotoStage(int32_t id) {
  if (const auto found = m_vPhotoStages.find(id); found != m_vPhotoStages.end()) return found->second.get();
  const auto table = CsvWrapperManager::Inst()->GetOrCreateCsv<PhotoStageCsv>(eAllCSV::ePhotoStage);
  if (const PhotoStageRow* row = table ? table->GetPhotoStage(id) : nullptr)
    return (m_vPhotoStages[id] = CreateNewStage(*row)).get();
  LDebug::Error(kNoStage);
  return nullptr;
}

// An inactive stage still remembers its last world, which another stage may have by now; a figure
// put on it would turn up there. A missing stage is already logged by GetPhotoStage, so the
// refusal is for inactive ones.
PhotoStageBase* PhotoSingleton::GetActiveStage(int32_t id, const char* refusal) {
  PhotoStageBase* stage = GetPhotoStage(id);
  if (!stage || stage->IsActive()) return stage;
  LDebug::Error(refusal);
  return nullptr;
}

// --- Stages and their worlds

bool PhotoSingleton::IsOccupied(int32_t world) const {
  return std::ranges::any_of(m_vActivePhotoStages, [&](const auto* stage) { return stage->StageWorldType() == world; });
}

// For a stage that is already active this only looks up its place. Places shift: when the stage at
// 0 is deactivated, the one at 2 moves to 1.
int32_t PhotoSingleton::ActiveStage(int32_t id) {
  PhotoStageBase* stage = GetPhotoStage(id);
  if (!stage) return -1;
  if (!stage->IsActive()) {
    // Active stages hold different worlds, so with fewer stages than worlds the search below finds
    // a free one; with all taken it would never end.
    if (m_vActivePhotoStages.size() >= c_nPhotoWorldTypeLength) {
      LDebug::Error("不能申请px更多拍照场景,同一时px刻最多7个目前。");
      return -1;
    }
    while (IsOccupied(m_nLastWorldIndex)) m_nLastWorldIndex = worldAfter(m_nLastWorldIndex);
    _ActiveStage(*stage, eWorldType(m_nLastWorldIndex));
  }
  return int32_t(std::ranges::find(m_vActivePhotoStages, stage) - m_vActivePhotoStages.begin());
}

void PhotoSingleton::_ActiveStage(PhotoStageBase& stage, eWorldType world) {
  m_nLastWorldIndex = worldAfter(world);
  m_vActivePhotoStages.push_back(&stage);
  stage.Active(world);
}

void PhotoSingleton::DeactiveStage(int32_t id) {
  if (PhotoStageBase* stage = GetPhotoStage(id); stage && stage->IsActive()) _DeactiveStage(*stage);
}

void PhotoSingleton::_DeactiveStage(PhotoStageBase& stage) {
  std::erase(m_vActivePhotoStages, &stage);
  const int32_t freed = stage.StageWorldType();
  // Say worlds n to n+2 are taken and the search stands at n+3: freeing n+1 moves it back there,
  // as that is lower. A higher world is chosen only if the present index is occupied. The stage
  // must have left the list by now, or IsOccupied would still count it.
  if (freed < m_nLastWorldIndex || IsOccupied(m_nLastWorldIndex)) m_nLastWorldIndex = freed;
  stage.Deactive();
}

// The outgoing stage is looked up before DeactiveStage(id), which may shift the places. The
// incoming one joins at the end: with A, B, C active, putting D in for place 0 leaves B, C, D.
void PhotoSingleton::SwitchStage(int32_t idxStage, int32_t id) {
  if (size_t(idxStage) >= m_vActivePhotoStages.size()) return void(ActiveStage(id));
  PhotoStageBase *incoming = GetPhotoStage(id), *outgoing = m_vActivePhotoStages[size_t(idxStage)];
  if (!incoming || incoming == outgoing) return;
  DeactiveStage(id);  // it may have another world
  // Must run while the outgoing stage still has what it draws into, for Deactive lets go of that.
  incoming->SwitchStage(*outgoing);
  _DeactiveStage(*outgoing);
  // Deactive leaves StageWorldType as it was, so the freed world can still be read here.
  _ActiveStage(*incoming, outgoing->StageWorldType());
}

// --- What is said of one stage

void PhotoSingleton::SetDisplayObject(int32_t stageId, DisplayObjectVx* display, int32_t placeId) {
  if (auto* stage = GetActiveStage(stageId, kNoDisplay)) stage->SetDisplayObject(display, placeId);
}
void PhotoSingleton::SetEmptyDisplayObject(int32_t stageId, EmptyDisplayObject* emptyDisplay, int32_t placeId) {
  if (auto* stage = GetActiveStage(stageId, kNoEmptyDisplay)) stage->SetEmtpyDisplayObject(emptyDisplay, placeId);
}
void PhotoSingleton::ResetDisplay(int32_t stageId, int32_t placeId) {
  if (auto* stage = GetActiveStage(stageId, kNoReset)) stage->ResetDisplay(placeId);
}
void PhotoSingleton::SetDirection(int32_t stageId, int32_t posId, float deltaAngle) {
  if (auto* stage = GetActiveStage(stageId, kNoDirection)) stage->UpdateDirection(posId, deltaAngle);
}
void PhotoSingleton::SetWorldRotation(int32_t stageId, int32_t posId, Vec3 rotation) {
  if (auto* stage = GetActiveStage(stageId, kNoDirection)) stage->SetRotate(posId, rotation);
}
void PhotoSingleton::SetWorldRotation_IgnoreDefaultYRot(int32_t stageId, int32_t posId, Vec3 rotation) {
  if (auto* stage = GetActiveStage(stageId, kNoDirection)) stage->SetRotate_IgnoreDefaultYRot(posId, rotation);
}

// On an inactive stage too the picture is asked for at once; it is shown when the stage gets its
// camera.
void PhotoSingleton::UseBackground(int32_t stageId, int32_t backgroundId) {
  if (auto* stage = GetPhotoStage(stageId)) stage->UseBackground(backgroundId);
}
void PhotoSingleton::SetStageCameraPosition(int32_t stageId, Vec3 position) {
  if (auto* stage = GetPhotoStage(stageId)) stage->setCameraPosition(position);
}
void PhotoSingleton::SetStageCameraRotate(int32_t stageId, Vec3 eulerDegrees) {
  if (auto* stage = GetPhotoStage(stageId)) stage->setCameraRotation(eulerDegrees);
}

Vec3 PhotoSingleton::GetStageCameraPosition(int32_t stageId) {
  const auto* stage = GetPhotoStage(stageId);
  return stage ? stage->CameraPosition() : Vec3();
}
Vec3 PhotoSingleton::GetStageCameraRotate(int32_t stageId) {
  const auto* stage = GetPhotoStage(stageId);
  return stage ? stage->CameraRotation() : Vec3();
}
eWorldType PhotoSingleton::GetStageWorldType(int32_t id) {
  const auto* stage = GetPhotoStage(id);
  return stage ? stage->StageWorldType() : eWorldType::eMaxWorld;
}
int32_t PhotoSingleton::GetHeight(int32_t id) {
  const auto* stage = GetPhotoStage(id);
  return stage ? stage->TargetHeight() : -1;
}
int32_t PhotoSingleton::GetWidth(int32_t id) {
  const auto* stage = GetPhotoStage(id);
  return stage ? stage->TargetWidth() : -1;
}
float PhotoSingleton::GetDisplayHeight(int32_t id, int32_t pid) {
  if (const auto* stage = GetPhotoStage(id)) return stage->GetDisplayHeight(pid);
  throw OutOfRanceError(kNoStage);
}

// --- The two kinds

std::shared_ptr<PhotoStageBase> RenderTargetStageSingleton::CreateNewStage(const PhotoStageRow& row) {
  return std::make_shared<RenderTargetPhotoStage>(row);
}
RenderTexture* RenderTargetStageSingleton::GetTarget(int32_t id) {
  // The cast holds because the stages in this object come from its own CreateNewStage, which makes
  // no other kind.
  const auto* stage = static_cast<RenderTargetPhotoStage*>(GetPhotoStage(id));
  return stage ? stage->Target() : nullptr;
}

std::shared_ptr<PhotoStageBase> BackRenderStageSingleton::CreateNewStage(const PhotoStageRow& row) {
  return std::make_shared<BackRenderPhotoStage>(row);
}
void BackRenderStageSingleton::SetLayer(int32_t stageId, int32_t layer) {
  if (auto* stage = static_cast<BackRenderPhotoStage*>(GetPhotoStage(stageId))) stage->SetLayer(layer);
}
void BackRenderStageSingleton::SetStagePosition(int32_t stageId, float right, float bottom) {
  if (auto* stage = static_cast<BackRenderPhotoStage*>(GetPhotoStage(stageId))) stage->SetStagePosition(right, bottom);
}

}  // namespace client
