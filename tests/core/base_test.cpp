// The log, cloning, conditions, the look at containers, and settings by name.
#include <gtest/gtest.h>

#include "core/Classes.h"
#include "core/LDebug.h"
#include "core/LeakReport.h"
#include "core/config/GlobalConfig.h"
#include "core/containers/ContainerDebug.h"
#include "core/frame/ConditionBase.h"
#include "platform/base/log.h"
#include "platform/object/phases.h"
#include "platform/registry/registry.h"

using namespace client;

namespace {

TEST(LDebug, ThePassLevelHoldsBackAllButErrors) {
  std::vector<std::string> lines;
  // Holds a reference to the local list, so it has to be removed from the log before the test
  // returns.
  const LogEvent::Handler listener = [&](const std::string& text, const std::string&, LogKind) {
    lines.push_back(text);
  };
  logged().add(listener);
  // The last argument is the line's level, and it must be above the pass level. At pass level 0
  // the levels 1 and 5 get through, while 0 and -3 do not.
  LDebug::Log("dropped ", 1, "", 0);
  LDebug::Log("written ", 1.5f, "!", 1);
  LDebug::Warning("dropped", "", "", -3);
  LDebug::Warning("also written", nullptr, nullptr, 5);
  GlobalConfig::setUseDebug(false);
  // Turning debug off raises the pass level enough to drop level 3. Errors carry no level and are
  // written all the same.
  LDebug::Log("dropped", "", "", 3);
  LDebug::Error("error ", true);
  LDebug::setLogPassLevel(4);
  // Turning debug off does not overwrite the level of 4 that was just set, but OpenDebug brings it
  // back to 0.
  GlobalConfig::setUseDebug(false);
  EXPECT_EQ(LDebug::LogPassLevel(), 4);
  GlobalConfig::OpenDebug();
  EXPECT_EQ(LDebug::LogPassLevel(), 0);
  logged().remove(listener);
  EXPECT_EQ(lines, (std::vector<std::string>{"written 1.5!", "also written", "error True"}));
}

TEST(ConditionBase, TellsOnceWhenAllConditionsHold) {
  int told = 0, asked = 0;
  bool second = false;
  ConditionBase all;
  all.SetOnAllTrue([&](bool) { ++told; });
  all.AddCondition([] { return true; });
  all.AddCondition([&] { return second; });
  // Counts how often it is asked. It stays at 0 because Update stops at the first condition that
  // fails, here the second.
  all.AddCondition([&] { return ++asked > 0; });
  all.Update();
  EXPECT_EQ(asked, 0);
  EXPECT_FALSE(all.IsTrue());
  second = true;
  all.Update();
  // Once all have held, the result stays: a condition that fails later neither takes it back nor
  // causes a second call. Only ReCheck opens the question again.
  second = false;
  all.Update();
  EXPECT_TRUE(all.IsTrue());
  EXPECT_EQ(told, 1);
  all.ReCheck();
  EXPECT_FALSE(all.IsTrue());

  second = true;
  // The copy brings the conditions and the callback along, so its own Update raises told from 1 to
  // 2.
  const std::unique_ptr<LeakTracker> copy(all.Clone(false));
  EXPECT_TRUE(copy->bClone());
  EXPECT_EQ(copy->name(), "none");
  static_cast<ConditionBase&>(*copy).Update();
  EXPECT_EQ(told, 2);
  // The conditions would still hold here, so the unchanged count shows that Destroy ended the
  // telling.
  all.Destroy();
  all.Update();
  EXPECT_EQ(told, 2);
}

TEST(ContainerDebug, CountsContainersWhileTheyLive) {
  ContainerDebug& debug = ContainerDebug::Inst();
  auto list = debug.NewList<int>("ids");
  auto map = debug.NewDic<int, int>("ids");
  // The result is dropped at once, so the list is dead before the count. The registry must not
  // keep it alive or report it.
  debug.NewList<int>("gone");
  list->Add(1);
  list->Add(2);
  (*map)[7] = 1;
  debug.RecordContainerInfo();
  // The numbers are items held, not containers: one list with two items gives 2. Lists and maps
  // are counted apart, so both can use the name "ids".
  EXPECT_EQ(debug.Lists(), (OrderedMap<std::string, int32_t>{{"ids", 2}}));
  EXPECT_EQ(debug.Dictionaries(), (OrderedMap<std::string, int32_t>{{"ids", 1}}));
  EXPECT_THROW(debug.NewList<int>(""), Error);
  ContainerDebug::Destroy();
  EXPECT_TRUE(ContainerDebug::Inst().Lists().empty());
}

// A class of its own, so that no other test adds to its totals.
struct Counted : Object {
  static void describe(ClassOf<Counted>& c) { c.name("Counted").base<Object>(); }
};

TEST(LeakReport, TellsHowManyWereMadeAndHowManyLive) {
  const Ref<Counted> objects[] = {create<Counted>(), create<Counted>(), create<Counted>()};
  destroyNow(objects[0]);
  const std::string report = PrintDebugInfo();
  EXPECT_TRUE(report.starts_with("All alive tracker : \n"));
  EXPECT_NE(report.find("\nCountedTotalNums--3\tAliveNums--2\n"), std::string::npos) << report;
  // The first object is destroyed a second time here, and its Ref was held throughout. Alive goes
  // by destruction and not by references, and the repeat must not lower it again: it ends at 0
  // while the total stays 3.
  for (const Ref<Counted>& one : objects) destroyNow(one);
  freeDeadMemory();
  EXPECT_NE(PrintDebugInfo().find("\nCountedTotalNums--3\tAliveNums--0\n"), std::string::npos);
}

TEST(CoreClasses, SettingsAreFoundByName) {
  registerCoreClasses();
  const ClassInfo* config = findClass("GlobalConfig");
  ASSERT_TRUE(config);
  const StaticVariable* maximum = config->staticVariable("s_nModelCacheMax");
  ASSERT_TRUE(maximum);
  // Reads the variable through its type and address, the way a lookup by name has to, and compares
  // it with the real one.
  EXPECT_EQ(maximum->type->box(maximum->address), Value(GlobalConfig::s_nModelCacheMax));
  EXPECT_TRUE(config->property("TargetFPS"));
  EXPECT_TRUE(findClass("RenderConfig")->staticVariable("Width"));
}

}  // namespace
