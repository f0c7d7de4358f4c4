// The steps of the start-up that read the configuration: buildconfig.txt of the installation; from the server ver.txt,
// which says whether this device tests or reviews the game; then the start configuration for that group; and the list
// of skins that it names.
#pragma once

#include <string>

#include "app/startup/InitCommandQueue.h"
#include "platform/io/web_request.h"

namespace client {

class InitBuildConfigStep final : public InitProcessStep {
 public:
  InitBuildConfigStep() : InitProcessStep(eInitStep::InitBuildConfigStep) {}
  void Start() override;

 private:
  void OnLoaded();
};

// A file of the configuration's server, asked of all its sources at once; the first good answer counts.
class ConfigFileStep : public InitProcessStep {
 public:
  using InitProcessStep::InitProcessStep;
  void Start() override;

 protected:
  virtual std::string FileName() const = 0;
  // What it does when nothing is updated.
  virtual void OnSkipped() {}
  // Takes the file, or throws BadData.
  virtual void ParseConfig(const std::string& text) = 0;
  // All sources failed, the last by this request.
  virtual void OnRequestsFailed(const WebRequest& request) = 0;
  virtual void OnBadFile(const std::string& error) = 0;

  // Whether this was the last source.
  bool CountFailure() { return ++failCount >= totalCount; }
  void Ask(const std::string& loadingText, const std::string& dialog);

 private:
  void OnLoadComplete(WebRequest& request);

  double startTime = 0;
  size_t failCount = 0, totalCount = 0;
};

class VerConfigStep final : public ConfigFileStep {
 public:
  VerConfigStep() : ConfigFileStep(eInitStep::VerConfigStep) {}

 protected:
  std::string FileName() const override;
  void ParseConfig(const std::string& text) override;
  void OnRequestsFailed(const WebRequest& request) override;
  void OnBadFile(const std::string& error) override;
};

class StartConfigStep final : public ConfigFileStep {
 public:
  StartConfigStep() : ConfigFileStep(eInitStep::StartConfigStep, {eInitStep::VerConfigStep}) {}

 protected:
  std::string FileName() const override;
  void OnSkipped() override;
  void ParseConfig(const std::string& text) override;
  void OnRequestsFailed(const WebRequest& request) override;
  void OnBadFile(const std::string& error) override;
};

// Android only.
class SkinConfigStep final : public InitProcessStep {
 public:
  SkinConfigStep() : InitProcessStep(eInitStep::SkinConfigStep, {eInitStep::StartConfigStep}) {}
  void Start() override;

 private:
  void OnUpdated(int32_t);
};

}  // namespace client
