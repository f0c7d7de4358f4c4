// The driver's functions and names.
#pragma once

// clang-format off: the second header needs the first.
#include <GLES3/gl3.h>
#include <GLES2/gl2ext.h>
