// EventDelegate: an entry of the callback lists that controls and tweens run: a function that takes a user id, or the
// name of a message for a component's object, which is what templates can store.
//
//   EventDelegateList onChange;                                              // c.save("onChange", &UIToggle::onChange)
//   EventDelegate::AddCallShot(toggle.onChange, bind<&Options::changed>(this), userId, false);
//   EventDelegate::Execute(onChange);
//   "onChange": [{"mTarget": "#lamp", "mMethodName": "PlayForward"}]         // in a template
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/delegate.h"
#include "ui/base/IUIScriptDataStruct.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

class EventDelegate;
class UIParameter;

using EventCallback = Delegate<void(int32_t userId)>;
using OnFinished = EventCallback;  // of springs and centring, which keep no list
using EventDelegateList = std::vector<std::shared_ptr<EventDelegate>>;

class EventDelegate : public IUIScriptDataStruct {
 public:
  using Entry = std::shared_ptr<EventDelegate>;

  // --- Lists

  // Runs all entries in order, also those that are added meanwhile. What one throws is logged and the others go on.
  static void Execute(EventDelegateList& list);
  // Whether any entry can run.
  static bool IsValid(const EventDelegateList& list);
  // A list holds a callback once: when it is there already, that entry is the answer and keeps its user id.
  static Entry AddCallShot(EventDelegateList& list, EventCallback callback, int32_t userID = 0, bool oneShot1 = false);
  // These add a copy of the entry unless an equal one is there.
  static void AddDelegateShot(EventDelegateList& list, const EventDelegate& entry, bool oneShot1);
  static void AddEventDelegate(EventDelegateList& list, const EventDelegate& entry);
  // These leave the list with this one entry.
  static Entry SetCallback(EventDelegateList& list, EventCallback callback);
  static void SetEventDelegate(EventDelegateList& list, Entry entry);
  // False when there is none.
  static bool RemoveCall(EventDelegateList& list, const EventCallback& callback);
  static bool RemoveDelegate(EventDelegateList& list, const EventDelegate& entry);
  static EventDelegateList CloneList(const EventDelegateList& list);

  // --- One entry

  int32_t m_userID = 0;  // what the callback or the message is given
  bool oneShot = false;  // leaves its list after it has run

  EventDelegate() = default;
  explicit EventDelegate(EventCallback callback) : mCachedCallback(std::move(callback)) {}
  EventDelegate(StreamDataBehaviour* target, std::string methodName)
      : mTarget(target), mMethodName(std::move(methodName)) {}

  // Setting the target or the name drops the callback and the parameters.
  StreamDataBehaviour* target() const { return mTarget.get(); }
  void setTarget(StreamDataBehaviour* target) { Set(target, mMethodName); }
  const std::string& methodName() const { return mMethodName; }
  void setMethodName(std::string name) { Set(target(), std::move(name)); }
  void Set(StreamDataBehaviour* target, std::string methodName);
  void Clear() { Set(nullptr, ""); }
  // Stored with it; never passed on.
  const std::vector<std::shared_ptr<UIParameter>>& parameters() const { return mParameters; }

  bool isValid() const { return mCachedCallback || (mTarget && !mMethodName.empty()); }
  bool isEnabled() const { return mCachedCallback || (mTarget && mTarget->enabled()); }
  // False when there is nothing to run.
  bool Execute() const;

  // The same callback, or the same message for the same target. What is not valid equals none.
  bool Equals(const EventCallback& callback) const { return callback ? callback == mCachedCallback : !isValid(); }
  bool Equals(const EventDelegate& other) const;
  // "UIButton/OnClick", "[delegate]", or "" for an empty one.
  std::string ToString() const;

  EventDelegate* NewEmpty() const override { return new EventDelegate; }
  // What a template stores: no callback, user id or one-shot flag.
  void CloneTo(LeakTracker* other, bool bShallowCopy) const override;
  // Throws for a number of parameters that can't be.
  bool UnSerializable(KerrowStream& stream) override;
  bool BuildRef(const UIObjectsById& objects) override;
  static void describe(ClassOf<EventDelegate>& c);

 private:
  int32_t TargetIdVx = 0;  // the target's number in a stream; -1: none
  Ref<StreamDataBehaviour> mTarget;
  std::string mMethodName;
  std::vector<std::shared_ptr<UIParameter>> mParameters;
  EventCallback mCachedCallback;

  static inline uint64_t s_made = 0;
  uint64_t m_serial = ++s_made;  // tells the order of entries that a running list has lost
  bool m_wantedAgain = false;    // its callback was added again while it ran
};

// Makes a control the `current` one of its class while its callbacks run, for they are given only a user id:
//
//   const AsCurrent<UIToggle> sender(current, this);
//   EventDelegate::Execute(onChange);
template <class T>
class AsCurrent {
 public:
  AsCurrent(T*& current, T* sender) : m_current(current), m_before(std::exchange(current, sender)) {}
  ~AsCurrent() { m_current = m_before; }
  AsCurrent(const AsCurrent&) = delete;

 private:
  T*& m_current;
  T* m_before;
};

}  // namespace client
