// What a player sees in a window of the interface: pictures, texts and a list that its panel cuts off softly.
// PICTURES=/tmp ./test platform/views writes the picture to /tmp.
#include "platform/assets/resources.h"
#include "platform/base/text.h"
#include "platform/classes.h"
#include "platform/gfx/text/font.h"
#include "tests/platform/gfx/shaders/stage.h"

namespace platform {
namespace {

// Draws a bag window with a scrolled list from textured rectangles and tests a few pixels of it,
// above all where the list is cut off. A Panel gathers pictures and texts in the order of the
// calls, and nothing appears until finish() turns them into objects; panels finished later lie on
// top. Icons paints a sheet of six pictures and tells where each one lies in it. InterfaceView
// sets up the screen and supplies the art, and the test lays out everything in units from the
// middle of the screen.
constexpr Color kInk{0.93f, 0.9f, 0.82f, 1}, kGold{1, 0.83f, 0.48f, 1}, kQuiet{0.62f, 0.72f, 0.76f, 1};

// Draws widgets over all earlier ones. A panel with a view shows only what lies in it, and fades towards its ends.
class Panel {
 public:
  // Softness is the height of the fade at the upper and lower end of the view, in the units of the
  // layout. It divides, so it must not be 0, and it has no effect without a view.
  explicit Panel(std::optional<Rect> view = std::nullopt, float softness = 1) : view_(view), softness_(softness) {}

  // With a border, its corners keep their size and the rest is stretched: left, bottom, right, top.
  void picture(Rect at, Texture* texture, Color color = Color::white(), Rect part = {0, 0, 1, 1}, Vec4 border = {}) {
    const Vec2 size(texture->width(), texture->height());
    // Four lines each way cut the picture into nine cells. Borders count pixels of the texture,
    // and one pixel becomes one unit: the window, 960 wide with borders of 50, keeps a middle of
    // 860 to stretch.
    const float xs[] = {at.x, at.x + border.x, at.xMax() - border.z, at.xMax()};
    const float ys[] = {at.y, at.y + border.y, at.yMax() - border.w, at.yMax()};
    const float us[] = {part.x, part.x + border.x / size.x, part.xMax() - border.z / size.x, part.xMax()};
    const float vs[] = {part.y, part.y + border.y / size.y, part.yMax() - border.w / size.y, part.yMax()};
    Quads& quads = on("Unlit/Transparent Colored", texture);
    for (int i = 0; i < 9; ++i) {
      const int x = i % 3, y = i / 3;
      // Without a border the outer cells have no width or height; add() drops them, and only the
      // middle one remains.
      quads.add({xs[x], ys[y], xs[x + 1] - xs[x], ys[y + 1] - ys[y]}, {us[x], vs[y]}, {us[x + 1], vs[y]},
                {us[x + 1], vs[y + 1]}, {us[x], vs[y + 1]}, color);
    }
  }

  // Its first line stands on `at`; align: -1 begins there, 0 has its middle there, 1 ends there.
  void text(Vec2 at, const std::string& utf8, int size, Color color = kInk, int align = -1, FontStyle style = {}) {
    Font& font = Font::builtIn();
    // The reference holds only until the next on(), which may move the elements of draws_.
    Quads& quads = on("Unlit/Text", font.glyphTexture());
    for (std::string_view line : splitViews(utf8, "\n")) {
      const std::u16string letters = toUtf16(line);
      // The letters have to be requested in this size and style before their measures can be asked
      // for.
      font.requestCharacters(letters, size, style);
      float width = 0;
      CharacterInfo c;
      for (char16_t letter : letters)
        if (font.characterInfo(letter, c, size, style)) width += c.advance;
      // The factor is 0, a half or 1 for align -1, 0 or 1. Rounding starts the line on a whole
      // unit, which is a whole pixel on this screen, so letters stay sharp.
      float x = std::round(at.x - width * float(align + 1) / 2);
      for (char16_t letter : letters) {
        if (!font.characterInfo(letter, c, size, style)) continue;
        quads.add({x + c.minX, at.y + c.minY, c.maxX - c.minX, c.maxY - c.minY}, c.uvBottomLeft, c.uvBottomRight,
                  c.uvTopRight, c.uvTopLeft, color);
        x += c.advance;
      }
      // Next line, a size and a half lower, rounded: 29 units for size 19.
      at.y -= std::round(float(size) * 1.5f);
    }
  }

