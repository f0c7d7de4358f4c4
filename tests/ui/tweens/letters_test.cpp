/*
 * Checks the typewriter, which reveals a label's text letter by letter, and the tween that moves
 * the letters of a finished label. Most tests set a fixed time step, so that the frame in which a
 * letter appears can be worked out. The typewriter is judged by the text it leaves in the label,
 * tags included, and the letter tween by the corners and colours of the label's geometry.
 */
#include "tests/ui/text/text_stage.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/lists/UIScrollView.h"
#include "ui/tweens/TweenLetters.h"
#include "ui/tweens/TypewriterEffect.h"

using namespace client;

namespace {

struct Letters : TextStage {
  // The different texts that the label shows, with the frames at which they came.
  static std::string watch(const UILabel& label, int count) {
    std::string seen, last;
    for (int frame = 0; frame < count; ++frame) {
      frames();
      // The exchange stores the present text and gives back the one before, so a text is noted
      // once, in the frame it came. As last starts out empty, an empty label adds nothing.
      if (std::exchange(last, label.text()) != label.text()) seen += std::to_string(frame) + "'" + last + "' ";
    }
    return seen;
  }
};

}  // namespace

TEST_F(Letters, ATypewriterSkipsTagsAndPausesAfterASentence) {
  setManualStep(1.0 / 32);
  UILabel& label = addBlockLabel("[FF0000]你.. a", 400, 20);
  auto& typewriter = label.object().add<TypewriterEffect>();
  typewriter.charsPerSecond = 16;
  typewriter.delayOnPeriod = 0.25f;
  int finished = 0;
  EventDelegate::AddCallShot(typewriter.onFinished, [&](int32_t) { ++finished; });
  // At 32 frames and 16 letters a second, a letter comes every 2 frames. The pause of 0.25 s adds
  // 8, but only after the last full stop of a row: 4 + 2 + 8 = 14. The colour tag takes no time.
  EXPECT_EQ(watch(label, 30), "0'[FF0000]你' 2'[FF0000]你.' 4'[FF0000]你..' 14'[FF0000]你.. ' 16'[FF0000]你.. a' ");
  EXPECT_EQ(finished, 1);

  label.setText("abc");
  typewriter.keepFullDimensions = true;
  typewriter.fadeInTime = 4.f / 32;
  typewriter.ResetToBeginning();
  // The fade lasts 4 frames, so a letter's alpha climbs by a quarter each: 40, 80, BF and then no
  // tag. What is still to come is kept in the text at alpha 00, which gives the label its full
  // size from the start.
  EXPECT_EQ(label.text(), "[40]a[00]bc");
  label.setText("xyz");
  typewriter.ResetToBeginning();
  EXPECT_EQ(watch(label, 3), "0'[80]x[00]yz' 1'[BF]x[40]y[00]z' 2'x[80]y[00]z' ") << "the next line, set in mid-typing";
  typewriter.setEnabled(false);
  EXPECT_EQ(label.text(), "xyz");
  // Neither "abc" nor "xyz" was typed to its end, yet both count: typing that is cut short by a
  // reset or by disabling also tells its end.
  EXPECT_EQ(finished, 3);
}

TEST_F(Letters, ATypewriterGoesOnWithTheNextTextAndHidesWhatIsToCome) {
  setManualStep(1.0 / 32);
  UILabel& label = addBlockLabel("old line", 400, 20);
  auto& typewriter = label.object().add<TypewriterEffect>();
  typewriter.charsPerSecond = 16;
  typewriter.keepFullDimensions = true;
  frames(3);
  label.setText("a[80]b[FF]c");
  // Alpha tags within the hidden rest are left out, or they would make it visible too soon. Each
  // comes back when its letter is reached, and at the end the text is the one that was set.
  EXPECT_EQ(watch(label, 4), "0'a[00]bc' 2'a[80]b[00]c' ");
  frames(9);
  EXPECT_EQ(label.text(), "a[80]b[FF]c");
  typewriter.keepFullDimensions = false;
  label.setText("Yes, Sir");
  typewriter.ResetToBeginning();
  frames(4);
  ASSERT_EQ(label.text(), "Yes");
  // The label already shows just this string, so comparing texts would not reveal that a new one
  // was set, and ", Sir" would still be typed.
  label.setText("Yes");
  frames(20);
  EXPECT_EQ(label.text(), "Yes") << "the next text is what shows of the last one";
  typewriter.keepFullDimensions = true;

  // Without encoding, tags would be drawn as letters. So neither the fade nor the hidden rest is
  // written, though both are asked for.
  label.setSupportEncoding(false);
  label.setText("abc");
  typewriter.fadeInTime = 1;
  typewriter.ResetToBeginning();
  EXPECT_EQ(watch(label, 3), "0'a' 1'ab' ") << "no tags where they would be read";
}

