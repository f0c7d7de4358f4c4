// TextureResource: a texture that all its holders share. Until its file can be had it shows what the "pink" one does,
// and then its own picture, also to those who hold it already.
#pragma once

#include "resources/loaders/TextureLoader.h"
#include "resources/types/LoadedResource.h"

namespace client {

class TextureResource : public Resource {
 public:
  using Resource::Resource;

  bool IsLoadAssetBundle() const override { return true; }
  bool IsLoaded() const override { return m_tex2 != nullptr; }
  void UseError() override;
  bool IsStandIn() const override { return m_bStandIn; }

 protected:
  // The first texture of its bundle.
  void SetGameObject(Object* obj) override;
  bool _LoadByCustom() override { return IsLoaded(); }
  void _DestoryRes() override;
  Value InstantiateGameObject(int32_t layer) override;
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

 private:
  void use(Texture2D& texture);

  Ref<Texture2D> m_tex2;
  bool m_bStandIn = false;
};

// The same as platforms with raw files have it.
class RawTextureResource final : public LoadedResource<TextureLoader> {
 public:
  using LoadedResource::LoadedResource;
  bool Compress() const override { return false; }
  bool IsSupportParallel() const override { return true; }

 protected:
  std::unique_ptr<TextureLoader> MakeLoader() override {
    return std::make_unique<TextureLoader>(GetOrgName(), GetStream(), ResID());
  }
  std::string EmptyText() const override { return "纹理资源数据空，请检查资源"; }
};

// One of the interface. Its bundle stays open.
class UITextureResource final : public TextureResource {
 public:
  using TextureResource::TextureResource;
  void OnIOEnd() override {}
};

}  // namespace client
