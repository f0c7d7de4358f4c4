/*
 * Gives objects their ids, finds them again by id and ends them in steps. An asset that ends is
 * marked, gets its callback, leaves the table and empties the block that its references share; its
 * memory waits among the dead until it is freed. Deferred and timed destruction only store
 * references, which sweepDestroyed() later passes to destroyNow(). Unloading goes in rounds, since
 * freeing one asset may drop the last reference to another.
 */
#include "platform/object/object.h"

#include <algorithm>
#include <cassert>
#include <map>
#include <memory>
#include <unordered_map>

#include "platform/app/time.h"
#include "platform/object/census.h"
#include "platform/object/internal.h"
#include "platform/object/phases.h"

namespace platform {

namespace {

// Every living object by id. Ids only grow, so the table is a row of pages; a page goes when all of its objects are
// gone.
class ObjectTable {
 public:
  // Id 4096 is entry 0 of page 1. Entry 0 of page 0 stays empty, as ids begin with 1.
  static constexpr int32_t pageSize = 4096;

  int32_t add(Object* object) {
    const int32_t id = next_++;
    const size_t page = size_t(id) / pageSize;
    if (page == pages_.size()) {
      // remove() spares the last page even when it is empty, because add() still writes to it.
      // Once the next page begins, that reason is gone and it can be dropped here.
      if (page > 0 && pages_[page - 1] && !pages_[page - 1]->living) pages_[page - 1].reset();
      pages_.push_back(std::make_unique<Page>());
    }
    pages_[page]->objects[id % pageSize] = object;
    ++pages_[page]->living;
    return id;
  }
  void remove(int32_t id, const ClassInfo& type) {
    ++ended_[&type];
    auto& page = pages_[size_t(id) / pageSize];
    page->objects[id % pageSize] = nullptr;
    if (--page->living == 0 && &page != &pages_.back()) page.reset();
  }
  Object* find(int32_t id) const {
    // Turns away 0, negative ids and ids not given out yet before a page is looked up; a page that
    // has been dropped holds nobody living.
    if (id <= 0 || id >= next_ || !pages_[size_t(id) / pageSize]) return nullptr;
    return pages_[size_t(id) / pageSize]->objects[id % pageSize];
  }
  int32_t end() const { return next_; }
  // How many of each class have been removed.
  const auto& ended() const { return ended_; }
  // The next living object from this id on; moves `id` to it.
  Object* nextFrom(int32_t& id) const {
    // The caller must raise `id` before asking again, or it gets the same object. `next_` is read
    // at each step, so objects made during the walk are met too.
    for (; id < next_; ++id) {
      const auto& page = pages_[size_t(id) / pageSize];
      // Skips the rest of the page: id 5000 becomes 8191, and the loop goes on at 8192.
      if (!page || !page->living)
        id |= pageSize - 1;
      else if (Object* found = page->objects[id % pageSize])
        return found;
    }
    return nullptr;
  }

