// A small installation with what object templates need, and a figure to make them of: a skinned body that an animation
// bends, a blade with a trail, and sparks.
#pragma once

#include "components/Classes.h"
#include "components/GAMEOBJECTOPTIONS.h"
#include "components/behaviours/TrailBehaviour.h"
#include "demo/pack/ShaderNumbers.h"
#include "demo/pack/TemplateFile.h"
#include "graphics/PrimitiveFactory.h"
#include "graphics/ShaderManager.h"
#include "graphics/TextureManager.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/base/pack.h"
#include "platform/classes.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/object/phases.h"
#include "render/Classes.h"
#include "resources/types/ErrorTex.h"
#include "tests/picture_test.h"
#include "tests/resources/resource_world.h"

namespace client {

// Makes the protected helpers of PictureTest public, so that TemplateWorld, which has another
// base, can call them by this name.
struct Pictures : PictureTest {
  using PictureTest::drawFrame;
  using PictureTest::expectPixels;
  using PictureTest::pixel;
  void TestBody() override {}
};

// They end after the resources.
struct TemplateManagers {
  PoolManager pools;
  TextureManager textures;
  ShaderManager shaders;
};

// Bases are built from left to right and destroyed in reverse. Listing the managers first is what
// keeps them alive until ResourceWorld is gone, so this order must stay.
class TemplateWorld : protected TemplateManagers, public ResourceWorld {
 protected:
  static constexpr int32_t kTexture = 1000, kTrail = 1001, kCloth = 1002, kClip = 1003, kSparks = 1004, kFigure = 1005,
                           kStripes = 1006;
  static constexpr const char *kSolid = "varnel/3d/normal/opaque/texture", *kAdd = "varnel/particle/particle_add_color";

  // GoogleTest calls this once before the first test of a suite, so the registrations and the
  // shared meshes are not repeated for each test.
  static void SetUpTestSuite() {
    registerPlatformClasses();
    registerComponentClasses();
    registerRenderClasses();
    PrimitiveFactory::InitPrimitiveMesh();
  }
  TemplateWorld() {
    pools.RegObjectPool(ePoolObjectType::eGameObjectOpS,
                        std::make_unique<Pool<GAMEOBJECTOPTIONS>>(GAMEOBJECTOPTIONS::kPoolSize));
    ShaderNumbers().install(tables, shaders);
    ErrorTex::SetErrorTex("pink", &Texture2D::white());
    // With a fixed step, the number of frames alone decides how far animations and particles have
    // come: 60 frames are one second.
    setManualStep(1.0 / 60);
  }
  ~TemplateWorld() override {
    // The objects go while the managers and resources in the base classes still exist; leaving
    // them to a later moment would let them outlive what they use. The step of 0 undoes the manual
    // one from the constructor.
    destroyEverything();
    freeDeadMemory();
    setManualStep(0);
  }

  void addFile(int32_t id, eResType type, const Bytes& content, const std::string& needIds = "", int32_t extra = 0) {
    const auto row = add(id, type, "", needIds);
    row->m_ResExr = extra;
    // The file is written where the row itself says it is, so the table and the disk cannot
    // disagree about the path.
    replaceFile(ResInfo::s_readonlyPath + row->GetChangedShortPath(), content);
  }
  ResourcePtr loadNow(int32_t id) {
    const ResourcePtr res = load(id);
    // Runs frames until loading has ended. A failure is recorded but does not stop the test, so
    // the result may be null or unfinished and callers that go on must expect that.
    EXPECT_TRUE(res && framesUntil([&] { return res->IsLoadEnd(); })) << id;
    return res;
  }

  // The figure

  static Texture2D* paint(const char* name, const std::function<Color(Vec2)>& color) {
    auto* texture = create<Texture2D>(16, 16);
    texture->setName(name);
    std::vector<Color> pixels;
    // The colour is taken at the middle of a texel: the first lies at 0.5 / 16 = 0.03125 and the
    // last at 0.96875, so the pattern is symmetric.
    for (int i = 0; i < 256; ++i) pixels.push_back(color((Vec2(i % 16, i / 16) + 0.5f) / 16.0f));
    texture->setPixels(pixels);
    texture->apply();
    return texture;
  }
  static Material* material(const char* name, const char* shader, Texture* texture, const Color& color) {
    auto* made = create<Material>(Shader::find(shader));
    made->setName(name);
    made->setMainTexture(texture);
    made->setColor(color);
    return made;
  }
  static SceneObject& child(SceneObject& parent, const std::string& name, Vec3 at = {}) {
    SceneObject& object = *SceneObject::make(name);
    object.transform().setParent(&parent.transform(), Transform::Keep::Local);
    object.transform().setLocalPosition(at);
    return object;
  }

