// ClickStreamMgr: tells the operator how far players' starts get, and what goes wrong. Main thread.
//
//   ClickStreamMgr::SendClickData(110001);        // the first step of the start-up has begun
//
// Nothing leaves a build for the developers' network or one that a store reviews. The services are settings, each an
// address like "https://clicks.example"; one that isn't set gets nothing:
//   telemetry.clicks     a GET for each step
//   telemetry.reports    POSTs of errors and logs
//   telemetry.devices    a GET for each new device, signed with telemetry.makerTag and telemetry.signKey
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"

namespace client {

class ClickStreamMgr {
 public:
  // One step, to the collector, the platform's SDK and the report of this run. Never fails.
  static void SendClickData(int32_t id);
  static void SdkReportEvent(int32_t id);
  // This device's id, until one request has succeeded; then never again.
  static void SendIMEIData();
  // An error that ends the start.
  static void SendErrorDataToBSD(const std::string& content);

  // The report of this run: steps and error texts, sent at its end. The call blocks until the service has answered.
  static void AppedClickStream(int32_t id);
  static void AppedClickStreamStr(const std::string& str);
  static void SetIsSend2BSD(bool value) { s_bSend2BSD = value; }
  static void SendClickStream2BSD();

  // "account:0,pid:2002, ..." with the device, its network and all versions.
  static std::string GetInfoHead();
  // Where errors and logs go; "" when that isn't set.
  static std::string BSD_URL();

 private:
  static inline bool s_bSend2BSD = true;
  static inline std::string s_sbBSD;
};

}  // namespace client
