// An interface of one panel that a test touches as a player would. A unit is a pixel, and (0, 0) the screen's middle.
//
//   TouchStage stage;
//   SceneObject& ok = stage.box("ok", {0, -100});
//   stage.tap({0, -100});
//   EXPECT_EQ(stage.heard(), "ok.press(1) ok.select(1) ok.press(0) ok.click");
#pragma once

#include <functional>
#include <string>

#include "components/picking/Collider2DQuick.h"
#include "platform/app/loop.h"
#include "platform/app/screen.h"
#include "platform/app/settings.h"
#include "platform/gfx/render/camera.h"
#include "platform/object/phases.h"
#include "ui/base/PlumeTools.h"
#include "ui/events/TouchManager.h"
#include "ui/events/UICamera.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/panels/UIWidget.h"

namespace client {

// Notes the notices that its object gets.
class NoticeEar : public Component {
 public:
  static inline std::string heard;
  // What a script does when it hears the next one.
  static inline std::function<void()> then;

  static void describe(ClassOf<NoticeEar>& c) {
    using E = NoticeEar;
    c.name("Test.NoticeEar").base<Component>();
    c.msg("OnPress", &E::press).msg("OnSelect", &E::select).msg("OnHover", &E::hover).msg("OnTooltip", &E::tooltip);
    c.msg("OnClick", &E::click).msg("OnDoubleClick", &E::doubleClick).msg("OnLongPress", &E::longPress);
    c.msg("OnDragStart", &E::dragStart).msg("OnDrag", &E::drag).msg("OnDragEnd", &E::dragEnd).msg("OnDrop", &E::drop);
    c.msg("OnDragOver", &E::over).msg("OnDragOut", &E::out).msg("OnScroll", &E::scroll);
  }

 private:
  void note(const std::string& what) {
    heard += (heard.empty() ? "" : " ") + name() + "." + what;
    if (then) std::exchange(then, nullptr)();
  }
  void note(const std::string& what, const Value& with) { note(what + "(" + with.text() + ")"); }
  void press(bool on) { note("press", int(on)); }
  void select(bool on) { note("select", int(on)); }
  void hover(bool on) { note("hover", int(on)); }
  void tooltip(bool on) { note("tooltip", int(on)); }
  void click() { note("click"); }
  void doubleClick() { note("double"); }
  void longPress() { note("long"); }
  void dragStart() { note("start"); }
  void drag(Vec2 delta) { note("drag", int(delta.x)); }
  void dragEnd() { note("end"); }
  void drop(SceneObject* dragged) { note("drop", dragged); }
  void over(SceneObject* dragged) { note("over", dragged); }
  void out(SceneObject* dragged) { note("out", dragged); }
  void scroll(float notches) { note("scroll", notches); }
};

struct TouchStage {
  static constexpr Vec2 kScreen{800, 600};
  static constexpr float kStep = 1.f / 32;  // seconds a frame

  TouchManager touches;
  SceneObject& root = *SceneObject::make("root");
  UIPanel* panel = nullptr;
  UICamera* camera = nullptr;

  TouchStage() {
    setResolution(int(kScreen.x), int(kScreen.y), false);
    setManualStep(kStep);
    touches.InitSingleton();
    root.setLayer(layerByName("UI"));
    root.add<UIRoot>();
    panel = &root.add<UIPanel>();
    Camera& lens = PlumeTools::AddChild_Plume<Camera>(&root);
    lens.orthographic = true;
    lens.orthographicSize = 1;
    lens.nearPlane = -10, lens.farPlane = 10;
    lens.setEnabled(false);  // nothing is looked at
    camera = &lens.object().add<UICamera>();
    wait(0.5f);  // the last test's taps are long ago
  }
  ~TouchStage() {
    input::feedFocusLost();
    frames(3);
    destroyEverything();
    freeDeadMemory();
    heard();
    setSetting("input", "");
    setTimeScale(1);
    setManualStep(0);
  }

  // A widget with a pick box and an ear.
  SceneObject& box(const std::string& name, Vec2 at, int32_t depth = 0, Vec2 size = {100, 100},
                   SceneObject* parent = nullptr) {
    UIWidget& widget = PlumeTools::AddWidget<UIWidget>(parent ? parent : &root, depth);
    widget.setName(name);
    widget.SetDimensions(int32_t(size.x), int32_t(size.y));
    widget.transform().setLocalPosition(Vec3(at, 0));
    widget.object().add<BoxCollider2DQuick>().size = size;
    widget.object().add<NoticeEar>();
    return widget.object();
  }
  // What the ears have heard since the last call.
  static std::string heard() { return std::exchange(NoticeEar::heard, ""); }

  void frames(int count = 1) {
    while (count-- > 0) {
      runFrame();
      touches.SingletonUpdate(float(gameTime()), deltaTime());
    }
  }
  void wait(float seconds) { frames(int(std::ceil(seconds / kStep))); }

  // Each of these takes a frame.
  static Vec2 onScreen(Vec2 at) { return at + kScreen / 2.f; }
  void finger(TouchPhase phase, Vec2 at, int id = 0) {
    input::feedTouch(id, phase, onScreen(at));
    frames();
  }
  void down(Vec2 at, int id = 0) { finger(TouchPhase::Began, at, id); }
  void move(Vec2 to, int id = 0) { finger(TouchPhase::Moved, to, id); }
  void up(Vec2 at, int id = 0) { finger(TouchPhase::Ended, at, id); }
  void key(Key key, bool down) {
    input::feedKey(key, down);
    frames();
  }
  void mouse(Vec2 to) {
    input::feedMouse(onScreen(to));
    frames();
  }

  void tap(Vec2 at) {
    down(at);
    up(at);
  }
  void strike(Key which) {
    key(which, true);
    key(which, false);
  }
  // From now on the mouse is a mouse, not a finger; it has clicked on a corner.
  void useMouse() {
    setSetting("input", "mouse");
    mouse(kScreen / -2.f);
    strike(Key::Mouse0);
    wait(0.5f);
    heard();
  }
};

}  // namespace client
