// FirstAlert: the dialog of the start-up, over the loading screen.
//
//   FirstAlert::Retry("由于网络异常，请检查网络后重试。\n错误码：1002", bind<&StartConfigStep::Start>(me(this)));
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/delegate.h"
#include "platform/io/web_request.h"
#include "platform/object/component.h"

namespace client {

class FirstAlert final : public Component {
 public:
  using FirstAlertCallback = Delegate<void()>;
  // Without a callback for cancel it has one button only. Any button closes it first. Return is the first button and
  // Escape the second, until the start-up is over: then keys are meant for the game.
  static FirstAlert& Show(const std::string& content, FirstAlertCallback ok, FirstAlertCallback cancel = nullptr,
                          const std::string& title = "提示", const std::string& okText = "确定",
                          const std::string& cancelText = "取消");
  // For a step of the start-up.
  static void Retry(const std::string& content, FirstAlertCallback again) {
    Show(content, std::move(again), nullptr, "提示", "重试").isOfStep = true;
  }
  // These two end the loading screen's download, and tell the operator by their code what it was for. The network has
  // failed; the disk can't take what came, so that the player can only leave.
  static void NetworkError(const std::string& code, FirstAlertCallback again,
                           BadCertificate certificate = BadCertificate::None);
  static void SaveError(const std::string& code);
  // What the player can do about a request that has failed.
  static std::string NetworkAdvice(BadCertificate certificate);
  // Closes the newest one.
  static void Close();
  // When the steps that have asked are forgotten.
  static void CloseThoseOfSteps();
  static FirstAlert* Instance() { return s_Instance.get(); }

  bool isOfStep = false;

  std::string Content() const;

  void onCreated() override;
  void onUpdate() override;
  static void describe(ClassOf<FirstAlert>& c);

 private:
  void OnOk() { Finish(onOkCallback); }
  void OnCancel() { Finish(onCancelCallback); }
  void Finish(FirstAlertCallback callback);
  static void End(FirstAlert& dialog);

  static inline Ref<FirstAlert> s_Instance;
  FirstAlertCallback onOkCallback, onCancelCallback;
};

}  // namespace client
