/*
 * Writes the data of a merged effect by hand, plays it on two clones of one object and reads back
 * the arrays that each clone's material hands to its shader. One part has colour curves and the
 * other a matrix for each frame, so time shows in both as a plain number. The clones start at
 * different moments, which shows whether they keep their own clocks and materials. A last test
 * damages the same bytes and expects errors instead of a half-read effect.
 */
#include "components/CustomAnimationController.h"
#include "core/streams/KerrowStream.h"
#include "platform/object/clone.h"
#include "tests/platform/gfx/shaders/stage.h"

using namespace client;

namespace {

constexpr int kFrames = 40;

// One mesh with two parts: the first changes from red to green in a second, the second moves by one each frame.
Bytes effect(int32_t parts = 2, int32_t target = 1) {
  // The order of the writes is the format that EffectCombineDataBeta::Read expects. Both arguments
  // change just one number, and the rest still describes two parts, which lets a test claim more
  // than there is.
  KerrowStream out;
  const auto numbers = [&](std::initializer_list<int32_t> list) {
    for (const int32_t number : list) out.WriteInt(number);
  };
  out.WriteInt(1);
  out.WriteString("sparks");
  numbers({parts, 0});
  out.WriteBool(true);
  numbers({1, int32_t(CurveWrap::Loop), 4});
  // From and to for red, green, blue and alpha: red falls from 1 to 0, green rises from 0 to 1,
  // the other two stay.
  for (const Vec2& fromTo : {Vec2(1, 0), Vec2(0, 1), Vec2(0, 0), Vec2(1, 1)}) {
    numbers({6, 0, 0, 2});
    // A key is time, value and the slopes on both sides. With a second between the keys the slope
    // is simply the difference, -1 for red, which makes the curve a straight line.
    out.WriteVector4({0, fromTo.x, fromTo.y - fromTo.x, fromTo.y - fromTo.x});
    out.WriteVector4({1, fromTo.y, fromTo.y - fromTo.x, fromTo.y - fromTo.x});
    numbers({1, 0, 0});
  }
  out.WriteBool(true);
  numbers({1, kFrames});
  // A matrix goes out as four columns. The last one holds the place, so x is the frame's number
  // and can be read back as the w of the first row.
  for (int i = 0; i < kFrames; ++i)
    for (const Vec4& column : {Vec4(1, 0, 0, 0), Vec4(0, 1, 0, 0), Vec4(0, 0, 1, 0), Vec4(i, 0, 0, 1)})
      out.WriteVector4(column);
  numbers({1, 0, target});

  out.WriteString("Tranform");
  out.WriteInt(2);
  for (int part = 0; part < 2; ++part) {
    numbers({0, part});
    // The parts stand at x = -1 and x = 1.
    for (const Vec4& column : {Vec4(1, 0, 0, 0), Vec4(0, 1, 0, 0), Vec4(0, 0, 1, 0), Vec4(part * 2 - 1, 0, 0, 1)})
      out.WriteVector4(column);
    out.WriteVector4({1, 1, 0, 0});
    out.WriteVector4({1, 1, 1, 1});
    out.WriteVector2({0.5f, 1});
    out.WriteInt(2450 + part * 650);
  }
  numbers({1, 0, 2});
  for (int part = 0; part < 2; ++part) {
    out.WriteVector4({1, 1, 0, 0});
    out.WriteInt(0);
  }
  return out.PopBuffer();
}

class MergedEffects : public ShaderTest {
 protected:
  static Vec4 valueOf(const Component& player, const char* array, size_t part) {
    std::vector<Vec4> values;
    const auto* renderer = player.object().getInChildren<MeshRenderer>();
    EXPECT_TRUE(renderer->sharedMaterial()->values.getArray(propertyId(array), values)) << array;
    // A part behind the end of the array gives zeros instead of reading past it.
    return part < values.size() ? values[part] : Vec4(0.0f);
  }
  ~MergedEffects() override { setManualStep(0); }
};

TEST_F(MergedEffects, PlayEachOnItsOwn) {
  KerrowStream file(effect());
  const auto data = std::make_shared<EffectCombineDataBeta>();
  data->Read(file);
  EXPECT_EQ(file.GetRest(), 0u);

  SceneObject& master = *SceneObject::make("effect");
  // The master stays inactive, so it serves as a pattern; play() activates the clones.
  master.setActive(false);
  SceneObject& merger = add(Shape::Quad, {}, Vec3(1), shade("Hidden/merge/particle/particle_add_color")).object();
  merger.setName("merger0");
  merger.transform().setParent(&master.transform(), Transform::Keep::Local);
  master.add<CustomAnimationController>().InitCombineData(data);

  const auto play = [&] {
    SceneObject* instance = clone(master);
    instance->setActive(true);
    return instance->get<CustomAnimationController>();
  };
  setManualStep(0.25);
  CustomAnimationController* first = play();
  // Four frames run in all until the first check. The first of them begins the effect, so three
  // steps of 0.25 have passed for the first clone, whose green is 0.75, and none for the second.
  for (int i = 0; i < 3; ++i) runFrame();  // begins in the first
  CustomAnimationController* second = play();
  runFrame();
  EXPECT_NEAR(valueOf(*first, "_TintColorArr", 0).g, 0.75f, 1e-3f);
  EXPECT_NEAR(valueOf(*second, "_TintColorArr", 0).g, 0, 1e-3f);
  EXPECT_EQ(valueOf(*first, "_TransRow0", 1).w, 22);
  EXPECT_EQ(valueOf(*second, "_TransRow0", 1).w, 0);
  // The matrices belong to part 1; part 0 keeps the place from its template.
  EXPECT_EQ(valueOf(*first, "_TransRow0", 0).w, -1) << "stays";
  EXPECT_EQ(valueOf(*first, "_MMultiplierArr", 0).x, 0.5f);
  Material& material = *first->object().getInChildren<MeshRenderer>()->sharedMaterial();
  EXPECT_EQ(material.renderQueue(), 3000);
  // The player may set the queue when it begins, but not in each frame, or this value would be
  // lost in the next one.
  material.setRenderQueue(3100);
  runFrame();
  EXPECT_EQ(material.renderQueue(), 3100) << "whoever changes it later counts";
  EXPECT_EQ(valueOf(*first, "_TransRow0", 1).w, 31);
  for (int i = 0; i < 4; ++i) runFrame();
  // Four steps make another second, which adds 31 to the 31 above. 62 is past the 40 frames and
  // shows as 22.
  EXPECT_EQ(valueOf(*first, "_TransRow0", 1).w, 62 % kFrames) << "round again";
  first->SetSpeed(0.5f);
  runFrame();
  EXPECT_EQ(valueOf(*first, "_TransRow0", 1).w, 34);
  first->Replay();
  // No frame runs in between: Replay itself has to write the first values into the material.
  EXPECT_EQ(valueOf(*first, "_TransRow0", 1).w, 0);
}

TEST_F(MergedEffects, RefuseDamagedData) {
  const Bytes good = effect();
  const auto reads = [](const Bytes& bytes) {
    KerrowStream file(bytes);
    EffectCombineDataBeta().Read(file);
  };
  EXPECT_NO_THROW(reads(good));
  EXPECT_NO_THROW(reads(effect(65))) << "more than the shader holds: the rest isn't seen";
  std::string unmarked(ByteView(good).text());
  // One letter is replaced by another, so all that follows stays where it was.
  unmarked[unmarked.find("Tranform")] = 't';
  EXPECT_NO_THROW(reads(ByteView(unmarked).copy())) << "the rest of its template is there";
  EXPECT_THROW(reads(effect(100'000)), Error) << "more than the file holds";
  EXPECT_THROW(reads(effect(2, 2)), Error) << "a part that isn't there";
  // Steps of 7 keep this short and still cut the four-byte numbers at varying places.
  for (size_t size = 0; size < good.size(); size += 7)
    EXPECT_THROW(reads(Bytes(good.begin(), good.begin() + ptrdiff_t(size))), Error) << size;
}

}  // namespace
