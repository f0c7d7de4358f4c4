/*
 * Puts objects, meshes, skeletons, fonts and hand-written token streams through the loaders and
 * compares what comes out with what went in. Whole templates take one path: WriteTemplate or raw
 * numbers give the bytes, CombinePrefabLoader reads them, MasterCopy takes the loader's result,
 * Build runs until it returns true, and Clone then gives the object to look at. Other cases call a
 * loader or a script constructor directly, fill in the data by hand, or go through the resource
 * table. Globals such as errors, shaders and textures are shared between the tests.
 */
#include "components/KerrowBehaviour.h"
#include "components/behaviours/LinkStrips.h"
#include "components/picking/Collider2DQuick.h"
#include "platform/gfx/skeleton2d/skeleton.h"
#include "render/BillBoardBehaviour.h"
#include "resources/loaders/CombinePrefabLoader.h"
#include "resources/loaders/FontLoaders.h"
#include "resources/templates/MasterCopy.h"
#include "resources/templates/ScriptConstructors.h"
#include "resources/types/TokenResources.h"
#include "tests/loading/figure.h"

using namespace client;

namespace {

using T = ResourceToken;

// A script with a field of every kind that files hold.
class Everything final : public KerrowBehaviour {
 public:
  bool yes = false;
  int32_t whole = 0;
  int16_t small = 0;
  float part = 0;
  double fine = 0;
  std::string text;
  Vec2 two;
  Vec3 three;
  Vec4 four;
  Quat turn;
  Color color;
  std::vector<int32_t> wholes;
  std::vector<float> parts;
  std::vector<std::string> texts;
  std::vector<Vec3> places;
  // Stays empty in the round trip; OldTemplates fills it from a bool array, one byte for each, so
  // true and false arrive as {1, 0}.
  std::vector<uint8_t> flags;
  // Ties the members to the names that files carry. The round trip loops over this list, so a
  // member left out here would not be compared.
  static void describe(ClassOf<Everything>& c) {
    using E = Everything;
    c.name("Everything").base<KerrowBehaviour>();
    c.save("yes", &E::yes).save("whole", &E::whole).save("small", &E::small).save("part", &E::part);
    c.save("fine", &E::fine).save("text", &E::text).save("two", &E::two).save("three", &E::three);
    c.save("four", &E::four).save("turn", &E::turn).save("color", &E::color).save("wholes", &E::wholes);
    c.save("parts", &E::parts).save("texts", &E::texts).save("places", &E::places);
    c.save("flags", &E::flags);
  }
};

class Loaders : public TemplateWorld {
 protected:
  // Hides the function of the same name in TemplateWorld, and gtest calls just this one, so the
  // base's has to be called by hand.
  static void SetUpTestSuite() {
    TemplateWorld::SetUpTestSuite();
    registerClass<Everything>();
    registerClass<BoxCollider2DQuick>();
    registerClass<PolygonCollider2DQuick>();
  }
  static StreamPtr reading(KerrowStream& written) { return std::make_shared<KerrowStream>(written.PopBuffer()); }
  // How many calls it takes when there is never any time.
  static int calls(ResourceLoaderBase& loader) {
    // Starts at one because the loop does not count the call that returns true: four times false
    // and then true gives 5.
    int count = 1;
    while (!loader.ProceedParsing(0, 0)) ++count;
    return count;
  }
};

TEST_F(Loaders, StopWhenTimeIsUpAndGoOnFromThere) {
  std::vector<const Transform*> bones;
  for (int i = 0; i < 25; ++i) {
    SceneObject* bone = SceneObject::make("bone" + std::to_string(i));
    // Bone i hangs on bone i / 2, so a parent is made before its children: 5 hangs on 2, 2 on 1
    // and 1 on 0. The list holds const pointers for WriteSkeleton, hence the cast.
    if (i) bone->transform().setParent(const_cast<Transform*>(bones[size_t(i) / 2]), Transform::Keep::Local);
    bone->transform().setLocalPosition({i, 1, 2});
    // Each bone turns by another angle, from 0 to 240 degrees, so a world position comes out right
    // only if the whole chain of parents does.
    bone->transform().setLocalEuler({0, 10.0f * float(i), 0});
    bones.push_back(&bone->transform());
  }
  KerrowStream skeleton;
  WriteSkeleton(skeleton, bones);
  JointLoader joints("skeleton", reading(skeleton), false);
  EXPECT_EQ(calls(joints), 5) << "version, ten bones, ten more, the rest, the end";
  ASSERT_TRUE(joints.IsVaild() && joints.IsFinifshed());
  const JointInstanceBundle made = joints.GetResult()->Instantiate(*SceneObject::make("root"));
  // The path starts below the first bone: bone0 is left out, and each name has a bar before it.
  EXPECT_EQ(made.vPaths[5], "|bone1|bone2|bone5");
  for (size_t i = 0; i < bones.size(); ++i)
    EXPECT_LT(glm::distance(made.vBone[i]->position(), bones[i]->position()), 1e-3f) << i;

  // Large enough that the mesh has a vertex 900 for the check of the weights, and that reading it
  // without time takes several calls.
  const Figure figure = makeFigure(750);
  const Mesh& body = *figure.root->getInChildren<SkinnedMeshRenderer>()->sharedMesh();
  KerrowStream file;
  WriteMesh(file, body);
  const StreamPtr stream = reading(file);
  for (const bool atOnce : {true, false}) {
    stream->Seek(0);
    MeshLoader loader("mesh", stream, atOnce);
    const int times = calls(loader);
    // A loader told to do it at once finishes in a single call even without time. The other one
    // needs more than one, but its steps must not get so small that it takes 40.
    EXPECT_EQ(times == 1, atOnce);
    EXPECT_LT(times, 40);
    const Mesh& mesh = *loader.GetResult();
    EXPECT_EQ(mesh.positions(), body.positions());
    EXPECT_EQ(mesh.triangles(), body.triangles());
    EXPECT_EQ(mesh.bindPoses(), body.bindPoses());
    EXPECT_EQ(mesh.bounds(), body.bounds());
    EXPECT_EQ(mesh.boneWeights()[900].bone[1], body.boneWeights()[900].bone[1]);
  }
}

TEST_F(Loaders, ScriptsKeepTheirFields) {
  SceneObject& object = *SceneObject::make("thing");
  auto& script = object.add<Everything>();
  script.yes = true;
  // -70000 does not fit into 16 bits and the 1e100 below not into a float, so a field stored too
  // narrow comes back changed.
  script.whole = -70000;
  script.small = -7;
  script.part = 1.5f;
  script.fine = 1e100;
  script.text = "文字";
  script.two = {1, 2};
  script.three = {1, 2, 3};
  script.four = {1, 2, 3, 4};
  script.turn = quatFromEuler({10, 20, 30});
  script.color = {0.1f, 0.2f, 0.3f, 0.4f};
  script.wholes = {1, -2};
  script.parts = {0.5f};
  script.texts = {"a", "b"};
  script.places = {{1, 2, 3}, {4, 5, 6}};
  script.setEnabled(false);
  // The callback answers -1 for every object, so nothing in this file is referred to as a resource
  // with a number.
  const Bytes file = WriteTemplate(object, TemplateForm::Combined, [](const Object&) { return -1; });
  CombinePrefabLoader loader("thing", std::make_shared<KerrowStream>(file), true);
  // With true as its last argument the loader reads the whole file in this one call, even though
  // it is given no time.
  loader.ProceedParsing(0, 0);
  ASSERT_TRUE(loader.IsVaild());
  MasterCopy master(loader.GetResult());
  // Build returns false as long as there is work left, and Clone has to wait until it is done.
  while (!master.Build(0, 1e9f)) {
  }
  const auto* copy = master.Clone(3)->get<Everything>();
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->object().layer(), 3);
  EXPECT_FALSE(copy->enabled());
  for (const Field* field : classOf<Everything>().fields())
    EXPECT_TRUE(field->type->equal(field->in(copy), field->in(&script))) << field->name;
}

