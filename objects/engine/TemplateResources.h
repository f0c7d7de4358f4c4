// The resources that models and effects are instantiated from.
#pragma once

#include "resources/templates/IEngineGameObjectResource.h"

namespace client {

class ModelResource final : public IEngineGameObjectResource {
 public:
  using IEngineGameObjectResource::IEngineGameObjectResource;
};

class EffectResource final : public IEngineGameObjectResource {
 public:
  using IEngineGameObjectResource::IEngineGameObjectResource;
};

}  // namespace client
