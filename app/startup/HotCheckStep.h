// HotCheckStep: looks for newer versions while the game runs. If there are any, the player is asked to start anew, and
// the start brings them.
#pragma once

#include "app/startscreens/FirstMeet.h"
#include "app/startup/CodeSteps.h"
#include "core/config/BuildConfig.h"
#include "core/config/StartConfig.h"

namespace client {

class HotCheckStep : public InitProcessStep {
 public:
  void Start() override {
    if (IsCurrent()) return Finish();
    Report(100);
    FirstMeet::AlertNeedjinhua(bind<&HotCheckStep::OnOk>(me(this)));
  }

 protected:
  virtual bool IsCurrent() const = 0;
  virtual void OnOk() {
    Report(200);
    FirstMeet::Restart();
  }
};

class DllHotCheckStep final : public HotCheckStep {
  bool IsCurrent() const override { return !TarvicDiffJinHuaStep::IsDue() && !DllJinHuaStep::IsDue(); }
  void OnOk() override { FirstMeet::Restart(type + 300); }
};
class CsvAndResCheckStep final : public HotCheckStep {
  bool IsCurrent() const override { return BuildConfig::resVersion() >= StartConfig::resVersion; }
};
class LuaHotCheckStep final : public HotCheckStep {
  bool IsCurrent() const override { return BuildConfig::luaVersion() >= StartConfig::luaVersion; }
};

}  // namespace client