  // Makes draw calls of what was added.
  void finish() {
    // Shared by all panels and never reset, so each draw call lies over those made before it,
    // whichever panel they came from. Calling finish() twice on a panel would draw it twice.
    static int order = 0;
    for (const Quads& quads : draws_) {
      // With a view, the clipping variant is looked up instead: "Unlit/Text" becomes
      // "Hidden/Unlit/Text 1".
      const Ref<Material> m = create<Material>(Shader::find(view_ ? "Hidden/" + quads.shader + " 1" : quads.shader));
      m->setMainTexture(quads.texture.get());
      if (view_) {
        const Vec2 half(view_->width / 2, view_->height / 2), center(view_->x + half.x, view_->y + half.y);
        // An offset and a scale that take a place to -1 and 1 at the borders of the view. For the
        // list, centred at y = -64 and half 198 high, its upper end at 134 gives (134 + 64) / 198
        // = 1.
        m->setVector("_ClipRange0", {-center / half, 1.0f / half});
        // Half the size divided by the length of the fade: 255 / 1 across, so the sides are cut
        // almost hard, and 198 / 26, about 7.6, upwards.
        m->setVector("_ClipArgs0", {half.x, half.y / softness_, 0, 1});
      }
      SceneObject* object = SceneObject::make("draw call");
      Mesh* mesh = create<Mesh>();
      mesh->setPositions(quads.positions);
      mesh->setUVs(0, quads.uvs);
      mesh->setColors(quads.colors);
      mesh->setTriangles(quads.triangles);
      object->add<MeshFilter>().setSharedMesh(mesh);
      auto& renderer = object->add<MeshRenderer>();
      renderer.setSharedMaterial(m.get());
      renderer.sortingOrder = ++order;
    }
  }

 private:
  // What goes into one draw call: a shader, a texture and the mesh data. Positions, uvs and colors
  // grow together, four entries for each rectangle.
  struct Quads {
    std::string shader;
    Ref<Texture> texture;
    std::vector<Vec3> positions = {};
    std::vector<Vec2> uvs = {};
    std::vector<Color> colors = {};
    std::vector<int32_t> triangles = {};

    void add(Rect at, Vec2 uv0, Vec2 uv1, Vec2 uv2, Vec2 uv3, Color color) {
      if (at.width <= 0 || at.height <= 0) return;
      const auto first = int32_t(positions.size());
      for (Vec2 corner : {Vec2(at.x, at.y), {at.xMax(), at.y}, {at.xMax(), at.yMax()}, {at.x, at.yMax()}})
        positions.push_back({corner, 0});
      uvs.insert(uvs.end(), {uv0, uv1, uv2, uv3});
      colors.insert(colors.end(), 4, color);
      // Corners go round against the clock from the lower left, the triangles with it. Indices
      // count from the rectangle's first vertex: the second one gets 4, 6, 5 and 4, 7, 6.
      for (int32_t corner : {0, 2, 1, 0, 3, 2}) triangles.push_back(first + corner);
    }
  };
  Quads& on(const std::string& shader, Texture* texture) {
    // Joins only the latest draw call, even if an earlier one has the same texture, since adding
    // to that would put the new picture below what was drawn in between. A list entry so costs
    // three calls: field, icon and number.
    if (draws_.empty() || draws_.back().shader != shader || draws_.back().texture != texture)
      draws_.push_back({shader, texture});
    return draws_.back();
  }

