// What holds for all events and all registered classes.
#include <gtest/gtest.h>

#include <set>

#include "app/Classes.h"
#include "engine/Classes.h"
#include "engine/lua/EventMgr.h"
#include "platform/registry/registry.h"

namespace client {
namespace {

// Handlers change the list while it is being raised. a and b take themselves off and b comes back,
// while c takes off d and adds e. So b isn't heard a second time, d isn't heard at all, and e is
// heard within the same raise.
TEST(Notifier, EachHandlerHearsOnceWhateverTheOthersDo) {
  Notifier events(false, 6);
  std::string heard;
  NotifyStandardDelegate a, b, c, d, e;
  a = [&](const Value&) { heard += 'a', events.RemoveEventHandler("x", a); };
  b = [&](const Value&) { heard += 'b', events.RemoveEventHandler("x", b), events.AddEventHandler("x", b); };
  c = [&](const Value&) { heard += 'c', events.RemoveEventHandler("x", d), events.AddEventHandler("x", e); };
  d = [&](const Value&) { heard += 'd'; };
  e = [&](const Value&) { heard += 'e'; };
  for (const auto& one : {a, b, c, d}) events.AddEventHandler("x", one);
  events.RaiseEvent("x", {});
  EXPECT_EQ(heard, "abce");
}

// A record that is a member by value is copied with its =, which would leave clones sharing what it holds by pointer.
void findShared(const TypeInfo& type, bool assigned, const std::string& place,
                std::set<std::pair<const TypeInfo*, bool>>& seen, std::string& found) {
  if (type.held && assigned) found += place + "\n";
  // The flag is part of the key: a type first met unassigned must be walked again where it is
  // copied by =. The check also ends the walk for types that contain themselves.
  if (!seen.emplace(&type, assigned).second) return;
  if (type.kind == Kind::List) findShared(*type.element, assigned || !type.element->held, place + "[]", seen, found);
  if (type.kind != Kind::Record) return;
  // Fields of a record that isn't held are copied by its =, so the flag turns true here and stays
  // true all the way down.
  for (const Field* field : type.classInfo().fields())
    findShared(*field->type, assigned || !type.held, place + "." + field->name, seen, found);
}

TEST(Classes, NoCloneSharesARecordWithItsOriginal) {
  registerEngineClasses();
  registerAppClasses();
  std::string found;
  for (const ClassInfo* type : allClasses()) {
    std::set<std::pair<const TypeInfo*, bool>> seen;
    for (const Field* field : type->fields())
      findShared(*field->type, false, type->name() + "." + field->name, seen, found);
  }
  // With an empty registry the check below would pass without having looked at anything.
  EXPECT_GT(allClasses().size(), 200u);
  EXPECT_EQ(found, "");
}

}  // namespace
}  // namespace client
