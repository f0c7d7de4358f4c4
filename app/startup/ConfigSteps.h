// The steps of the start-up that read the configuration: buildconfig.txt of the installation; from the server ver.txt,
// which says whether this device tests or reviews the game; then the start configuration for that group; and the list
// of skins that it names.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/startup/InitCommandQueue.h"
#include "platform/io/web_request.h"
#include "platform/object/routine.h"

namespace client {

class HttpUtils;

class InitBuildConfigStep final : public InitProcessStep {
 public:
  InitBuildConfigStep() : InitProcessStep(eInitStep::InitBuildConfigStep) {}
  void Start() override;

 private:
  void OnLoaded();
};

// A file of the configuration's server, asked of all its sources at once; the first good answer counts, and a file that
// makes no sense is none. A step may ask for the next step's file, too, so that the player waits for both at the same
// time. A quiet one asks each source once, and is done also when there is no good answer.
class ConfigFileStep : public InitProcessStep {
 public:
  ConfigFileStep(int32_t stage, std::vector<int32_t> prestage, bool quiet)
      : InitProcessStep(stage, std::move(prestage)), quiet(quiet) {}
  void Start() override;

 protected:
  const bool quiet;

  virtual std::string FileName() const = 0;
  virtual std::string NextFileName() const { return ""; }  // as it usually is
  // What it does when nothing is updated.
  virtual void OnSkipped() {}
  // Takes the file, or throws BadData.
  virtual void ParseConfig(const std::string& text) = 0;
  // All sources failed, the last by this request, or by its file.
  virtual void OnRequestsFailed(const WebRequest& request) = 0;
  virtual void OnBadFile() = 0;

  void Ask(const std::string& loadingText, const std::string& dialog);

 private:
  struct Ahead {
    std::string name;
    std::vector<std::shared_ptr<WebRequest>> requests;
  };
  static std::vector<std::string> Urls(const std::string& name);
  static Ahead AskOnce(const std::string& name);
  void Load();
  void End();
  static Routine Take(HttpUtils&, std::shared_ptr<ConfigFileStep> me, Ahead there);
  void OnLoadComplete(WebRequest& request);
  bool Use(const WebRequest& answer);  // false: it makes no sense

  Ahead ahead;
  static inline Ahead handedOver;  // while one step ends and the next one begins
  double startTime = 0;
  size_t failCount = 0, totalCount = 0;
};

class VerConfigStep final : public ConfigFileStep {
 public:
  explicit VerConfigStep(bool quiet = false) : ConfigFileStep(eInitStep::VerConfigStep, {}, quiet) {}

 protected:
  std::string FileName() const override;
  std::string NextFileName() const override;
  void ParseConfig(const std::string& text) override;
  void OnRequestsFailed(const WebRequest& request) override;
  void OnBadFile() override;
};

class StartConfigStep final : public ConfigFileStep {
 public:
  explicit StartConfigStep(bool quiet = false)
      : ConfigFileStep(eInitStep::StartConfigStep, {eInitStep::VerConfigStep}, quiet) {}

 protected:
  std::string FileName() const override;
  void OnSkipped() override;
  void ParseConfig(const std::string& text) override;
  void OnRequestsFailed(const WebRequest& request) override;
  void OnBadFile() override;

 private:
  void ReadLines(const std::string& text, bool applies) const;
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
