// PrimitiveFactory: the six simple shapes that templates and particles may use instead of a mesh resource. Everybody
// shares the same meshes; nobody changes or destroys them.
#pragma once

#include <string_view>

#include "core/Enum.h"
#include "core/Platform.h"
#include "platform/object/ref.h"

namespace platform {
class Mesh;
}

namespace client {

CLIENT_ENUM(eMeshType, eNormalMesh, ePrimitiveCube, ePrimitiveSphere, ePrimitiveCapsule, ePrimitiveCylinder,
            ePrimitivePlane, ePrimitiveQuad, eUndefine);

struct MeshType {
  // "Cube"; "" for what is no shape.
  static std::string_view TypeToName(int32_t val);
  // eNormalMesh for what is no shape.
  static eMeshType NameToType(std::string_view meshName);
  // From the numbers of primitive objects: sphere, capsule, cylinder, cube, plane, quad.
  static eMeshType CorvaTypeToType(int32_t val);
};

class PrimitiveFactory {
 public:
  // Makes the shapes, once at start.
  static void InitPrimitiveMesh();
  // None before that; none and an error for what is no shape.
  static Mesh* GetPrimitive(int32_t meshType);

  // New ones, which the caller owns.
  static Mesh* CreateCubeMesh();
  static Mesh* CreateSphere();
  static Mesh* CreateCapsuleMesh();
  static Mesh* CreateCylinderMesh();
  static Mesh* CreatePlaneMesh();
  static Mesh* CreateQuadMesh();

 private:
  static inline Ref<Mesh> s_mCube, s_mSphere, s_mCapsule, s_mCylinder, s_mPlane, s_mQuad;
};

}  // namespace client
