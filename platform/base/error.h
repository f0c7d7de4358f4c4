// The exceptions of the engine layer. They travel to the next frame callback, message, routine step, load or script
// call, where they are logged and the frame goes on.
#pragma once

#include <stdexcept>
#include <string>

namespace platform {

// Base of all of them; what() is the text for the log.
struct Error : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A destroyed or never set object was used.
struct NullReference : Error {
  explicit NullReference(const std::string& what = "the object is destroyed or was never set") : Error(what) {}
};

// A value, argument or member of the wrong kind.
struct InvalidCast : Error {
  using Error::Error;
};

// An index or number outside its range.
struct OutOfRange : Error {
  using Error::Error;
};

// A file, socket or request failed.
struct IoError : Error {
  using Error::Error;
};

// Data from outside that does not hold what its form promises.
struct BadData : Error {
  using Error::Error;
};

}  // namespace platform
