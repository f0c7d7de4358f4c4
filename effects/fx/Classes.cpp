/*
 * Registers the classes of the fx directory with the class registry, one call for each type. The
 * function keeps no state of its own; it just hands the types on to the registry.
 */
#include "effects/Classes.h"

#include "effects/fx/CameraFacing.h"
#include "effects/fx/ControlledEffects.h"
#include "effects/fx/CurveRanges.h"
#include "effects/fx/MaterialValues.h"
#include "effects/fx/RenderOrder.h"
#include "effects/fx/Spawners.h"
#include "effects/fx/Spread.h"
#include "effects/fx/SpriteAnis.h"
#include "effects/fx/SpriteAreas.h"
#include "effects/fx/SpriteLink.h"
#include "effects/fx/SpriteMeshRender.h"
#include "platform/registry/registry.h"

namespace client {

// A new fx class needs its own line here, and its header among the includes above, since the type
// itself is the template argument. Leaving the line out gives no compile error: the class would
// simply not be registered by this function. The same holds for a renamed or removed class, except
// that there the compiler points to the stale line.
void registerFxClasses() {
  registerClass<EffectControl>();
  registerClass<BaseEffect>();
  registerClass<DelayEffect>();
  registerClass<AniEffect>();
  registerClass<ParticleEffect>();
  registerClass<SpriteMesh_o>();
  registerClass<SpriteMesh_s>();
  registerClass<SpriteArea_n>();
  registerClass<SpriteArea_o>();
  registerClass<SpriteArea_s>();
  registerClass<SpriteSkinArea_o>();
  registerClass<SpriteAni_n>();
  registerClass<SpriteAni_o>();
  registerClass<SpriteAni_s>();
  registerClass<SpriteSkinAni_o>();
  registerClass<SpriteLink_o>();
  registerClass<SpriteMeshRender_o>();
  registerClass<CurveRangeAni>();
  registerClass<MeshEffect>();
  registerClass<CurveFadeAni>();
  registerClass<MaterialColor>();
  registerClass<MaterialUv>();
  registerClass<ColorMaskAdd_o>();
  registerClass<ColorMaskFlow_o>();
  registerClass<CutEffect>();
  registerClass<MonsterWarnEffect>();
  registerClass<RandTransform>();
  registerClass<RepeatEffect>();
  registerClass<RepeatMark>();
  registerClass<OnTimeDestroy>();
  registerClass<EffectDelayDataHandler>();
  registerClass<CameraRotation>();
  registerClass<FaceCamera>();
  registerClass<PlatCamera>();
  registerClass<RotCamera>();
  registerClass<Spread>();
  registerClass<RenderLayer>();
  registerClass<RenderLayerShare>();
  registerClass<EffectRendererComponent>();
}

}  // namespace client