// Those with a block of their own keep what it says.
TEST_F(Loaders, EffectsKeepTheirFields) {
  SceneObject& object = *SceneObject::make("effects");
  object.setActive(false);
  auto& trail = object.add<TrailBehaviour>();
  trail.billBoard = true;
  trail.colors = Gradient({{0, {1, 0, 0, 0}}, {1, {0, 1, 0, 0}}}, {{0, 1}, {0.5f, 0.3f}});
  trail.width = Curve::line(0, 1, 1, 0.5f);
  object.add<SmokeTrailBehaviour>().WidthSinCycle = 7;
  auto& bolt = object.add<LightingBoltBehaviour>();
  bolt.segementNum = {5, 6};
  bolt.height = {1, 2};
  bolt.randomRotate = {{0, 90}};
  bolt.randomXZ = {0.5f};
  object.add<LinkTargetBehaviour>().randomHeight = {{1, 2}, {3, 4}};
  object.add<BillBoardBehaviour>().m_uRotAxis = eBillBoardAxisType::eAxisY;
  auto& camera = object.add<Camera>();
  camera.orthographic = true;
  camera.orthographicSize = 7;
  camera.clearMode = ClearMode::Color;
  camera.background = {0, 1, 0, 1};
  camera.setViewport({0.5f, 0, 0.5f, 1});

  const Bytes file = WriteTemplate(object, TemplateForm::Combined, [](const Object&) { return -1; });
  CombinePrefabLoader loader("effects", std::make_shared<KerrowStream>(file), true);
  loader.ProceedParsing(0, 0);
  ASSERT_TRUE(loader.IsVaild());
  MasterCopy master(loader.GetResult());
  while (!master.Build(0, 1e9f)) {
  }
  const SceneObject& copy = *master.Clone(0);
  for (const Component* component : object.components()) {
    const ClassInfo& type = component->classInfo();
    const Component* copied = copy.get(type);
    ASSERT_TRUE(copied) << type.name();
    // Left out are types that cannot be compared, and references, since a reference in the copy
    // may rightly lead to another object than the one in the source.
    for (const Field* field : type.fields())
      if (field->type->equal && field->type->kind != Kind::Ref)
        EXPECT_TRUE(field->type->equal(field->in(copied), field->in(component))) << type.name() << "." << field->name;
  }
}

