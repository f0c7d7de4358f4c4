/*
 * Computes the vertices, normals, texture coordinates and triangles of six shapes in code. The
 * flat shapes and the cylinder put their vertices straight into a Builder, while the sphere and
 * the capsule go through RoundBuilder, which ends in a Builder too. Builder::make then turns the
 * lists into a Mesh. InitPrimitiveMesh keeps one mesh of each shape in static references, and
 * GetPrimitive hands those out by eMeshType. MeshType translates between the numbers and names of
 * the shapes.
 */
#include "graphics/PrimitiveFactory.h"

#include <array>
#include <cmath>
#include <map>
#include <tuple>

#include "core/LDebug.h"
#include "core/math/MathEx.h"
#include "platform/gfx/mesh/mesh.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

// Indexed by eMeshType, so the order must follow the enum.
constexpr std::string_view kNames[] = {"", "Cube", "Sphere", "Capsule", "Cylinder", "Plane", "Quad"};

// The vertices and triangles of a shape while it is made.
struct Builder {
  // These two and uvs run in parallel: an index in triangles means the same place in all three.
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;

  int32_t vertex(Vec3 position, Vec3 normal, Vec2 uv) {
    positions.push_back(position);
    normals.push_back(normal);
    uvs.push_back(uv);
    return int32_t(positions.size()) - 1;
  }
  // Turned so that its front is where the normals point.
  void triangle(int32_t a, int32_t b, int32_t c) {
    // The cross product gives the side from which a, b, c is the front. If it points against the
    // normal of a, swapping b and c turns the triangle round, so callers needn't care about
    // winding, but the normals must be set before.
    const Vec3 front =
        glm::cross(positions[size_t(b)] - positions[size_t(a)], positions[size_t(c)] - positions[size_t(a)]);
    if (glm::dot(front, normals[size_t(a)]) < 0) std::swap(b, c);
    triangles.insert(triangles.end(), {a, b, c});
  }
  // The corners must follow each other around the edge, since a and c become the diagonal.
  void quad(int32_t a, int32_t b, int32_t c, int32_t d) {
    triangle(a, b, c);
    triangle(a, c, d);
  }
  // Moves the lists into the mesh, so a Builder is good for one mesh only.
  Mesh* make(eMeshType type) {
    Mesh* mesh = create<Mesh>();
    mesh->setName(std::string(MeshType::TypeToName(type)));
    mesh->setPositions(std::move(positions));
    mesh->setTriangles(triangles);
    mesh->setUVs(0, std::move(uvs));
    mesh->setNormals(std::move(normals));
    return mesh;
  }
};

// Spheres and capsules are cubes whose sides, divided into 8 x 8 quads, are pushed out. The texture lies around them
// like a map of the earth: vertices on its seam are there twice, and the poles once for each triangle.
class RoundBuilder {
 public:
  explicit RoundBuilder(bool capsule) : capsule_(capsule) {}

  Mesh* make() {
    constexpr Vec3 X(1, 0, 0), Y(0, 1, 0), Z(0, 0, 1);
    for (const Side& side :
         {Side{Y, X, Z}, Side{-Y, X, Z}, Side{X, Z, Y}, Side{-X, Z, Y}, Side{Z, X, Y}, Side{-Z, X, Y}}) {
      side_ = side;
      // Columns and rows start again on each side, so vertices of the last side must not be found
      // under the same numbers.
      corners_.clear();
      for (int row = 0; row < (split() ? 9 : 8); ++row)
        for (int column = 0; column < 8; ++column) {
          const Point a = point(column, row), b = point(column + 1, row), c = point(column + 1, row + 1),
                      d = point(column, row + 1);
          triangle({a, b, c});
          triangle({a, c, d});
        }
    }
    return shape_.make(capsule_ ? eMeshType::ePrimitiveCapsule : eMeshType::ePrimitiveSphere);
  }

