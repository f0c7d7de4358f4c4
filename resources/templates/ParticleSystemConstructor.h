// ParticleSystemConstructor: a particle system of a template. All instances share its material.
#pragma once

#include "resources/templates/ParticleSystemData.h"
#include "resources/templates/ScriptConstructors.h"

namespace client {

// Reads a particle system of a template and builds it on a node, with one material whose texture
// follows later.
class ParticleSystemConstructor final : public IOutterConstructor {
 public:
  bool LoadData(KerrowStream data) override { return mParticleData.Load(data); }
  // Does nothing until Make has made the material and HasNeeded agrees, so Complete may call it
  // early and again.
  void SetDataToInstantiate(const InstantiatedObjects&) override {
    if (m_sharedMat && HasNeeded()) mParticleData.SetTexture(*m_sharedMat, Needed());
  }
  eGOOComponent GooCompType() const override { return eGOOComponent::eParticleSystem; }

 protected:
  Component* Make(SceneObject& node, KerrowStream&) override {
    auto& particles = node.add<ParticleSystem>();
    m_sharedMat = Own(mParticleData.MakeMaterial());
    // Here -1 stands for a built-in mesh; ParticleLoader passes 0.
    mParticleData.Instantiate(particles, -1, m_fGetMesh).setSharedMaterial(m_sharedMat.get());
    return &particles;
  }

 private:
  ParticleSystemData mParticleData;
  Ref<Material> m_sharedMat;
};

}  // namespace client
