// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "components/ComponentConfig.h"
#include "components/ParticleSystemProxy.h"
#include "components/animation/AnimationDataParseUtil.h"
#include "components/fx/EffectCommon.h"
#include "components/fx/RenderOrder.h"
#include "components/picking/Collider2DQuick.h"
#include "components/picking/ColliderShapeParams.h"
#include "components/picking/Physics2DEx.h"
#include "components/picking/PhysicsWorld.h"
#include "components/picking/RayTests.h"
#include "components/picking/UPhysics.h"
#include "core/Classes.h"
#include "platform/gfx/anim/animation.h"
#include "platform/gfx/particles/particle_system.h"
#include "platform/gfx/render/renderer.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"

namespace client {

// The settings of clips, sprites and videos: numbers of the engine, which stay as they are.
struct SameNumber {
  // Both directions return their argument without a range check, so a number that the engine
  // doesn't know passes through as well.
  static int32_t IntToType(int32_t value) { return value; }
  static int32_t TypeToInt(int32_t value) { return value; }
};
// These are structs of their own rather than aliases of SameNumber, because each is described and
// registered as a separate type below.
struct AnimationBlendModeFunc : SameNumber {};
struct AnimationCullingTypeFunc : SameNumber {};
struct SpriteMeshTypeFun : SameNumber {};
struct VideoRenderModeFun : SameNumber {};
struct WeightedModeFun : SameNumber {};
struct WrapModeFunc : SameNumber {};
struct AnimMainType : SameNumber {
  // Hides the inherited function: 1 and 2 stay, anything else becomes 0, so 3 and -1 both give 0.
  // TypeToInt is still the inherited one and narrows nothing: 3 stays 3. As the functions are
  // static, a call through SameNumber would get the plain version.
  static int32_t IntToType(int32_t value) { return value == 1 || value == 2 ? value : 0; }
};

// The members are looked up from the named struct, so IntToType is the narrowing one here, while
// TypeToInt comes from the base.
HELPER_FOR_SCRIPTS(AnimMainType, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(AnimationBlendModeFunc, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(AnimationCullingTypeFunc, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(AnimationDataParseUtil, TransToAnimationClip, TransToAnimationCurve, TransToAnimation,
                   TransToAnimationState)

HELPER_FOR_SCRIPTS(AnimationDataUtil, EvaluateByTime, EvaluateByPrecent, BeziorEvalute)

HELPER_FOR_SCRIPTS(BoundProxy, IntersectRay)

HELPER_FOR_SCRIPTS(ColliderManager, s_quick2DCld, Add, Remove)

HELPER_FOR_SCRIPTS(ColliderShapeType, ToType)

HELPER_FOR_SCRIPTS(ComponentConfig, GetOrderByType, ComponentSort, GetThisChildren, m_dOutterCPChildTree,
                   m_dicName2Type, m_dicTypeOrder)

HELPER_FOR_SCRIPTS(EffectCommon, F_GetPath, GetFileList)

DESCRIBE(EffectMatRQMgr) {
  // Written out in full because scripts know the accessor as "Instance", while the C++ function is
  // Inst. The lists of names elsewhere offer members under the names that they have in C++.
  c.name("EffectMatRQMgr").open("Instance", &Inst);
  FOR_SCRIPTS(ReSetMatRQ);
}

// Scripts reach helpers by these names, so the spelling counts, odd as it may be: a renamed struct
// or member has to keep its old name for them.
HELPER_FOR_SCRIPTS(GoundRayCastProxy, Raycast)

HELPER_FOR_SCRIPTS(ParticleSystemProxy, SetROTConst)

HELPER_FOR_SCRIPTS(PhysicsEx, IgnoreRaycastLayer, DefaultRaycastLayers, AllLayers)

HELPER_FOR_SCRIPTS(PhysicsWorld, IsBlock2D, IsBlock3D, TryGetHeight, GetHeightMap, IsCurActiveSceneLoaded, SetFocus2D,
                   SetFocus3D, SetWorldFocusOffset)

HELPER_FOR_SCRIPTS(RayCastProxy, IntersectTriangleV3, IntersectTriangle, IntersectPlane)

HELPER_FOR_SCRIPTS(SpriteMeshTypeFun, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(UPhysics, s_maxRayCastHit)

HELPER_FOR_SCRIPTS(VideoRenderModeFun, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(WeightedModeFun, IntToType, TypeToInt)

HELPER_FOR_SCRIPTS(WrapModeFunc, IntToType, TypeToInt)

DESCRIBE(UPhysics2D) {
  using M = UPhysics2D;
  // Scripts see gravity as one property, but reading it goes through gravity() and assigning
  // through setGravity(). It is opened separately for that reason, while the members below need
  // only their names.
  c.name("UPhysics2D").open("gravity", &M::gravity, &M::setGravity);
  FOR_SCRIPTS(s_maxRayCastHit, Raycast, RaycastNonAlloc, OverlapCircleAll, s_rayCastHitBuffer);
}

void registerComponentHelpers() {
  // Holds the same types as the descriptions above. A new helper needs both, a description and an
  // entry here, and one that is removed has to leave both places.
  registerStandIns<AnimMainType, AnimationBlendModeFunc, AnimationCullingTypeFunc, AnimationDataParseUtil,
                   AnimationDataUtil, BoundProxy, ColliderManager, ColliderShapeType, ComponentConfig, EffectCommon,
                   EffectMatRQMgr, GoundRayCastProxy, ParticleSystemProxy, PhysicsEx, PhysicsWorld, RayCastProxy,
                   SpriteMeshTypeFun, UPhysics, UPhysics2D, VideoRenderModeFun, WeightedModeFun, WrapModeFunc>();
}

}  // namespace client
