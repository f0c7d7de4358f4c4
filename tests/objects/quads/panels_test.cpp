/*
 * Draws what FloatStringEffectManager shows, panels with their elements and flying numbers, and
 * checks it by pixels, by values and by lists of quads. The Panels fixture gives the manager a
 * sheet of five sprites; its draw() first calls PrepareRender, which hands the quads to the
 * renderers, and then takes a picture. The two random tests compare long histories with short
 * ones: numbers against effects played alone, and plates against twins made at the end.
 * FreshPanels keeps the record from which a twin is told what its plate was told last.
 */
#include "components/animation/AnimationClipData.h"
#include "core/GF.h"
#include "objects/FloatStringEffectManager.h"
#include "objects/floating/Image3DText.h"
#include "platform/app/screen.h"
#include "platform/gfx/device/screen.h"
#include "tests/objects/object_world.h"
#include "tests/objects/quads/drawn_quads.h"
#include "tests/picture_test.h"
#include "tests/rounds.h"
#include "ui/sprites/UISpriteData.h"

namespace client {
namespace {

using enum eCombineType;

// The using-declarations make these members public here, so that a fixture which derives from
// ObjectWorld and not from PictureTest can call them.
struct Pictures : PictureTest {
  using PictureTest::drawFrame, PictureTest::expectPixels, PictureTest::pixel;
};

class Panels : public ObjectWorld {
 protected:
  static constexpr Color32 kRed{255, 0, 0, 0}, kGreen{0, 255, 0, 0}, kBlue{0, 0, 255, 0}, kWhite{255, 255, 255, 0},
      kBlack{0, 0, 0, 0};
  // The quarters of one picture. The frame's upper border is red, its lower one green, its middle blue.
  enum Key { kFrame = 1, kWhiteBox, kRedBox, kGreenBox, kLargeBox };

  Panels() {
    setResolution(256, 256, false);
    Texture2D* sheet = paint("sheet", [](Vec2 p) -> Color {
      // p.y counts upwards while the sprites' rectangles count from the top, so the frame, whose
      // rectangle begins at (0, 0), lies above 0.5. Its border of 2 in 16 is 0.125: red above
      // 0.875, green below 0.625, blue between.
      if (p.y < 0.5f) return p.x < 0.5f ? Color{1, 0, 0, 1} : Color{0, 1, 0, 1};
      if (p.x > 0.5f) return Color::white();
      return p.y > 0.875f ? Color{1, 0, 0, 1} : p.y < 0.625f ? Color{0, 1, 0, 1} : Color{0, 0, 1, 1};
    });
    sheet->setFilterMode(FilterMode::Point);
    material->setMainTexture(sheet);
    for (int i = 0; i < 5; ++i) {
      UISpriteData sprite;
      // i / 2 is the row: 1 gives (8, 0), the white box, and 2 gives (0, 8), the red one. The
      // fifth is 12 by 12 and so differs in size.
      i < 4 ? sprite.SetRect(i % 2 * 8, i / 2 * 8, 8, 8) : sprite.SetRect(0, 0, 12, 12);
      sprite.SetBorder(2, 2, 2, 2);
      sprites[i].SetInfo(kFrame + i, sprite, 16, 16);
    }
    addAtlas();
    render.GetMainCamera()->background = Color::black();
  }
  void addAtlas() {
    for (const eCombineType type : {eCT_ImageTrans, eCT_ImageUnTrans})
      floating.SetUIAtlas(sprites, material.get(), type);
  }

  // One in the middle of the screen, or behind the camera.
  std::shared_ptr<Image3DPanel> panelAt(float distance) {
    const Transform& eye = render.GetMainCamera()->transform();
    const auto panel = floating.CreateImage3DPanel();
    // Without a target the last argument is the place in the world, not an offset from a bone.
    panel->SetTarget(nullptr, eBoneName::eMax_Bone, eye.position() + eye.forward() * distance);
    return panel;
  }
  // Changes to panels reach the renderers in PrepareRender; drawFrame alone shows what the last
  // such turn left.
  Picture draw() {
    floating.PrepareRender();
    return Pictures::drawFrame();
  }

