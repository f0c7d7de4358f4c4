// FontConfigResource: which characters a font prepares at start. Holders get a std::shared_ptr<FontConfigs>.
#pragma once

#include "resources/Resource.h"
#include "resources/loaders/FontLoaders.h"

namespace client {

using FontConfigs = std::vector<FontConfigData>;

// Parses the stream once into a shared list; every holder gets the same list and not a copy.
class FontConfigResource final : public Resource {
 public:
  using Resource::Resource;
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_vConfig != nullptr; }

 protected:
  bool _LoadByCustom() override {
    // A missing or empty stream counts as a failed load, before any parser is made.
    if (!GetStream() || GetStream()->Length() == 0) return false;
    FontConfigLoader loader(GetOrgName(), GetStream());
    loader.ProceedParsing(0, 0);
    m_vConfig = std::make_shared<FontConfigs>(loader.GetConfigDatas());
    return loader.IsVaild();
  }
  // Drops only this reference; holders keep their list alive.
  void _DestoryRes() override { m_vConfig = nullptr; }
  Value InstantiateGameObject(int32_t layer) override {
    // Called for what the base class does; its result is dropped.
    Resource::InstantiateGameObject(layer);
    return m_vConfig;
  }
  // The list is no scene object, so there is nothing to combine or take apart.
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

 private:
  std::shared_ptr<FontConfigs> m_vConfig;
};

}  // namespace client