 private:
  struct Side {
    Vec3 out, along, up;
  };
  struct Point {
    int column, row;
    Vec3 position, normal;
    Vec2 uv;
    bool pole, seam;
  };

  // The capsule's upright sides have their middle row twice, with the tube between the two.
  bool split() const { return capsule_ && side_.out.y == 0; }

  Point point(int column, int row) const {
    // Steps of equal angle, from -45 to 45 degrees, instead of equal length keep the quads of
    // similar size once pushed out: step 6 gives tan(22.5°), about 0.41, not 0.5. Step 4 gives
    // exactly 0, on which the comparisons with 0 for pole and seam rely.
    const auto slope = [](int step) { return std::tan(float(step - 4) * 11.25f * kDegreesToRadians); };
    const bool upper = side_.out.y > 0 || (split() && row > 4);
    // On a split side the upper half takes the slope of the row before: rows 4 and 5 both get
    // slope 0, but centres at -0.5 and 0.5, and the quads between them form the tube.
    const Vec3 normal =
        glm::normalize(side_.out + side_.along * slope(column) + side_.up * slope(split() && upper ? row - 1 : row));
    const Vec3 centre(0, !capsule_ ? 0 : upper ? 0.5f : -0.5f, 0);
    const Vec3 position = centre + normal * 0.5f;
    // From -0.5 to 0.5 of a full turn. The capsule moves the negative half up by 1, which puts its
    // seam at positive x; the sphere adds 0.5 and has it at negative x. Upwards, the capsule's
    // texture follows the height from -1 to 1, the sphere's the latitude.
    const float turn = std::atan2(normal.z, normal.x) / MathConsts::TwoPI;
    const Vec2 uv = capsule_ ? Vec2(turn < 0 ? turn + 1 : turn, (position.y + 1) / 2)
                             : Vec2(0.5f + turn, 0.5f + std::asin(normal.y) * 2 / MathConsts::TwoPI);
    return {column,
            row,
            position,
            normal,
            uv,
            normal.x == 0 && normal.z == 0,
            normal.z == 0 && (capsule_ ? normal.x > 0 : normal.x < 0)};
  }

  // Takes copies of the points, because u at the seam and at the poles depends on the triangle
  // that uses them.
  void triangle(std::array<Point, 3> points) {
    const Vec3 centre = (points[0].position + points[1].position + points[2].position) / 3.f;
    // Tells by the triangle's middle on which side of the seam it lies, and so whether its seam
    // vertices take u = 1 or 0. Otherwise one triangle would squeeze nearly the whole texture into
    // itself.
    const bool lastHalf = capsule_ ? centre.z < 0 : centre.z > 0;
    float around = 0;
    bool atPole = false;
    for (Point& p : points) {
      if (p.seam) p.uv.x = lastHalf ? 1 : 0;
      // A triangle at a pole has two other corners, so the halves add up to their mean, after any
      // seam correction. On the capsule, corners with u = 0 and 0.125 give the pole 0.0625.
      if (!p.pole) around += p.uv.x / 2;
      atPole |= p.pole;
    }
    int32_t index[3];
    for (int i = 0; i < 3; ++i) {
      Point& p = points[size_t(i)];
      if (p.pole) p.uv.x = around;
      // The sphere's 515 vertices include one more on the seam beside each pole.
      const bool extra = !capsule_ && atPole && p.seam && lastHalf;
      // Since u is part of the key, triangles of a side share a vertex only where their textures
      // agree. For the sphere that makes 6 x 81 = 486 vertices, 10 more at the poles with six
      // triangles each, 17 on the seam and the 2 extra ones: 515.
      const auto [corner, isNew] = corners_.try_emplace({p.column, p.row, p.uv.x, extra});
      if (isNew) corner->second = shape_.vertex(p.position, p.normal, p.uv);
      index[i] = corner->second;
    }
    shape_.triangle(index[0], index[1], index[2]);
  }

  const bool capsule_;
  Side side_{};
  std::map<std::tuple<int, int, float, bool>, int32_t> corners_;  // vertices of this side
  Builder shape_;
};

}  // namespace