  FloatStringEffectManager floating;
  const Ref<Material> material = create<Material>(&Shader::error());
  std::vector<AtlasInfo> sprites = std::vector<AtlasInfo>(5);
};

TEST_F(Panels, ShowTheirElementsAlsoAfterTheGlyphsHaveMoved) {
  const auto panel = panelAt(9);
  const auto frame = floating.CreateImage3D9GridsSprite(eCT_ImageUnTrans);
  frame->setSpriteIndex(kFrame);
  frame->setWidth(100);
  frame->setHeight(60);
  // 4 is no more than the two borders of 2 together, so the width stays 100: the frame runs from x
  // 78 to 178, with its border at 176 and nothing at 179.
  frame->setWidth(4);
  frame->SetLocalPosition(-50, 0);
  panel->AddSprite(frame);
  const auto bar = floating.CreateImage3DProgress(eCT_ImageTrans);
  bar->setSpriteIndex(kWhiteBox);
  bar->setStrPreSprite(kRedBox);
  // Half of a bar that begins at x 128 and is 8 wide ends at 132: red at 130, white at 134.
  bar->SetValue(0.5f);
  bar->SetLocalPosition(0, -20);
  panel->AddProgress(bar);
  const auto mark = floating.CreateImage3DSprite(eCT_ImageTrans);
  mark->setSpriteIndex(kGreenBox);
  // No sprite has the key 99, and the mark keeps the green box.
  mark->setSpriteIndex(99);
  mark->SetLocalPosition(60, 0);
  panel->AddSprite(mark);
  const auto name = floating.CreateImage3DText();
  name->SetText("🏽Fox 狐狸 with a long name", 32);  // the skin of no emoji takes no room
  name->TextColor = Color::white();
  name->SetEffectStyle(eEffect::eOutline, {2, 2}, {1, 0, 0, 1});
  name->SetLocalPosition(-45, 15);
  panel->AddText(name);
  Font& font = Font::builtIn();
  // The font comes after the text was set and added, so the text has to catch up with it.
  floating.SetFont(&font);

  const Picture first = draw();
  Pictures::expectPixels(first, {{"the frame's upper border", 80, 187, kRed},
                                 {"its lower border", 176, 128, kGreen},
                                 {"its middle", 170, 135, kBlue},
                                 {"beside it", 179, 135, kBlack},
                                 {"what is left of the bar", 130, 112, kRed},
                                 {"what is lost", 134, 112, kWhite},
                                 {"the mark", 190, 125, kGreen},
                                 {"the stem of the F", 87, 146, kWhite},
                                 {"its outline", 85, 141, kRed}});

  // Others fill the texture between the panels' turn and the drawing.
  int rebuilds = 0;
  // Kept in a variable because the same delegate has to be removed again; it refers to rebuilds,
  // which ends with this test.
  const Delegate<void(Font&)> count = [&](Font&) { ++rebuilds; };
  Font::textureRebuilt().add(count);
  // Large glyphs are asked for one at a time until the texture is first rebuilt. Without a rebuild
  // the comparison below would prove nothing, hence the ASSERT.
  for (char16_t c = u'一'; c < u'龥' && rebuilds == 0; ++c) font.requestCharacters({&c, 1}, 120);
  Font::textureRebuilt().remove(count);
  ASSERT_GT(rebuilds, 0);
  // PrepareRender is not called in between, so the text has to follow its moved glyphs by itself.
  EXPECT_TRUE(Pictures::drawFrame().pixels == first.pixels);

  panel->Destroy();
  EXPECT_EQ(floating.Get3DUICount(), 0);
  Pictures::expectPixels(draw(), {{"no frame", 170, 135, kBlack}, {"no text", 87, 146, kBlack}});
}

TEST_F(Panels, FollowABoneAndAreNotSeenBehindTheCamera) {
  const auto marked = [&](Image3DPanel& panel) {
    const auto mark = floating.CreateImage3DSprite(eCT_ImageTrans);
    mark->setSpriteIndex(kGreenBox);
    panel.AddSprite(mark);
  };
  marked(*panelAt(-9));
  Pictures::expectPixels(draw(), {{"behind the camera", 130, 128, kBlack}});

  const uint32_t handle = addDisplay();
  const auto panel = floating.CreateImage3DPanel();
  marked(*panel);
  panel->SetTarget(&display(handle), eBoneName::eHead, {});  // while the model still loads
  objects.picking().SetMVPObject(handle);
  runUntilDisplaysAreThere();
  run(2);
  // The camera has to stay where it is, so that moving the figure moves his head across the
  // screen.
  objects.picking().SetCameraFollow(false);
  display(handle).node()->transform().setPosition({1, 0, 0});
  const Vec2 head = *ProjectToScreen(Image3DPlace(&display(handle), eBoneName::eHead));
  Pictures::expectPixels(draw(), {{"at the head", int(head.x) + 2, int(head.y), kGreen}});
  objects.DeleteDisplayObject(handle);
  run(2);
  // Its model may be another figure's by now.
  const uint32_t next = addDisplay();
  runUntilDisplaysAreThere();
  // The new figure goes to the other side: a panel still tied to a model that he took over would
  // go along and leave the place of the head.
  display(next).node()->transform().setPosition({-1, 0, 0});
  Pictures::expectPixels(draw(), {{"still there", int(head.x) + 2, int(head.y), kGreen}});
}

TEST_F(Panels, BarsGlideFromWhatIsSeenAndFlipBooksEndOrLoop) {
  Image3DProgress bar(eCT_ImageTrans);
  // A new bar shows 1. It glides to 0.5 in 2 seconds, and 60 frames are one second, half of the
  // way: 0.75.
  bar.SetValue(0.5f, true, 2);
  run(60);
  EXPECT_NEAR(bar.ShownValue(), 0.75f, 0.01f);
  // 7 is cut to 1. The glide starts from the 0.75 that is shown, so half of its one second gives
  // 0.75 + 0.125 = 0.875.
  bar.SetValue(7, true, 1);
  run(30);
  EXPECT_NEAR(bar.ShownValue(), 0.875f, 0.01f);
  run(40);
  EXPECT_EQ(bar.ShownValue(), 1);

  for (const bool loops : {false, true}) {
    Image3DFrameEffect book(eCT_ImageTrans);
    book.MLoop = loops;
    book.setClipData(std::vector<int32_t>{kWhiteBox, kRedBox, kGreenBox, kFrame});
    book.Play();
    book.Update(0.07f);
    EXPECT_EQ(book.FrameIndex(), 2);
    // Far longer than the four pictures together: with or without a loop the index is 0 again, and
    // only MLoop decides whether the book is finished.
    book.Update(3);  // a hitch wraps once
    EXPECT_EQ(book.FrameIndex(), 0);
    EXPECT_EQ(book.IsFinished(), !loops);
  }
}

// However many numbers have begun and ended: each that still flies is drawn as if it were the only one.
TEST_F(Panels, FreshNumbersFlyAlike) {
  using Clip = std::shared_ptr<AnimationClipData>;
  std::vector<Clip> clips;
  for (const auto& [property, seconds] :
       {std::pair("m_LocalPosition.y", 0.2f), {"m_LocalScale.x", 0.5f}, {"material._Color.a", 9.f}}) {
    clips.push_back(std::make_shared<AnimationClipData>());
    clips.back()->_curves = {{._propertyName = property, ._keyFrame = {{0, 0}, {seconds, 1}}}};
  }
  struct Number {
    Clip clip;
    std::vector<int32_t> keys;
    Vec3 place;
    double begin = -1;
  };
  render.GetMainCamera()->transform().setEuler({});
  forRounds(50, [&](Round& round) {
    floating.UnInitSingleton();
    floating.SetUIAtlas({}, material.get(), eCT_ImageTrans);
    std::vector<Number> numbers;
    // A number's clock starts with the first PrepareRender after Play, not with Play itself, so
    // one that has no begin yet gets the time of this frame.
    const auto frames = [&](int count) {
      run(count);
      floating.PrepareRender();
      for (Number& one : numbers)
        if (one.begin < 0) one.begin = GF::FrameBegin();
    };
    for (int32_t left = round.below(40); left > 0; --left)
      round.step({{"a hit",
                   [&] {
                     const Number& hit = numbers.emplace_back(
                         round.oneOf(clips), std::vector(size_t(round.below(3)), int32_t(kFrame + round.below(5))),
                         render.GetMainCamera()->transform().position() + Vec3(round.below(3), 0, 9));
                     floating.Play(hit.keys, hit.clip, hit.place);
                   }},
                  {"a frame", [&] { frames(1); }},
                  {"some frames", [&] { frames(1 + round.below(20)); }}});
    // One more frame gives a begin to the numbers hit in the last step, which would otherwise be
    // replayed from -1.
    frames(1);
    const std::vector<std::string> drawn = drawnQuads("ScreenCombineTrans");

    // The manager's quads have to go before those drawn alone come, since drawnQuads finds both by
    // the same beginning of the name.
    floating.UnInitSingleton();
    Image3DBatches alone;
    alone.trans.SetMaterial(material.get());
    for (const Number& number : numbers) {
      Image3DFloatStringEffect one;
      one.Play(number.clip, number.place);
      for (const int32_t key : number.keys) one.AddImage(sprites[size_t(key - kFrame)]);
      // Two updates stand for any number of frames: the first sets the start, the second jumps to
      // now. No frame has run since drawn was taken, so FrameBegin is still the same.
      one.Update(number.begin);
      one.Update(GF::FrameBegin());
      if (!one.IsFinished()) one.CollectAllData(alone);
    }
    alone.trans.Update();
    EXPECT_EQ(drawn, drawnQuads("ScreenCombineTrans"));
  });
}

// Whatever was done to plates over heads, also before their atlas, their font or the figure is there: each is drawn
// like a new one that was told only the last of each.
class FreshPanels : public Panels {
 protected:
  struct Plate {
    std::shared_ptr<Image3DPanel> panel;
    std::shared_ptr<Image3D9GridSprite> frame;
    std::shared_ptr<Image3DProgress> bar;
    std::shared_ptr<Image3DSprite> mark;
    std::shared_ptr<Image3DFrameEffect> book;
    std::shared_ptr<Image3DText> name;
  };
  using Change = std::function<void(const Plate&)>;
  // A plate with the last change of each subject. note removes the earlier entry and appends the
  // new one, so a replay runs in the order of the latest tellings.
  struct Told {
    Plate plate;
    std::vector<std::pair<std::string, Change>> last = {};
    int32_t figure = -1;
    eBoneName bone = eBoneName::eMax_Bone;
    Vec3 offset{};
    void note(const std::string& about, const Change& change) {
      std::erase_if(last, [&](const auto& one) { return one.first == about; });
      last.emplace_back(about, change);
    }
  };

