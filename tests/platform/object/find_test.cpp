/*
 * Builds one small scene and looks things up in it by name or path, by tag, by component type, and
 * up or down from one object. All checks share the same tree, so the tags and colliders added
 * later depend on which objects are inactive: hidden is switched off itself, and the lamp below it
 * is inactive through it.
 */
#include "platform/object/find.h"

#include "platform/object/collider.h"
#include "tests/platform/object/world.h"

namespace platform {
namespace {

class FindTest : public World {};

TEST_F(FindTest, ByNamePathTagAndClass) {
  // scene / lamp, hidden (inactive) / lamp; lamp (a root) / bulb
  auto add = [](const char* name, SceneObject* parent) {
    SceneObject* o = SceneObject::make(name);
    if (parent) o->transform().setParent(&parent->transform(), Transform::Keep::Local);
    return o;
  };
  SceneObject* hidden = add("hidden", nullptr);
  SceneObject* inHidden = add("lamp", hidden);
  hidden->setActive(false);
  SceneObject* scene = add("scene", nullptr);
  SceneObject* inScene = add("lamp", scene);
  SceneObject* root = add("lamp", nullptr);
  SceneObject* bulb = add("bulb", root);

  // A bare name matches at any depth, a leading slash only a root, and case counts. Three objects
  // are called lamp: the one below hidden is skipped, and inScene is expected ahead of the root
  // lamp, which was made after it.
  const struct {
    const char* wanted;
    SceneObject* found;
  } cases[] = {{"lamp", inScene},  {"/lamp", root},     {"lamp/bulb", bulb},      {"scene/lamp", inScene},
               {"/bulb", nullptr}, {"hidden", nullptr}, {"hidden/lamp", nullptr}, {"/lamp/bulb", bulb},
               {"Lamp", nullptr},  {"lamp/", nullptr}};
  for (const auto& c : cases) EXPECT_EQ(findActive(c.wanted), c.found) << c.wanted;

  inHidden->setTag("MainCamera");
  EXPECT_EQ(findByTag("MainCamera"), nullptr);
  root->setTag("MainCamera");
  EXPECT_EQ(findByTag("MainCamera"), root);
  EXPECT_EQ(rootObjects(), (std::vector<SceneObject*>{hidden, scene, root}));

  Collider& sleeping = inHidden->add<BoxCollider>();
  Collider& off = root->add<SphereCollider>();
  off.setEnabled(false);
  Collider& on = bulb->add<BoxCollider>();
  // Needs an active object and an enabled component, so only on is left; findLoaded asks for
  // neither.
  EXPECT_EQ(findActiveComponents<Collider>(), std::vector<Collider*>{&on});
  EXPECT_EQ(findLoaded<Collider>(), (std::vector<Collider*>{&sleeping, &off, &on}));
  EXPECT_EQ(root->getInChildren<BoxCollider>(), &on);
  EXPECT_EQ(inHidden->getInParent<Collider>(), nullptr);
  EXPECT_EQ(inHidden->getInParent<Collider>(true), &sleeping);
  // The walk up starts at the object itself, and a disabled component still counts.
  EXPECT_EQ(bulb->getAllInParent<Collider>(), (std::vector<Collider*>{&on, &off}));
}

}  // namespace
}  // namespace platform
