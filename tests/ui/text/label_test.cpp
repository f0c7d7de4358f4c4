/*
 * Puts labels on a stage, lets frames run and checks what comes out: pixels counted in the
 * picture, vertices, processed text, sizes and character indices. The Labels fixture adds an atlas
 * to TextStage, whose helpers make the labels and take the pictures. Geometry and pixels follow a
 * change when frames() or look() has run, so tests of those let frames pass before they check,
 * while text and size are asked of the label directly. Many expected numbers rest on the block
 * font, whose letters are 10 wide on lines of 20 at size 20.
 */
#include "core/streams/KerrowStream.h"
#include "platform/io/file.h"
#include "platform/object/clone.h"
#include "platform/registry/invoke.h"
#include "platform/registry/json_map.h"
#include "tests/ui/text/text_stage.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/text/FontUsers.h"
#include "ui/text/UIComplexLabel.h"
#include "ui/text/UILabelExt.h"
#include "ui/text/UITextList.h"
#include "ui/text/printer/PlumeTextForScripts.h"
#include "ui/text/printer/TextMeasure.h"

using namespace client;

namespace {

constexpr Color32 kWhite{255, 255, 255}, kRed{255, 0, 0}, kGreen{0, 255, 0};

class Labels : public TextStage {
 protected:
  // White, with the glyphs' picture on the left and a green "smile" on the right.
  UIAtlas& addAtlas() {
    UIAtlas& atlas = stage.makeAtlas();
    // Pixels left of 104 are white, the others green. "glyphs" ends at 100 and "smile" covers 106
    // to 126, so both keep a margin of their own colour and filtering at their edges can't mix in
    // the other one.
    atlas.spriteMaterial()->setMainTexture(
        &stage.paint(128, 128, [](int x, int) { return x < 104 ? Color::white() : UIStage::kGreen; }));
    const auto sprite = [](const char* name, int x, int side) {
      auto data = std::make_shared<UISpriteData>();
      data->name = name;
      data->SetRect(x, 0, side, side);
      return data;
    };
    atlas.setSpriteList({sprite("glyphs", 0, 100), sprite("smile", 106, 20)});
    return atlas;
  }
};

}  // namespace

