#include "luabridge/Widgets.h"

#include <gtest/gtest.h>

using namespace client;

namespace {

class Widget : public Component {
 public:
  int32_t width() const { return width_; }
  void setWidth(int32_t v) { width_ = v; }
  static void describe(ClassOf<Widget>& c) { c.name("Test.Widget").base<Component>(); }

 private:
  int32_t width_ = 10;
};

class Sprite : public Widget {
 public:
  std::string spriteName = "star";
  virtual std::string paint(const std::string& color, bool fast) { return spriteName + color + (fast ? "!" : ""); }
  static void describe(ClassOf<Sprite>& c) { c.name("Test.Sprite").base<Widget>(); }
};

struct SpriteBridge {};
void describe(LuaClass<SpriteBridge>& c) {
  c.name("SpriteBridge");
  Widgets<Sprite> w(c);
  w.rw("width", &Sprite::width, &Sprite::setWidth, Guard::Find).rw("spriteName", &Sprite::spriteName, Guard::Both);
  w.fn("paint", &Sprite::paint).fn("quiet", &Sprite::paint, Guard::Both);
  c.fn("twice", [](Ui<Sprite> a, Ui<Sprite> b, Opt<int32_t, 2> by) { return (a->width() + b->width()) * by; });
  c.fn("maybe", [](UiMay<Sprite> a) { return a ? a->spriteName : "none"; });
  c.fn("node", [](Node<> node) { return node->name(); });
  c.fn("below", [](NodeMay<RootIds::BelowOne> node) { return node ? node->name() : "none"; });
}

// One interface, 1: part 1 is a sprite, 2 a plain widget.
struct WidgetTargets : testing::Test {
  SceneObject* root = SceneObject::make("root");
  SceneObject* part = SceneObject::make("part");
  Sprite& sprite = part->add<Sprite>();
  Widget& plain = root->add<Widget>();
  LuaState lua;

  WidgetTargets() {
    UiDirectory& ui = uiDirectory();
    ui.exists = [](int32_t id) { return id == 1; };
    ui.component = [this](int32_t, int32_t id) -> Component* { return id == 1 ? &sprite : id == 2 ? &plain : nullptr; };
    ui.root = [this](int32_t id) { return id == 1 ? root : nullptr; };
    ui.node = [this](int32_t, int32_t id) { return id == 1 ? part : nullptr; };
    bindLua<SpriteBridge>(lua);
  }
  ~WidgetTargets() override {
    uiDirectory() = {};
    destroyNow(root);
    destroyNow(part);
  }
};

}  // namespace

TEST_F(WidgetTargets, AreFoundOrGuarded) {
  const struct {
    const char *call, *result;  // none: an error
  } cases[] = {
      {"width(1, 1)", "10"},
      {"width(1, 2)", nullptr},
      {"width(1, 3)", nullptr},
      {"width(2, 1)", nullptr},
      {"widthSet(1, 1, 20.9)", "nil"},
      {"widthSet(2, 1, 5)", "nil"},
      {"widthSet(1, 2, 5)", nullptr},
      {"widthSet(2, 1, 'x')", nullptr},
      {"width(1, 1)", "20"},
      {"spriteNameSet(1, 2, 'moon')", "nil"},
      {"spriteName(1, 1)", "star"},
      {"paint(1, 1, 'red', true)", "starred!"},
      {"quiet(1, 2, 'red', true)", "nil"},
      {"paint(1, 1, 'red')", nullptr},
      {"twice(1, 1, 1, 1)", "80"},
      {"twice(1, 1, 1, 1, 3)", "120"},
      {"twice(1, 1, 1, 3)", nullptr},
      {"maybe(1, 1)", "star"},
      {"maybe(1, 2)", "none"},
      {"node(1, 0)", "root"},
      {"node(1, -1)", "root"},
      {"node(1, 1)", "part"},
      {"node(1, -2)", nullptr},
      {"below(1, -2)", "root"},
      {"below(2, -2)", "none"},
  };
  for (const auto& c : cases) {
    lua.run(std::string("ok, result = pcall(function() return (SpriteBridge.") + c.call +
                ") end) result = tostring(result)",
            "test");
    EXPECT_EQ(lua.globals().get<bool>("ok"), c.result != nullptr) << c.call;
    if (c.result) EXPECT_EQ(lua.globals().get<std::string>("result"), c.result) << c.call;
  }
}
