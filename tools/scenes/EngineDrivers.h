// Components that start the engine in a test scene, without the shell: no scripts and no updates, only what is
// installed. A scene has one of them.
#pragma once

#include <memory>
#include <string>

#include "core/Platform.h"
#include "platform/base/math.h"
#include "platform/object/component.h"

namespace client {

class DisplayObjectVx;
class EngineBridge;
class TestCaseManager;

class EngineDriver : public Component {
 public:
  ~EngineDriver() override;
  // In development mode there is no resource table, so nothing is loaded by its number.
  bool UseDevelop = false;

  void onStarted() override;
  void onUpdate() override;
  void onLate() override;
  void onDestroyed() override;
  static void describe(ClassOf<EngineDriver>& c);

 protected:
  EngineDriver();
  virtual void onEngineReady() {}  // with its tables and shaders

  std::unique_ptr<EngineBridge> m_Engine;
  bool m_bEngineStart = false;

 private:
  void OnEngineInitOK();
  void begin();
};

// Only lets the engine run, for tools that play effects.
class EffectElementRunInGameMode final : public EngineDriver {
 public:
  EffectElementRunInGameMode() { UseDevelop = true; }
  static void describe(ClassOf<EffectElementRunInGameMode>& c);
};

// Buttons that make figures, a floor and a view, and change a suit. The view goes below the object "UIRoot".
class Release : public EngineDriver {
 public:
  void onStarted() override;
  void onGui() override;
  static void describe(ClassOf<Release>& c);

 protected:
  struct Button {
    float y;
    const char* label;
    void (Release::*action)();
  };
  virtual void press(const Button& button) { (this->*button.action)(); }
  static bool addSuitRow();  // false when it is there already
  void NewSuit();

 private:
  uint32_t create(int32_t displayId, Vec2 at, int32_t shaderId);
  void NPC();
  void Display();
  void NewScene();
  void DeleteDisplay();
  void ShowView();
  void ChangeBody();
  void ChangeHair();
  void changeSuit(int32_t part, bool& toFirst);
  void ShowVisibleBound();

  uint32_t m_npc = 0, m_mainRole = 0, _suit_test = 0;  // displays
  bool bBody = true, hair = true;
};

// The same in development mode, where nothing can be made: its buttons only add the suit's row. It logs what is typed.
class demo final : public Release {
 public:
  demo() { UseDevelop = true; }

  void onStarted() override;
  void onDisabled() override;
  void onGui() override;
  static void describe(ClassOf<demo>& c);

 private:
  void press(const Button& button) override;
  Routine endFrames();
};

// The cases of TestCaseManager as buttons, a row for each group, below the text that they are given.
class TestCaseHarness final : public EngineDriver {
 public:
  TestCaseHarness();
  ~TestCaseHarness() override;

  void onGui() override;
  void onDestroyed() override;
  static void describe(ClassOf<TestCaseHarness>& c);

 private:
  void onEngineReady() override;

  std::unique_ptr<TestCaseManager> m_cases;
  std::string m_param;
};

}  // namespace client
