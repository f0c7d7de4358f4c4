// What the packer makes of tables, and asks of scripts.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

// The table pack of these text tables.
Bytes PackTables(const std::vector<std::string>& files);

// Throws SourceError when the script can't be read by the machine that will run it.
void CheckScript(const std::string& file);

}  // namespace client
