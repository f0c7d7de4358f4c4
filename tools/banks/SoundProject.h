// SoundProject: the commands for a sound project, as buttons of a FieldPanel. Each answers what is to be logged.
#pragma once

#include <string>

#include "platform/object/component.h"
#include "tools/banks/FMODBuilder.h"

namespace client {

class SoundProject final : public Component {
 public:
  std::string project, platform = FMODPlatforms::s_Desktop;

  std::string Build();
  std::string ListEvents();  // of the banks that were built
  void OpenStudio();
  static void describe(ClassOf<SoundProject>& c);
};

}  // namespace client
