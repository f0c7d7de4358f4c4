/*
 * Checks textures, sprites and render targets, mostly by drawing four coloured corners and reading
 * them back. The corners go in from the bottom left, and each way of loading or copying must keep
 * them in place. Other tests are about refusals: sizes, formats, regions and byte counts that do
 * not fit must throw. The tests of targets cover copying, the time at which depth and size become
 * fixed, and the pool that lends out temporary ones.
 */
#include "platform/gfx/texture/texture.h"

#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/sprite.h"
#include "platform/registry/registry.h"
#include "tests/picture_test.h"

using namespace platform;

namespace {

// Bottom left, bottom right, top left, top right. All are opaque, so a format without alpha gives
// them back unchanged.
const std::vector<Color32> corners = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {255, 255, 255, 255}};

class TextureTest : public PictureTest {
 protected:
  static void expectCorners(Texture* texture) {
    // Without this the four texels would blend into each other. The filter stays set on the
    // texture afterwards.
    texture->setFilterMode(FilterMode::Point);
    overlay::quad({0, 0, 64, 64}, Color::white(), texture);
    expectPixels(drawFrame(), {{"bottom left", 8, 8, {255, 0, 0}},
                               {"bottom right", 56, 8, {0, 255, 0}},
                               {"top left", 8, 56, {0, 0, 255}},
                               {"top right", 56, 56, {255, 255, 255}}});
  }
  static Picture cornerPicture() {
    Picture picture{2, 2, {}};
    for (Color32 c : corners) picture.pixels.insert(picture.pixels.end(), {c.r, c.g, c.b, c.a});
    return picture;
  }
};

TEST_F(TextureTest, TheFirstRowIsTheBottomOne) {
  // In RGB24 a row of two pixels has 6 bytes, no multiple of 4, so an upload that expects padded
  // rows would shift the second one.
  for (TextureFormat format : {TextureFormat::RGBA32, TextureFormat::RGB24}) {
    auto* texture = create<Texture2D>(2, 2, format);
    texture->setPixels32(corners);
    texture->apply();
    expectCorners(texture);
    EXPECT_EQ(texture->getPixels32(), corners);
    destroyNow(texture);
  }
  Texture2D* texture = Texture2D::fromPicture(decodePicture(encodePng(cornerPicture())), "from a file");
  expectCorners(texture);
  destroyNow(texture);
}

TEST_F(TextureTest, NothingIsSeenBeforeApply) {
  auto* texture = create<Texture2D>(2, 2);
  texture->setPixels32(corners);
  texture->apply();
  // Changes the pixels held by the texture object; the picture on screen must still show the old
  // corner until the next apply().
  texture->setPixels32(0, 0, 1, 1, std::vector<Color32>{{9, 9, 9, 255}});
  expectCorners(texture);
  texture->apply();
  overlay::quad({0, 0, 64, 64}, Color::white(), texture);
  expectPixels(drawFrame(), {{"changed", 8, 8, {9, 9, 9}}, {"kept", 56, 8, {0, 255, 0}}});
  destroyNow(texture);
}

TEST_F(TextureTest, AMoviesPicturesReplaceEachOther) {
  auto* texture = create<Texture2D>(4, 4);
  for (uint8_t shade : {50, 100}) {
    // 8 x 2 pixels of 4 bytes make 64. The texture was made as 4 x 4 and takes on the picture's
    // size, and no apply() is needed.
    texture->setPicture({8, 2, std::vector<uint8_t>(64, shade)});
    overlay::quad({0, 0, 64, 64}, {1, 1, 1, 1}, texture);
    expectPixels(drawFrame(),
                 {{"the shade, by its own alpha",
                   8,
                   8,
                   {uint8_t(shade * shade / 255), uint8_t(shade * shade / 255), uint8_t(shade * shade / 255)}}});
  }
  EXPECT_EQ(texture->width(), 8);
  destroyNow(texture);
}

