// A bank's file is the archive of its folder: a bank.json (platform/media/studio.h) and the sounds that it names.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

// Throws BadData for one that the client couldn't play.
Bytes BankOfFolder(const std::string& folder);

}  // namespace client
