// What ships with the program and is there before anything is downloaded: the folder assets/resources as a bundle that
// is always open. The setting "folders.resources" names another folder.
//
//   SceneObject* dialog = builtIn().load<SceneObject>("ui_first_alert");   // by path, without extension
#pragma once

#include "platform/assets/bundle.h"

namespace platform {

Bundle& builtIn();

}  // namespace platform
