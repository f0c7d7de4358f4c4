/*
 * Reads the JSON answers of the publisher's SDK and calls the matching script function with the
 * original text and a few values taken from it. Each answer is parsed into a result object, its
 * outcome is logged, and then the scripts are called; in most cases they hear of failures too,
 * with empty values. Answers that need no reading go through small templates, which describe
 * instantiates for each name. The class keeps no state between calls, so answers may come in any
 * order.
 */
#include "app/sdk/SyloMsgReceiver.h"

#include "app/sdk/SyloxConst.h"
#include "app/sdk/SyloxResults.h"
#include "app/telemetry/ClickStreamMgr.h"
#include "core/Classes.h"
#include "core/log/CLog.h"
#include "engine/lua/CsCallLuaMgr.h"
#include "platform/base/log.h"
#include "platform/base/number.h"

namespace client {
namespace {

using P = SyloxParamUtils;

// Only of texts without logins and receipts.
void logArguments(const char* callback, const std::string& data) {
  logInfo("ReceivedCallBack" + std::string(callback) + " args = " + data);
}
// Returns what it was given, so that it can stand inside a condition and log the outcome on the
// way.
bool logResult(const char* callback, bool success) {
  logInfo("ReceivedCallBack" + std::string(callback) + " result = " + toText(success));
  return success;
}
// Logs the code and the outcome only, never the text, since that holds the receipt.
bool logPurchase(const char* callback, const SyloxBillingResult& bill) {
  logArguments(callback, "code " + toText(bill.getResultCode()));
  return logResult(callback, bill.isSuccess());
}

// The SDK and the server behind it agree.
bool succeeded(const SyloxJSONResult& result) {
  return result.isSuccess() && result.getReturnCode() == SyloxError::NO_ERROR;
}

// Shared by both kinds of login; they differ only in the script function. The text isn't logged,
// because it carries the login token. On failure the scripts still get it, with false, 0 and an
// empty token, and the response isn't read at all.
template <class LuaFunction>
void login(const char* callback, const LuaFunction& lua, const std::string& data) {
  const SyloxJSONResult result(data);
  if (!logResult(callback, succeeded(result))) return lua(data, false, 0, "");
  const Json& response = result.Response();
  lua(data, true, P::AsInt(P::Member(response, "game_account_no")), P::AsString(P::Member(response, "login_token")));
}

// Unlike a login, a failure isn't passed to the scripts: it only appears in the log. The SDK's own
// success is enough here; the server's return code isn't looked at.
template <class LuaFunction>
void store(const char* callback, const LuaFunction& lua, const std::string& data) {
  logArguments(callback, data);
  if (logResult(callback, SyloxJSONResult(data).isSuccess()))
    lua(data);
  else
    CLog::Info("ReceivedCallBack" + std::string(callback) + " Defeat args : " + data);
}

// {"product_id_list":["p1","p2"]}; "" when there are none.
std::string productList(const Json& response) {
  // Tested before the items are read, so an answer with a count of 0 may lack the list altogether.
  // With a count of 1 or more the list must be there, or the next check throws.
  if (P::AsInt(P::Member(response, "total_count")) < 1) return "";
  const Json& items = P::Member(response, "items");
  if (!items.isArray()) throw InvalidCast("the list of products is none");
  Json::Array ids;
  // Keeps the order of the answer and doesn't remove duplicates. The count above isn't compared
  // with the number of items.
  for (const Json& item : items.items()) ids.push_back(P::AsString(P::Member(item, "product_id")));
  return writeJson(Json().set("product_id_list", std::move(ids)));
}

// Told to the console alone.
constexpr const char* consoleOnly[] = {"ShowBanner", "ShowCommunity", "ShowUrlView"};
// Answers of the messenger's game platform; the scripts get their names too.
constexpr const char* messenger[] = {"Init",      "SetProperty",    "GetConnectInfo",  "Connect",        "SocialLogout",
                                     "GuildChat", "LeaveGuildChat", "DeleteGuildChat", "GetProviderInfo"};

// Nothing follows from these.
constexpr const char* ignored[] = {"ShowCoupon",
                                   "ShowCouponProperty",
                                   "ShowNotice",
                                   "ShowEvent",
                                   "ShowCS",
                                   "ShowFAQ",
                                   "ShowPostBox",
                                   "ShowOverlayCommunity",
                                   "UploadBinary",
                                   "RegistDevice",
                                   "DeleteDevice",
                                   "RegistTag",
                                   "DeleteTag",
                                   "SetPushNotification",
                                   "UpdatePushNotification",
                                   "SetLocalPushNotification",
                                   "CancelLocalPushNotification",
                                   "LocalPushIDList",
                                   "LoadAchievements",
                                   "AddPartner",
                                   "LoadPartner",
                                   "OverwritePartner",
                                   "CancelPartner",
                                   "GetADID"};

}  // namespace

// The scripts are told of success and failure alike, and get the error's description in both
// cases. Only the SDK's own success counts, without the return code that succeeded() would also
// check.
void SyloMsgReceiver::ReceivedCallBackInitialize(const std::string& data) {
  logArguments("Initialize", data);
  const SyloxJSONResult result(data);
  const bool success = logResult("Initialize", result.isSuccess());
  ClickStreamMgr::SendClickData(success ? 200 : 403);
  CsCallLuaMgr::CallBackSyloInitialize(data, success, result.getErrorDescription());
}

void SyloMsgReceiver::ReceivedCallBackPersistLogin(const std::string& data) {
  login("PersistLogin", CsCallLuaMgr::CallBackSyloPersistLogin, data);
}
void SyloMsgReceiver::ReceivedCallBackLogin(const std::string& data) {
  login("Login", CsCallLuaMgr::CallBackSyloLogin, data);
}

void SyloMsgReceiver::ReceivedCallBackGetAccountInfo(const std::string& data) {
  logArguments("GetAccountInfo", data);
  const SyloxJSONResult result(data);
  logResult("GetAccountInfo", succeeded(result));
  // The block flag is read whether or not the request succeeded; the outcome goes to the log only,
  // and the scripts have to find it in the text.
  CsCallLuaMgr::CallBackSyloGetAccountInfo(data, P::AsBool(P::Member(result.Response(), "auth_block")));
}
// The outcome is only logged; the scripts get the text either way and judge for themselves.
void SyloMsgReceiver::ReceivedCallBackDisconnect(const std::string& data) {
  logArguments("Disconnect", data);
  logResult("Disconnect", succeeded(SyloxJSONResult(data)));
  CsCallLuaMgr::CallBackSyloDisconnect(data);
}
void SyloMsgReceiver::ReceivedCallBackChangePartner(const std::string& data) {
  logArguments("ChangePartner", data);
  const SyloxJSONResult result(data);
  const bool success = logResult("ChangePartner", succeeded(result));
  // The last value tells the two kinds of failure apart. If the SDK succeeded but the server
  // returned a code other than NO_ERROR, the scripts get false and that code. If the SDK itself
  // failed, they get false and 0, and after a success true and 0.
  CsCallLuaMgr::CallBackSyloChangePartner(data, success, result.isSuccess() && !success ? result.getReturnCode() : 0);
}
// As with Disconnect, success is logged but not handed over as a value of its own.
void SyloMsgReceiver::ReceivedCallBackGetPushNotification(const std::string& data) {
  logArguments("GetPushNotification", data);
  logResult("GetPushNotification", succeeded(SyloxJSONResult(data)));
  CsCallLuaMgr::CallBackGetPushNotification(data);
}
// Reads its flag from the answer itself rather than from the response inside it, and writes
// nothing to the log.
void SyloMsgReceiver::ReceivedCallBackGameCenterUserStatusChange(const std::string& data) {
  CsCallLuaMgr::CallBackSyloGameCenterUserStatusChange(data, P::AsBool(SyloxJSONResult(data)["is_logout"]));
}
// The text is dropped; the script function takes no argument.
void SyloMsgReceiver::ReceivedCallBackOnBackPressed(const std::string&) { CsCallLuaMgr::CallBackOnBackPressed(); }

void SyloMsgReceiver::ReceivedCallBackSetBillingStore(const std::string& data) {
  store("SetBillingStore", CsCallLuaMgr::CallBackSyloSetBillingStore, data);
}
void SyloMsgReceiver::ReceivedCallBackInitializeBillingStore(const std::string& data) {
  store("InitializeBillingStore", CsCallLuaMgr::CallBackInitializeBillingStore, data);
}
void SyloMsgReceiver::ReceivedCallBackGetBillingProduct(const std::string& data) {
  logArguments("GetBillingProduct", data);
  const SyloxJSONResult result(data);
  const bool success = logResult("GetBillingProduct", succeeded(result));
  // The second value is empty both when the request failed and when there are no products; only
  // the text tells which.
  CsCallLuaMgr::CallBackSyloGetBillingProduct(data, success ? productList(result.Response()) : "");
}
void SyloMsgReceiver::ReceivedCallBackPurcaseProduct(const std::string& data) {
  const SyloxBillingResult bill(data);
  // An empty product id tells the scripts that the purchase failed. The id is read only after a
  // success.
  const std::string product = logPurchase("PurcaseProduct", bill) ? bill.ProductId() : "";
  CsCallLuaMgr::CallBackSyloPurcaseProduct(data, product);
}
void SyloMsgReceiver::ReceivedCallBackConsumeProduct(const std::string& data) {
  const SyloxBillingResult bill(data);
  // The same pattern as a purchase, with the transaction's id in place of the product's.
  const std::string transaction = logPurchase("ConsumeProduct", bill) ? bill.TransactionId() : "";
  CsCallLuaMgr::CallBackConsumeProduct(data, transaction);
}
void SyloMsgReceiver::ReceivedCallBackUnconsumedProducts(const std::string& data) {
  const UnconsumedProductsResult result(data);
  std::vector<std::string> purchases;
  // On any other code the list stays empty, so the scripts can't tell a failure from "nothing left
  // to consume" by the list alone; the text has the code.
  if (result.ResultCode == SyloxError::NO_ERROR)
    for (const SyloxBillingResult& bill : result.UnconsumedProducts) purchases.push_back(bill.ToJsonText());
  // Only the number of purchases is logged, as each of them contains a receipt.
  logArguments("UnconsumedProducts", "code " + toText(result.ResultCode) + ", " + toText(uint64_t(purchases.size())));
  CsCallLuaMgr::CallBackUnconsumedProducts(data, purchases);
}

// The script function is a template argument, so every instance is an ordinary member function
// whose pointer can be registered like the others. The text goes on unread and unlogged.
template <const auto& luaFunction>
void SyloMsgReceiver::HandOn(const std::string& data) {
  luaFunction(data);
}
// Takes a place in the list instead of the name, because a string literal can't be a template
// argument.
template <size_t place>
void SyloMsgReceiver::Log(const std::string& data) {
  logArguments(consoleOnly[place], data);
}
// The name is rebuilt from the list: place 3, "Connect", reaches the scripts as
// "CallBackKaKaoConnect" together with the text.
template <size_t place>
void SyloMsgReceiver::Messenger(const std::string& data) {
  CsCallLuaMgr::CallBackKakao("CallBackKaKao" + std::string(messenger[place]), data);
}

void SyloMsgReceiver::describe(ClassOf<SyloMsgReceiver>& c) {
  using R = SyloMsgReceiver;
  using Lua = CsCallLuaMgr;
  c.name("CCore.PhoneHelper.Sylo.SyloMsgReceiver").base<Component>();
  // Puts the common start in front of each name: "Login" is registered as "ReceivedCallBackLogin".
  // The names below therefore have to be given without it.
  const auto add = [&](const std::string& name, auto method) { c.msg(("ReceivedCallBack" + name).c_str(), method); };
  add("Initialize", &R::ReceivedCallBackInitialize);
  add("PersistLogin", &R::ReceivedCallBackPersistLogin);
  add("Login", &R::ReceivedCallBackLogin);
  add("Logout", &R::HandOn<Lua::CallBackSyloLogout>);
  add("GetAccountInfo", &R::ReceivedCallBackGetAccountInfo);
  add("Disconnect", &R::ReceivedCallBackDisconnect);
  add("ChangePartner", &R::ReceivedCallBackChangePartner);
  add("GetPushNotification", &R::ReceivedCallBackGetPushNotification);
  add("GameCenterUserStatusChange", &R::ReceivedCallBackGameCenterUserStatusChange);
  add("ConnectPlayGameService", &R::HandOn<Lua::CallBackSyloConnectPlayGameService>);
  add("DisconnectPlayGameService", &R::HandOn<Lua::CallBackSyloConnectPlayGameService>);
  add("DeepLink", &R::HandOn<Lua::CallBackSyloDeepLink>);
  add("CheckMaintenance", &R::HandOn<Lua::CallBackCheckMaintenance>);
  add("OnBackPressed", &R::ReceivedCallBackOnBackPressed);

  add("SetBillingStore", &R::ReceivedCallBackSetBillingStore);
  add("InitializeBillingStore", &R::ReceivedCallBackInitializeBillingStore);
  add("GetBillingProduct", &R::ReceivedCallBackGetBillingProduct);
  add("PurcaseProduct", &R::ReceivedCallBackPurcaseProduct);
  add("ConsumeProduct", &R::ReceivedCallBackConsumeProduct);
  add("UnconsumedProducts", &R::ReceivedCallBackUnconsumedProducts);
  add("ForceConsumeAllProducts", &R::HandOn<Lua::CallBackForceConsumeAllProducts>);

  // The places must be known at compile time to choose the instance, so the list is unfolded
  // through an index sequence instead of a loop. A name added to the list is registered without a
  // change here.
  [&]<size_t... n>(std::index_sequence<n...>) {
    (add(consoleOnly[n], &R::Log<n>), ...);
  }(std::make_index_sequence<std::size(consoleOnly)>());
  // Place 0 is registered as "ReceivedCallBackKaKaoInit" and answered by Messenger<0>. Name and
  // place come from the same index, so the list can be reordered freely.
  [&]<size_t... n>(std::index_sequence<n...>) {
    (add("KaKao" + std::string(messenger[n]), &R::Messenger<n>), ...);
  }(std::make_index_sequence<std::size(messenger)>());

  // A plain loop will do here, as one and the same method serves all these names.
  for (const char* name : ignored) add(name, &R::Ignore);
}

}  // namespace client
