// PhotoBackground: the pictures that a stage may have behind its figures, and the quad that shows one of them. They are
// loaded when they are first used, and held until Release.
#pragma once

#include <deque>
#include <optional>

#include "objects/photo/PhotoStageCsv.h"
#include "render/HeldTexture.h"

namespace platform {
class MeshRenderer;
}

namespace client {

class ScreenQuad;

class PhotoBackground {
 public:
  // The row must outlive it.
  explicit PhotoBackground(const PhotoStageRow& row) : m_row(row), m_textures(row.backgrounds.size()) {}
  ~PhotoBackground() { Release(); }

  // Before which camera it is shown, and in which layer, until Release.
  void ShowTo(SceneObject& camera, int32_t layer);
  void Release();

  // The first at the beginning. With -1 none is in use, and the last picture stays.
  void Use(int32_t index);
  void UseActive();

  // Where it lies on the screen, in place of what the row says; -1, -1, 2, 2 is all of it.
  void SetScreenRectangle(Vec4 rectangle);
  void SetSortingOrder(int32_t order);

 private:
  void BackgroundLoaded(int32_t index);
  bool MakeQuad();
  void Refresh();

  const PhotoStageRow& m_row;
  std::deque<HeldTexture> m_textures;
  int32_t m_uActiveBackground = 0;
  bool m_bAsking = false;  // within a request for a texture
  std::optional<Vec4> m_screenRectangle;
  int32_t m_sortingOrder = 0, m_layer = 0;

  Ref<SceneObject> m_camera;
  Ref<MeshRenderer> m_backgroundNode;
  std::shared_ptr<ScreenQuad> m_quad;
};

}  // namespace client
