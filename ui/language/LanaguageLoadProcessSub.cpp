/*
 * Loads a language in two stages: first the list, because it names the dictionary and the fonts,
 * then these side by side. Each load can be finished by its callback, by Start or
 * LoadFontAndTranslate finding it loaded already, or by the polling in IsDone. A stream resource
 * is released once it has been dealt with, and its null pointer then tells the polling that
 * nothing is left to do. A failed list doesn't stop the second stage.
 */
#include "ui/language/LanaguageLoadProcessSub.h"

#include <algorithm>

#include "core/LDebug.h"
#include "core/config/DataConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "objects/tables/FeatureCsv.h"
#include "platform/base/number.h"
#include "platform/base/text.h"
#include "resources/ResourceSingleton.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"

namespace client {
namespace {

constexpr float kConfigShare = 0.1f;
constexpr const char* kConfigFailed = "加载语言配置失败！";

// Gives 0 without the table. Start then has no list to load, and LoadFontAndTranslate refuses an
// id below 1.
int32_t resourceOf(const std::string& feature) {
  const auto table = CsvWrapperManager::Inst()->GetOrCreateCsv<FeatureCsv>(eAllCSV::eFeatureInfo);
  return table ? table->GetFeatureIdByName(feature) : 0;
}

// Lowers only the configured names, so resourceName has to be in lower case already: a configured
// "FontA" matches "fonta".
bool wantsFont(const LanguageConfig& config, const std::string& resourceName) {
  const auto isIt = [&](const std::string& name) { return toLower(name) == resourceName; };
  return std::ranges::any_of(config.newFontResName, isIt) || std::ranges::any_of(config.addFontResName, isIt);
}

// Clears the caller's own pointer, so a second release does nothing. Without a ResourceSingleton
// just the pointer is dropped.
void release(ResourcePtr& res, const OnResourceLoaded& callback) {
  if (!res) return;
  res->SetCacheTime(0);  // after an update it is to be read anew
  if (ResourceSingleton* resources = ResourceSingleton::Inst()) resources->UnLoadResource(res, callback);
  res = nullptr;
}

}  // namespace

LanaguageLoadProcessSub::~LanaguageLoadProcessSub() { releaseStreams(); }

void LanaguageLoadProcessSub::releaseStreams() {
  release(_cfgRes, bind<&LanaguageLoadProcessSub::OnLanConfigLoad>(this));
  release(_translaterRes, bind<&LanaguageLoadProcessSub::OnResLoaded>(this));
}

void LanaguageLoadProcessSub::Start() {
  if (const int32_t id = resourceOf(kConfigFeature))
    _cfgRes = ResourceSingleton::Inst()->LoadResourceByID(id, bind<&LanaguageLoadProcessSub::OnLanConfigLoad>(this), 1);
  // Without a list no callback will come, so the second stage has to be started from here.
  if (!_cfgRes)
    LoadFontAndTranslate();  // views need fonts in any case
  else if (_cfgRes->IsLoaded())
    OnLanConfigLoad(_cfgRes);
}

void LanaguageLoadProcessSub::ReStart() {
  if (_cfgRes || _translaterRes) LDebug::Error("错误，须先卸载cfg资源");
  // Keeps hold of a dictionary that was never read, because releaseStreams clears the member and
  // the id is still needed afterwards.
  const ResourcePtr missing = _translaterRes;
  releaseStreams();
  // The update may have brought the dictionary and the fonts that were missing.
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  if (missing) resources.GetManager(eResType::eCustom)->DropFailed(missing->ResID());
  // Loaded fonts stay. The others are given back and dropped from the list, so that Start can ask
  // for them again.
  std::erase_if(_fonts, [&](const ResourcePtr& font) {
    if (font->IsLoaded()) return false;
    resources.UnLoadResource(font);
    resources.GetManager(eResType::eFont)->DropFailed(font->ResID());
    return true;
  });
  Start();
}

void LanaguageLoadProcessSub::OnLanConfigLoad(const ResourcePtr& res) {
  // Failed loads arrive here too, since IsDone passes on whatever has ended.
  if (!res->IsLoaded() || res->GetResInfo()->m_Type != eResType::eCustom) {
    LDebug::Error(kConfigFailed, res->name() + " resState:" + toText(int32_t(res->GetResState())) + " stream:" +
                                     (res->GetStream() ? toText(res->GetStream()->Length()) + " bytes" : ""));
  } else if (!res->GetStream()) {
    LDebug::Error(kConfigFailed, "流为空");
  } else {
    try {
      // When the list can't be parsed this throws before SetLangList is called, so the former list
      // stays in force.
      LanguageSingleton::Inst()->SetLangList(LanguageConfig::LoadLangCfgFromJson(res->GetStream()->ReadString()));
    } catch (const std::exception& e) {
      LDebug::Error(kConfigFailed, e.what());
    }
  }
  // Clears _cfgRes, which may be the very pointer that res refers to, so res must not be used from
  // here on. It has to come before LoadFontAndTranslate, as that fills _translaterRes, which would
  // be released again.
  releaseStreams();
  LoadFontAndTranslate();
}

void LanaguageLoadProcessSub::LoadFontAndTranslate() {
  ResourceSingleton& resources = *ResourceSingleton::Inst();
  const LanguageConfig* config = LanguageSingleton::Inst()->GetCurLanguageCfg();
  if (!config) LDebug::Error("the language res don't contain :  ", LanguageSingleton::Inst()->GetCurLanguage());

  // Without a config each font row of the range is loaded, with one just those that it names.
  // Under UseDevelop() the loop doesn't run at all.
  for (int32_t id = DataConfig::s_FontStart; id <= DataConfig::s_FontEnd && !GlobalConfig::UseDevelop(); ++id) {
    const ResInfoPtr row = resources.GetResInfo(id);
    if (!row || (config && !wantsFont(*config, row->m_OrgName))) continue;
    const ResourcePtr font = resources.LoadResourceByID(id, {}, 0);
    // After ReStart the fonts held from before come by again; a second entry would count twice in
    // GetPercent.
    if (font && std::ranges::find(_fonts, font) == _fonts.end()) _fonts.push_back(font);
  }
  if (!config) return;

  const int32_t id = resourceOf(config->translationResName);
  if (id < 1) return LDebug::Error("找不到翻译字典资源ID：", config->translationResName);
  _translaterRes = resources.LoadResourceByID(id, bind<&LanaguageLoadProcessSub::OnResLoaded>(this), 0);
  if (_translaterRes && _translaterRes->IsLoaded()) OnResLoaded(_translaterRes);
}

void LanaguageLoadProcessSub::OnResLoaded(const ResourcePtr& res) {
  // The words are read out of the resource's stream, so this comes before the release, which may
  // also clear res itself.
  Localization::Inst().LoadFormResource(*res);
  releaseStreams();
}

bool LanaguageLoadProcessSub::IsDone() {
  // A load that fails calls nobody. A dictionary that is only missing is read when it comes.
  if (_cfgRes && _cfgRes->IsLoadEnd()) OnLanConfigLoad(_cfgRes);
  if (_translaterRes && _translaterRes->IsLoadEnd() && !_translaterRes->IsMissing()) OnResLoaded(_translaterRes);
  // A missing dictionary has ended its load but stays in _translaterRes unread. It doesn't hold up
  // the start-up, and ReStart finds it there.
  return !_cfgRes && (!_translaterRes || _translaterRes->IsLoadEnd()) &&
         std::ranges::all_of(_fonts, &Resource::IsLoadEnd);
}

float LanaguageLoadProcessSub::GetPercent() {
  IsDone();  // takes in what has come
  if (_cfgRes) return kConfigShare * _cfgRes->GetDownLoadProcess();
  const size_t awaited = _fonts.size() + bool(_translaterRes);
  if (awaited == 0) return kConfigShare;
  float sum = _translaterRes ? _translaterRes->GetDownLoadProcess() : 0;
  for (const ResourcePtr& font : _fonts) sum += font->GetDownLoadProcess();
  // With the dictionary at 0.5 and one font at 1 this gives 0.1 + 0.9 * 1.5 / 2 = 0.775. A
  // dictionary that has been read is released and no longer counts among the awaited.
  return kConfigShare + (1 - kConfigShare) * sum / float(awaited);
}

}  // namespace client
