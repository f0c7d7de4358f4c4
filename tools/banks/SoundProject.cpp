/*
 * Offers building, listing and editing a sound project as commands of a component. The project and
 * platform fields feed the commands, which leave the work to FMODBuilder, FMODLoader and
 * FModStudioStart and turn the results into text.
 */
#include "tools/banks/SoundProject.h"

#include "platform/base/text.h"
#include "platform/registry/registry.h"
#include "tools/banks/FMODLoader.h"

namespace client {

std::string SoundProject::Build() {
  if (!FMODBuilder::BuildFMODProject(platform, project)) return "The banks can't be built.";
  return "Built: " + join(FMODBuilder::GetResName(platform, project), ", ");
}

std::string SoundProject::ListEvents() {
  std::vector<std::string> names;
  // Names are enough here, so the banks needn't keep their bytes. When nothing could be loaded the
  // pointer is null and the answer is an empty list.
  if (const auto banks = FMODLoader::LoadBankCollection(platform, project, false))
    for (const auto& [name, event] : banks->m_soundEventMap) names.push_back(name);
  return "Events: " + join(names, ", ");
}

// Returns only when the editor is closed, and an IoError from starting it goes on to the caller.
void SoundProject::OpenStudio() { FModStudioStart::_StudioRun(FModStudioStart::StudioPath(), project); }

void SoundProject::describe(ClassOf<SoundProject>& c) {
  using T = SoundProject;
  // Fields and commands are listed by hand, so a new one has to be added here as well as in the
  // class.
  c.name("SoundProject").base<Component>().open("project", &T::project).open("platform", &T::platform);
  c.msg("Build", &T::Build).msg("ListEvents", &T::ListEvents).msg("OpenStudio", &T::OpenStudio);
}

}  // namespace client
