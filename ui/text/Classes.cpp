/*
 * Enters the text widgets, fonts and input classes in the registry with one call, followed by what
 * registerPlumeText adds.
 */
#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/text/ChatFaceLabel.h"
#include "ui/text/UIComplexLabel.h"
#include "ui/text/UILabelExt.h"
#include "ui/text/UITextList.h"
#include "ui/text/VrnLabel.h"
#include "ui/text/fonts/BMFont.h"
#include "ui/text/fonts/BMSymbol.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/text/input/UIInput.h"
#include "ui/text/printer/PlumeTextForScripts.h"

namespace client {

void registerTextClasses() {
  // registerClass is a template over the class, so each entry needs the header that defines it
  // among the includes. The entries are in alphabetical order.
  registerClass<BMFont>();
  registerClass<BMGlyph>();
  registerClass<BMSymbol>();
  registerClass<ChatFaceLabel>();
  registerClass<UIComplexLabel>();
  registerClass<UIFont>();
  registerClass<UIInput>();
  registerClass<UIInputOnGUI>();
  registerClass<UILabel>();
  registerClass<UILabelExt>();
  registerClass<UITextList>();
  registerClass<VrnLabel>();
  registerPlumeText();
}

}  // namespace client
