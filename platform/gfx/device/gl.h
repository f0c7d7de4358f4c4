// The driver's functions and names.
#pragma once

// The second header needs the first.
// clang-format off
#include <GLES3/gl3.h>
#include <GLES2/gl2ext.h>
// clang-format on
