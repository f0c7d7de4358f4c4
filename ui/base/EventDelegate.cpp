/*
 * Runs and edits lists of callbacks, and copies, stores and restores their entries. Running a list
 * calls Execute on its entries, each of which calls its function or else sends its message to the
 * target's object. Callbacks may change the list that is running, so the loop finds its place
 * again after each one by index, by identity or by serial number. An entry from a stream needs
 * UnSerializable first and then BuildRef, which turns the number it read into a target.
 */
#include "ui/base/EventDelegate.h"

#include <algorithm>

#include "core/Classes.h"
#include "core/streams/KerrowStream.h"
#include "platform/base/log.h"
#include "platform/object/message.h"
#include "platform/registry/registry.h"
#include "ui/base/StreamDataBehaviour.h"
#include "ui/base/UIParameter.h"

namespace client {

namespace {

template <class Like>
auto findEqual(EventDelegateList& list, const Like& like) {
  // Null entries are passed over. The type of like selects which Equals is used, the one for
  // callbacks or the one for entries.
  return std::ranges::find_if(list, [&](const auto& entry) { return entry && entry->Equals(like); });
}

template <class Like>
bool removeEqual(EventDelegateList& list, const Like& like) {
  const auto found = findEqual(list, like);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

}  // namespace

void EventDelegate::describe(ClassOf<EventDelegate>& c) {
  c.name("Varnel.CommonSystem.UICommon.Internal.EventDelegate").base<IUIScriptDataStruct>();
  c.save("mTarget", &EventDelegate::mTarget).save("mMethodName", &EventDelegate::mMethodName);
  c.save("mParameters", &EventDelegate::mParameters).open("oneShot", &EventDelegate::oneShot);
  c.open("target", &EventDelegate::target, &EventDelegate::setTarget);
  c.open("methodName", &EventDelegate::methodName, &EventDelegate::setMethodName);
  // Execute and Equals are overloaded, so the casts pick the forms that belong to one entry.
  c.msg("Execute", static_cast<bool (EventDelegate::*)() const>(&EventDelegate::Execute));
  c.msg("Equals", static_cast<bool (EventDelegate::*)(const EventDelegate&) const>(&EventDelegate::Equals));
  FOR_SCRIPTS(IsValid, CloneList, m_userID, Set, Clear, parameters, isValid, isEnabled, ToString);
}

// --- Lists

void EventDelegate::Execute(EventDelegateList& list) {
  const uint64_t newest = s_made;
  bool rebuilt = false;  // a callback took its own entry out; what it put in instead is meant for the next time
  for (size_t next = 0; next < list.size();) {
    // This copy of the pointer keeps the entry alive when its callback takes it out of the list.
    const Entry entry = list[next++];
    if (!entry || (rebuilt && entry->m_serial > newest)) continue;
    // AddCallShot sets this mark again when the callback adds itself while it runs, which keeps a
    // one-shot entry in the list.
    entry->m_wantedAgain = false;
    try {
      entry->Execute();
    } catch (const std::exception& e) {
      logException("a control's callback", e);
    }

    // The callback may have changed the list in any way.
    const size_t here = next - 1;  // an entry may be there twice
    auto place = here < list.size() && list[here] == entry ? list.begin() + here : std::ranges::find(list, entry);
    if (place == list.end()) {
      rebuilt = true;
      // Goes on with the first entry made after the lost one. Say entries 1, 2 and 3 run and 2
      // removes itself: 3 is next. If 2 replaces the whole list with a new entry 4, that is found
      // but skipped, as 4 is above newest, which is 3.
      place = std::ranges::find_if(list, [&](const Entry& e) { return e && e->m_serial > entry->m_serial; });
    } else {
      place = entry->oneShot && !entry->m_wantedAgain ? list.erase(place) : place + 1;
    }
    // Kept as an index, because the next callback may make the vector move its contents.
    next = size_t(place - list.begin());
  }
}

bool EventDelegate::IsValid(const EventDelegateList& list) {
  return std::ranges::any_of(list, [](const Entry& entry) { return entry && entry->isValid(); });
}

EventDelegate::Entry EventDelegate::AddCallShot(EventDelegateList& list, EventCallback callback, int32_t userID,
                                                bool oneShot1) {
  // An empty callback equals an entry that is not valid, so a list gets at most one such entry
  // this way.
  if (const auto found = findEqual(list, callback); found != list.end()) {
    (*found)->m_wantedAgain = true;
    return *found;
  }
  const Entry& entry = list.emplace_back(std::make_shared<EventDelegate>(std::move(callback)));
  entry->m_userID = userID;
  entry->oneShot = oneShot1;
  return entry;
}

void EventDelegate::AddDelegateShot(EventDelegateList& list, const EventDelegate& entry, bool oneShot1) {
  if (entry.mCachedCallback || !entry.isValid()) {
    AddCallShot(list, entry.mCachedCallback, entry.m_userID, oneShot1);
  } else if (findEqual(list, entry) == list.end()) {
    const Entry& copy = list.emplace_back(std::make_shared<EventDelegate>(entry.target(), entry.mMethodName));
    copy->oneShot = oneShot1;
    copy->mParameters = entry.mParameters;
  }
}

void EventDelegate::AddEventDelegate(EventDelegateList& list, const EventDelegate& entry) {
  AddDelegateShot(list, entry, entry.oneShot);
}

EventDelegate::Entry EventDelegate::SetCallback(EventDelegateList& list, EventCallback callback) {
  list.clear();
  return AddCallShot(list, std::move(callback));
}

// The list holds this very entry, not a copy, so later changes to it through the caller's pointer
// show in the list.
void EventDelegate::SetEventDelegate(EventDelegateList& list, Entry entry) { list = {std::move(entry)}; }

bool EventDelegate::RemoveCall(EventDelegateList& list, const EventCallback& callback) {
  return removeEqual(list, callback);
}

bool EventDelegate::RemoveDelegate(EventDelegateList& list, const EventDelegate& entry) {
  // Entries of callbacks all equal one another.
  return entry.mCachedCallback ? RemoveCall(list, entry.mCachedCallback) : removeEqual(list, entry);
}

EventDelegateList EventDelegate::CloneList(const EventDelegateList& list) {
  EventDelegateList copies;
  // Null entries stay null, so positions match those of the original.
  for (const Entry& entry : list) copies.emplace_back(entry ? static_cast<EventDelegate*>(entry->Clone()) : nullptr);
  return copies;
}

// --- One entry

void EventDelegate::Set(StreamDataBehaviour* target, std::string methodName) {
  mTarget = target;
  // The name came in by value, so setTarget can pass mMethodName itself.
  mMethodName = std::move(methodName);
  mParameters.clear();
  mCachedCallback = nullptr;
}

bool EventDelegate::Execute() const {
  if (!isValid()) return false;
  if (const EventCallback callback = mCachedCallback)  // a copy: it may clear this entry
    callback(m_userID);
  else
    send(mTarget->object(), mMethodName, m_userID);
  return true;
}

bool EventDelegate::Equals(const EventDelegate& other) const {
  // User id, parameters and the one-shot flag play no part.
  return mTarget == other.mTarget && mMethodName == other.mMethodName;
}

std::string EventDelegate::ToString() const {
  if (!mTarget) return mCachedCallback ? "[delegate]" : "";
  const std::string& type = mTarget->classInfo().name();
  // Without a dot in the name, rfind gives npos, which plus 1 is 0, and the whole name is used.
  return type.substr(type.rfind('.') + 1) + "/" + (mMethodName.empty() ? "[delegate]" : mMethodName);
}

void EventDelegate::CloneTo(LeakTracker* other, bool bShallowCopy) const {
  IUIScriptDataStruct::CloneTo(other, bShallowCopy);
  auto* copy = dynamic_cast<EventDelegate*>(other);
  if (!copy) return;
  copy->TargetIdVx = TargetIdVx;
  copy->mTarget = mTarget;
  copy->mMethodName = mMethodName;
  // Only the pointers are copied, so both entries share the same parameter objects.
  copy->mParameters = mParameters;
}

bool EventDelegate::UnSerializable(KerrowStream& stream) {
  // The order of these reads is the stream's format: target number, name, number of parameters,
  // parameters.
  TargetIdVx = stream.ReadInt();
  mMethodName = stream.ReadString();
  mParameters.resize(size_t(stream.ReadCount(2)));
  for (auto& parameter : mParameters) (parameter = std::make_shared<UIParameter>())->UnSerializable(stream);
  return !stream.Overrun();
}

bool EventDelegate::BuildRef(const UIObjectsById& objects) {
  if (TargetIdVx == -1) return true;
  // A number that is not among the objects leaves the target as it was, and the answer is still
  // true.
  if (Object* const* found = objects.find(TargetIdVx)) mTarget = as<StreamDataBehaviour>(*found);
  return true;
}

}  // namespace client
