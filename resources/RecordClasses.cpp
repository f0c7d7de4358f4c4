// What scripts see of the records and objects of this folder that they are given.
#include "core/Records.h"
#include "resources/Resource.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/tables/AnimationCsv.h"
#include "resources/tables/ResInfo.h"
#include "resources/tables/ResourceRelationshipCsv.h"
#include "resources/types/CsvListResource.h"
#include "resources/types/CustomResource.h"
#include "resources/types/DynamicResource.h"
#include "resources/types/FontData.h"
#include "resources/types/FontResource.h"
#include "resources/types/ResinfoResource.h"
#include "resources/types/ShaderResource.h"
#include "resources/types/TextureResource.h"
#include "resources/types/TokenResources.h"
#include "resources/types/VideoResource.h"
#include "resources/ui/UIDataResource.h"
#include "resources/ui/UIInfoCsv.h"

namespace client {

// Opens the fields and methods of a table row to scripts. GetWritablePathWithMaxVersion stands
// apart from the list because it runs on a copy made for that call: whatever it changes in its row
// goes away with the copy, and the script gets just the result. The plus sign turns the lambda
// into a plain function pointer.
DESCRIBE_RECORD(ResInfo, LeakTracker) {
  c.name("ResInfo");
  FOR_SCRIPTS(s_writablePath, s_readonlyPath, ReCreateFullPath, AppendVersionStrToUrl, GetChangedShortPath,
              GetDefaultPrefixUrl, GetFullPath, GetRealShortPath, GetResFilePath, GetShortPath, GetShortPathWithoutExt,
              GetWritablePath, ToString, m_CheckCache, m_DownLoadWeigth, m_ExtString, m_MD5, m_OrgName, m_ResExr,
              m_ResExrobj, m_ResID, m_Size, m_Type, m_Url, m_Version, m_bFromServer, m_bIsFirstRes)
  // A script's question must not send the loader to a file that was never fetched.
  c.msg(
      "GetWritablePathWithMaxVersion",
      +[](ResInfo& row, int32_t maxVersion) { return ResInfo(row).GetWritablePathWithMaxVersion(maxVersion); });
}

// Gives scripts mostly questions to ask of a resource. The calls that a ResourceSource makes while
// loading, such as SetStream, SetAB and OnLoadFailed, are not in the list, and GetRef is there
// without SubRef. GetDownLoadWeigth reads the weight from the resource's row and answers 0 for a
// resource that has none, so a script needn't check for the row first.
DESCRIBE_RECORD(Resource, LeakTracker) {
  c.name("Resource");
  FOR_SCRIPTS(s_FilePath, s_uTotalNums, s_uTotalSize, s_nLockedResTotolSize, s_fDelayUnloadAB, Compress, GetCacheTime,
              GetDownLoadProcess, GetFullUrl, GetNeedResource, GetOrgName, GetResInfo, GetResState,
              HasNeedResourceLoaded, IsDestroyed, IsDynamicRes, IsLoadAssetBundle, IsLoadBytes, IsLoaded,
              IsLockResource, IsNeedComBine, GetMapGame2Resource, GetRef, IsNeedIOEnd, IsNeedLoadAB,
              IsNeedOtherResourceLoaded, IsSupportParallel, IsSupportTimeOutLoad, ResID, SetCacheTime, SetLockResource,
              ToString, UseError, UseHttp)
  c.msg(
      "GetDownLoadWeigth",
      +[](Resource& resource) { return resource.GetResInfo() ? resource.GetResInfo()->m_DownLoadWeigth : 0; });
  // Only false has an effect: it sets the cache time to 0. After SetCacheTime(30), a call with
  // true leaves 30 and a call with false leaves 0, and a later true doesn't bring the 30 back. The
  // answer is true in both cases, so it tells a script nothing about what changed.
  c.msg(
      "SetNeedUnloadTrue", +[](Resource& resource, bool bNeedUnLoadTrue) {
        if (!bNeedUnLoadTrue) resource.SetCacheTime(0);
        return true;
      });
}

// From here on the plain form describes a record by itself, and the form ending in _OF also names
// its base. Where no names follow the base, as with TextureResource, the type adds none of its own
// but can still be told apart by its class.
RECORD_FOR_SCRIPTS(ANIMATIONDATA, bLoop, strName, uAnimID)

RECORD_FOR_SCRIPTS(UIINFO_STRUCT, iResId, strUIName)

RECORD_FOR_SCRIPTS(RESOURCERELATIONSHIP, s_colCount, CheckID, GetIdColData, GetNameColData, ResRelations, m_perfResId,
                   s_col)

RECORD_FOR_SCRIPTS_OF(AllResinfo_Csv, CsvWrapper, idx_ResID, idx_ExtString, CreateCSV, GenResID, EditorGenResID,
                      CheckIdInCorrectRange, GetIdByName, GetNameById, GetResInfo, GetResInfoByName)

RECORD_FOR_SCRIPTS_OF(ResourceRelationshipCsv, CsvWrapper, idx_ID, idx_MeshesID, idx_JointsID, idx_MaterialsID,
                      idx_TexturesID, idx_MeshesName, idx_JointsName, idx_MaterialsName, idx_TexturesName, idx_SoundsID,
                      idx_SoundsName, idx_CombineDatasID, idx_CombineDatasName, idx_AtlasID, idx_AtlasName,
                      idx_PrefabsID, idx_PrefabsName, CreateCSV, GetNeedResource, GetRelationship)

RECORD_FOR_SCRIPTS_OF(UIInfoCsv, CsvWrapper, idx_uiName, idx_uiResId, GetUICSV, CreateCSV, RemoveUICSV)

RECORD_FOR_SCRIPTS_OF(TextureResource, Resource)

RECORD_FOR_SCRIPTS_OF(MaterialResource, Resource)

RECORD_FOR_SCRIPTS_OF(ShaderResource, Resource)

RECORD_FOR_SCRIPTS_OF(FontResource, Resource, FontSize)

RECORD_FOR_SCRIPTS_OF(UIDataResource, Resource, UIDataLoadProgress)

RECORD_FOR_SCRIPTS_OF(CsvListResource, Resource)

RECORD_FOR_SCRIPTS_OF(ResinfoResource, Resource, GetCsv, GetCsvByName, GetResInfoByID)

RECORD_FOR_SCRIPTS_OF(DynamicResource, Resource, FLAG_DYNAMIC_LOCAL, FLAG_DYNAMIC_HTTP, IsPopStream, m_strMD5)

RECORD_FOR_SCRIPTS_OF(CustomResource, Resource)

RECORD_FOR_SCRIPTS_OF(VideoResource, Resource)

RECORD_FOR_SCRIPTS_OF(UITextureResource, TextureResource)

RECORD_FOR_SCRIPTS_OF(FontData, LeakTracker, CheckFont, CheckName, CheckSize, fontName, fontNames, fontSize, tex,
                      texName, vInfo, vName)

RECORD_FOR_SCRIPTS(FontConfigData, chars, fontName, fontNames, fontSize)

void registerResourceRecords() {
  // Holds each type described above once; a new record needs its description and a place here.
  // Bases from this folder stand before the types built on them: Resource before TextureResource,
  // and that before UITextureResource. The other bases, LeakTracker and CsvWrapper, are not
  // registered by this call.
  registerRecords<ResInfo, Resource, ANIMATIONDATA, UIINFO_STRUCT, RESOURCERELATIONSHIP, AllResinfo_Csv,
                  ResourceRelationshipCsv, UIInfoCsv, TextureResource, MaterialResource, ShaderResource, FontResource,
                  UIDataResource, CsvListResource, ResinfoResource, DynamicResource, CustomResource, VideoResource,
                  UITextureResource, FontData, FontConfigData>();
}

}  // namespace client
