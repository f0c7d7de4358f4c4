// Shapes and pictures for looking at shaders. PICTURES=/tmp ./test platform/gfx/shaders draws everything seven times as
// large, so that there is something to see; the tests count in pixels of the small picture.
#pragma once

#include <functional>

#include "tests/platform/gfx/render/scene.h"

namespace platform {

class ShaderTest : public SceneTest {
 protected:
  static inline const int zoom = std::getenv("PICTURES") ? 7 : 1;

  void SetUp() override {
    SceneTest::SetUp();
    setResolution(side * zoom, side * zoom, false);
    presentScreen();
  }

  // A pixel of the small picture.
  static Color32 at(const Picture& picture, int x, int y) {
    return pixel(picture, x * zoom + zoom / 2, y * zoom + zoom / 2);
  }
  static void expectSmallPixels(const Picture& picture, std::initializer_list<Pixel> wanted) {
    Picture small{side, side, {}};
    for (int i = 0; i < side * side; ++i) {
      const Color32 c = at(picture, i % side, i / side);
      small.pixels.insert(small.pixels.end(), {c.r, c.g, c.b, c.a});
    }
    if (zoom > 1) expectPixels(picture, {});
    expectPixels(small, wanted);
  }

  // A texture of what `color` says at each place, 0..1 from the bottom left.
  static Ref<Texture2D> paint(int size, const std::function<Color(Vec2)>& color, bool mipmaps = false) {
    Ref<Texture2D> texture = create<Texture2D>(size, size, TextureFormat::RGBA32, mipmaps);
    std::vector<Color> pixels;
    for (int i = 0; i < size * size; ++i) pixels.push_back(color((Vec2(i % size, i / size) + 0.5f) / float(size)));
    texture->setPixels(pixels);
    texture->apply();
    return texture;
  }
  static Ref<Texture2D> plain(Color color) {
    return paint(1, [&](Vec2) { return color; });
  }
  // White that fades out towards the edge.
  static Ref<Texture2D> glow() {
    return paint(32, [](Vec2 p) {
      const float a = std::max(0.0f, 1 - glm::length(p - 0.5f) * 2);
      return Color{1, 1, 1, a * a};
    });
  }

  static Ref<Material> shade(const char* shader, Texture* texture = nullptr, Color color = Color::white()) {
    EXPECT_TRUE(Shader::find(shader)) << shader;
    Ref<Material> m = create<Material>(Shader::find(shader));
    if (texture) m->setMainTexture(texture);
    m->setColor(color);
    return m;
  }

  static MeshRenderer& show(const Ref<Mesh>& mesh, const Ref<Material>& material, Vec3 at = {}) {
    MeshRenderer& r = add(Shape::Quad, at, Vec3(1), material);
    r.object().get<MeshFilter>()->setSharedMesh(mesh.get());
    return r;
  }

  // Smooth and irregular, 0..1; one bump a unit.
  static float noise(Vec2 p) {
    const auto at = [](float x, float y) { return glm::fract(std::sin(x * 12.99f + y * 78.23f) * 43758.5f); };
    const Vec2 cell = glm::floor(p), f = glm::smoothstep(Vec2(0), Vec2(1), p - cell);
    return glm::mix(glm::mix(at(cell.x, cell.y), at(cell.x + 1, cell.y), f.x),
                    glm::mix(at(cell.x, cell.y + 1), at(cell.x + 1, cell.y + 1), f.x), f.y);
  }

  // A solid of revolution around y; the profile goes upwards: radius and height.
  static Ref<Mesh> turned(const std::vector<Vec2>& profile, int sides = 24) {
    Ref<Mesh> mesh = create<Mesh>();
    std::vector<Vec3> positions;
    std::vector<Vec2> uvs;
    std::vector<int32_t> triangles;
    const int rows = int(profile.size());
    for (int row = 0; row < rows; ++row)
      for (int i = 0; i <= sides; ++i) {
        const float angle = float(i) / float(sides) * 6.2831853f;
        positions.push_back({profile[size_t(row)].x * std::sin(angle), profile[size_t(row)].y,
                             profile[size_t(row)].x * std::cos(angle)});
        uvs.push_back({float(i) / float(sides), float(row) / float(rows - 1)});
        if (row + 1 == rows || i == sides) continue;
        const int at = row * (sides + 1) + i, up = at + sides + 1;
        for (int corner : {at, at + 1, up, up, at + 1, up + 1}) triangles.push_back(corner);
      }
    mesh->setPositions(positions);
    mesh->setUVs(0, uvs);
    mesh->setTriangles(triangles);
    mesh->recalculateNormals();
    // The seam's two edges are one place.
    std::vector<Vec3> normals = mesh->normals();
    for (int row = 0; row < rows; ++row) {
      Vec3 &first = normals[size_t(row * (sides + 1))], &last = normals[size_t(row * (sides + 1) + sides)];
      first = last = glm::normalize(first + last + Vec3(0, 1e-6f, 0));
    }
    mesh->setNormals(normals);
    return mesh;
  }
  static Ref<Mesh> ball(float radius) {
    std::vector<Vec2> profile;
    for (int i = 0; i <= 12; ++i) {
      const float angle = float(i) / 12 * 3.1415927f;
      profile.push_back({radius * std::sin(angle), -radius * std::cos(angle)});
    }
    return turned(profile);
  }
  // Something like a man, 1.8 high, his feet at the origin.
  static Ref<Mesh> figure() {
    return turned({{0, 0},
                   {0.3f, 0},
                   {0.26f, 0.1f},
                   {0.18f, 0.5f},
                   {0.2f, 0.85f},
                   {0.3f, 1.15f},
                   {0.28f, 1.3f},
                   {0.1f, 1.42f},
                   {0.08f, 1.48f},
                   {0.15f, 1.55f},
                   {0.17f, 1.65f},
                   {0.12f, 1.77f},
                   {0, 1.8f}});
  }

  static void passTime(double seconds) {
    setManualStep(seconds);
    beginFrameTime();
    setManualStep(0.02);
  }
};

}  // namespace platform
