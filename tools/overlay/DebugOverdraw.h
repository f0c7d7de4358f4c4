// DebugOverdraw: shows how often each pixel is drawn: the more often, the brighter. Buttons at the top of the screen
// choose what is counted. Scripts open and close it through the engine facade:
//
//   EngineBridgeManager.ToggleShowOverDrawView()
//
// What shaders place by themselves (blob shadows, beams, quads on the screen) isn't counted. Main thread only.
#pragma once

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/gfx/render/camera.h"

namespace client {

CLIENT_ENUM(DebugViewType, eNone, eTrueWorld, eTrueWorld_Opaque, eTrueWorld_Transparent, eUI);

class DebugOverdraw final : public Component {
 public:
  // Opens the view for the main world, or closes it.
  static void ChangeDebugOverDrawMode();
  // Cameras and fog are as they were.
  static void Close();

  // The mode that is on is switched off, and the view stays open.
  void OnClickViewType(DebugViewType viewType);

  void onEnabled() override;
  void onLate() override;
  void onDisabled() override;
  void onGui() override;
  static void describe(ClassOf<DebugOverdraw>& c);

 private:
  void KeepWorld();  // how it looks now, for afterwards; each map brings a look of its own

  // A camera, if there is one, and how it cleared its picture.
  struct CameraInfo {
    void save(Camera* camera);
    void replace(Shader* shader) const;
    void clearToBlack() const;
    bool clearsToBlack() const;
    void restoreClearing() const;

    Ref<Camera> mCamera;
    ClearMode m_ClearFlagSetting = ClearMode::Color;
    Color m_BackGroundColor;
  };

  static inline Ref<SceneObject> sOverDrawView;
  DebugViewType mDebugViewType = DebugViewType::eNone;
  CameraInfo mWorld, mUI;
  bool m_bSceneFogSettings = false;
};

}  // namespace client
