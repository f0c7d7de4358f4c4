/*
 * Checks the main camera, the numbered camera worlds, shaking, culling, billboards and pictures of
 * a world on a running RenderSingleton. The fixture sets the camera's distance and angles, starts
 * the singleton and stops it after the test. The tests then stand in for the game loop: they ask
 * for a change, pass time by hand through SingletonUpdate, SetShakeTime or onLate, and compare
 * where the camera or a sign ends up. The settings in RenderConfig are static, so what a test
 * changes beyond the three that the fixture sets must be put back by that test.
 */
#include <gtest/gtest.h>

#include "components/picking/PhysicsWorld.h"
#include "core/config/GlobalConfig.h"
#include "core/config/RenderConfig.h"
#include "platform/base/log.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/phases.h"
#include "platform/object/transform.h"
#include "render/BillBoardBehaviour.h"
#include "render/CameraFrustumCuller.h"
#include "render/RenderSingleton.h"
#include "tests/picture_test.h"

using namespace client;

namespace {

class RenderTest : public PictureTest {
 protected:
  // The settings keep what the test before left in them, so they are set again ahead of the
  // singleton's start.
  RenderTest() {
    RenderConfig::CameraHeight = 15;
    RenderConfig::CameraLookAngle = 45;
    RenderConfig::CameraRotateAngle = 0;
    render.InitSingleton();
  }
  ~RenderTest() override { render.UnInitSingleton(); }
  Transform& camera() { return render.GetMainCamera()->transform(); }
  static void expectNear(Vec3 is, Vec3 wanted) {
    EXPECT_LT(glm::distance(is, wanted), 1e-3f) << is.x << " " << is.y << " " << is.z;
  }
  RenderSingleton render;
};

TEST_F(RenderTest, KeepsWorldsByNumber) {
  // As bits, 275 is 256 + 16 + 2 + 1. Further down CloseRender leaves 4, a bit that is not among
  // these, and OnlyRenderScene leaves 272, which is 256 + 16 without the two lowest bits.
  // OpenRender has to bring back the full 275 after both.
  EXPECT_EQ(render.GetMainCamera()->cullingMask, 275u);
  // The number 32 is still within range and merely has no world, so the lookup gives null, while
  // asking for its matrix throws. From 33 on the number itself is refused.
  EXPECT_EQ(render.GetCameraWorld(32), nullptr);
  EXPECT_THROW(render.GetCameraWorld(33), OutOfRanceError);
  EXPECT_THROW(render._GetCameraWorldMatByWorldType(32), NullReference);
  EXPECT_THROW(std::make_shared<CameraWorld>(eWorldType::eUIWorld3D), OutOfRanceError);
  const auto first = std::make_shared<CameraWorld>(eWorldType::eCutSceneWorld);
  const auto second = std::make_shared<CameraWorld>(eWorldType::eCutSceneWorld);
  render.AddCameraWorld(first);
  render.AddCameraWorld(second);
  // A second world of the same type takes the place of the first. The first keeps its camera,
  // since the test still holds it, and is therefore destroyed by hand below.
  EXPECT_EQ(render.GetCamera(eWorldType::eCutSceneWorld), second->GetCamera());
  EXPECT_TRUE(first->GetCamera());
  first->SetFar(0.5f);
  // The far plane cannot come closer than one unit behind the near plane: the 0.5 asked for is
  // raised to that.
  EXPECT_FLOAT_EQ(first->GetFar(), first->GetCamera()->nearPlane + 1);
  first->Destroy();

  render.CloseRender();
  EXPECT_EQ(render.GetMainCamera()->cullingMask, 4u);
  render.OnlyRenderScene();
  EXPECT_EQ(render.GetMainCamera()->cullingMask, 272u);
  render.OpenRender();
  EXPECT_EQ(render.GetMainCamera()->cullingMask, 275u);
}

TEST_F(RenderTest, LooksAtItsPoint) {
  render.SetLookAtPos({0, 0, 0});
  render.UpdateMainCameraPos();
  // At 45 degrees a distance of 15 gives 15 * 0.7071 = 10.6066 both back and up. The height has
  // about 0.986 on top of that, yet the view direction stays at exactly 45 degrees.
  expectNear(camera().position(), {0, 11.5926f, -10.6066f});
  expectNear(camera().forward(), glm::normalize(Vec3(0, -1, 1)));

  // Ten units at speed 5, with distance and angle on the way.
  DISPLAYCAMERADATA close{{10, 0, 0}, 5, 25, 5};
  render.SetCameraBiasAndDis(close);
  // One of the two seconds that the way takes is over, so distance and angle are halfway too: from
  // 15 to 5 gives 10, from 45 to 25 gives 35. The third update below goes past the end and must
  // not overshoot.
  render.SingletonUpdate(0, 1);
  EXPECT_FLOAT_EQ(RenderConfig::CameraHeight, 10);
  EXPECT_FLOAT_EQ(RenderConfig::CameraLookAngle, 35);
  render.SingletonUpdate(0, 1);
  render.SingletonUpdate(0, 1);
  expectNear(render.GetCameraBias(), {10, 0, 0});
  close._dis = 7;
  render.SetCameraBiasAndDis(close);
  EXPECT_FLOAT_EQ(RenderConfig::CameraHeight, 7) << "nothing to move: at once";
  render.RestoreCamera();
  render.SingletonUpdate(0, 3);
  expectNear(render.GetCameraBias(), {0, 0, 0});
  EXPECT_FLOAT_EQ(RenderConfig::CameraHeight, 7) << "there is no default distance";
  // A restore with nothing to bring back must not write the camera's size, or it would overwrite
  // the one that a map has chosen.
  render.GetMainCamera()->orthographicSize = 3;  // as a map has it
  render.RestoreCamera();
  EXPECT_EQ(render.GetMainCamera()->orthographicSize, 3) << "nothing has moved";

  // With -1 for the second argument a single short update completes the change, and the
  // orthographic size follows the distance.
  render.SetCameraDistance(20, -1);
  render.SingletonUpdate(0, 0.1f);
  EXPECT_FLOAT_EQ(RenderConfig::CameraHeight, 20);
  EXPECT_FLOAT_EQ(render.GetMainCamera()->orthographicSize, 20);
}

// Looking straight down, the forward direction has no horizontal part left, so the heading can be
// read from the up vector alone. With a turn of 90 that vector points along -x, and it must not
// flip while the pitch passes 90. A sign that turns freely takes over this up vector; one that
// turns about Y faces the opposite way, along +x.
TEST_F(RenderTest, AViewFromAboveKeepsItsTurnAndItsSignsStandUpright) {
  RenderConfig::CameraRotateAngle = 90;
  render.SetCameraEffectPosOffset({0, 0, 0.05f});  // a shake
  const Ref<SceneObject> object = SceneObject::make("sign");
  auto& sign = object->add<BillBoardBehaviour>();
  for (const float pitch : {88.f, 90.f, 91.f}) {
    RenderConfig::CameraLookAngle = pitch;
    render.UpdateMainCameraPos();
    EXPECT_LT(camera().up().x, -0.99f) << pitch;
    sign.m_uRotAxis = eBillBoardAxisType::eAxisAny;
    sign.onLate();
    EXPECT_LT(object->transform().up().x, -0.99f) << pitch;
    sign.m_uRotAxis = eBillBoardAxisType::eAxisY;
    sign.onLate();
    EXPECT_GT(object->transform().forward().x, 0.99f) << pitch;
  }
  // So far past the vertical, keeping the turn would leave the camera upside down, as the cosine
  // of 120 degrees is negative. Here the up vector has to point upwards again.
  RenderConfig::CameraLookAngle = 120;
  render.UpdateMainCameraPos();
  EXPECT_GT(camera().up().y, 0) << "from the other side";
  destroyNow(object);
}

TEST_F(RenderTest, OfTwoChangesOfTheDistanceTheLaterOneCounts) {
  RenderConfig::s_fDefaultCameraDis = 15;
  render.SetCameraDistance(5, 1);
  render.SingletonUpdate(0, 0.5f);
  render.RestoreCamera();
  // Three seconds are enough for both changes to end. If the first one were still running, it
  // would pull the distance back towards 5.
  for (int i = 0; i < 3; ++i) render.SingletonUpdate(0, 1);
  EXPECT_FLOAT_EQ(RenderConfig::CameraHeight, 15);
  render.SetCameraDistance(5, 1);
  render.SingletonUpdate(0, 0.5f);
  // A value written from elsewhere ends the running change: the next update leaves the 12 alone
  // instead of going on towards 5.
  RenderConfig::CameraHeight = 12;  // as by a slider
  render.SingletonUpdate(0, 0.25f);
  EXPECT_FLOAT_EQ(RenderConfig::CameraHeight, 12);
  // The default distance is static, and other tests count on there being none.
  RenderConfig::s_fDefaultCameraDis = -1;
}

TEST_F(RenderTest, ShakesAndComesToRest) {
  CameraWorld& world = *render.GetCameraWorld(eWorldType::eTrueWorld);
  camera().setPosition({1, 2, 3});
  world.StartShakeDuration(1, 2, 0);
  world.SetShakeTime(0.1f);
  const Vec3 offset = camera().position() - Vec3(1, 2, 3);
  // The offset is a sine of 50 times the time: at 0.1 it is sin(5) / 10, about -0.096, times (0.5,
  // 2, 2).
  expectNear(offset, Vec3(0.5f, 2, 2) * (std::sin(5.f) / 10));
  expectNear(render.GetCameraShakeBias(), offset);
  camera().setPosition({7, 2, 3});  // somebody follows a figure meanwhile
  world.SetShakeTime(0.2f);
  // The new place counts as the place of rest, and the offset for 0.2 is added to that. Offsets do
  // not pile up, so the end of the shake leaves the camera exactly at (7, 2, 3).
  expectNear(camera().position(), Vec3(7, 2, 3) + Vec3(0.5f, 2, 2) * (std::sin(10.f) / 10));
  world.SetShakeTime(1.1f);
  EXPECT_FALSE(world.IsInCameraShake());
  expectNear(camera().position(), {7, 2, 3});
  world.StartShakeDuration(1, 2, 0);
  for (const float time : {0.1f, 0.2f, 0.3f}) {  // it follows a figure that stands
    render.SetLookAtPos({});
    render.UpdateMainCameraPos();
    const Vec3 place = camera().position();
    // The camera was put back to the same spot just before, so the difference must be the offset
    // of this moment alone. A remainder of the previous round, added or taken off, would show
    // here.
    world.SetShakeTime(time);
    expectNear(camera().position() - place, render.GetCameraShakeBias());
  }

  Vec3 focus;
  // The callback is static and writes to a local variable, so it is emptied again at the end of
  // the test.
  PhysicsWorld::s_SetFocusOffset = [&](float x, float y, float z) { focus = {x, y, z}; };
  CameraShakeData data;
  data._bIsShakeFocus = true;
  data._fXDecay = 1;
  data._fDuration = 10;
  world.StartShake(data, 2);
  world.SetShakeTime(0.2f);
  EXPECT_NE(focus.x, 0);
  EXPECT_EQ(render.GetCameraEffectPosOffset(), focus);
  world.PauseShake();
  world.SetShakeTime(0.5f);
  EXPECT_TRUE(world.IsInCameraShake()) << "weaker than nothing, but paused";
  world.StopShake();
  // Stopping also reports a zero offset, otherwise the focus would stay displaced.
  EXPECT_EQ(focus, Vec3());
  PhysicsWorld::s_SetFocusOffset = {};
}

TEST_F(RenderTest, KnowsWhatIsInView) {
  Camera& view = *render.GetMainCamera();
  view.fieldOfView = 60;
  view.setAspect(1);
  view.nearPlane = 0.1f;
  view.farPlane = 200;
  // The culler is asked without naming a camera, so this update has to follow the changes to the
  // lens.
  render.SingletonUpdate(0, 0);
  using Culler = CameraFrustumCuller;
  EXPECT_TRUE(Culler::IsInFrustumAABB({0, 0, 10}, Vec3(0.5f)));
  EXPECT_FALSE(Culler::IsInFrustumAABB({0, 0, -10}, Vec3(0.5f)));
  EXPECT_TRUE(Culler::IsInFrustumAABB({0, 0, 205}, Vec3(10)));
  // At depth 10 half the view is 10 * tan(30°) = 5.77 wide, and this box begins beyond that. The
  // one at 205 has its centre behind the far plane but reaches back into view, which is enough.
  EXPECT_FALSE(Culler::IsInFrustumAABB({8, 0, 10}, Vec3(0.5f)));
  // At 0.6 the side planes are only 0.6 * sin(30°) = 0.3 away from the centre, at 10 they are 5
  // away. Having the centre in view is not enough for a sphere.
  EXPECT_FALSE(Culler::IsInFrustumSphere({0, 0, 0.6f}, Vec3(1)));
  EXPECT_TRUE(Culler::IsInFrustumSphere({0, 0, 10}, Vec3(1)));

  view.orthographic = true;
  view.orthographicSize = 5;
  using Handler = CameraFrustumHandler;
  EXPECT_EQ(Handler::Is2DCycleInFrustum(view, {3, 0}, 1), eIntersection::Full);
  EXPECT_EQ(Handler::Is2DCycleInFrustum(view, {5.5f, 0}, 1), eIntersection::Intersect);
  // The view ends at 5 on both axes. The corner is 0.9 * 1.414 = 1.27 away, more than the radius
  // of 1, although the circle reaches past both edges when each axis is taken alone.
  EXPECT_EQ(Handler::Is2DCycleInFrustum(view, {5.9f, 5.9f}, 1), eIntersection::None) << "past the corner";
  EXPECT_EQ(Handler::Is2DRectInFrustum(view, {0, 4.5f}, {1, 1}), eIntersection::Intersect);
  EXPECT_EQ(Handler::Is2DRectInFrustum(view, {0, 7}, {1, 1}), eIntersection::None);
  EXPECT_EQ(Handler::Is2DPointInFrustum(view, {4.9f, 0}), eIntersection::Full);
  // A point exactly on the edge counts as outside.
  EXPECT_EQ(Handler::Is2DPointInFrustum(view, {5, 0}), eIntersection::None);
}

TEST_F(RenderTest, BillboardsFaceTheCameraOfTheirWorld) {
  for (const eWorldType world : {eWorldType::eSmallPhotoWorld, eWorldType::eNormalPhotoWorld})
    render.AddCameraWorld(std::make_shared<CameraWorld>(world));
  render.GetCamera(eWorldType::eSmallPhotoWorld)->transform().setForward({1, 0, 0});
  render.GetCamera(eWorldType::eNormalPhotoWorld)->transform().setForward(glm::normalize(Vec3(0, -1, 1)));
  const Ref<SceneObject> object = SceneObject::make("sign");
  object->transform().setPosition({5, 5, 5});
  object->setLayer(eCullLayerDefine::eCL_SmallPhotoWorld);
  auto& board = object->add<BillBoardBehaviour>();
  board.onLate();
  // A sign turns against the direction of the camera, whatever its own position: the camera looks
  // along +x, the sign along -x. Its layer decides which world's camera that is.
  expectNear(object->transform().forward(), {-1, 0, 0});
  object->setLayer(eCullLayerDefine::eCL_NormalPhotoWorld);
  board.onLate();
  // Numbers that stand for no single axis must behave like the free turn and take over the tilt as
  // well. About Y the tilt is dropped, which leaves (0, 0, -1).
  for (const int32_t other : {0, 5}) {  // as scripts may set it
    board.m_uRotAxis = eBillBoardAxisType(other);
    board.onLate();
    expectNear(object->transform().forward(), glm::normalize(Vec3(0, 1, -1)));
  }
  board.m_uRotAxis = eBillBoardAxisType::eAxisY;
  board.onLate();
  expectNear(object->transform().forward(), {0, 0, -1});
  // A camera given by hand wins over the layer. If the layer still counted, the sign would look
  // along -x again.
  board.SetRenderCamera(*render.GetMainCamera(), true);
  object->setLayer(eCullLayerDefine::eCL_SmallPhotoWorld);
  board.onLate();
  expectNear(object->transform().forward(), {0, 0, -1});
  destroyNow(object);
}

// Taking a picture of a world leaves the camera's own target.
TEST_F(RenderTest, TakesPictures) {
  const Ref<RenderTexture> own = create<RenderTexture>(8, 8, 24);
  const auto world = std::make_shared<CameraWorld>(eWorldType::eSmallPhotoWorld, own.get());
  render.AddCameraWorld(world);
  world->GetCamera()->background = Color(0, 1, 0, 1);
  std::vector<Ref<SceneObject>> squares;  // the far one looks larger
  for (const auto& [far, color] : {std::pair(5.f, Color(1, 0, 0, 1)), std::pair(20.f, Color(0, 0, 1, 1))}) {
    squares.push_back(makePrimitive(Shape::Quad, "square"));
    squares.back()->setLayer(eCullLayerDefine::eCL_SmallPhotoWorld);
    squares.back()->transform().setPosition({0, 0, far});
    // Scales of 0.5 at 5 and 8 at 20 appear as 0.1 and 0.4, so the far square shows as a blue
    // frame around the near red one, provided that depth is respected.
    squares.back()->transform().setLocalScale(Vec3(far * far / 50));
    auto* material = create<Material>(Shader::find("varnel/3d/normal/opaque/texture"));
    material->setColor(color);
    squares.back()->get<MeshRenderer>()->setSharedMaterial(material);
  }
  const Ref<RenderTexture> picture = render.GetRenderTexture(eWorldType::eSmallPhotoWorld);
  ASSERT_TRUE(picture);
  // The picture has its own size, not the 8 by 8 of the camera's target, which must be in place
  // again afterwards.
  EXPECT_EQ(picture->width(), side);
  expectPixels(readTarget(*picture), {{"the background", 30, 60, {0, 255, 0, 255}},
                                      {"what is near", 32, 32, {255, 0, 0, 255}},
                                      {"what is far", 24, 32, {0, 0, 255, 255}}});
  for (const Ref<SceneObject>& square : squares) destroyNow(square);
  EXPECT_EQ(world->GetCamera()->target(), own.get());
  EXPECT_EQ(render.GetRenderTexture(eWorldType::eCustomWorld3), nullptr);
}

}  // namespace