TEST_F(Labels, LookAsTheyShould) {
  const Color gold{1, 0.85f, 0.3f, 1}, red{1, 0, 0, 1};
  UILabel& sharp = addLabel("Sharp text 清晰的文字 0123456789", {20, 10}, 960, 30, 24);
  addLabel("Small print 小字也看得清 at 14 pixels, and \U0001F600 without a glyph", {500, 16}, 480, 20, 14);
  UILabel& markup = addLabel(
      "[b]bold[/b] [i]italic[/i] [u]under lined[/u] [s]struck[/s] [FF0000]red [00FF00]green[-] red[-] [60]faint[FF] "
      "H[sub]2[/sub]O x[sup]2[/sup] [url=1][u]链接[/u][/url]",
      {20, 50}, 960, 34, 24);

  std::vector<UILabel*> effects;
  // effects.size() is still the index of the label being made, since the label is pushed last:
  // they stand at 20, 210, 400 and 590 with styles 1 to 4. The fourth gets a distance of its own,
  // with a fraction as its second part.
  for (const char* name : {"Shadow 影", "Outline 边", "Outline8 边", "Glow 光"}) {
    UILabel& label = addLabel(name, {20 + 190 * effects.size(), 100}, 180, 40, 30);
    label.setEffectStyle(eEffect(effects.size() + 1));
    label.setEffectColor(red);
    label.setEffectDistance(effects.size() == 3 ? Vec2(5, 0.12f) : Vec2(2, 2));
    effects.push_back(&label);
  }
  UILabel& graded = addLabel("Gradient 渐", {780, 100}, 200, 40, 30);
  graded.setApplyGradient(true);
  graded.setGradientBottom(red);

  UIComplexLabel& complex = addLabel<UIComplexLabel>("[b]Three 三[/b][u]色[/u]", {20, 160}, 280, 60, 48);
  complex.setApplyGradient(true);
  // The text has no green tag, so the pure green counted below has to come from this middle
  // colour.
  complex.setGradientMiddle({0, 1, 0, 1});
  complex.setGradientBottom(red);
  UILabelExt& title = addLabel<UILabelExt>("Victory 胜利[g]!", {320, 160}, 320, 60, 48);
  title.setLook({.mBold = true,
                 .mItalic = true,
                 .mEffectShadow = true,
                 .mEffectShadowColor = {0, 0, 0, 0.15f},
                 .mEffectShadowSize = {4, 4},
                 .mEffectShadowDistance = {4, -4},
                 .mEffectShadowDensityX = 3,
                 .mEffectShadowDensityY = 3,
                 .mEffectOutline = true,
                 .mEffectOutlineColor = {0.4f, 0.1f, 0, 1},
                 .mEffectOutlineSize = {4, 4},
                 .mEffectGradient = true,
                 .mEffectCenter = true,
                 .mEffectGradientColorCenter = gold,
                 .mEffectGradientColorDown = red});
  addLabel<UILabelExt>("Leaning 光", {680, 160}, 300, 60, 48)
      .setLook({.mItalic = true,
                .mReverseItalic = true,
                .mEffectOutlight = true,
                .mEffectOutlightColor = {0, 0.7f, 1, 0.1f},
                .mEffectOutlightStrength = 6});

  const std::string story =
      "The bard tunes his strings while the travellers wait by the tavern door for night to fall.";
  // The upper row takes the alignments 1 to 4, the lower one the overflow methods 0 to 3, at x 20,
  // 265, 510 and 755. Odd columns of the lower row hold a story without spaces to break at.
  for (int i = 0; i < 4; ++i) {
    addLabel(story, {20 + 245 * i, 250}, 225, 130).setAlignment(eAlignment(i + 1));
    UILabel& label = addLabel(i % 2 ? "吟游诗人正在调试他的琴弦，旅人们在酒馆门口等待夜幕降临。" : story,
                              {20 + 245 * i, 400}, 225, 44);
    label.setOverflowMethod(eOverflow(i));
    label.setOverflowEllipsis(true);
    label.setOverflowWidth(200);
  }
  UILabel& grey = addLabel("Grey", {20, 560});
  grey.SetGray(true);
  UILabel& spaced = addLabel("Wide 字距\nand high", {200, 560}, 300, 80);
  spaced.setSpacingX(8), spaced.setSpacingY(12);

  UILabel& bitmap = addLabel("ab :) [FF0000]c", {520, 560});
  // With glyphs that are plain blocks from the atlas, pixels can be counted exactly. The symbol
  // ":)" is drawn as the 20 by 20 sprite and keeps the sprite's green.
  UIFont& font = addBlockFont(bitmap.object());
  font.setAtlas(&addAtlas());
  font.setSpriteName("glyphs");
  font.AddSymbol(":)", "smile");
  bitmap.setBitmapFont(&font);

  frames();
  const Picture picture = look();
  EXPECT_GT(countIn(picture, sharp, kWhite), 500);
  EXPECT_GT(countIn(picture, markup, kRed), 60);
  EXPECT_GT(countIn(picture, markup, kGreen), 60);
  for (UILabel* label : effects) EXPECT_GT(countIn(picture, *label, kWhite), 300) << label->text();
  // The outline lays copies on four sides and the shadow on one, so at the same distance more red
  // must show.
  EXPECT_GT(countIn(picture, *effects[1], kRed), countIn(picture, *effects[0], kRed));
  EXPECT_GT(countIn(picture, complex, kGreen), 100);
  EXPECT_GT(countIn(picture, title, toBytes(gold)), 100);
  // The white a and b make 2 * 96 pixels, the red c 96 and the symbol 400. Equality needs one unit
  // of the label to be one pixel of the picture; a blurred edge would already break it.
  EXPECT_EQ(countIn(picture, bitmap, kWhite), 2 * 8 * 12);
  EXPECT_EQ(countIn(picture, bitmap, kRed), 8 * 12);
  EXPECT_EQ(countIn(picture, bitmap, kGreen), 20 * 20);
}

