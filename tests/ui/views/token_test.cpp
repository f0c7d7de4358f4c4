// Components of the interface in token files, and the file that holds many such templates.
#include "components/picking/Collider2DQuick.h"
#include "core/GF.h"
#include "demo/pack/TemplateFile.h"
#include "engine/Classes.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/object/clone.h"
#include "resources/templates/MasterCopy.h"
#include "resources/ui/UIDataResource.h"
#include "resources/ui/UIScriptConstructor.h"
#include "tests/resources/resource_world.h"
#include "ui/controls/MyMenuList.h"
#include "ui/sprites/UIAtlas.h"
#include "ui/sprites/UISprite.h"
#include "ui/sprites/UITexture.h"
#include "ui/text/fonts/UIFont.h"
#include "ui/views/PrefabBinder.h"
#include "ui/views/UIResource.h"

namespace client {
namespace {

using T = ResourceToken;

// Writes whole numbers, floats, flags and texts as they come.
template <class... A>
Bytes block(const A&... parts) {
  KerrowStream out;
  // The order of the tests matters: a bool or a float also converts to int32_t, so both are caught
  // before the whole numbers. A char such as 'a' goes out as a full int. Bytes are appended with
  // nothing added, which lets one block be nested in another.
  const auto write = [&out]<class P>(const P& part) {
    if constexpr (std::is_same_v<P, bool>)
      out.WriteBool(part);
    else if constexpr (std::is_same_v<P, float>)
      out.WriteFloat(part);
    else if constexpr (std::is_same_v<P, Bytes>)
      out.Write(part);
    else if constexpr (std::is_convertible_v<P, int32_t>)
      out.WriteInt(part);
    else
      out.WriteString(part);
  };
  (write(parts), ...);
  return out.PopBuffer();
}

class Tokens : public ResourceWorld {
 protected:
  // The class names that `component` writes can only be found again once the engine's classes are
  // registered.
  static void SetUpTestSuite() { registerEngineClasses(); }
  ~Tokens() override { destroyNow(node); }

  // On `node`, which is the template's object 7.
  Component* make(const Bytes& data) {
    // Runs the constructor's steps in their order: parse the block, resolve its resources from
    // `needed`, create the component, then fill in its fields. Null means that one of the first
    // two steps refused the block. Each call adds another component to the same `node`.
    const auto script = OutterScriptHelper::GetConstructor(T::FLAG_GAMEOBJECT_UI_SCRIPT_TOKEN);
    if (!script->LoadData(KerrowStream(data)) || !script->LoadRelativeResource(needed)) return nullptr;
    node->setActive(false);
    InstantiatedObjects master;
    Component* made = script->Instantiate(*node, master);
    // References are looked up by id in this table, so it has to be complete before
    // SetDataToInstantiate. An id other than 7 or 8, such as the 55 used below, is unknown.
    master.dInstantiatedObjects = {{7, node.get()}, {script->nObjectId = 8, made}};
    script->SetDataToInstantiate(master);
    return made;
  }
  template <class C, class... A>
  static Bytes component(int32_t fields, const A&... parts) {
    // The head is the class, the object's name, the enabled flag and the number of fields. Each
    // field then follows as name, token and value, and `fields` must agree with how many are
    // passed.
    return block(classOf<C>().name(), "named", true, fields, parts...);
  }

