/*
 * Reads a JSON text into scene objects and components through the fields their classes describe,
 * writes it back, and checks the wording of faults in it. The fixture registers the described
 * classes once and supplies links, which turn an asset's name into an object and an object back
 * into its name. Two tests read the same tree text, so a change to it touches the expected values
 * of both. A tree belongs to the test that read it, which also destroys it.
 */
#include "platform/registry/tree.h"

#include <gtest/gtest.h>

#include "platform/base/curve.h"
#include "platform/object/clone.h"
#include "platform/object/find.h"
#include "platform/object/transform.h"
#include "platform/registry/json_map.h"

using namespace platform;

namespace {

enum class Side : int32_t { Left = 1, Right = 2 };
void describe(EnumOf<Side>& e) { e.name("Side")("Left", Side::Left)("Right", Side::Right); }

struct Knot {
  Vec2 at;
  std::string label;
  static void describe(ClassOf<Knot>& c) {
    c.name("Knot");
    c.save("at", &Knot::at);
    c.save("label", &Knot::label);
  }
};

struct Picture final : Object {
  static void describe(ClassOf<Picture>& c) { c.name("TreePicture").base<Object>(); }
};

// The defaults differ from the values in the tree text, so a field that was not read fails its
// comparison. Where the text gives part of a value, as for the colour and the turn, the default
// supplies the rest.
struct Everything final : Component {
  bool flag = true;
  uint8_t byte = 1;
  int32_t whole = 2;
  uint32_t natural = 3;
  int64_t large = 4;
  float real = 0.1f;
  double exact = 0.1;
  std::string text = "usual";
  Side side = Side::Left;
  Vec3 place{1, 2, 3};
  Quat turn{1, 0, 0, 0};
  Rect area;
  Color color = Color::white();
  Color32 bytes{1, 2, 3, 4};
  Curve curve;
  std::vector<Knot> knots;
  std::shared_ptr<Knot> knot;
  std::vector<Ref<Everything>> friends;
  Ref<SceneObject> other;
  Ref<Picture> picture;

  static int created;
  // Adds 1 when the list of two friends is already linked and 100 when it is not, so the total
  // shows whether the fields came first. The component on "below" has no friends, but its object
  // is inactive and it adds nothing.
  void onCreated() override { created += friends.size() == 2 && friends[1] ? 1 : 100; }

  static void describe(ClassOf<Everything>& c) {
    c.name("Test.Everything").base<Component>();
    c.save("flag", &Everything::flag).save("byte", &Everything::byte).save("whole", &Everything::whole);
    c.save("natural", &Everything::natural).save("large", &Everything::large).save("real", &Everything::real);
    c.save("exact", &Everything::exact).save("text", &Everything::text).save("side", &Everything::side);
    c.save("place", &Everything::place).save("turn", &Everything::turn).save("area", &Everything::area);
    c.save("color", &Everything::color).save("bytes", &Everything::bytes).save("curve", &Everything::curve);
    c.save("knots", &Everything::knots).save("knot", &Everything::knot).save("friends", &Everything::friends);
    c.save("other", &Everything::other).save("picture", &Everything::picture);
  }
};
int Everything::created = 0;

// References reach across the text: "#8" names a component that comes later, and "#2" names an
// object where a component is wanted. 4000000000 is too big for an int32_t, and 9007199254740993
// is 2^53 + 1, which a double cannot hold.
constexpr const char* tree =
    R"({"id": 1, "name": "top", "layer": 5, "tag": "Game", "pos": [1, 2, 3], "euler": [0, 90, 0],
  "components": [{"type": "Test.Everything", "fields": {
      "flag": false, "byte": 255, "whole": -7, "natural": 4000000000, "large": 9007199254740993, "real": 0.25,
      "exact": 1e-9, "text": "标题", "side": "Right", "place": [4, 5, 6.5], "turn": {"y": 1, "w": 0},
      "area": [1, 2, 30, 40], "color": {"a": 0.5}, "bytes": [9, 8, 7, 6],
      "curve": {"keys": [[0, 1, 0, null], [2, 5, 0, 0]], "after": 2},
      "knots": [{"at": [1, 2]}, {"label": "second"}], "knot": {"label": "held"},
      "friends": ["#8", "#2"], "other": "#1", "picture": "@common:panel"}}],
  "children": [{"id": 2, "name": "below", "active": false, "scale": [2, 2, 2],
                "components": [{"id": 8, "type": "Everything", "enabled": false}]}]})";

class TreeTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    registerClass<Picture>();
    registerClass<Everything>();
  }
  void SetUp() override {
    panel = create<Picture>();
    // The name arrives without its "@", and a null answer makes the reader report that there is no
    // such asset.
    links.asset = [this](const std::string& name, const ClassInfo&) {
      return name == "common:panel" ? panel : nullptr;
    };
    links.nameOf = [this](const Object& o) { return &o == panel ? "common:panel" : ""; };
  }
  void TearDown() override { destroyNow(panel); }
  Picture* panel = nullptr;
  TreeLinks links;
};

TEST_F(TreeTest, BuildsASleepingTemplateThatWakesAsACopy) {
  Everything::created = 0;
  SceneObject* root = readTree(parseJson(tree), links);
  // A template keeps its own active flag but sleeps as a whole: it is not active in the hierarchy,
  // findActive() passes over it and no onCreated() runs.
  EXPECT_TRUE(root->active());
  EXPECT_FALSE(root->activeInHierarchy());
  EXPECT_EQ(findActive("top"), nullptr);
  EXPECT_EQ(Everything::created, 0);

  const auto& e = *root->get<Everything>();
  const SceneObject& below = root->transform().child(0).object();
  EXPECT_EQ(root->layer(), 5);
  EXPECT_EQ(root->tag(), "Game");
  EXPECT_EQ(root->transform().localPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(root->transform().localEuler(), Vec3(0, 90, 0));
  EXPECT_FALSE(below.active());
  EXPECT_FALSE(below.get<Everything>()->enabled());
  EXPECT_FALSE(e.flag);
  EXPECT_EQ(e.byte, 255);
  EXPECT_EQ(e.whole, -7);
  EXPECT_EQ(e.natural, 4000000000u);
  EXPECT_EQ(e.large, 9007199254740993);
  EXPECT_EQ(e.real, 0.25f);
  EXPECT_EQ(e.exact, 1e-9);
  EXPECT_EQ(e.text, "标题");
  EXPECT_EQ(e.side, Side::Right);
  EXPECT_EQ(e.place, Vec3(4, 5, 6.5f));
  EXPECT_EQ(e.turn, Quat(0, 0, 1, 0)) << "parts that are missing stay";
  EXPECT_EQ(e.area, (Rect{1, 2, 30, 40}));
  EXPECT_EQ(e.color, (Color{1, 1, 1, 0.5f}));
  EXPECT_EQ(e.bytes, (Color32{9, 8, 7, 6}));
  // The first key has the value 1 at time 0 and the second has 5 at time 2. A straight line would
  // give 3 at time 1; the null in the first key makes the curve hold 1.
  EXPECT_EQ(e.curve.evaluate(1), 1);
  ASSERT_EQ(e.knots.size(), 2u);
  EXPECT_EQ(e.knots[0].at, Vec2(1, 2));
  EXPECT_EQ(e.knots[1].label, "second");
  EXPECT_EQ(e.knot->label, "held");
  EXPECT_EQ(e.friends[0], below.get<Everything>());
  EXPECT_EQ(e.friends[1], below.get<Everything>()) << "an object stands for its component";
  EXPECT_EQ(e.other, root);
  EXPECT_EQ(e.picture, panel);

  SceneObject* copy = clone(*root);
  EXPECT_EQ(findActive("top"), copy);
  EXPECT_EQ(Everything::created, 1) << "its fields are set before it wakes";
  destroyNow(copy);
  awaken(*root);
  EXPECT_EQ(findActive("top"), root);
  destroyNow(root);
}

// Compares the first writing with a second one made from it, not with the source text, because the
// writer has its own form: "Everything" becomes "Test.Everything", the colour {"a": 0.5} becomes
// four numbers, and id 8 becomes 6.
TEST_F(TreeTest, WritesWhatItReads) {
  SceneObject* root = readTree(parseJson(tree), links);
  const std::string written = writeJson(writeTree(*root, links));
  SceneObject* again = readTree(parseJson(written), links);
  EXPECT_EQ(writeJson(writeTree(*again, links)), written);
  for (const char* part : {R"("side":"Right")", R"("place":[4,5,6.5])", R"("picture":"@common:panel")",
                           R"("real":0.25)", R"("natural":4000000000)", R"("keys":[[0,1,0,null],[2,5,0,0]])",
                           R"("color":[1,1,1,0.5])", R"({"id":6,"type":"Test.Everything","enabled":false})"})
    EXPECT_NE(written.find(part), written.npos) << part << " in " << written;
  destroyNow(root);
  destroyNow(again);
}

TEST_F(TreeTest, NamesTheFaultAndItsPlace) {
  // Puts the fields into a component of b, a child of a, which is why the expected messages begin
  // with "a/b Test.Everything".
  const auto with = [](const char* fields) {
    return std::string(R"({"name":"a","children":[{"name":"b","components":[{"type":"Test.Everything","fields":{)") +
           fields + "}}]}]}";
  };
  // Taken after SetUp() has made the picture, so the comparison below sees just what a failed
  // reading leaves behind.
  const std::string before = livingObjects();
  for (const auto& [json, wanted] : std::initializer_list<std::pair<std::string, const char*>>{
           {with(R"("flog":true)"), "a/b Test.Everything.flog: Test.Everything has no such field"},
           {with(R"("whole":1.5)"), "a/b Test.Everything.whole: expected a whole number in its range"},
           {with(R"("byte":256)"), "a/b Test.Everything.byte: expected a whole number in its range"},
           {with(R"("knots":[{},{"at":[1]}])"), "a/b Test.Everything.knots[1].at: expected 2 numbers"},
           {with(R"("side":"Top")"), "a/b Test.Everything.side: expected a number or a member of Side"},
           {with(R"("friends":["#99"])"), "a/b Test.Everything.friends[0]: there is no Test.Everything \"#99\""},
           {with(R"("picture":"@nowhere")"), "a/b Test.Everything.picture: there is no TreePicture \"@nowhere\""},
           {R"({"name":"a","components":[{"type":"Test.Nothing"}]})", "a Test.Nothing: unknown class"},
           {R"({"name":"a","components":[{"type":"TreePicture"}]})", "a TreePicture: it cannot be added to an object"},
           {R"({"name":"a","id":1,"children":[{"name":"b","id":1}]})", "a/b: the id 1 is used twice"},
           {R"({"name":"a","position":[0,0,0]})", "a: unknown member \"position\""},
           {R"({"name":"a","layer":32})", "a: \"layer\" has a wrong value"},
           {"[]", "?: expected an object with members"}}) {
    SCOPED_TRACE(wanted);
    try {
      // Without a links.fault the first fault throws BadData. Should a text be read after all, its
      // tree is destroyed before the failure is noted.
      destroyNow(readTree(parseJson(json), links));
      ADD_FAILURE() << "was read";
    } catch (const BadData& e) {
      EXPECT_STREQ(e.what(), wanted);
    }
  }
  EXPECT_EQ(livingObjects(), before) << "nothing is left of a broken tree";

  std::vector<std::string> heard;
  // With this callback set, a fault is reported and the reading goes on: "flog" is unknown and "x"
  // is no number, which makes two reports, and the good text after them is still taken.
  links.fault = [&](const std::string& place, const std::string& what) { heard.push_back(place + ": " + what); };
  SceneObject* root = readTree(parseJson(with(R"("flog":1,"whole":"x","text":"good")")), links);
  EXPECT_EQ(heard.size(), 2u);
  EXPECT_EQ(root->getInChildren<Everything>(true)->text, "good");
  destroyNow(root);
}

// Plain records follow other rules than trees: a Vec2 is written with named members instead of an
// array, and an unknown member is ignored rather than reported. A missing one keeps its value, so
// x stays 1 while y becomes 7. A value of the wrong type still throws.
TEST_F(TreeTest, RecordsAsJson) {
  Knot knot{{1, 2.5f}, "a"};
  EXPECT_EQ(writeJson(toJson(knot)), R"({"at":{"x":1,"y":2.5},"label":"a"})");
  fromJson(parseJson(R"({"at":{"y":7},"something":"else"})"), knot);
  EXPECT_EQ(knot.at, Vec2(1, 7));
  EXPECT_EQ(knot.label, "a");
  EXPECT_THROW(fromJson(parseJson(R"({"label":5})"), knot), BadData);
}

}  // namespace
