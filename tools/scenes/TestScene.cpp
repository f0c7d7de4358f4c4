#include "tools/scenes/TestScene.h"

#include "engine/Classes.h"
#include "platform/app/loop.h"
#include "platform/assets/bundle.h"
#include "platform/assets/scenes.h"
#include "platform/gfx/debug/debug_draw.h"
#include "platform/io/file.h"
#include "platform/io/main_queue.h"

namespace client {

using namespace platform;

void StartTestScene(const std::string& file) {
  constexpr std::string_view extension = ".scene.json";
  if (!file.ends_with(extension) || !fileExists(file)) throw IoError("there is no scene " + file);
  registerEngineClasses();
  const std::string folder = parentFolder(file), name = fileName(file);
  Bundle::openFolder(folder.empty() ? "." : folder, "scene");
  const auto request = loadScene(name.substr(0, name.size() - extension.size()));
  runOnMain([request] {
    if (request->failed()) quit(1);
  });
  debug::setDrawing(true);
}

}  // namespace client
