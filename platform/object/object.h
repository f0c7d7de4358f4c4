// Object: base of everything that Ref can point to: scene objects, components and assets.
// Made by create<T>(), ended by destroy() or destroyNow().
#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "platform/object/ref.h"

namespace platform {

class ClassInfo;
template <class T>
class ClassOf;
template <class T>
const ClassInfo& classOf();

class Object {
 public:
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  int32_t instanceId() const { return block_->id; }
  // A component's name is its scene object's name.
  virtual const std::string& name() const { return name_; }
  virtual void setName(const std::string& name) { name_ = name; }

  // The registered class this was created as.
  const ClassInfo& classInfo() const { return *class_; }
  template <class T>
  bool is() const;  // of this class or one derived from it; defined in registry.h

  static void describe(ClassOf<Object>& c);

 protected:
  Object();
  // What clone() makes of an asset that keeps more than its described fields; none: these are copied into a new one.
  virtual Object* makeCopy() const { return nullptr; }
  // Lets go of what the object holds, inside the destroying call, while references still see it. The memory is freed at
  // the end of the frame. Assets override it; scene objects and components have their own order.
  virtual void onDestroy() {}

 private:
  template <class T, class... A>
  friend T* create(A&&... args);
  friend class ClassInfo;
  friend struct ObjectAccess;

  RefBlock* block_;
  const ClassInfo* class_;  // Object's own for one that was not made by create()
  std::string name_;
  mutable uint32_t mark_ = 0;  // its place in the copy that is being made
  uint8_t life_ = 0;           // alive, dying, dead; kept loaded

  friend RefBlock* detail::blockOf(const Object* object);
};

inline RefBlock* detail::blockOf(const Object* object) { return object->block_; }

// Makes an asset or another free-standing engine object: a mesh, a material, a texture. It lives until it is destroyed,
// its bundle is unloaded or unloadUnused() finds no reference to it. Components are added by SceneObject::add, scene
// objects made by SceneObject::make.
template <class T, class... A>
T* create(A&&... args) {
  T* object = new T(std::forward<A>(args)...);
  object->class_ = &classOf<T>();
  return object;
}

// Destroys at the end of this frame's late updates, before drawing: it stays fully usable until then.
void destroy(Object* object);
// Destroys now: every callback runs inside this call, and all references to the object, its components and its
// subtree are empty when it returns. Safe from within the object's own callbacks. Twice does nothing.
void destroyNow(Object* object);
// Destroys after that many seconds of game time; 0 is destroy().
void destroyAfter(Object* object, float seconds);

template <class T>
void destroy(const Ref<T>& o) {
  destroy(static_cast<Object*>(o.get()));
}
template <class T>
void destroyNow(const Ref<T>& o) {
  destroyNow(static_cast<Object*>(o.get()));
}
template <class T>
void destroyAfter(const Ref<T>& o, float seconds) {
  destroyAfter(static_cast<Object*>(o.get()), seconds);
}

// The living object with this id, or nullptr.
Object* findObject(int32_t instanceId);

// At the end of this frame: destroys the assets that no Ref holds, and then those that only they held. Scene objects
// stay.
void unloadUnused();
// Keeps an asset through unloadUnused() although nobody refers to it.
void keepLoaded(Object& asset);

// How many objects of which class live, a line each: for tests and for the report of what is left at exit.
std::string livingObjects();

}  // namespace platform
