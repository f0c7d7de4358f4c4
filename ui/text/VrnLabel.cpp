/*
 * Turns the font info that it is handed into the label's active state, font size, local scale and
 * height.
 */
#include "ui/text/VrnLabel.h"

#include "core/Classes.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"
#include "ui/panels/UIScale.h"

namespace client {

VrnLabel::VrnLabel() { m_uiscale = std::make_unique<UIScale>(); }

void VrnLabel::_UseInfo(const VrnAttachFontInfo& info) {
  object().setActive(info.bShow);
  if (info.iFontSize > 0) setFontSize(info.iFontSize);
  const float scale = _FontSizeToScale();
  // The font size is a whole number, and the scale makes up the difference: fFontSize 21 at font
  // size 20 gives 1.05 times `scale`.
  if (fontSize() > 0) transform().setLocalScale(Vec3(scale * info.fFontSize / float(fontSize())));
  Vec3 position = transform().localPosition();
  position.y = scale * info.fDis + m_uiscale->m_fRadius;
  transform().setLocalPosition(position);
}

void VrnLabel::describe(ClassOf<VrnLabel>& c) {
  c.name("Varnel.CommonSystem.UICommon.UI.VrnLabel").base<UILabel>();
  FOR_SCRIPTS(_UseInfo);
}

}  // namespace client
