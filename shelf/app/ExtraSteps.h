// Steps that an edition may add to the list in FirstMeet.cpp; the usual start uses neither.
#pragma once

#include <string>

#include "app/startup/InitCommandQueue.h"
#include "platform/object/routine.h"

namespace client {

class FirstLogoView;

// Asks the web for this device's address, which the groups of ver.txt are compared with. The setting
// "services.publicIp" names the services that tell it: "http://a.example|http://b.example/ip".
class InitLoaclIpStep final : public InitProcessStep {
 public:
  InitLoaclIpStep() : InitProcessStep(eInitStep::InitLoaclIpStep) {}
  void Start() override;
  // The first that one of them answers with; "" when none does. Blocks for up to two seconds a service.
  static std::string GetPublicIp();

 private:
  void OnInitIp(const std::string& address);
};

// Plays the logo movie; the start goes on behind it. A movie that is missing or broken holds nothing up.
class InitLogoMovieStep final : public InitProcessStep {
 public:
  InitLogoMovieStep() : InitProcessStep(eInitStep::InitLogoMovieStep) {}
  void Start() override;

 private:
  static Routine _DelayPass(FirstLogoView&, std::shared_ptr<InitLogoMovieStep> me);
  static Routine ReAcvity(FirstLogoView&, std::shared_ptr<InitLogoMovieStep> me);
  void End();
};

}  // namespace client
