// Makes the files by which clients install and update their resources: version lists, packets, and the packages of an
// installation with their description.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

struct PackedFile {
  std::string name;  // folder and file, without version and extension
  int32_t version;
  int32_t type;  // of eResType
  Bytes content;
  int32_t resid = 0;  // of the resource
};

// A packet of an update, "diff_a_1to2_0.zip".
Bytes WriteUpdatePacket(const std::vector<PackedFile>& files);
// A package of an installation, "NAME.zip".
Bytes WriteInstalledPackage(const std::vector<PackedFile>& files);

// A line of a version list: what it tells of an update's packets, in their order, stands behind the two versions.
std::string VersionListLine(int32_t from, int32_t to, const std::string& sums);
std::string UpdateSums(const std::vector<Bytes>& packets);

struct InstalledPackage {
  std::string name;  // below the installation, without ".zip"
  std::vector<int32_t> resources;
};
// pack_desc.px. The extra resources are those that only the extra package brings.
Bytes WritePackDescription(const std::vector<InstalledPackage>& packages, const std::vector<int32_t>& extraResources,
                           bool hasExtraPackage);

}  // namespace client
