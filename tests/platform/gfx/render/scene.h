// Scenes for the tests of rendering: a few coloured shapes before a camera.
#pragma once

#include "platform/app/time.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/render/render_settings.h"
#include "platform/gfx/render/renderer.h"
#include "platform/object/phases.h"
#include "platform/object/transform.h"
#include "tests/picture_test.h"

namespace platform {

constexpr Color32 kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255}, kWhite{255, 255, 255}, kBlack{0, 0, 0},
    kMagenta{255, 0, 255}, kYellow{255, 255, 0};

constexpr const char* kSolid = "varnel/3d/normal/opaque/texture";
constexpr const char* kClear = "varnel/3d/normal/transparent/texture";

// Hands the image on as it is.
class CopyFilter : public Component, public CameraCallbacks {
 public:
  bool filtersImage() const override { return true; }
  void onFilterImage(RenderTexture& source, RenderTexture* destination) override { blit(&source, destination); }
  static void describe(ClassOf<CopyFilter>& c) { c.name("CopyFilter").base<Component>(); }
};

class SceneTest : public PictureTest {
 protected:
  SceneTest() { renderSettings() = {}; }
  ~SceneTest() override {
    destroyEverything();
    renderSettings() = {};
    freeDeadMemory();
  }

  // Orthographic at z -5 unless told otherwise: one unit is 8 pixels, the middle of the picture is the origin.
  static Camera& addCamera(float depth = 0) {
    SceneObject* object = SceneObject::make("camera");
    object->transform().setPosition({0, 0, -5});
    Camera& camera = object->add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 4;
    camera.nearPlane = 1;
    camera.farPlane = 21;
    camera.clearMode = ClearMode::Color;
    camera.background = Color::black();
    camera.depth = depth;
    return camera;
  }

  static Ref<Material> material(Color32 color, const char* shader = kSolid) {
    Ref<Material> m = create<Material>(Shader::find(shader));
    m->setColor(toFloats(color.a ? color : Color32{color.r, color.g, color.b, 255}));
    return m;
  }

  static MeshRenderer& add(Shape shape, Vec3 at, Vec3 size, const Ref<Material>& material) {
    SceneObject* object = makePrimitive(shape, "shape");
    object->transform().setPosition(at);
    object->transform().setLocalScale(size);
    object->get<MeshRenderer>()->setSharedMaterial(material.get());
    return *object->get<MeshRenderer>();
  }
  static MeshRenderer& addQuad(Vec3 at, Vec2 size, Color32 color, const char* shader = kSolid) {
    return add(Shape::Quad, at, {size, 1}, material(color, shader));
  }

  // What a camera sees must be the same on the screen, in a texture and through a filter, which stays.
  template <class Check>
  static void everywhere(Camera& camera, const Check& check) {
    {
      SCOPED_TRACE("on the screen");
      check(drawFrame());
    }
    {
      SCOPED_TRACE("in a texture");
      Ref<RenderTexture> target = create<RenderTexture>(screenWidth(), screenHeight(), 24);
      camera.setTarget(target.get());
      camera.render();
      check(readTarget(*target));
      camera.setTarget(nullptr);
      destroyNow(target);
    }
    {
      SCOPED_TRACE("through a filter");
      camera.object().add<CopyFilter>();
      check(drawFrame());
    }
  }
};

}  // namespace platform
