/*
 * Hands the effect components to the platform's registry in a single call. The names that object
 * trees use come from each class's describe, not from the C++ names listed here.
 */
#include "components/Classes.h"

#include "components/fx/CameraFacing.h"
#include "components/fx/ControlledEffects.h"
#include "components/fx/CurveRanges.h"
#include "components/fx/MaterialValues.h"
#include "components/fx/RenderOrder.h"
#include "components/fx/Spawners.h"
#include "components/fx/Spread.h"
#include "components/fx/SpriteAnis.h"
#include "components/fx/SpriteAreas.h"
#include "components/fx/SpriteLink.h"
#include "components/fx/SpriteMeshRender.h"
#include "platform/registry/registry.h"

namespace client {

void registerFxClasses() {
  registerClass<EffectControl>();
  // Stands ahead of DelayEffect, AniEffect, ParticleEffect and CurveRangeAni, which name it as
  // their base.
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
  // The CurveAni inside it is a plain value and no component, so it has no line of its own here.
  registerClass<CurveRangeAni>();
  // Its base is Component and not BaseEffect, so an EffectControl cannot list it.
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
  // Named under FX.Effect, while the three camera components before it are under FX.EffectMake.
  registerClass<RotCamera>();
  registerClass<Spread>();
  registerClass<RenderLayer>();
  registerClass<RenderLayerShare>();
  registerClass<EffectRendererComponent>();
}

}  // namespace client