  std::optional<Rect> view_;
  float softness_;
  std::vector<Quads> draws_;
};

// Things to carry, in a sheet of 3 x 2: a bottle, a jade, a coin; a sword, a scroll, a peach.
class Icons {
 public:
  static Color paint(Vec2 p) {
    const Vec2 cell = p * Vec2(3, 2);
    // v runs upwards but icons count from the upper row, hence the 1 minus. p = (0.5, 0.25) gives
    // cell (1.5, 0.5), so icon 1 + 3 = 4.
    const int icon = int(cell.x) + 3 * (1 - int(cell.y));
    // Place within the icon, from -1 to 1 each way with 0 in the middle.
    const Vec2 q = (cell - glm::floor(cell)) * 2.0f - 1.0f;
    Color c{0, 0, 0, 0};
    // Later layers cover earlier ones, so each icon starts with its dark outline. Alpha only
    // grows: a layer never cuts a hole into what lies below.
    const auto lay = [&](float inside, Color color) {  // how far within its outline, in shares of the icon
      const float a = glm::smoothstep(-0.015f, 0.015f, inside) * color.a;
      c = {glm::mix(c.r, color.r, a), glm::mix(c.g, color.g, a), glm::mix(c.b, color.b, a), std::max(c.a, a)};
    };
    const auto disc = [&](Vec2 at, float r) { return r - glm::length(q - at); };
    const auto box = [](Vec2 p, Vec2 at, Vec2 half) {
      const Vec2 d = half - glm::abs(p - at);
      return std::min(d.x, d.y);
    };
    // A highlight left of the middle and a little above it, 0.35 at its brightest and gone at a
    // distance of 0.625.
    const float shine = 0.35f * std::max(0.0f, 1 - glm::length(q - Vec2(-0.25f, 0.15f)) * 1.6f);
    const Color line{0.12f, 0.09f, 0.1f, 1};
    if (icon == 0) {
      // The larger of two insides joins the shapes, here belly and neck; the smaller one keeps
      // what they share, as where the liquid below is cut level at 0.02.
      lay(std::max(disc({0, -0.2f}, 0.62f), box(q, {0, 0.5f}, {0.2f, 0.32f})), line);
      lay(std::max(disc({0, -0.2f}, 0.55f), box(q, {0, 0.5f}, {0.14f, 0.3f})), {0.75f, 0.86f, 0.9f, 1});
      lay(std::min(disc({0, -0.2f}, 0.48f), 0.02f - q.y), {0.85f + shine, 0.2f + shine, 0.22f + shine, 1});
      lay(box(q, {0, 0.72f}, {0.2f, 0.09f}), {0.6f, 0.38f, 0.2f, 1});
    } else if (icon == 1) {
      lay(disc({0, 0}, 0.72f), line);
      lay(disc({0, 0}, 0.66f), {0.3f + shine, 0.72f + shine, 0.5f + shine, 1});
      lay(disc({0, 0}, 0.3f), {0.17f, 0.5f, 0.35f, 1});
      lay(disc({0, 0}, 0.24f), line);
    } else if (icon == 2) {
      lay(disc({0, 0}, 0.72f), line);
      lay(disc({0, 0}, 0.67f), {0.98f, 0.8f + shine, 0.35f + shine, 1});
      lay(disc({0, 0}, 0.55f), {0.85f + shine, 0.6f + shine, 0.2f + shine, 1});
      lay(box(q, {0, 0}, {0.2f, 0.2f}), line);
    } else if (icon == 3) {
      // Axes turned by 45 degrees, so the sword can be built upright along r.y and appears on the
      // diagonal, its tip at the upper right.
      const Vec2 r{(q.x - q.y) * 0.7071f, (q.x + q.y) * 0.7071f};
      lay(std::min(box(r, {0, 0.2f}, {0.14f, 0.75f}), (0.95f - r.y - std::abs(r.x)) * 0.7f), line);
      lay(std::min(box(r, {0, 0.2f}, {0.09f, 0.7f}), (0.88f - r.y - std::abs(r.x)) * 0.7f),
          r.x < 0 ? Color{0.92f, 0.97f, 1, 1} : Color{0.6f, 0.73f, 0.82f, 1});
      lay(box(r, {0, -0.5f}, {0.3f, 0.08f}), {0.95f, 0.76f, 0.35f, 1});
      lay(box(r, {0, -0.75f}, {0.07f, 0.2f}), {0.55f, 0.2f, 0.2f, 1});
    } else if (icon == 4) {
      lay(box(q, {0, 0}, {0.56f, 0.62f}), line);
      lay(box(q, {0, 0}, {0.5f, 0.56f}), {0.93f, 0.86f, 0.68f, 1});
      for (float y : {0.25f, 0.05f, -0.15f}) lay(box(q, {0, y}, {0.34f, 0.025f}), {0.5f, 0.4f, 0.3f, 1});
      for (float y : {0.58f, -0.58f}) lay(box(q, {0, y}, {0.72f, 0.1f}), {0.62f, 0.25f, 0.2f, 1});
    } else {
      lay(std::max(disc({-0.18f, -0.1f}, 0.5f), disc({0.18f, -0.1f}, 0.5f)), line);
      lay(std::max(disc({-0.18f, -0.1f}, 0.44f), disc({0.18f, -0.1f}, 0.44f)),
          {1, 0.55f + shine + 0.2f * q.y, 0.5f + shine, 1});
      lay(std::min(disc({0.3f, 0.25f}, 0.42f), disc({0.1f, 0.75f}, 0.4f)), {0.35f, 0.6f, 0.28f, 1});
    }
    return c;
  }
  // The reverse of the count in paint(): icon 4 lies at x = 1/3 in the lower row, icon 1 at the
  // same x in the upper one.
  static Rect part(int icon) { return {float(icon % 3) / 3, icon < 3 ? 0.5f : 0, 1 / 3.0f, 0.5f}; }
};

class InterfaceView : public ShaderTest {
 protected:
  void SetUp() override {
    registerPlatformClasses();
    ShaderTest::SetUp();
    setResolution(1280, 720, false);
    presentScreen();
  }
  static Texture* art(const char* name) { return builtIn().load<Texture>(name); }