  // Plates and twins are put together in the same order, because expectPairs compares their quads
  // by their place in the list.
  Plate make() {
    const Plate made{floating.CreateImage3DPanel(),
                     floating.CreateImage3D9GridsSprite(eCT_ImageUnTrans),
                     floating.CreateImage3DProgress(eCT_ImageTrans),
                     floating.CreateImage3DSprite(eCT_ImageTrans),
                     floating.CreateImage3DFrameEffect(eCT_ImageTrans),
                     floating.CreateImage3DText()};
    made.panel->AddSprite(made.frame);
    made.panel->AddProgress(made.bar);
    made.panel->AddSprite(made.mark);
    made.panel->AddEffect(made.book);
    made.panel->AddText(made.name);
    return made;
  }
  void frames(int count) {
    while (count-- > 0) run(), floating.PrepareRender();
  }
  // The new ones come after the others, in the same order, and lie exactly on them.
  static void expectPairs(const char* when) {
    for (const char* batch : {"ScreenCombineTrans", "ScreenCombineUnTrans", "UICombineWord"}) {
      const std::vector<std::string> quads = drawnQuads(batch);
      const auto half = quads.begin() + std::ssize(quads) / 2;
      EXPECT_EQ(std::vector(quads.begin(), half), std::vector(half, quads.end())) << batch << " " << when;
    }
  }