TEST_F(TextureTest, TakesRawLevelsOfExactlyTheRightSize) {
  struct Case {
    TextureFormat format;
    int width, height;
    bool mipmaps;
    size_t bytes;
  };
  // Levels follow each other without padding: 4 x 2 with four bytes is 32, then 2 x 1 is 8 and 1 x
  // 1 is 4. Compressed formats count whole blocks: 5 x 4 in blocks of 4 x 4 takes two of 16 bytes,
  // and each smaller level still takes one. ASTC 7 x 6 needs two blocks of 6 x 6.
  for (const Case& c :
       {Case{TextureFormat::R8, 4, 4, false, 16}, Case{TextureFormat::RGB24, 3, 5, false, 45},
        Case{TextureFormat::RGBA32, 4, 2, true, 32 + 8 + 4}, Case{TextureFormat::ETC2_RGB, 8, 8, false, 32},
        Case{TextureFormat::ETC2_RGBA8, 5, 4, true, 32 + 16 + 16}, Case{TextureFormat::ASTC_6x6, 7, 6, false, 32}}) {
    SCOPED_TRACE(int(c.format));
    // What a device can do differs, so a format it lacks has to be refused when the texture is
    // made.
    if (!supports(c.format)) {
      EXPECT_THROW(create<Texture2D>(c.width, c.height, c.format), Error);
      continue;
    }
    auto* texture = create<Texture2D>(c.width, c.height, c.format, c.mipmaps);
    // Nothing, one byte too few and one too many; the same texture must then still take the right
    // amount.
    for (size_t wrong : {size_t(0), c.bytes - 1, c.bytes + 1})
      EXPECT_THROW(texture->loadRaw(std::vector<uint8_t>(wrong)), BadData);
    texture->loadRaw(std::vector<uint8_t>(c.bytes, 200));
    EXPECT_NE(texture->glName(), 0u);
    destroyNow(texture);
  }
}

TEST_F(TextureTest, RefusesWhatCannotBe) {
  for (const auto& [width, height, format] :
       {std::tuple{0, 4, 3}, {4, -1, 3}, {8193, 1, 3}, {1 << 30, 1 << 30, 3}, {4, 4, 0}, {4, 4, 9}, {4, 4, -7}})
    EXPECT_THROW(create<Texture2D>(width, height, TextureFormat(format)), OutOfRange) << width << " " << format;

  auto* texture = create<Texture2D>(4, 4);
  const std::vector<Color32> pixels(16);
  for (const auto& [x, y, width, height] :
       {std::tuple{-1, 0, 2, 2}, {3, 0, 2, 2}, {0, 3, 2, 2}, {0, 0, 5, 1}, {1, 1, 2147483647, 1}, {0, 0, -1, 1}}) {
    EXPECT_THROW(texture->getPixels32(x, y, width, height), OutOfRange) << x << " " << y;
    EXPECT_THROW(texture->setPixels32(x, y, width, height, pixels), OutOfRange) << x << " " << y;
  }
  EXPECT_THROW(texture->setPixels32(std::vector<Color32>(15)), OutOfRange);
  // 4 x 4 pixels need 64 bytes.
  EXPECT_THROW(texture->setPicture({4, 4, std::vector<uint8_t>(63)}), BadData);
  EXPECT_THROW(Texture2D::fromPicture({}), BadData);
  destroyNow(texture);
}

TEST_F(TextureTest, ADestroyedTextureIsGoneFromThePicture) {
  auto* texture = create<Texture2D>(2, 2);
  overlay::quad({0, 0, 64, 64}, Color::white(), texture);
  overlay::quad({0, 0, 8, 8}, {1, 0, 0, 1});
  // The first quad is already waiting with this texture. It has to be dropped without taking the
  // second one along.
  destroyNow(texture);
  expectPixels(drawFrame(), {{"without it", 32, 32, {0, 0, 0}}, {"the rest is drawn", 4, 4, {255, 0, 0}}});
}

