// The short form of views, and atlases.
#include "components/picking/Collider2DQuick.h"
#include "platform/assets/bundle.h"
#include "platform/gfx/texture/texture.h"
#include "tests/ui/views/view_world.h"
#include "ui/controls/UIScrollBar.h"
#include "ui/lists/UIScrollView.h"
#include "ui/panels/UIPanel.h"
#include "ui/sprites/UISprite.h"
#include "ui/tweens/UIPlayOnEvent.h"

namespace client {
namespace {

// Checks how packViews turns views written in their short form into bundles, and what it says when
// a source is wrong. The first test hands it one broken source at a time and compares the text of
// the SourceError that comes back. The second packs a part and a view that uses it twice, opens
// the resulting bundles and reads the loaded objects, then holds the packed atlas against the
// picture files that it was made from. Both pass their sources as a map from a view's name to its
// text.
TEST(ViewPacking, MistakesAreToldByFileAndLine) {
  // The first of a pair is placed inside a node called "child", the second is the message that
  // must follow the file and line. An entry may hold two members where the fault needs both, such
  // as a PropertyBinding that points to a UIToggle.
  const std::pair<const char*, const char*> cases[] = {
      {R"("UISprit": {})", "there is no component \"UISprit\""},
      {R"("UISprite": {"width": 3})", "UISprite has no field \"width\"; is it \"mWidth\"?"},
      {R"("UISprite": {"mWidth": "wide"})", "mWidth: expected a whole number"},
      {R"("UISprite": {"mType": "sliced"})", "mType can't be \"sliced\", but eSimple, eSliced"},
      {R"("UISprite": {"mColor": "red"})", "\"red\" is no colour"},
      {R"("use": "parts/sprite", "UISprite": {"mSpriteName": "buton"})",
       "the atlas \"common\" has no sprite \"buton\""},
      {R"("UISprite": {"mAtlas": "@comon"})", "there is no UIAtlas \"comon\""},
      {R"("UILabel": {"mTrueTypeFont": "@common"})", "\"common\" is no Font"},
      {R"("UILabel": {"mTrueTypeFont": "@serif"})", "there is no Font \"serif\""},
      {R"("UITexture": {"mTexture": "@glow"})", "the picture \"glow\" must have the type uitex"},
      {R"("UITexture": {"mTexture": "@pictures:glow"})", "there is no Texture \"pictures\""},
      {R"("UISprite": {"leftAnchor": {"target": "#nobody"}})", "there is no node \"nobody\""},
      {R"("AutoBoxCollider": {"background": "#"})", "the node \"child\" has no UISprite"},
      {R"("UIToggle": {}, "PropertyBinding": {"source": {"mTarget": "#.UIToggle", "mName": "Value"}})",
       "UIToggle has no member \"Value\"; is it \"value\"?"},
      {R"("bind": "UILabel")", "the node has no UILabel to bind"},
      {R"("bind": {"a": true, "id": true})", "scripts can't call a part \"id\""},
      {R"("position": [1, 2])", "a node has no \"position\""},
      {R"("pos": [1])", "pos needs two or three numbers"},
      {R"("use": "parts/none")", "there is no file views/parts/none.view.json"},
      {R"("active": false "layer": 5)", "a comma or } is missing"},
      {R"("active": no)", "no is no value"},
      {R"("children": [{}])", "the node needs a \"name\""},
  };
  // Yields "nothing" when packing succeeds, so a mistake that is no longer noticed shows up as a
  // wrong text.
  const auto fault = [](const std::map<std::string, std::string>& views) -> std::string {
    try {
      packViews(views, true);
      return "nothing";
    } catch (const SourceError& e) {
      // Cuts the folders off the part before the first colon and joins the rest on again, so the
      // expected texts don't depend on where the sources lie. The text must hold a colon.
      return fileName(std::string(e.what()).substr(0, std::string(e.what()).find(':'))) + std::strchr(e.what(), ':');
    }
  };
  for (const auto& [member, message] : cases) {
    const std::string told =
        fault({{"bag", "// a view\n{\"children\": [{\"name\": \"child\",\n" + std::string(member) + "\n}]}"}});
    // Compares only the beginning, since a message may go on, for instance with further values of
    // an enum.
    EXPECT_TRUE(told.starts_with("bag.view.json:3: " + std::string(message))) << told;
  }
  // A fault inside a part is told with the part's file and line, not with those of the view that
  // uses it.
  EXPECT_EQ(fault({{"bag", R"({"use": "parts/own"})"}, {"parts/own", "{\n\"Nothing\": {}}"}}),
            "own.view.json:2: there is no component \"Nothing\"");
  EXPECT_EQ(fault({{"bag", R"({"use": "parts/own"})"}, {"parts/own", R"({"use": "parts/own"})"}}),
            "own.view.json:1: views/parts/own.view.json uses itself");
}

TEST(ViewPacking, PartsAreWorkedInAndDefaultsFilled) {
  const std::vector<PackedView> packed = packViews({
      {"parts/tile", R"({"use": "parts/sprite", "UISprite": {"mWidth": 40, "mPivot": "eLeft"}, "BoxCollider2DQuick": {},
                         "UIPlayTween": {"tweenTarget": "#mark"}, "children": [{"name": "mark", "UIWidget": {}}]})"},
      {"bag", R"({"children": [
         {"name": "a", "use": "parts/tile", "UIScrollBar": {}},
         {"name": "b", "use": "parts/tile", "UISprite": {"mSpriteName": "window", "mColor": "#ff000080"},
          "BoxCollider2DQuick": null, "children": [{"name": "more"}, {"name": "mark", "pos": [3, 4]}]},
         {"name": "page", "UIPanel": {}, "UIScrollView": {}, "children": [
           {"name": "wheel", "UIPanel": {}, "UIScrollView": {}, "children": [{"name": "hours", "UICenterOnChild": {}}]}]}]})"},
  });
  std::vector<Ref<Bundle>> bundles;
  for (const PackedView& one : packed) bundles.push_back(Bundle::open(one.file, "a scrambled name"));
  // The bundle is looked up by its id here, so it has to be opened by the loop above first.
  const Transform& root = Bundle::withId("bag")->load<SceneObject>("bag")->transform();
  const SceneObject &a = root.child(0).object(), &b = root.child(1).object();
  EXPECT_EQ(packed.back().yield.needs, std::vector{packed[4].row->m_ResID});

