// What displays look like.
#include "core/config/DataConfig.h"
#include "core/config/EngineQualitySet.h"
#include "objects/UIObjectFactory.h"
#include "objects/engine/DynamicObject.h"
#include "objects/features/ViewFeature.h"
#include "objects/features/WarpFeature.h"
#include "objects/quads/CombinePlaneObjectListBase.h"
#include "tests/objects/displays/display_world.h"

namespace client {
namespace {

// Photographs displays and compares single pixels, so that a tint, fade, outline, silhouette or
// shadow is judged by what reaches the screen; a few tests read materials or features instead. The
// fixture sets up one orthographic camera, and its helpers turn points of the world into pixels
// through that camera. A test places displays, changes their look, lets frames run and then probes
// the points where the change should show. Many undo the change or remove the display and look
// again, because a look left on a model would show on the next figure that gets it.
class Looks : public DisplayWorld {
 protected:
  // What an untouched kPlain shows, and the camera's background in bytes: 0.2 * 255 is 51 and 0.3
  // * 255 is 76.5, rounded to 77. The blended colours expected further down are worked out from
  // these two.
  static constexpr Color32 kOrange{255, 102, 0}, kSky{51, 51, 77};

  Looks() {
    setResolution(480, 240, false);
    camera = &addCamera();
    camera->depth = 100;  // over the game's own
    camera->orthographicSize = 2;
    camera->background = {0.2f, 0.2f, 0.3f, 1};
    camera->transform().setPosition({0, 1.2f, -10});
  }

  // A frame is run before drawing, so changes made just before the call are in the picture. It
  // also means that each call moves time on, which matters for things that run or fade.
  Picture picture() {
    run();
    return Pictures::drawFrame();
  }
  // Projects with the camera as it stands now. A pixel made before the camera is moved or resized
  // no longer belongs to its point, so set the camera first. The fraction of a pixel is cut off.
  Pixel at(const char* what, Vec3 point, Color32 color) const {
    const Vec3 onScreen = camera->worldToScreen(point);
    return {what, int(onScreen.x), int(onScreen.y), color};
  }
  Color32 colorAt(const Picture& picture, Vec3 point) const {
    const Pixel place = at("", point, {});
    return Pictures::pixel(picture, place.x, place.y);
  }

