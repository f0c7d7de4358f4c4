// MessageManager: takes up the server's first message, which tells what all others look like, and lets the scripts log
// in. Main thread.
#pragma once

#include "net/Messages.h"

namespace client {

class MessageManager {
 public:
  // Made at the first question, from when on it hears the message.
  static MessageManager& Inst();

  void SM_MessageVersionHandler(CSMessage& message);

 private:
  MessageManager();
};

}  // namespace client