  // The part gives no size for its collider, so it is taken from the sprite: 40 wide as the part
  // says. With the pivot at the left the sprite reaches from 0 to 40, which puts the middle at 20.
  EXPECT_EQ(a.get<BoxCollider2DQuick>()->size, Vec2(40, 100));
  EXPECT_EQ(a.get<BoxCollider2DQuick>()->offset, Vec2(20, 0));
  EXPECT_EQ(a.get<UIScrollBar>()->Value(), 0) << "its list opens at the top";
  const Transform& page = root.child(2);
  EXPECT_TRUE(page.object().get<UIScrollView>()->iOSDragEmulation);
  EXPECT_FALSE(page.child(0).object().get<UIScrollView>()->iOSDragEmulation) << "its first item would cling";
  EXPECT_FALSE(b.get<BoxCollider2DQuick>());
  UISprite& sprite = *b.get<UISprite>();
  // The width of 40 comes from the part although "b" has a UISprite of its own: members are merged
  // field by field. Neither source gives a depth or a layer.
  EXPECT_EQ(std::tuple(sprite.width(), sprite.depth(), b.layer()), std::tuple(40, 2, 5));
  EXPECT_EQ(toBytes(sprite.color()), (Color32{255, 0, 0, 128}));
  // "b" repeats the name "mark", which changes the part's child instead of adding a second one,
  // and the part's "#mark" still finds it.
  EXPECT_EQ(b.get<UIPlayTween>()->tweenTarget->transform().localPosition(), Vec3(3, 4, 0));
  // The part's children stand first, so "more" comes second although "b" lists it before "mark".
  EXPECT_EQ(b.transform().child(1).name(), "more");

  // Every sprite lies on the sheet as its file has it, with its edge repeated around it.
  UIAtlas& atlas = *sprite.atlas();
  EXPECT_EQ(atlas.GetSprite("window")->borderTop, 74);
  const auto& sheet = static_cast<Texture2D&>(*atlas.texture());
  const std::vector<Color32> pixels = sheet.getPixels32();
  for (const auto& data : atlas.spriteList()) {
    const Picture file = decodePicture(readFile("demo/content/atlases/common/" + data->name + ".png"));
    int wrong = 0;
    for (int y = -2; y < file.height + 2; ++y)
      for (int x = -2; x < file.width + 2; ++x) {
        // Clamping leads a pixel outside the picture back to the nearest edge: in a width of 10, x
        // = -2 reads column 0 and x = 11 reads column 9.
        const int own = std::clamp(y, 0, file.height - 1) * file.width + std::clamp(x, 0, file.width - 1);
        // The sprite's y counts down from the top of the sheet, the rows of pixels up from the
        // bottom. On a sheet 256 high, a sprite 20 high at y = 10 has its lowest row at 256 - 10 -
        // 20 = 226.
        const int row = sheet.height() - data->y - data->height + y;
        wrong += pixels[size_t(row * sheet.width() + data->x + x)].a != file.pixels[size_t(own) * 4 + 3];
      }
    EXPECT_EQ(wrong, 0) << data->name;
  }
  for (const Ref<Bundle>& bundle : bundles) bundle->unload(true);
}

}  // namespace
}  // namespace client
