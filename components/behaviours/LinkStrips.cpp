/*
 * Builds a mesh whose vertices hold indices instead of places, and feeds a material of its own
 * with the ends, turns and random numbers of the beams. onEnabled prepares both; onUpdate then
 * sends the direction when an end has moved, and new random numbers when randomInterval has
 * passed. The derived classes choose those numbers in randomize. Turns depend on both the
 * direction and the random angles, so a change of either leads to Roll.
 */
#include "components/behaviours/LinkStrips.h"

#include <algorithm>
#include <cmath>

#include "platform/app/time.h"
#include "platform/base/geometry.h"
#include "platform/base/random.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

constexpr float kNear = 0.03f;           // ends that move by less stay where they are
constexpr double kMinUpdateTime = 0.02;  // seconds

// Compares each axis by itself: a move of (0.02, 0.02, 0.02) counts as near although it is about
// 0.035 long.
bool isNear(Vec3 a, Vec3 b) { return glm::all(glm::lessThanEqual(glm::abs(a - b), Vec3(kNear))); }

}  // namespace

void LinkStrips::describe(ClassOf<LinkStrips>& c) {
  using L = LinkStrips;
  c.name("LinkStrips").base<EffectMaterilBehaviour>();
  c.open("srcPos", &L::srcPos).open("destPos", &L::destPos).open("segementNum", &L::segementNum);
  c.open("uvSpeed", &L::uvSpeed).open("randomCenterPos", &L::randomCenterPos).open("randomWidth", &L::randomWidth);
  c.open("randomRotate", &L::randomRotate).open("randomInterval", &L::randomInterval);
}

// The cap keeps beam indices inside m_rolls and the arrays of S_MAX_LINK_NUM entries.
int32_t LinkStrips::linkNum() const { return std::min(int32_t(segementNum.size()), S_MAX_LINK_NUM); }

float LinkStrips::chosen(const std::vector<Vec2>& ranges, int32_t i) {
  const Vec2 range = at(ranges, i);
  // For a range of 2 to 6 a random 0.25 gives 3. A missing range is (0, 0) and gives 0.
  return range.x + (range.y - range.x) * randomFloat();
}

void LinkStrips::give(Material& m, const char* property, const std::vector<Vec4>& values) {
  m.values.setVectorArray(propertyId(property), values);
}

void LinkStrips::onEnabled() {
  if (!material) return;
  transform().setRotation(Quat(1, 0, 0, 0));
  // The copy keeps this effect's numbers out of the template's material. It outlives disabling and
  // goes in onDestroyed.
  if (!m_meshMateril) m_meshMateril = create<Material>(*material);
  if (!m_mesh) m_mesh = create<Mesh>();
  Show(m_meshMateril.get());
  if (randomInterval <= 0) randomInterval = 0.03f;
  // Changes the setting itself: 50 segments become 20 for a bolt and 30 for a link.
  for (int32_t& segments : segementNum) segments = std::clamp(segments, 0, mostSegments());
  InitMeshStream();
  // Must come before UpdateDirection, which returns early while the ends haven't moved; the
  // direction then stays zero instead of that of the last use.
  m_meshMateril->setVector("_Direction", Vec4(0.0f));
  UpdateDirection();
  GetRandomValue(gameTime());
}

// With the ends and their remembered values all zero, the next enabling finds no move until
// someone sets new ends.
void LinkStrips::onDisabled() { m_preSrcPos = m_preDestPos = srcPos = destPos = Vec3(0.0f); }

void LinkStrips::onDestroyed() {
  destroyNow(m_meshMateril);
  destroyNow(m_mesh);
}

void LinkStrips::onUpdate() {
  // The pace is kept in unscaled time, but the random numbers follow game time, so they stay while
  // that stands still.
  if (!m_meshMateril || unscaledTime() < m_preUpdateTime + kMinUpdateTime) return;
  m_preUpdateTime = unscaledTime();
  const double now = gameTime();
  UpdateDirection();
  if (now - m_preRandomHeightTime >= randomInterval) GetRandomValue(now);
}