  NeededResources needed;
  const Ref<SceneObject> node = SceneObject::make("node");
};

TEST_F(Tokens, ValuesRecordsAndReferencesReachClones) {
  // A token decides what is read after it. An enumeration is written as type, member and number,
  // and the name decides: eTop is expected although 99 stands beside it. A record gives its class
  // and its own field count first.
  const auto* texture = as<UITexture>(make(component<UITexture>(
      4, "mWidth", 522, 64, "mRect", 613, 0.f, 0.5f, 1.f, 0.25f, "mPivot", 539, "ePivot", "eTop", 99,  //
      "leftAnchor", 611, classOf<AnchorPoint>().name(), 1, "absolute", 522, 12)));
  ASSERT_TRUE(texture) << errors[0];
  EXPECT_EQ(std::tuple(texture->width(), texture->uvRect().y, texture->pivot()), std::tuple(64, 0.5f, ePivot::eTop));

  const std::string variable = classOf<PrefabVariable>().name();
  // A list names its element class once, and then each element repeats the class with its field
  // count: three fields in the first, one in the second. Id 55 isn't in the table, which is
  // reported without refusing the component.
  ASSERT_TRUE(make(component<PrefabBinder>(1, "Variables", 605, 611, 2, variable,  //
                                           variable, 3, "Id", 522, 1, "gObj", 606, 7, "TypeName", 525, "SceneObject",
                                           variable, 1, "gObj", 606, 55)));
  EXPECT_EQ(errors, std::vector<std::string>{"none中gObj引用了外部UI实例id（55)"});
  // A reference to the template's own object must point into the copy after cloning, so the
  // variable has to yield `copy` and not `node`.
  SceneObject& copy = *clone(*node);
  EXPECT_EQ(copy.name(), "named");
  EXPECT_EQ(copy.get<PrefabBinder>()->Variables.at(0)->Component(), &copy);
  // The fixture destroys only `node`, so the copy has to go here.
  destroyNow(&copy);
}

TEST_F(Tokens, AFontBringsItsGlyphsAndSymbols) {
  const std::string font = classOf<BMFont>().name(), glyph = classOf<BMGlyph>().name(),
                    symbol = classOf<BMSymbol>().name();
  // The count 2 at the front covers mFont and mSymbols; mSize and mSaved belong to the nested
  // record. Kerning is a flat list of pairs, the next character and then the amount, so 'b', -3 is
  // read back as GetKerning('b') == -3.
  auto* made =
      as<UIFont>(make(component<UIFont>(2, "mFont", 611, font, 2, "mSize", 522, 20, "mSaved", 605, 611, 1, glyph,  //
                                        glyph, 2, "index", 522, 'a', "kerning", 605, 522, 2, 'b', -3,              //
                                        "mSymbols", 605, 611, 1, symbol, symbol, 1, "sequence", 525, ":)")));
  ASSERT_TRUE(made) << errors[0];
  EXPECT_EQ(made->bmFont()->charSize(), 20);
  EXPECT_EQ(made->bmFont()->GetGlyph('a')->GetKerning('b'), -3);
  EXPECT_EQ(made->symbols().at(0)->sequence, ":)");
}

TEST_F(Tokens, WhatIsWorkedOutAnewIsDropped) {
  // Ten of the eleven fields are dropped, yet each must be read to its exact end, nested lists and
  // records included. mWidth stands last for that reason: it only comes out as 64 if nothing
  // before it was misjudged.
  const auto* texture = as<UITexture>(make(component<UITexture>(
      11, "isRectRender", 531, false, "panelIndex", 522, 7, "mAwakeColor", 526, 1.f, 0.f, 0.f, 1.f,  //
      "panel", 606, 7, "mOldV0", 539, "Kind", "Member", 3, "mTrans", 607, 55, "drawCall", 612, 55, 20, "geometry", 611,
      "Geometry", 2, "verts", 605, 527, 1, 1.f, 2.f, "owner", 606, 7,  //
      "mChildren", 605, 606, 2, "Widget", 7, -1,                       //
      "mCorners", 605, 611, 2, "Corner", "Corner", 1, "x", 522, 1, "Corner", 0, "mWidth", 522, 64)));
  ASSERT_TRUE(texture) << errors[0];
  // The written false and 7 must not arrive; both members keep the values they have without the
  // block.
  EXPECT_EQ(std::tuple(texture->isRectRender, texture->panelIndex, texture->width()), std::tuple(true, -1, 64));
}

TEST_F(Tokens, ListsAndResourcesAreReadByteForByte) {
  using namespace std::string_view_literals;
  // Takes a string_view because the texts contain zero bytes, at which a plain C string would end.
  const auto bytes = [](std::string_view text) { return ByteView(text).copy(); };
  // A list of objects has a text before its ids; -1 is an empty entry, an unknown id none.
  const auto* menu = as<MyMenuList>(
      make(bytes("\x1b\0PlumeExtend.List.MyMenuList\1\0m\0\1\0\0\0"
                 "\x0a\0triggerObj\x5d\2\0\0\x5e\2\0\0\3\0\0\0\2\0Go\xff\xff\xff\xff\x63\0\0\0\7\0\0\0"sv)));
  ASSERT_TRUE(menu) << errors[0];
  EXPECT_FALSE(menu->enabled());
  // The empty entry keeps its place as null, while the unknown 99 leaves no place at all, so
  // `node` comes second.
  EXPECT_EQ(menu->triggerObj, (std::vector<Ref<SceneObject>>{nullptr, node}));
  EXPECT_EQ(errors, std::vector<std::string>{"m中triggerObj引用了外部UI实例id（99)"});

  const auto* polygon = as<PolygonCollider2DQuick>(make(component<PolygonCollider2DQuick>(
      1, bytes("\x08\0m_points\x5d\2\0\0\x0f\2\0\0\1\0\0\0\0\0\x80\x3f\0\0\0\xc0"sv))));
  ASSERT_TRUE(polygon);
  EXPECT_EQ(polygon->m_points, std::vector{Vec2(1, -2)});

  struct Atlas : UISharedResource {
    // The last argument is the resource id, 300, by which the sprite's fields ask for the atlas.
    Atlas() : UISharedResource(std::make_shared<ResInfo>("a", "", 1, eResType::eUIAtlas, 0, 300), classOf<UIAtlas>()) {}
    using UISharedResource::SetGameObject;
  };
  const auto resource = std::make_shared<Atlas>();
  const UIAtlas& atlas = node->add<UIAtlas>();
  resource->SetGameObject(node.get());
  // LoadRelativeResource finds resources here; an id that was never added, like 1234 in
  // ABadBlockIsRefused, makes it fail.
  needed.Add(resource);
  auto* sprite = as<UISprite>(make(component<UISprite>(1, bytes("\6\0mAtlas\x61\2\0\0\x2c\1\0\0"sv))));
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->atlas(), &atlas);