  // A rounded field with a bright edge.
  static Ref<Texture2D> field() {
    return paint(48, [](Vec2 p) {
      // Zero in a middle of 32 x 32 pixels; beyond it, the distance in pixels, 8 at the border.
      // The rounding fits into the outer 8 pixels, so borders of 16 keep it whole when the field
      // is stretched.
      const Vec2 d = glm::max(glm::abs(p - 0.5f) * 48.0f - 16.0f, Vec2(0.0f));
      const float out = glm::length(d);
      const float edge = glm::smoothstep(5.2f, 6.2f, out), light = glm::mix(0.5f + 0.14f * p.y, 1.0f, edge);
      return Color{light, light, light, glm::smoothstep(8.0f, 7.0f, out)};
    });
  }
};

TEST_F(InterfaceView, ABagWithAListThatScrolls) {
  Camera& camera = addCamera();
  // Half the height of the screen, which makes one unit one pixel, with the origin in the middle.
  camera.orthographicSize = 360;
  camera.cullingMask = 1;
  const auto icons = paint(384, &Icons::paint, true), slot = field();
  icons->setFilterMode(FilterMode::Trilinear);
  const Vec4 corners(16, 16, 16, 16);

  Panel world;
  world.picture({-720, -360, 1440, 720}, art("start/background"), {0.5f, 0.52f, 0.56f, 1});
  world.finish();

  Panel player;
  player.picture({-624, 262, 300, 82}, slot.get(), {0.07f, 0.12f, 0.17f, 0.85f}, {0, 0, 1, 1}, corners);
  player.picture({-616, 270, 66, 66}, slot.get(), {0.8f, 0.62f, 0.35f, 1}, {0, 0, 1, 1}, corners);
  player.picture({-611, 275, 56, 56}, icons.get(), Color::white(), Icons::part(5));
  player.text({-538, 315}, "云中客", 20, kInk, -1, FontStyle::Bold);
  player.text({-336, 315}, "Lv.42", 18, kGold, 1);
  for (const auto& [y, share, color] :
       {std::tuple{294.0f, 0.82f, Color{1, 0.42f, 0.36f, 1}}, {278.0f, 0.56f, {0.5f, 0.85f, 1, 1}}}) {
    // This part lies in the flat middle of the field, so neither the bright edge nor the rounding
    // shows in so thin a bar.
    player.picture({-540, y, 206, 12}, slot.get(), {0.02f, 0.04f, 0.06f, 1}, {0.3f, 0.3f, 0.4f, 0.4f});
    // One unit inside the dark bar on the left. A share of 0.82 fills 167 of 204 units and ends at
    // about x = -372.
    player.picture({-539, y + 1, 204 * share, 10}, art("start/bar_fill"), color, {0.6f, 0, 0.3f, 1});
  }
  player.finish();

  const Rect window{-420, -318, 960, 600};
  Panel frame;
  frame.picture(window, art("start/panel"), Color::white(), {0, 0, 1, 1}, {50, 50, 50, 80});
  frame.text({window.x + window.width / 2, 224}, "背  包", 28, kGold, 0, FontStyle::Bold);
  const char* tabs[] = {"全部", "装备", "丹药", "杂物"};
  for (int i = 0; i < 4; ++i) {
    const float x = -380 + 126 * float(i);
    frame.picture({x, 148, 118, 40}, art(i ? "start/button_dark" : "start/button"));
    frame.text({x + 59, 161}, tabs[i], 19, i ? kQuiet : kInk, 0);
  }
  // Before the list and the details are finished, so that both lie on top of the window.
  frame.finish();

  // The list is scrolled by half a row: it fades out above and below.
  const Rect view{-384, -262, 510, 396};
  Panel list(view, 26);
  const Color ranks[] = {
      {0.55f, 0.62f, 0.66f, 1}, {0.4f, 0.75f, 0.5f, 1}, {0.4f, 0.62f, 0.95f, 1}, {0.8f, 0.5f, 0.95f, 1}};
  for (int i = 0; i < 30; ++i) {
    // Fields of 94 with gaps of 7, five to a row. The first row spans 84 to 178 while the view
    // ends at 134, so it is cut; the last of the six rows falls wholly below the view.
    const Vec2 at{view.x + 4 + 101 * float(i % 5), view.yMax() - 50 - 101 * float(i / 5)};
    // Formulas instead of chance: the icons and ranks look mixed but are the same in each run.
    const int icon = (i * i + i / 5 * 2) % 6;
    list.picture({at.x, at.y, 94, 94}, slot.get(), ranks[(i * 5 + i / 3) % 4], {0, 0, 1, 1}, corners);
    list.picture({at.x + 11, at.y + 13, 72, 72}, icons.get(), Color::white(), Icons::part(icon));
    // Swords have no number. Others show 1 to 99, since the product is taken modulo 99 before the
    // 1 is added: entry 8 gives 104 % 99 + 1 = 6.
    if (icon != 3) list.text({at.x + 86, at.y + 9}, std::to_string(1 + i * 13 % 99), 16, Color::white(), 1);
  }
  list.finish();

  Panel detail;
  detail.picture({146, -262, 356, 452}, slot.get(), {0.1f, 0.17f, 0.22f, 0.9f}, {0, 0, 1, 1}, corners);
  detail.picture({166, 74, 96, 96}, slot.get(), ranks[3], {0, 0, 1, 1}, corners);
  detail.picture({176, 84, 76, 76}, icons.get(), Color::white(), Icons::part(3));
  detail.text({278, 142}, "青霜剑", 26, ranks[3], -1, FontStyle::Bold);
  detail.text({278, 112}, "长剑 · 需要等级 40", 17, kQuiet);
  detail.text({278, 84}, "战力 3680", 19, kGold);
  detail.text({170, 34}, "攻击    +426\n会心    +5.2%\n身法    +38", 19);
  detail.text({170, -72}, "剑身如秋水，出鞘时霜气逼人。\n相传为云山剑阁所铸，\n夜半能闻龙吟。", 18, kQuiet);
  detail.picture({160, -246, 160, 50}, art("start/button_dark"));
  detail.text({240, -229}, "强化", 21, kInk, 0);
  detail.picture({328, -246, 160, 50}, art("start/button"));
  detail.text({408, -229}, "装备", 21, kInk, 0);
  detail.finish();

  const Picture picture = drawFrame();
  expectPixels(picture, {});
  const auto bright = [&](int x, int y) {  // from the middle of the screen
    const Color32 c = pixel(picture, x + 640, y + 360);
    return int(c.r) + c.g + c.b;
  };
  // Down the left edge of a column, between whose fields nothing else shines.
  EXPECT_GT(bright(-375, 100), 200) << "a field in the list";
  EXPECT_LT(bright(-375, 128), bright(-375, 100) * 3 / 4) << "half faded at its end";
  // The first row reaches up to 178, and the fifth spans -320 to -226. Both dark points so lie on
  // fields that only the clipping hides.
  EXPECT_LT(bright(-375, 138), 150) << "gone above it";
  EXPECT_LT(bright(-375, -268), 150) << "and below it";
  // Both points lie in the upper bar, one in its filled part and one beyond the end of the fill.
  EXPECT_GT(bright(-500, 299), bright(-345, 299) + 200) << "the bar is filled to four fifths";
}

}  // namespace
}  // namespace platform
