// The words and numbers that the game and its scripts share with the publisher's SDK.
#pragma once

#include <cstdint>
#include <string_view>

#include "core/Platform.h"

namespace client {

// clang-format off

struct SyloxConstKey {
  // Of the SDK's configuration.
  static constexpr std::string_view kCLIENT_ID = "CLIENT_ID";
  // The constants of this group hold the names of settings, not what they are set to: this one is
  // just the word CLIENT_SECRET.
  static constexpr std::string_view kCLIENT_SECRET = "CLIENT_SECRET";
  static constexpr std::string_view kSERVICE_CODE = "SERVICE_CODE";
  static constexpr std::string_view kSERVER_MODE = "SERVER_MODE";
  static constexpr std::string_view kKESTRA_SSO_USE = "KESTRA_SSO_USE";
  static constexpr std::string_view kKESTRA_THIRDPARTY = "KESTRA_THIRDPARTY";
  static constexpr std::string_view kSYLOX_REGION = "SYLOX_REGION";
  static constexpr std::string_view kMAINTENANCE_WEBVIEW_OPEN = "MAINTENANCE_WEBVIEW_OPEN";
  static constexpr std::string_view kWEBVIEW_ORIENTATION = "WEBVIEW_ORIENTATION";
  static constexpr std::string_view kDEFAULT_CUSTOM_PUSH_LAYOUT = "DEFAULT_CUSTOM_PUSH_LAYOUT";
  static constexpr std::string_view kAPP_VERSION = "APP_VERSION";
  static constexpr std::string_view kPUSH_SENDER_ID = "PUSH_SENDER_ID";
  static constexpr std::string_view kNAVER_CLIENT_ID = "NAVER_CLIENT_ID";
  static constexpr std::string_view kNAVER_CLIENT_SECRET = "NAVER_CLIENT_SECRET";
  static constexpr std::string_view kNAVER_CLIENT_NAME = "NAVER_CLIENT_NAME";
  static constexpr std::string_view kNAVER_CLIENT_CALLBACK_URL = "NAVER_CLIENT_CALLBACK_URL";
  static constexpr std::string_view kKESTRA_CLIENT_ID = "KESTRA_CLIENT_ID";
  static constexpr std::string_view kKESTRA_CLIENT_SECRET = "KESTRA_CLIENT_SECRET";
  static constexpr std::string_view kKESTRA_CLIENT_CALLBACK_URL = "KESTRA_CLIENT_CALLBACK_URL";
  static constexpr std::string_view kKESTRA_GLOBAL_CLIENT_ID = "KESTRA_GLOBAL_CLIENT_ID";
  static constexpr std::string_view kKESTRA_GLOBAL_CLIENT_SECRET = "KESTRA_GLOBAL_CLIENT_SECRET";
  static constexpr std::string_view kKESTRA_GLOBAL_CLIENT_CALLBACK_URL = "KESTRA_GLOBAL_CLIENT_CALLBACK_URL";
  static constexpr std::string_view kKESTRA_CBT_CLIENT_ID = "KESTRA_CBT_CLIENT_ID";
  static constexpr std::string_view kKESTRA_CBT_CLIENT_SECRET = "KESTRA_CBT_CLIENT_SECRET";
  static constexpr std::string_view kKESTRA_CBT_CLIENT_CALLBACK_URL = "KESTRA_CBT_CLIENT_CALLBACK_URL";
  static constexpr std::string_view kGOOGLE_CLINET_ID = "GOOGLE_CLIENT_ID";
  static constexpr std::string_view kTSTORE_APP_ID = "TSTORE_APP_ID";

