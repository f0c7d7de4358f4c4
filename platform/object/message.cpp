/*
 * Calls methods by name id on the components of scene objects: at once, down a tree, from a queue
 * of posts, or when game time reaches a set moment. Posts gather under a mutex and are swapped out
 * in one go, then each is passed to send(). Timed invokes stand in a list sorted by time; a frame
 * moves the due ones to a second list and works through that. A component that ends has to be
 * taken out of both lists.
 */
#include "platform/object/message.h"

#include <algorithm>
#include <mutex>

#include "platform/app/time.h"
#include "platform/object/find.h"
#include "platform/object/internal.h"

namespace platform {

namespace {

// The callee gets a bare pointer without a count, so a method of several arguments is given a full
// array: with three, `value` stands first and two default Values follow.
void call(Component& on, const Method& method, const Value& value) {
  if (method.arguments.size() > 1) {
    std::vector<Value> arguments(method.arguments.size());
    arguments[0] = value;
    method.call(static_cast<Object*>(&on), method, arguments.data());
  } else {
    method.call(static_cast<Object*>(&on), method, &value);
  }
}

// Receivers may add, remove or destroy components: those that are there now are called, as long as they live.
void sendToSeveral(const std::vector<Component*> components, int nameId, const Value& value) {
  // The list was taken by value, so the loop does not notice when a receiver changes the object's
  // own one.
  for (Component* c : components)
    if (!ObjectAccess::ending(*c))
      if (const Method* m = c->classInfo().method(nameId)) call(*c, *m, value);
}

struct Post {
  Ref<SceneObject> to;  // or by name
  std::string objectName, method;
  int nameId = 0;
  Value value;
};

struct Posts {
  std::mutex lock;
  std::vector<Post> waiting;
};
Posts& posts() {
  static auto* p = new Posts;
  return *p;
}

struct Invoke {
  Component* on;  // none: cancelled
  int nameId;
  double at;
  float every;  // 0: once
};

// Sorted by time; those of equal times in the order in which they were asked for.
std::vector<Invoke>& invokes() {
  static auto* i = new std::vector<Invoke>;
  return *i;
}
// Stands outside runInvokes() so that endInvokes() can cancel an entry that is due but not called
// yet.
std::vector<Invoke>& dueInvokes() {
  static auto* i = new std::vector<Invoke>;
  return *i;
}

// upper_bound puts a new one behind those of the same time: with 1, 2, 2, 3 in the list, another 2
// goes just before the 3.
void add(const Invoke& invoke) {
  auto& all = invokes();
  all.insert(std::upper_bound(all.begin(), all.end(), invoke.at, [](double at, const Invoke& i) { return at < i.at; }),
             invoke);
}

}  // namespace

bool send(SceneObject& to, int nameId, const Value& value) {
  if (!to.activeInHierarchy()) return false;
  Component* receiver = nullptr;
  const Method* method = nullptr;
  const std::vector<Component*>& components = to.components();
  // A single receiver is called without copying the list. When a second one turns up nobody has
  // been called yet, so sendToSeveral() can begin again from the front.
  for (size_t i = 1; i < components.size(); ++i)  // the first is the transform, which has no messages
    if (const Method* m = components[i]->classInfo().method(nameId)) {
      if (receiver) return sendToSeveral(components, nameId, value), true;
      receiver = components[i];
      method = m;
    }
  if (!receiver) return false;
  call(*receiver, *method, value);
  return true;
}

bool send(SceneObject& to, std::string_view name, const Value& value) { return send(to, nameId(name), value); }

bool broadcast(SceneObject& to, std::string_view name, const Value& value) {
  // Gathered before the first call, so that receivers may change the tree without disturbing the
  // walk through it.
  std::vector<SceneObject*> receivers;
  auto collect = [&](auto& self, SceneObject& o) -> void {
    if (!o.activeInHierarchy()) return;
    receivers.push_back(&o);
    for (Transform* child : o.transform().children()) self(self, child->object());
  };
  collect(collect, to);
  const int id = nameId(name);
  bool heard = false;
  // The |= does not stop at the first true, so later objects are told too. send() asks again
  // whether the object is active, as an earlier receiver may have switched it off.
  for (SceneObject* o : receivers) heard |= !ObjectAccess::ending(*o) && send(*o, id, value);
  return heard;
}

void post(std::string objectName, std::string method, std::string text) {
  Posts& p = posts();
  std::lock_guard hold(p.lock);
  p.waiting.push_back({{}, std::move(objectName), std::move(method), 0, std::move(text)});
}

void post(const Ref<SceneObject>& to, int nameId, Value value) {
  Posts& p = posts();
  std::lock_guard hold(p.lock);
  p.waiting.push_back({to, "", "", nameId, std::move(value)});
}

void deliverPosts() {
  std::vector<Post> arrived;
  {
    // The lock is let go before the first call: a receiver that posts would otherwise lock the
    // mutex its own thread holds. What it posts waits for the next delivery.
    std::lock_guard hold(posts().lock);
    arrived.swap(posts().waiting);
  }
  for (Post& p : arrived) {
    // A reference that was set once still says so after the object's death, which tells a dead
    // target from a post by name.
    const bool byName = !p.to.everSet();
    SceneObject* to = byName ? findActive(p.objectName) : p.to.get();
    if (!to && !byName) continue;  // it died on the way
    const std::string& method = byName ? p.method : nameOf(p.nameId);
    try {
      if (!to)
        logWarning("message " + method + " for an object that is not there: " + p.objectName);
      else if (!send(*to, byName ? nameId(method) : p.nameId, p.value) && to->activeInHierarchy())
        logWarning("nothing on " + to->name() + " receives the message " + method);
    } catch (const std::exception& e) {
      logException("message " + method, e);
    }
  }
}

void invokeAfter(Component& on, std::string_view method, float seconds) { invokeRepeating(on, method, seconds, 0); }

void invokeRepeating(Component& on, std::string_view method, float first, float every) {
  if (ObjectAccess::ending(on)) return;
  ObjectAccess::markInvokes(on);
  // A negative delay counts as 0, a negative interval as once. Whether the component has the
  // method is found out only when the call is due.
  add({&on, nameId(method), gameTime() + std::max(first, 0.f), std::max(every, 0.f)});
}

void ObjectAccess::endInvokes(Component& c) {
  // Waiting entries are erased, due ones only blanked, because runInvokes() is perhaps walking
  // that list by index just now.
  std::erase_if(invokes(), [&](const Invoke& i) { return i.on == &c; });
  for (Invoke& i : dueInvokes())
    if (i.on == &c) i.on = nullptr;
}

void ObjectAccess::runInvokes() {
  auto& all = invokes();
  auto& due = dueInvokes();
  const double now = gameTime();
  // New ones wait for the next frame, also those that are due at once.
  const auto later = std::find_if(all.begin(), all.end(), [&](const Invoke& i) { return i.at > now; });
  due.assign(all.begin(), later);
  all.erase(all.begin(), later);
  for (size_t i = 0; i < due.size(); ++i) {
    if (!due[i].on) continue;
    Invoke next = due[i];
    // After a stall it is called once and goes on from there.
    if (next.every > 0) {
      // With `at` 10 and `every` 2, a frame at 11 sets 12; a frame at 17 finds 12 already past and
      // sets 19.
      next.at = next.at + next.every > now ? next.at + next.every : now + next.every;
      // Put back before the call, so that endInvokes() finds it if the method ends its own
      // component.
      add(next);
    }
    if (const Method* m = next.on->classInfo().method(next.nameId))
      guarded(*next.on, m->name.c_str(), [&] { call(*next.on, *m, {}); });
    else
      logWarning(next.on->classInfo().name() + " has no method " + nameOf(next.nameId));
  }
  due.clear();
}

}  // namespace platform
