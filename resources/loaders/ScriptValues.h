// The values of scripts' fields in template files.
#pragma once

#include "platform/base/value.h"

namespace client {

class KerrowStream;

// The value that follows this token: a number, text, vector, colour, rotation, rectangle, bool, or a list of these.
// None for tokens that mean something else.
platform::Value ReadScriptValue(KerrowStream& stream, int32_t token);

}  // namespace client