  // Who a player logs in with.
  static constexpr std::string_view kLOGIN_KESTRA = "KESTRA";
  // The order of these words doesn't matter, for the table in SyloxConst.cpp alone decides their
  // numbers. ParseLoginProviderType compares whole texts, case included, so "naver" gives NONE.
  static constexpr std::string_view kLOGIN_NAVER = "NAVER";
  static constexpr std::string_view kLOGIN_GOOGLE = "GOOGLE";
  static constexpr std::string_view kLOGIN_FACEBOOK = "FACEBOOK";
  // The word is shorter than the member it leads to: "KAKAO" is parsed to
  // LoginProviderType::KAKAOTALK, but "KAKAOTALK" to NONE.
  static constexpr std::string_view kLOGIN_KAKAO = "KAKAO";
  static constexpr std::string_view kLOGIN_TWITTER = "TWITTER";
  // This word, "KESTRA_CBT" and "KESTRA_JP" begin with another provider's whole word, "KESTRA".
  // They can be told apart only by comparing the full text, not its beginning.
  static constexpr std::string_view kLOGIN_KESTRA_GLOBAL = "KESTRA_GLOBAL";
  static constexpr std::string_view kLOGIN_KESTRA_CBT = "KESTRA_CBT";
  // The text lacks the KESTRA of the constant's name; it is parsed to LoginProviderType::GUEST,
  // number 7.
  static constexpr std::string_view kLOGIN_KESTRA_GUEST = "GUEST";
  // One word without an underscore, unlike the member APPLE_GAMECENTER. The member's spelling
  // would be parsed to NONE.
  static constexpr std::string_view kLOGIN_APPLE_GAMECENTER = "APPLEGAMECENTER";
  static constexpr std::string_view kLOGIN_GOOGLE_PLAY_GAME_SERVICES = "GOOGLE_PLAY_GAME_SERVICES";
  static constexpr std::string_view kLOGIN_LINE = "LINE";
  static constexpr std::string_view kLOGIN_KESTRA_JP = "KESTRA_JP";
  static constexpr std::string_view kLOGIN_NINTENDO_DEV = "NINTENDO_DEV";
  static constexpr std::string_view kLOGIN_NINTENDO = "NINTENDO";
  static constexpr std::string_view kLOGIN_APPLE = "APPLE";

  // Shops.
  static constexpr std::string_view kSTORETYPE_GOOGLEPLAY = "playstore";
  // ToStoreTypeName takes its answers from this group. SyloxConstValue holds the same four texts
  // under the same names, so a change to one must be made in the other as well.
  static constexpr std::string_view kSTORETYPE_TSTORE = "tstore";
  static constexpr std::string_view kSTORETYPE_ONESTORE = "onestore";
  static constexpr std::string_view kSTORETYPE_APPSTORE = "appstore";

