// Panels redraw only what has changed. Whatever was done to a view, it must look like a copy that is drawn afresh.
#include <numeric>

#include "core/config/GlobalConfig.h"
#include "platform/base/geometry.h"
#include "platform/object/clone.h"
#include "platform/registry/registry.h"
#include "tests/picture_test.h"
#include "tests/rounds.h"
#include "tests/ui/stage.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/UILabel.h"

namespace client {
namespace {

// Does its work within a frame, as scripts do: after the widgets' updates, before the panels draw.
class Meddler : public Component {
 public:
  std::function<void()> work;
  void onLate() override {
    // The member is emptied before the call, so the work runs once: the extra draws at the end of
    // a round find an empty function and change nothing.
    if (work) std::exchange(work, nullptr)();
  }
  static void describe(ClassOf<Meddler>& c) { c.name("Test.Meddler").base<Component>(); }
};

// Builds a template view and makes random changes to a clone of it. Places, picks and kinds of
// change all draw from the same sequence of numbers, so one more draw anywhere shifts everything
// after it.
class ChangedViews : public PictureTest {
 protected:
  ChangedViews() {
    // Four kinds of parent: the template itself, a panel with a region of 60 x 60, one without a
    // region, and a plain widget. Each gets the same content.
    const Component* parents[] = {&top, &stage.subPanel({-20, 0}, {60, 60}, &top), &stage.subPanel({20, 0}, {}, &top),
                                  &stage.widget<UIWidget>({}, {2, 2}, &top)};
    for (const Component* parent : parents) {
      UISprite& plate = stage.sprite("frame", place(), {30, 30}, parent);
      stage.sprite("quarters", place(), {20, 20}, &plate);
      stage.widget<UITexture>(place(), {20, 20}, parent).SetMainTexture(atlases[0]->texture());
      UILabel& label = stage.widget<UILabel>(place(), {40, 24}, &plate);
      label.setTrueTypeFont(&Font::builtIn());
      label.setText("Ab");
    }
    // At 90 x 20 it sticks out of its 40 x 40 region, which itself lies within the 60 x 60 one, so
    // clipping is nested.
    stage.sprite("white", {}, {90, 20}, &stage.subPanel({}, {40, 40}, parents[1]));
    // The template stays hidden; the rounds show clones of it.
    top.object().setActive(false);
  }
  // The flag is static and outlives the fixture, so a test that left it on would change how later
  // ones draw.
  ~ChangedViews() override { GlobalConfig::s_bMergerUIDrawCall = false; }

  size_t below(size_t count) { return size_t(round->below(int32_t(count))); }
  // Whole numbers from -40 to 40 on both axes, as below(81) ends at 80.
  Vec2 place() { return {float(below(81)) - 40, float(below(81)) - 40}; }
  float alpha() { return float(below(3)) / 2; }
  // No two are equal, or their order would be free.
  int32_t depth() { return int32_t(below(20)) * 100000 + ++depths; }
  template <class T>
  T& any() {
    // Searches the clone, not the template. The list can't run empty, since the changes only move
    // or switch things and destroy nothing.
    const std::vector<T*> all = view->getAllInChildren<T>(true);
    return *all[below(all.size())];
  }
  void moveUnder(UIRect& rect, const UIRect& parent) {
    // any() may have picked the rect itself or something inside it as the new parent, which would
    // close the tree into a ring. Such a pick does nothing, yet still counts as a change.
    if (PlumeTools::IsChild(&rect.transform(), &parent.transform())) return;
    rect.transform().setParent(&parent.transform(), Transform::Keep::Local);
    PlumeTools::MarkParentAsChanged(rect.object());
  }

