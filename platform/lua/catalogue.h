// Catalogue: tells the scripts of tours everything that scripts can reach, so that they need no list of their own.
//
//   Catalogue.bound()            the functions and variables of all bound classes
//   Catalogue.classes()          the names of all registered classes
//   Catalogue.described()        their static members
//   Catalogue.membersOf(object)  the other members of its class
//   Catalogue.classesOf(object)  the names of its class and of the bases; none when it is dead or not described
//   Catalogue.entered(id)        how many calls of a bound function got past the checks of their arguments
//
// Each entry has `class`, `name` and `parameters`, a list of their types as C++ writes them. A variable has
// `isVariable`, and one parameter if it can be written: "?" when only its value tells the type. A bound function has an
// `id`, the `least` and `most` arguments, and a widget's has the class that it demands as its `subject`.
#pragma once

namespace platform {

class LuaState;

void bindCatalogue(LuaState& lua);

}  // namespace platform