TEST_F(Loaders, ClipsPlayAsTheirAnimationSaid) {
  using enum WrapMode;
  // The state's mode wins unless it is Default, then the clip's, then the component's. In the
  // first row the clip's Loop beats Hold, in the second the state's Once beats both, and in the
  // third two Defaults leave PingPong.
  const struct {
    WrapMode clip, state, animation, played;
  } cases[] = {{Loop, Default, Hold, Loop}, {Loop, Once, Hold, Once}, {Default, Default, PingPong, PingPong}};
  for (const auto& c : cases)
    for (const bool listed : {true, false}) {
      const Ref<AnimationClip> spin = create<AnimationClip>(), nod = create<AnimationClip>();
      spin->setName("spin");
      spin->wrapMode = c.clip;
      spin->bind("", "Transform", "localEuler.y", Curve::line(0, 0, 2, 360));
      nod->setName("nod");
      SceneObject& object = *SceneObject::make("mill");
      auto& animation = object.add<Animation>();
      animation.wrapMode = c.animation;
      animation.addClip(*nod);
      animation.setDefaultClip(spin.get());
      // In the other round spin is the default clip without a name given in the list; the copy
      // still has a state for it, named after the clip.
      if (listed) {
        animation.addClip(*spin, "turn");
        animation.state("turn")->wrapMode = c.state;
        animation.state("turn")->speed = 4;
      }
      const Bytes file = WriteTemplate(object, TemplateForm::Combined, [](const Object&) { return -1; });
      CombinePrefabLoader loader("mill", std::make_shared<KerrowStream>(file), true);
      loader.ProceedParsing(0, 0);
      MasterCopy master(loader.GetResult());
      while (!master.Build(0, 1e9f)) {
      }
      const auto& copy = *master.Clone(0)->get<Animation>();
      ASSERT_EQ(copy.states().size(), 2u);
      const AnimationState& first = *copy.states()[0];
      EXPECT_EQ(first.clip, copy.defaultClip());
      EXPECT_EQ(first.name, listed ? "turn" : "spin");
      // Unlisted, the state's mode is not set by the test, so the row with Once has nothing to
      // expect there.
      if (listed || c.state == Default) EXPECT_EQ(first.wrapMode, c.played);
      // Speed goes into the length: 2 seconds at speed 4 give 0.5.
      EXPECT_EQ(first.length(), listed ? 0.5f : 2);
      // A third of the way along a line from 0 to 360 is 120. At length 0.5 this holds only if the
      // curve's keys are squeezed together as well.
      EXPECT_NEAR(first.clip->curves()[0].curve.evaluate(first.length() / 3), 120, 0.01f);
    }
}

