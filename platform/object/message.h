// Messages: calling a method by its registered name on components that the sender does not know.
#pragma once

#include <string_view>

#include "platform/base/value.h"
#include "platform/object/scene_object.h"

namespace platform {

// Calls the method on every component of the object that has it, in component order, disabled ones too; an inactive
// object hears nothing. A method that takes no argument drops `value`; numbers convert as scripts' arguments do. What a
// receiver throws goes up to the sender. Returns whether there was a receiver.
bool send(SceneObject& to, int nameId, const Value& value = {});
bool send(SceneObject& to, std::string_view name, const Value& value = {});
// To the object and its active descendants, parents first.
bool broadcast(SceneObject& to, std::string_view name, const Value& value = {});

// Delivered between frames; what nobody receives is logged. By the object's name: from any thread.
void post(std::string objectName, std::string method, std::string text);
// Main thread: what must not happen within the sender's call, like the events of animations.
void post(const Ref<SceneObject>& to, int nameId, Value value);
void deliverPosts();  // the frame loop calls it

// Calls a component's method after that many seconds of game time, once or again and again; ends with the component.
void invokeAfter(Component& on, std::string_view method, float seconds);
void invokeRepeating(Component& on, std::string_view method, float first, float every);

}  // namespace platform
