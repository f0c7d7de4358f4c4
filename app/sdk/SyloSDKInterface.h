// SyloSDKInterface: the publisher's SDK of the Korean editions: accounts, purchases, push messages, web views. Main
// thread.
//
// Each operation is one static method of the phone's plug-in. Requests return at once; what comes of them reaches
// SyloMsgReceiver. Off Android nothing happens and every answer is "", false or 0.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "core/Platform.h"
#include "platform/base/value.h"
#include "platform/phone/plugin.h"

namespace client {

class SyloSDKInterface {
 public:
  // Whether this is a Korean edition, and which: 1 the main one, 2 another, 0 none.
  static bool IsKorea() { return KoreaType() != 0; }
  static int32_t KoreaType();

  // An operation that hands its arguments on as they are.
  struct Operation {
    std::string_view name;
    std::string_view takes = {};  // 't' text, 'i' whole number, 'l' one of 64 bits, 'b' bool
    plugin::Result result = plugin::Result::None;
    std::string_view method = {};  // where it is not the name and "Sylox"
  };
  static std::span<const Operation> Operations();
  static Value Call(const Operation& operation, const ValueList& args);

  // The others.
  static void CallStaticParm(const std::string& methodName, const Value& arg);
  // The properties are what the SDK takes for JSON; the language is added.
  static void ShowWebView(const std::string& type, const std::string& propertyJsonText);
  static void InitializeBilingStore();
  static void DisplayLeaderboard(const Value& leaderboardId);
  static void SetAchievement();
  static void SendAdjustEvent(const Value& code);

  // Asks the publisher for the number of a new purchase, "" when that refuses. The address is the setting
  // "sylo.billing". Blocks; throws when there is no answer or a damaged one.
  static std::string RequestTransactionID(const std::string& jsonStr);
};

}  // namespace client
