// The steps of the start-up that make the game itself: settings of the process, the engine with all its managers, the
// scripts, shaders and tables. The last one hands over to the scripts.
#pragma once

#include "app/startup/InitCommandQueue.h"
#include "platform/object/routine.h"

namespace client {

class Game;

// Switches the team's latest tables off: the project's own are used.
class CenterDataStep final : public InitProcessStep {
 public:
  CenterDataStep() : InitProcessStep(eInitStep::CenterDataStep) {}
  void Start() override;
};

class InitGameStep final : public InitProcessStep {
 public:
  InitGameStep() : InitProcessStep(eInitStep::InitGameStep) {}
  void Start() override;

 private:
  static Routine DelayFinish(Game&, std::shared_ptr<InitGameStep> me);
};

class InitEngineStep final : public InitProcessStep {
 public:
  InitEngineStep() : InitProcessStep(eInitStep::InitEngineStep, {eInitStep::LuaFirstUnPackStep}) {}
  void Start() override;

 private:
  static Routine AddEngineSingleton(Game&, std::shared_ptr<InitEngineStep> me);
  void MakeEngine();
  void OnEngineInitOK();

  double engineInitTime = 0;
};

// Runs in three parts, each in its own time of a frame.
class InitLuaStep final : public InitProcessStep {
 public:
  InitLuaStep();
  void Start() override;

 private:
  void Do(void (InitLuaStep::*part)());
  void DoInitLua1();
  void DoInitLua2();
  void DoInitLua3();
  void LogTime(int32_t part) const;

  double engineInitTime = 0;
};

// Starts the scripts at once, from an archive that is unpacked first. The usual start doesn't use it.
class ReBootLuaStep final : public InitProcessStep {
 public:
  void Start() override;
  // They run, or there are none.
  static bool IsLuaInitOk();

 private:
  void OnUnpackCall(bool ok);
  void ReBootLua();
};

class InitShaderStep final : public InitProcessStep {
 public:
  InitShaderStep() : InitProcessStep(eInitStep::InitShaderStep) {}
  void Start() override;

 private:
  static Routine Load(Game&, std::shared_ptr<InitShaderStep> me);
  void OnLoaded();
};

class InitLazyCSVStep final : public InitProcessStep {
 public:
  InitLazyCSVStep() : InitProcessStep(eInitStep::InitLazyCSVStep, {eInitStep::InitLuaStep}) {}
  void Start() override;

 private:
  void OnResUpdateStepFinish(bool val);

  double engineInitTime = 0;
};

}  // namespace client
