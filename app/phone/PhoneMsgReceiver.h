// PhoneMsgReceiver: what the phone's plug-in tells the app. It lives on the scene object "Game", where the plug-in
// calls its methods by name, each with one text. Most of them go on to the scripts as they are.
#pragma once

#include <cstdint>
#include <string>

#include "core/Platform.h"
#include "platform/object/component.h"

namespace client {

class PhoneMsgReceiver final : public Component {
 public:
  // The platform's SDK has started ("1") or failed to, which is tried again. A login that waited for it goes on.
  void OnReceiveSdkInitStatus(const std::string& result);
  void OnReceiveLoginData(const std::string& data);
  void OnReceiveChangeAccount(const std::string& data);
  void OnReceiveCancelLogin();
  void OnPayResult(const std::string& data);
  void OnReciveWinSDKEntrustEvent(const std::string& type, const std::string& data);

  void OnReceiveNetState(const std::string& pstate);
  void OnReceiveNetChange(const std::string& data);
  void OnNetChange(const std::string& pstate);
  void OnInputString(const std::string& pInfo);
  void OnReceiveGeTuiCid(const std::string& cid);  // the address for push messages
  void OnWebUrl(const std::string& data);
  void OnReceiveShareToWXCallBack(const std::string& data);
  void OnReceiveCameraResult(const std::string& data);
  void OnMovieClose(const std::string& data);
  // "METHOD PARAMETER", for whatever has no callback of its own.
  void OnReceiveCommonCallBack(const std::string& data);

  void OnReceiveCameraPermission(const std::string& data);
  void OnReceiveAudioPermission(const std::string& data);
  void OnReceiveBrightnessPermission(const std::string& data);

  // The display was turned or resized.
  void OnConfigurationChanged(const std::string& param);

  // Callback ids that the scripts registered; 0: they don't listen.
  static inline int32_t cbidReceiveGeTuiCid = 0, cbidReceiveLoginData = 0, cbReceiveCommonId = 0, cbidInputString = 0;

  // Buttons that try the push service; for a developer to call from an onGui().
  void DrawDeveloperPanel();

  static void describe(ClassOf<PhoneMsgReceiver>& c);

 private:
  void Ignore(const std::string&) {}

  std::string cid = "cid ";  // as the panel shows it
};

}  // namespace client
