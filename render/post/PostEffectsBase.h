// PostEffectsBase: base of the scripts that filter the image of the camera beside them, in the order in which they were
// attached. A script names its shaders and draws; what its describe() opens, tables and effects can set by name.
//
//   class Gray final : public PostEffectsBase {
//    public:
//     Gray() : PostEffectsBase({"varnel/imageeffect/screen_gray"}) {}
//    private:
//     void Filter(RenderTexture& source, RenderTexture* destination) override { blit(&source, destination, &material()); }
//   };
#pragma once

#include <string_view>
#include <vector>

#include "core/Platform.h"
#include "platform/gfx/material/material.h"
#include "platform/gfx/render/camera.h"

namespace client {

class PostEffectsBase : public Component, public CameraCallbacks {
 public:
  // The manager's allow switch. A script that can't show is passed by, and costs nothing.
  void SetEnable(bool b) { isEnable = b; }
  bool CanShow() const { return isEnable && isSupported; }
  // The manager has just put it beside a world's camera.
  virtual void OnAttached() {}

  bool filtersImage() const override { return CanShow(); }
  void onBeforeCull(Camera& camera) override;
  void onFilterImage(RenderTexture& source, RenderTexture* destination) final;
  void onEnabled() override;
  void onDisabled() override;
  void onDestroyed() override { RemoveCreatedMaterials(); }
  static void describe(ClassOf<PostEffectsBase>& c);

 protected:
  explicit PostEffectsBase(std::initializer_list<std::string_view> shaders);

  // Draws all of the destination (none: the screen). The materials are there.
  virtual void Filter(RenderTexture& source, RenderTexture* destination) = 0;
  // Its shaders read the camera's depth.
  virtual bool NeedsDepth() const { return false; }
  virtual Shader* FindShader(std::string_view name) { return Shader::find(name); }

  // Makes the materials that are missing. Without one of the shaders the script switches itself off: false.
  bool CheckResources();
  // That of the shader at this place in its list. They last until the script is switched off.
  Material& material(size_t index = 0) const { return *createdMaterials[index]; }
  bool HasMaterials() const { return bool(createdMaterials[0]); }
  void RemoveCreatedMaterials();

  bool isSupported = true;

 private:
  bool CheckSupport() const;

  bool isEnable = true;
  const std::vector<std::string_view> m_shaders;
  std::vector<Ref<Material>> createdMaterials;
};

// A borrowed target without depth, like that image but so many times smaller.
TemporaryTarget temporaryLike(const RenderTexture& image, int smaller = 1);

}  // namespace client
