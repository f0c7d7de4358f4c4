// The steps of the start-up that bring the resources up to date, and find out whether there is an extra package for
// later.
#pragma once

#include <cstdint>
#include <string>

#include "app/startup/InitCommandQueue.h"
#include "platform/object/routine.h"

namespace client {

class Game;

class ResJinHuaStep final : public InitProcessStep {
 public:
  ResJinHuaStep() : InitProcessStep(eInitStep::ResFuHuaStep, {eInitStep::InitEngineStep, eInitStep::StartConfigStep}) {}
  void Start() override;

 private:
  void DoCheck();
  void OnCheckResUpdateHandler(bool needUpdate, int32_t res_version, int32_t packet_size);
  void OnOk();
  void OnResUpdateProgressHandler(int32_t type, float progress, int32_t packet_size, float download_speed);
  void OnFuHuaOver();
  void OnResUpdateError(const std::string& error);
  static Routine TellTrouble(Game&, std::weak_ptr<ResJinHuaStep> step);

  int32_t new_res_version = 0, downloadTimes = 0;
  double checkTime = 0, _lastUpdateTime = 0;
  bool begins = false;              // an update that has not told its progress yet
  bool checking = false;            // the servers are asked what is new
  bool bForceDownLoadResA = false;  // the installation came without the main package
};

class CheckExtraPackageStep final : public InitProcessStep {
 public:
  CheckExtraPackageStep() : InitProcessStep(eInitStep::CheckExtraPackageStep, {eInitStep::ResFuHuaStep}) {}
  void Start() override;

 private:
  void OnCheckResUpdate(bool exists, int32_t res_version, int32_t packet_size, int32_t downloaded_size);
};

}  // namespace client
