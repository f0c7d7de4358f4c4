// The game's everyday frame: 200 figures that play clips, 2,000 props and 50 particle systems, of which a camera sees
// half. With GALLIUM_NOOP=1 the driver draws nothing, and the times that are printed are our own work.
#include <dlfcn.h>
#include <time.h>

#include <cstdlib>
#include <glm/gtc/quaternion.hpp>
#include <numeric>

#include "platform/app/loop.h"
#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/classes.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/device/gl.h"
#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/particles/particle_renderer.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/primitives.h"
#include "platform/gfx/services.h"
#include "platform/gfx/skin/skinned_renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/clone.h"
#include "platform/object/find.h"
#include "platform/registry/registry.h"
#include "tests/bench.h"

using namespace platform;

// --- What a frame asks of the driver and of the heap

namespace {
// Each thread has its own counts, so the figures read in measure() are those of the main thread
// alone.
thread_local struct Counts {
  double programs, textures, bytes, draws, things, allocations;
} counts;
}  // namespace

// The functions below take the place of the driver's own. RTLD_NEXT finds the definition that
// comes after ours, and the static keeps it, so the lookup is paid once for each function.
#define DRIVER(name) static const auto driver = reinterpret_cast<decltype(&name)>(dlsym(RTLD_NEXT, #name))
extern "C" {
void glUseProgram(GLuint program) {
  DRIVER(glUseProgram);
  ++counts.programs, driver(program);
}
void glBindTexture(GLenum target, GLuint texture) {
  DRIVER(glBindTexture);
  ++counts.textures, driver(target, texture);
}
void glBufferData(GLenum target, GLsizeiptr size, const void* data, GLenum usage) {
  DRIVER(glBufferData);
  counts.bytes += double(size), driver(target, size, data, usage);
}
// One call counts as one draw but as many things, so sharing draws lowers the first number and
// leaves the second.
void glDrawElementsInstanced(GLenum mode, GLsizei count, GLenum type, const void* indices, GLsizei things) {
  DRIVER(glDrawElementsInstanced);
  ++counts.draws, counts.things += things, driver(mode, count, type, indices, things);
}
}
// The standard operator new[] ends up here as well, so arrays are counted too. The deletes below
// must use free, since the memory comes from malloc.
void* operator new(size_t size) { return ++counts.allocations, std::malloc(size); }
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

// 1,500 vertices are 50 rings of 30, and 31 keys are 30 steps over a clip of one second.
constexpr int kKinds = 10, kBones = 30, kVertices = 1500, kKeys = 31;

struct Variant {
  int figures = 200;
  bool ownTimes = false;      // each track has its keys at times of its own
  bool ownMaterials = false;  // each figure has a material of its own
};

// Looks random but is the same in every run, from 0 to 0.999. For 1 the shifted product is
// 10368889, whose last three digits give 0.889.
float scatter(int i) { return float((uint32_t(i) * 2654435761u >> 8) % 1000) / 1000; }
// A binary tree: bones 1 and 2 hang on 0, and 3 and 4 on 1. Bone 0 has no parent, so callers test
// for it first.
int parentOf(int bone) { return (bone - 1) / 2; }
// Bone 4 gives "b0/b1/b4". The names must match those that makeScene gives the bones, or the
// curves find nothing to move.
std::string pathOf(int bone) { return (bone ? pathOf(parentOf(bone)) + "/" : "") + "b" + std::to_string(bone); }

Mesh* figureMesh() {
  constexpr int around = 30;
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<BoneWeight> weights;
  std::vector<int32_t> triangles;
  for (int i = 0; i < kVertices; ++i) {
    // The second division is of whole numbers and gives the ring, so up goes from 0 to 0.98.
    const float angle = float(i % around) / around * 6.2832f, up = float(i / around) / (kVertices / around);
    normals.emplace_back(std::sin(angle), 0, std::cos(angle));
    positions.push_back(normals.back() * 0.3f + Vec3(0, up * 1.8f, 0));
    uvs.emplace_back(angle / 6.2832f, up);
    // Ends at 28 for the last vertex, so that bone + 1 stays below kBones.
    const int bone = i * (kBones - 1) / kVertices;
    weights.push_back({{bone, bone + 1}, {0.75f, 0.25f}});
    // The last ring has none above it. Vertex 1468 is the last that may begin a pair of triangles,
    // as 1468 + 31 = 1499.
    if (i + around + 1 < kVertices)
      triangles.insert(triangles.end(), {i, i + 1, i + around, i + around, i + 1, i + around + 1});
  }
  Mesh* mesh = create<Mesh>();
  mesh->setPositions(positions), mesh->setNormals(normals), mesh->setUVs(0, uvs), mesh->setTriangles(triangles);
  mesh->setBoneWeights(weights), mesh->setBindPoses(std::vector<Mat4>(kBones, Mat4(1.0f)));
  return mesh;
}