TEST_F(Labels, GreyIsAColourForAWhile) {
  const Color grey{0.5f, 0.5f, 0.5f, 1}, green{0, 1, 0, 0.8f}, red{1, 0, 0, 1};
  UIWidget& page = stage.widget<UIWidget>({0, 0}, {400, 400});
  page.SetAlpha(0.5f);
  UILabel& price = addLabel("1000 gold");
  // The parent is changed through the transform, so the widget has to be told before it can take
  // up its new page.
  price.transform().setParent(&page.transform(), Transform::Keep::Local);
  PlumeTools::MarkParentAsChanged(price.object());
  price.setColor(green);
  // Twice, so that a second call can't store the grey as the colour to return to.
  for (int i = 0; i < 2; ++i) price.SetGray(true);
  EXPECT_EQ(price.color(), grey);
  frames(2);
  EXPECT_EQ(price.geometry.cols.at(0), grey) << "opaque under a page that isn't";
  price.SetGray(false);
  EXPECT_EQ(price.color(), green);

  price.SetGray(true);
  // Colour and alpha come back separately: the stored green returns, but with the 0.3 set
  // meanwhile instead of its own 0.8.
  price.SetAlpha(0.3f);  // as a fade does
  price.SetGray(false);
  EXPECT_EQ(price.color(), Color(0, 1, 0, 0.3f));
  price.SetGray(true);
  // A colour set during the grey replaces the stored one, so ending the grey must not bring back
  // the green.
  price.setColor(red);
  price.SetGray(false);
  EXPECT_EQ(price.color(), red) << "a script's own colour stays";
}

TEST_F(Labels, OverflowShrinksCutsOrGrows) {
  // Ten digits need 100 units at size 20. At size 14 they take 70 by 14, which fits into 75 by 20.
  UILabel& label = addBlockLabel("0123456789", 75, 20);
  EXPECT_EQ(label.printedSize(), Vec2(70, 14));
  EXPECT_EQ(label.finalFontSize(), 14);

  label.setOverflowMethod(eOverflow::eClampContent);
  EXPECT_EQ(label.processedText(), "0123456");
  // Seven characters fit into 75, and the three dots count among them, so four digits remain. Once
  // all ten fit into 100, the dots go.
  label.setOverflowEllipsis(true);
  EXPECT_EQ(label.processedText(), "0123...");
  label.setWidth(100);
  EXPECT_EQ(label.processedText(), "0123456789");

  // From here the size goes from 100 by 20 to 100 by 40 and then to 198 by 20, which makes two
  // changes. The last text has 18 characters like the one before and needs no other size.
  int changes = 0;
  label.onChange.add([&] { ++changes; });
  label.setOverflowMethod(eOverflow::eResizeHeight);
  label.setText("one two three four");
  EXPECT_EQ(label.processedText(), "one two\nthree four");
  EXPECT_EQ(label.GetLocalSize(), Vec2(100, 40));
  label.setOverflowMethod(eOverflow::eResizeFreely);
  // 18 characters of 10 and 17 gaps of 1. Method and spacing are both set before the size is asked
  // for; a layout in between, 180 wide, would count as a third change.
  label.setSpacingX(1);
  EXPECT_EQ(label.GetLocalSize(), Vec2(198, 20));  // 197, made even
  label.setText("one two three five");
  EXPECT_EQ(changes, 2);

  label.setOverflowMethod(eOverflow::eClampContent);
  // Too small for the text on purpose: MakePixelPerfect has to return to the size the text needs.
  label.SetDimensions(30, 10);
  label.MakePixelPerfect();
  EXPECT_EQ(label.GetLocalSize(), Vec2(198, 20));
  label.setModifier(eLabelModifier::eToUppercase);
  EXPECT_EQ(label.processedText(), "ONE TWO THREE FIVE");
  // The value inside the tag keeps its case, or the link would name another target. The visible
  // letters change, the accented one too.
  label.setText("[url=shop]go[/url] é");
  EXPECT_EQ(label.printedText(), "[url=shop]GO[/url] É");
}

