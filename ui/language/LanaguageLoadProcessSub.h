// LanaguageLoadProcessSub: the step of the start-up that makes the current language usable. It loads the list of
// languages, then the fonts and the dictionary of this one. What can't be had is logged, and the step ends all the
// same.
#pragma once

#include <vector>

#include "resources/LoadProcess.h"

namespace client {

class LanaguageLoadProcessSub : public LoadProcessSub {
 public:
  // The feature name of the resource with the list: one string, as LanguageConfig::LoadLangCfgFromJson reads it.
  static constexpr const char* kConfigFeature = "custom_1";

  ~LanaguageLoadProcessSub() override;

  void Start() override;
  void ReStart() override;
  bool IsDone() override;
  // A tenth for the list, the rest for the others in equal shares.
  float GetPercent() override;

 private:
  void OnLanConfigLoad(const ResourcePtr& res);
  void LoadFontAndTranslate();
  void OnResLoaded(const ResourcePtr& res);
  void releaseStreams();

  // Streams are held until they are read, fonts for good.
  ResourcePtr _cfgRes, _translaterRes;
  std::vector<ResourcePtr> _fonts;
};

}  // namespace client
