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
  static constexpr std::string_view kLOGIN_NAVER = "NAVER";
  static constexpr std::string_view kLOGIN_GOOGLE = "GOOGLE";
  static constexpr std::string_view kLOGIN_FACEBOOK = "FACEBOOK";
  static constexpr std::string_view kLOGIN_KAKAO = "KAKAO";
  static constexpr std::string_view kLOGIN_TWITTER = "TWITTER";
  static constexpr std::string_view kLOGIN_KESTRA_GLOBAL = "KESTRA_GLOBAL";
  static constexpr std::string_view kLOGIN_KESTRA_CBT = "KESTRA_CBT";
  static constexpr std::string_view kLOGIN_KESTRA_GUEST = "GUEST";
  static constexpr std::string_view kLOGIN_APPLE_GAMECENTER = "APPLEGAMECENTER";
  static constexpr std::string_view kLOGIN_GOOGLE_PLAY_GAME_SERVICES = "GOOGLE_PLAY_GAME_SERVICES";
  static constexpr std::string_view kLOGIN_LINE = "LINE";
  static constexpr std::string_view kLOGIN_KESTRA_JP = "KESTRA_JP";
  static constexpr std::string_view kLOGIN_NINTENDO_DEV = "NINTENDO_DEV";
  static constexpr std::string_view kLOGIN_NINTENDO = "NINTENDO";
  static constexpr std::string_view kLOGIN_APPLE = "APPLE";

  // Shops.
  static constexpr std::string_view kSTORETYPE_GOOGLEPLAY = "playstore";
  static constexpr std::string_view kSTORETYPE_TSTORE = "tstore";
  static constexpr std::string_view kSTORETYPE_ONESTORE = "onestore";
  static constexpr std::string_view kSTORETYPE_APPSTORE = "appstore";

  static constexpr std::string_view kSTORE_TYPE = "STORE_TYPE";
  static constexpr std::string_view kServicePolicy = "servicePolicy";
  static constexpr std::string_view kPrivacyPolicy = "privacyPolicy";
};

