/*
 * Checks that pictures survive encoding and decoding, that damaged picture files are refused, and
 * how JSON text is read, edited and written. The pictures are generated, with four bytes a pixel,
 * so the expected values are known. Damage may surface only as BadData; another exception would
 * fail the test.
 */
#include "platform/base/image.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "platform/base/error.h"
#include "platform/base/json.h"

using namespace platform;

// A colour slope with a green bottom left corner.
static Picture sample(int width, int height) {
  Picture p{width, height, {}};
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      for (int part : {x * 255 / width, y < height / 4 && x < width / 4 ? 255 : 0, y * 255 / height, 255 - x})
        p.pixels.push_back(uint8_t(part));
  return p;
}

TEST(Image, RoundTrips) {
  const Picture picture = sample(60, 40);
  const Picture png = decodePicture(encodePng(picture));
  EXPECT_EQ(png.width, 60);
  EXPECT_EQ(png.pixels, picture.pixels);

  const Bytes file = encodeJpeg(picture);
  const Picture jpeg = decodePicture(file);
  ASSERT_EQ(jpeg.pixels.size(), picture.pixels.size());
  // One pixel at (2, 2) inside the green corner and one at (50, 30) on the slope. JPEG is lossy,
  // hence the margin of 16, and it stores no alpha, so that comes back as 255.
  for (size_t i : {size_t(4 * (2 * 60 + 2)), size_t(4 * (30 * 60 + 50))}) {
    for (size_t part = 0; part < 3; ++part) EXPECT_NEAR(jpeg.pixels[i + part], picture.pixels[i + part], 16) << i;
    EXPECT_EQ(jpeg.pixels[i + 3], 255);
  }
  int width = 0, height = 0;
  EXPECT_TRUE(pictureSize(file, width, height));
  EXPECT_EQ(width * 1000 + height, 60040);
}

TEST(Image, DamagedFilesFailAsAWhole) {
  const Picture picture = sample(200, 100);
  for (const Bytes& file : {encodePng(picture), encodeJpeg(picture)}) {
    // The last bytes of a PNG only say that it ends.
    for (size_t size = 0; size + 20 < file.size(); size += 1 + file.size() / 50)
      EXPECT_THROW(decodePicture({file.data(), size}), BadData) << size;
    // A flipped byte may still decode to some picture, so here either outcome passes.
    for (size_t i = 0; i < file.size(); i += 1 + file.size() / 200) {
      Bytes changed = file;
      changed[i] ^= 0x55;
      try {
        decodePicture(changed);
      } catch (const BadData&) {
      }
    }
  }
  Bytes huge = encodePng(picture);
  // Eight bytes of signature and eight of chunk length and type precede the width, whose highest
  // byte comes first.
  huge[16] = 0x7F;  // the width
  EXPECT_THROW(decodePicture(huge), BadData);
  EXPECT_THROW(encodePng({2, 2, {1, 2, 3}}), Error);
}

TEST(Json, KeepsOrderAndNumberKinds) {
  const std::string text = R"({"b":1,"a":[1.0,-2,1E+30,9223372036854775807,true,null,"\"\u0001中\n"],"":{}})";
  Json json = parseJson(text);
  // An equal text proves that 1.0 stays a double, that the largest 64-bit integer keeps its digits
  // and that members keep their order.
  EXPECT_EQ(writeJson(json), text);
  EXPECT_EQ(parseJson(writeJson(json, JsonStyle::Indented)), json);
  EXPECT_EQ(writeJson(parseJson("[{\"a\":1},[]]"), JsonStyle::Indented), "[\n  {\n    \"a\": 1\n  },\n  []\n]");

  EXPECT_EQ(json["a"][0].kind(), Json::Kind::Double);
  EXPECT_EQ(json["a"][1].whole(), -2);
  // Index 9 and the member below it do not exist; the lookups still chain and end in the fallback
  // 5.
  EXPECT_EQ(json["a"][9]["none"].whole(5), 5);
  EXPECT_EQ(json["b"].text("?"), "?");
  // Setting an existing member keeps its place, while a new one goes to the end.
  json.set("b", "new").set("c", Json::Array{1, 2.5f}).remove("a");
  json.find("c")->add("\xFF");
  EXPECT_EQ(writeJson(json), "{\"b\":\"new\",\"\":{},\"c\":[1,2.5,\"\uFFFD\"]}");
  // Of two members with the same name the later one wins.
  EXPECT_EQ(parseJson(R"({"a":1,"b":2,"a":3})")["a"].whole(), 3);
}

TEST(Json, RefusesWhatIsNone) {
  for (const char* bad : {"", "{", "[1,]", "{\"a\"}", "nul", "1 2", "\"\xFF\"", "{'a':1}", "01"})
    EXPECT_THROW(parseJson(bad), BadData) << bad;
  // Nesting is accepted up to 128 levels, and one more is refused.
  EXPECT_NO_THROW(parseJson(std::string(128, '[') + std::string(128, ']')));
  EXPECT_THROW(parseJson(std::string(129, '[') + std::string(129, ']')), BadData);
  EXPECT_THROW(parseJson("[1,2,3]", {.bytes = 3}), BadData);
}