 private:
  struct Page {
    Object* objects[pageSize] = {};
    int living = 0;
  };
  std::vector<std::unique_ptr<Page>> pages_;
  std::unordered_map<const ClassInfo*, int64_t> ended_;
  int32_t next_ = 1;
};

struct Ends {
  // References, not pointers: an object that ends earlier in another way reads as empty when its
  // turn comes.
  std::vector<Ref<Object>> deferred;
  std::vector<std::pair<double, Ref<Object>>> timed;
  std::vector<Object*> dead;  // their memory waits for the end of the frame
  bool unloadWanted = false;
};

// Both are made before the first object and never end: statics may hold references.
ObjectTable& table() {
  static auto* t = new ObjectTable;
  return *t;
}
Ends& ends() {
  static auto* e = new Ends;
  return *e;
}

// Made by create(), not by its owner: only those are ours to end.
bool managed(const Object& o) { return &o.classInfo() != &classOf<Object>(); }

bool isAsset(const Object& o) { return managed(o) && !o.is<Component>() && !o.is<SceneObject>(); }

bool canEnd(const Object& o) {
  if (o.is<Transform>())
    logError("a transform cannot be destroyed alone: " + o.name());
  else if (!managed(o))
    logError("only objects made by create() can be destroyed: " + o.name());
  else
    return true;
  return false;
}

}  // namespace

// The block starts with one use, the object's own, so it cannot go before the object does. The
// class is Object's until create() sets the real one after the constructor.
Object::Object() : block_(new RefBlock{this, 0, 1}), class_(&classOf<Object>()) {
  assert(isMainThread());
  block_->id = table().add(this);
}

Object::~Object() {
  // bury() has emptied the block of a destroyed object already; this serves those that are deleted
  // without it, so that each leaves the table once.
  if (block_->object) {
    table().remove(block_->id, *class_);
    block_->object = nullptr;
  }
  // Gives up the object's own use; the block stays as long as references count on it.
  detail::drop(block_);
}

void Object::describe(ClassOf<Object>& c) {
  c.name("Object");
  c.open("name", &Object::name, &Object::setName);
  c.open("instanceId", &Object::instanceId);
}

Object* findObject(int32_t instanceId) { return table().find(instanceId); }

std::vector<Object*> findLoaded(const ClassInfo& type) {
  std::vector<Object*> found;
  for (int32_t id = 1; Object* o = table().nextFrom(id); ++id)
    if (o->classInfo().isA(type)) found.push_back(o);
  return found;
}

// From here on references read as empty and findObject() no longer finds it. The memory stays, so
// a member function of the object that is still running can return.
void ObjectAccess::bury(Object& o) {
  o.life_ |= Dead;
  table().remove(o.block_->id, *o.class_);
  o.block_->object = nullptr;
  ends().dead.push_back(&o);
}

void destroyNow(Object* object) {
  if (!object || ObjectAccess::ending(*object) || !canEnd(*object)) return;
  if (object->is<SceneObject>())
    ObjectAccess::endTree(static_cast<SceneObject&>(*object));
  else if (object->is<Component>())
    ObjectAccess::endComponent(static_cast<Component&>(*object));
  else
    ObjectAccess::endAsset(*object);
}

// Marked first, so that a destroyNow() from within onDestroy() returns at once; buried last, so
// that references still reach the object during the callback.
void ObjectAccess::endAsset(Object& o) {
  o.life_ |= Dying;
  guarded(o, "onDestroy", [&] { o.onDestroy(); });
  bury(o);
}

void destroy(Object* object) {
  if (object && !ObjectAccess::ending(*object) && canEnd(*object)) ends().deferred.emplace_back(object);
}

void destroyAfter(Object* object, float seconds) {
  // Written this way round so that NaN, too, counts as no delay.
  if (!(seconds > 0)) return destroy(object);
  if (object && !ObjectAccess::ending(*object) && canEnd(*object))
    ends().timed.emplace_back(gameTime() + seconds, Ref<Object>(object));
}

// destroyNow() gets a copy of each reference, because a callback that calls destroy() may make
// `deferred` grow and move its entries.
void sweepDestroyed() {
  Ends& e = ends();
  // An entry whose object has died goes before its time; its empty reference then does nothing in
  // destroyNow().
  std::erase_if(e.timed, [&](auto& t) {
    if (t.first > gameTime() && t.second) return false;
    e.deferred.push_back(std::move(t.second));
    return true;
  });
  // What the callbacks destroy meanwhile goes too.
  for (size_t i = 0; i < e.deferred.size(); ++i) destroyNow(Ref<Object>(e.deferred[i]));
  e.deferred.clear();
}

void freeDeadMemory() {
  Ends& e = ends();
  if (e.unloadWanted) {
    // Cleared before unloading, so that a wish made by a callback meanwhile holds for the next
    // time.
    e.unloadWanted = false;
    ObjectAccess::unload();
  }
  // Destructors may end further objects.
  while (!e.dead.empty())
    for (Object* o : std::exchange(e.dead, {})) delete o;
}

void unloadUnused() { ends().unloadWanted = true; }
void keepLoaded(Object& asset) { ObjectAccess::keep(asset); }

void ObjectAccess::unload() {
  Ends& e = ends();
  // If a material lets go of its texture only in its destructor, one round ends the material; the
  // next frees it first, finds the texture unused and ends that as well. It stops after a round
  // that ended nothing.
  for (bool more = true; more;) {
    // The dead still hold references to others.
    while (!e.dead.empty())
      for (Object* o : std::exchange(e.dead, {})) delete o;
    more = false;
    // One use is the object's own, so no reference is left. A plain pointer does not count and
    // keeps nothing loaded.
    for (int32_t id = 1; Object* o = table().nextFrom(id); ++id)
      if (o->block_->uses == 1 && !(o->life_ & (Kept | Dying)) && isAsset(*o)) {
        endAsset(*o);
        more = true;
      }
  }
}

void destroyEverything() {
  // Callbacks may make new objects and roots, so look again until none is left.
  const auto endAll = [](bool (*wanted)(const Object&)) {
    for (bool more = true; more;) {
      more = false;
      // From the highest id down, so that the latest roots end first. Each id is looked up afresh,
      // because ending one object may take many others with it.
      for (int32_t id = table().end() - 1; id > 0; --id)
        if (Object* o = table().find(id); o && !ObjectAccess::ending(*o) && managed(*o) && wanted(*o)) {
          destroyNow(o);
          more = true;
        }
    }
  };
  // Whole trees, so that callbacks find their relatives.
  endAll(
      [](const Object& o) { return o.is<SceneObject>() && !static_cast<const SceneObject&>(o).transform().parent(); });
  // After the trees, so that the callbacks of components still find their assets. Memory is left
  // to freeDeadMemory().
  endAll(&isAsset);
  Ends& e = ends();
  e.deferred.clear();
  e.timed.clear();
}

// Components that sit on an object are left out; one without an object gets counted.
std::string livingObjects() {
  std::map<std::string, int> counts;
  for (int32_t id = 1; Object* o = table().nextFrom(id); ++id)
    if (!o->is<Component>() || !static_cast<Component*>(o)->hasObject()) ++counts[o->classInfo().name()];
  std::string text;
  for (const auto& [name, count] : counts) text += std::to_string(count) + " " + name + "\n";
  return text;
}

// Five removed and three living objects of a class give 8 made and 3 alive. The sum is formed here
// because a constructor does not know yet which class it will count for.
std::map<std::string, ClassCount> census() {
  std::map<std::string, ClassCount> counts;
  for (const auto& [type, ended] : table().ended()) counts[type->name()].made += ended;
  for (int32_t id = 1; Object* o = table().nextFrom(id); ++id) {
    ClassCount& count = counts[o->classInfo().name()];
    ++count.made;
    ++count.alive;
  }
  return counts;
}

}  // namespace platform
