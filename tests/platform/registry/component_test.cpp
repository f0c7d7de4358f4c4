/*
 * Checks two ways from text to components: finding or adding one by its class name, and turning a
 * class and a property name into a Channel that writes single numbers. Lamp and Sun are the sample
 * components, and Material is a Track that comes from a source added by the test. Scene registers
 * the classes first, since the lookups by name depend on it.
 */
#include <gtest/gtest.h>

#include "platform/object/transform.h"
#include "platform/registry/channel.h"
#include "platform/registry/factory.h"
#include "platform/registry/registry.h"

using namespace platform;

namespace {

class Lamp : public Component {
 public:
  Color color = Color::white();
  float power() const { return power_; }
  // Registered as the setter of power, so a write by name is capped at 5 as well.
  void setPower(float p) { power_ = std::min(p, 5.0f); }
  static void describe(ClassOf<Lamp>& c) {
    c.name("Test.Lamp").alias("Test.OldLamp").base<Component>().open("color", &Lamp::color);
    c.open("power", &Lamp::power, &Lamp::setPower);
  }

 private:
  float power_ = 1;
};

class Sun : public Lamp {
 public:
  // foundOnly means that adding by name is refused, but once code has added a Sun, the same call
  // returns the existing one.
  static void describe(ClassOf<Sun>& c) { c.name("Test.Sun").base<Lamp>().foundOnly(); }
};

// Four numbers, matching the size given to Track. They are static and the object is ignored, so
// the test can look at them without holding the track.
struct Material : Track {
  Material() : Track(4) {}
  static inline float values[4] = {1, 2, 3, 4};
  void read(const Object&, float* to) const override { std::copy_n(values, 4, to); }
  void write(Object&, const float* from) const override { std::copy_n(from, 4, values); }
};

struct Scene : testing::Test {
  SceneObject& object = *SceneObject::make("object");
  Scene() {
    registerClass<Transform>();
    registerClass<SceneObject>();
    registerClass<Lamp>();
    registerClass<Sun>();
  }
  ~Scene() override { destroyNow(&object); }
};

}  // namespace

TEST_F(Scene, ComponentsAreFoundAndAddedByName) {
  EXPECT_EQ(getComponent(object, "Test.Lamp"), nullptr);
  EXPECT_EQ(addComponent(object, "Test.Sun"), nullptr);
  Component* lamp = addComponent(object, "Test.OldLamp");
  ASSERT_TRUE(lamp && lamp->is<Lamp>());
  EXPECT_EQ(getComponent(object, "Test.Lamp"), lamp);
  Sun& sun = object.add<Sun>();
  EXPECT_EQ(addComponent(object, "Test.Sun"), &sun);

  // The short name, the wrong case, an empty name, a class that is no component, and a Transform,
  // which the object already has.
  for (const char* refused : {"Lamp", "test.lamp", "", "SceneObject", "Transform"})
    EXPECT_EQ(addComponent(object, refused), nullptr) << refused;
  // Asked about a name that was refused a moment ago. The hook is shared by the whole program, so
  // it is taken out again at the end.
  componentHooks().add = [](SceneObject& on, const std::string& name) -> Component* {
    return name == "Lamp" ? &on.add<Lamp>() : nullptr;
  };
  EXPECT_NE(addComponent(object, "Lamp"), nullptr);
  componentHooks().add = nullptr;
}

TEST_F(Scene, CurvesDriveProperties) {
  Lamp& lamp = object.add<Lamp>();
  addTrackSource([](const ClassInfo& on, std::string_view name, bool whole) -> std::unique_ptr<Track> {
    // The part behind the last dot is split off before a source is asked: "material._Color.a"
    // arrives as "material._Color" with whole false, and the a then selects the fourth number.
    return name == "material._Color" && !whole ? std::make_unique<Material>() : nullptr;
  });
  const struct {
    const char *type, *property;
    Object& on;
  } driven[] = {{"transform", "m_LocalPosition.y", object.transform()},
                {"Transform", "m_LocalScale.z", object.transform()},
                {"TEST.LAMP", "color.g", lamp},
                {"Test.Lamp", "power", lamp},
                {"Test.Lamp", "material._Color.a", lamp},
                {"sceneobject", "active", object}};
  float value = 2;
  for (const auto& d : driven) {
    const Channel c = findChannel(d.type, d.property);
    ASSERT_TRUE(c) << d.property;
    // Each row gets its own number, from 2 up to 7, so a mix-up would show: color.g gets 4, power
    // 5 and the material's a 6. The other numbers of a property keep their values. Class names
    // match in any case here, unlike in addComponent.
    c.set(d.on, value++);
  }
  EXPECT_EQ(object.transform().localPosition(), Vec3(0, 2, 0));
  EXPECT_EQ(object.transform().localScale(), Vec3(1, 1, 3));
  EXPECT_EQ(lamp.color, (Color{1, 4, 1, 1}));
  EXPECT_EQ(lamp.power(), 5);
  EXPECT_EQ(Material::values[3], 6);
  findChannel("SceneObject", "active").set(object, 0);
  EXPECT_FALSE(object.active());

  // Setting y to 1 beside w = 1 gives a quaternion of length √2; it is brought back to length 1,
  // which leaves w at √0.5.
  findChannel("Transform", "m_LocalRotation.y").set(object.transform(), 1);
  EXPECT_NEAR(object.transform().localRotation().w, std::sqrt(0.5f), 1e-6);

  // Parts of one property share a single Track. A part it doesn't have, a property without its
  // part, and an unknown class or property give an empty Channel.
  EXPECT_EQ(findChannel("Transform", "m_LocalPosition.x").track, findChannel("Transform", "m_LocalPosition.z").track);
  EXPECT_FALSE(findChannel("Transform", "m_LocalPosition.w"));
  EXPECT_FALSE(findChannel("Transform", "m_LocalPosition"));
  EXPECT_FALSE(findChannel("Nothing", "power"));
  EXPECT_FALSE(findChannel("Test.Lamp", "weight"));
}
