// Stored templates and views also name fields that this program's classes don't have, above all those that only hold
// working state. Their values are read and dropped; any other unknown name refuses the template.
#pragma once

#include "core/Platform.h"
#include "platform/registry/registry.h"

namespace client {

// Of this class or of one that it derives from.
bool IsDroppedField(const ClassInfo& type, std::string_view name);

}  // namespace client
