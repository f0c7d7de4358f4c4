// The batches in which quads are drawn together.
#pragma once

#include <cstdint>

namespace client {

enum class eCombineType : int32_t { eCT_Shadow = 1, eCT_ImageTrans, eCT_ImageUnTrans, eCT_Object, eCT_Error };

}  // namespace client
