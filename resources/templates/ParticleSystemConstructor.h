// ParticleSystemConstructor: a particle system as a template's file holds it.
#pragma once

#include "resources/templates/ScriptConstructors.h"

namespace client {

class ParticleSystemConstructor final : public IOutterConstructor {
 public:
  eGOOComponent GooCompType() const override { return eGOOComponent::eParticleSystem; }

 protected:
  Component* Make(SceneObject& node, KerrowStream& data) override;

 private:
  void LoadRenderer(SceneObject& node, KerrowStream& data);
  void LoadMaterial(SceneObject& node, KerrowStream& data);
};

}  // namespace client