  Ref<Camera> camera;
};

// Three looks side by side with an untouched neighbour. The grey one is told before its model has
// come and the others after, so both ways of applying a look are covered.
TEST_F(Looks, GreyOutlinedAndTinted) {
  DisplayObjectVx& grey = request(kPlain, {-3, 0});
  grey.look().SetGray(true);  // before its model is there
  DisplayObjectVx &outlined = make(kPlain, {-1, 0}), &tinted = make(kPlain, {1, 0});
  make(kPlain, {3, 0});
  outlined.SetCastOutline(true, {0, 1, 0, 1}, {0, 1, 0, 1}, 8);
  tinted.look().SetColor(0x0080FF);

  const Picture all = picture();
  // The tint takes the place of the orange instead of multiplying it: 0x0080FF times orange would
  // give about {0, 51, 0}, not {0, 128, 255}. The outline is probed 0.43 to the left of the
  // figure's middle, where an unoutlined one shows sky.
  Pictures::expectPixels(
      all, {at("untouched", {3, 1, 0}, kOrange), at("tinted", {1, 1, 0}, {0, 128, 255}),
            at("within the outline", {-1, 1, 0}, kOrange), at("the outline", {-1.43f, 1, 0}, {0, 255, 0})});
  const Color32 dull = colorAt(all, {-3, 1, 0});
  EXPECT_TRUE(dull.r == dull.g && dull.g == dull.b && dull.r > 80);

  // Those who get these models find them as they were.
  outlined.look().SetXRayView(true);
  // Handed back while still grey, outlined with a silhouette, and tinted. The new ones stand in
  // the same places, so the same probes tell whether anything stayed on the models.
  for (DisplayObjectVx* display : {&grey, &outlined, &tinted}) remove(*display);
  for (const float x : {-3, -1, 1}) make(kPlain, {x, 0});
  std::vector<Pixel> plain;
  for (const float x : {-3, -1, 1}) {
    plain.push_back(at("a revived one", {x, 1, 0}, kOrange));
    plain.push_back(at("beside it", {x - 0.43f, 1, 0}, kSky));
  }
  Pictures::expectPixels(picture(), plain);
}

TEST_F(Looks, XRayShowsThroughAWall) {
  box("wall", {0, 0.5f, -2}, {6, 1.4f, 0.2f}, {0.4f, 0.4f, 0.4f, 1});
  DisplayObjectVx& hero = request(kPlain, {-1, 0});
  hero.look().SetXRayView(true);
  make(kPlain, {1, 0});

  const Picture seen = picture();
  Pictures::expectPixels(seen,
                         {at("above the wall", {-1, 1.5f, 0}, kOrange), at("hidden", {1, 0.8f, 0}, {102, 102, 102})});
  // The wall's own blue is 102, so more than 130 can only come from the silhouette.
  EXPECT_GT(colorAt(seen, {-1.3f, 0.8f, 0}).b, 130);
  // The silhouette is one flat colour: its middle must equal the point near its edge that was just
  // measured.
  Pictures::expectPixels(seen, {at("as even in the middle", {-1, 0.8f, 0}, colorAt(seen, {-1.3f, 0.8f, 0}))});
  hero.look().SetXRayView(false);
  Pictures::expectPixels(picture(), {at("hidden again", {-1.3f, 0.8f, 0}, {102, 102, 102})});
}

// This wall ends at 0.9, lower than in the test before. The outline is probed above it at 1 and
// the silhouette behind it at 0.8, so that both can be read from one picture.
TEST_F(Looks, OutlineAndXRayComeAndGoInAnyOrder) {
  box("wall", {0, 0.5f, -2}, {6, 0.8f, 0.2f}, {0.4f, 0.4f, 0.4f, 1});
  DisplayObjectVx& hero = make(kPlain, {-1, 0});
  bool outline = false, xRay = false;
  // Each letter flips one of the two effects. The order reaches all four combinations and leaves
  // the state with both on by either effect first; six flips of each end with both off.
  for (const char step : std::string("oxoxxoxooxxo")) {
    if (step == 'o')
      hero.SetCastOutline(outline = !outline, {0, 1, 0, 1}, {0, 1, 0, 1}, 8);
    else
      hero.look().SetXRayView(xRay = !xRay);
    const Picture seen = picture();
    EXPECT_EQ(colorAt(seen, {-1.43f, 1, 0}).g > 200, outline) << step << outline << xRay;
    EXPECT_EQ(colorAt(seen, {-1.3f, 0.8f, 0}).b > 130, xRay) << step << outline << xRay;
  }
  remove(hero);
  make(kPlain, {-1, 0});
  Pictures::expectPixels(picture(), {at("beside the next one", {-1.43f, 1, 0}, kSky)});
}

// Outline, tint and fade all act on the same figure, so taking one away must not bring back a look
// from before the fade. The frame run in between lets the outline be in place when the fade
// begins.
TEST_F(Looks, AFadedOneStaysSoWithoutItsOutlineAndTint) {
  DisplayObjectVx& ghost = make(kPlain, {-1, 0});
  ghost.SetCastOutline(true, {0, 1, 0, 1}, {0, 1, 0, 1}, 8);
  run();
  ghost.look().ForceSetAlpha(0.5f);
  ghost.SetCastOutline(false, {}, {}, 0);
  // Half orange over the sky: (255 + 51) / 2 is 153, (102 + 51) / 2 is 76.5 and (0 + 77) / 2 is
  // 38.5, both cut down.
  const Pixel half = at("half seen", {-1, 1, 0}, {153, 76, 38});
  Pictures::expectPixels(picture(), {half});
  ghost.look().SetColor(0x0080FF);
  ghost.look().ResetColor();
  Pictures::expectPixels(picture(), {half});
}

// An alpha of 1 for the figure means as opaque as the material was, not opaque. RememberLook makes
// 0.4 the value to return to, and fading to 0 first would lose it if it were not kept apart.
TEST_F(Looks, GlassIsAsClearAsBeforeItsFigureFaded) {
  DisplayObjectVx& ghost = make(kPlain);
  GAMEOBJECTOPTIONS& body = ghost.option()->op();
  body._mtrl()->setColor({1, 1, 1, 0.4f});
  body.RememberLook();
  ghost.look().ForceSetAlpha(0);
  ghost.look().ForceSetAlpha(1);
  EXPECT_EQ(body._shareMtrl()->color().a, 0.4f);
}

TEST_F(Looks, TheSilhouetteAndAFadingBearEachOther) {
  const SceneObject& wall = box("wall", {-1, 1, 2}, {1, 1, 0.2f}, {0.4f, 0.4f, 0.4f, 1});
  wall.getAllInChildren<Renderer>().at(0)->material()->setRenderQueue(2001);  // drawn after him
  DisplayObjectVx& hero = make(kPlain, {-1, 0});
  // Half orange over the wall's 102, giving 178 in red. Had he been blended before the wall was
  // drawn, the sky would be mixed in instead and red would be 153, so this pixel also checks the
  // drawing order.
  const Pixel half = at("the wall behind him", {-1, 1, 0}, {178, 102, 51});
  hero.look().SetXRayView(true);
  const std::string shown = hero.option()->GetShader("")->name();
  run();
  hero.look().ForceSetAlpha(0.5f);
  EXPECT_NE(hero.option()->GetShader("")->name().find("_x_ray"), std::string::npos) << shown;
  Pictures::expectPixels(picture(), {half});
  hero.look().SetXRayView(false);
  Pictures::expectPixels(picture(), {half});

  // One who rides on somebody with a silhouette.
  DisplayObjectVx &horse = make(kMount, {2, 0}), &knight = make(kPlain);
  camera->orthographicSize = 2.5f;
  camera->transform().setPosition({0, 2, -10});
  // The rider is a display of its own, hung on the mount's link. Fading either of them must show
  // on him, whichever has the silhouette.
  horse.attachments().AddRefObject(&knight, eBoneName::eRide_link, false);
  run(2);
  horse.look().SetXRayView(true);
  run();
  knight.look().ForceSetAlpha(0.5f);
  Pictures::expectPixels(picture(), {at("a faded rider", {2, 3, 0}, {153, 76, 38})});
  knight.look().ForceSetAlpha(1);
  // His own alpha is back at 1, so the half seen now comes from the mount alone.
  horse.look().ForceSetAlpha(0.5f);
  Pictures::expectPixels(picture(), {at("the rider of a faded mount", {2, 3, 0}, {153, 76, 38})});

  // His own silhouette.
  horse.look().SetXRayView(false);
  horse.look().ForceSetAlpha(1);
  // A global that outlives the test. It is put back before the last check, so a failure there
  // can't leave it changed.
  GlobalConfig::s_RenderOrder = 1;
  knight.look().SetXRayView(true);
  horse.look().ForceSetAlpha(0.5f);
  horse.look().ForceSetAlpha(1);
  GlobalConfig::s_RenderOrder = 0;
  EXPECT_EQ(knight.option()->op()._shareMtrl()->renderQueue(), 1999) << "it would shine through the mount";
}

// A tint and a colour scale are two separate settings. Taking back the tint must restore the
// orange, yet leave the scale in force.
TEST_F(Looks, ATintThatIsTakenBackLeavesTheModelsOwnColour) {
  DisplayObjectVx& hero = make(kPlain);
  const Vec3 body(0, 1, 0);
  const auto seen = [&](const char* what, Color32 color) {
    Pictures::expectPixels(picture(), {at(what, body, color)});
  };
  hero.look().SetVecColor(1, 0.5f, 0.5f);
  hero.look().SetVecColor(1, 1, 1);
  seen("tinted and back", kOrange);
  // Under a scale the body is white times 0.5, which is 128, and not orange times 0.5, which would
  // be {128, 51, 0}. The picture follows the first argument; the third and fourth differ, yet the
  // result is an even grey.
  hero.look().SetVecColorScale(0.5f, 0.5f, 0.5f, 1);
  seen("in the night", {128, 128, 128});
  hero.look().SetVecColor(1, 0, 0);
  hero.look().ResetColor();
  seen("it is still night", {128, 128, 128});

  // His double stands in the same light.
  DisplayObjectVx& copy = *objects.GetDisplayObject(objects.CloneCutSceneObject(hero.GetDisplayHandle(), true, {}));
  // The double stands in the same place, so the first one has to be hidden or the probe could meet
  // either.
  hero.visibility().SetShow(false);
  ASSERT_TRUE(runUntil([&] { return isDrawn(copy.node()); }));
  seen("his double", {128, 128, 128});
  copy.look().UseDefaultColorScale();
  seen("by day", kOrange);
  // The first argument lands in w, as the check on the field shows, and scales the tint: 0.5 * 2
  // is 1, hence white.
  copy.look().SetVecColor(0.5f, 0.5f, 0.5f);
  copy.look().SetVecColorScale(2, 1, 1, 1);
  EXPECT_EQ(copy.objectInfo()->m_vScaledColor, Vec4(1, 1, 1, 2));
  seen("white by its scale", {255, 255, 255});
}

// At speed 10 the two probes, 2 units apart, were passed 0.2 seconds apart. The image further back
// is older and so must have less of the cyan left, while still standing out from the sky.
TEST_F(Looks, AfterImagesFadeBehindARunner) {
  DisplayObjectVx& hero = make(kPlain, {-3, 0});
  hero.PlayAnim(kRun, 0, true, 0);
  ASSERT_TRUE(runUntil([&] { return hero.animation().IsPlayAnim(kRun); }));
  hero.look().setAfterImageMixColor({0, 1, 1, 1});
  hero.look().setAfterImageInterval(0.09f);
  hero.look().setAfterImageDuration(3);
  hero.look().setAfterImageEnable(true);
  hero.MoveTo({9, 0, 0}, 10);
  // Long enough for the runner to have passed both probes, so that they show his images and not
  // himself.
  run(32);

  const Picture trail = picture();
  Pictures::expectPixels(trail, {at("the runner", hero.motion().GetPos() + Vec3(0, 0.5f, 0), kOrange)});
  const Color32 young = colorAt(trail, {0.83f, 0.5f, 0}), old = colorAt(trail, {-1.17f, 0.5f, 0});
  EXPECT_GT(young.g, old.g + 30);
  EXPECT_GT(old.g, kSky.g + 10);
  // The images would last 3 seconds, so bare sky in the very next picture shows that they were
  // cleared and had not simply run out.
  hero.look().ClearAfterImage();
  Pictures::expectPixels(picture(), {at("cleared", {0.83f, 0.5f, 0}, kSky)});
}

TEST_F(Looks, AttachmentsAndRiders) {
  camera->orthographicSize = 2.5f;
  camera->transform().setPosition({0, 2, -10});
  DisplayObjectVx &hero = make(kArmed, {-2, 0}), &horse = make(kMount, {2, 0});
  attach(hero, eBoneName::eBack, kShield);
  hero.attachments().SetPositionOffset(eBoneName::eBack, {-0.5f, 1, -1});
  objects.OnMapScaleChange();  // a script has changed the field of view
  // The link lifts the rider's origin to {2, 2}. His body, probed 1 up, is therefore at {2, 3},
  // and his sword, at {1, 1.6} from the origin, at {3, 3.6}.
  horse.attachments().AddRefObject(&make(kArmed), eBoneName::eRide_link, false);
  run(2);
  Pictures::expectPixels(
      picture(), {at("the sword leans out", {-1, 1.6f, 0}, {0, 255, 255}), at("the shield", {-2.5f, 1, 0}, {0, 255, 0}),
                  at("the rider", {2, 3, 0}, kOrange), at("his sword", {3, 3.6f, 0}, {0, 255, 255})});

  // A colour given to an attachment replaces its own: green multiplied by red would be black, but
  // the shield is expected to turn red.
  hero.attachments().SetAttachObjectColor(eBoneName::eBack, "shield", 1, 0, 0);
  hero.attachments().SetAttachVisible(eBoneName::eWeapon_r, "sword", false);
  horse.ChangeDisplayMaterial("sword", eBoneName::ePart_end);
  run(3);
  Pictures::expectPixels(picture(), {at("no sword", {-1, 1.6f, 0}, kSky), at("painted", {-2.5f, 1, 0}, {255, 0, 0}),
                                     at("the sword's material", {2, 1, 0}, {0, 255, 255})});
}

// Both figures exist before the loop starts. The first one's dust is painted red and detached, so
// the check for white in the second round tells whether the colour went along with a reused
// effect.
TEST_F(Looks, AnEffectIsUsedAgainInItsOwnColour) {
  for (DisplayObjectVx* hero : {&make(kPlain), &make(kPlain)}) {
    const AttachInfo& dust = attach(*hero, eBoneName::eBack, kDust);
    EXPECT_EQ(dust.option()->op()._shareMtrl()->color(), Color::white());
    hero->attachments().SetAttachObjectColor(eBoneName::eBack, "dust", 1, 0, 0);
    hero->attachments().DetachAllObject(eBoneName::eBack);
    run();
  }
}

// Follows a look from the figure to its attachments, to its rider and to the rider's sword, and
// then back off again.
TEST_F(Looks, WhatAFigureCarriesIsColouredFadedAndGreyedWithIt) {
  camera->orthographicSize = 2.5f;
  camera->transform().setPosition({0, 2, -10});
  DisplayObjectVx &hero = make(kArmed, {-2, 0}), &horse = make(kMount, {2, 0});
  const Vec3 sword(-1, 1.6f, 0), shield(-2.5f, 1, 0), rider(2, 3, 0), ridersSword(3, 3.6f, 0);
  hero.look().SetColor(0x0080FF);
  attach(hero, eBoneName::eBack, kShield);  // when he is blue already
  hero.attachments().SetPositionOffset(eBoneName::eBack, {-0.5f, 1, -1});
  // Here the figure's tint multiplies the shield: green times {0, 128, 255} leaves {0, 128, 0}. It
  // reaches the shield although that was attached after the tint was set.
  Pictures::expectPixels(picture(), {at("the sword", sword, {0, 128, 255}), at("the shield", shield, {0, 128, 0})});
  hero.look().ForceSetAlpha(0.5f);
  // The tinted sword at half over the sky: (0 + 51) / 2, (128 + 51) / 2 and (255 + 77) / 2.
  Pictures::expectPixels(picture(), {at("a faded sword", sword, {25, 89, 166})});
  // A colour given to the shield itself while the figure is tinted and faded. It must outlast the
  // reset of the figure's own tint.
  hero.attachments().SetAttachObjectColor(eBoneName::eBack, "shield", 1, 1, 0);
  hero.look().ResetColor();
  hero.look().ForceSetAlpha(1);
  Pictures::expectPixels(picture(), {at("the sword as it was", sword, {0, 255, 255}),
                                     at("the shield in a colour of its own", shield, {255, 255, 0})});

  // Riders, and what they carry. A grey one stays grey.
  DisplayObjectVx& knight = make(kArmed);
  horse.attachments().AddRefObject(&knight, eBoneName::eRide_link, false);
  run(2);
  horse.look().SetGray(true);
  horse.look().ForceSetAlpha(0.5f);
  Picture seen = picture();
  // Grey at half strength over the sky has about 13 more blue than red, since the sky itself is
  // bluer by 26; hence the margin. An ungreyed cyan sword would fail by its red of about 25.
  for (const Vec3& point : {rider, ridersSword}) {
    const Color32 dull = colorAt(seen, point);
    EXPECT_TRUE(std::abs(dull.r - dull.g) < 3 && dull.b < dull.r + 30 && dull.r > 50)
        << int(dull.r) << " " << int(dull.b);
  }
  // Greyed in his own right while the mount's grey is already on him, so getting off must take
  // away the mount's share and keep his.
  knight.look().SetGray(true);
  horse.attachments().RemoveRefObject(&knight);
  knight.SetPos(0, 0);
  run(2);
  const Vec3 place = knight.motion().GetPos();
  // Equal red and blue say two things: he is still grey, and he is opaque again, because a half
  // faded grey would take on some of the sky's blue.
  EXPECT_EQ(colorAt(picture(), place + Vec3(0, 1, 0)).r, colorAt(picture(), place + Vec3(0, 1, 0)).b);
  knight.look().SetGray(false);
  Pictures::expectPixels(picture(), {at("he is himself again", place + Vec3(0, 1, 0), kOrange),
                                     at("and his sword", place + Vec3(1, 1.6f, 0), {0, 255, 255})});
}

// His outline, his x-ray and his mount's fading.
TEST_F(Looks, ARiderIsHimselfAgainWhateverEndsFirst) {
  camera->orthographicSize = 2.5f;
  camera->transform().setPosition({0, 2, -10});
  DisplayObjectVx &horse = make(kMount, {2, 0}), &knight = make(kPlain);
  horse.attachments().AddRefObject(&knight, eBoneName::eRide_link, false);
  run(2);
  // In each row every letter stands an even number of times, so all effects end switched off. The
  // rows differ in which effect begins and which ends first, as each may find the others' changes
  // on the rider's material.
  for (const std::string_view steps : {"ofof", "fofo", "xfxf", "fxfx", "ofxofx", "xfoxfo"}) {
    bool outline = false, xRay = false, faded = false;
    for (const char step : steps) {
      if (step == 'o')
        knight.SetCastOutline(outline = !outline, {0, 1, 0, 1}, {0, 1, 0, 1}, 8);
      else if (step == 'x')
        knight.look().SetXRayView(xRay = !xRay);
      else
        horse.look().ForceSetAlpha((faded = !faded) ? 0.5f : 1);
      run();
    }
    // Pixel is given a plain char pointer, so the label needs a terminated string that lives until
    // the comparison is done.
    const std::string name(steps);
    Pictures::expectPixels(picture(), {at(name.c_str(), {2, 3, 0}, kOrange), at(name.c_str(), {1.57f, 3, 0}, kSky)});
  }
}

// The horse is painted red while it wears the sword's material. A real sword made afterwards must
// still be cyan.
TEST_F(Looks, AMaterialOfASuitIsntPaintedForAllOthers) {
  DisplayObjectVx& horse = make(kMount, {2, 0});
  horse.ChangeDisplayMaterial("sword", eBoneName::ePart_end);
  run(3);
  horse.look().SetColor(0xFF0000);
  run();
  remove(horse);
  make(kArmed, {-2, 0});
  Pictures::expectPixels(picture(), {at("a sword", {-1, 1.6f, 0}, {0, 255, 255})});
}

TEST_F(Looks, AMaterialOfASuitStaysWithTheFigure) {
  DisplayObjectVx& ghost = make(kPlain);
  const Vec3 body(0, 1, 0);
  const Color32 sword{0, 255, 255}, faded{26, 153, 166};
  const auto seen = [&](const char* what, Color32 color) {
    run(2);
    Pictures::expectPixels(picture(), {at(what, body, color), at("beside it", {-0.43f, 1, 0}, kSky)});
  };
  // All three looks are in place before the material is exchanged, so the new material has to take
  // over the tint and the fade, and must not bring the outline back when that ends.
  ghost.SetCastOutline(true, {0, 1, 0, 1}, {0, 1, 0, 1}, 8);
  ghost.look().SetColor(0x0000FF);
  ghost.look().ForceSetAlpha(0.5f);
  run();
  ghost.ChangeDisplayMaterial("sword", eBoneName::ePart_end);
  run(3);
  ghost.SetCastOutline(false, {}, {}, 0);
  seen("blue and faded as before", {26, 26, 166});
  ghost.look().ResetColor();
  seen("the new material's colour", faded);

  // The fade stays with the figure through a change of model, while the material is asked for
  // again each time. Going to another row and back covers both a different model and the first
  // one.
  for (const int32_t row : {kMount, kPlain}) {
    ghost.ChangeDisplayID(row);
    ASSERT_TRUE(runUntil([&] { return isDrawn(ghost.node()); }));
    ghost.ChangeDisplayMaterial("sword", eBoneName::ePart_end);
    seen("another model", faded);
  }
  DisplayObjectVx& copy = *objects.GetDisplayObject(objects.CloneCutSceneObject(ghost.GetDisplayHandle(), true, {}));
  ghost.visibility().SetShow(false);
  ASSERT_TRUE(runUntil([&] { return isDrawn(copy.node()); }));
  // Only the fade is lifted. Full cyan then shows that the copy took over the changed material as
  // well.
  copy.look().ForceSetAlpha(1);
  seen("a copy", sword);
}

// Whether a shadow is wanted, whether the figure is showing and which kind of shadow fits are
// separate matters, and each change must leave the others as they were.
TEST_F(Looks, ShadowsAreSwitchedOffForGoodAndGoWithTheirFigure) {
  addFile(DataConfig::s_FootShadowID, eResType::eTex, fileOf(Texture2D::white()));
  loadTable();
  UIObjectFactory blobs;
  DisplayObjectVx& ghost = make(kPlain);
  ShadowFeature& shadow = ghost.feature<ShadowFeature>();
  const int32_t level = EngineQualitySet::QLevel();
  for (const int32_t quality : {0, 2}) {
    EngineQualitySet::setQLevel(quality);
    objects.OnEngineQualityLevelChange(quality);
    const auto shadows = [&] { return std::pair(shadow.Actived(), shadow.IsSoftShadow()); };
    // Needed in the second round too, because the first one ends with the shadow disabled. At
    // quality 0 the shadow is not a soft one, at 2 it is.
    ghost.look().setCastShadow(true);
    EXPECT_EQ(shadows(), std::pair(true, quality == 2));
    ghost.visibility().setWorldType(eWorldType::eCutSceneWorld);
    EXPECT_EQ(shadows(), std::pair(true, true)) << "its camera shows no blobs";
    ghost.visibility().setWorldType(eWorldType::eTrueWorld);
    EXPECT_EQ(shadows(), std::pair(true, quality == 2));

    ghost.visibility().SetShow(false);
    // Asking for a shadow while hidden is remembered but not acted on; it comes with the next
    // SetShow(true).
    ghost.look().setCastShadow(true);
    EXPECT_FALSE(shadow.Actived());
    ghost.visibility().SetShow(true);
    EXPECT_TRUE(shadow.Actived());
    // Disabling is lasting: hiding and showing again must not bring the shadow back, as it did
    // just before.
    ghost.look().DisableShadow();
    ghost.visibility().SetShow(false);
    ghost.visibility().SetShow(true);
    EXPECT_FALSE(shadow.Actived());
  }
  EngineQualitySet::setQLevel(level);

  // One who begins unseen.
  blobs.AddShadows();
  DisplayObjectInfo* request = DisplayObjectInfo::Take();
  request->_displayID = kPlain;
  request->_bDefaultShow = false;
  DisplayObjectVx& unseen = *objects.GetDisplayObject(objects.CreateDisplayObject(request, 0, {}, {}, {}, {}));
  unseen.look().ForceSetShadowModel(ShadowFeature::kFake);
  ASSERT_TRUE(runUntil([&] { return unseen._GetInnerObject()->IsVisible(); }));
  // Counts the blobs in the shared pool. The ghost above ended with its shadow disabled, so the
  // one expected after showing belongs to the unseen figure.
  const auto drawn = [&] {
    run();
    return blobs.GetCombineObject(eCombineType::eCT_Shadow)->pool().GetRenderCount();
  };
  EXPECT_EQ(drawn(), 0);
  unseen.visibility().SetShow(true);
  EXPECT_EQ(drawn(), 1);

  // Somebody was a ghost for a while, whose row wants no shadow.
  DisplayConfigCsv::Table()->GetDisplayCSV(kEgg)->_bNeedShadow = false;
  DisplayObjectVx& hero = make(kPlain);
  // Each row decides anew: the egg's figure stays without a shadow even when hidden and shown, and
  // going back to kPlain restores it.
  for (const int32_t row : {kEgg, kPlain}) {
    hero.ChangeDisplayID(row);
    ASSERT_TRUE(runUntil([&] { return hero.visibility().IsShowing(); }));
    hero.visibility().SetShow(false);
    hero.visibility().SetShow(true);
    EXPECT_EQ(hero.feature<ShadowFeature>().Actived(), row == kPlain);
  }
}

TEST_F(Looks, EachHasItsOwnShadow) {
  camera->transform().setPosition({0, 8, -8});
  camera->transform().lookAt({0, 0.5f, 0});
  box("floor", {0, -0.1f, 0}, {10, 0.1f, 10}, Color::white());
  // With this direction a point 1 above the ground throws its shadow 1 to the right. The figures
  // at -3 and 1 therefore darken the floor at -2 and 2, where the probes are.
  objects.ApplyShadowSetting({1, -1, 0, 0}, true);
  DisplayObjectVx &left = make(kPlain, {-3, 0}), &right = make(kPlain, {1, 0});
  const auto shadows = [&] {
    const Picture seen = picture();
    Pictures::expectPixels(seen, {});
    return std::pair(colorAt(seen, {-2, 0, 0}).r < 230, colorAt(seen, {2, 0, 0}).r < 230);
  };

  EXPECT_EQ(shadows(), std::pair(true, true));
  left.look().DisableShadow();
  // A change of quality goes through all displays and must not switch the disabled shadow on
  // again.
  objects.OnEngineQualityLevelChange(2);
  EXPECT_EQ(shadows(), std::pair(false, true));
  left.look().setCastShadow(true);
  // A fake shadow isn't cast on the floor, so this probe becomes bright while the left figure
  // keeps its shadow.
  right.look().ForceSetShadowModel(ShadowFeature::kFake);
  EXPECT_EQ(shadows(), std::pair(true, false));
  objects.ApplyShadowSetting({1, -1, 0, 0}, false);
  EXPECT_EQ(shadows(), std::pair(false, false));
  objects.ApplyShadowSetting({}, true);
}

// Before the model is there, a second value for the same property is refused and logged. Once it
// is there, the latest value counts and is carried over to the next model.
TEST_F(Looks, OfThePropertiesToldBeforeAModelIsThereTheFirstCounts) {
  DisplayObjectVx& hero = request(kPlain);
  hero.look().SetPropertyColor(propertyId("_Color"), {1, 0, 0, 1});
  std::string line;
  // Keeps the last line logged. It writes to a local variable, so it has to be removed again
  // before the test ends.
  const LogEvent::Handler hear = [&](const std::string& text, const std::string&, LogKind) { line = text; };
  logged().add(hear);
  hero.look().SetPropertyColor(propertyId("_Color"), {0, 1, 0, 1});
  logged().remove(hear);
  EXPECT_EQ(line, "重置设置属性 " + toText(propertyId("_Color")) + " , 0 1 0 1");
  ASSERT_TRUE(runUntil([&] { return isDrawn(hero.node()); }));
  Pictures::expectPixels(picture(), {at("the first", {0, 1, 0}, {255, 0, 0})});
  hero.look().SetPropertyColor(propertyId("_Color"), {0, 0, 1, 1});
  hero.ChangeDisplayID(kMount);
  ASSERT_TRUE(runUntil([&] { return isDrawn(hero.node()); }));
  Pictures::expectPixels(picture(), {at("the last, with another model", {0, 1, 0}, {0, 0, 255})});
}

TEST_F(Looks, AWarpEasesInAndOut) {
  WarpFeature& warp = make(kPlain).feature<WarpFeature>();
  warp.SetWarpParams({1, 0}, 4, 0.5f);
  warp.ChangeWarpState(true);
  run(15);
  // Halfway through the 0.5 seconds the strength is 2, half of the 4 asked for, and the direction
  // is stored negated. The 31 frames below go just past the end of the way back.
  EXPECT_LT(glm::distance(warp.params(), Vec4(-1, 0, 2, 1)), 0.01f);
  warp.ChangeWarpState(false);
  run(31);
  EXPECT_NEAR(warp.params().z, 0, 0.001f);
}

TEST_F(Looks, TheRangeOfViewGoesWithItsBall) {
  DisplayObjectVx& ball = make(kPlain);
  ball.SetAbsoluteSize(2, 2, 2);
  ball.feature<ViewFeature>().UpdateViewSize(3, 0.5f);
  // The range was set on the first model, so the disc has to turn up under the new one with the
  // same values.
  ball.ChangeDisplayID(kMount);
  ASSERT_TRUE(runUntil([&] { return ball.node() && ball.node()->transform().find("viewRange"); }));
  const Ref<Transform> disc = ball.node()->transform().find("viewRange");
  EXPECT_EQ(disc->localScale(), Vec3(8));
  EXPECT_EQ(disc->object().get<Renderer>()->sharedMaterial()->getVector("_Param"), Vec4(3.5f, 2, 7, 0));
  // The disc is held by a reference of its own, so it can still be examined after its figure is
  // gone. It must be both detached and inactive.
  remove(ball);
  EXPECT_FALSE(disc->parent() || disc->object().active());
}

}  // namespace
}  // namespace client
