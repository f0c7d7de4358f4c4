// SplitPrefabLoader: reads an object template whose materials, animations and further templates are other resources.
#pragma once

#include "resources/loaders/PrefabLoader.h"

namespace client {

class SplitPrefabLoader final : public PrefabLoader {
 public:
  // In templates of the interface the needs are only noted: whoever owns them calls LoadRelativeResource of all
  // components once the master copy is there, and completes that.
  SplitPrefabLoader(std::string name, StreamPtr stream, bool bParseAtOnce, bool bIsUI = false)
      : PrefabLoader(std::move(name), std::move(stream), bParseAtOnce), m_bIsUI(bIsUI) {}

 protected:
  Steps LoadAnimation(AnimationConstructor& animation) override;
  Steps LoadMaterial(IRendererConstructor& renderer) override;
  void LoadSprite() override {}
  void LoadReferencePrefabs() override;
  void LoadReferencePrefabsInJoint() override;
  bool SetRelatResourceInTime() const override { return !m_bIsUI; }

 private:
  std::shared_ptr<IEngineGameObjectResource> ReadTemplate();

  const bool m_bIsUI;
};

}  // namespace client