  // Holds the parts that numbersFor later recognises by their address.
  struct Figure {
    Ref<SceneObject> root;
    Ref<Texture2D> glow, stripes;
    Ref<Material> cloth, trail;
    Ref<AnimationClip> clip;
  };
  // As many bones above one another, half a unit each, in a body of that height.
  static Figure makeFigure(int bones = 6) {
    Figure f;
    f.glow = paint("glow", [](Vec2 p) {
      // Opaque in the middle and fading to nothing at a distance of 0.5. The corners lie about 0.7
      // away and would go negative without the max.
      const float a = std::max(0.0f, 1 - glm::length(p - 0.5f) * 2);
      return Color{1, 1, 1, a};
    });
    f.stripes = paint("stripes", [](Vec2 p) {
      // The height is cut into four bands, each half white and half blue. With 16 rows that makes
      // two white rows, then two blue ones.
      return p.y * 4 - std::floor(p.y * 4) < 0.5f ? Color::white() : Color{0.3f, 0.3f, 0.8f, 1};
    });
    f.cloth = material("cloth", kSolid, f.stripes.get(), {1, 0.8f, 0.6f, 1});
    f.trail = material("trail", "varnel/other/trail_add", f.glow.get(), {1, 0.7f, 0.2f, 1});
    f.root = SceneObject::make("hero");

    std::vector<Ref<Transform>> skeleton{&child(*f.root, "bip001").transform()};
    // Each bone is a child of the one before it, so the local steps of 0.5 add up: bone 5 stands
    // at a height of 2.5.
    for (int i = 1; i < bones; ++i)
      skeleton.push_back(&child(skeleton.back()->object(), "bone" + std::to_string(i), {0, 0.5f, 0}).transform());

    Mesh& mesh = *create<Mesh>();
    mesh.setName("body");
    std::vector<Vec3> positions;
    std::vector<Vec2> uvs;
    std::vector<BoneWeight> weights;
    std::vector<int32_t> triangles;
    std::vector<Mat4> poses;
    for (int row = 0; row <= bones; ++row)
      for (const float side : {-0.4f, 0.4f}) {
        positions.push_back({side, 0.5f * float(row), 0});
        uvs.push_back({side + 0.5f, float(row) / float(bones)});
        // There is one more row of vertices than bones, so the top row borrows the last bone. With
        // 6 bones, row 6 hangs on bones 5 and 4, and row 0 names bone 0 twice, which still gives
        // it a full weight of 1.
        const int bone = std::min(row, bones - 1);
        weights.push_back({{bone, std::max(0, bone - 1)}, {0.5f, 0.5f}});
      }
    for (int row = 0; row < bones; ++row)
      for (const int corner : {0, 2, 1, 1, 2, 3}) triangles.push_back(row * 2 + corner);
    // A bind pose undoes the bone's place at rest: bone 4 stands at height 2, so its matrix moves
    // down by 2. It must follow the step used for the skeleton, or the body would be distorted
    // before anything moves.
    for (int i = 0; i < bones; ++i) poses.push_back(translation({0, -0.5f * float(i), 0}));
    mesh.setPositions(positions);
    mesh.setUVs(0, uvs);
    mesh.setBoneWeights(weights);
    mesh.setBindPoses(poses);
    mesh.setTriangles(triangles);
    auto& body = child(*f.root, "body").add<SkinnedMeshRenderer>();
    body.setSharedMesh(&mesh);
    body.setSharedMaterial(f.cloth.get());
    body.rootBone = skeleton[0];
    // The order counts: weights and bind poses refer to the bones by their index in this list.
    body.setBones(skeleton);
    // The bounds are fixed and do not grow with the number of bones. The middle at 1.5 is half the
    // height of the default figure, 6 bones of 0.5 each.
    body.setLocalBounds({{0, 1.5f, 0}, {3, 3, 3}});

    f.clip = create<AnimationClip>();
    f.clip->setName("wave");
    f.clip->wrapMode = WrapMode::Loop;
    std::string path = "bip001";
    for (int i = 1; i < bones; ++i) {
      // The path names all bones down from the root and so grows with each turn, as in
      // bip001/bone1/bone2. Since a bone also turns with its parents, the 12 degrees add up: with
      // six bones, the last has turned by 60 when the second is over.
      path += "/bone" + std::to_string(i);
      f.clip->bind(path, "Transform", "localEuler.z", Curve::line(0, 0, 1, 12));
    }
    // The curve begins at -3, where the blade is placed below, so it does not jump when the
    // animation starts.
    f.clip->bind("blade", "Transform", "m_LocalPosition.x", Curve::line(0, -3, 1, 3));
    auto& animation = f.root->add<Animation>();
    animation.addClip(*f.clip);

    SceneObject& blade = child(*f.root, "blade", {-3, 1, 0});
    // The blade is off while its trail is set up and is switched on once all values are in place.
    // The sparks below are treated in the same way.
    blade.setActive(false);
    auto& trail = blade.add<TrailBehaviour>();
    trail.material = f.trail;
    trail.minVertexDistance = 0.02f;
    trail.Time = 2;
    trail.segementNum = 30;
    trail.width = Curve::line(0, 0.2f, 1, 1);
    trail.colors = Gradient({{0, Color::white()}, {1, {1, 0, 0, 1}}}, {{0, 1}, {1, 1}});
    blade.setActive(true);

    SceneObject& sparks = child(*f.root, "sparks", {2, -3, 0});
    sparks.setActive(false);
    auto& particles = sparks.add<ParticleSystem>();
    // Without a random seed the sparks fly alike each time, which pictures that are compared with
    // one another depend on.
    particles.main.useAutoRandomSeed = false;
    particles.main.startSpeed = MinMaxCurve(2, 3);
    particles.main.startSize.x = 0.6f;
    particles.main.startLifetime = 1;
    particles.emission.rateOverTime = 40;
    particles.shape.angle = 20;
    particles.colorOverLifetime = {true, Gradient({{0, {1, 1, 0.3f, 1}}, {1, {1, 0.1f, 0, 1}}}, {{0, 1}, {1, 0}})};
    sparks.transform().setLocalEuler({-90, 0, 0});
    Material* fire = material("fire", kAdd, f.glow.get(), Color::white());
    fire->setColor("_TintColor", {1, 1, 1, 1});
    fire->setFloat("_MMultiplier", 1);
    particles.renderer().setSharedMaterial(fire);
    sparks.setActive(true);
    return f;
  }