  // A field that can't hold the resource is passed over alone.
  errors.clear();
  // mWidth can't take a resource. That is reported once, the component is still made, and the
  // mAtlas field after it is still set.
  sprite = as<UISprite>(make(component<UISprite>(2, "mWidth", 607, 300, "mAtlas", 609, 300)));
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->atlas(), &atlas);
  EXPECT_EQ(errors, std::vector<std::string>{"逻辑错误，域类型不对应 named"});
}

TEST_F(Tokens, ABadBlockIsRefused) {
  const std::string variable = classOf<PrefabVariable>().name();
  const std::pair<Bytes, const char*> cases[] = {
      {block("Nobody", "", true, 0), "there is no component class"},
      {component<UITexture>(1, "mNone", 522, 1), "不存在属性 mNone"},
      {component<UITexture>(1, "mWidth", 533, 0), "时遭遇未知的Token533 域 mWidth"},
      {component<UITexture>(1, "mWidth", 606, 7), "域类型不对应"},
      {component<UITexture>(1, "mPivot", 539, "ePivot", "eNowhere", 0), "域类型不对应"},
      {component<UITexture>(1, "mTexture", 607, 1234), "perfab has 1234 resource"},
      {component<UITexture>(1, "mWidth", 522), "cut short"},
      {component<UITexture>(1, "panel", 533, 0), "the value of panel can't be read"},
      {component<UITexture>(1, "panel", 611, "Panel", INT32_MAX), "the value of panel can't be read"},
      {component<UITexture>(1, "leftAnchor", 611, variable, 0), "doesn't fit its field"},
      {component<PrefabBinder>(1, "Variables", 605, 611, 1, variable, variable, 1, "Id", 539), "读取UI脚本数据集"},
  };
  for (const auto& [data, message] : cases) {
    // The errors pile up over the cases, so they are emptied for each one to let the count of
    // exactly one hold.
    errors.clear();
    EXPECT_FALSE(make(data)) << message;
    EXPECT_EQ(errorsWith(message), 1) << message;
  }
  // With a field that is kept, an absurd element count throws instead of returning null, unlike
  // the dropped `panel` in the table above.
  EXPECT_THROW(make(component<PrefabBinder>(1, "Variables", 605, 611, INT32_MAX)), std::exception);
}

