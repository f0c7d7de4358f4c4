#include <gtest/gtest.h>

#include "core/streams/KerrowStream.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/base/EventDelegate.h"

using namespace client;

namespace {

class Bell : public StreamDataBehaviour {
 public:
  EventDelegateList onRing;
  int32_t rung = 0;
  void Ring(int32_t) { ++rung; }
  static void describe(ClassOf<Bell>& c) {
    c.name("Test.Bell").base<StreamDataBehaviour>().save("onRing", &Bell::onRing).msg("Ring", &Bell::Ring);
  }
};

struct CallbackLists : testing::Test {
  EventDelegateList list;
  std::string ran;
  EventCallback noting(
      char name, std::function<void()> then = [] {}) {
    return [this, name, then](int32_t id) {
      ran += name + (id ? std::to_string(id) : "");
      then();
    };
  }
  std::string run() {
    EventDelegate::Execute(list);
    return std::exchange(ran, "");
  }
};

}  // namespace

TEST_F(CallbackLists, HoldACallbackOnceAndGoOnAfterAFailure) {
  const EventCallback a = noting('a'), late = noting('l');
  const auto entry = EventDelegate::AddCallShot(list, a, 7);
  EXPECT_EQ(EventDelegate::AddCallShot(list, a, 9), entry);
  EventDelegate::AddCallShot(list, noting('f', [] { throw Error("a callback's fault"); }), 0, true);
  const auto adding = EventDelegate::AddCallShot(list, noting('b', [&] { EventDelegate::AddCallShot(list, late); }));
  EXPECT_EQ(run(), "a7fbl");
  EXPECT_EQ(run(), "a7bl");
  EXPECT_TRUE(entry->Equals(*adding)) << "neither has a target";
  EXPECT_TRUE(EventDelegate::RemoveDelegate(list, *adding));
  EXPECT_EQ(run(), "a7l") << "only that one";
  list = {entry, entry};  // as scripts may set it
  EXPECT_EQ(run(), "a7a7");
}

TEST_F(CallbackLists, MayBeRebuiltByTheirOwnCallbacks) {
  EventCallback self = noting('s', [&] { EventDelegate::RemoveCall(list, self); });
  EventDelegate::AddCallShot(list, self, 0, true);
  EventDelegate::AddCallShot(list, noting('a'));
  EXPECT_EQ(run(), "sa");

  self = noting('s', [&] { EventDelegate::SetCallback(list, self); });
  EventDelegate::SetCallback(list, self);
  EXPECT_EQ(run(), "s") << "what replaces it is for the next time";

  self = noting('o', [&] { EventDelegate::AddCallShot(list, self, 0, true); });
  list.clear();
  EventDelegate::AddCallShot(list, self, 0, true);
  EXPECT_EQ(run() + run(), "oo") << "a one-shot that asks for another turn gets it";
}

TEST_F(CallbackLists, AreRestoredAndPointIntoTheirOwnCopy) {
  const auto record = [](int32_t parameters) {
    KerrowStream out;
    out.WriteInt(4);
    out.WriteString("Ring");
    out.WriteInt(parameters);
    out.WriteString("field");
    return KerrowStream(out.PopBuffer());
  };
  SceneObject* original = SceneObject::make("bell");
  Bell& bell = original->add<Bell>();
  EventDelegate& entry = *bell.onRing.emplace_back(std::make_shared<EventDelegate>());
  for (const int32_t wrong : {-1, 1000000}) {
    KerrowStream in = record(wrong);
    EXPECT_ANY_THROW(entry.UnSerializable(in));
  }
  KerrowStream in = record(1);
  ASSERT_TRUE(entry.UnSerializable(in));
  EXPECT_FALSE(entry.Execute());
  entry.BuildRef({{4, &bell}});
  EXPECT_EQ(entry.ToString(), "Bell/Ring");

  SceneObject* copy = clone(*original);
  EventDelegate::Execute(copy->get<Bell>()->onRing);
  EXPECT_EQ(copy->get<Bell>()->rung, 1);
  EXPECT_EQ(bell.rung, 0);
  destroyNow(original);
  destroyNow(copy);
}
