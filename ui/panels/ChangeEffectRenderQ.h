// ChangeEffectRenderQ: lets an effect in the interface be drawn above the panel that it lies in.
#pragma once

#include "components/KerrowBehaviour.h"

namespace client {

class UIPanel;

class ChangeEffectRenderQ final : public KerrowBehaviour {
 public:
  Ref<UIPanel> m_Target;  // none: the nearest one above, from its start on
  int32_t m_StepQ = 1;    // how far above

  // It counts from the next ChangeRenderQ.
  void SetStep(int32_t step) { m_StepQ = step; }
  // For all renderers on and below that object.
  void ChangeRenderQ(SceneObject& go) const;

  void onStarted() override;
  void onLate() override;
  static void describe(ClassOf<ChangeEffectRenderQ>& c);

 private:
  int32_t panelOrder() const;
  int32_t m_panelOrder = 0;  // when it last looked
};

}  // namespace client
