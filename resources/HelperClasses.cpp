// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "core/streams/FileHelper.h"
#include "platform/base/bytes.h"
#include "platform/gfx/text/font.h"
#include "resources/Resource.h"
#include "resources/download/DiskChecker.h"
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

// CustomFontManager has an instance, reached through Inst(), and goes by the macro for managers.
// The names listed are those that scripts can use, so taking one out breaks the scripts that call
// it.
MANAGER_FOR_SCRIPTS(CustomFontManager, GetFontByFontName, GetDefault, GetFontByResName, GetResourceIDByFontName,
                    CheckFontConfig, UnloadFontByFontName)

HELPER_FOR_SCRIPTS(DiskChecker, CheckCreateDir)

HELPER_FOR_SCRIPTS(DownLoadHelper, s_arrBackupPrefixUrl)

DESCRIBE(EncryptResInfo) {
  using M = client::EncryptResInfo;
  c.name("EncryptResInfo");
  FOR_SCRIPTS(GetEncodeStr, PxFacadeEncodeStr, PxEncodeStr, PxGetPackOffect, PxGetEncodeStr, PxGetByteIndex,
              GetRootDirIdx, GetRpName);
  // The cast picks the overload that takes a string_view. The bare address of an overloaded
  // function doesn't say which one is meant, so this entry is written out instead of standing in
  // the list above.
  c.fn("GetEncodeUrl", static_cast<std::string (*)(std::string_view)>(&M::GetEncodeUrl));
}

HELPER_FOR_SCRIPTS(FileLruDataManager, MAX_COUNT, MAX_SAVE_INTERVAL_SECOND)

HELPER_FOR_SCRIPTS(MD5Checker, CountMD5ByFile, CountMD5ByByteArray)

HELPER_FOR_SCRIPTS(ResHttpLoadStateType, TypeToString)

HELPER_FOR_SCRIPTS(ResType, ResExt, ResExtEnc, IntToResType, String2Type, Type2String, Type2ExtString)

void registerResourceHelpers() {
  // Repeats the types described above, one for one. A new helper needs both its description and a
  // place in this list.
  registerStandIns<CustomFontManager, DiskChecker, DownLoadHelper, EncryptResInfo, FileLruDataManager, MD5Checker,
                   ResHttpLoadStateType, ResType>();
}

}  // namespace client
