// Components that templates carry though they do nothing.
#include "components/Classes.h"
#include "components/picking/Collider2DEx.h"
#include "core/Describing.h"
#include "platform/registry/registry.h"

namespace client {

namespace {

struct ChangeMainWindowTitle final : KerrowBehaviour {
  static void describe(ClassOf<ChangeMainWindowTitle>& c) { c.name("ChangeMainWindowTitle").base<KerrowBehaviour>(); }
};
struct RigidbodyEx final : KerrowBehaviour {
  static void describe(ClassOf<RigidbodyEx>& c) {
    // The registered name is the long one with its dotted prefix, not that of the struct. The
    // struct can be renamed freely, the string can't without losing whoever asks for it.
    c.name("Varnel.CommonSystem.Proxy.UPhysics.RigidbodyEx").base<KerrowBehaviour>();
  }
};
struct Rigidbody2DEx final : KerrowBehaviour {
  static void describe(ClassOf<Rigidbody2DEx>& c) {
    c.name("Varnel.CommonSystem.Proxy.UPhysics.Rigidbody2DEx").base<KerrowBehaviour>();
  }
};
struct CompositeCollider2DEx final : Collider2DEx {
  static void describe(ClassOf<CompositeCollider2DEx>& c) {
    // The base named here has to agree with the C++ base: this one is described as a Collider2DEx,
    // the others directly as behaviours.
    c.name("Varnel.CommonSystem.Proxy.UPhysics.CompositeCollider2DEx").base<Collider2DEx>();
    // Only names and value types are given here, as the struct has no fields or methods behind
    // them.
    openIdle<float>(c, {"edgeRadius", "vertexDistance"});
    openMute<int32_t>(c, {"GetPath", "GetPathPointCount", "pathCount", "pointCount"});
    openMute<Value>(c, {"GenerateGeometry"});
  }
};

}  // namespace

// The structs are local to this file, so this function is the only way to them from outside. A
// further idle class needs its line here.
void registerIdleClasses() {
  registerClass<ChangeMainWindowTitle>();
  registerClass<RigidbodyEx>();
  registerClass<Rigidbody2DEx>();
  registerClass<CompositeCollider2DEx>();
}

}  // namespace client
