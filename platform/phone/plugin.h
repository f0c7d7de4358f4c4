// Stand-in for the phone's plug-in: its static methods, called by name, answered by a script. Main thread.
//
//   {"getSdkId": {"text": "x_1001_2002_3003"},
//    "GetPXSDKInitStatus": {"int": 1},
//    "GetScreenWidth": {"do": "screenWidth"},                      // computed, see plugin.cpp
//    "SDKLogin": {"send": [{"to": "Game", "method": "OnReceiveLoginData", "text": "{}", "after": 0.1}]}}
//
// Answers are "text", "int", "long", "bool", "float" or none. Messages go to the object "Game" unless "to" names
// another, in a later frame or after so many seconds. A method that the script lacks does not exist: callers find out
// what a phone can do by trying.
#pragma once

#include <string>
#include <string_view>

#include "platform/base/error.h"
#include "platform/base/json.h"
#include "platform/base/value.h"

namespace platform::plugin {

// The method does not exist, or has another type of result.
struct CallError : Error {
  using Error::Error;
};

enum class Result { None, Int32, Int64, Bool, Text, Float };

// The answer as exactly that kind. Arguments are texts, whole numbers, bools, doubles or none.
Value call(std::string_view className, std::string_view method, const ValueList& arguments = {},
           Result kind = Result::None);

// This one answers everything that the client asks. A file that the setting "plugin" names may change single methods, or
// take them away with `null`.
Json defaultScript();
// Replaces the script; throws BadData when it is no object of methods.
void setScript(Json script);

// Sends the messages whose time has come, and "OnConfigurationChanged" after the display's size has changed; the frame
// loop calls it.
void sendDueMessages();

}  // namespace platform::plugin
