// The world of views and their scripts, with the object "Game" and folders as a phone has them.
#pragma once

#include "app/Classes.h"
#include "core/config/BuildConfig.h"
#include "platform/app/settings.h"
#include "platform/io/thread.h"
#include "platform/registry/registry.h"
#include "tests/ui/views/view_world.h"

namespace client {

class StageWorld : public ViewWorld {
 protected:
  StageWorld() {
    registerAppClasses();
    game->setTag("Game");
    BuildConfig::CachePersistentDataPath = written;
    setSetting("folders.assets", installed);
    run("told = {} function tell(name) return CallBacks.add(function(what) told[#told + 1] = show_(name, what or '') "
        "end, true) end");
  }
  ~StageWorld() override {
    destroyNow(game);
    BuildConfig::CachePersistentDataPath.clear();
    setSetting("folders.assets", "");
  }

  // What callbacks of tell(name) have heard since the last question, once there are so many.
  std::string told(int count = 0) {
    EXPECT_TRUE(waitFor("#told >= " + std::to_string(count)));
    frame(), frame();
    const std::string all = value("(table.concat(told, ','):gsub(' ,', ','):gsub(' $', ''))");
    run("told = {}");
    return all;
  }
  // Forgets all errors.
  bool loggedError(const std::string& part) {
    return std::ranges::any_of(std::exchange(errors, {}), [&](const std::string& e) { return e.find(part) != e.npos; });
  }
  bool refuses(const std::string& call) { return !is("pcall(function() " + call + " end)"); }

  const std::string written = ViewSources::home.path + "/Android/data/files",
                    installed = ViewSources::home.path + "/assets";
  const Ref<SceneObject> game = SceneObject::make("Game");
};

}  // namespace client