TEST_F(Loaders, BlocksWithoutAWriter) {
  SceneObject& node = *SceneObject::make("node");
  // Finds the constructor by its token, lets it read the block and makes the component on node. No
  // objects made earlier are handed over, so a block here must not refer to any.
  const auto make = [&](int32_t token, KerrowStream& block) {
    const auto constructor = OutterScriptHelper::GetConstructor(token);
    constructor->LoadData(KerrowStream(block.PopBuffer()));
    InstantiatedObjects none;
    return constructor->Instantiate(node, none);
  };
  KerrowStream animator;
  animator.WriteInt(0);
  animator.WriteBool(true);
  animator.WriteFloat(1);
  animator.WriteInt(1);
  animator.WriteInt(0);
  auto* animation = as<Animation>(make(T::FLAG_GAMEOBJECT_ANIMATOR_TOKEN, animator));
  ASSERT_TRUE(animation);
  EXPECT_EQ(animation->culling, AnimationCulling::ByRenderers);

  KerrowStream skeleton;
  skeleton.WriteBool(false);  // text in two pieces
  // The count of pieces. Neither is valid JSON alone, so they have to be joined before parsing.
  skeleton.WriteInt(2);
  skeleton.WriteString("{\"bones\":");
  skeleton.WriteString(R"([], "skins": {"skin": {}}})");
  skeleton.WriteInt(0);
  skeleton.WriteBool(true);
  skeleton.WriteFloat(2);
  skeleton.WriteString("skin");
  skeleton.WriteShort(0);
  skeleton.WriteInt(0);
  skeleton.WriteInt(3);
  // Eleven bools in a row with just the first one true: useClipping takes it, and tintBlack, which
  // must stay off, shows that the places are not mixed up.
  for (int i = 0; i < 11; ++i) skeleton.WriteBool(i == 0);
  skeleton.WriteInt(5);
  skeleton.WriteFloat(0.02f);
  skeleton.WriteFloat(0.2f);
  skeleton.WriteString("{}");
  skeleton.WriteInt(-1);
  auto* figure = as<SkeletonAnimation>(make(T::FLAG_GAMEOBJECT_TENDRA_SKELETON_ANIMATION_TOKEN, skeleton));
  ASSERT_TRUE(figure);
  EXPECT_EQ(figure->timeScale, 2);
  EXPECT_EQ(figure->initialSkinName, "skin");
  EXPECT_EQ(figure->zSpacing, 3);
  EXPECT_EQ(figure->order, 5);
  EXPECT_TRUE(figure->switches.useClipping && !figure->switches.tintBlack);

  // Ends after the first of the five values that the animator block above has, so the constructor
  // must throw and not make up the rest.
  KerrowStream cut;
  cut.WriteInt(0);
  EXPECT_THROW(make(T::FLAG_GAMEOBJECT_ANIMATOR_TOKEN, cut), Error);
}

