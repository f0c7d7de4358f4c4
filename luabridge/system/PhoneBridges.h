// What scripts ask of the phone, and under which callback ids they hear of its news. Main thread.
#pragma once

#include <string>

#include "core/Platform.h"
#include "platform/lua/bind.h"

namespace client {

// PhoneInterface for scripts; the app itself uses what is declared here.
class PhoneHelperBridge {
 public:
  // The program has the input's focus.
  static inline bool isFocus = true;
  static void RestartApplication();
};

struct PhoneReceiverBridge {};

void describe(LuaClass<PhoneHelperBridge>& c);
void describe(LuaClass<PhoneReceiverBridge>& c);

}  // namespace client
