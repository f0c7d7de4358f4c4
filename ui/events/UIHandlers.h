// The handlers of the interface's events. Each is given the event's object first and the user id last: the callback id
// that a script registered for this object and event, else 0.
#pragma once

#include "platform/app/key.h"
#include "platform/base/delegate.h"
#include "platform/base/math.h"
#include "ui/base/StreamDataBehaviour.h"

namespace client {

namespace UI {
template <class... Value>
using Handler = Delegate<void(SceneObject* object, Value... value, int32_t userId)>;
template <class... Value>
using Handlers = Event<void(SceneObject* object, Value... value, int32_t userId)>;

using VoidDelegate = Handler<>;
using BoolDelegate = Handler<bool>;
using FloatDelegate = Handler<float>;
using VectorDelegate = Handler<Vec2>;
using ObjectDelegate = Handler<SceneObject*>;
using KeyCodeDelegate = Handler<Key>;
}  // namespace UI

// What every Regist... and Remove... of the interface does: a list holds a handler once, and removing none empties it.
template <class Signature>
void registHandler(Event<Signature>& list, const Delegate<Signature>& handler) {
  if (handler) list.addOnce(handler);
}
template <class Signature>
void removeHandler(Event<Signature>& list, const Delegate<Signature>& handler) {
  if (handler)
    list.remove(handler);
  else
    list.clear();
}

// The user id for an event on an object, which may be none; it also becomes StreamDataBehaviour::s_UserID.
inline int32_t raiseUserId(const CallbackIds& ids, const SceneObject* object) {
  return object ? ids.raise(*object) : StreamDataBehaviour::s_UserID = 0;
}

}  // namespace client
