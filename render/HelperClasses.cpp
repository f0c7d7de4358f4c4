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
#include "render/post/PostEffectsBase.h"

namespace client {

HELPER_FOR_SCRIPTS(CameraFrustumCuller, SetCamera, Update, IsInFrustumAABB, IsInFrustumSphere)

HELPER_FOR_SCRIPTS(CameraFrustumHandler, Is2DCycleInFrustum, Is2DRectInFrustum, Is2DPointInFrustum)

DESCRIBE(IntersectionType) {
  // Scripts get the intersection as a plain number through ToInt.
  c.name("IntersectionType").fn("ToInt", +[](eIntersection type) { return int32_t(type); });
  FOR_SCRIPTS(ToType)
}

HELPER_FOR_SCRIPTS(PostEffectGroup, MAX_POSTEFFECTNUM, MAX_PASSNUM)

HELPER_FOR_SCRIPTS(PostEffectProxy, SetPostEffect)

// What scripts hold for an effect: it may be removed meanwhile.
struct NamedPostEffect {
  // World and type are the whole handle. No pointer is kept, so an old handle finds an effect
  // again that was removed and then added under the same pair.
  eWorldType world;
  ePostEffectType type;

  // Looks the effect up anew on each call, so the reference is meant for that one call. Once the
  // effect is removed, a script gets NullReference instead of a dead pointer.
  PostEffect& effect() const {
    PostEffect* const found = theInst<PostEffectSingleton>().GetPostEffect(world, type);
    if (!found) throw NullReference("the post effect was removed");
    return *found;
  }

  static void describe(ClassOf<NamedPostEffect>& c) {
    using Self = const NamedPostEffect;
    // The id comes from the handle itself and can still be read when the effect has gone; the
    // messages below go through effect() and throw then.
    c.name("PostEffect").msg("PostEffectId", +[](Self& self) { return self.type; });
    c.msg("PostEffectScript", +[](Self& self) { return self.effect().PostEffectScript(); });
    c.msg("RemoveEffectScript", +[](Self& self) { self.effect().RemoveEffectScript(); });
    c.msg("SetEnable", +[](Self& self, bool b) { self.effect().SetEnable(b); });
    c.msg("SetFloat", +[](Self& self, std::string_view name, float val) { self.effect().SetFloat(name, val); });
    c.msg(
        "SetTexture",
        +[](Self& self, std::string_view property, Texture* tex) { self.effect().SetTexture(property, tex); });
    c.msg(
        "SetCusTexture",
        +[](Self& self, const std::string& name, int32_t resId) { self.effect().SetCusTexture(name, resId); });
  }
};

DESCRIBE(PostEffectSingleton) {
  using M = PostEffectSingleton;
  using Type = ePostEffectType;
  c.name("PostEffectSingleton").open("Inst", &Inst);
  FOR_SCRIPTS(RemovePostEffect, SetAllowPostEffect, SetTextureByID, SetConst, RemoveGroup);
  // A second name for the same method.
  c.fn("DeletePostEffect", onInst<&M::RemovePostEffect>);
  c.fn("AddGroup", +[](eWorldType world) { theInst<M>().AddGroup(world); });
  c.fn(
      "AddPostEffect", +[](eWorldType world, Type type) {
        // The handle is made without looking whether an effect is there now; if there is none, the
        // first message that needs it throws.
        theInst<M>().AddPostEffect(world, type);
        return std::make_shared<NamedPostEffect>(world, type);
      });
  c.fn(
      "GetPostEffect", +[](eWorldType world, Type type) {
        // Unlike AddPostEffect this looks first, and gives null when there is no such effect at
        // the moment. A handle doesn't keep the effect alive afterwards.
        return theInst<M>().GetPostEffect(world, type) ? std::make_shared<NamedPostEffect>(world, type) : nullptr;
      });
  c.fn(
      "SetFloat", +[](eWorldType world, Type type, std::string_view name, float value) {
        theInst<M>().SetFloat(world, type, name, value);
      });
  // The third argument is dropped, but it has to stay in the signature: without it the property
  // and the texture of a script's call would stand one place too far back.
  c.fn(
      "SetTexture", +[](eWorldType world, Type type, int32_t, std::string_view property, Texture* texture) {
        theInst<M>().SetTexture(world, type, property, texture);
      });
  // No effect tells that it is active, or what its parameters are; and the others do nothing.
  c.fn("IsPostEffectActive", +[](eWorldType, Type) { return false; });
  c.fn("GetPostEffectParameter", +[] { return std::string(); });
  for (const char* idle :
       {"Active", "Deactive", "GetGroup", "LoadTexture", "GetPostEffectParameterStruct", "SetPostEffectParameterStruct",
        "UpdateAllCsv", "SetTextureByPrevTarget", "SwitchOnOrOffSystem"})
    c.fn(idle, +[] {});
}

void registerRenderHelpers() {
  registerClass<NamedPostEffect>();
  registerStandIns<CameraFrustumCuller, CameraFrustumHandler, IntersectionType, PostEffectGroup, PostEffectProxy,
                   PostEffectSingleton>();
}

}  // namespace client
