/*
 * Builds a quad or a cube out of square sides and makes scene objects that show them. Meshes and
 * the plain material are created at first use and then shared, so a change to one of them shows on
 * every object that still uses it.
 */
#include "platform/gfx/render/primitives.h"

#include "platform/gfx/mesh/mesh_filter.h"
#include "platform/gfx/render/renderer.h"
#include "platform/registry/registry.h"

namespace platform {

namespace {

// A square side of a shape: its normal and the direction of v; u goes to the right of somebody who looks at it.
void addSide(Vec3 normal, Vec3 up, float out, std::vector<Vec3>& positions, std::vector<Vec3>& normals,
             std::vector<Vec2>& uvs, std::vector<int32_t>& triangles) {
  // For the normal (0, 0, -1) and up (0, 1, 0) this is (1, 0, 0).
  const Vec3 right = glm::cross(up, -normal);
  const int32_t first = int32_t(positions.size());
  for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
    positions.push_back(normal * out + right * (corner.x - 0.5f) + up * (corner.y - 0.5f));
    normals.push_back(normal);
    uvs.push_back(corner);
  }
  // Clockwise for somebody who looks at the side, which is the front face in DrawList. The sides
  // share no corners, so each keeps its own normal: a cube has 24 vertices and 12 triangles.
  for (int32_t index : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + index);
}

Mesh* makeShape(Shape shape) {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<int32_t> triangles;
  const auto side = [&](Vec3 normal, Vec3 up, float out) {
    addSide(normal, up, out, positions, normals, uvs, triangles);
  };
  if (shape == Shape::Quad) {
    side({0, 0, -1}, {0, 1, 0}, 0);
  } else {
    for (Vec3 normal : {Vec3(0, 0, -1), Vec3(0, 0, 1), Vec3(-1, 0, 0), Vec3(1, 0, 0)}) side(normal, {0, 1, 0}, 0.5f);
    // Top and bottom need another up, as (0, 1, 0) is parallel to their normals and the cross
    // product would be zero.
    side({0, 1, 0}, {0, 0, 1}, 0.5f);
    side({0, -1, 0}, {0, 0, -1}, 0.5f);
  }
  Mesh* mesh = create<Mesh>();
  mesh->setName(shape == Shape::Quad ? "Quad" : "Cube");
  mesh->setPositions(std::move(positions));
  mesh->setNormals(std::move(normals));
  mesh->setUVs(0, std::move(uvs));
  mesh->setTriangles(triangles);
  return mesh;
}

}  // namespace

Mesh& sharedMesh(Shape shape) {
  static Ref<Mesh> meshes[2];
  // Indexed by the enum's value, so a new shape needs a larger array.
  Ref<Mesh>& mesh = meshes[int(shape)];
  if (!mesh) mesh = makeShape(shape);
  return *mesh;
}

SceneObject* makePrimitive(Shape shape, const std::string& name) {
  static Ref<Material> plain;
  if (!plain) plain = create<Material>(Shader::find("varnel/3d/normal/opaque/texture"));
  SceneObject* object = SceneObject::make(name);
  object->add<MeshFilter>().setSharedMesh(&sharedMesh(shape));
  object->add<MeshRenderer>().setSharedMaterial(plain.get());
  return object;
}

}  // namespace platform
