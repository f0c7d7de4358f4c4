// ParticleDissolutionBehaviour: tells the shader of the particles on its object how much of each is eaten away, from 0
// to 1: the older it is, the fainter it is, or both.
#pragma once

#include "components/KerrowBehaviour.h"
#include "core/Enum.h"

namespace platform {
class ParticleSystem;
}

namespace client {

CLIENT_ENUM(ControlMode, eLifeTime, eAlpha, eLifeTimeMultiAlpha);

class ParticleDissolutionBehaviour final : public KerrowBehaviour {
 public:
  ControlMode mConrtolMode = ControlMode::eLifeTime;

  void onStarted() override;
  void onLate() override;
  static void describe(ClassOf<ParticleDissolutionBehaviour>& c);

 private:
  Ref<ParticleSystem> PS;  // none unless it has a material
};

}  // namespace client
