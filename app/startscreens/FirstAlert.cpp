/*
 * Shows question dialogs on top of the FirstMeet screen, before the engine starts and after. Show
 * clones the built-in window, fills it in and keeps the callbacks; a button or key leads to
 * Finish, which destroys the window and then calls one of them. Several dialogs can be open
 * together: s_Instance is the newest shown, while keys go to the last one in the tree. Close and
 * CloseThoseOfSteps take dialogs away without calling anything.
 */
#include "app/startscreens/FirstAlert.h"

#include "app/phone/PhoneInterface.h"
#include "app/startscreens/FirstMeet.h"
#include "app/startup/Game.h"
#include "core/log/CLog.h"
#include "platform/app/input.h"
#include "platform/app/time.h"
#include "platform/assets/resources.h"
#include "platform/base/console.h"
#include "platform/object/clone.h"
#include "platform/object/transform.h"
#include "platform/startui/widgets.h"

namespace client {
namespace {

// Finds a component by its path below the dialog. A missing child and a child without the
// component end in the same exception, which names the path, so a changed window layout shows up
// at once.
template <class T>
T& part(const Component& of, const char* path) {
  Transform* found = of.transform().find(path);
  T* component = found ? found->object().get<T>() : nullptr;
  if (!component) throw NullReference(std::string("ui_first_alert lacks ") + path);
  return *component;
}

}  // namespace

FirstAlert& FirstAlert::Show(const std::string& content, FirstAlertCallback ok, FirstAlertCallback cancel,
                             const std::string& title, const std::string& okText, const std::string& cancelText) {
  SceneObject& dialog = *clone(*builtIn().load<SceneObject>("ui_first_alert"), &FirstMeet::Instance().transform());
  FirstAlert& me = dialog.findOrAdd<FirstAlert>();
  // An older dialog stays open but can no longer be reached by Close().
  s_Instance = &me;
  me.onOkCallback = std::move(ok);
  me.onCancelCallback = std::move(cancel);

  // Also what is asked without a window stands somewhere.
  {
    const LogAs answer(LogOrigin::Answer);
    CLog::Info("FirstAlert: " + content);
  }
  part<startui::Text>(me, "lab_title").text = title;
  part<startui::Text>(me, "lab_content").text = content;
  part<startui::Text>(me, "btn_ok/lab_ok_text").text = okText;
  part<startui::Text>(me, "btn_cancel/lab_cancel_text").text = cancelText;
  // The cancel callback decides the layout: with one, both buttons show and OK moves right to x =
  // 139; without one, cancel is hidden and OK sits at 0.
  const bool two = bool(me.onCancelCallback);
  part<startui::Button>(me, "btn_cancel").object().setActive(two);
  part<startui::Button>(me, "btn_ok").transform().setLocalPosition({two ? 139 : 0, -100, 0});
  FirstMeet::Instance().FitVisibility();
  return me;
}

// The default also serves for errors that have nothing to do with a certificate.
std::string FirstAlert::NetworkAdvice(BadCertificate certificate) {
  switch (certificate) {
    case BadCertificate::Time:
      return "无法确认服务器的身份，请检查设备的日期和时间后重试。";
    case BadCertificate::Other:
      return "无法确认服务器的身份，它的证书不可信，请更换网络后重试。";
    default:
      return "由于网络异常，请检查网络后重试。";
  }
}

void FirstAlert::NetworkError(const std::string& code, FirstAlertCallback again, BadCertificate certificate) {
  FirstMeet::Instance().ClearLoader();
  Retry(NetworkAdvice(certificate) + "errorCode：" + code, std::move(again));
}

// Both buttons leave the game. Passing the callback twice keeps the cancel button visible and lets
// Escape answer too.
void FirstAlert::SaveError(const std::string& code) {
  FirstMeet::Instance().ClearLoader();
  const auto leave = bind<&PhoneInterface::Exit>();
  Show("缓存文件到本地失败，请检查空间或权限是否足够。errorCode：" + code, leave, leave);
}

void FirstAlert::onCreated() {
  part<startui::Button>(*this, "btn_ok").clicked.add(bind<&FirstAlert::OnOk>(this));
  part<startui::Button>(*this, "btn_cancel").clicked.add(bind<&FirstAlert::OnCancel>(this));
}

void FirstAlert::onUpdate() {
  const bool ok = input::released(Key::Return) || input::released(Key::KeypadEnter);
  // Once the engine has started, keys no longer answer dialogs; the buttons are not affected by
  // this.
  if (Game::EngineStart || (!ok && !input::released(Key::Escape))) return;
  // One key answers one dialog: the one on top.
  static int64_t answered = -1;
  // Each open dialog gets its own update in the frame of the key, so all but the last in the tree
  // step back here.
  if (transform().root().object().getAllInChildren<FirstAlert>().back() != this) return;
  // Shared by all dialogs. If the top one closes in frame 500, the one beneath becomes the last
  // and may be updated in that same frame; it finds 500 already stored and leaves the key alone.
  if (std::exchange(answered, frameCount()) == frameCount()) return;
  if (ok) return OnOk();
  // Without a cancel callback Escape does nothing, and the dialog stays.
  if (onCancelCallback) OnCancel();
}

// The callback is taken by value because End destroys this dialog and its members with it. Calling
// it last lets it open another dialog; nothing here may touch a member after End.
void FirstAlert::Finish(FirstAlertCallback callback) {
  End(*this);
  callback();
}

void FirstAlert::End(FirstAlert& dialog) {
  // Destroyed at once, so that FitVisibility no longer finds the dialog. The caller's reference is
  // dead from here on.
  destroyNow(&dialog.object());
  if (FirstMeet::HasInstance()) FirstMeet::Instance().FitVisibility();
}

void FirstAlert::Close() {
  if (s_Instance) End(*s_Instance);
}

// Dialogs that don't belong to a step stay open.
void FirstAlert::CloseThoseOfSteps() {
  if (!FirstMeet::HasInstance()) return;
  for (FirstAlert* dialog : FirstMeet::Instance().object().getAllInChildren<FirstAlert>(true))
    if (dialog->isOfStep) End(*dialog);
}

// Read from the label itself, so it is the text now on show.
std::string FirstAlert::Content() const { return part<startui::Text>(*this, "lab_content").text; }

void FirstAlert::describe(ClassOf<FirstAlert>& c) {
  c.name("FirstAlert").base<Component>().open("Instance", &FirstAlert::Instance).fn("Close", &FirstAlert::Close);
}

}  // namespace client