AnimationClip* figureClip(int kind, bool ownTimes) {
  AnimationClip* clip = create<AnimationClip>();
  clip->wrapMode = WrapMode::Loop;
  int track = 0;
  for (int bone = 0; bone < kBones; ++bone) {
    const auto bind = [&](const std::string& property, int parts, const auto& valueAt) {
      // Counts properties, not their parts: x, y and z of a position share their key times, while
      // another property gets times of its own.
      ++track;
      for (int part = 0; part < parts; ++part) {
        std::vector<CurveKey> keys;
        for (int key = 0; key < kKeys; ++key) {
          // The first and last keys stay in place, so the clip still lasts exactly one second.
          const bool strays = ownTimes && key > 0 && key + 1 < kKeys;
          // A key strays by less than 0.45 of a step to either side. Neighbours thus stay at least
          // a tenth of a step apart and in rising order.
          const float time = (float(key) + (strays ? scatter(track * 37 + key) * 0.9f - 0.45f : 0)) / (kKeys - 1);
          keys.push_back({time, valueAt(std::sin(time * 6.2832f + float(bone + kind)))[part]});
        }
        clip->bind(pathOf(bone), "Transform", property + "xyzw"[part], Curve(keys));
      }
    };
    bind("m_LocalPosition.", 3, [](float wave) { return Vec3(0.01f, 0.02f, -0.01f) * wave; });
    bind("m_LocalRotation.", 4, [](float wave) {
      const Quat q = quatFromEuler(Vec3(3, 5, 2) * wave);
      return Vec4(q.x, q.y, q.z, q.w);
    });
    // A track that never changes, but still has all its keys to be read.
    bind("m_LocalScale.", 3, [](float) { return Vec3(1); });
  }
  return clip;
}

Material* materialOf(const char* shader) {
  Material* material = create<Material>(Shader::find(shader));
  material->setMainTexture(create<Texture2D>(4, 4));
  return material;
}

// Every second one is behind the camera.
SceneObject& placed(int i) {
  SceneObject& object = *SceneObject::make("thing");
  // Between 10 and 50 away. The sideways spread below grows with the distance, up to 0.8 of it.
  const float far = 10 + 40 * scatter(i + 7777);
  object.transform().setPosition({(scatter(i * i) - 0.5f) * far * 1.6f, 0, i % 2 ? far : -far});
  return object;
}

// Gives a bone of a figure.
Ref<Transform> makeScene(const Variant& variant) {
  SceneObject::make("camera")->add<Camera>().transform().setPosition({0, 3, 0});
  Ref<Transform> aBone;
  for (int kind = 0; kind < kKinds; ++kind) {
    Mesh* mesh = figureMesh();
    AnimationClip* clip = figureClip(kind, variant.ownTimes);
    Material* material = materialOf("varnel/3d/normal/opaque/texture");
    // The figures of a kind share mesh, clip and material, which is what lets them share draws.
    for (int i = 0; i < variant.figures / kKinds; ++i) {
      SceneObject& figure = placed(kind * 1000 + i);
      std::vector<Ref<Transform>> bones;
      for (int b = 0; b < kBones; ++b) {
        Transform& bone = SceneObject::make("b" + std::to_string(b))->transform();
        // A parent's number is lower than its child's, so it is already in the list.
        bone.setParent(b ? bones[size_t(parentOf(b))].get() : &figure.transform(), Transform::Keep::Local);
        // The bone that is returned belongs to the last figure, whose number is odd (9019 of 200
        // figures), so it stands in front of the camera.
        aBone = bones.emplace_back(&bone);
      }
      auto& skin = figure.add<SkinnedMeshRenderer>();
      skin.setSharedMesh(mesh), skin.setBones(bones), skin.setSharedMaterial(material);
      if (variant.ownMaterials) skin.material()->setColor({1, scatter(i), 1, 1});
      auto& animation = figure.add<Animation>();
      animation.addClip(*clip, "run");
      animation.play("run");
      // Spreads the figures over the clip, so that they don't all hold the same pose.
      animation.state("run")->time = scatter(kind * 1000 + i);
    }
  }

  std::vector<Mesh*> meshes;
  std::vector<Material*> materials;
  for (int i = 0; i < 50; ++i) meshes.push_back(static_cast<Mesh*>(cloneAsset(sharedMesh(Shape::Cube))));
  for (int i = 0; i < 20; ++i) materials.push_back(materialOf("varnel/surface/diffuse"));
  for (size_t i = 0; i < 2000; ++i) {
    SceneObject& prop = placed(int(i) + 20000);
    // Odd props are the ones in view. With i in place of i / 2 they would reach only 25 of the 50
    // meshes and 10 of the 20 materials.
    prop.add<MeshFilter>().setSharedMesh(meshes[i / 2 * 7 % 50]);
    prop.add<MeshRenderer>().setSharedMaterial(materials[i / 2 * 3 % 20]);
  }

  Material* sparks = materialOf("varnel/particle/particle_add_color");
  for (int i = 0; i < 50; ++i) {
    auto& system = placed(i + 30000).add<ParticleSystem>();
    // At 200 a second and a life of one second the limit of 100 is what holds, and it is reached
    // after half a second.
    system.main.maxParticles = 100, system.main.startLifetime = 1, system.main.startSpeed = 1;
    system.main.startSize.x = 0.2f, system.emission.rateOverTime = 200;
    system.renderer().setSharedMaterial(sparks);
  }
  return aBone;
}