// A cube as the oldest tools wrote it: the renderer's kind is a bool, the material lies in the renderer and the texture
// in the material, a script's fields end with a token.
TEST_F(Loaders, OldTemplates) {
  const Ref<Texture2D> red = paint("red", [](Vec2) { return Color{1, 0, 0, 1}; });
  KerrowStream out;
  const auto numbers = [&](std::initializer_list<int32_t> list) {
    for (const int32_t number : list) out.WriteInt(number);
  };
  numbers({T::FLAG_VERSION_TOKEN, 1, T::FLAG_PREFAB_TRANSFORM_TOKEN, 1, 10, 11});
  out.WriteString("cube");
  out.WriteBool(true);
  for (const Vec3& v : {Vec3(0), Vec3(2), Vec3(0)}) out.WriteVector3(v);
  // -1 means that the node has no parent, and the 10 after the token names the node that the
  // components go on.
  numbers({-1, T::FLAG_PREFAB_COMPONENT_TOKEN, 10, T::FLAG_GAMEOBJECT_RENDERER_TOKEN, 0, 12, 0});
  out.WriteBool(false);
  numbers({T::FLAG_MESHTYPE_TOKEN, T::FLAG_PRIMITIVE_CUBE_TOKEN, T::FLAG_GAMEOBJECT_MATERIAL_TOKEN,
           T::FLAG_MATERIAL_DATA_TOKEN});
  out.WriteASCIIString("paint");
  // The numbers of the shader and of _MainTex must be those that the running program knows, so
  // they are looked up and not spelled out. 2001 is the render queue checked below.
  numbers({shaders.GetShaderIdByName(kSolid), 2001, 1, *shaders.m_dicProName2EngineID.find("_MainTex"), 2});
  out.WriteVector4({1, 1, 0, 0});
  out.WriteBool(true);
  WriteTexture(out, *red);
  numbers({T::FLAG_MATERIAL_END_TOKEN, T::FLAG_GAMEOBJECT_RENDERER_END_TOKEN, T::FLAG_GAMEOBJECT_CUSTOM_SCRIPTS_TOKEN,
           1, 13});
  out.WriteString("Everything");
  // Each field is a token for its kind, its name and its value, with no count before them, so an
  // end token has to close the list.
  numbers({T::FLAG_GAMEOBJECT_CUSTOM_INT_TOKEN});
  out.WriteString("whole");
  numbers({77, T::FLAG_GAMEOBJECT_CUSTOM_BOOL_ARRAY_TOKEN});
  out.WriteString("flags");
  numbers({2});
  out.WriteBool(true);
  out.WriteBool(false);
  numbers({T::FLAG_GAMEOBJECT_CUSTOM_INT_TOKEN});
  // Everything has no such field. Its value 5 must be read all the same, or the reader would take
  // it for the next token.
  out.WriteString("m_typeValue");  // working state
  numbers({5, T::FLAG_GAMEOBJECT_CUSTOM_END_TOKEN, T::FLAG_GAMEOBJECT_UI_BOX_COLLIDER_2D_TOKEN, 14});
  for (const Vec2& v : {Vec2(1, 2), {30, 40}}) out.WriteVector2(v);
  numbers({T::FLAG_GAMEOBJECT_UI_POLYGON_COLLIDER_2D_TOKEN, 15});
  // The first pair shifts the five corners after it.
  for (const Vec2& v : {Vec2(100, 0), {0, 0}, {0, 20}, {10, 30}, {20, 20}, {20, 0}}) out.WriteVector2(v);
  numbers({T::FLAG_GAMEOBJECT_END_TOKEN, T::FLAG_PREFAB_END_TOKEN});

  CombinePrefabLoader loader("old", reading(out), false);
  EXPECT_GT(calls(loader), 5);
  ASSERT_TRUE(loader.IsVaild());
  MasterCopy master(loader.GetResult());
  while (!master.Build(0, 1e9f)) {
  }
  SceneObject& cube = *master.Clone(0);
  EXPECT_EQ(cube.name(), "cube");
  EXPECT_EQ(cube.get<Everything>()->whole, 77);
  EXPECT_EQ(cube.get<Everything>()->flags, (std::vector<uint8_t>{1, 0}));
  EXPECT_EQ(cube.get<BoxCollider2DQuick>()->size, Vec2(30, 40));
  cube.setActive(true);
  // With the shift of (100, 0) this is the point (10, 10) of the polygon, which lies inside.
  // Without the shift the corners would end at x = 20 and the point would be outside.
  const Vec3 inside = cube.transform().position() + cube.transform().worldScale() * Vec3(110, 10, 0);
  EXPECT_TRUE(cube.get<PolygonCollider2DQuick>()->OverlapPoint(inside));
  // The filter must hold the shared cube itself; an equal mesh of its own would not do.
  EXPECT_EQ(cube.get<MeshFilter>()->sharedMesh(), PrimitiveFactory::GetPrimitive(eMeshType::ePrimitiveCube));
  const Material* material = cube.get<MeshRenderer>()->sharedMaterial();
  EXPECT_EQ(material->renderQueue(), 2001);
  ASSERT_TRUE(material->mainTexture());
  EXPECT_EQ(material->mainTexture()->name(), "red");
}

