// CutSceneViewer: an overlay for those who write cuts. It shows one at any time, with buttons that step through it:
// what its roles do and wear, and its views. The camera and the roles stand where their keys begin.
//
//   CutSceneViewer::Open("gate_meet");
//   CutSceneViewer::Seek(2);
//   CutSceneViewer::Close();                 // the game is as it was; a cut that begins does the same
//
// Scripts reach these by reflection.
#pragma once

#include "cutscenes/GameStateBackup.h"
#include "cutscenes/preview/CutScenePreview.h"
#include "platform/object/component.h"

namespace client {

class CutSceneViewer final : public Component {
 public:
  // In place of the one that is open. False, with an error, for an unknown name and while a cut plays.
  static bool Open(const std::string& cutName);
  static void Seek(float seconds);
  static void Close();
  // None until its file has loaded.
  static CutScenePreview* Preview() { return s_open ? s_open->m_preview.get() : nullptr; }

  void onUpdate() override;
  void onGui() override;
  void onDestroyed() override;
  static void describe(ClassOf<CutSceneViewer>& c);

 private:
  void begin();
  void placeItems() const;

  static inline Ref<CutSceneViewer> s_open;
  ResourcePtr m_file;
  std::unique_ptr<CutScenePreview> m_preview;
  float m_time = 0;
  std::optional<GameStateBackup> m_game;
  std::vector<std::pair<Ref<Camera>, float>> m_cameras;  // with their depths
};

}  // namespace client