TEST_F(Labels, GrowingLabelsKeepToTheEdgeThatIsAnchored) {
  UIWidget& page = stage.widget<UIWidget>({0, 0}, {400, 400});
  // The page reaches from -200 to 200 on both axes, and a label tied to one of its edges has to
  // grow away from that edge.
  for (const bool high : {false, true})
    for (const eOverflow growth : {eOverflow::eResizeFreely, eOverflow::eResizeHeight}) {
      UILabel& label = addBlockLabel("one", 100, 20);
      label.setRawPivot(ePivot::eCenter);
      label.SetAnchorGoAbs(page.owner(), 0, 0, 0, 0);
      const int axis = growth == eOverflow::eResizeFreely ? 0 : 1;
      // The order is low x, low y, high x, high y, so axis + 2 * high picks the edge that stays
      // tied: 0 + 2 is the right one, 1 + 0 the bottom. The other three lose their target.
      const std::array edges{label.leftAnchor, label.bottomAnchor, label.rightAnchor, label.topAnchor};
      for (const auto& anchor : edges)
        if (anchor != edges[size_t(axis + 2 * high)]) anchor->target = nullptr;
      // Starts from a small size again, whatever the four ties have made of it.
      label.SetDimensions(100, 20);
      label.setOverflowMethod(growth);
      label.UpdateAnchors();
      frames();
      label.setText("one two three four five six");
      // Checked twice, with the anchors applied in between: they must neither move the tied edge
      // nor undo the growth. Wrapped at 100, the text has three lines and is 60 high, up from 20.
      for (int i = 0; i < 2; ++i) {
        const Bounds bounds = label.CalculateBounds(&page.transform());
        EXPECT_EQ(high ? bounds.max()[axis] : bounds.min()[axis], high ? 200 : -200) << int(growth);
        EXPECT_GT(2 * bounds.extents[axis], 50);
        EXPECT_EQ(label.overflowMethod(), growth);
        label.UpdateAnchors();
      }
    }
}

TEST_F(Labels, StandInTheWindowThatIsSizedAfterThemAsItsViewOpens) {
  UIWidget& window = stage.widget<UIWidget>({}, {300, 100});
  UILabel& text = stage.widget<UILabel>({0, 20}, {100, 20}, &window);
  text.setBitmapFont(&addBlockFont(text.object()));
  text.setOverflowMethod(eOverflow::eResizeHeight);
  text.UpdateAnchorPoint(AnchorType::Advanced);  // as a view stores it
  text.topAnchor->target = &window.transform(), text.topAnchor->absolute = -20;
  text.setWidth(200);
  text.setText("one two three four five six seven eight nine ten eleven");
  // The window grows after the label got its text. Its top moves from 50 to 150, so the label's
  // top belongs at 150 - 20 = 130; a label that kept its first layout would stay at 30.
  window.setHeight(300);
  frames();
  EXPECT_EQ(text.CalculateBounds(&window.transform()).max().y, 130);
}

TEST_F(Labels, ALimitOfLinesKeepsTheWidth) {
  UILabel& label = addBlockLabel("one two three four five six", 100, 40);
  // At this width the text needs three lines, and the limit of two must not be met by widening the
  // label.
  label.setMaxLineCount(2);
  EXPECT_EQ(label.width(), 100);
}

TEST_F(Labels, KeepCrispWhenTheWindowGrows) {
  // With this scaling the labels grow with the window, so at twice the resolution they need finer
  // glyphs.
  stage.root->scalingStyle = eScaling::eConstrained;
  UILabel& label = addLabel("crisp");
  label.keepCrispWhenShrunk = eCrispness::eAlways;
  // The first fills pass before anyone listens. The two quiet frames after that matter as well: if
  // the label filled itself without a cause, the count after the resize would prove nothing.
  frames(3);
  int fills = 0;
  label.onPostFill.add([&](UIWidget&, int32_t, UIGeometry&) { ++fills; });
  frames(2);
  EXPECT_EQ(fills, 0);
  setResolution(2 * kWidth, 2 * kHeight, false);
  frames(3);
  EXPECT_GT(fills, 0);
}