// Processor time of the calling thread: waiting and the work of other threads don't count.
double processorSeconds() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// The main thread's milliseconds for a frame.
double measure(Bench& bench, const char* what, const Variant& variant) {
  const Ref<Transform> bone = makeScene(variant);
  // 80 frames are 1.33 seconds, enough to fill the particle systems before anything is measured.
  for (int i = 0; i < 80; ++i) runFrame();
  const Vec3 before = bone->position();
  constexpr int kTurns = 3;
  std::vector<double> times(45);
  double best = 1e9, uneven = 1e9;  // of the turns, as noise only ever adds
  // Comes after the warm-up and after the vector of times is made, so neither is counted.
  counts = {};
  for (int turn = 0; turn < kTurns; ++turn) {
    for (double& time : times) {
      const double start = processorSeconds();
      runFrame();
      time = (processorSeconds() - start) * 1000;
    }
    std::ranges::sort(times);
    const double mean = std::accumulate(times.begin(), times.end(), 0.0) / double(times.size());
    // The lower quartile, number 11 of 45 sorted times, is steadier than the single fastest frame.
    best = std::min(best, times[times.size() / 4]);
    // A few slow frames raise the mean but hardly the median, so this ratio shows stutter.
    uneven = std::min(uneven, mean / times[times.size() / 2]);
  }
  // Copied before the printing and the checks, which may allocate too.
  const Counts all = counts;
  const auto frames = double(times.size()) * kTurns;
  std::printf("%s: %.2f ms a frame\n", what, best);
  if (variant.figures == 200) {
    // Half of everything: 100 figures, 1,000 props and 25 particle systems.
    bench.check("the 1,125 things in view are drawn", all.things / frames > 1100);
    bench.check("bones move", bone->position() != before);
    bench.atMost("  the mean frame against the median", 1.15, uneven);
    bench.atMost("  draw calls", 250, all.draws / frames);
    bench.atMost("  program changes", 10, all.programs / frames);
    bench.atMost("  texture binds", 60, all.textures / frames);
    bench.atMost("  MB uploaded", 0.6, all.bytes / frames / 1e6);
    bench.atMost("  allocations", 20, all.allocations / frames);
  }
  // Empties the scene; otherwise the next variant would be measured with these objects as well.
  for (SceneObject* root : rootObjects()) destroyNow(root);
  return best;
}

}  // namespace

int main() {
  registerPlatformClasses();
  prepareLoop({.headless = true, .step = 1.0 / 60, .width = 160, .height = 90});
  Bench bench;
  const double crowd = measure(bench, "a crowd", {});
  measure(bench, "with key times and materials of their own", {.ownTimes = true, .ownMaterials = true});
  // Four times the figures among the same props, so a cost that grows evenly with the figures
  // stays below 4.
  bench.atMost("  against the crowd", 4, measure(bench, "800 figures", {.figures = 800}) / crowd);
  return bench.result();
}