std::string_view MeshType::TypeToName(int32_t val) {
  return val > eMeshType::eNormalMesh && val < eMeshType::eUndefine ? kNames[val] : "";
}

eMeshType MeshType::NameToType(std::string_view meshName) {
  // Starts at the cube, so that the entry of eNormalMesh is never compared. Case matters.
  for (int32_t i = eMeshType::ePrimitiveCube; i <= eMeshType::ePrimitiveQuad; ++i)
    if (kNames[i] == meshName) return eMeshType(i);
  return eMeshType::eNormalMesh;
}

eMeshType MeshType::CorvaTypeToType(int32_t val) {
  using enum eMeshType;
  // The position in this list is the foreign number: 0 is the sphere, 3 the cube.
  constexpr eMeshType types[] = {ePrimitiveSphere, ePrimitiveCapsule, ePrimitiveCylinder,
                                 ePrimitiveCube,   ePrimitivePlane,   ePrimitiveQuad};
  return val >= 0 && val < 6 ? types[val] : eNormalMesh;
}

void PrimitiveFactory::InitPrimitiveMesh() {
  s_mCube = CreateCubeMesh();
  s_mSphere = CreateSphere();
  s_mCapsule = CreateCapsuleMesh();
  s_mCylinder = CreateCylinderMesh();
  s_mPlane = CreatePlaneMesh();
  s_mQuad = CreateQuadMesh();
}

Mesh* PrimitiveFactory::GetPrimitive(int32_t meshType) {
  switch (meshType) {
    case eMeshType::ePrimitiveCube:
      return s_mCube.get();
    case eMeshType::ePrimitiveSphere:
      return s_mSphere.get();
    case eMeshType::ePrimitiveCapsule:
      return s_mCapsule.get();
    case eMeshType::ePrimitiveCylinder:
      return s_mCylinder.get();
    case eMeshType::ePrimitivePlane:
      return s_mPlane.get();
    case eMeshType::ePrimitiveQuad:
      return s_mQuad.get();
  }
  // Reached by eNormalMesh, eUndefine and any other number without a case.
  LDebug::Error("Normal Mesh should not use Primitive Factory");
  return nullptr;
}

Mesh* PrimitiveFactory::CreateCubeMesh() {
  // Each face with the directions in which its texture's u and v grow, and where the corners (0, 0), (0, 1), (1, 1) and
  // (1, 0) of the texture stand in the list of vertices.
  constexpr struct {
    Vec3 normal, u, v;
    int32_t corners[4];
  } faces[] = {
      {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}, {0, 2, 3, 1}},      {{0, 1, 0}, {-1, 0, 0}, {0, 0, -1}, {8, 4, 5, 9}},
      {{0, 0, -1}, {-1, 0, 0}, {0, -1, 0}, {10, 6, 7, 11}},  {{0, -1, 0}, {-1, 0, 0}, {0, 0, 1}, {12, 13, 14, 15}},
      {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}, {16, 17, 18, 19}}, {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {20, 21, 22, 23}},
  };
  constexpr Vec2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  Builder cube;
  // Laid out blank first, because the faces fill them out of order. A corner of the cube is there
  // three times, once for each normal: 6 x 4 = 24.
  for (int32_t i = 0; i < 24; ++i) cube.vertex({}, {}, {});
  for (const auto& face : faces) {
    for (size_t i = 0; i < 4; ++i) {
      const size_t at = size_t(face.corners[i]);
      // Maps u and v from 0..1 to -1..1 and halves the sum. The first face at (0, 0) gives (0.5,
      // -0.5, 0.5) for vertex 0.
      cube.positions[at] = (face.normal + face.u * (2 * uvs[i].x - 1) + face.v * (2 * uvs[i].y - 1)) * 0.5f;
      cube.normals[at] = face.normal;
      cube.uvs[at] = uvs[i];
    }
    cube.quad(face.corners[0], face.corners[1], face.corners[2], face.corners[3]);
  }
  return cube.make(eMeshType::ePrimitiveCube);
}

