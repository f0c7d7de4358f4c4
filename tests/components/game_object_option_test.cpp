/*
 * Checks how GameObjectOption gathers a tree of objects under their names and then colours,
 * reshades, hides and measures them through that table. Most tests build the tree first with child
 * and drawn and then hand its root to caught, as the option works on the nodes it has caught and
 * sorted. An empty name means the root, which takes over the first renderer below it if it has
 * none. Some tests change static settings such as GlobalConfig, which outlive a test, so they set
 * them again before they end. The last test covers the 2D kind with its sorting group and
 * colliders.
 */
#include <gtest/gtest.h>

#include "components/CustomAnimationController.h"
#include "components/GameObjectOption.h"
#include "components/GameObjectOption2D.h"
#include "components/picking/ColliderShapeParams.h"
#include "components/picking/ECCollider.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "graphics/RenderObjectVisiableMask.h"
#include "graphics/ShaderManager.h"
#include "platform/app/loop.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/render/sorting_group.h"
#include "platform/object/collider.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/invoke.h"
#include "platform/registry/registry.h"

using namespace client;

namespace {

class NodeCache : public testing::Test {
 protected:
  NodeCache() {
    // Registered before a test catches anything, so that options can take their data from the
    // pool; one test removes the pools to see that they also do without.
    pools->RegObjectPool(ePoolObjectType::eGameObjectOpS,
                         std::make_unique<Pool<GAMEOBJECTOPTIONS>>(GAMEOBJECTOPTIONS::kPoolSize));
    shaders.InitSingleton();
  }

  static SceneObject& child(SceneObject& parent, const std::string& name) {
    SceneObject* object = SceneObject::make(name);
    object->transform().setParent(&parent.transform(), Transform::Keep::Local);
    return *object;
  }
  // With a mesh of so many vertices, in red.
  static SceneObject& drawn(SceneObject& object, int vertices = 3) {
    Mesh* mesh = create<Mesh>();
    mesh->setPositions(std::vector<Vec3>(size_t(vertices)));
    // A material for each object, because colours are read from the shared one: with a common
    // material a change to one part would show on all.
    auto* material = create<Material>(Shader::find("varnel/3d/normal/opaque/texture"));
    material->setColor(Color(1, 0, 0, 1));
    object.add<MeshFilter>().setSharedMesh(mesh);
    object.add<MeshRenderer>().setSharedMaterial(material);
    return object;
  }
  // Catching comes first and Optimize second; until Optimize has run, setting a colour by name has
  // no effect.
  static GameObjectOption& caught(SceneObject& object) {
    auto& option = object.add<GameObjectOption>();
    option.CatchComponent(object.transform(), true);
    option.Optimize();
    return option;
  }
  static Color colorOf(SceneObject& object) { return object.get<MeshRenderer>()->sharedMaterial()->color(); }

