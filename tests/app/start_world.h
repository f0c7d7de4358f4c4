// A fixture for the start-up: a loading screen, a content server at the address that the configuration names, and steps
// that run against it.
#pragma once

#include "app/startscreens/FirstAlert.h"
#include "app/startscreens/FirstMeet.h"
#include "core/config/BuildConfig.h"
#include "core/config/GlobalConfig.h"
#include "core/config/StartConfig.h"
#include "core/log/CLog.h"
#include "core/storage/SettingBridge.h"
#include "platform/assets/resources.h"
#include "platform/classes.h"
#include "platform/phone/plugin.h"
#include "platform/startui/widgets.h"
#include "tests/app/web_world.h"

namespace client {

// The settings, BuildConfig, StartConfig and the plug-in script are shared by the whole process.
// The constructor therefore brings them to a known state before each test and the destructor
// undoes what later tests could trip over.
class StartWorld : public WebWorld {
 protected:
  static void SetUpTestSuite() { registerPlatformClasses(); }

  StartWorld() {
    // The configuration goes on naming port 80, and this rule leads such connections to the port
    // that the test server really got.
    setSetting("connect", "127.0.0.1:80 > 127.0.0.1:" + std::to_string(server.port()));
    setSetting("folders.assets", home.path + "/installed");
    // The log lives on there.
    for (const std::string& file : listFiles(persistentFolder())) deleteFile(file);
    for (const std::string& folder : listFolders(persistentFolder()))
      if (!folder.ends_with("CLOG")) deleteFolder(folder);
    // Values read earlier would outlive the deleted file, so the settings are read anew after the
    // deletion.
    SettingBridge::Reload();
    BuildConfig::StaticInit();
    BuildConfig::isInnerNet = true;  // no reports
    BuildConfig::fuhua = true;
    BuildConfig::cdnIpAddressList = {"127.0.0.1"};
    BuildConfig::cdnIpResCatalog.clear();
    BuildConfig::CdnUrl = BuildConfig::ZLUrl = "http://127.0.0.1:80";
    BuildConfig::appVersionStr = "1";
    BuildConfig::StartConfigCeshi = BuildConfig::StartConfigKaoShi = false;
    GlobalConfigIP::s_sourceAddress.clear();
    StartConfig::loadedConfig = false;
    Json plugin = plugin::defaultScript();
    // A restart is merely logged. The test process lives on and can look for "plug-in:
    // RestartApplication".
    plugin.set("RestartApplication", parseJson(R"({"do": "log"})"));
    plugin::setScript(plugin);
  }
  ~StartWorld() override {
    CLog::logger().InitFileInfo();
    BuildConfig::isInnerNet = false;
    BuildConfig::appVersionStr = "1";
    BuildConfig::_resVersion = 0;
    FirstMeet::Unload();
    builtIn().unload(true);
    plugin::setScript(plugin::defaultScript());
    BuildConfig::CachePersistentDataPath.clear();
    setSetting("folders.assets", "");
    setSetting("connect", "");
    SettingBridge::Reload();
  }

  struct Done : InitProcessStep {
    using InitProcessStep::InitProcessStep;
    void Start() override { Finish(); }
  };

  // After those that it needs.
  void run(std::shared_ptr<InitProcessStep> step) {
    finished = false;
    queue.Clear();
    queue.OnComplete = [this] { finished = true; };
    // A step waits for the stages in its prestage. For {1, 2}, two Done steps with these stages go
    // first and end at once. The step is read here and moved into the queue only afterwards.
    for (const int32_t stage : step->prestage) queue.AddCommand("", std::make_shared<Done>(stage), step->silent);
    queue.AddCommand("step", std::move(step), InitProcessStep::silent);
    queue.DoCommand();
  }

  // What the next dialog says; "" when none comes.
  static std::string dialog() {
    return waitFor([] { return FirstAlert::Instance() != nullptr; }) ? FirstAlert::Instance()->Content() : "";
  }
  // Needs an open dialog, so tests wait with dialog() first. The handler runs inside this call.
  static void click(const char* button) {
    const auto* found = FirstAlert::Instance()->transform().find(button);
    found->object().get<startui::Button>()->clicked();
  }

  void break_(const std::string& path) {
    server.on(path, [](const Request&) { return Answer{.status = 404}; });
  }

  // For what is installed.
  struct Folder {
    // The process id keeps test programs that run side by side apart. As home is declared before
    // the queue, the folder goes after the queue and its steps.
    const std::string path = temporaryFolder() + "/start" + std::to_string(getpid());
    ~Folder() { deleteFolder(path); }
  } const home;
  InitCommandQueue queue;
  bool finished = false;
};

}  // namespace client
