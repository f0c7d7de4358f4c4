/*
 * Takes queued files apart on a worker thread, one at a time, and hands the results to the scripts
 * on the main thread. SingletonUpdate turns Idle into Busy and starts the thread; the thread ends
 * in Finished, or in Idle after an error; Deliver turns Finished back into Idle. This state also
 * says who may touch the worker's messages, which therefore have no lock.
 */
#include "net/UnpackManager.h"

#include <atomic>
#include <deque>

#include "net/CSMessagePool.h"
#include "net/MessageDecoder.h"
#include "net/PoolMessageManage.h"
#include "platform/base/log.h"

namespace client {
namespace {

struct File {
  KerrowStreamQuick stream;
  int32_t callbackId;
};

struct Worker {
  enum State { Idle, Busy, Finished };
  std::atomic<State> state = Idle;
  std::deque<File> WaitList;
  MessagePool messages;  // the thread's while it is busy
  Thread ReceiveThread;
};
Worker& worker() {
  static Worker one;
  return one;
}

void unpack(KerrowStreamQuick& stream, const PoolFirstTypeCC* schema, MessagePool& to) {
  MessageDecoder decoder(schema, to, {.maxListLen = UnpackManager::MAX_LIST_LEN, .namesMessage = false});
  do {
    // The length and the 0 are read only to get past them; the message's end follows from reading
    // its fields.
    stream.ReadInt();
    stream.ReadInt();
    const int16_t id = stream.ReadShort();
    if (id == 0) throw BadData("a message without an id");
    if (PoolMessageManage::IsLuaMessage(id))
      decoder.Read(stream, id);
    else
      CSMessagePool::Inst().Receive(id, stream);
  } while (stream.Rest() > 0 && !stopRequested());
}

void run(File& file, const PoolFirstTypeCC* schema) {
  Worker& w = worker();
  try {
    unpack(file.stream, schema, w.messages);
    w.state = Worker::Finished;
  } catch (const std::exception& e) {
    logError("error data format, callbackId:" + std::to_string(file.callbackId) + " " + e.what());
    // The pool is emptied before the state changes, because the main thread may start the next
    // file as soon as it sees Idle.
    w.messages.Reset();
    w.state = Worker::Idle;
  }
}

}  // namespace

void UnpackManager::read(KerrowStreamQuick val, int32_t callbackId) {
  worker().WaitList.push_back({std::move(val), callbackId});
}

void UnpackManager::SingletonUpdate() {
  Worker& w = worker();
  if (w.state != Worker::Idle || w.WaitList.empty()) return;
  const auto file = std::make_shared<File>(std::move(w.WaitList.front()));
  w.WaitList.pop_front();
  w.state = Worker::Busy;
  // The lock covers the copy of jsonData. The thread holds that shared pointer, so a layout that
  // arrives meanwhile doesn't take away the one in use.
  const std::lock_guard hold(SocketUtils::poolLock);
  w.ReceiveThread = Thread(
      "message file", [file, schema = PoolMessageManage::jsonData] { run(*file, schema.get()); },
      ThreadPriority::BelowNormal);
}

void UnpackManager::Deliver() {
  Worker& w = worker();
  if (w.state != Worker::Finished) return;
  PoolMessageManage::Deliver(w.messages);
  w.state = Worker::Idle;
}

}  // namespace client
