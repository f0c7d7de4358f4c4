/*
 * Exercises the atlas, its sprite widgets and the components that animate them, on a 64 by 64
 * stage built anew for each test. A typical test adds pictures or textures, changes a widget
 * through its setters, lets frames run and reads back the quad, its texture coordinates or its
 * draw call. Some checks come before a frame and so demand an immediate answer, while others need
 * runFrame first. A frame lasts 1/50 second by the stage's manual step, and the animation timings
 * rest on that.
 */
#include <gtest/gtest.h>

#include "core/streams/KerrowStream.h"
#include "platform/base/json.h"
#include "platform/gfx/texture/render_texture.h"
#include "platform/object/clone.h"
#include "platform/object/routine.h"
#include "platform/registry/tree.h"
#include "tests/ui/stage.h"
#include "ui/sprites/SpriteDrivers.h"
#include "ui/sprites/UI2DSprite.h"
#include "ui/sprites/UISpriteAnimation.h"
#include "ui/sprites/UITexture.h"

namespace client {
namespace {

class Sprites : public testing::Test {
 protected:
  UIStage stage{64, 64};
  // Initialised from the stage, so it has to stay declared after it.
  UIAtlas& atlas = *stage.atlas;

  // The list holds shared pointers, so the returned reference stays good when the list grows or is
  // reordered, as long as the picture remains in it.
  UISpriteData& addPicture(const std::string& name, int32_t width = 16, int32_t height = 16) {
    auto picture = atlas.spriteList().emplace_back(std::make_shared<UISpriteData>());
    picture->name = name;
    picture->SetRect(0, 0, width, height);
    return *picture;
  }
  Texture2D& texture(int width, int height) {
    return stage.paint(width, height, [](int, int) { return Color::white(); });
  }
  // run(5) is 0.1 seconds of real time, even while the time scale is 0.
  static void run(int frames) {
    for (int i = 0; i < frames; ++i) runFrame();
  }
};
using Names = std::vector<std::string>;

TEST_F(Sprites, AnAtlasFindsItsPicturesHoweverItsListChanges) {
  addPicture("BtnRedNormal"), addPicture("BtnBlue");
  UISpriteData& later = addPicture("white");
  EXPECT_EQ(atlas.GetSprite("white").get(), &later);
  // The order changes behind the atlas's back here, and the name changes after the sort below. A
  // lookup that trusted remembered positions or names would return the wrong picture.
  std::ranges::reverse(atlas.spriteList());
  EXPECT_EQ(atlas.GetSprite("frame")->name, "frame");
  atlas.SortAlphabetically();
  later.name = "renamed";
  EXPECT_EQ(atlas.GetSprite("renamed").get(), &later);
  EXPECT_EQ(atlas.GetSprite("Frame"), nullptr);
  // The search splits at spaces, ignores case and wants both words in the name, while GetSprite
  // above needs the exact letters.
  EXPECT_EQ(atlas.GetListOfSprites("btn  RED"), Names{"BtnRedNormal"});
  EXPECT_EQ(atlas.GetListOfSprites("btn"), (Names{"BtnBlue", "BtnRedNormal"}));
  EXPECT_EQ(atlas.GetRandomSprite("BtnB"), "BtnBlue");
  EXPECT_EQ(atlas.GetRandomSprite("x"), std::nullopt);

  // The sprite is laid out once with a name the atlas doesn't know, so a failed lookup must not be
  // remembered for good.
  UISprite& early = stage.sprite("later", {}, {20, 20});
  runFrame();
  addPicture("later");
  EXPECT_TRUE(early.isValid());
  runFrame();
  EXPECT_TRUE(early.hasVertices()) << "its picture came after it";
}

TEST_F(Sprites, AMovingPictureMovesWhereverItIsShown) {
  UISprite &first = stage.sprite("white", {}, {20, 20}), &second = stage.sprite("white", {}, {20, 20});
  first.setDrawRegion({0, 0, 0.5f, 1});
  // The copy is taken before SpriteUV is added, so it has no mover of its own and can move only
  // through the picture it shares.
  const UISprite& copy = *clone(first.object(), &stage.panel->transform())->get<UISprite>();
  first.object().add<SpriteUV>().V_XMoveSpeed = 1;
  UISprite& slot = stage.sprite("white", {}, {20, 20});
  slot.setSpriteName("");
  run(3);
  EXPECT_EQ(slot.spriteName(), "") << "a script has emptied it";
  // The first sprite draws half its width and the second the whole, yet their coordinates agree:
  // the draw region narrows the quad and leaves the coordinates alone.
  EXPECT_EQ(second.geometry.uvs, first.geometry.uvs);
  EXPECT_EQ(copy.geometry.uvs, first.geometry.uvs);
  EXPECT_EQ(copy.geometry.verts, first.geometry.verts) << "a copy draws the same part";
}

TEST_F(Sprites, APictureThatFollowsAPhotoIsDrawnAsBefore) {
  UITexture& picture = PlumeTools::AddWidget<UITexture>(stage.panel->owner());
  picture.SetMainTexture(create<Texture2D>(4, 4));
  // Remembered by address, since going back to an ordinary texture must bring back this very
  // shader.
  const Shader* own = picture.GetShader();
  picture.SetPhotoTexture(create<RenderTexture>(4, 4));
  EXPECT_NE(picture.GetShader(), own);
  picture.SetMainTexture(create<Texture2D>(4, 4));
  EXPECT_EQ(picture.GetShader(), own);
}

TEST_F(Sprites, AReplacementAnswersForAllUsers) {
  UISprite& sprite = stage.sprite("frame", {}, {20, 20});
  UIAtlas &second = stage.makeAtlas(), &third = stage.makeAtlas("Unlit/Premultiplied Colored");
  sprite.setColor({1, 0.5f, 0, 0.5f});
  // Lets a draw call with the first atlas come into being, so that the replacement has to reach a
  // sprite already on the screen.
  runFrame();
  atlas.setReplacement(&second);
  second.setReplacement(&third);
  runFrame();
  EXPECT_EQ(sprite.drawCall()->mainTexture(), third.texture());
  // The third atlas's shader expects premultiplied colours: red 1 x 0.5 = 0.5, green 0.5 x 0.5 =
  // 0.25, and alpha stays 0.5.
  EXPECT_EQ(sprite.geometry.cols[0], (Color{0.5f, 0.25f, 0, 0.5f}));
  // The value travels through both links to the third atlas and is limited to 4 on the way.
  atlas.setPixelSize(10);
  EXPECT_EQ(third.pixelSize(), 4);

  // The chain is atlas, second, third. Closing it is refused, but in a circle of two the new link
  // wins and the other atlas drops its own.
  third.setReplacement(&atlas);
  EXPECT_EQ(third.replacement(), nullptr) << "a circle of three";
  third.setReplacement(&second);
  EXPECT_EQ(second.replacement(), nullptr) << "a circle of two";
  atlas.setReplacement(nullptr);
  EXPECT_EQ(atlas.texture(), nullptr) << "it gave its own sheet up";
}

TEST_F(Sprites, StoredAtlasesAndRecordsAreRead) {
  // The record names itself as its replacement, which must not send lookups round in a circle. Its
  // rectangles are fractions of the texture, so they can become pixels only once a material with a
  // texture is set.
  SceneObject& stored = stage.keep(readTree(parseJson(R"({"name": "old", "components": [
      {"id": 1, "type": "Varnel.CommonSystem.UICommon.UI.UIAtlas", "fields": {"mReplacement": "#1", "mCoordinates": "eTexCoords",
       "sprites": [{"name": "a", "outer": [0.5, 0.5, 0.25, 0.25], "inner": [0.5, 0.5, 0.125, 0.125], "paddingTop": 0.25}]}}]})")));
  UIAtlas& old = *stored.get<UIAtlas>();
  Material& material = stage.keep(create<Material>(Shader::find("Unlit/Transparent Colored")));
  material.setMainTexture(&texture(256, 128));
  old.setSpriteMaterial(&material);
  const UISpriteData& a = *old.GetSprite("a");
  // Fractions count from the bottom and pixels from the top: y is (1 - 0.5 - 0.25) x 128 = 32, x
  // is 0.5 x 256 = 128. The padding is a share of the picture's height, 0.25 x 32 = 8.
  EXPECT_EQ(a.outer(), (Rect{128, 32, 64, 32}));
  EXPECT_EQ(a.inner(), (Rect{128, 48, 32, 16}));
  EXPECT_EQ(a.paddingTop, 8);

  KerrowStream out;
  out.WriteString("coin"), out.WriteString("second");
  // Each number equals its place in the record, so a swapped pair of fields shows: the top border
  // is seventh, the bottom padding last.
  for (int32_t i = 1; i <= 12; ++i) out.WriteInt(i);
  Bytes bytes = out.PopBuffer();
  UISpriteData read;
  KerrowStream whole(bytes);
  ASSERT_TRUE(read.UnSerializable(whole));
  EXPECT_EQ(std::tuple(read.name, read.borderTop, read.paddingBottom), std::tuple("coin", 7, 12));
  // One byte less cuts the last number short, and the reader has to report that.
  bytes.pop_back();
  KerrowStream cut(bytes);
  EXPECT_FALSE(read.UnSerializable(cut));
}

TEST_F(Sprites, PaddingAndBordersShapeTheQuad) {
  UISpriteData& picture = addPicture("padded", 98, 98);
  // The order is left, bottom, right, top. With padding the picture is 100 by 100, so at this size
  // a pixel is a unit: the left edge is -50 + 2 = -48, the top 50 - 1 = 49.
  picture.SetPadding(2, 1, 0, 1);
  UISprite& sprite = stage.sprite("padded", {}, {100, 100});
  EXPECT_EQ(sprite.GetDrawingDimensions(), Vec4(-48, -49, 50, 49));
  sprite.setFlip(eUISpriteFlip::eHorizontally);
  sprite.SetDimensions(200, 100);
  // The flip moves the left padding to the right, and the doubled width doubles it: 100 - 2 x 2 =
  // 96.
  EXPECT_EQ(sprite.GetDrawingDimensions(), Vec4(-100, -49, 96, 49));

  picture.SetBorder(5, 0, 6, 0);
  sprite.setSpriteType(eUISpriteType::eSliced);
  sprite.setDrawRegion({0, 0, 0, 1});  // an empty bar keeps its two ends
  // The two borders take 5 + 6 = 11 units, so the quad runs from -100 to -89.
  EXPECT_EQ(sprite.GetDrawingDimensions(), Vec4(-100, -49, -89, 49));
  sprite.setWidth(3);
  sprite.MakePixelPerfect();
  // Borders and side padding need 5 + 6 + 2 = 13, which is rounded up to an even 14.
  EXPECT_EQ(sprite.width(), 14);

  addPicture("odd", 33, 20);
  sprite.setSpriteName("odd");
  sprite.MakePixelPerfect();
  // Without a border the sprite takes the picture's own size, again made even: 33 becomes 34.
  EXPECT_EQ(sprite.GetLocalSize(), Vec2(34, 20));
  sprite.setSpriteName("");
  sprite.setWidth(50);
  runFrame();
  EXPECT_FALSE(sprite.hasVertices());
}

TEST_F(Sprites, FlowColoursReachTheirOwnVertices) {
  UIAtlas& flowing = stage.makeAtlas("Unlit/Transparent Colored UV EX");
  UISprite &frame = stage.sprite("frame", {}, {20, 20}), &icon = stage.sprite("white", {}, {20, 20});
  frame.setAtlas(&flowing), icon.setAtlas(&flowing);
  frame.setSpriteType(eUISpriteType::eSliced);
  icon.SetIconFlowColor(1, 2, 3, 0, 0, 4, 0, 0, 5);
  runFrame();
  const Mesh& mesh = *icon.drawCall()->object().get<MeshFilter>()->sharedMesh();
  // The frame has the lower depth, so its nine quads fill the first 36 vertices of the shared mesh
  // and the icon begins at 36. The colour 1, 2, 3 arrives packed as 0x010203.
  EXPECT_EQ(mesh.uvs4(1).at(36 + 2), Vec4(3, 0x010203, 4, 5));
}

TEST_F(Sprites, AHugeTiledSpriteIsRefusedNotAllocated) {
  // Tiles of 16 would make 125 million columns and as many rows.
  UISprite& sprite = stage.sprite("white", {}, {2000000000, 2000000000});
  sprite.setSpriteType(eUISpriteType::eTiled);
  runFrame();
  EXPECT_EQ(sprite.drawCall()->triangles(), 0);
}

// As a script's timer does.
Routine dropAfterUpdates(Component&, Texture2D* texture) {
  // Waiting here puts the destruction inside the frame that follows start, so the panel meets a
  // widget whose texture has just gone.
  co_await nextFrame();
  destroyNow(texture);
}

TEST_F(Sprites, ATextureAloneInItsDrawCallIsPatchedIn) {
  auto& widget = stage.widget<UITexture>({}, {101, 64});
  widget.SetMainTexture(&texture(101, 64));
  // An odd texture width gives up one pixel on the right: 50.5 - 1 = 49.5.
  EXPECT_EQ(widget.GetDrawingDimensions(), Vec4(-50.5f, -32, 49.5f, 32));
  runFrame();
  Texture2D& square = texture(100, 100);
  widget.SetDimensions(200, 100);
  widget.setFixedAspect(true);
  widget.SetMainTexture(&square);
  // No frame has run since the texture changed, so the existing draw call itself must have
  // received it.
  ASSERT_NE(widget.drawCall(), nullptr);
  EXPECT_EQ(widget.drawCall()->mainTexture(), &square);
  runFrame();
  // The square keeps its shape inside 200 by 100, so it is 100 wide and its corner lies at 50, 50.
  EXPECT_EQ(widget.geometry.verts[2], Vec3(50, 50, 0));

  widget.start(dropAfterUpdates(widget, &square));
  runFrame();
  EXPECT_TRUE(stage.panel->batches.drawCalls().empty()) << "no white field is left";
}

TEST_F(Sprites, AStoredTextureWidgetFallsBackOnItsSavedTexture) {
  Texture2D& saved = texture(4, 4);
  SceneObject& stored = stage.keep(readTree(parseJson(R"({"name": "picture", "components": [
      {"type": "Varnel.CommonSystem.UICommon.UI.UITexture", "fields": {"msaveTexture2D": "@saved"}}]})"),
                                            {.asset = [&](auto&&...) -> Object* { return &saved; }}));
  // Cloning the stored object shows that the saved texture survives the copy as well.
  EXPECT_EQ(stage.keep(clone(stored)).get<UITexture>()->GetMainTexture(), &saved);
}

