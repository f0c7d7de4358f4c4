// LuaState: one Lua machine with the standard libraries, bit, cjson and cjson.safe.
//
//   LuaState lua;
//   lua.setLoader([](const std::string& path) { return readScript(path); });   // what require() finds
//   lua.require("Core.Main");
//   lua.globals().call("start", 1, "two");                                     // see call.h
//
// Main thread only. A script error arrives as a LuaError; program errors inside a bridge function arrive in the script
// as an error that pcall catches. References to its tables and functions may outlive the machine: they are empty then.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"
#include "platform/base/delegate.h"
#include "platform/base/error.h"
#include "platform/lua/ref.h"

namespace platform {

// A script failed. what() is Lua's message with the trace; of nested calls it holds those of all of them.
struct LuaError : Error {
  using Error::Error;
};

class LuaState {
 public:
  LuaState();
  ~LuaState();
  LuaState(const LuaState&) = delete;
  LuaState& operator=(const LuaState&) = delete;

  // Gives a module's text or byte code, or nothing; the path has "/" for the dots of require().
  using Loader = Delegate<std::optional<Bytes>(const std::string& path)>;
  void setLoader(Loader loader);

  // Runs text or byte code; `name` stands in messages and traces.
  void run(ByteView code, const std::string& name);
  void require(const std::string& module);

  LuaTable globals() const;
  LuaTable newTable() const;


  // Once a frame: lets go of what dropped references held, and logs an error when a call left something on the stack.
  void endFrame();

  // Ends the machine now; throws when one of its scripts is running. Nothing may be run afterwards.
  void close();

  detail::LuaCore& core() const { return *core_; }

 private:
  std::shared_ptr<detail::LuaCore> core_;
};

}  // namespace platform
