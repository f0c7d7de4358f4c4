// What a property of a material file holds.
#pragma once

#include "core/Enum.h"

namespace client {

CLIENT_ENUM(eVarnelShaderPropertyType, eVector = 0, eFloat = 1, eTexEnv = 2, eRGBAlphaTex = 11, eUndefined = 100);

struct VarnelShaderPropertyType {
  static eVarnelShaderPropertyType Int2Type(int32_t value) {
    return (value >= 0 && value <= 2) || value == 11 ? eVarnelShaderPropertyType(value)
                                                     : eVarnelShaderPropertyType::eUndefined;
  }
};

}  // namespace client
