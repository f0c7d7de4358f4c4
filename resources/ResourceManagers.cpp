// Which manager keeps which type, and the tables that come with the resource table. Types of other folders are
// registered by their own managers.
#include "core/CsvWrapperManager.h"
#include "core/GlobalConfig.h"
#include "resources/CsvListResource.h"
#include "resources/CustomResource.h"
#include "resources/DynamicResource.h"
#include "resources/ResinfoResource.h"
#include "resources/ResourceRelationshipCsv.h"
#include "resources/ResourceSingleton.h"
#include "resources/VideoResource.h"

namespace client {

void ResourceSingleton::regManagers() {
  CsvWrapperManager* tables = CsvWrapperManager::Inst();
  if (tables && GlobalConfig::s_EngineMode == 0) {
    tables->AddCSVCreate(eAllCSV::eResinfo, "resinfo", AllResinfo_Csv::CreateCSV);
    tables->AddCSVCreate(eAllCSV::eResourceReleaseship, "resourcereleaseship", ResourceRelationshipCsv::CreateCSV);
  }

  if (!GlobalConfig::s_UseLuaScript) RegManager(eResType::eCsvList, std::make_unique<CsvListResourceManager>());
  RegManager(eResType::eResInfo, std::make_unique<ResInfoResourceManager>());
  RegManager(eResType::eDynamic, std::make_unique<DynamicResourceManager>());
  RegManager(eResType::eCustom, std::make_unique<CustomResourceManager>());
  RegManager(eResType::eVideo, std::make_unique<VideoResourceManager>());
}

}  // namespace client
