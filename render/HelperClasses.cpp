// What scripts reach by name of the helpers and managers of this folder that have no description of their own.
#include "core/Classes.h"
#include "platform/gfx/render/camera.h"
#include "platform/gfx/texture/texture.h"
#include "platform/object/scene_object.h"
#include "render/CameraFrustumCuller.h"
#include "render/post/PostEffectCsv.h"
#include "render/post/PostEffectGroup.h"
#include "render/post/PostEffectProxy.h"
#include "render/post/PostEffectSingleton.h"
#include "render/post/PostEffectType.h"

namespace client {

HELPER_FOR_SCRIPTS(CameraFrustumCuller, SetCamera, IsInFrustumAABB, IsInFrustumSphere)

HELPER_FOR_SCRIPTS(CameraFrustumHandler, Is2DCycleInFrustum, Is2DRectInFrustum, Is2DPointInFrustum)

HELPER_FOR_SCRIPTS(IntersectionType, ToType)

HELPER_FOR_SCRIPTS(PostEffectGroup, MAX_POSTEFFECTNUM, MAX_PASSNUM)

HELPER_FOR_SCRIPTS(PostEffectProxy, SetPostEffect)

DESCRIBE(PostEffectSingleton) {
  using M = PostEffectSingleton;
  using Type = ePostEffectType;
  c.name("PostEffectSingleton").open("Inst", &Inst);
  FOR_SCRIPTS(RemovePostEffect, SetAllowPostEffect, SetTextureByID, SetConst, RemoveGroup);
  c.fn("AddPostEffect", +[](eWorldType world, Type type) { theInst<M>().AddPostEffect(world, type); });
  c.fn(
      "SetFloat", +[](eWorldType world, Type type, std::string_view name, float value) {
        theInst<M>().SetFloat(world, type, name, value);
      });
  c.fn(
      "SetTexture", +[](eWorldType world, Type type, int32_t, std::string_view property, Texture* texture) {
        theInst<M>().SetTexture(world, type, property, texture);
      });
}

void registerRenderHelpers() {
  registerStandIns<CameraFrustumCuller, CameraFrustumHandler, IntersectionType, PostEffectGroup, PostEffectProxy,
                   PostEffectSingleton>();
}

}  // namespace client
