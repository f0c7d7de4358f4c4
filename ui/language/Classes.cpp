#include "ui/Classes.h"

#include "platform/registry/registry.h"
#include "ui/language/ImageLocalization.h"
#include "ui/language/LabelLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/UILabelMark.h"
#include "ui/language/UILocalize.h"

namespace client {

void registerLanguageClasses() {
  registerClass<ImageLocalization>();
  registerClass<ImageLocalizationEx>();
  registerClass<LabelLocalization>();
  registerClass<LanguageSingleton>();
  registerClass<UILabelMark>();
  registerClass<UILocalize>();
}

}  // namespace client
