// What tests have compiled once, beside the standard headers.
#include <gtest/gtest.h>
