// SyloMsgReceiver: what the publisher's SDK answers, on its way to the scripts. It lives on the scene object "Game",
// where the phone's plug-in calls its methods by name, each with a JSON text. The scripts get that text and the few
// values that every one of them needs. An answer that can't be read is an error in the log, and they hear nothing.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class SyloMsgReceiver final : public Component {
 public:
  void ReceivedCallBackInitialize(const std::string& data);
  void ReceivedCallBackPersistLogin(const std::string& data);
  void ReceivedCallBackLogin(const std::string& data);
  void ReceivedCallBackGetAccountInfo(const std::string& data);
  void ReceivedCallBackDisconnect(const std::string& data);
  void ReceivedCallBackChangePartner(const std::string& data);
  void ReceivedCallBackGetPushNotification(const std::string& data);
  void ReceivedCallBackGameCenterUserStatusChange(const std::string& data);
  void ReceivedCallBackOnBackPressed(const std::string& data);

  void ReceivedCallBackSetBillingStore(const std::string& data);
  void ReceivedCallBackInitializeBillingStore(const std::string& data);
  void ReceivedCallBackGetBillingProduct(const std::string& data);
  void ReceivedCallBackPurcaseProduct(const std::string& data);
  void ReceivedCallBackConsumeProduct(const std::string& data);
  void ReceivedCallBackUnconsumedProducts(const std::string& data);

  // Further ones, which hand their text on or need nothing done, stand in its list.
  static void describe(ClassOf<SyloMsgReceiver>& c);

 private:
  void Ignore(const std::string&) {}
  template <const auto& luaFunction>
  void HandOn(const std::string& data);
  template <size_t place>
  void Log(const std::string& data);
  template <size_t place>
  void Messenger(const std::string& data);
};

}  // namespace client
