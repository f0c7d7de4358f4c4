// CameraSceneItem: the camera of a cut: the main one in the true world, else that of the cutscenes' world, which takes
// the main one's place meanwhile.
#pragma once

#include "cutscenes/items/CutSceneItem.h"

namespace client {

class CameraSceneItem final : public CutSceneItemOf<CameraCutSceneData> {
 public:
  CameraSceneItem(CutScenes& cut, const CutSceneItemBaseData& itemData);
  void Destroy() override;

  CameraWorld& _camWorld;
  bool mbInCamAnim = false;  // a clip moves it

 private:
  bool Start(float fTime) override;
  void applySettings(Camera& camera) const;

  bool m_stoppedFollowing = false;
};

}  // namespace client
