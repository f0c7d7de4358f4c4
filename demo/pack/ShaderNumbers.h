// The numbers by which files name shaders and their properties, as assets/shaders has them.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

class CsvWrapperManager;
class ShaderManager;

struct ShaderNumbers {
  ShaderNumbers();

  std::string table;  // "shaderindex", as text
  Bytes properties;   // "shaderpropertyinfo"

  // Gives them to the managers that writers and readers of materials ask.
  void install(CsvWrapperManager& tables, ShaderManager& shaders) const;
};

}  // namespace client
