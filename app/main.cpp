// The client. ./play builds and starts it.
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <exception>
#include <optional>
#include <string>
#include <system_error>

#include "app/Classes.h"
#include "app/TestCard.h"
#include "app/config/CodeLoader.h"
#include "app/startup/Game.h"
#include "core/Hooks.h"
#include "core/ShellHooks.h"
#include "core/config/BuildConfig.h"
#include "core/log/CLog.h"
#include "luabridge/Bridges.h"
#include "luabridge/system/CommonBridge.h"
#include "platform/app/loop.h"
#include "platform/app/paths.h"
#include "platform/app/settings.h"
#include "platform/app/window.h"
#include "platform/assets/resources.h"
#include "platform/base/console.h"
#include "platform/base/error.h"
#include "platform/base/image.h"
#include "platform/base/log.h"
#include "platform/base/number.h"
#include "platform/classes.h"
#include "platform/io/file.h"
#include "platform/object/scene_object.h"
#include "platform/phone/system.h"
#include "platform/registry/registry.h"
#include "resources/tables/EncryptResInfo.h"
#include "tools/Tools.h"
#include "tools/scenes/TestScene.h"

namespace client {
namespace {

struct Options : LoopOptions {
  std::string scene;  // a test scene in place of the game
};

// What each one does stands in ./play. Nothing when the arguments make no sense.
std::optional<Options> parse(int count, char** arguments) {
  Options options;
  // The console starts quiet, and nothing below makes it quiet again. So --verbose and --scene
  // open it wherever they stand among the arguments.
  setQuietConsole(true);
  for (int i = 1; i < count; ++i) {
    const std::string name = arguments[i];
    if (name == "--headless") {
      options.headless = true;
      continue;
    }
    if (name == "--verbose") {
      setQuietConsole(false);
      continue;
    }
    // Each name that gets this far needs a value, and ++i moves on to it. With "--frames" as the
    // last argument, i reaches count and the whole line is refused; so is an unknown name that
    // stands last.
    if (++i == count) return {};
    const std::string value = arguments[i];
    if (value.empty()) return {};
    if (name == "--frames") {
      // Text that is no number becomes 0 and fails the same range check as a real 0, so "abc", "0"
      // and "-5" are all refused.
      options.frames = parseInt32(value).value_or(0);
      if (options.frames < 1) return {};
    } else if (name == "--step") {
      options.step = parseDouble(value).value_or(0);
      // The range is written as a negated condition so that NaN is refused too: each comparison
      // with it is false. 3600 is still accepted, 0 is not.
      if (!(options.step > 0 && options.step <= 3600)) return {};
    } else if (name == "--until") {
      options.until = value;
    } else if (name == "--shot") {
      options.shot = value;
    } else if (name == "--log") {
      options.log = value;
    } else if (name == "--input") {
      options.input = value;
    } else if (name == "--sound") {
      options.sound = value;
    } else if (name == "--scene") {
      options.scene = value;
      setQuietConsole(false);  // tools answer on the console
    } else if (name == "--size") {
      const auto size = parseWindowSize(value);
      if (!size) return {};
      std::tie(options.width, options.height) = *size;
    } else {
      return {};
    }
  }
  return options;
}

// A game is installed.
bool hasWorld() {
  // A lasting side effect besides the answer: the key stays set after this check. It is set before
  // the encoded name is asked for.
  EncryptResInfo::s_PackResKey = BuildConfig::GetCurPackResKey();
  return fileExists(assetsFolder() + "/" + EncryptResInfo::GetEncodeStr("buildconfig.txt"));
}

// The try spans the whole function, so a picture that can't be read or decoded costs only the icon
// and the start goes on. A missing file is no error and isn't logged.
void showIcon() try {
  if (const std::string file = assetsFolder() + "/icon.png"; fileExists(file))
    setWindowIcon(decodePicture(readFile(file)));
} catch (const std::exception& e) {
  logException("The window's icon", e);
}

// Why one of the writable folders can't be made or written, or what is kept there for the player can't be read; "" when
// all is well.
std::string faultOfFolders() try {
  // Gives "" when the rights are there, else the path and the system's reason, which is the form
  // that the loops below return.
  const auto fault = [](const std::string& path, int rights) {
    return ::access(path.c_str(), rights) == 0 ? "" : path + ": " + std::generic_category().message(errno);
  };
  // Making a file in a folder takes the right to write and the right to search it, hence both
  // flags.
  for (const std::string& folder : {persistentFolder(), temporaryFolder()})
    if (const std::string why = fault(folder, W_OK | X_OK); !why.empty()) return why;
  // A file that doesn't exist yet passes. A preferences.json that can only be read passes as well,
  // while settings.a has to be writable too.
  for (const auto& [name, rights] : {std::pair("/preferences.json", R_OK), {"/settings.a", R_OK | W_OK}})
    if (const std::string path = persistentFolder() + name; fileExists(path))
      if (const std::string why = fault(path, rights); !why.empty()) return why;
  return "";
} catch (const IoError& e) {
  return e.what();
}

// Returns the exit code: 1 when the folders are unusable, else what the loop gives. Exceptions go
// up to main.
int run(Options options, char** arguments) {
  reportCrashes();
  loadSettings(dataFolder() + "/settings.json");  // what the game came with; the player's own settings count more
  // Read after loadSettings, so that a name in that file counts; "Client" stands in when there is
  // none. The fault window below needs the title already.
  options.title = setting("app.name", "Client");
  if (const std::string fault = faultOfFolders(); !fault.empty()) {
    const std::string text = "The game can't save anything on this device.\n" + fault;
    std::fprintf(stderr, "%s\n", text.c_str());
    if (!options.headless) showFault(options.title, text);
    return 1;
  }
  startCodeLoader(arguments);
  // The hooks are bound before the loop is prepared and the first scene object is made, so
  // whatever calls through them from there on reaches the app's functions.
  hooks().appLog = bind<&CLog::Info>();
  hooks().bindBridges = bind<&bindBridges>();
  shellHooks().reportError = bind<&CommonBridge::ReportErrorInFocus>();
  prepareLoop(options);
  showIcon();
  // Templates name their components by class, so both registrations come before builtIn() and
  // before the first object is made.
  registerPlatformClasses();
  registerAppClasses();
  installTools();
  builtIn();  // nothing can be shown without them
  // Asked even when a test scene is wanted, because hasWorld also sets the resource key. Moving
  // the call into the branch below would leave the key unset for test scenes.
  const bool installed = hasWorld();
  if (!options.scene.empty())
    StartTestScene(options.scene);
  else if (installed)
    SceneObject::make("Game")->add<Game>();
  else
    SceneObject::make("TestCard")->add<TestCard>();
  return runLoop(options);
}

}  // namespace
}  // namespace client

// Exit code 2 stands for bad arguments, 1 for an exception or unusable folders; otherwise the code
// is the loop's.
int main(int count, char** arguments) {
  const auto options = client::parse(count, arguments);
  if (!options) {
    std::fputs("These options make no sense; ./play --help explains them.\n", stderr);
    return 2;
  }
  try {
    return client::run(*options, arguments);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