TEST_F(Labels, SurviveOddSettings) {
  UILabel& label = addLabel("abc", {}, 200, 40, 15);
  // The format works at twice the label's size here, while the label itself goes on reporting 15.
  EXPECT_EQ(label.UpdatePlumeText().fontSize, 30);
  EXPECT_EQ(label.finalFontSize(), 15);
  label.setFontSize(300);
  EXPECT_EQ(label.fontSize(), 256);
  // Nothing is expected of the results, just that frames and lookups get through. The spacing is
  // the negated font size, so at 256 it takes 256 off the height of a line.
  for (const int size : {-5, 1, 256})
    for (const int side : {0, 2, 100000}) {
      label.setFontSize(size);
      label.SetDimensions(side, side);
      label.setSpacingY(-size);
      frames();
      label.GetCharacterIndexAtPosition(Vec2(5, -5), false);
    }
  // Without a font there are no lines to move between, so Up hands back the index it was given.
  label.setTrueTypeFont(nullptr);
  frames(2);
  EXPECT_FALSE(label.hasVertices());
  EXPECT_EQ(label.GetCharacterIndex(3, Key::Up), 3);
}

TEST_F(Labels, EffectsAreCopiesUnderTheText) {
  UILabel& label = addLabel("[80]a");
  label.setEffectDistance({3, 0.5f});
  // Pairs of effect style and quads for one letter: the letter itself and 1, 4, 8 or 24 copies.
  // Copies are written first and so lie underneath; the last vertex belongs to the white text. The
  // tag [80] means an alpha of 128 / 255, about 0.5, which the copies take over, though the first
  // one of style 4 has a quarter of it.
  for (const auto& [style, quads] : {std::pair(1, 2), {2, 5}, {3, 9}, {4, 25}}) {
    label.setEffectStyle(eEffect(style));
    frames(2);
    ASSERT_EQ(label.GetVertsNum(), 4 * quads);
    EXPECT_EQ(label.geometry.cols.back().r, 1);
    EXPECT_NEAR(label.geometry.cols.front().a, style == 4 ? 0.125f : 0.5f, 0.01f);
  }

  UILabelExt& title = addLabel<UILabelExt>("a");
  title.setLook(
      {.mEffectShadow = true, .mEffectShadowSize = {6, 0}, .mEffectShadowDensityX = 3, .mEffectShadowDensityY = 0});
  frames(2);
  std::vector<float> offsets;
  // Compares the same corner of each quad with that of the letter, which comes last. The shadow
  // stands at 1. Its size of 6 in 3 steps adds copies at -3, -1, 1 and 3 from there, which gives
  // -2, 0, 2 and 4.
  for (size_t i = 0; i < title.geometry.verts.size(); i += 4)
    offsets.push_back(title.geometry.verts[i + 3].x - title.geometry.verts.back().x);
  EXPECT_EQ(offsets, (std::vector<float>{1, -2, 0, 2, 4, 0}));
  // A density of 0 is raised to 1.
  EXPECT_EQ(title.look().mEffectShadowDensityY, 1);
  title.setLook({.mEffectOutline = true, .mEffectOutlineSize = {1, -1}, .mEffectOutlight = true});
  frames();
  // Nine quads for the outline, 24 for the outlight and one for the letter, with four vertices
  // each.
  EXPECT_EQ(title.GetVertsNum(), 4 * (9 + 24 + 1));
}

TEST_F(Labels, AnswerWhereCaretsAndLinksAre) {
  // Indices count the tags, too: the first two fill 0 to 15, g is 16, the line break 36, and the
  // second line starts at 37. Down on the last line goes to the end of the text, 42.
  UILabel& label = addLabel("[url=42][FF0000]go[-][/url] here and\nthere", {}, 300, 60);
  EXPECT_EQ(label.GetUrlAtPosition(Vec2(8, -10)), "42");
  EXPECT_EQ(label.GetUrlAtPosition(Vec2(50, -10)), std::nullopt);
  EXPECT_EQ(label.GetCharacterIndex(0, Key::Down), 37);
  EXPECT_EQ(label.GetCharacterIndex(39, Key::Home), 37);
  EXPECT_EQ(label.GetCharacterIndex(39, Key::Down), 42);

  fromJson(parseJson(R"({"mOverLinkEnable": true})"), label);
  frames(2);
  const std::string plain = label.text();
  // Hovering rewrites the label's text, with the highlight in place of the link's own colour tag.
  // A copy made meanwhile must therefore come out with the plain text, or it would keep the
  // highlight for good.
  UICamera::lastWorldPosition = label.transform().toWorld({8, -10, 0});
  label.OnHover(true);
  EXPECT_EQ(label.text(), "[url=42][FFD802]go[-][/url] here and\nthere");
  const SceneObject* copy = clone(label.object(), label.transform().parent());
  frames(2);
  EXPECT_EQ(copy->get<UILabel>()->text(), plain);
  label.OnHover(false);
  EXPECT_EQ(label.text(), plain);
  // A text set during the hover wins: leaving must not restore the one from before.
  label.OnHover(true);
  label.setText("news");
  label.OnHover(false);
  EXPECT_EQ(label.text(), "news");

  // From one link straight to the next.
  label.setText("[url=1]one[/url]\n[url=2]two[/url]");
  frames();
  // The mouse still points at the first line. It then moves to the second, at -30, without a new
  // hover event, so the frames have to notice. The first link must lose its highlight as the
  // second gets it.
  label.OnHover(true);
  UICamera::lastWorldPosition = label.transform().toWorld({8, -30, 0});
  frames(2);
  EXPECT_EQ(label.text(), "[url=1]one[/url]\n[url=2][FFD802]two[-][/url]");

  // At 10 a character eight fit into 80, and this text needs no space to break.
  EXPECT_EQ(addBlockLabel("", 80, 20).Wrap(u"你好世界你好世界你好", 40).text, u"你好世界你好世界\n你好");
}