// A vertex knows its beam, its place there and its side.
void LinkStrips::InitMeshStream() {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;
  for (int32_t j = 0; j < linkNum(); ++j) {
    const int32_t segments = segementNum[size_t(j)];
    for (int32_t k = 0; k <= segments; ++k) {
      const int32_t first = int32_t(positions.size());
      // Tells inner points (1) from the two ends of the beam (0).
      const bool isInner = k > 0 && k < segments;
      // Chosen once for each pair, so both sides of the strip get the same jump.
      const float aside = randomFloat(-1, 1), sign = randomFloat(-1, 1) > 0 ? -1 : 1;
      const Vec3 jump(isInner, aside, sign);
      for (const float side : {-0.5f, 0.5f}) {
        // Beam, step along it and side. One beam of 2 segments makes 3 pairs, so 6 vertices and 4
        // triangles.
        positions.push_back({j, k, side});
        // A beam of 0 segments has a single pair and no triangles; the test avoids dividing by 0.
        uvs.push_back({side + 0.5f, segments ? float(k) / float(segments) : 0});
        normals.push_back(jump);
      }
      if (k < segments)
        for (const int32_t corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(first + corner);
    }
  }
  // An equal number of vertices counts as the same mesh, so enabling again keeps it with its
  // earlier jumps.
  if (int32_t(positions.size()) == m_mesh->vertexCount()) return;
  m_mesh->clear();
  m_mesh->setPositions(std::move(positions));
  m_mesh->setUVs(0, std::move(uvs));
  if (needsNormals()) m_mesh->setNormals(std::move(normals));
  m_mesh->setTriangles(triangles);
}

void LinkStrips::UpdateDirection() {
  if (isNear(srcPos, m_preSrcPos) && isNear(destPos, m_preDestPos)) return;
  m_preSrcPos = srcPos;
  m_preDestPos = destPos;
  m_directVec = destPos - srcPos;
  transform().setPosition(srcPos);
  // The level direction square to the way: (3, 0, 4) gives (-0.8, 0, 0.6).
  const Vec3 side = normalized(Vec3(-m_directVec.z, 0, m_directVec.x));
  m_meshMateril->setVector("_Direction", Vec4(m_directVec, 1));
  m_meshMateril->setVector("_UpDir", {side.x, m_directVec.y, side.z, 0});
  // The angles are the same, but the axis they turn about has changed.
  Roll();
}

void LinkStrips::GetRandomValue(double now) {
  m_preRandomHeightTime = now;
  for (int32_t i = 0; i < linkNum(); ++i) m_rolls[size_t(i)] = chosen(randomRotate, i);
  Roll();
  randomize(*m_meshMateril);
}

// About the way between the ends.
void LinkStrips::Roll() {
  std::array<Mat4, S_MAX_LINK_NUM> turns;  // the others aren't turned
  for (int32_t i = 0; i < linkNum(); ++i) turns[size_t(i)] = rotation(quatFromAxis(m_rolls[size_t(i)], m_directVec));
  m_meshMateril->values.setMatrixArray(propertyId("_RotMatrix"), turns);
}

void LightingBoltBehaviour::describe(ClassOf<LightingBoltBehaviour>& c) {
  using L = LightingBoltBehaviour;
  c.name("Varnel.RenderSystem.SpeEffect.LightingBoltBehaviour").base<LinkStrips>();
  c.open("height", &L::height).open("randomY", &L::randomY).open("randomXZ", &L::randomXZ);
}

void LightingBoltBehaviour::randomize(Material& m) {
  // The lists are S_MAX_LINK_NUM long whatever the number of beams, so the arrays keep their
  // length; unused beams hold these defaults.
  std::vector<Vec4> info(S_MAX_LINK_NUM, {1, 0, 0, 0.5f}), y(S_MAX_LINK_NUM, Vec4(0.0f)), xz = y;
  for (int32_t i = 0; i < linkNum(); ++i) {
    const float up = std::abs(at(randomY, i)), aside = at(randomXZ, i);
    info[size_t(i)] = lineInfo(i, chosen(randomWidth, i), chosen(randomCenterPos, i));
    // After the height come the low end and the span of a range: a randomY of 0.4 or -0.4 gives
    // -0.4 and 0.8, which reaches up to 0.4.
    y[size_t(i)] = {at(height, i), -up, 2 * up, randomFloat(1, 10)};
    xz[size_t(i)].x = randomFloat(-aside, aside);
  }
  give(m, "_LineInfo", info);
  give(m, "_LineRandY", y);
  give(m, "_LineRandXZ", xz);
}

void LinkTargetBehaviour::describe(ClassOf<LinkTargetBehaviour>& c) {
  c.name("Varnel.RenderSystem.SpeEffect.LinkTargetBehaviour").base<LinkStrips>();
  c.open("randomHeight", &LinkTargetBehaviour::randomHeight);
}

void LinkTargetBehaviour::randomize(Material& m) {
  std::vector<Vec4> info(S_MAX_LINK_NUM, {1, 0, 0, 0.5f}), size(S_MAX_LINK_NUM, Vec4(0.0f));
  for (int32_t i = 0; i < linkNum(); ++i) {
    // The third number is the height here, where the bolt has its width; the width goes to
    // _LineSize.
    info[size_t(i)] = lineInfo(i, chosen(randomHeight, i), chosen(randomCenterPos, i));
    size[size_t(i)].x = chosen(randomWidth, i);
  }
  give(m, "_LineSize", size);
  give(m, "_LineInfo", info);
}

}  // namespace client
