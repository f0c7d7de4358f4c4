// Which manager keeps which type, and the tables that come with the resource table. Types of other folders are
// registered by their own managers.
#include "core/config/Enumerations.h"
#include "core/config/GlobalConfig.h"
#include "core/tables/CsvWrapperManager.h"
#include "resources/ResourceSingleton.h"
#include "resources/tables/AnimationCsv.h"
#include "resources/tables/ResourceRelationshipCsv.h"
#include "resources/types/AnimationResource.h"
#include "resources/types/CsvListResource.h"
#include "resources/types/CustomResource.h"
#include "resources/types/DynamicResource.h"
#include "resources/types/FontResource.h"
#include "resources/types/MergerResource.h"
#include "resources/types/ResinfoResource.h"
#include "resources/types/ShaderResource.h"
#include "resources/types/TextureResource.h"
#include "resources/types/TokenResources.h"
#include "resources/types/VideoResource.h"
#include "resources/ui/UIDataResource.h"

namespace client {

// Fills the manager table that ResourceSingleton uses to turn the type in a resource's row into
// the manager that loads it. InitSingleton runs this right after ResType::Init. The creators of
// three tables go to CsvWrapperManager first, then the types are registered with a class or a
// finished manager. RegManager refuses a type that is already taken, so where a type has two
// possible classes just one branch may register it. The GlobalConfig switches are read at this
// moment, so they must be set before.
void ResourceSingleton::regManagers() {
  CsvWrapperManager* tables = CsvWrapperManager::Inst();
  if (tables && GlobalConfig::s_EngineMode == 0) {
    tables->AddCSVCreate(eAllCSV::eResinfo, "resinfo", AllResinfo_Csv::CreateCSV);
    tables->AddCSVCreate(eAllCSV::eResourceReleaseship, "resourcereleaseship", ResourceRelationshipCsv::CreateCSV);
    tables->AddCSVCreate(eAllCSV::eAnimation, "animation", AnimationCsv::CreateCSV);
  }

  // Type, its word in the resource table, and for how many seconds unused ones are kept.
  constexpr float kKeep = ResourceManager::kKeep;
  // One value serves both texture types on either branch: 60 seconds with caching, 0 without.
  const float textureTime = GlobalConfig::s_CacheTexture ? 60 : 0;
  // With Lua scripts the type gets no manager here.
  if (!GlobalConfig::s_UseLuaScript) RegManager<CsvListResource>(eResType::eCsvList, "csvlist", kKeep);
  if (PlatformDefine::UsesRawFiles()) {
    RegManager<RawTextureResource>(eResType::eTex, "tex", textureTime);
    RegManager<RawTextureResource>(eResType::eUITex, "uitex", textureTime);
  } else {
    RegManager<TextureResource>(eResType::eTex, "tex", textureTime);
    RegManager<UITextureResource>(eResType::eUITex, "uitex", textureTime);
  }
  RegManager<AnimationResource>(eResType::eAnim, "anim", GlobalConfig::s_CacheAnimation ? 30 : 0);
  RegManager<ShaderResource>(eResType::eShader, "shader", kKeep);
  RegManager<MeshResource>(eResType::eMesh, "nfm", 30);
  RegManager<JointResource>(eResType::eBone, "bone", 30);
  RegManager<MaterialResource>(eResType::eMaterial, "material", GlobalConfig::s_CacheMaterial ? 30 : 0);
  RegManager<MergerResource>(eResType::eMerger, "merge", GlobalConfig::s_CacheMerger ? 60 : 0);
  RegManager<UIDataResource>(eResType::eUIData, "uidata", 10);
  RegManager<CustomResource>(eResType::eCustom, "custom", 0);
  RegManager<VideoResource>(eResType::eVideo, "video", 5);
  // These three have manager classes of their own. RegManager keeps the eResInfo one in
  // m_resinfoMgr, without which LoadResourceByID gives null, and freeDynamicId casts the eDynamic
  // one to DynamicResourceManager.
  RegManager(eResType::eFont, std::make_unique<FontResourceManager>());
  RegManager(eResType::eResInfo, std::make_unique<ResInfoResourceManager>());
  RegManager(eResType::eDynamic, std::make_unique<DynamicResourceManager>());
}

}  // namespace client
