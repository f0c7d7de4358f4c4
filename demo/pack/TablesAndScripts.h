// What the packer makes of tables, and asks of scripts.
#pragma once

#include <string>
#include <vector>

#include "core/Platform.h"
#include "demo/pack/PackJob.h"
#include "platform/base/bytes.h"

namespace client {

// The table pack of these text tables.
Bytes PackTables(const std::vector<std::string>& files);

// Throws SourceError when the script can't be read by the machine that will run it.
void CheckScript(const std::string& file);

// Throws for a display that the client would pass over without a word: its model or event tree doesn't exist, or that
// tree plays what the model lacks.
void CheckDisplays(const Sources& content, const std::vector<SourceRow>& all);

}  // namespace client