TEST_F(Loaders, SayWhatTheyRefuse) {
  using Tokens = std::vector<int32_t>;
  const int32_t component = T::FLAG_PREFAB_COMPONENT_TOKEN, renderer = T::FLAG_GAMEOBJECT_RENDERER_TOKEN;
  // The first pair spells out its type so that the others can be plain braces. Node 10 is the one
  // written below; 11 does not exist. The 205 in a message is the value of the capsule token, and
  // bad is the name given to the loader.
  for (const auto& [tokens, fault] : {
           std::pair(Tokens{1234, 0}, "未知Token 1234 资源bad"),
           {Tokens{component, 10, 1234, 0}, "未知Token 1234 资源bad"},
           {Tokens{component, 11, T::FLAG_GAMEOBJECT_END_TOKEN}, "No node 11"},
           {Tokens{component, 10, renderer, 0, 1, 0, 0, 1234, 0}, "未知的RendererToken 1234"},
           {Tokens{component, 10, renderer, 0, 1, 0, 0, T::FLAG_MESHTYPE_TOKEN, T::FLAG_PRIMITIVE_CAPSULE_TOKEN, 0},
            "unknow mesh type token 205 in resource (bad)"},
           {Tokens{component, 10, renderer, 0, 1, 0, 0, T::FLAG_MESHTYPE_TOKEN, T::FLAG_NORMALMESH_TOKEN, 0, 0},
            "Load Mesh fail in prefab(bad)"},
           {Tokens{component, 10, renderer, 0, 1, 0, 0, T::FLAG_GAMEOBJECT_BONE_TOKEN, 0}, "不是Skin Renderer"},
           {Tokens{component, 10, renderer, 0, 1, 0, 0, T::FLAG_GAMEOBJECT_MATERIAL_TOKEN, 0, 0},
            "Load Material fail in prefab(bad)"},
           {Tokens{component, 10, T::FLAG_GAMEOBJECT_SPECIAL_CUSTOM_TOKEN, 549, 0}, "Unkonw Token549"},
           {Tokens{T::FLAG_PREFAB_REFERENCE_TOKEN, 0}, "请重新打包bad"},
       }) {
    KerrowStream out;
    for (const int32_t number :
         {int32_t(T::FLAG_VERSION_TOKEN), 6, int32_t(T::FLAG_PREFAB_TRANSFORM_TOKEN), 1, 10, 9, 0})
      out.WriteInt(number);
    out.WriteString("node");
    out.WriteBool(true);
    for (int i = 0; i < 9; ++i) out.WriteFloat(1);
    out.WriteInt(-1);
    for (const int32_t token : tokens) out.WriteInt(token);
    CombinePrefabLoader loader("bad", reading(out), true);
    // Cleared for each case, so that the count below is of this file alone; a fault is to be
    // logged exactly once.
    errors.clear();
    // A refused file counts as finished too, so that loops waiting for true come to an end; the
    // refusal shows in IsVaild.
    EXPECT_TRUE(loader.ProceedParsing(0, 0));
    EXPECT_FALSE(loader.IsVaild());
    EXPECT_EQ(errorsWith(fault), 1) << fault;
  }
}