Mesh* PrimitiveFactory::CreateSphere() { return RoundBuilder(false).make(); }
Mesh* PrimitiveFactory::CreateCapsuleMesh() { return RoundBuilder(true).make(); }

Mesh* PrimitiveFactory::CreateCylinderMesh() {
  constexpr int32_t kSegments = 20;
  const auto direction = [&](int32_t k) {
    // The remainder makes direction 20 exactly direction 0, so the side closes without a gap.
    const float angle = float(k % kSegments) / kSegments * MathConsts::TwoPI;
    return Vec3(std::cos(angle), 0, std::sin(angle));
  };
  const Vec3 up(0, 1, 0);
  Builder cylinder;

  // The side, with the texture around it twice. An edge, from bottom to top, serves the segments on both sides unless
  // the texture begins anew; the second half has its second edge twice as well.
  const auto edge = [&](int32_t k, float u) {
    const Vec3 out = direction(k);
    cylinder.vertex(out * 0.5f - up, out, {u, 0});
    return cylinder.vertex(out * 0.5f + up, out, {u, 1});
  };
  int32_t last = 0;
  for (int32_t k = 0; k < kSegments; ++k) {
    const float u = float(k % 10) / 10;
    // New edges begin at 0 and 10, where u falls back from 1 to 0, and at 11 for the doubled one.
    if (k % 10 == 0 || k == 11) last = edge(k, u);
    const int32_t next = edge(k + 1, u + 0.1f);
    // An edge returns its top vertex, and the bottom one stands just before it.
    cylinder.quad(last - 1, last, next, next - 1);
    last = next;
  }

  for (const float side : {-1.f, 1.f}) {
    const int32_t centre = cylinder.vertex(up * side, up * side, {0.5f, 0.5f});
    for (int32_t k = 0; k < kSegments; ++k) {
      const Vec3 rim = direction(k) * 0.5f;
      // The sign of the cap mirrors u: the rim at x = 0.5 has u = 0 on top and 1 below.
      cylinder.vertex(rim + up * side, up * side, {0.5f - side * rim.x, 0.5f - rim.z});
    }
    // A fan around the centre; for k = 19 the remainder leads back to the first rim vertex. The
    // same order serves both caps, as triangle() turns it to fit.
    for (int32_t k = 0; k < kSegments; ++k) cylinder.triangle(centre, centre + 1 + k, centre + 1 + (k + 1) % kSegments);
  }
  return cylinder.make(eMeshType::ePrimitiveCylinder);
}

Mesh* PrimitiveFactory::CreatePlaneMesh() {
  Builder plane;
  for (int32_t row = 0; row <= 10; ++row)
    for (int32_t column = 0; column <= 10; ++column)
      plane.vertex({5 - column, 0, 5 - row}, {0, 1, 0}, {float(column) / 10, float(row) / 10});
  for (int32_t row = 0; row < 10; ++row)
    for (int32_t column = 0; column < 10; ++column) {
      // A row has 11 vertices for its 10 quads, so the vertex in the next row is 11 further on:
      // the first quad is 0, 11, 12, 1.
      const int32_t at = 11 * row + column;
      plane.quad(at, at + 11, at + 12, at + 1);
    }
  return plane.make(eMeshType::ePrimitivePlane);
}

Mesh* PrimitiveFactory::CreateQuadMesh() {
  Builder quad;
  for (Vec2 uv : {Vec2(0, 0), Vec2(1, 1), Vec2(1, 0), Vec2(0, 1)})
    quad.vertex({uv.x - 0.5f, uv.y - 0.5f, 0}, {0, 0, -1}, uv);
  // The two triangles share the diagonal from vertex 0 to vertex 1.
  quad.triangle(0, 1, 2);
  quad.triangle(1, 0, 3);
  return quad.make(eMeshType::ePrimitiveQuad);
}

}  // namespace client
