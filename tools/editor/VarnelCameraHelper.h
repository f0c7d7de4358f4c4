// VarnelCameraHelper: finds the camera setting for the player's display while the game runs. Change its fields in a
// FieldPanel and the main camera follows; `Save` writes the setting of every display that was seen into the column
// "Camera" of the display table's file, and leaves all else in it as it stands.
#pragma once

#include <map>
#include <string>

#include "core/records/DISPLAYCAMERADATA.h"
#include "platform/object/component.h"

namespace client {

class VarnelCameraHelper final : public Component {
 public:
  // These act once and clear themselves. All helpers have one clipboard.
  bool Copy = false, Paste = false, Save = false;
  bool Use = true;  // off, the camera goes back
  float Speed = 5, Angle = 45;
  float CameraDistance = -1;  // below 0: the default, once there is one
  Vec3 CameraBias;            // to the camera's right, up, and forward on the ground
  bool UseWorldCoordinate = false;
  std::string TablePath;  // empty: where CsvHelper has it

  void onStarted() override { Save = false; }
  void onUpdate() override;
  static void describe(ClassOf<VarnelCameraHelper>& c);

 private:
  void _Paste();
  void _CheckRefresh();
  void showBias();
  std::string path() const;
  bool _GetCsv();
  void _SaveCsv();
  void _SaveToDisk();

  static inline DISPLAYCAMERADATA s_cmrData;
  DISPLAYCAMERADATA _cmrData;  // its bias is in the world's axes
  Vec3 _rt, _fwd, _lastFwd;    // zero without a camera
  bool _used = false;
  int32_t _lastDisplayID = 0;
  bool _loaded = false;                      // the game has the file's table
  std::map<int32_t, std::string> _settings;  // by display
};

}  // namespace client
