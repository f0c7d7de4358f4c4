/*
 * Collects what the engine has to tell scripts and delivers it in batches, with one Lua call for
 * each kind of report. Most Call methods only append to their kind's queue in queues().
 * ExecuteAction then walks the queues in a fixed order; each spreads its reports over columns by
 * type, writes these into tables of LuaCallBackMgr and calls the script's function with the number
 * of reports. CallOnTouch, CallOnListLoadComplete and CallOnMoveEnd call the script at once
 * instead and so can overtake reports that wait.
 */
#include "engine/lua/CallBackManager.h"

#include <algorithm>
#include <string_view>

#include "engine/lua/CsCallLuaMgr.h"
#include "engine/lua/LuaArrAccess.h"

namespace client {
namespace {

constexpr auto Plain = LuaFunctionName::Plain;

// The values of one kind's reports on their way to the scripts.
class Columns {
 public:
  // Each field of a report goes into the next column of its type.
  template <class... F>
  void add(const std::tuple<F...>& report) {
    // Every report starts again at the first column of each type, so equal fields of all reports
    // line up. The reports (7, 2) and (9, 5) of two int32_t give m_ints[0] = {7, 9} and m_ints[1]
    // = {2, 5}.
    m_int = m_uint = m_float = 0;
    // The fold runs from left to right, so the order of the fields decides their columns. Moving a
    // field in a record or tuple moves its values to another table, and the script has to follow.
    std::apply([&](const auto&... field) { (put(field), ...); }, report);
  }
  void write(const LuaTable& to) const {
    for (size_t i = 0; i < std::size(m_ints); ++i) write(to, "int", i, m_ints[i]);
    for (size_t i = 0; i < std::size(m_uints); ++i) write(to, "uint", i, m_uints[i]);
    for (size_t i = 0; i < std::size(m_floats); ++i) write(to, "float", i, m_floats[i]);
    write(to, "string", 0, m_texts);
    write(to, "bool", 0, m_bools);
  }

 private:
  // The index isn't checked against the array, so a kind may have no more fields of a type than
  // there are columns for it.
  void put(int32_t v) { m_ints[m_int++].push_back(v); }
  void put(uint32_t v) { m_uints[m_uint++].push_back(v); }
  void put(float v) { m_floats[m_float++].push_back(v); }
  // Flags, like texts, have one column and no counter. Two of them in one report would stand
  // behind each other in it and not in columns of their own.
  void put(bool v) { m_bools.push_back(v); }
  void put(const std::string& v) { m_texts.push_back(v); }
  void put(Vec2 v) {
    // A vector uses up one float column and puts two numbers into it, so the script reads two for
    // each report. The points (1, 2) and (3, 4) of two reports become {1, 2, 3, 4}.
    auto& column = m_floats[m_float++];
    column.push_back(v.x);
    column.push_back(v.y);
  }
  // Its length, and in the next column its elements, behind those of the reports before.
  void put(const std::vector<int32_t>& v) {
    // Lists {10, 20} and {30}, each behind an id, give the lengths {2, 1} in m_ints[1] and {10,
    // 20, 30} in m_ints[2]. The script needs the lengths to cut the elements apart again.
    put(int32_t(v.size()));
    auto& column = m_ints[m_int++];
    column.insert(column.end(), v.begin(), v.end());
  }

  template <class T>
  static void write(const LuaTable& to, const char* type, size_t number, const std::vector<T>& column) {
    // A column without values needs no table. If there is one, it keeps what an earlier delivery
    // wrote, so a script must read only the columns of the kind it was called for.
    if (column.empty()) return;
    // Gives names such as CallOnTouchDic_intBuffer0. They are the same for all kinds, so the
    // script's function has to be called before the next kind writes its columns.
    const std::string name = std::string("CallOnTouchDic_") + type + "Buffer" + std::to_string(number);
    const LuaTable table = to.table(name);
    if (!table) throw NullReference("LuaCallBackMgr has no table " + name);
    // A std::vector<bool> packs its flags and has no array of bool to pass on, so flags go through
    // table.fill, as do texts.
    if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>)
      fillNumbers<T>(table, column);
    else
      table.fill(column, column.size());
  }