TEST_F(Labels, StayReadableWhenTheirFontsTextureGrows) {
  Font& font = stage.keep(Font::fromBytes(readFile("demo/content/fonts/text.otf"), "text"));
  UILabel &early = addLabel("Steady", {20, 20}), &late = addLabel("", {20, 100}, 900, 600, 200);
  early.setTrueTypeFont(&font);
  late.setTrueTypeFont(&font);
  // Gives late a panel of its own, which is filled after the one that early is on.
  late.object().add<UIPanel>().setDepth(1);
  frames(2);
  // Both are taken before the big glyphs come, to compare with afterwards.
  const int lit = countIn(look(), early, kWhite), side = font.glyphTexture()->width();
  EXPECT_EQ(FontUsers::count(font.instanceId()), 2u);

  // Its glyphs are asked for when its panel fills it, after the other panel is done.
  late.setOverflowMethod(eOverflow::eClampContent);
  // Written as a stored field, not through setText. 52 letters at size 200 make the texture grow
  // when early already has coordinates for the old size. Its lit pixels stay the same only if it
  // is filled anew before the picture is drawn.
  fromJson(Json().set("mText", "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"), late);
  const Picture picture = look();
  ASSERT_GT(font.glyphTexture()->width(), side);
  EXPECT_EQ(countIn(picture, early, kWhite), lit);

  // A label leaves the font's users as soon as it is disabled, not just when it is destroyed.
  late.setEnabled(false);
  EXPECT_EQ(FontUsers::count(font.instanceId()), 1u);
}

TEST_F(Labels, FontsStandForEachOther) {
  UILabel& label = addBlockLabel("abc", 200, 40);
  UIFont &a = *label.bitmapFont(), &b = addBlockFont(*root), &c = addBlockFont(*root);
  // Makes c recognisable: found by way of a and b, its letters measure 30 + 10 + 10 = 50 instead
  // of 30.
  c.bmFont()->GetGlyph('a')->advance = 30;
  frames();
  b.setReplacement(&c);
  a.setReplacement(&b);
  EXPECT_EQ(label.printedSize().x, 50);
  c.setDynamicFont(&Font::builtIn());
  EXPECT_EQ(label.trueTypeFont(), &Font::builtIn());

  // a leads to b and b to c, so this would close a ring that could be followed without end. The
  // link from b to c gives way, and the way from c now ends at b.
  c.setReplacement(&a);  // no circle
  EXPECT_EQ(&c.last(), &b);
  EXPECT_FALSE(b.isValid()) << "who is replaced has no glyphs of his own";
  frames();
}

