// The values of scripts' fields in template files.
#pragma once

#include "platform/base/value.h"

namespace client {

class KerrowStream;

// The value that follows this token: a number, text, vector, colour, rotation, rectangle, bool, or a list of these.
// None for tokens that mean something else.
platform::Value ReadScriptValue(KerrowStream& stream, int32_t token);
// So many values of this token, one after the other. Bools come as 0 and 1, as our lists of bools are lists of bytes.
platform::ValueList ReadScriptValues(KerrowStream& stream, int32_t token, int32_t count);

}  // namespace client
