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

// Throws for what would go wrong in the client without a word: a display's model, event tree or equipment doesn't
// exist, the tree plays what the model lacks, or the model is of quite another size than the display says. Of some
// figures the heights are known, by their names.
void CheckDisplays(const Sources& content, const std::vector<SourceRow>& all,
                   const std::map<std::string, float>& heights);

}  // namespace client
