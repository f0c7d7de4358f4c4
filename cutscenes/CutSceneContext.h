// CutSceneContext: how a cut is to be played, who is told, and which cut follows it.
//
//   const auto first = std::make_shared<CutSceneContext>(), last = std::make_shared<CutSceneContext>();
//   first->mSucceedingCut = "farewell";
//   first->mSucceedingCutContext = last;
//   last->funOnCutSceneEnd = bind<&Story::onEnd>(this);
//   CutScenesSingleton::Inst()->ActiveCutScenes("greeting", first);
#pragma once

#include <memory>
#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/base/math.h"

namespace platform {
class SceneObject;
}

namespace client {

using OnCutSceneBegin = Delegate<void(const std::string& cutName, int32_t cutId, int32_t callbackId)>;
using OnCutSceneEnd = OnCutSceneBegin;
using OnUICreated = Delegate<void(int32_t cutId, int32_t userDefId, SceneObject& view)>;
using OnUIDestroyed = OnUICreated;
using OnCutSceneProgress = Delegate<void(int32_t cutId, int32_t callbackId, int32_t loaded, int32_t needed)>;
using OnCutSceneResLoaded = Delegate<void(const std::string& cutName, int32_t callbackId)>;

struct CutSceneContext {
  // The numbers come back with the callbacks.
  int32_t mCallBackCutID = 0, mCallBackIDStart = 0, mCallBackIDEnd = 0, mCallBackResLoadedID = 0;
  OnCutSceneBegin funOnCutSceneStart;
  OnCutSceneEnd funOnCutSceneEnd;  // also when it is stopped, or can't be played
  OnUICreated funUICreated;
  OnUIDestroyed funUIDestroyed;
  OnCutSceneProgress funOnResLoaded;

  float mResWaitTime = -1;   // seconds that it waits for figures and effects; below 0: six
  bool mbAutoDelete = true;  // else it stays loaded for another play

  // Where it plays; see CutSceneCtrlData.
  bool mbUseCtrlData = false;
  Vec3 mCutScenePivot, mOffset;
  float mYRotAngle = 0;

  std::string mSucceedingCut;
  std::shared_ptr<CutSceneContext> mSucceedingCutContext;
};
using CutSceneContextPtr = std::shared_ptr<CutSceneContext>;

}  // namespace client
