#include "luabridge/system/SyloSDKBridge.h"

#include "app/sdk/SyloSDKInterface.h"

namespace client {
namespace {

using Sdk = SyloSDKInterface;
using Text = std::optional<std::string>;  // nil reaches the SDK as none

Value argument(const platform::detail::LuaContext& c, int at, char kind) {
  switch (kind) {
    case 'i':
      return readLua<int32_t>(c, at);
    case 'l':
      return readLua<int64_t>(c, at);
    case 'b':
      return readLua<bool>(c, at);
    default:
      return boxed(readLua<Text>(c, at));
  }
}

int run(const platform::detail::LuaContext& c, const platform::detail::LuaFunctionInfo& f) {
  const auto& operation = *static_cast<const Sdk::Operation*>(f.code.get());
  ValueList args;
  for (const char kind : operation.takes) args.push_back(argument(c, int(args.size()) + 1, kind));
  ++f.entered;
  const Value answer = Sdk::Call(operation, args);
  if (operation.result == plugin::Result::None) return 0;
  pushLua(c, answer);
  return 1;
}

void showWebView(const char* type, const Text& properties) {
  if (!properties) throw NullReference("a web view needs its properties");
  Sdk::ShowWebView(type, *properties);
}

}  // namespace

void describe(LuaClass<SyloSDKBridge>& c) {
  c.name("luaBridge.phonebridge.SyloSDKBridge");
  for (const Sdk::Operation& o : Sdk::Operations()) {
    const int count = int(o.takes.size());
    c.binding.add({.name = std::string(o.name),
                   .least = count,
                   .most = count,
                   .run = &run,
                   .code = std::shared_ptr<const void>(std::shared_ptr<void>(), &o)});
  }
  c.fn("ShowNotice", [] { Sdk::ShowWebView("notice", "{}"); });
  c.fn("ShowEvent", [] { Sdk::ShowWebView("event", "{}"); });
  c.fn("ShowCS", [] { Sdk::ShowWebView("cs", "{}"); });
  c.fn("ShowFAQ", [] { Sdk::ShowWebView("faq", "{}"); });
  c.fn("ShowPostBox", [] { Sdk::ShowWebView("post", "{}"); });
  c.fn("ShowCoupon", [](Text properties) { showWebView("coupon", properties); });
  c.fn("ShowCommunity", [](Text properties) { showWebView("community", properties); });
  c.fn("InitializeBilingStore", [](Text) { Sdk::InitializeBilingStore(); });
  c.fn("DisplayLeaderboard",
       [](Text leaderboardId, int32_t /*scope*/) { Sdk::DisplayLeaderboard(boxed(leaderboardId)); });
  c.fn("SetAchievement", [](Text, float /*percent*/) { Sdk::SetAchievement(); });
  c.fn("SendAdjustEvent", [](Text code) { Sdk::SendAdjustEvent(boxed(code)); });
  c.fn("CallStaticParm", &Sdk::CallStaticParm);
  c.fn("GetADIDAsync", [] {});
  c.fn("ResetGameCenterAchievements", [] {});
}

}  // namespace client
