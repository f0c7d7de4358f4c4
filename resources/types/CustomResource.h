// CustomResource: a file whose bytes whoever asked for it reads itself, by GetStream() in its callback. Afterwards they
// are gone.
#pragma once

#include "platform/base/log.h"
#include "resources/Resource.h"

namespace client {

class CustomResource final : public Resource {
 public:
  using Resource::Resource;

  bool IsSupportParallel() const override { return true; }
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_bIsLoaded || GetStream(); }
  void OnLoaded(int32_t nUseData) override {
    Resource::OnLoaded(nUseData);
    m_bIsLoaded = GetResState() == eResourceState::eLoaded;
  }

 protected:
  bool _LoadByCustom() override { return true; }
  void _DestoryRes() override { logInfo("_DestoryRes "); }

 private:
  bool m_bIsLoaded = false;
};

}  // namespace client
