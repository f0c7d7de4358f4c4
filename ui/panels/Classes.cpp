/*
 * Makes the widgets, panels, draw calls, anchors and camera helpers of the interface known to the
 * platform's registry. One call of registerPanelClasses does it all, one registerClass for each
 * type; the function keeps no state and makes no objects of these types itself.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/panels/ChangeEffectRenderQ.h"
#include "ui/panels/UIAnchor.h"
#include "ui/panels/UICameraFitting.h"
#include "ui/panels/UIMergerDrawCall.h"
#include "ui/panels/UIPanel.h"
#include "ui/panels/UIRoot.h"
#include "ui/panels/UIWidget.h"

namespace client {

void registerPanelClasses() {
  registerClass<AnchorPoint>();
  registerClass<VrnAttachFontInfo>();
  registerClass<UIRect>();
  registerClass<UIWidget>();
  registerClass<UIBlankWidget>();
  registerClass<UIPanel>();
  registerClass<UIRoot>();
  registerClass<UIDrawCall>();
  registerClass<UIMergerDrawCall>();
  registerClass<UIMergerDrawCallT2>();
  registerClass<UIAnchor>();
  registerClass<UIStretch>();
  registerClass<UIOrthoCamera>();
  registerClass<UIViewport>();
  registerClass<UISnapshotPoint>();
  registerClass<ChangeEffectRenderQ>();
}

}  // namespace client