  std::vector<int32_t> m_ints[4];
  std::vector<uint32_t> m_uints[2];
  std::vector<float> m_floats[4];
  // Views, not copies: the strings they were taken from must live until write is done.
  std::vector<std::string_view> m_texts;
  std::vector<bool> m_bools;
  size_t m_int = 0, m_uint = 0, m_float = 0;  // the next column of each type
};

template <class R>
auto fieldsOf(const std::shared_ptr<R>& record) {
  return record->fields();
}
// A tuple is its own list of fields and is passed on by reference. With the overload for records
// above, deliver can treat both sorts of report alike.
template <class... F>
const std::tuple<F...>& fieldsOf(const std::tuple<F...>& report) {
  return report;
}

// Being no template, this overload wins over the empty one below for exactly this record type. It
// returns value1 to its pool, so nobody may use that object through the record afterwards.
void recycle(const std::shared_ptr<OnElementBeAttackedVo>& record) {
  CommonRecyclePool::Inst().SetElementVoInRecyclePool(record->value1);
}
template <class T>
void recycle(const T&) {}

// Reports of one kind that wait, and the script's function for them.
struct Queue {
  virtual ~Queue() = default;
  virtual void deliver() = 0;
  // Both the script function that deliver calls and the name under which ExecuteAction logs a
  // failure.
  const char* const function;

 protected:
  // Enters itself in the order while it is being built. The list holds plain pointers, so a queue
  // must stay where it was constructed.
  Queue(std::vector<Queue*>& order, const char* function) : function(function) { order.push_back(this); }
};

template <class T>
struct QueueOf : Queue {
  QueueOf(std::vector<Queue*>& order, const char* function) : Queue(order, function) {}
  std::vector<T> waiting;

  void deliver() override {
    if (waiting.empty()) return;
    // The list is emptied before any script runs. What the script reports during the call lands in
    // the new list and waits for a later delivery, and reports whose delivery throws are gone and
    // not sent twice.
    const std::vector<T> reports = std::exchange(waiting, {});
    Columns columns;
    for (const T& report : reports) columns.add(fieldsOf(report));
    // A loop of its own, after the fields of all reports have been read, since the pool may hand a
    // returned object out again.
    for (const T& report : reports) recycle(report);
    columns.write(*LuaFunctionName{"LuaCallBackMgr", "", Plain}.find());
    // The argument is the number of reports, not the length of a column, which can be greater for
    // vectors and lists.
    LuaEntryPoint<void(size_t)>{{"LuaCallBackMgr", function, Plain}}(reports.size());
  }
};

template <class R>
using Records = QueueOf<std::shared_ptr<R>>;
// The id of the callback always comes first and so lands in m_ints[0]. Reports<> carries nothing
// but this id.
template <class... F>
using Reports = QueueOf<std::tuple<int32_t, F...>>;

struct Queues {
  // Has to stay the first member: members are built in the order of their declaration, and each
  // queue below appends itself to this list. Between kinds that order counts and not the time of
  // the report, so a finished report made before a voidDelegate one is still delivered after it.
  std::vector<Queue*> order;
  // In the order of delivery.
  Records<VoidDelegateVo> voidDelegate{order, "CallVoidDelegateList"};
  Records<IntParamTwoVo> itemInit{order, "CallParam2Dic"};
  Reports<> aEventEnd{order, "CallOnAEventEndDic"};
  Records<OnElementBeAttackedVo> elementBeAttacked{order, "CallOnElementBeAttackedDic"};
  Records<OnElementConfigTimeVo> elementConfigTime{order, "CallOnElementConfigTimeDic"};
  Reports<int32_t, uint32_t> playCombineCom{order, "CallOnPlayCombineComDic"};
  Records<BoolDelegateVo> boolDelegate{order, "CallBoolDelegateDic"};
  Records<FloatDelegateVo> floatDelegate{order, "CallFloatDelegateDic"};
  Records<Float2DelegateVo> float2Delegate{order, "CallFloat2DelegateDic"};
  Records<ObjectDelegateVo> objectDelegate{order, "CallObjectDelegateDic"};
  Records<KeyCodeDelegateVo> keyCodeDelegate{order, "CallKeyCodeDelegateDic"};
  Reports<> finished{order, "CallOnFinishedDic"};
  Reports<> eventCallback{order, "CallEventCallbackDic"};
  Reports<int32_t> tabSelectHandler{order, "CallTabSelectHandlerDic"};
  Reports<int32_t> engineSoundPlayEnd{order, "CallOnEngineSoundPlayEndDic"};
  Records<LoadCompleteVo> loadComplete{order, "CallLoadCompleteDic"};
  Records<IntArrVo> intArr{order, "CallIntArrDic"};
  Reports<> dragStart{order, "CallOnDragStartNotificationDic"};
  Reports<> dragFinished{order, "CallOnDragFinishedNotificationDic"};
  Reports<Vec2, Vec2> draging{order, "CallOnDragingNotification"};
  Reports<uint32_t> initedDisplayObject{order, "CallOnInitedDisplayObjectDic"};
  Reports<std::string> stringDelegate{order, "CallStringDelegateList"};
  Records<VoiceDelegateVo> voiceDelegate{order, "CallOnVoiceDelegateList"};
  Reports<int32_t> touchEnd{order, "CallOnMutilTouchEndList"};
  Reports<int32_t> touchOneEnd{order, "CallOnMutilTouchOneEndList"};
  Reports<int32_t, float, float> touchOne{order, "CallOnMutilTouchList"};
  Reports<int32_t, float, float, float, float> touchMove{order, "CallOnMutilTouchMoveList"};
  Reports<int32_t, float, float> touchStationary{order, "CallOnMutilTouchStationaryList"};
};
Queues& queues() {
  static Queues all;
  return all;
}

// type_identity_t keeps vo out of the deduction, so R comes from the queue alone and callers can
// pass whatever converts to Reported<R>.
template <class R>
void add(Records<R>& queue, int32_t id, std::type_identity_t<Reported<R>> vo) {
  vo->callbackId = id;
  queue.waiting.push_back(std::move(vo));
}
template <class... F>
void add(Reports<F...>& queue, int32_t id, const std::type_identity_t<F>&... fields) {
  queue.waiting.emplace_back(id, fields...);
}

}  // namespace