  // What a file calls these resources. The sparks are a template of their own, if the file can do with that.
  static NumberOf numbersFor(const Figure& f) {
    // The figure is captured by value, so its references stay valid even if the caller's own copy
    // is gone. The sparks are matched by name and type, the rest by address; an object without a
    // number gives -1.
    return [f](const Object& object) {
      if (object.name() == "sparks" && object.is<SceneObject>()) return kSparks;
      if (&object == f.glow.get()) return kTexture;
      if (&object == f.stripes.get()) return kStripes;
      if (&object == f.trail.get()) return kTrail;
      if (&object == f.cloth.get()) return kCloth;
      if (&object == f.clip.get()) return kClip;
      return -1;
    };
  }

  template <class T>
  void manage(eResType type, const char* word) {
    // The manager registered for this type is taken out first, so that the new one takes its
    // place.
    resources.UnRegManager(type);
    resources.RegManager<T>(type, word, 0);
  }
  static Bytes fileOf(const Texture2D& texture) {
    const std::vector<Color32> pixels = texture.getPixels32();
    ZipWriter zip;
    zip.add(texture.name() + ".png",
            encodePng({texture.width(), texture.height(), ByteView(pixels.data(), pixels.size() * 4).copy()}));
    return zip.finish();
  }

  // What the figure looks like after so many frames.
  static Picture show(SceneObject& figure, int frames) {
    figure.setActive(true);
    figure.get<Animation>()->play("wave");
    for (int i = 0; i < frames; ++i) runFrame();
    const Picture picture = Pictures::drawFrame();
    Pictures::expectPixels(picture, {});
    // Switched off again once the picture is taken, so that the next figure is not drawn together
    // with this one.
    figure.setActive(false);
    return picture;
  }
  // The share of pixels that differ visibly.
  static double difference(const Picture& a, const Picture& b) {
    int differ = 0;
    // A gap of 8 between two values still passes as equal, and 9 counts. The first picture's
    // length drives the loop, so both must have the same size and must not be empty.
    for (size_t i = 0; i < a.pixels.size(); ++i) differ += std::abs(a.pixels[i] - b.pixels[i]) > 8;
    return double(differ) / double(a.pixels.size());
  }
  static Camera& addCamera() {
    auto& camera = SceneObject::make("camera")->add<Camera>();
    camera.transform().setPosition({0, 0, -10});
    camera.orthographic = true;
    // Shows heights from -4 to 4, which takes in the sparks at -3 as well as the top of the
    // default figure at 3.
    camera.orthographicSize = 4;
    camera.clearMode = ClearMode::Color;
    camera.background = {0.1f, 0.1f, 0.2f, 1};
    return camera;
  }
};

}  // namespace client
