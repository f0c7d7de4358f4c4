// The post effects that bend the image by a map of directions, in which grey bends nothing.
#pragma once

#include <optional>

#include "components/KerrowBehaviour.h"
#include "render/post/PostEffectsBase.h"

namespace client {

// Base of those that bend all of the image by one map.
class MapDistortion : public PostEffectsBase {
 public:
  float Power = 0.0015f, Offset = -1;
  Ref<Texture> distortionMap;

  static void describe(ClassOf<MapDistortion>& c);

 protected:
  using PostEffectsBase::PostEffectsBase;
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// The map is what lies on the layer "Posteffect", as an orthographic camera of its own sees it.
class Distortion final : public MapDistortion {
 public:
  Distortion() : MapDistortion({"varnel/imageeffect/distortion"}) {}
  void OnAttached() override;
  void onLate() override;
  void onDestroyed() override;
  static void describe(ClassOf<Distortion>& c);

 private:
  Ref<Camera> m_mapCamera;
};

// Has the camera beside it draw into a texture as large as the screen.
class CameraPerRender final : public KerrowBehaviour {
 public:
  Ref<RenderTexture> target;

  // Makes the texture anew when the screen has another size.
  void FitScreen();
  void onEnabled() override { FitScreen(); }
  void onDisabled() override { destroyNow(target); }
  static void describe(ClassOf<CameraPerRender>& c);
};

// The map is a texture that is handed to it.
class SceneDistortion final : public MapDistortion {
 public:
  float Scale = 1;  // zooms the map about its middle; only 0.1 to 5 counts

  SceneDistortion() : MapDistortion({"varnel/screen/scene_distortion"}) {}
  static void describe(ClassOf<SceneDistortion>& c);

 private:
  Shader* FindShader(std::string_view name) override;
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// Keeps what the camera beside it has seen, and how far away; nothing of it reaches the screen.
class DepthDistortEffectCamera final : public PostEffectsBase {
 public:
  Ref<Camera> follows;  // whose view it takes
  // None before the first picture.
  std::optional<TemporaryTarget> texMain, depthTexMain;

  DepthDistortEffectCamera() : PostEffectsBase({"varnel/imageeffect/render_depth"}) {}
  void onBeforeCull(Camera& camera) override;
  void onDisabled() override;
  static void describe(ClassOf<DepthDistortEffectCamera>& c);

 private:
  bool NeedsDepth() const override { return true; }
  void Filter(RenderTexture& source, RenderTexture* destination) override;
};

// The map is what lies in the pre-camera world, where the scene doesn't hide it. It runs also when it is forbidden.
class DepthDistortionEffect final : public PostEffectsBase {
 public:
  float strength = 0.0015f, offset = 1;
  Ref<Texture> distortionMap;                   // effects may hand one over; it is not used
  std::vector<Ref<SceneObject>> m_distortMask;  // put on the layer "Posteffect" with each picture

  DepthDistortionEffect()
      : PostEffectsBase({"varnel/imageeffect/depth_distortion", "varnel/imageeffect/render_depth"}) {}
  // Makes the pre-camera, unless it is there. It comes and goes with the script.
  void SetOrCheckNewCam();
  bool filtersImage() const override { return isSupported; }
  void onEnabled() override;
  void onDisabled() override;
  static void describe(ClassOf<DepthDistortionEffect>& c);

 private:
  bool NeedsDepth() const override { return true; }
  void Filter(RenderTexture& source, RenderTexture* destination) override;

  Ref<SceneObject> newObj;
  Ref<DepthDistortEffectCamera> depthDistortEffectCamera;
};

}  // namespace client