TEST_F(Tokens, AnEmptyListOfAnUnknownKindIsOnlyReported) {
  // With a count of 0 there are no elements to read, so the unknown token 1234 costs only a report
  // and the component is still made.
  const auto* polygon =
      as<PolygonCollider2DQuick>(make(component<PolygonCollider2DQuick>(1, "m_points", 605, 1234, 0)));
  ASSERT_TRUE(polygon);
  EXPECT_TRUE(polygon->m_points.empty());
  EXPECT_EQ(errors, std::vector<std::string>{"逻辑错误，错误的Token:1234"});
}

TEST_F(Tokens, ARendererNeedsItsMeshAndItsMaterial) {
  MeshRendererConstructor renderer;
  EXPECT_FALSE(renderer.LoadRelativeResource(needed));
  renderer.mesh = create<Mesh>();
  // With the mesh present the check gets as far as the material, so each failing call leaves a
  // different error.
  EXPECT_FALSE(renderer.LoadRelativeResource(needed));
  destroyNow(renderer.mesh);
  EXPECT_TRUE(SpriteRendererConstructor().LoadRelativeResource(needed));
  EXPECT_EQ(errors,
            (std::vector<std::string>{"resource has unsolved mesh error", "resource has unsolved material error"}));
}

TEST_F(Tokens, TheDataBundleBuildsWhatIsAskedFiveAtATime) {
  const Bytes one = WriteTemplate(*node, TemplateForm::Split, [](const Object&) { return -1; });
  Bytes file = block(6);
  // The file is the number of entries, then key, size and template for each. Every round copies
  // the file so far and appends one entry.
  for (int32_t key = 1; key <= 6; ++key) file = block(file, key, int32_t(one.size()), one);
  const auto data = std::make_shared<UIDataResource>(std::make_shared<ResInfo>("ui", "", 1, eResType::eUIData, 0, 18));
  UIInstBundle bundle;
  const auto built = [&] {
    int count = 0;
    for (int32_t key = 1; key <= 6; ++key) count += data->TryGetUIInstBundle(key, bundle);
    return count;
  };
  EXPECT_EQ(built(), 0);
  data->SkipCompressOnSetStream = true;
  data->SetStream(std::make_shared<KerrowStream>(file));
  // With no time allowed, a call still builds a batch of five: 0 become 5 and the call returns
  // false, then 5 become 6 and it returns true.
  for (const int before : {0, 5}) {
    EXPECT_EQ(built(), before);
    EXPECT_EQ(data->UIDataLoadProgress(), 0);
    EXPECT_EQ(data->LoadCustomByTimeOut(GF::RealTimer(), 0), before == 5);
  }
  EXPECT_EQ(built(), 6);
  EXPECT_EQ(bundle.UIInstantiates->Root()->name(), "node");
  EXPECT_FALSE(data->TryGetUIInstBundle(9, bundle));
  // Only the request for 9, made after loading has finished, is reported; the earlier requests for
  // keys not yet built failed silently.
  EXPECT_EQ(errors, std::vector<std::string>{"不存在的Id 9请检查打包报错log"});
}

}  // namespace
}  // namespace client
