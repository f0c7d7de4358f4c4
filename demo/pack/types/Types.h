// The types of resources that the packer makes files for. A new one is a file of this folder and a line in Types.cpp.
#pragma once

#include "demo/pack/PackJob.h"

namespace platform {
class Bundle;
class SceneObject;
class ZipWriter;
}  // namespace platform

namespace client {

class GltfFile;

struct PackType {
  eResType type;
  Bytes (*pack)(PackJob& job);
  // Further resources that come of the same source, like the clips of a figure. The packer gives them their numbers.
  std::vector<SourceRow> (*alsoYields)(const SourceRow& one, const Sources& content) = nullptr;
};
// nullptr when nothing packs it.
const PackType* FindPackType(eResType type);

// --- For those who pack

// The number of the sound that has this event, and whether that plays on and on; 0 when none has.
int32_t SoundOfEvent(PackJob& job, const std::string& name, bool* loops = nullptr);

// Opens everything in the bundle as the client will; throws SourceError for the first fault.
void CheckBundle(Bundle& bundle, const std::string& source);

// The bundle of these files, checked. Others find it by the resource's name, whatever its file is called.
Bytes FinishBundle(const PackJob& job, ZipWriter& files);

// The objects of a model or an effect, for as long as the call lasts.
void WithTemplateTree(PackJob& job, const ResInfo& row, const std::string& source,
                      const std::function<void(SceneObject& root)>& use);

// Stays open for further jobs, as a figure's clips are resources of their own, until another file is opened.
std::shared_ptr<GltfFile> OpenGltf(const std::string& path);

// From now on the managers exist that materials and templates are read and written with; there must be no others.
void NeedPackManagers();
void EndPackManagers();

}  // namespace client
