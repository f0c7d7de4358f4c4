// ParticleRenderer: draws the particles of the system beside it, all with one material, in one draw call.
#pragma once

#include "platform/gfx/mesh/mesh.h"
#include "platform/gfx/particles/modules.h"
#include "platform/gfx/render/renderer.h"

namespace platform {

class ParticleSystem;
struct Particle;

class ParticleRenderer final : public Renderer {
 public:
  ParticleRenderMode renderMode = ParticleRenderMode::Billboard;
  ParticleAlignment alignment = ParticleAlignment::View;  // of billboards and meshes
  Ref<Mesh> mesh;
  float minParticleSize = 0, maxParticleSize = 0.5f;  // shares of the picture's height, except for meshes
  Vec3 pivot;                                         // in sizes of the particle
  // Stretched ones are as long as their size times the first, and longer by these shares of their own speed and of the
  // camera's.
  float lengthScale = 2, velocityScale = 0, cameraVelocityScale = 0;
  ParticleSort sortMode = ParticleSort::None;
  float normalDirection = 1;  // stored without effect: no particle shader reads normals
  bool customStream = false;  // shaders get Particle::custom as uv1

  Bounds bounds() const override;
  bool submit(Camera& camera, DrawItem& item) override;

  void onDestroyed() override;
  static void describe(ClassOf<ParticleRenderer>& c);

 private:
  struct Eye;
  const Mesh* shape() const;  // what each particle looks like
  Mat3 axesOf(const Particle& p, const Eye& eye, Vec3 place, Vec3 velocity, Vec3 scale, ParticleAlignment facing) const;
  void sort(const std::vector<Particle>& particles, const Mat4& toWorld, const Eye& eye);
  void setTriangles(const Mesh& each, int count);
  void measureSpeed(const Camera& camera, Vec3 place);

  Ref<Mesh> drawn_;
  std::pair<int32_t, uint32_t> shape_;             // whose triangles it has
  std::vector<std::pair<float, uint32_t>> order_;  // of drawing
  // The camera's speed, from where it was a frame ago.
  int32_t eye_ = 0;
  int64_t eyeFrame_ = -1;
  Vec3 eyePlace_;
  float eyeSpeed_ = 0;
};

}  // namespace platform