TEST_F(Sprites, AFlipBookTurnsItsPagesByRealTime) {
  addPicture("run2", 10, 10), addPicture("run10", 20, 20), addPicture("run3", 30, 30), addPicture("walk1");
  UISprite& sprite = stage.sprite("walk1", {}, {16, 16});
  auto& book = sprite.object().add<UISpriteAnimation>();
  book.setNamePrefix("run");
  book.setFramesPerSecond(12);
  book.setLoop(false);
  book.ResetToBeginning();
  // Names sort by characters, so run10 comes before run2 and run3. The sprite also takes the size
  // of the page.
  EXPECT_EQ(std::pair(sprite.spriteName(), sprite.width()), std::pair(std::string("run10"), 20));
  setTimeScale(0);
  run(5);
  setTimeScale(1);
  // Five frames are 0.1 seconds and a page lasts 1/12, about 0.083, so exactly one page has turned
  // although the time scale is 0.
  EXPECT_EQ(sprite.spriteName(), "run2");
  run(20);
  // The index returns to 0 at the end, but the last page stays in sight.
  EXPECT_EQ(std::tuple(sprite.spriteName(), book.frameIndex, book.isPlaying()), std::tuple("run3", 0, false));

  book.useClientData = true;
  book.clientSpritePrefix = "f", book.clientLoopStartIndex = 7;
  book.RebuildSpriteList();
  book.ResetToBeginning();
  // The names are built from the prefix and a number of four digits, without asking whether the
  // atlas has such a picture.
  EXPECT_EQ(std::tuple(book.frames(), sprite.spriteName()), std::tuple(3, "f0007"));

  book.clientSpritePrefix.assign(70'000, 'x');  // thousands of such names would fill the memory
  book.RebuildSpriteList();
  EXPECT_EQ(book.frames(), 0);
}

TEST_F(Sprites, EngineSpritesPlayBackwardsToo) {
  auto& widget = stage.widget<UI2DSprite>({}, {40, 40});
  auto& book = widget.object().add<UI2DSpriteAnimation>();
  for (float x : {0, 20, 40}) {
    Sprite& frame = stage.keep(Sprite::make(atlas.texture(), {x, 0, 20, 20}));
    frame.textureRect.width = 16, frame.textureRectOffset.x = 3;
    book.frames.push_back(&frame);
  }
  book.framerate = -10;
  // Nine frames are 0.18 seconds at 0.1 a page: one step back from page 0, which wraps to page 2.
  run(9);
  EXPECT_EQ(widget.sprite2D(), book.frames[2].get());
  // The widget shows a 20 unit sprite at 40, so the trimmed offset of 3 becomes 6 and the width of
  // 16 becomes 32: from -20 + 6 = -14 to 18.
  EXPECT_EQ(widget.GetDrawingDimensions(), Vec4(-14, -20, 18, 20));
  EXPECT_FLOAT_EQ(widget.geometry.uvs.at(0).x, 40 / 60.0f);
  book.loop = false;
  run(20);
  EXPECT_EQ(std::pair(book.frameIndex, book.isPlaying()), std::pair(0, false));
  // Playing backwards, a finished book starts again from its last page.
  book.Play();
  EXPECT_EQ(book.frameIndex, 2);
}

TEST_F(Sprites, AFillRunsToItsEnd) {
  UISprite& bar = stage.sprite("white", {}, {40, 10});
  bar.setSpriteType(eUISpriteType::eFilled);
  bar.setFillDirection(eUISpriteFillDirection::eHorizontal);
  bar.setInvert(true);
  auto& fill = bar.object().add<SpriteFill>();
  fill.V_EndAmount = 0.25f, fill.V_ChangeSpeed = 0.2f;
  run(6);
  // Compared exactly, because the fill has to stop on its end and not step past it.
  EXPECT_EQ(bar.fillAmount(), 0.25f);
  // Inverted, the quarter lies at the right: 10 of 40 units, from 10 to 20. Its picture starts at
  // 2 + 0.75 x 16 = 14 of the 60 pixels.
  EXPECT_EQ(bar.geometry.verts[0].x, 10);
  EXPECT_FLOAT_EQ(bar.geometry.uvs[0].x, 14 / 60.0f);
  bar.setFillDirection(eUISpriteFillDirection::eRadial90);
  runFrame();
  EXPECT_EQ(bar.GetVertsNum(), 4) << "a hand leaves one quad";
}

TEST_F(Sprites, ASignKeepsItsSizeOnTheScreen) {
  auto& sign = stage.widget<VrnSprite>({5, 0}, {20, 40});
  for (const VrnAttachFontInfo& info : {VrnAttachFontInfo{.fAbsSize = 1, .fFontSize = 8, .bLinear = false},
                                        {.fAbsSize = 2, .fFontSize = 10, .fDis = 4},
                                        {.fAbsSize = 4, .fFontSize = 30, .fDis = 8, .bShow = false}})
    sign.AddFontInfo(std::make_shared<VrnAttachFontInfo>(info));
  sign.SetTransformInfo(2.0f / 64, 15, 1, 3);
  sign.UpdateAbsSize(3);  // before its start
  runFrame();
  // 3 is halfway between the entries for 2 and 4, so the letters are halfway between 10 and 30,
  // which is 20. The scale makes the 20 by 40 widget 20 by 20.
  EXPECT_EQ(sign.transform().localScale(), Vec3(1, 0.5f, 20));
  EXPECT_EQ(sign.transform().localPosition(), Vec3(5, 9, 0));
  sign.UpdateAbsSize(1.5f);
  // The entry for 1 isn't linear, so its 8 holds until 2 is reached, where blending would give 9.
  EXPECT_EQ(sign.transform().localScale().z, 8);
  sign.UpdateAbsSize(5);
  // Beyond the last entry that entry applies, and it hides the sign.
  EXPECT_FALSE(sign.object().active());
}

}  // namespace
}  // namespace client