TEST_F(Loaders, OneNumberForTwoObjectsIsAFault) {
  const auto data = std::make_shared<PrefabDataBundle>();
  data->nPrefabRootId = 10;
  // Numbers of objects and of game objects share one space: 10 is the first node's object and also
  // the second node's game object, so Build must throw.
  data->vTansformsData = {{.nObjectId = 10, .nGameObjId = 11}, {.nObjectId = 12, .nGameObjId = 10, .nParentId = 10}};
  MasterCopy master(data);
  const auto build = [&] {
    while (!master.Build(0, 1e9f)) {
    }
  };
  EXPECT_THROW(build(), BadData);
}

TEST_F(Loaders, BitmapFonts) {
  std::vector<FontData> fonts(2);
  for (FontData& font : fonts) {
    font.fontName = "Pixels";
    font.fontSize = 8 * int32_t(&font - fonts.data() + 1);
    font.vName = {"A", "turned B"};
    font.vInfo.resize(2);
    font.vInfo[0] = {.index = 'A',
                     .maxX = 7,
                     .maxY = 8,
                     .advance = 8,
                     .uvBottomRight = {1, 0},
                     .uvTopLeft = {0, 1},
                     .uvTopRight = {1, 1}};
    // Same box as A, but with the bottom right and top left corners exchanged. Both cover the same
    // rectangle of the texture, so a file that kept just the rectangle would lose the turn.
    font.vInfo[1] = {.index = 'B',
                     .maxX = 7,
                     .maxY = 8,
                     .advance = 8,
                     .uvBottomRight = {0, 1},
                     .uvTopLeft = {1, 0},
                     .uvTopRight = {1, 1}};
  }
  fonts[1].fontNames = {"Pixels Bold"};
  const Ref<Texture2D> glyphs = paint("glyphs", [](Vec2) { return Color::white(); });
  KerrowStream file;
  WriteFonts(file, fonts, *glyphs);
  // The glyph texture is kept in textures under 62 and is taken out again at the end, so that it
  // does not stay for later tests.
  CustomFontLoader loader("font", reading(file), 62);
  loader.ProceedParsing(0, 0);
  ASSERT_TRUE(loader.IsVaild() && loader.Fonts().size() == 2);
  const FontData& second = *loader.Fonts()[1];
  EXPECT_TRUE(second.CheckFont("Pixels Bold", 16));
  EXPECT_EQ(second.vName, fonts[1].vName);
  EXPECT_EQ(second.vInfo[1].uvBottomRight, Vec2(0, 1));
  EXPECT_EQ(second.vInfo[0].uvBottomRight, Vec2(1, 0));
  EXPECT_EQ(second.tex, loader.Fonts()[0]->tex);
  EXPECT_EQ(second.tex->width(), 16);
  textures.RemoveInnerTexture(62);
}

// Meshes and skeletons are read on workers.
TEST_F(Loaders, MeshesAndSkeletonsAreResources) {
  const Figure figure = makeFigure();
  KerrowStream mesh, skeleton, broken;
  WriteMesh(mesh, *figure.root->getInChildren<SkinnedMeshRenderer>()->sharedMesh());
  WriteSkeleton(skeleton, {&figure.root->transform()});
  // Announces 2^30 vertices and then ends, so loading has to give up with eNoFile.
  broken.WriteInt(T::FLAG_MESH_NUM_VERTS_TOKEN);
  broken.WriteInt(1 << 30);
  manage<MeshResource>(eResType::eMesh, "nfm");
  addFile(21, eResType::eMesh, UtilCompress::CompressInZlib(mesh.PopBuffer()));
  addFile(22, eResType::eBone, UtilCompress::CompressInZlib(skeleton.PopBuffer()));
  addFile(23, eResType::eMesh, UtilCompress::CompressInZlib(broken.PopBuffer()));
  loadTable();
  EXPECT_EQ(InstanceAs<Mesh>(loadNow(21)->InstantiateGameObjectAndCombine(0))->vertexCount(), 14);
  const auto joint = loadNow(22)->InstantiateGameObjectAndCombine(0).shared<JointConstructor>();
  ASSERT_TRUE(joint);
  EXPECT_EQ(joint->bones[0].name, "hero");
  EXPECT_EQ(loadNow(23)->GetResState(), eResourceState::eNoFile);
}

}  // namespace
