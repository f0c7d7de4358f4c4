// PhotoSingleton: the photo stages, on which views show figures apart from the world. Eight can be active at once, each
// in a camera world of its own.
//
//   PhotoSingleton& photos = *PhotoSingleton::Inst();
//   photos.ActiveStage(0);                              // a row of the table "photostage"
//   photos.SetDisplayObject(0, hero, 0);
//   portrait.SetPhotoTexture(photos.GetTarget(0));
//   ...
//   photos.DeactiveStage(0);                            // when the view closes
//
// A stage that doesn't exist is logged, and answered with -1, none, 0 or eMaxWorld. Main thread only.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "core/config/Enumerations.h"
#include "core/frame/Singleton.h"
#include "platform/base/math.h"

namespace platform {
class RenderTexture;
}

namespace client {

class DisplayObjectVx;
class EmptyDisplayObject;
class PhotoStageBase;
struct PhotoStageRow;

class PhotoSingleton : public SingletonOf<PhotoSingleton> {
 public:
  static constexpr int32_t c_iPhotoWorldTypeStart = eWorldType::eSmallPhotoWorld;
  static constexpr int32_t c_iPhotoWorldTypeEnd = eWorldType::eCustomWorld3;
  static constexpr int32_t c_nPhotoWorldTypeLength = c_iPhotoWorldTypeEnd - c_iPhotoWorldTypeStart + 1;

  // Its place among the active ones; -1 when all worlds are taken.
  int32_t ActiveStage(int32_t id);
  void DeactiveStage(int32_t id);
  // That stage takes world and texture of the active one at that place; without one it is just activated.
  void SwitchStage(int32_t idxStage, int32_t id);

  // --- Only on an active stage; see PhotoStageBase.h

  void SetDisplayObject(int32_t stageId, DisplayObjectVx* display, int32_t placeId);
  void SetEmptyDisplayObject(int32_t stageId, EmptyDisplayObject* emptyDisplay, int32_t placeId);
  void ResetDisplay(int32_t stageId, int32_t placeId);
  void SetDirection(int32_t stageId, int32_t posId, float deltaAngle);
  void SetWorldRotation(int32_t stageId, int32_t posId, Vec3 rotation);
  void SetWorldRotation_IgnoreDefaultYRot(int32_t stageId, int32_t posId, Vec3 rotation);

  // --- On any

  void UseBackground(int32_t stageId, int32_t backgroundId);
  void SetStageCameraPosition(int32_t stageId, Vec3 position);
  void SetStageCameraRotate(int32_t stageId, Vec3 eulerDegrees);
  Vec3 GetStageCameraPosition(int32_t stageId);
  Vec3 GetStageCameraRotate(int32_t stageId);
  eWorldType GetStageWorldType(int32_t id);
  int32_t GetHeight(int32_t id);
  int32_t GetWidth(int32_t id);
  // Throws unless stage and place exist.
  float GetDisplayHeight(int32_t id, int32_t pid);
  PhotoStageBase* GetPhotoStage(int32_t id);

  // --- Each for one kind of stages; with the other it does nothing

  // What an active stage draws into, for a texture widget to show.
  virtual RenderTexture* GetTarget(int32_t id) { return nullptr; }
  virtual void SetLayer(int32_t stageId, int32_t layer) {}
  virtual void SetStagePosition(int32_t stageId, float right, float bottom) {}

  void InitSingleton() override;
  void UnInitSingleton() override;

 protected:
  PhotoSingleton() : SingletonOf(true, eSingletonInitDeclare::ePhotoSingleton, eSingletonDeclare::ePhotoSingleton) {}
  virtual std::shared_ptr<PhotoStageBase> CreateNewStage(const PhotoStageRow& row) = 0;

 private:
  PhotoStageBase* GetActiveStage(int32_t id, const char* refusal);
  bool IsOccupied(int32_t world) const;
  void _ActiveStage(PhotoStageBase& stage, eWorldType world);
  void _DeactiveStage(PhotoStageBase& stage);

  std::map<int32_t, std::shared_ptr<PhotoStageBase>> m_vPhotoStages;  // those that were asked for
  std::vector<PhotoStageBase*> m_vActivePhotoStages;
  int32_t m_nLastWorldIndex = c_iPhotoWorldTypeStart;  // where the search for a free world begins
};

// Its stages draw into textures.
class RenderTargetStageSingleton final : public PhotoSingleton {
  RenderTexture* GetTarget(int32_t id) override;
  std::shared_ptr<PhotoStageBase> CreateNewStage(const PhotoStageRow& row) override;
};

// Its stages draw on the screen, behind the interface.
class BackRenderStageSingleton final : public PhotoSingleton {
  void SetLayer(int32_t stageId, int32_t layer) override;
  void SetStagePosition(int32_t stageId, float right, float bottom) override;
  std::shared_ptr<PhotoStageBase> CreateNewStage(const PhotoStageRow& row) override;
};

}  // namespace client
