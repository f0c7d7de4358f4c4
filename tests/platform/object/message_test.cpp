/*
 * Checks calling component methods by name: at once with send and broadcast, from this or another
 * thread with post, and after a delay with invokeAfter and invokeRepeating. Listener registers its
 * methods under text names and writes each call to trace, which taken() reads and empties. Posts
 * wait for deliverPosts, delayed calls for frames to pass.
 */
#include "platform/object/message.h"

#include <functional>
#include <thread>

#include "tests/platform/object/world.h"

namespace platform {
namespace {

std::string trace;
std::string taken() { return std::exchange(trace, ""); }

class Listener : public Component {
 public:
  std::function<void()> then;
  virtual void OnPress(bool down) {
    trace += name() + (down ? ".down " : ".up ");
    if (then) then();
  }
  void OnClick() { trace += name() + ".click "; }
  void OnLevel(int level) { trace += std::to_string(level) + " "; }
  void OnText(std::string text) { trace += text + " "; }
  static void describe(ClassOf<Listener>& c) {
    c.name("Listener").base<Component>();
    c.msg("OnPress", &Listener::OnPress).msg("OnClick", &Listener::OnClick).msg("OnLevel", &Listener::OnLevel);
    c.msg("OnText", &Listener::OnText);
  }
};
// Registers no method of its own: the name inherited from Listener has to reach the override.
class Derived : public Listener {
 public:
  void OnPress(bool down) override { trace += "derived "; }
  static void describe(ClassOf<Derived>& c) { c.name("Derived").base<Listener>(); }
};

class MessageTest : public World {
 protected:
  SceneObject& top = *SceneObject::make("top");
  SceneObject& child = *SceneObject::make("child");
  MessageTest() { child.transform().setParent(&top.transform(), Transform::Keep::Local); }
};

TEST_F(MessageTest, EveryComponentThatHasIt) {
  Listener& first = top.add<Listener>();
  // A disabled component still gets messages; only an inactive object doesn't.
  top.add<Derived>().setEnabled(false);
  EXPECT_TRUE(send(top, "OnPress", true));
  EXPECT_EQ(taken(), "top.down derived ");
  EXPECT_TRUE(send(top, "OnClick", 5));  // takes none: dropped
  EXPECT_EQ(taken(), "top.click top.click ");
  // 2.9 is cut to 2 for an int parameter, not rounded to 3.
  send(top, "OnLevel", 2.9);
  EXPECT_EQ(taken(), "2 2 ");
  EXPECT_THROW(send(top, "OnLevel", "text"), InvalidCast);
  EXPECT_FALSE(send(top, "OnNothing"));

  Listener* last = &top.add<Listener>();
  // The receivers change in the middle of a send. The destroyed listener is skipped and the new
  // one isn't called, but Derived still gets its turn although top is inactive by then.
  first.then = [&] {
    destroyNow(last);
    top.add<Listener>();
    top.setActive(false);
  };
  send(top, "OnPress", false);
  EXPECT_EQ(taken(), "top.up derived ");
  EXPECT_FALSE(send(top, "OnClick"));  // inactive
}

TEST_F(MessageTest, BroadcastGoesDown) {
  SceneObject& hidden = *SceneObject::make("hidden");
  hidden.transform().setParent(&top.transform(), Transform::Keep::Local);
  hidden.setActive(false);
  for (SceneObject* o : {&child, &hidden, &top}) o->add<Listener>();
  EXPECT_TRUE(broadcast(top, "OnClick"));
  EXPECT_EQ(taken(), "top.click child.click ");
}

TEST_F(MessageTest, PostedFromAnotherThread) {
  child.add<Listener>();
  std::thread([] {
    post("child", "OnText", "hello");
    // A post that finds no method, no object or no fitting argument is dropped without stopping
    // those behind it, so hello and 3 still arrive.
    post("child", "OnUnknown", "");
    post("nobody", "OnText", "");
    post("child", "OnLevel", "no number");
  }).join();
  post(&child, nameId("OnLevel"), 3);
  EXPECT_EQ(taken(), "");
  deliverPosts();
  EXPECT_EQ(taken(), "hello 3 ");
}

TEST_F(MessageTest, InvokedLater) {  // frames last 0.1 s
  Listener& listener = top.add<Listener>();
  Listener& other = child.add<Listener>();
  frame([&] {
    invokeAfter(listener, "OnClick", 0.15f);
    // Due at 0.05, 0.25 and 0.45 s, which the frames at 0.1, 0.3 and 0.5 s pick up. The single
    // call due at 0.15 s comes in the frame at 0.2 s.
    invokeRepeating(other, "OnClick", 0.05f, 0.2f);
    invokeAfter(other, "OnUnknown", 0);
  });
  std::string frames;
  for (int i = 0; i < 6; ++i) {
    frame();
    frames += taken() + "| ";
  }
  EXPECT_EQ(frames, "child.click | top.click | child.click | | child.click | | ");
  // The next repeat would be due at 0.65 s, within the three frames that follow; it ends with its
  // component.
  destroyNow(&other);
  for (int i = 0; i < 3; ++i) frame();
  EXPECT_EQ(taken(), "");
}

}  // namespace
}  // namespace platform