CallBackManager::CallBackManager()
    : Singleton(true, eGameSingletonDeclare::eCallbackMgr, eGameSingletonDeclare::eCallbackMgr) {}

CallBackManager* CallBackManager::Inst() {
  static CallBackManager manager;
  return &manager;
}

void CallBackManager::ExecuteAction() {
  // Until the script tables are there nothing is taken out, so earlier reports stay in their
  // queues and go out with the first pass that finds them.
  if (!CsCallLuaMgr::IsInitedTable()) return;
  // Behind a kind that fails the others wait for the next pass, but not for ever.
  static bool waited = false;
  std::exception_ptr failure;
  for (Queue* queue : queues().order) try {
      queue->deliver();
    } catch (const std::exception& e) {
      // Suppose one kind fails in every pass. The first time the flag is false, so it is set and
      // the exception leaves at once, with the later kinds undelivered. In the next pass it is
      // true: the loop goes on to the end, keeps the first failure and logs further ones.
      if (!std::exchange(waited, true)) throw;
      if (failure)
        logException(queue->function, e);
      else
        failure = std::current_exception();
    }
  // Reached only when the loop ran to its end, with or without failures, so the next failure stops
  // its pass at once again.
  waited = false;
  if (failure) std::rethrow_exception(failure);
}

using Manager = CallBackManager;
void Manager::CallVoidDelegate(int32_t id, Reported<VoidDelegateVo> vo) { add(queues().voidDelegate, id, vo); }
void Manager::CallBoolDelegate(int32_t id, Reported<BoolDelegateVo> vo) { add(queues().boolDelegate, id, vo); }
void Manager::CallFloatDelegate(int32_t id, Reported<FloatDelegateVo> vo) { add(queues().floatDelegate, id, vo); }
// This record keeps its id in callId, not in callbackId, so it can't go through add.
void Manager::CallFloat2Delegate(int32_t id, Reported<Float2DelegateVo> vo) {
  vo->callId = id;
  queues().float2Delegate.waiting.push_back(std::move(vo));
}
void Manager::CallObjectDelegate(int32_t id, Reported<ObjectDelegateVo> vo) { add(queues().objectDelegate, id, vo); }
void Manager::CallKeyCodeDelegate(int32_t id, Reported<KeyCodeDelegateVo> vo) { add(queues().keyCodeDelegate, id, vo); }
void Manager::CallEventCallback(int32_t id) { add(queues().eventCallback, id); }
void Manager::CallTabSelectHandler(int32_t id, int32_t value0) { add(queues().tabSelectHandler, id, value0); }
// No id is given here; the record is queued with what its maker put into it.
void Manager::CallItemInit(Reported<IntParamTwoVo> vo) { queues().itemInit.waiting.push_back(std::move(vo)); }
void Manager::CallOnDragStartNotification(int32_t id) { add(queues().dragStart, id); }
void Manager::CallOnDragFinishedNotification(int32_t id) { add(queues().dragFinished, id); }
void Manager::CallOnDragingNotification(int32_t id, Vec2 value0, Vec2 value1) {
  add(queues().draging, id, value0, value1);
}

