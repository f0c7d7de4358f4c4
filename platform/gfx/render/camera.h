// Camera: draws what its mask selects into the screen or a texture. It looks along its transform's forward axis; in its
// view space that is -z. Cameras draw in ascending depth.
#pragma once

#include <array>
#include <optional>

#include "platform/base/math.h"
#include "platform/gfx/render/blit.h"
#include "platform/object/component.h"

namespace platform {

class Camera;
class Shader;

enum class ClearMode : int32_t { Sky = 1, Color = 2, Depth = 3, Nothing = 4 };

// Callbacks for components beside a camera, in the order in which the components were attached. A component takes part
// by deriving from this as well.
class CameraCallbacks {
 public:
  virtual ~CameraCallbacks() = default;
  virtual void onBeforeCull(Camera&) {}  // may still change mask, target, replacement, clear mode
  virtual void onAfterRender(Camera&) {}
  // Image filters run one after another: read `source`, write `destination` (none: the screen).
  virtual bool filtersImage() const { return false; }
  virtual void onFilterImage(RenderTexture& source, RenderTexture* destination) {}
};

class Camera final : public Component {
 public:
  float depth = 0;
  uint32_t cullingMask = ~0u;  // a bit a layer
  ClearMode clearMode = ClearMode::Sky;
  Color background{0, 0, 0, 0};
  bool orthographic = false;
  float orthographicSize = 5;  // half the height
  float fieldOfView = 60;      // vertical, degrees
  float nearPlane = 0.3f, farPlane = 1000;
  bool orthographicSort = false;
  int depthTextureMode = 0;                    // not 0: opaque depth is readable as _CamDepth
  std::array<float, 32> layerCullDistances{};  // 0: the far plane
  // Stored without effect, but for msaa: smooth edges (samples.h) of a camera that covers its target.
  bool hdr = false, msaa = false, occlusionCulling = false;
  int renderingPath = 0, cameraType = 1, targetDisplay = 0;
  uint32_t eventMask = ~0u;

  // From the target until set.
  float aspect() const;
  void setAspect(float aspect);

  // Share of the target, or pixels; the last one set wins.
  Rect viewport() const;
  void setViewport(const Rect& share);
  Rect pixelRect() const;
  void setPixelRect(const Rect& pixels);
  int pixelWidth() const { return int(pixelRect().width); }
  int pixelHeight() const { return int(pixelRect().height); }

  // None draws to the screen.
  RenderTexture* target() const { return target_.get(); }
  void setTarget(RenderTexture* target);
  // Colour of one texture with the depth of another; none for both goes back to the screen's.
  void setTargetBuffers(RenderTexture* color, RenderTexture* depth);

  Mat4 worldToCamera() const;
  Mat4 cameraToWorld() const;
  Mat4 projection() const;
  void setProjection(const Mat4& matrix);  // stays until reset
  void resetProjection();

  // z is the distance along the view. Screen points are pixels from the bottom left, viewport points 0..1.
  Vec3 worldToScreen(Vec3 world) const;
  Vec3 screenToWorld(Vec3 screen) const;
  Vec3 worldToViewport(Vec3 world) const;
  Vec3 viewportToWorld(Vec3 viewport) const;
  Ray rayThrough(Vec2 screen) const;

  // Objects are drawn with the part of this shader whose tag value equals their own shader's; no equal value, not
  // drawn.
  void setReplacement(Shader* shader, const std::string& tag);
  void resetReplacement() { setReplacement(nullptr, ""); }

  // Draws once now, also while disabled and from inside another camera's image filter (4 levels deep at most).
  void render();
  // All settings, target and replacement included.
  void copyFrom(const Camera& other);

  // First enabled camera tagged "MainCamera", or nullptr.
  static Camera* main();
  static std::vector<Camera*> all();  // enabled ones, in drawing order

  // A picture drawn behind everything, or over it, in this camera's image: movies.
  void setBackdrop(Texture* picture, bool inFront);

  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<Camera>& c);

 private:
  friend class CameraPass;
  const RenderTexture& image() const;  // what is drawn into
  std::optional<float> aspect_;
  std::optional<Rect> pixels_;
  std::optional<Mat4> projection_;
  Rect viewport_{0, 0, 1, 1};
  Ref<RenderTexture> target_, colorBuffer_, depthBuffer_;
  Ref<Shader> replacement_;
  std::string replacementTag_;
  Ref<Texture> backdrop_;
  bool backdropInFront_ = false;
};

}  // namespace platform
