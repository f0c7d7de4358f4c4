// CsvListResource: the table pack, the file that holds the game's tables. Used when there are no scripts.
#pragma once

#include "resources/Resource.h"

namespace client {

class CsvListResource final : public Resource {
 public:
  using Resource::Resource;

  bool IsSupportParallel() const override;
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_Loaded; }
  void LoadCustomByParallel() override;
  // Gives the pack to the tables, which read from it when they are needed; with SetForceReload all of them at once.
  bool LoadCustom() override;

 protected:
  void _DestoryRes() override {}
  const std::vector<int32_t>* GetNeedResources() override { return nullptr; }

 private:
  bool m_Loaded = false;
};

}  // namespace client
