#include "app/Classes.h"

#include "app/log/LogCatch.h"
#include "app/phone/PhoneMsgReceiver.h"
#include "app/sdk/SyloMsgReceiver.h"
#include "app/util/HttpUtils.h"
#include "platform/registry/registry.h"

namespace client {

void registerAppClasses() {
  registerClass<HttpUtils>();
  registerClass<LogCatch>();
  registerClass<PhoneMsgReceiver>();
  registerClass<SyloMsgReceiver>();
}

}  // namespace client