struct SyloxConstValue {
  static constexpr std::string_view kSERVERMODE_ALPHA = "SERVER_ALPHA";
  static constexpr std::string_view kSERVERMODE_LIVE = "SERVER_LIVE";
  static constexpr std::string_view kWEBVIEW_ORIENTATION_ALL = "WEBVIEW_ORIENTATION_ALL";
  static constexpr std::string_view kWEBVIEW_ORIENTATION_PORTRAIT = "WEBVIEW_ORIENTATION_PORTRAIT";
  static constexpr std::string_view kWEBVIEW_ORIENTATION_LANDSCAPE = "WEBVIEW_ORIENTATION_LANDSCAPE";
  static constexpr std::string_view kSTORETYPE_GOOGLEPLAY = "playstore";
  static constexpr std::string_view kSTORETYPE_TSTORE = "tstore";
  static constexpr std::string_view kSTORETYPE_ONESTORE = "onestore";
  static constexpr std::string_view kSTORETYPE_APPSTORE = "appstore";
  static constexpr std::string_view kSTORE_NAME = "STORE_NAME";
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

// What "ResultCode" and "return_code" tell: the publisher's server from 90001, the SDK itself from 100000.
struct SyloxError {
  enum : int32_t {
    NO_ERROR = 1,
    SDK_INTERNAL_ERROR = -1,
    // Service
    INVALID_SERVICE = 90001, INVALID_PARTNER,
    // Game accounts
    GAMEACCOUNT_REGISTRATION_FAILED = 90101, GAMEACCOUNT_STATUS_LOG_REGISTRATION_FAILED,
    GAMEACCOUNT_STATUS_CHANGE_FAILED, THERE_IS_NO_DATA_OF_GAMEACCOUNT, GAMEACCOUNT_PARTNER_CHANGE_FAILED,
    BLOCK_LOG_REGISTRATION_FAILED, BLOCK_FAILED, BLOCK_CANCEL_LOG_REGISTRATION_FAILED, BLOCK_CANCEL_FAILED,
    PINID_GENERATION_FAILED, PARTNERUSERID_ALREADY_EXISTS,
    // Multiple logins
    MULTI_LOGIN_AVAILABLE_LOAD = 90130, MULTI_LOGIN_AVAILABLE_MERGE, MULTI_LOGIN_ANOTHER_PARTNER_ALREADY_EXISTS,
    // Purchases and cash products
    PURCASE_TRANSACTIONID_REGISTRATION_FAILED = 90201, PURCASE_PROCESS_LOG_REGISTRATION_FAILED,
    RECEIPT_VERIFICATION_RESULT_FAILED, PURCASE_TRANSACTIONID_IS_FAILED, PURCASE_TRANSACTIONID_LIMIT_EXCEEDED,
    CASH_PRODUCT_ALREADY_EXISTS, CASH_PRODUCT_REGISTRATION_FAILED, CASH_PRODUCT_LOG_REGISTRATION_FAILED,
    CASH_PRODUCT_DELETE_FAILED, CASH_PRODUCT_STATUS_CHANGE_FAILED, CASH_PRODUCT_DATA_CHANGE_FAILED,
    INVALID_CASH_PRODUCT,
    // Promotions, reward products, coupons
    INVALID_PROMOTION = 90301, USED_THIS_COUPON_ALREADY, INVALID_COUPON, COUPON_USE_LOG_REGISTRATION_FAILED,
    PROMOTION_ALREADY_EXISTS, PROMOTION_REGISTRATION_FAILED, PROMOTION_LOG_REGISTRATION_FAILED,
    INVALID_PROMOTION_STANDBY_OR_STOP_STATUS, INVALID_CHANGE_PROMOTION_STATUS, INVALID_PROMOTION_START_AND_END_DATE,
    PROMOTION_CHANGE_FAILED, INVALID_PROMOTION_IN_PROGRESS_STATUS, PROMOTION_DELETE_FAILED,
    REWARDPRODUCT_ALREADY_EXISTS, REWARDPRODUCT_REGISTRATION_FAILED, REWARDPRODUCT_LOG_REGISTRATION_FAILED,
    INVALID_REWARDPRODUCT, REWARDPRODUCT_CHANGE_FAILED, REWARDPRODUCT_DELETE_FAILED, INVALID_PROMOTION_STANDBY_STATUS,
    INVALID_COUPON_ISSUE_COUNT, INVALID_COUPON_CONFIGURATION, NOT_ENOUGH_SERIAL_COUNT,
    COUPON_CONFIGURATION_LOG_REGISTRATION_FAILED, COUPON_CONFIGURATION_CHANGE_FAILED,
    COUPON_GROUP_REGISTRATION_FAILED, COUPON_GROUP_LOG_REGISTRATION_FAILED, COUPON_GROUP_PRODUCT_REGISTRATION_FAILED,
    PROMOTION_COUPON_ALREADY_EXIST, COUPON_GROUP_CHANGE_FAILED, USER_LIMIT_COUNT_EXCEEDED,
    USE_COUPON_COUNT_CHANGE_FAILED,
    // Push
    PUSH_REGISTRATION_FAILED = 90401, PUSH_LOG_REGISTRATION_FAILED, PUSH_NOTIFICATION_REGISTRATION_FAILED,
    PUSH_NOTIFICATION_LOG_REGISTRATION_FAILED, PUSH_DELETE_FAILED, PUSH_CANCEL_FAILED, PUSH_CHANGE_FAILED,
    // Notices, banners, app information
    NOTICE_REGISTRATION_FAILED = 90501, NOTICE_LOG_REGISTRATION_FAILED, INVALID_NOTICE, NOTICE_CHANGE_FAILED,
    IN_PROGRESS_BANNER_NOT_EXISTS, NOTICE_DELETE_FAILED, BANNER_REGISTRATION_FAILED, BANNER_LOG_REGISTRATION_FAILED,
    INVALID_BANNER, BANNER_DELETE_FAILED, BANNER_CHANGE_FAILED, NOTICE_TYPE_REGISTRATION_FAILED,
    NOTICE_TYPE_LOG_REGISTRATION_FAILED, INVALID_NOTICE_TYPE, NOTICE_TYPE_CHANGE_FAILED,
    APP_BASIC_INFORMATION_ALREADY_EXISTS, APP_BASIC_INFORMATION_REGISTRATION_FAILED,
    APP_BASIC_INFORMATION_CHANGE_FAILED, APP_CONFIG_INFORMATION_ALREADY_EXISTS, APP_CONFIG_LOG_REGISTRATION_FAILED,
    APP_CONFIG_REGISTRATION_FAILED, APP_CONFIG_CHANGE_FAILED, INVALID_APP_CONFIG_INFORMATION,
    APP_BASIC_INFORMATION_LOG_REGISTRATION_FAILED, APP_STATUS_LOG_REGISTRATION_FAILED, APP_STATUS_REGISTRATION_FAILED,
    APP_STATUS_CHANGE_FAILED, APP_STATUS_INFORMATION_ALREADY_EXISTS,
    SDK_ERROR_OFFSET = 100000,
    // SDK general
    SDK_CONFIG_FAILED = 100101, SDK_INVALID_HTTPSTATUS, SDK_INTERNAL_EXCEPTION, SDK_PARSE_ERROR, SDK_NETWORK_ERROR,
    SDK_NOT_AVAILABLE_URL, SDK_ALREADY_INITIALIZED, SDK_PARAMETER_ERROR, SDK_NOT_INITIALIZED, SDK_NO_LOGIN,
    // Outside login providers
    SDK_3RDPARTY_AUTH_FAILED = 100201, SDK_3RDPARTY_AUTH_CANCEL, SDK_3RDPARTY_AUTH_INVALID_USERINFO,
    SDK_3RDPARTY_AUTH_NO_AUTOLOGIN, SDK_3RDPARTY_AUTH_NOT_AVAILABLE, SDK_3RDPARTY_AUTH_EXCEPTION,
    SDK_3RDPARTY_AUTH_NEED_LOGIN_POPUP, SDK_3RDPARTY_AUTH_ALREADY_LOGIN,
    // Billing
    SDK_BILLING_STORE_ERROR = 100301, SDK_BILLING_PURCASE_USER_CANCEL, SDK_BILLING_INITIALIZE_ERROR,
    SDK_BILLING_EXCEPTION,
    // Web contents
    SDK_CONTENTS_USER_CANCEL = 100401, SDK_CONTENTS_EXCEPTION,
    // Push
    SDK_PUSH_REGISTRATION_FAILED = 100501, SDK_PUSH_UPDATE_FAILED, SDK_PUSH_NO_PUSHINFO, SDK_PUSH_CANCEL_FAILED,
    SDK_PUSH_NOT_EXIST, SDK_PUSH_PENDING,
    // Game services
    SDK_GOOGLE_PGS_CONNECTION_CANCEL = 100601, SDK_GOOGLE_PGS_CONNECTION_FAIL, SDK_APPLE_GS_CONNECTION_CANCEL,
    SDK_APPLE_GS_CONNECTION_FAILED, SDK_APPLE_GS_LEADBOARD_SCORE_SUBMIT_FAILED,
    SDK_APPLE_GS_ACHIEVEMENT_REPORTING_FAILED, SDK_APPLE_GS_RESET_ACHIEVEMENTS_FAILED,
    // Maintenance
    SDK_MAINTENANCE_IO_ERROR = 100801, SDK_MAINTENANCE_SYLOX_MAINTENANCE, SDK_MAINTENANCE_SERVICE_MAINTENANCE,
  };
};

enum class LoginProviderType : uint32_t {
  NONE, KESTRA, FACEBOOK, NAVER, GOOGLE, TWITTER, KAKAOTALK, GUEST, KESTRA_GLOBAL, KESTRA_CBT, APPLE_GAMECENTER,
  GOOGLE_PLAY_GAME_SERVICES, LINE, KESTRA_JP, NINTENDO_DEV, NINTENDO, APPLE
};
enum class StoreType : uint32_t { NONE, GOOGLE_PLAYSTORE, SKPLANET_TSTORE, NAVER_NSTORE, APPLE_APPSTORE, ONE_STORE };
enum class ShowPopupType : uint32_t { NOTICE = 1, EVENT, CS, FAQ, BANNER, COUPON };
enum class GetPlayGameServiceType : int32_t { Null = -1, NotUsing, Using, UserCanceled };
enum class TimeScopeType : int32_t { TimeScopeDay, TimeScopeWeek, TimeScopeAll };

// clang-format on

struct CorvaConstExtension {
  // These two throw for members that have none.
  static std::string_view ToPartnerId(LoginProviderType loginProviderType);
  static std::string_view ToStoreTypeName(StoreType storeType);
  // NONE for other texts than those of SyloxConstKey, Null for other numbers than those of the enumeration.
  static LoginProviderType ParseLoginProviderType(std::string_view typeName);
  static GetPlayGameServiceType ParseGetPlayGameServiceType(int32_t value);
};

}  // namespace client