  // Answers which kind of change it was.
  size_t changeSomething() {
    // Both are picked before the kind is known, so each call uses up these numbers even if the
    // change needs neither.
    UIWidget& widget = any<UIWidget>();
    UIPanel& panel = any<UIPanel>();
    // Only the chosen entry runs and draws its numbers. Its index is the answer: 13 is the panel's
    // alpha. Any new entry alters what the rounds do, and one in the middle also renumbers those
    // behind it.
    const std::function<void()> changes[] = {
        [&] { widget.SetAlpha(alpha()); },
        [&] { widget.setColor({alpha(), 1, alpha(), 1}); },
        [&] { widget.transform().setLocalPosition(Vec3(place(), 0)); },
        [&] { widget.SetDimensions(int32_t(20 + 2 * below(20)), int32_t(20 + 2 * below(20))); },
        [&] { widget.setPivot(ePivot(int32_t(below(9)))); },
        [&] { widget.setDepth(depth()); },
        [&] { widget.object().setActive(below(3) != 0); },
        [&] { widget.setEnabled(below(3) != 0); },
        [&] { moveUnder(widget, any<UIRect>()); },
        [&] { any<UISprite>().setAtlas(atlases[below(2)]); },
        [&] { any<UITexture>().SetMainTexture(below(3) ? atlases[below(2)]->texture() : nullptr); },
        [&] { any<UILabel>().setText(std::string(below(4), char('A' + below(26)))); },
        [&] { any<UILabel>().setFontSize(int32_t(12 + below(12))); },
        [&] { panel.SetAlpha(alpha()), faded = true; },
        [&] { panel.setDepth(depth()); },
        [&] { panel.setEnabled(below(3) != 0); },
        [&] { panel.transform().setLocalPosition(Vec3(place(), 0)); },
        [&] { panel.setClipOffset(place()); },
        [&] { panel.setClipping(below(2) ? eClipping::eSoftClip : eClipping::eNone); },
        [&] { panel.setBaseClipRegion({place(), 50, 30}); },
        [&] { moveUnder(panel, any<UIRect>()); },
        [&] { any<UIRect>().transform().setLocalScale(Vec3(float(1 + below(2)))); },
        [&] { any<UIRect>().transform().setLocalRotation(quatFromEuler({0, 0, 90 * float(below(4))})); },
        [&] { widget.setGrayState(below(2)); },
        [&] { any<UISprite>().setSpriteType(eUISpriteType(int32_t(below(7)))); },
        [&] { any<UISprite>().setSpriteName(below(2) ? "frame" : ""); },
        [&] { any<UILabel>().setOverflowMethod(eOverflow(int32_t(below(4)))); },
        [&] { any<UILabel>().setEffectStyle(eEffect(int32_t(below(3)))); },
        [&] { GlobalConfig::s_bMergerUIDrawCall = below(2); },
        [&] { panel.setSortingOrder(int32_t(below(3))); },
        [&] { panel.setClipSoftness({float(below(12)), float(below(12))}); },
        [&] { widget.setDrawRegion({0.25f * float(below(2)), 0, 1 - 0.25f * float(below(2)), 1}); },
        [&] { any<UIBasicSprite>().setFlip(eUISpriteFlip(int32_t(below(4)))); },
        [&] { any<UIBasicSprite>().setFillAmount(float(below(5)) / 4); },
        [&] { any<UIBasicSprite>().setApplyGradient(below(2)); },
        [&] { any<UIBasicSprite>().setGradientTop({1, alpha(), 0, 1}); },
        [&] { any<UIBasicSprite>().SetIconFlowColor(int(below(255)), 100, 200); },
        [&] { any<UIBasicSprite>().ClearIconFlowEffect(); },
        [&] { any<UITexture>().setUvRect({alpha(), 0, 0.5f, 1}); },
        [&] { any<UILabel>().SetGray(below(2)); },
        [&] { any<UILabel>().setAlignment(eAlignment(int32_t(below(4)))); },
        [&] { any<UILabel>().setSpacingX(int32_t(below(9))); },
        [&] { any<UILabel>().setMaxLineCount(int32_t(below(3))); },
        [&] { any<UILabel>().setEffectColor({alpha(), 1, 1, 1}); },
        [&] { any<UILabel>().setGradientTop({1, alpha(), 0, 1}); },
        [&] { any<UILabel>().setApplyGradient(below(2)); },
    };
    const size_t kind = below(std::size(changes));
    changes[kind]();
    return kind;
  }

  // The views are made with the numbers of a round of their own.
  Round first{7, false};
  Round* round = &first;
  // Keeps depth() unique: a multiple of 100000 is added to it, so the first answer is 101, 100101
  // and so on up to 1900101, and two could meet only after 100000 calls.
  int32_t depths = 100;
  UIStage stage{160, 160};
  // Made by the stage, so it has to be declared after it: members are set up in the order of their
  // declaration.
  UIAtlas* atlases[2] = {stage.atlas.get(), &stage.makeAtlas("Unlit/Transparent Colored Add")};
  UIPanel& top = stage.subPanel();
  // any() searches this, so it must be set before changeSomething() runs.
  SceneObject* view = nullptr;
  bool faded = false;  // a panel, in the last frame
};

// The window fades out and in again while the plate between it and the icon is switched off. The
// new alpha must get past the plate, or the icon would have no draw call.
TEST_F(ChangedViews, FadeInThroughWhatIsSwitchedOff) {
  UIWidget& window = stage.widget<UIWidget>({}, {50, 50});
  UISprite& plate = stage.sprite("frame", {}, {30, 30}, &window);
  UISprite& icon = stage.sprite("white", {}, {10, 10}, &plate);
  runFrame();
  window.SetAlpha(0);
  plate.setEnabled(false);
  runFrame();
  window.SetAlpha(1);
  runFrame();
  EXPECT_TRUE(icon.drawCall());
}

TEST_F(ChangedViews, LookLikeFreshCopies) {
  // It sits on the stage's panel and not in the template, so it isn't cloned along with the views.
  Meddler& meddler = stage.panel->object().add<Meddler>();
  forRounds(120, [&](Round& one) {
    round = &one;
    Picture changed;
    view = clone(top.object(), &stage.panel->transform());
    view->setActive(true);
    // One to six frames with one to eight changes each. The notes list the kinds, with a bar after
    // each frame.
    for (size_t frames = 1 + below(6); frames > 0; --frames, one.note("|")) {
      // Reset for each frame, since after the loop it only matters whether the last one changed a
      // panel's alpha.
      faded = false;
      meddler.work = [&] {
        for (size_t left = 1 + below(8); left > 0; --left) one.note(std::to_string(changeSomething()));
      };
      changed = UIStage::draw();
    }
    if (faded) changed = UIStage::draw();  // it may reach what changed in the same frame one frame late
    // The copy is made while the changed view still exists; then the old one goes at once, so the
    // next picture shows the copy alone.
    destroyNow(std::exchange(view, clone(*view, &stage.panel->transform())));
    GlobalConfig::s_bMergerUIDrawCall = below(2);  // which nobody sees
    const Picture fresh = UIStage::draw();
    destroyNow(view);
    const auto differs = [](int a, int b) { return std::abs(a - b) > 8; };
    // Counts the values that differ by more than 8. It reads as many from the changed picture as
    // the fresh one has, so both must be of the same size.
    EXPECT_EQ(std::transform_reduce(fresh.pixels.begin(), fresh.pixels.end(), changed.pixels.begin(), 0, std::plus(),
                                    differs),
              0);
  });
}

}  // namespace
}  // namespace client
