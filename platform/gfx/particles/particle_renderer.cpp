/*
 * Turns the live particles of the ParticleSystem on the same object into one mesh of world-space
 * vertices, handed over as a single draw item. submit() puts the particles in drawing order, works
 * out each one's axes for the camera, and writes a copy of the shape per particle into drawn_.
 * That mesh, the order and the camera's last place outlive the call, but the vertices are for one
 * camera only. bounds() needs no camera and works from the extent the system gathered in its last
 * advance.
 */
#include "platform/gfx/particles/particle_renderer.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>

#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/render/primitives.h"
#include "platform/object/scene_object.h"
#include "platform/object/transform.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

constexpr int kMostVertices = 1 << 18;  // of one system's picture; particles beyond are left out

float largest(Vec3 v) { return std::max({v.x, v.y, v.z}); }

// Right, up and forward of what looks along `forward`.
Mat3 lookAxes(Vec3 forward, Vec3 up, const Mat3& otherwise) {
  // A forward that is zero or parallel to up gives no right side. The test below counts on
  // normalized() returning exactly zero then.
  const Vec3 right = normalized(glm::cross(up, forward));
  return right == Vec3(0.0f) ? otherwise : Mat3(right, glm::cross(forward, right), forward);
}

Color32 product(Color32 a, Color32 b) {
  const auto part = [](int x, int y) { return uint8_t((x * y + 127) / 255); };
  return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
}

Mat3 turned(const Mat3& axes, Vec3 radians) {
  if (radians == Vec3(0.0f)) return axes;
  if (radians.x != 0 || radians.y != 0) return axes * glm::mat3_cast(quatFromEuler(radians * kRadiansToDegrees));
  const float c = std::cos(radians.z), s = std::sin(radians.z);
  return {axes[0] * c + axes[1] * s, axes[1] * c - axes[0] * s, axes[2]};
}

}  // namespace

struct ParticleRenderer::Eye {
  Eye(const Camera& camera, const ParticleSystem& seen)
      : axes(camera.cameraToWorld()),
        place(camera.cameraToWorld()[3]),
        perspective(!camera.orthographic),
        object(seen.axes()) {
    axes[2] = -axes[2];  // cameras look backwards along their z
    const Mat4 projection = camera.projection();
    // The picture is 2 high after the division by w, so half the factor gives a share. With a
    // factor of 1, something of size 1 at w = 2 takes 1 * 0.5 / 2, a quarter of the height.
    height = projection[1][1] / 2;
    // The row of the matrix that yields w, so share() needs one dot product. Behind a perspective
    // camera w is not positive, and the floor in share() keeps the division from turning the sign.
    depth = glm::transpose(projection * camera.worldToCamera())[3];
  }
  // How much of the picture's height something of this size takes.
  float share(Vec3 at, float size) const { return size * height / std::max(glm::dot(depth, Vec4(at, 1)), 1e-6f); }

  Mat3 axes;  // right, up, forward
  Vec3 place;
  bool perspective;
  Mat3 object;  // the axes of what it sees
  float height;
  Vec4 depth;
};

const Mesh* ParticleRenderer::shape() const {
  return renderMode == ParticleRenderMode::Mesh ? mesh.get() : &sharedMesh(Shape::Quad);
}

Bounds ParticleRenderer::bounds() const {
  const ParticleSystem* system = object().get<ParticleSystem>();
  const Mesh* each = shape();
  if (!system || system->particles().empty() || !each) return {transform().position(), Vec3(0.0f)};
  const ParticleSystem::Extent& extent = system->extent();
  const float scale = largest(glm::abs(system->particleScale()));
  // Measured to the farthest corner, so it holds however the particle is turned. A shape reaching
  // 0.5 in x and y around its middle, at size 2, scale 1 and no pivot, reaches 2 * 0.707 = 1.41.
  float reach = extent.size * scale *
                (glm::length(pivot) + glm::length(glm::abs(each->bounds().center) + each->bounds().extents));
  if (renderMode == ParticleRenderMode::Stretched)
    reach = reach * std::max(1.0f, lengthScale) + extent.speed * scale * std::fabs(velocityScale);
  Bounds box = transformed(system->toWorld(), boundsBetween(extent.low, extent.high));
  box.extents += reach;
  return box;
}