TEST_F(Labels, FontRecordsAreReadAndChecked) {
  // Writes a font record with depth more records nested in it. The symbols of a level come after
  // the records nested in it, hence the second loop. Sizes are 24 + i, so the outermost is known
  // by its 24.
  const auto record = [](int depth, int32_t glyphs) {
    KerrowStream out;
    for (int i = 0; i <= depth; ++i) {
      out.WriteRect({0, 0, 1, 1});
      for (const int32_t n : {24 + i, 0, 64, 64}) out.WriteInt(n);
      out.WriteString("glyphs");
      // The glyph 'a' has x 10, width 20 and offsetX 2. The 2 before 'b' counts the numbers of its
      // kerning, here one pair with -1.
      for (const int32_t n : {glyphs, int32_t('a'), 10, 0, 20, 9, 2, 0, 11, 0, 2, int32_t('b'), -1, -1})
        out.WriteInt(n);
      out.WriteBool(i < depth);
    }
    for (int i = 0; i <= depth; ++i) {
      out.WriteInt(1), out.WriteString(":)"), out.WriteString("smile");
      for (const int32_t n : {16, -1, 0}) out.WriteInt(n);
    }
    return KerrowStream(out.PopBuffer());
  };
  UIFont& font = root->add<UIFont>();
  // deep nests 5000 records, enough to strain the stack if read by recursion, and is refused with
  // false. huge announces 2^30 glyphs that the stream doesn't hold, which ends in an exception.
  KerrowStream good = record(1, 1), deep = record(5000, 1), huge = record(0, 1 << 30);
  ASSERT_TRUE(font.UnSerializable(good));
  EXPECT_EQ(good.GetRest(), 0u);
  EXPECT_EQ(font.defaultSize(), 24);
  EXPECT_TRUE(font.UsesSprite("smile"));
  BMGlyph& glyph = *font.bmFont()->GetGlyph('a');
  EXPECT_EQ(glyph.GetKerning('b'), -1);
  // The left side moves in by 5, and x and offsetX both follow: 10 to 15 and 2 to 7. The right
  // edge, 10 + 20 = 30, is cut to 28, which leaves a width of 13.
  glyph.Trim(15, 0, 28, 99);
  EXPECT_EQ(std::tie(glyph.x, glyph.width, glyph.offsetX), std::tuple(15, 13, 7));
  EXPECT_FALSE(font.UnSerializable(deep));
  EXPECT_THROW(font.UnSerializable(huge), std::exception);
}

TEST_F(Labels, TextListsKeepTheColoursOfLabelAndTags) {
  UILabel& label = addLabel("", {}, 90, 200, 30);
  label.setName("coloured log");
  label.setColor(UIStage::kGreen);
  UITextList& list = label.object().add<UITextList>();
  frames();
  list.Add("[FF0000][0000FF]");  // left open
  // Two words are green and two red, so the counts must agree within a quarter. They wouldn't if
  // the open tags above leaked into this paragraph, or if the red were lost where a line breaks.
  list.Add("HHH [FF0000]HHH HHH[-] HHH");
  const Picture picture = look();
  const int green = countIn(picture, label, {0, 255, 0, 255});
  EXPECT_GT(green, 100);
  EXPECT_NEAR(countIn(picture, label, {255, 0, 0, 255}), green, green / 4);
  // Lists share their lines by the name of their label, so none are left behind for another list.
  list.Clear();
}