TEST_F(TextureTest, SpritesLieInsideTheirTexture) {
  auto* texture = create<Texture2D>(8, 4);
  Sprite* sprite = Sprite::make(texture, {2, 1, 4, 2}, {0, 1}, 50);
  EXPECT_EQ(sprite->textureRect, (Rect{2, 1, 4, 2}));
  // A negative origin, 6 + 4 beyond the width of 8, 5 beyond the height of 4, and a negative
  // width.
  for (const Rect& outside : {Rect{-1, 0, 4, 4}, Rect{6, 0, 4, 4}, Rect{0, 0, 8, 5}, Rect{0, 0, -1, 1}})
    EXPECT_THROW(Sprite::make(texture, outside), OutOfRange);
  destroyNow(sprite);
  destroyNow(texture);
}

class TargetTest : public TextureTest {};

TEST_F(TargetTest, CopiesKeepTheOrigin) {
  Texture2D* texture = Texture2D::fromPicture(cornerPicture());
  texture->setFilterMode(FilterMode::Point);
  const TemporaryTarget first(64, 64), second(32, 32, 24);
  blit(texture, first.get());
  // Copies that each turned the picture over would look right after two, but wrong after the
  // third, which goes to the screen.
  blit(first.get(), second.get());
  expectCorners(second.get());
  expectPixels(readTarget(*second.get()), {{"bottom left", 4, 4, {255, 0, 0}}, {"top left", 4, 28, {0, 0, 255}}});
  blit(second.get(), nullptr);
  expectPixels(drawFrame(), {{"bottom left", 8, 8, {255, 0, 0}}, {"top left", 8, 56, {0, 0, 255}}});
  destroyNow(texture);
}

TEST_F(TargetTest, DepthIsFixedByFirstUseAndSizeUntilReleased) {
  auto* target = create<RenderTexture>(8, 8);
  target->setDepthBits(1);
  // Asking for the name already makes the target, so depth and size are fixed from here until
  // release().
  EXPECT_NE(target->glDepthName(), 0u);
  EXPECT_THROW(target->setDepthBits(0), Error);
  EXPECT_THROW(target->resize(4, 4), Error);
  target->release();
  target->resize(4, 4);
  EXPECT_NE(target->glName(), 0u);
  // 4 x 4 pixels of four bytes, all 0.
  EXPECT_EQ(readTarget(*target).pixels, std::vector<uint8_t>(64)) << "starts empty";
  destroyNow(target);
}

TEST_F(TargetTest, EveryFormatThatIsOfferedCanBeMadeAndRead) {
  for (TargetFormat format : {TargetFormat::Default, TargetFormat::ARGB32, TargetFormat::DefaultHDR,
                              TargetFormat::HalfFloat4, TargetFormat::Depth}) {
    SCOPED_TRACE(int(format));
    // This is the one format here that a device may lack; the others have to work.
    if (format == TargetFormat::HalfFloat4 && !supports(format)) continue;
    auto* target = create<RenderTexture>(8, 4, 24, format);
    EXPECT_TRUE(target->make());
    // Reading gives four bytes a pixel, whatever the target itself stores. A depth target has no
    // colours to read.
    if (format != TargetFormat::Depth) EXPECT_EQ(readTarget(*target).pixels.size(), 8u * 4 * 4);
    destroyNow(target);
  }
}

TEST_F(TargetTest, TemporariesComeFromThePool) {
  const Ref<RenderTexture> first = takeTemporary(16, 16), second = takeTemporary(16, 16);
  EXPECT_NE(first, second);
  giveBackTemporary(first.get());
  // The size matches the target just given back, but the depth does not, so a new one is made.
  const Ref<RenderTexture> deep = takeTemporary(16, 16, 24);
  EXPECT_NE(deep, first);
  EXPECT_EQ(takeTemporary(16, 16), first.get());

  giveBackTemporary(first.get());
  // Two frames more than the 60 a target may lie unused. Its Ref then turns null, while targets
  // still lent out do not age.
  for (int i = 0; i < 62; ++i) runFrame();
  EXPECT_EQ(first, nullptr) << "nobody took it for 60 frames";
  EXPECT_TRUE(second && deep) << "still in use";
  giveBackTemporary(second.get());
  giveBackTemporary(deep.get());
}

}  // namespace
