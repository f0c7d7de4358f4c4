#include <gtest/gtest.h>

#include "core/streams/KerrowStream.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "ui/base/ByteReader.h"
#include "ui/base/PropertyBinding.h"

namespace client {
namespace {

ByteReader reading(std::string_view text) { return ByteReader(Bytes(text.begin(), text.end())); }

TEST(ByteReader, ReadsLinesAndPairs) {
  ByteReader lines = reading("ab\r\ncd");
  EXPECT_EQ(lines.ReadALine(), "ab");
  EXPECT_EQ(lines.ReadALine(), "cd");
  EXPECT_EQ(lines.ReadALine(), std::nullopt);

  const OrderedMap<std::string, std::string> pairs{{"key", "two\nlines"}, {"a", "2"}};
  EXPECT_EQ(reading("// a = 3\nkey = two\\nlines \nx=\n=y\nnothing\na=1\na=2").ReadDictionary(), pairs);
}

TEST(ByteReader, ReadsRecords) {
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      {"a,\"b,c\",d", {"a", "b,c", "d"}},
      {"\"say \"\"hi\"\"\",x", {"say \"hi\"", "x"}},
      {"a,,b,", {"a", "", "b"}},
      {"\n\na,\"one\ntwo\"\nnext", {"a", "one\ntwo"}},
      {"\"one\r\ntwo\",z", {"one\n\ntwo", "z"}},
      {"云,a\\nb", {"云", "a\nb"}},
  };
  for (const auto& [text, fields] : cases) {
    ByteReader reader = reading(text);
    const std::vector<std::string>* read = reader.ReadCSV();
    ASSERT_TRUE(read) << text;
    EXPECT_EQ(*read, fields);
  }
  EXPECT_FALSE(reading("a,\"never closed").ReadCSV());
}

TEST(CallbackIds, EndWithTheirObjects) {
  CallbackIds ids;
  SceneObject& stays = *SceneObject::make("stays");
  ids.set(stays, 7);
  for (int i = 0; i < 200; ++i) {
    SceneObject& goes = *SceneObject::make("goes");
    EXPECT_EQ(ids.raise(goes), 0);
    ids.set(goes, 9);
    destroyNow(&goes);
  }
  EXPECT_EQ(ids.size(), 1u);
  EXPECT_EQ(ids.raise(stays), 7);
  EXPECT_EQ(StreamDataBehaviour::s_UserID, 7);
  destroyNow(&stays);
}

struct Gauge : Component {
  int32_t whole = 0, hidden = 0;
  float share = 0;
  std::string text = "before";
  int32_t fixed() const { return 1; }
  static void describe(ClassOf<Gauge>& c) {
    c.name("Test.Gauge").base<Component>().open("whole", &Gauge::whole).open("share", &Gauge::share);
    c.open("text", &Gauge::text).open("fixed", &Gauge::fixed).save("hidden", &Gauge::hidden);
  }
};

TEST(PropertyReference, ConvertsWhatItCan) {
  const struct {
    const char* member;
    Value given;
    bool taken;
    Value after;
  } cases[] = {
      {"whole", "12", true, 12}, {"whole", "abc", false, 0},    {"whole", 2.5f, true, 2},    {"whole", 3.5, true, 4},
      {"whole", true, false, 0}, {"share", 3, true, 3.f},       {"text", 1.5f, true, "1.5"}, {"text", {}, true, ""},
      {"fixed", 5, false, 1},    {"hidden", 5, false, Value()}, {"", 5, false, Value()},
  };
  for (const auto& one : cases) {
    SceneObject& object = *SceneObject::make("gauge");
    PropertyReference member(&object.add<Gauge>(), one.member);
    EXPECT_EQ(member.Set(one.given), one.taken) << one.member << " " << one.given.text();
    EXPECT_EQ(member.Get(), one.after) << one.member << " " << one.given.text();
    destroyNow(&object);
    EXPECT_FALSE(member.Set(one.given));
  }
}

TEST(PropertyReference, IsRestoredFromAStream) {
  SceneObject& object = *SceneObject::make("gauge");
  KerrowStream out;
  out.WriteInt(4);
  out.WriteString("whole");
  KerrowStream in(out.PopBuffer());
  PropertyReference member;
  ASSERT_TRUE(member.UnSerializable(in));
  EXPECT_TRUE(member.BuildRef({{4, &object.add<Gauge>()}}));
  EXPECT_EQ(member.ToString(), "Gauge.whole");
  EXPECT_THROW(member.BuildRef({}), Error);
  destroyNow(&object);
}

TEST(PropertyBinding, ACloneCopiesBothWaysBetweenItsOwnMembers) {
  SceneObject& original = *SceneObject::make("bound");
  PropertyBinding& binding = original.add<PropertyBinding>();
  binding.source = std::make_shared<PropertyReference>(&original.add<Gauge>(), "whole");
  binding.target = std::make_shared<PropertyReference>(&original.add<Gauge>(), "whole");
  binding.direction = ePropertyBindingDirection::eBiDirectional;

  SceneObject& copy = *clone(original);
  const std::vector<Gauge*> gauges = copy.getAll<Gauge>();
  for (const auto& [changed, value] : {std::pair(0, 5), std::pair(1, 8), std::pair(0, 2)}) {
    gauges[changed]->whole = value;
    copy.get<PropertyBinding>()->UpdateTarget();
    EXPECT_EQ(gauges[1 - changed]->whole, value);
  }
  EXPECT_EQ(original.get<Gauge>()->whole, 0);
  destroyNow(&copy);
  destroyNow(&original);
}

}  // namespace
}  // namespace client
