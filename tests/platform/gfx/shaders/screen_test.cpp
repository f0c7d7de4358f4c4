/*
 * Checks shaders that place pictures and letters straight on the screen, without regard to the
 * camera's view. Many quads share one mesh, and each finds its place, texture rectangle and colour
 * in the material's arrays by the index in its z; other shaders draw a single quad placed by one
 * vector. The test picture is an F, since it looks different when mirrored or upside down, so a
 * few pixels tell whether it stands upright.
 */
#include "platform/gfx/text/font.h"
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

class ScreenShaderTest : public ShaderTest {
 protected:
  // Unit squares whose z says which entry of the arrays is theirs: one a quad, or one a corner.
  static Ref<Mesh> squares(int count, bool words) {
    std::vector<Vec3> positions;
    std::vector<Vec2> uvs;
    std::vector<int32_t> triangles;
    for (int i = 0; i < count; ++i) {
      const int at = i * 4;
      for (int corner = 0; corner < 4; ++corner) {
        // The corners go round the square. y runs from -1 to 0, so with the screen's y counting
        // downwards the square rises from the place it is given, and v = 0 is at its top.
        const float x = corner == 1 || corner == 2, y = corner > 1;
        positions.push_back({x, y - 1, words ? at + corner : i});
        uvs.push_back({x, y});
      }
      for (int index : {at, at + 1, at + 3, at + 3, at + 1, at + 2}) triangles.push_back(index);
    }
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setPositions(positions);
    mesh->setUVs(0, uvs);
    mesh->setTriangles(triangles);
    return mesh;
  }
  static Ref<Mesh> single() {
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setPositions({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}});
    // v is 1 at the bottom and 0 at the top, as pictures count from the top here.
    mesh->setUVs(0, std::vector<Vec2>{{0, 1}, {1, 1}, {0, 0}, {1, 0}});
    mesh->setTriangles(std::vector<int32_t>{0, 2, 3, 0, 3, 1});
    return mesh;
  }
  // An F of 5 x 7 dots.
  static Color letter(Vec2 p) {
    // The first row is the lowest, because paint() counts from the bottom. It samples texel
    // centres, so p stays below 1 and the indices stay within the rows.
    constexpr const char* rows[] = {"#....", "#....", "#....", "####.", "#....", "#....", "#####"};
    return rows[int(p.y * 7)][int(p.x * 5)] == '#' ? Color::white() : Color{0, 0, 0, 0};
  }
};

TEST_F(ScreenShaderTest, SpritesAndWordsStandUprightWhereTheyWerePut) {
  Camera& camera = addCamera();
  // The F fills the upper half of its atlas; rectangles in an atlas count from the top.
  const auto atlas = paint(70, [](Vec2 p) { return p.y > 0.5f ? letter({p.x, p.y * 2 - 1}) : Color{1, 0, 0, 1}; });
  const Ref<Material> images = shade("varnel/screen/image", atlas.get());
  // 10 x 14 pixels from pixel (16, 40) up; y counts downwards here.
  const Vec4 at{2 * 16 / 64.0f - 1, 1 - 2 * 40 / 64.0f, 2 * 10 / 64.0f, 2 * 14 / 64.0f};
  // Entry 0 stays empty and without size, so the F only appears if the second quad finds entry 1.
  images->values.setVectorArray(propertyId("_PosOffset"), std::vector<Vec4>{{}, at});
  images->values.setVectorArray(propertyId("_UVOffset"), std::vector<Vec4>{{}, {0, 0, 1, 0.5f}});
  images->values.setVectorArray(propertyId("_Color"), std::vector<Vec4>{{}, {0, 1, 0, 1}});
  show(squares(80, false), images);

  Font& font = Font::builtIn();
  font.requestCharacters(u"F", 20);
  CharacterInfo f;
  // The glyph has to be requested in the same size first. Without its measures the rest makes no
  // sense, so the test ends here if they are missing.
  ASSERT_TRUE(font.characterInfo('F', f, 20));
  const Ref<Material> words = shade("varnel/screen/words", font.material().mainTexture());
  const auto corner = [&](float x, float y, Vec2 uv) {
    return Vec4{2 * (40 + x) / 64 - 1, 1 - 2 * (40 + y) / 64, uv.x, uv.y};
  };
  // Four empty corners for the first quad; the letter's follow as entries 4 to 7. Places count by
  // corner, colours by quad.
  std::vector<Vec4> corners(4);
  for (const Vec4& c : {corner(f.minX, f.maxY, f.uvTopLeft), corner(f.minX, f.minY, f.uvBottomLeft),
                        corner(f.maxX, f.minY, f.uvBottomRight), corner(f.maxX, f.maxY, f.uvTopRight)})
    corners.push_back(c);
  words->values.setVectorArray(propertyId("_PosUV"), corners);
  words->values.setVectorArray(propertyId("_Color"), std::vector<Vec4>{{}, {1, 1, 0, 1}});
  show(squares(48, true), words);

  everywhere(camera, [&](const Picture& picture) {
    expectSmallPixels(picture, {{"the stem's foot", 17, 41, kGreen},
                                {"the upper bar", 25, 53, kGreen},
                                {"the lower bar", 23, 47, kGreen},
                                {"below the bars", 24, 42, kBlack},
                                {"below the letter", 17, 38, kBlack}});
    const auto bright = [&](float x, float y) { return pixel(picture, int((40 + x) * zoom), int((40 + y) * zoom)).r; };
    EXPECT_GT(bright(f.maxX - 3, f.maxY - 1), 150) << "the glyph's upper bar";
    EXPECT_LT(bright(f.maxX - 2, 2), 50) << "below its bars";
  });
}

TEST_F(ScreenShaderTest, SinglePicturesStayUprightAlsoWithNegativeHeights) {
  addCamera();
  const auto picture = paint(70, letter);
  const Ref<Mesh> quad = single();
  const auto drawn = [&](const char* shader, const char* property, Vec4 at) {
    const Ref<Material> m = shade(shader, picture.get());
    m->setVector(property, at);
    MeshRenderer& r = show(quad, m);
    const Picture out = drawFrame();
    expectSmallPixels(out, {{"upper bar", 58, 60, kWhite}, {"lower bar", 40, 32, kWhite}, {"foot", 3, 3, kWhite}});
    // Otherwise this quad would still cover the screen in the next picture. The picture is already
    // taken by then.
    destroyNow(&r.object());
    return out.pixels;
  };
  const auto background = drawn("varnel/screen/photo_background", "_posoffset", {-1, -1, 2, 2});
  EXPECT_EQ(drawn("varnel/screen/photo_background", "_PosOffset", {-1, -1, 2, 2}), background);
  // Starts at the top with a height of -2 instead of at the bottom with 2. It covers the same area
  // with the corners swapped, yet must give the same bytes as the first picture.
  EXPECT_EQ(drawn("varnel/screen/weather", "_posoffset", {-1, 1, 2, -2}), background);
  EXPECT_EQ(drawn("varnel/screen/map", "_PosOffset", {-1, -1, 2, 2}), background);
  EXPECT_EQ(drawn("varnel/screen/quad", "_PosOffset", {-1, 1, 2, -2}), background);
}

}  // namespace
}  // namespace platform
