// The errors that the engine layer raises for programming mistakes and for input that breaks its format.
// Everything else is logged and answered with a neutral value.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/base/error.h"

namespace client {

// An operation that a subclass must provide was called on one that doesn't.
struct AbstractMethodError : Error {
  AbstractMethodError() : Error("An abstract method was called!") {}
};

// A read needs more bytes than are left, or an index, type number or enumeration value lies outside its range.
struct OutOfRanceError : OutOfRange {
  explicit OutOfRanceError(const std::string& what = "") : OutOfRange(what + "超出允许的范围") {}
};

// A read on a write-only stream.
struct IOErrorUnAllowRead : Error {
  explicit IOErrorUnAllowRead(const std::string& what = "") : Error(what + "Stream only can Write!") {}
};

// A write on a read-only stream.
struct IOErrorUnAllowWrite : Error {
  explicit IOErrorUnAllowWrite(const std::string& what = "") : Error(what + "Stream only can Read!") {}
};

}  // namespace client