// The particle's axes in the world, as long as it is wide, high and deep.
Mat3 ParticleRenderer::axesOf(const Particle& p, const Eye& eye, Vec3 place, Vec3 velocity, Vec3 scale,
                              ParticleAlignment facing) const {
  Mat3 axes = eye.axes;
  switch (renderMode) {
    case ParticleRenderMode::Stretched: {
      const float speed = glm::length(velocity);
      if (speed > 0) {
        const Vec3 way = velocity / speed, side = normalized(glm::cross(way, eye.axes[2]));
        axes = {side, way, eye.axes[2]};
      }
      const Vec3 size = p.size * scale;
      // The width keeps to the size alone. A height of 0.5, lengthScale 2, a speed of 4 in the
      // world and velocityScale 0.1 give 0.5 * 2 + 4 * 0.1 = 1.4.
      const float length = size.y * lengthScale + speed * velocityScale + eyeSpeed_ * cameraVelocityScale;
      return {axes[0] * size.x, axes[1] * length, axes[2] * size.z};
    }
    case ParticleRenderMode::Horizontal:
      axes = {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}};
      break;
    case ParticleRenderMode::Vertical: {
      const Vec3 up(0, 1, 0), right = normalized(glm::cross(up, eye.axes[2]));
      if (right != Vec3(0.0f)) axes = {right, up, glm::cross(right, up)};
      break;
    }
    default:
      switch (facing) {
        case ParticleAlignment::World:
          axes = Mat3(1.0f);
          break;
        case ParticleAlignment::Local:
          axes = eye.object;
          break;
        case ParticleAlignment::Facing:
          if (eye.perspective) axes = lookAxes(normalized(place - eye.place), eye.axes[1], axes);
          break;
        case ParticleAlignment::Velocity:  // also straight up or down
          // The inner call, with z as up, stands in when the flight is along y. A particle at rest
          // fails both and keeps the camera's axes.
          axes = lookAxes(normalized(velocity), {0, 1, 0}, lookAxes(normalized(velocity), {0, 0, 1}, axes));
          break;
        default:
          break;
      }
  }
  // Those of a stretched effect are all stretched the same way, however they are turned.
  axes = turned({axes[0] * scale.x, axes[1] * scale.y, axes[2] * scale.z}, p.rotation);
  return {axes[0] * p.size.x, axes[1] * p.size.y, axes[2] * p.size.z};
}

void ParticleRenderer::sort(const std::vector<Particle>& particles, const Mat4& toWorld, const Eye& eye) {
  order_.resize(particles.size());
  for (uint32_t i = 0; i < order_.size(); ++i) order_[i] = {0.0f, i};
  if (sortMode == ParticleSort::OldestInFront) std::reverse(order_.begin(), order_.end());
  if (sortMode != ParticleSort::Distance) return;
  // With the vector on the left this multiplies by the transpose, which brings the view direction
  // into the simulation space once instead of moving every particle.
  const Vec3 away = eye.axes[2] * Mat3(toWorld);
  // Negated so that the farthest is drawn first: depths 3 and 8 become -3 and -8, and -8 sorts
  // ahead. Equal depths fall back to the index.
  for (auto& [distance, i] : order_) distance = -glm::dot(particles[i].position, away);
  std::sort(order_.begin(), order_.end());
}

void ParticleRenderer::measureSpeed(const Camera& camera, Vec3 place) {
  if (eyeFrame_ == frameCount() && eye_ == camera.instanceId()) return;
  // Only the very next frame of the same camera counts. After a gap or a change of camera the way
  // between the two places is no speed, and 0 is taken.
  const bool follows = eyeFrame_ == frameCount() - 1 && eye_ == camera.instanceId() && deltaTime() > 0;
  eyeSpeed_ = follows ? glm::length(place - eyePlace_) / deltaTime() : 0;
  eye_ = camera.instanceId();
  eyeFrame_ = frameCount();
  eyePlace_ = place;
}

