// TextureManager: the textures that the engine layer makes itself, so that each ends once and none is forgotten: those
// of resources by number, render textures by name, and borrowed targets. What is left at exit is a warning each.
//
// Main thread only.
#pragma once

#include <string>
#include <string_view>

#include "core/containers/BetterList.h"
#include "core/frame/Singleton.h"
#include "platform/base/ordered_map.h"
#include "platform/gfx/texture/render_texture.h"

namespace client {

class TextureManager : public SingletonOf<TextureManager> {
 public:
  TextureManager()
      : SingletonOf(false, eSingletonInitDeclare::eTextureSingleton, eSingletonDeclare::eTextureSingleton) {}

  // What distorts the picture behind objects; the resource system puts them here and takes them away.
  Ref<Texture> NormalDistortionTexture, AlphaDistortionTexture;

  // Takes the texture of a resource, in place of another one. What is no texture is remembered as none, and gives none.
  Texture* CreateEngineTexture(Object* data, int32_t uRenID, std::string_view name);
  // Destroys it now; in development mode, where it may be a source asset, it only forgets it. 0 does nothing.
  void RemoveInnerTexture(int32_t texid);

  // A render texture with depth. Throws Error when there is one of this name. The other numbers have no effect.
  RenderTexture* CreateRenderTexture(int32_t w, int32_t h, int32_t nNeedDepth, int32_t nFillScreen, int32_t nFillScale,
                                     const std::string& name);
  // Unless there is one of that name.
  void Rename(RenderTexture& texture, const std::string& name);
  // Destroys it now.
  void RemoveInnerTexture(std::string_view texname);
  void RemoveInnerTexture(const Texture* tex);

  // Borrows a target for any time.
  RenderTexture* CreateTempRenderTexture(int32_t w, int32_t h, int32_t d, TargetFormat format = TargetFormat::Default);
  // One that isn't borrowed here is left alone.
  void ReleaseTempRenderTexture(RenderTexture* tex);

  int32_t NormalTexCount() const { return int32_t(m_mapNormalTex.size()); }
  int32_t RenderTexCount() const { return int32_t(m_mapRenderTex.size()); }

  void InitSingleton() override {}
  void UnInitSingleton() override;
  // Gives back all borrowed targets.
  void UpdateForDestroy(float fTime, float fDTime) override;

 private:
  OrderedMap<int32_t, Ref<Texture>> m_mapNormalTex;
  OrderedMap<std::string, Ref<RenderTexture>> m_mapRenderTex;
  BetterList<Ref<RenderTexture>> m_listTempRenderTex;
};

// Filter and wrap modes as texture files number them.
struct FilterModeFunc {
  static FilterMode IntToType(int32_t value) { return value == 0 ? FilterMode::Point : FilterMode::Bilinear; }
};
struct TextureWrapModeFunc {
  static TextureWrap IntToType(int32_t value) { return value == 0 ? TextureWrap::Repeat : TextureWrap::Clamp; }
  static std::string_view GetTexProgramString(int32_t value) { return value == 0 ? "repeat" : "clamp"; }
};

}  // namespace client