  static constexpr std::string_view kSTORE_TYPE = "STORE_TYPE";
  static constexpr std::string_view kServicePolicy = "servicePolicy";
  static constexpr std::string_view kPrivacyPolicy = "privacyPolicy";
};

// Words and codes that stand as values, beside the names in SyloxConstKey. Both structs have
// members called kSTORETYPE_..., so code must say which of the two it means; for now the texts are
// equal.
struct SyloxConstValue {
  static constexpr std::string_view kSERVERMODE_ALPHA = "SERVER_ALPHA";
  static constexpr std::string_view kSERVERMODE_LIVE = "SERVER_LIVE";
  static constexpr std::string_view kWEBVIEW_ORIENTATION_ALL = "WEBVIEW_ORIENTATION_ALL";
  static constexpr std::string_view kWEBVIEW_ORIENTATION_PORTRAIT = "WEBVIEW_ORIENTATION_PORTRAIT";
  static constexpr std::string_view kWEBVIEW_ORIENTATION_LANDSCAPE = "WEBVIEW_ORIENTATION_LANDSCAPE";
  // These four repeat the shop words of SyloxConstKey; ToStoreTypeName doesn't read them from
  // here.
  static constexpr std::string_view kSTORETYPE_GOOGLEPLAY = "playstore";
  static constexpr std::string_view kSTORETYPE_TSTORE = "tstore";
  static constexpr std::string_view kSTORETYPE_ONESTORE = "onestore";
  static constexpr std::string_view kSTORETYPE_APPSTORE = "appstore";
  static constexpr std::string_view kSTORE_NAME = "STORE_NAME";
  // Partner codes can't be worked out from LoginProviderType. FACEBOOK is number 2 and has PTN002,
  // but APPLE_GAMECENTER is 10 and has PTN009, and some codes follow another pattern altogether.
  // The table in SyloxConst.cpp is what ties a code to its provider.
  static constexpr std::string_view kPARTNER_CODE_KESTRA = "LWU983";
  static constexpr std::string_view kPARTNER_CODE_FACEBOOK = "PTN002";
  static constexpr std::string_view kPARTNER_CODE_NAVER = "PTN003";
  static constexpr std::string_view kPARTNER_CODE_GOOGLE = "PTN004";
  static constexpr std::string_view kPARTNER_CODE_TWITTER = "PTN005";
  static constexpr std::string_view kPARTNER_CODE_KAKAOTALK = "HET137";
  static constexpr std::string_view kPARTNER_CODE_KESTRA_GUEST = "IXZ221";
  static constexpr std::string_view kPARTNER_CODE_KESTRA_GLOBAL = "PTN008";
  static constexpr std::string_view kPARTNER_CODE_KESTRA_CBT = "DFT281";
  static constexpr std::string_view kPARTNER_CODE_APPLE_GAMECENTER = "PTN009";
  static constexpr std::string_view kPARTNER_CODE_GOOGLE_PLAY_GAME_SERVICES = "PTN010";
  static constexpr std::string_view kPARTNER_CODE_LINE = "PTN011";
  static constexpr std::string_view kPARTNER_CODE_KESTRA_JP = "PTN012";
  static constexpr std::string_view kPARTNER_CODE_NINTENDO_DEV = "PTN013";
  static constexpr std::string_view kPARTNER_CODE_NINTENDO = "PTN014";
  static constexpr std::string_view kPARTNER_CODE_APPLE = "PTN015";
  static constexpr std::string_view kSYLOX_REGION_KR = "KR";
  static constexpr std::string_view kSYLOX_REGION_GLOBAL = "GLOBAL";
};

// The enumeration has no name of its own, so its members turn into int32_t by themselves and can
// be compared directly with the codes read from JSON, as both isSuccess methods do with NO_ERROR.
// The struct around it keeps the names out of the namespace: they are written
// SyloxError::NO_ERROR.
struct SyloxError {
  enum : int32_t {
// Each RESULT(name, code) entry of the included list becomes one member with its number. The macro
// is dropped right after, so that the list can be included elsewhere with another meaning of
// RESULT.
#define RESULT(name, code) name = code,
#include "app/sdk/SyloxErrors.inc"
#undef RESULT
  };
};

// The numbers count up from NONE = 0 to APPLE = 16 and serve as places in the provider table, one
// row lower. Add a member at the end, together with its row; inserting or reordering members
// changes which partner code belongs to which number.
enum class LoginProviderType : uint32_t {
  NONE, KESTRA, FACEBOOK, NAVER, GOOGLE, TWITTER, KAKAOTALK, GUEST, KESTRA_GLOBAL, KESTRA_CBT, APPLE_GAMECENTER,
  GOOGLE_PLAY_GAME_SERVICES, LINE, KESTRA_JP, NINTENDO_DEV, NINTENDO, APPLE
};
// GOOGLE_PLAYSTORE is 1 and ONE_STORE 5. NAVER_NSTORE keeps number 3 although ToStoreTypeName has
// no word for it; taking it out would move APPLE_APPSTORE and ONE_STORE down by one.
enum class StoreType : uint32_t { NONE, GOOGLE_PLAYSTORE, SKPLANET_TSTORE, NAVER_NSTORE, APPLE_APPSTORE, ONE_STORE };
// Counts from 1, so COUPON is 6 and a zero stands for no member.
enum class ShowPopupType : uint32_t { NOTICE = 1, EVENT, CS, FAQ, BANNER, COUPON };
// The members after Null run from 0 to 2. ParseGetPlayGameServiceType has these bounds written out
// as numbers, so a further member would be read as Null until the upper bound there is raised.
enum class GetPlayGameServiceType : int32_t { Null = -1, NotUsing, Using, UserCanceled };
// Counts from 0: day 0, week 1, all 2. Unlike ShowPopupType, a zero is a real choice here.
enum class TimeScopeType : int32_t { TimeScopeDay, TimeScopeWeek, TimeScopeAll };

// clang-format on

struct CorvaConstExtension {
  // These two throw for members that have none.
  static std::string_view ToPartnerId(LoginProviderType loginProviderType);
  // Throws OutOfRange for NONE and NAVER_NSTORE, so callers must know that a shop is set before
  // they ask.
  static std::string_view ToStoreTypeName(StoreType storeType);
  // NONE for other texts than those of SyloxConstKey, Null for other numbers than those of the enumeration.
  static LoginProviderType ParseLoginProviderType(std::string_view typeName);
  // Never throws: -1 and 3 both come back as Null, so the caller can't tell a real -1 from an
  // unknown number.
  static GetPlayGameServiceType ParseGetPlayGameServiceType(int32_t value);
};

}  // namespace client