bool ParticleRenderer::submit(Camera& camera, DrawItem& item) {
  const ParticleSystem* system = object().get<ParticleSystem>();
  const Mesh* each = shape();
  if (!system || system->particles().empty() || renderMode == ParticleRenderMode::None || !each) return false;
  const int corners = each->vertexCount();
  if (!corners) return false;

  const Eye eye(camera, *system);
  if (renderMode == ParticleRenderMode::Stretched && cameraVelocityScale != 0) measureSpeed(camera, eye.place);
  const std::vector<Particle>& particles = system->particles();
  const Mat4 toWorld = system->toWorld();
  Vec3 scale = glm::abs(system->particleScale());
  Mat3 stretch(1.0f);
  if (const float most = largest(scale); renderMode == ParticleRenderMode::Horizontal && most > 0) {
    // They turn on the ground, and are stretched there as their object is.
    const Mat3 turn = glm::mat3_cast(transform().rotation());
    // The largest scale goes into the particle's size, the rest into this matrix. An unturned
    // object scaled by 2, 1, 1 gives factors 1, 0.5, 0.5 and a scale of 2, so a particle of size 1
    // is 2 long in x and 1 in z.
    stretch = Mat3(turn[0] * scale.x, turn[1] * scale.y, turn[2] * scale.z) * glm::transpose(turn) / most;
    stretch[0].y = stretch[2].y = 0;
    scale = Vec3(most);
  }
  sort(particles, toWorld, eye);
  // Those that are turned the way they fly count from the system's own axes.
  const bool fly = system->shape.enabled && system->shape.alignToDirection;
  const ParticleAlignment facing = fly ? ParticleAlignment::Local : alignment;
  const int most = kMostVertices / corners, count = std::min(int(particles.size()), most);

  // Places are in the world. What is mirrored is drawn through a mirror, so that its front stays in front.
  const bool faces = renderMode == ParticleRenderMode::Billboard || renderMode == ParticleRenderMode::Mesh;
  if (faces && facing == ParticleAlignment::Local && glm::determinant(eye.object) < 0) item.matrix[0].x = -1;
  // The same sign goes on each written x, so the two cancel: 3 is stored as -3 and comes back as 3
  // through the matrix.
  const float side = item.matrix[0].x;

  if (!drawn_) {
    drawn_ = create<Mesh>();
    drawn_->markDynamic();
  }
  Mesh& drawn = *drawn_;
  // The driver makes new buffers for each other size, so the mesh grows and shrinks by 128 vertices or one particle.
  const int step = std::max(1, 128 / corners);
  int room = drawn.vertexCount() / corners;
  // With 4 corners the step is 32: 40 particles get room for 64, if maxParticles allows it. Room
  // for 128 shrinks only once 64 or fewer are left, so a count that wavers around a border doesn't
  // resize the mesh each time.
  if (room < count || room >= count + 2 * step) {
    const int fullest = std::clamp(system->main.maxParticles, count, most);
    room = std::min((count + step - 1) / step * step, fullest);
  }
  drawn.reshape(room * corners, customStream ? 2 : 1);
  Vec3* positions = drawn.rewritePositions().data();
  Color32* colors = drawn.rewriteColors().data();
  Vec4* uvs = drawn.rewriteUVs(0).data();
  Vec4* customs = customStream ? drawn.rewriteUVs(1).data() : nullptr;

  const std::vector<Vec3>& shapePositions = each->positions();
  const std::vector<Color32>& shapeColors = each->colors32();
  const std::vector<Vec4>& shapeUVs = each->uvs4(0);
  for (int n = 0; n < count; ++n) {
    const Particle& p = particles[order_[size_t(n)].second];
    const Vec3 place = toWorld * Vec4(p.position, 1);
    Vec3 grown = scale;
    if (renderMode != ParticleRenderMode::Mesh) {
      const float share = eye.share(place, std::max(p.size.x * scale.x, p.size.y * scale.y));
      // A share of 0.8 with a maximum of 0.5 shrinks the particle to 0.5 / 0.8 = 0.625 of its
      // size. The inner max keeps the bounds in order, as std::clamp demands, when the minimum is
      // the larger one.
      if (share > 0) grown *= std::clamp(share, minParticleSize, std::max(minParticleSize, maxParticleSize)) / share;
    }
    const Mat3 axes = stretch * axesOf(p, eye, place, Mat3(toWorld) * p.velocity, grown, facing);
    const Rect frame = system->textureSheet.frame(p.age / p.lifetime, p.seed);
    for (int i = 0; i < corners; ++i) {
      const size_t corner = size_t(i);
      *positions = place + axes * (shapePositions[corner] + pivot);
      positions++->x *= side;
      const Vec4 uv = shapeUVs.empty() ? Vec4(0.0f) : shapeUVs[corner];
      *uvs++ = {frame.x + uv.x * frame.width, frame.y + uv.y * frame.height, 0, 0};
      *colors++ = shapeColors.empty() ? p.color : product(p.color, shapeColors[corner]);
      if (customs) *customs++ = p.custom;
    }
  }
  // The triangles cover the whole room, so the spare corners all go to one point, where their
  // triangles have no area.
  std::fill_n(positions, (room - count) * corners, Vec3());  // nothing is seen of these
  setTriangles(*each, room);

  item.mesh = &drawn;
  item.material = sharedMaterial();
  return true;
}

// The shape's triangles for every particle.
void ParticleRenderer::setTriangles(const Mesh& each, int count) {
  const std::vector<int32_t>& triangles = each.triangles();
  const std::pair shape(each.instanceId(), each.revision());
  // The revision tells when the same mesh has changed. While shape and room stay, the old
  // triangles still fit.
  if (shape_ == shape && drawn_->triangles().size() == triangles.size() * size_t(count)) return;
  shape_ = shape;
  // Shared by all renderers to keep its memory between calls, so two calls must not run at once.
  static std::vector<int32_t> all;
  all.resize(triangles.size() * size_t(count));
  int32_t* out = all.data();
  // Each copy's indices start after the vertices of those before it: with 4 corners, index 2 of
  // the third copy is 10.
  for (int n = 0, first = 0; n < count; ++n, first += each.vertexCount())
    for (int32_t index : triangles) *out++ = first + index;
  drawn_->setTriangles(all);
}

void ParticleRenderer::onDestroyed() {
  if (drawn_) destroyNow(drawn_);
}

void ParticleRenderer::describe(ClassOf<ParticleRenderer>& c) {
  using R = ParticleRenderer;
  c.name("ParticleRenderer").base<Renderer>();
  c.open("renderMode", &R::renderMode).open("alignment", &R::alignment).open("mesh", &R::mesh);
  c.open("minParticleSize", &R::minParticleSize).open("maxParticleSize", &R::maxParticleSize).open("pivot", &R::pivot);
  c.open("lengthScale", &R::lengthScale).open("velocityScale", &R::velocityScale);
  c.open("cameraVelocityScale", &R::cameraVelocityScale);
  c.open("sortMode", &R::sortMode).open("sortingFudge", &R::fudge).open("normalDirection", &R::normalDirection);
  c.open("customStream", &R::customStream);
}

}  // namespace platform
