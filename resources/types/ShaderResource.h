// ShaderResource: the bundle of all shaders. It goes to ShaderManager, from which everybody gets them.
#pragma once

#include "resources/Resource.h"

namespace client {

class ShaderResource final : public Resource {
 public:
  using Resource::Resource;

  bool IsLoadAssetBundle() const override { return true; }
  // The bundle was handed over, or its shaders were.
  bool IsLoaded() const override;
  void OnIOEnd() override {}  // ShaderManager goes on reading from the bundle

 protected:
  void LoadNativeAsset(Bundle& assetBundle) override;
  void SetGameObject(Object* obj) override;
  bool _LoadByCustom() override;
  void _DestoryRes() override { m_bIsReadyAB = false; }

 private:
  int32_t m_nNumsMaterial = 0;  // the shaders that there were when it had loaded
  bool m_bIsReadyAB = false;
};

}  // namespace client