  std::vector<uint32_t> figures;

  // What it is about, and the change.
  std::pair<const char*, Change> anyChange(Round& round, Told& told) {
    const auto key = int32_t(kFrame + round.below(5)), other = int32_t(kFrame + round.below(5));
    const auto v = float(round.below(9));
    const bool on = round.maybe();
    const eBoneName bone = on ? eBoneName::eHead : eBoneName::eMax_Bone;
    const Vec3 offset(0, v / 9, 0);
    const int32_t figure = round.below(3) - 1;
    const uint32_t handle = figure < 0 ? 0 : figures[size_t(figure)];
    // The changes capture copies, because Told keeps them and replays them on a twin after this
    // call has ended. The target's handle is looked up only when the change is applied.
    const std::vector<std::pair<const char*, Change>> changes{
        // Of one size: it keeps that of a larger sprite before.
        {"frame", [=](auto& one) { one.frame->setSpriteIndex(std::min(key, int32_t(kFrame + 3))); }},
        {"width", [=](auto& one) { one.frame->setWidth(int32_t(12 + v)); }},
        {"height", [=](auto& one) { one.frame->setHeight(int32_t(12 + v)); }},
        {"back", [=](auto& one) { one.bar->setSpriteIndex(key); }},
        {"front", [=](auto& one) { one.bar->setStrPreSprite(key); }},
        {"value", [=](auto& one) { one.bar->SetValue(v / 8, on, 0.3f); }},
        {"bar's place", [=](auto& one) { one.bar->SetLocalPosition(v, 9); }},
        {"mark", [=](auto& one) { one.mark->setSpriteIndex(key); }},
        {"book", [=](auto& one) { one.book->setClipData(std::vector{key, other}); }},
        {"play", [=](auto& one) { one.book->Play(); }},
        {"name", [=](auto& one) { one.name->SetText(on ? "Fox" : "狐狸", int32_t(12 + v)); }},
        {"colour", [=](auto& one) { one.name->TextColor = {v / 8, 0, 0, 1}; }},
        {"outline",
         [=](auto& one) { one.name->SetEffectStyle(on ? eEffect::eOutline : eEffect::eNone, {v, 1}, Color::white()); }},
        {"target", [=, this](auto& one) { one.panel->SetTarget(objects.GetDisplayObject(handle), bone, offset); }},
    };
    const auto& chosen = round.oneOf(changes);
    if (std::string_view(chosen.first) == "target") told.figure = figure, told.bone = bone, told.offset = offset;
    return chosen;
  }
};

TEST_F(FreshPanels, AreDrawnLikeNewOnesWithTheLastOfEach) {
  const auto clip = std::make_shared<AnimationClipData>();
  clip->_curves = {{._propertyName = "m_LocalPosition.y", ._keyFrame = {{0, 0}, {0.2f, 0.1f}}}};
  render.GetMainCamera()->transform().setPosition({0, 1, -9});
  render.GetMainCamera()->transform().setEuler({});
  constexpr int32_t kWolf = 8;
  DisplayConfigCsv& rows = *tables.GetOrCreateCsv<DisplayConfigCsv>(eAllCSV::eDisplay);
  // A copy, so that the hero's own row stays as it is; the second model differs in id and size.
  const auto wolf = std::make_shared<DISPLAYCONFIG>(*rows.GetDisplayCSV(kHero));
  wolf->_uID = kWolf;
  wolf->_fSize = 2;
  rows.AddDisplayCSV(wolf);
  forRounds(30, [&](Round& round) {
    setResolution(256, 256, false);
    floating.UnInitSingleton();
    // The fixture's constructor has added the atlas already, and so may an earlier round; each
    // round has to begin without it.
    Atlas::GetInst() = {};
    figures = {addDisplay({0, 0}), addDisplay({1, 0})};
    bool hasAtlas = false;
    std::vector<Told> plates;
    const auto tell = [&](Told& told) {
      const auto [about, change] = anyChange(round, told);
      round.note(about);
      change(told.plate);
      told.note(about, change);
      return change;
    };
    for (int32_t left = 2 + round.below(30); left > 0; --left) {
      if (!plates.empty() && round.below(3) != 0) {
        tell(plates[size_t(round.below(int32_t(plates.size())))]);
        continue;
      }
      const auto which = size_t(round.below(2));
      round.step({
          {"a new one", [&] { plates.push_back({make()}); }},
          {"one ends",
           [&] {
             if (plates.empty()) return;
             plates.front().plate.panel->Destroy();
             plates.erase(plates.begin());
           }},
          {"the atlas",
           [&] {
             if (!std::exchange(hasAtlas, true)) addAtlas();
           }},
          {"the font", [&] { floating.SetFont(&Font::builtIn()); }},
          {"a frame", [&] { frames(1); }},
          {"some frames", [&] { frames(12); }},
          {"a hitch", [&] { run(40), floating.PrepareRender(); }},
          {"a hit",
           [&] {
             const DisplayObjectVx& him = display(figures[which]);
             const Vec3 head = Image3DPlace(&him, eBoneName::eHead);
             EXPECT_LT(glm::distance(head, him.motion().GetMapPos()), 8);
             floating.Play(std::vector<int32_t>{kRedBox, kGreenBox}, clip, head);
           }},
          {"he moves", [&] { display(figures[which]).SetPos(float(round.below(3) * 10), 1); }},
          {"he grows", [&] { display(figures[which]).motion().SetSize(float(1 + round.below(2))); }},
          {"another model", [&] { display(figures[which]).ChangeDisplayID(round.maybe() ? kHero : kWolf); }},
          {"another screen", [&] { setResolution(round.maybe() ? 256 : 400, 256, false); }},
          {"he goes",
           [&] {
             // This frame brings the plates to where he is now, since his place is read next and
             // they stay there once he is gone.
             frames(1);
             const DisplayObjectVx& gone = display(figures[which]);
             if (!gone.IsInited()) return;
             for (Told& told : plates) {
               if (told.figure != int32_t(which)) continue;
               const Vec3 last = Image3DPlace(&gone, told.bone) + told.offset;
               // For the twin the lost figure becomes a fixed place, the bone's last one plus the
               // offset. The earlier change would look up the handle of a figure that has been
               // deleted.
               told.note("target", [=](auto& one) { one.panel->SetTarget(nullptr, eBoneName::eMax_Bone, last); });
               told.figure = -1;
             }
             objects.DeleteDisplayObject(figures[which]);
             figures[which] = addDisplay({20, 0});
           }},
      });
    }
    if (!hasAtlas) addAtlas();
    floating.SetFont(&Font::builtIn());
    runUntilDisplaysAreThere();

    std::vector<Plate> twins;
    // The twins are made only when atlas, font and figures are there, and in the order of their
    // plates, so that they fill the second half of each batch.
    for (const Told& told : plates) {
      twins.push_back(make());
      for (const auto& [about, change] : told.last) change(twins.back());
    }
    const auto endBooks = [&] {
      // A looping book shows a picture that depends on when it began; without the loop it comes to
      // its end.
      for (size_t i = 0; i < plates.size(); ++i) plates[i].plate.book->MLoop = twins[i].book->MLoop = false;
    };
    endBooks();
    // 60 frames are one second, enough for bars that glide for 0.3 seconds, hits of 0.2 and books
    // of two pictures to end, whenever they began.
    frames(60);
    expectPairs("as they are");
    for (int32_t left = plates.empty() ? 0 : round.below(6); left > 0; --left) {
      const auto which = size_t(round.below(int32_t(plates.size())));
      // Plate and twin are told the same at the same moment, so even a glide that has just begun
      // has to look alike after one frame.
      tell(plates[which])(twins[which]);
      frames(1);
      expectPairs("in the next picture");
    }
    for (const uint32_t figure : figures) objects.DeleteDisplayObject(figure);
    run(2);
  });
}

}  // namespace
}  // namespace client
