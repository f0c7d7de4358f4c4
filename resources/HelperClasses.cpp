// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "platform/base/bytes.h"
#include "platform/gfx/text/font.h"
#include "resources/Resource.h"
#include "resources/download/DownLoadHelper.h"
#include "resources/download/FileLruDataManager.h"
#include "resources/download/MD5Checker.h"
#include "resources/tables/AllResinfo_Csv.h"
#include "resources/tables/EncryptResInfo.h"
#include "resources/tables/ResInfo.h"
#include "resources/tables/ResType.h"
#include "resources/tables/ResourceRelationshipCsv.h"
#include "resources/types/CustomFontManager.h"
#include "resources/types/DynamicResource.h"
#include "resources/ui/UIInfoCsv.h"

namespace client {

HELPER_FOR_SCRIPTS(AllResinfo_Csv, idx_ResID, idx_ExtString, CheckIdInCorrectRange)

MANAGER_FOR_SCRIPTS(CustomFontManager, GetFontByFontName, GetDefault, GetFontByResName, GetResourceIDByFontName,
                    CheckFontConfig, UnloadFontByFontName)

HELPER_FOR_SCRIPTS(DownLoadHelper, s_arrBackupPrefixUrl)

HELPER_FOR_SCRIPTS(DynamicResource, FLAG_DYNAMIC_LOCAL, FLAG_DYNAMIC_HTTP)

DESCRIBE(EncryptResInfo) {
  using M = client::EncryptResInfo;
  c.name("EncryptResInfo");
  FOR_SCRIPTS(GetEncodeStr, PxFacadeEncodeStr, PxEncodeStr, PxGetPackOffect, PxGetEncodeStr, PxGetByteIndex,
              GetRootDirIdx, GetRpName);
  c.fn("GetEncodeUrl", static_cast<std::string (*)(std::string_view)>(&M::GetEncodeUrl));
}

HELPER_FOR_SCRIPTS(FileLruDataManager, MAX_COUNT, MAX_SAVE_INTERVAL_SECOND)

HELPER_FOR_SCRIPTS(MD5Checker, CountMD5ByFile, CountMD5ByByteArray)

HELPER_FOR_SCRIPTS(ResHttpLoadStateType, TypeToString)

HELPER_FOR_SCRIPTS(ResInfo, s_writablePath, s_readonlyPath)

HELPER_FOR_SCRIPTS(Resource, s_FilePath, s_uTotalNums, s_uTotalSize, s_nLockedResTotolSize, s_fDelayUnloadAB)

HELPER_FOR_SCRIPTS(RESOURCERELATIONSHIP, s_colCount, CheckID)

HELPER_FOR_SCRIPTS(ResourceRelationshipCsv, idx_ID, idx_MeshesID, idx_JointsID, idx_MaterialsID, idx_TexturesID,
                   idx_MeshesName, idx_JointsName, idx_MaterialsName, idx_TexturesName, idx_SoundsID, idx_SoundsName,
                   idx_CombineDatasID, idx_CombineDatasName, idx_AtlasID, idx_AtlasName, idx_PrefabsID, idx_PrefabsName)

HELPER_FOR_SCRIPTS(ResType, ResExt, ResExtEnc, IntToResType, String2Type, Type2String, Type2ExtString)

HELPER_FOR_SCRIPTS(UIInfoCsv, idx_uiName, idx_uiResId)

void registerResourceHelpers() {
  registerStandIns<AllResinfo_Csv, CustomFontManager, DownLoadHelper, DynamicResource, EncryptResInfo,
                   FileLruDataManager, MD5Checker, ResHttpLoadStateType, ResInfo, Resource, RESOURCERELATIONSHIP,
                   ResourceRelationshipCsv, ResType, UIInfoCsv>();
}

}  // namespace client
