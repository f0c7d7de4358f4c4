// A bank's file is the archive of its folder: a bank.json (platform/media/studio.h) and the sounds that it names.
#pragma once

#include <optional>
#include <string>

#include "core/Platform.h"
#include "platform/base/bytes.h"

namespace client {

// None for one that the client couldn't play; the log tells why. It is tried in a sound studio of its own, so only
// programs that play nothing may call this.
std::optional<Bytes> BankOfFolder(const std::string& folder);

}  // namespace client
