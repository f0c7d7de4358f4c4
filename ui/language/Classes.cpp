#include "ui/Classes.h"

#include "core/Classes.h"
#include "platform/registry/registry.h"
#include "ui/language/ImageLocalization.h"
#include "ui/language/LabelLocalization.h"
#include "ui/language/LanguageSingleton.h"
#include "ui/language/Localization.h"
#include "ui/language/UILabelMark.h"
#include "ui/language/UILocalize.h"

namespace client {

DESCRIBE(Localization) {
  c.name("Localization").open("Inst", +[] { return std::make_shared<StandIn>(); });
  c.fn("Get", +[](const std::string& key) { return Localization::Inst().Get(key); });
  FOR_SCRIPTS(GetImageText);
}

void registerLanguageClasses() {
  registerClass<ImageLocalization>();
  registerClass<ImageLocalizationEx>();
  registerClass<LabelLocalization>();
  registerClass<LanguageSingleton>();
  registerStandIns<Localization>();
  registerClass<UILabelMark>();
  registerClass<UILocalize>();
}

}  // namespace client
