// Makes the files of resources from their sources, as each type wants them:
//
//   tex, font, plume, uiatlas, uifont, video    a bundle of the file, or of all files of the folder
//   model, effect                               an object template from a folder with NAME.tree.json and the pictures,
//                                               materials and meshes (.obj) that it refers to; "@pictures:glow" is
//                                               a picture of the content, which must be a resource for particles
//   material                                    a .material.json whose textures are called like resources
//   custom                                      the file itself
//   shader                                      the pack of the folder
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "resources/tables/ResInfo.h"

namespace client {

struct PackedResource {
  Bytes file;
  std::vector<int32_t> needs;  // other resources
};
// The number of the resource with this type and name; 0 when there is none.
using ResourceNumbers = std::function<int32_t(eResType type, const std::string& name)>;

// Has engine managers of its own: there must be no others while it packs models.
class ResourcePacker {
 public:
  explicit ResourcePacker(ResourceNumbers numbers);
  ~ResourcePacker();

  // Throws SourceError for a source that can't be used.
  PackedResource pack(const ResInfo& row, const std::string& source);

 private:
  struct Managers;
  PackedResource tokenFile(const ResInfo& row, const std::string& source);

  const ResourceNumbers numbers_;
  std::unique_ptr<Managers> managers_;  // from the first model on
};

// The table pack of these text tables.
Bytes PackTables(const std::vector<std::string>& files);

// Throws SourceError when the script can't be read by the machine that will run it.
void CheckScript(const std::string& file);

}  // namespace client
