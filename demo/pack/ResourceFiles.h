// Makes the files of resources from their sources, as each type wants them.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"
#include "resources/ResInfo.h"

namespace client {

// Pictures, fonts, movies, object trees and views: a bundle of the file, or of all files of the folder. Shaders: the
// pack of that folder. Other types: the file itself. Throws SourceError for a source that can't be used.
Bytes PackResource(const ResInfo& row, const std::string& source);

// The table pack of these text tables.
Bytes PackTables(const std::vector<std::string>& files);

// Throws SourceError when the script can't be read by the machine that will run it.
void CheckScript(const std::string& file);

}  // namespace client