  std::unique_ptr<PoolManager> pools = std::make_unique<PoolManager>();
  ShaderManager shaders;
  const Ref<SceneObject> root = SceneObject::make("hero");
};

TEST_F(NodeCache, FindsNodesByName) {
  SceneObject& body = drawn(child(*root, "body"), 100);
  SceneObject& hips = child(*root, "hips");
  SceneObject &left = drawn(child(hips, "sword"), 30), &right = drawn(child(hips, "sword"), 20);
  GameObjectOption& option = caught(*root);
  // Nodes that draw nothing are listed as bones, the root among them.
  EXPECT_EQ(option.m_lisBoneName, (std::vector<std::string>{"hero", "hips"}));
  EXPECT_EQ(option._rootName, "body") << "the root took over the first renderer";
  EXPECT_EQ(option.GetRenderer("body"), body.get<Renderer>());
  EXPECT_EQ(option.GetRenderer(""), body.get<Renderer>());
  EXPECT_EQ(option.GetRenderer("hat"), nullptr);
  // Only "sword" is left as a key: the body now belongs to the root, and both swords share one
  // entry.
  EXPECT_EQ(option._child().size(), 1u);
  EXPECT_EQ(option.GetVertexNum(), 150);
  // Taken as half the vertices, 150 / 2, since these meshes were given no triangles.
  EXPECT_EQ(option.GetTriangleNum(), 75);

  option.SetColorV3(0, 1, 0, "sword");
  EXPECT_EQ(colorOf(left).g, 1) << "both swords";
  EXPECT_EQ(colorOf(right).g, 1);
  EXPECT_EQ(colorOf(body).g, 0);
  option.SetAllColor({0, 0, 1, 0.2f});
  EXPECT_EQ(colorOf(right), Color(0, 0, 1, 1)) << "the alpha stays";
  option.ReSetAllColor();
  EXPECT_EQ(colorOf(left), Color(1, 0, 0, 1));
}

TEST_F(NodeCache, PutsShadersBack) {
  SceneObject &body = drawn(*root), &hat = drawn(child(*root, "hat"));
  body.get<MeshRenderer>()->sharedMaterial()->setRenderQueue(2100);
  GameObjectOption& option = caught(*root);
  Shader* before = option.GetShader("");
  Shader* other = Shader::find("varnel/surface/transparent");
  ASSERT_TRUE(other);
  // A null shader must be passed over; otherwise it could spoil what is remembered for putting
  // back.
  option.SetAllShader(nullptr);
  option.SetAllShader(other);
  EXPECT_EQ(option.GetShader("hat"), other);
  option.ReSetAllShader();
  EXPECT_EQ(option.GetShader("hat"), before);
  // The queue of 2100 was set by hand and has to survive the change of shader and back.
  EXPECT_EQ(body.get<MeshRenderer>()->material()->renderQueue(), 2100);

  GlobalConfig::s_RenderOrder = 1;
  option.SetMVPRenderOrder();
  EXPECT_EQ(body.get<MeshRenderer>()->material()->renderQueue(), 2100) << "not the usual place";
  // Only a material at 2000 is moved, here by one to 1999; the 2100 above was left alone.
  body.get<MeshRenderer>()->material()->setRenderQueue(2000);
  option.SetMVPRenderOrder();
  EXPECT_EQ(body.get<MeshRenderer>()->material()->renderQueue(), 1999);
  GlobalConfig::s_RenderOrder = 0;

  option.SetOpenShadow({0, -1, 0, 2});
  EXPECT_EQ(hat.get<MeshRenderer>()->sharedMaterial()->getVector("_SDirection"), Vec4(0, -1, 0, 2));
  option.SetCloseShadow();
  EXPECT_FALSE(hat.get<MeshRenderer>()->sharedMaterial()->passEnabled("SHADOW"));
}

TEST_F(NodeCache, HidesAllThatIsDrawn) {
  SceneObject &body = drawn(*root), &hat = drawn(child(*root, "hat"));
  GameObjectOption& option = caught(*root);
  const auto seen = [&] { return body.get<Renderer>()->enabled() && hat.get<Renderer>()->enabled(); };
  // Not simply the opposite of seen: if only one of the two were hidden, both would be false.
  const auto hidden = [&] { return !body.get<Renderer>()->enabled() && !hat.get<Renderer>()->enabled(); };
  option.setVisible(false);
  EXPECT_TRUE(hidden());
  option.setVisible(true);
  EXPECT_TRUE(seen());
  option.SetROV(6);
  // Opening or closing a mask changes nothing by itself. The option compares it with its own mask
  // only when DirtyVisible is called.
  RenderObjectVisiableMask::OpenMask(2);
  EXPECT_TRUE(seen());
  option.DirtyVisible();
  EXPECT_TRUE(hidden());
  RenderObjectVisiableMask::CloseMask(2);
  option.DirtyVisible();
  EXPECT_TRUE(seen());
  option.SetGray(true);
  EXPECT_EQ(hat.get<Renderer>()->grey, 1);
}

// A template within a template: both know its nodes, whichever ends first.
TEST_F(NodeCache, KnowsTheNodesOfATemplateWithin) {
  for (const bool innerFirst : {true, false}) {
    const Ref<SceneObject> outer = SceneObject::make("outer");
    drawn(*outer);
    SceneObject& inner = drawn(child(*outer, "inner"));
    SceneObject& innermost = drawn(child(inner, "gem"));
    // Caught from the inside out, so each outer option finds the inner one already there and takes
    // its nodes in as well. The outermost thus knows two names, "inner" and "gem".
    caught(innermost);
    GameObjectOption &within = caught(inner), &option = caught(*outer);
    EXPECT_FALSE(within.IsRoot());
    EXPECT_EQ(option._child().size(), 2u);
    option.SetAllColor({0, 1, 0, 1});
    EXPECT_EQ(colorOf(innermost), Color(0, 1, 0, 1));
    if (innerFirst) {
      // The outer option must forget the nodes that ended, or the next SetAllColor would reach for
      // destroyed renderers.
      destroyNow(&inner);
      EXPECT_EQ(option.GetRenderer("inner"), nullptr);
      option.SetAllColor({0, 0, 1, 1});
      EXPECT_EQ(colorOf(*outer), Color(0, 0, 1, 1));
    }
    destroyNow(outer);
  }
}

// Taking over the first renderer leaves the template within as it was.
TEST_F(NodeCache, LeavesATemplateWithinItsOwn) {
  SceneObject& inner = drawn(child(*root, "inner"));
  GameObjectOption &within = caught(inner), &option = caught(*root);
  EXPECT_EQ(option.GetRenderer(""), inner.get<Renderer>());
  Shader *before = within.GetShader(""), *other = Shader::find("varnel/surface/transparent");
  option.SetAllShader(other);
  EXPECT_EQ(within.GetShader(""), other);
  // Put back through the outer option, yet the inner one must see its first shader again too, as
  // both hold the same renderer.
  option.ReSetAllShader();
  EXPECT_EQ(within.GetShader(""), before);
}

TEST_F(NodeCache, SetsConstantsOfTheirTypeAndNeedsARendererAtTheRoot) {
  drawn(child(*root, "body"));
  SceneObject& sword = drawn(child(*root, "sword"));
  auto& option = root->add<GameObjectOption>();
  option.CatchComponent(root->transform(), true);
  option.SetColor("sword", {0, 0, 1, 1});
  EXPECT_EQ(colorOf(sword), Color(1, 0, 0, 1));

  option.Optimize();
  option._SetConst("_Color", Vec4(0, 1, 0, 1), eShaderDataType::eFloat4, "sword");
  // A single number does not fit eFloat4 and is dropped, so the four values set before stay.
  option._SetConst("_Color", 5.0f, eShaderDataType::eFloat4, "sword");
  EXPECT_EQ(option._GetConst("sword", "_Color", eShaderDataType::eFloat4), ShaderConst(Vec4(0, 1, 0, 1)));
  EXPECT_EQ(option._GetConst("", "_Color", eShaderDataType::eFloat4), ShaderConst(Vec4(1, 0, 0, 1)));
  // The same question by way of the registry, where the method is called by name and the type
  // travels as a plain integer.
  EXPECT_EQ(access(&option, "GetConstVary", {"sword", "_Color", int32_t(eShaderDataType::eFloat4)}),
            Value(Vec4(0, 1, 0, 1)));
  EXPECT_EQ(option._GetConst("shield", "_Color", eShaderDataType::eFloat4), ShaderConst());

  option._bOutline = true;
  option.SetROV(4);
  auto& copy = child(*root, "copy").add<GameObjectOption>();
  // Cloning again must replace the nodes and not add to them: "sword" still has one entry
  // afterwards.
  for (int twice = 0; twice < 2; ++twice) option.CloneTo(copy);
  EXPECT_TRUE(copy._bOutline);
  EXPECT_EQ(copy._child().find("sword")->size(), 1u);
  EXPECT_EQ(copy.GetChildByName("sword")->_ROVMask, 4u);
}

TEST_F(NodeCache, ChangesItsSpeedInTheNextFrame) {
  auto& animation = root->add<Animation>();
  GameObjectOption& option = caught(*root);
  option.DirtyAnimation();
  option._fUpdateScale = 3;
  // The clip is added after DirtyAnimation was called. It still gets the speed, because the speed
  // is handed out in a later frame and not in the call.
  animation.addClip(*create<AnimationClip>());
  for (int frame = 0; frame < 2; ++frame) runFrame();
  EXPECT_EQ(animation.states().front()->speed, 3);
}

TEST_F(NodeCache, WorksBeforeTheEngineHasStarted) {
  pools = nullptr;
  drawn(*root);
  caught(*root).SetAllColor({0, 1, 0, 1});
  EXPECT_EQ(colorOf(*root).g, 1);
  destroyNow(root);
}

TEST_F(NodeCache, HasAVolumeForTaps) {
  GameObjectOption& option = caught(drawn(*root));
  root->transform().setPosition({0, 0, 10});
  root->transform().setLocalScale({2, 2, 2});
  // With scale 2 and the root at z = 10 the box spans -2 to 2 across, 0 to 8 in height and 8 to 12
  // in depth. Hence a ray at x = 1.9 meets it and one at 2.1 does not.
  option.SetPhysicalBoundMinMax({-1, 0, -1}, {1, 4, 1});
  const ECCollider& box = *option.op()._collider;
  EXPECT_TRUE(box.IsRayCast({1.9f, 5, 0}, {0, 0, 1}));
  EXPECT_FALSE(box.IsRayCast({2.1f, 5, 0}, {0, 0, 1}));
  EXPECT_FALSE(box.IsRayCast({0, 2, 10}, {0, 0, 1})) << "from inside";
  EXPECT_FALSE(box.IsRayCast({0, 2, 0}, {0, 0, -1})) << "behind";

  // For this game type the same bounds give a round volume: a ray at x = 3.9, far outside the box,
  // now hits. The shape is fixed when the bounds are set, so the type can be changed back before
  // the check.
  GlobalConfig::s_GameType = GlobalConfig::s_GamePelqPelq;
  option.SetPhysicalBoundMinMax({-1, 0, -1}, {1, 4, 1});
  GlobalConfig::s_GameType = 2;
  EXPECT_TRUE(option.op()._collider->IsRayCast({3.9f, 2, 0}, {0, 0, 1})) << "round, by its largest side";
  // An option that needs its collider keeps it even when the bounds are removed.
  option._bNeedCollider = true;
  option.RemovePhysicalBound();
  EXPECT_TRUE(option.op()._collider);
}

TEST_F(NodeCache, IsAGroupWithColliderIn2DGames) {
  auto& option = root->add<GameObjectOption2D>();
  // Said before the group exists; the group made by setIsRoot has to respect it and start switched
  // off.
  option.UseSortingGroup(false);
  option.setIsRoot(true);
  ASSERT_TRUE(root->get<SortingGroup>());
  EXPECT_FALSE(root->get<SortingGroup>()->enabled());

  ColliderShapeCircleParams circle;
  circle.Radius = 3;
  circle.hasRigidBody = true;
  option.SetCollider(&circle);
  EXPECT_EQ(root->get<CircleCollider2D>()->radius, 3);
  EXPECT_TRUE(root->get<Body2D>());
  // A new shape replaces the old collider. The parameters live only until the end of this
  // statement, so they are used during the call alone.
  option.SetCollider(std::make_unique<ColliderShapeQuadParams>().get());
  EXPECT_EQ(root->getAll<Collider2D>().size(), 1u);
  EXPECT_TRUE(root->get<BoxCollider2D>());
  // Null takes away the collider and also the body that the circle had asked for.
  option.SetCollider(nullptr);
  EXPECT_FALSE(root->get<Collider2D>() || root->get<Body2D>());
}

}  // namespace
