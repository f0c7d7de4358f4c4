// Components that fix the order in which an effect's transparent layers are drawn, by their materials' queues.
#pragma once

#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "core/Platform.h"
#include "platform/object/component.h"

namespace platform {
class Renderer;
}

namespace client {

// When it starts, puts the materials of its object into one queue: a mesh's shared one, and the private ones of
// particles and trails.
class RenderLayer : public Component {
 public:
  int32_t v_CurLayer = 0;  // the queue; up to 999 it is counted from 3000

  int32_t F_GetRenderLayer();

  void onStarted() override;
  static void describe(ClassOf<RenderLayer>& c);

 protected:
  virtual bool changesShared() const { return false; }
};

// The same with the shared ones of all three.
class RenderLayerShare final : public RenderLayer {
 public:
  static void describe(ClassOf<RenderLayerShare>& c);

 private:
  bool changesShared() const override { return true; }
};

// Gives shared materials queues of their own: of those that it finds in one queue, each goes one further above it.
class EffectMatRQMgr {
 public:
  static EffectMatRQMgr& Instance();
  // A material that it has met before keeps what it got then.
  void ReSetMatRQ(const Renderer& ren);

 private:
  std::unordered_map<int32_t, int32_t> m_raised;  // how many, by the queue that they had
  std::unordered_set<int32_t> m_met;              // instance ids
};

// Has that done for its renderers when it is made, so that the first is drawn last.
class EffectRendererComponent final : public Component {
 public:
  std::vector<Ref<Renderer>> RenderList;

  void onCreated() override;
  static void describe(ClassOf<EffectRendererComponent>& c);
};

}  // namespace client