void Manager::CallOnFinished(int32_t id) { add(queues().finished, id); }
void Manager::CallStringDelegate(int32_t id, const std::string& param) { add(queues().stringDelegate, id, param); }
void Manager::CallOnLoadComplete(int32_t id, Reported<LoadCompleteVo> vo) { add(queues().loadComplete, id, vo); }
std::vector<std::shared_ptr<LoadCompleteVo>> Manager::TakeBackLoadComplete(int32_t id) {
  auto& waiting = queues().loadComplete.waiting;
  // Moves the records of other ids to the front and returns the range of the wanted ones behind
  // them, both in their old order. With ids 4, 7, 4, 9 and id 4, the queue keeps 7, 9 and the two
  // others are returned and never reach the script. Records that a delivery has already taken out
  // can't be found here.
  const auto wanted = std::ranges::stable_partition(waiting, [=](const auto& vo) { return vo->callbackId != id; });
  std::vector<std::shared_ptr<LoadCompleteVo>> taken(wanted.begin(), wanted.end());
  waiting.erase(wanted.begin(), wanted.end());
  return taken;
}
void Manager::CallIntArrComplete(int32_t id, Reported<IntArrVo> vo) { add(queues().intArr, id, vo); }
void Manager::CallOnInitedDisplayObject(int32_t id, uint32_t handle) { add(queues().initedDisplayObject, id, handle); }
void Manager::CallOnEngineSoundPlayEnd(int32_t id, int32_t handle) { add(queues().engineSoundPlayEnd, id, handle); }
void Manager::CallOnVoiceDelegate(int32_t id, Reported<VoiceDelegateVo> vo) { add(queues().voiceDelegate, id, vo); }

void Manager::CallOnAEventEnd(int32_t id) { add(queues().aEventEnd, id); }
void Manager::CallOnElementBeAttacked(int32_t id, const OnElementBeAttackedVo& vo) {
  add(queues().elementBeAttacked, id, vo);
}
void Manager::CallOnElementConfigTime(int32_t id, const OnElementConfigTimeVo& vo) {
  add(queues().elementConfigTime, id, vo);
}
void Manager::CallOnPlayCombineCom(int32_t id, const ElementCombineLocationData& location) {
  // The two values go to different types of column: _uElementCombineID becomes an int behind the
  // id, _uHandleID the first uint.
  add(queues().playCombineCom, id, location._uElementCombineID, location._uHandleID);
}

void Manager::CallOnMutilTouchEnd(int32_t id, int32_t count) { add(queues().touchEnd, id, count); }
void Manager::CallOnMutilTouchOneEnd(int32_t id, int32_t finger) { add(queues().touchOneEnd, id, finger); }
void Manager::CallOnMutilTouchOne(int32_t id, int32_t finger, float x, float y) {
  add(queues().touchOne, id, finger, x, y);
}
void Manager::CallOnMutilTouchMove(int32_t id, int32_t finger, float fromX, float fromY, float toX, float toY) {
  // Four separate floats fill all four float columns, so this kind has no room for another one.
  add(queues().touchMove, id, finger, fromX, fromY, toX, toY);
}
void Manager::CallOnMutilTouchStationary(int32_t id, int32_t finger, float x, float y) {
  add(queues().touchStationary, id, finger, x, y);
}

void Manager::CallOnTouch(int32_t id, const OnTouchVo& vo) {
  static constexpr LuaEntryPoint<void(int32_t, uint32_t, uint32_t, std::string, int32_t, int32_t, int32_t, int32_t,
                                      Vec3, Vec3, float, float)>
      touch{{"LuaCallBackMgr", "ForceCallOnTouch", Plain}};
  // The arguments are matched by position only, and several neighbours share a type, so their
  // order must agree with the script's parameters.
  touch(id, vo.m_handle, vo.m_uData, vo.m_strDebug, vo.m_tcType, vo.m_iFingerId, vo.m_touchEvent,
        vo.m_iOutCollideFingerID, vo.value1, vo.value2, vo.value3, vo.value4);
}
void Manager::CallOnListLoadComplete(int32_t id, const ListLoadCompleteVo& vo) {
  static constexpr LuaEntryPoint<void(int32_t, std::vector<int32_t>, int32_t)> complete{
      {"LuaCallBackMgr", "CallListLoadComplete", Plain}};
  complete(id, vo.value0, vo.end);
}
void Manager::CallOnMoveEnd(int32_t id, Vec3 value0) {
  static constexpr LuaEntryPoint<void(int32_t, float, float, float)> moveEnd{
      {"LuaCallBackMgr", "CallOnMoveEndDicWithOutDelay", Plain}};
  // Who was on his way already is ready first, and that may still wait.
  Queue& ready = queues().initedDisplayObject;
  // Delivers this one kind ahead of its turn. The queue is empty afterwards, so ExecuteAction
  // passes over it unless new reports come in. Without the script tables its reports stay where
  // they are.
  if (CsCallLuaMgr::IsInitedTable()) inFrame(ready.function, [&] { ready.deliver(); });
  moveEnd(id, value0.x, value0.y, value0.z);
}

}  // namespace client