TEST_F(Labels, LendScriptsTheirFormatToMeasureWith) {
  if (!findClass("PlumeText")) registerPlumeText();
  const auto plume = [](const char* member, const ValueList& arguments = {}) {
    return accessStatic("PlumeText", member, arguments);
  };
  UILabel& label = addBlockLabel("label", 100, 60);
  // Loads the label's format into the static members that the calls below measure with.
  access(Ref<Object>(&label), "UpdatePlumeText");
  const std::string text = "two [b]words[/b] more";
  const Vec2 size = CalculatePrintedSize(label.UpdatePlumeText(), u"two [b]words[/b] more");
  EXPECT_EQ(plume("CalculatePrintedSize", {text}), Value(size));
  EXPECT_EQ(plume("WrapText", {text, "", false}).text(), "True");
  const std::string narrow = plume("outString").text();
  EXPECT_GT(std::ranges::count(narrow, '\n'), 0);
  // At 100 wide the 14 visible characters had to break. In 1000 they stay on one line, so the text
  // comes back unchanged.
  plume("regionWidth", {1000});
  plume("WrapText", {text, "", false});
  EXPECT_EQ(plume("outString").text(), text);

  EXPECT_EQ(plume("FindPreChar", {"ab", -1}), Value(0));
  EXPECT_EQ(plume("StripSymbols", {Value()}), Value());

  // Tag by tag: only the style begins anew.
  plume("ParseSymbol", {"[80][sub][b]", 0});
  plume("ParseSymbol", {"[80][sub][b]", 4});
  EXPECT_EQ(plume("ParseSymbol", {"[80][sub][b]", 9}).text(), "True");
  // The tags start at 0, 4 and 9, one for each call. What the earlier calls set still stands: psub
  // from the second and mAlpha, 128 / 255, from the first. pindex is 12, behind the last tag.
  EXPECT_EQ(plume("psub").text() + plume("pbold").text() + plume("pindex").text(), "1True12");
  EXPECT_EQ(plume("mAlpha"), Value(128.f / 255));
  // The search starts at index 1: the link at 2 is found, but one that starts at 0 is missed and
  // the answer is False.
  EXPECT_EQ(plume("ReplaceLink", {"你 http://a.b/c d", 1, "http://"}).text(), "True");
  EXPECT_EQ(plume("s_replaceStr").text(), "你 [url=http://a.b/c][u]a.b[/u][/url] d");
  EXPECT_EQ(plume("ReplaceLink", {"http://a.b/c", 1, "http://"}).text(), "False");

  // Wild settings, and a font that has gone.
  for (const char* setting : {"fontScale", "defalutfontScale", "pixelDensity", "spacingX", "spacingY"})
    for (const float wild : {-1e30f, 0.f, std::numeric_limits<float>::quiet_NaN()}) {
      // The settings are static and nothing sets them back, so later rounds run with several wild
      // values at once.
      plume(setting, {wild});
      plume("WrapText", {text, "", false});
      plume("CalculateOffsetToFitUrl", {text});
    }
  destroyNow(&label.object());
  EXPECT_NO_THROW(plume("CalculatePrintedSize", {text}));
}

TEST_F(Labels, HiddenOnesFollowTheirFontToo) {
  UILabel& label = addBlockLabel("abc", 200, 40);
  const float width = label.printedSize().x;
  label.object().setActive(false);
  label.bitmapFont()->bmFont()->GetGlyph('a')->advance += 10;
  // No frame runs between this and the question, so the label has to notice the font's change when
  // it is asked for its size.
  label.bitmapFont()->MarkAsChanged();
  EXPECT_GT(label.printedSize().x, width);
}

TEST_F(Labels, TextListsShowTheLinesThatFit) {
  // Each label holds three lines of ten characters. Both have the same name, through which the two
  // lists share their lines.
  const auto addList = [&]() -> UITextList& {
    UILabel& label = addBlockLabel("", 100, 60);
    label.setName("log");
    label.setSymbolStyle(eSymbolStyle::eNone);
    return label.object().add<UITextList>();
  };
  UITextList &list = addList(), &twin = addList();
  list.style = eUITextListStyle::eChat;
  list.paragraphHistory = 4;
  frames();
  // Five paragraphs for a history of 4, so the first drops out. "three and more" wraps, which
  // leaves five lines, of which the last three show.
  for (const char* text : {"dropped", "one", "two", "three and more", "four"}) list.Add(text);
  EXPECT_EQ(list.textLabel->text(), "three and\nmore\nfour");
  // 20 is the height of a line, so this drag goes back by one.
  list.OnDrag({0, -20});
  EXPECT_EQ(list.textLabel->text(), "two\nthree and\nmore");
  list.Add("five");
  EXPECT_EQ(list.textLabel->text(), "two\nthree and\nmore") << "who reads back isn't pushed on";
  frames();
  EXPECT_EQ(twin.textLabel->text(), "two\nthree and\nmore");
  // 1 is the end of the range. From there the list follows new paragraphs again.
  list.setScrollValue(1);
  list.Add("six");
  EXPECT_EQ(list.textLabel->text(), "four\nfive\nsix");
  list.textLabel->setUseFloatSpacing(true);
  list.textLabel->setFloatSpacingX(std::numeric_limits<float>::quiet_NaN());  // from a script's division
  list.Add("seven");
  // Clearing one list empties the other as well once frames have passed.
  twin.Clear();
  frames();
  EXPECT_EQ(list.textLabel->text(), "");
}