TEST_F(Letters, AScrollViewKnowsOfTheWholeTypedText) {
  UILabel& label = addBlockLabel("a\nb\nc\nd\ne\nf\ng\nh\ni\nj", 200, 20);
  label.setOverflowMethod(eOverflow::eResizeHeight);
  SceneObject& page = PlumeTools::AddChildStepLayer(root);
  UIPanel& region = page.add<UIPanel>();
  region.setClipping(eClipping::eSoftClip);
  region.setClipSoftness({});
  region.setBaseClipRegion({0, 0, 200, 100});
  label.transform().setParent(&page.transform(), Transform::Keep::Local);
  // The region is 200 by 100 around the page's origin and the label hangs by its top left corner,
  // so this puts it in the region's corner.
  label.transform().setLocalPosition({-100, 50, 0});
  auto& view = page.add<UIScrollView>();
  view.movement = eMovement::eVertical;
  auto& bar = addWidget<UISprite>({900, 0}, 20, 300).object().add<UIScrollBar>();
  view.verticalScrollBar = &bar;
  auto& typewriter = label.object().add<TypewriterEffect>();
  typewriter.charsPerSecond = 10000;  // the first letter, and with the next frame all others
  typewriter.scrollView = &view;
  frames(4);
  ASSERT_FALSE(typewriter.isActive());
  // Half a bar for a region of 100 means that the content was measured as 200 high: ten lines of
  // 20, not just the first letter.
  EXPECT_NEAR(bar.barSize(), 0.5f, 0.01f);
}

TEST_F(Letters, FallIntoPlaceOneAfterTheOther) {
  setManualStep(1.0 / 30);
  UILabel& label = addLabel("VICTORY", {300, 300}, 400, 80, 64);
  label.setEffectStyle(eEffect::eOutline);
  // The geometry must have been filled before it is copied as the state of rest.
  frames(2);
  const UIGeometry atRest = label.geometry;
  auto& tween = label.object().add<TweenLetters>();
  tween.hoverOver = std::make_shared<AnimationProperties>();
  tween.hoverOver->animationOrder = eAnimationLetterOrder::eALO_Reverse;
  tween.hoverOver->pos = {0, 80, 0};
  tween.hoverOver->rot = {0, 0, 60};
  tween.hoverOver->alpha = 0;
  tween.hoverOver->overlap = 0.75f;
  frames(14);
  look();
  const auto raised = [&](size_t quad) {
    // The mean height of a letter's four corners, compared with rest. Turning the letter about its
    // middle doesn't change it, so only the movement shows.
    float sum = 0;
    for (size_t k = quad * 4; k < quad * 4 + 4; ++k) sum += label.geometry.verts[k].y - atRest.verts[k].y;
    return sum / 4;
  };
  // The order is reversed: after 14 frames the last letter has landed, the middle one is on its
  // way, and the first still waits at its full 80, unseen.
  EXPECT_NEAR(raised(0), 80, 0.01f);
  EXPECT_GT(raised(3), 10);
  // The outline adds four copies of the 7 letters, so quad 3 + 28 = 31 is the same letter in the
  // last set.
  EXPECT_NEAR(raised(3), raised(3 + 7 * 4), 0.01f) << "its outline goes with it";
  EXPECT_NEAR(raised(6), 0, 0.01f);
  EXPECT_EQ(label.geometry.cols[0].a, 0);

  frames(20);
  // Compared exactly: the letters must end on their old corners, not merely near them.
  EXPECT_TRUE(label.geometry.verts == atRest.verts);
  EXPECT_TRUE(label.geometry.cols == atRest.cols);
}
