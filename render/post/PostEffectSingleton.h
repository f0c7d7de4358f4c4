// PostEffectSingleton: the filters over the pictures of the camera worlds. They run in the order in which they were
// added, each with the values of its row in the table "posteffect".
//
//   PostEffectSingleton& post = *PostEffectSingleton::Inst();
//   post.AddPostEffect(eWorldType::eTrueWorld, ePostEffectType::eBloom);
//   post.SetFloat(eWorldType::eTrueWorld, ePostEffectType::eBloom, "intensity", 2);
//   post.RemovePostEffect(eWorldType::eTrueWorld, ePostEffectType::eBloom);
//
// What is said of an effect that isn't there does nothing. Main thread only.
#pragma once

#include "core/config/Enumerations.h"
#include "core/frame/Singleton.h"
#include "render/post/PostEffectGroup.h"

namespace client {

class PostEffectSingleton : public SingletonOf<PostEffectSingleton> {
 public:
  PostEffectSingleton();
  ~PostEffectSingleton() override;

  // A world has one of each type. It may be without a script; see PostEffect.h.
  PostEffect& AddPostEffect(eWorldType ew, ePostEffectType id);
  void RemovePostEffect(eWorldType ew, ePostEffectType id);
  // The same for those who need it for a while, such as the elements of a combine. They share one: the first to give it
  // back ends it for all, unless it was also added. What they set for themselves doesn't stay.
  void BorrowPostEffect(eWorldType ew, ePostEffectType id);
  void GiveBackPostEffect(eWorldType ew, ePostEffectType id);
  PostEffect* GetPostEffect(eWorldType ew, ePostEffectType id);
  // A forbidden one leaves the picture alone, but for glow, depth distortion and the map mask.
  void SetAllowPostEffect(eWorldType ew, ePostEffectType id, bool bAllow);

  // The fields of its script, by name.
  void SetFloat(eWorldType ew, ePostEffectType id, std::string_view name, float val, ValueFor whom = ValueFor::Good);
  // A map's own values count until EndMapValues, also for an effect that is added later.
  void SetMapValue(eWorldType ew, ePostEffectType id, const std::string& name, float val);
  void EndMapValues();
  bool m_mapSets = false;  // what PostEffectProxy is told now are a map's own
  void SetTexture(eWorldType ew, ePostEffectType id, std::string_view property, Texture* tex,
                  ValueFor whom = ValueFor::Good);
  void SetTextureByID(eWorldType ew, ePostEffectType id, const std::string& name, int32_t resId);
  // Only noted, in the group.
  void SetConst(eWorldType ew, ePostEffectType id, int32_t passId, const std::string& name, std::vector<float> data,
                bool bFrag);

  // The world's group, made if need be, with the camera that the world has now.
  PostEffectGroup& AddGroup(eWorldType ew);
  // The world has another camera: the effects that it has pass to this one.
  void OnNewCamera(eWorldType ew);
  // Its scripts stay on the camera.
  void RemoveGroup(eWorldType ew) { m_mapGroup.erase(ew); }

  void InitSingleton() override;
  void UnInitSingleton() override;

 private:
  struct MapValue {
    eWorldType world;
    ePostEffectType effect;
    std::string name;
    float value;
    std::optional<float> before;  // what the effect had
  };
  void apply(MapValue& value);
  PostEffect& add(eWorldType ew, ePostEffectType id);
  void SetFloatProxy(int32_t ew, int32_t id, const std::string& name, float val);

  std::map<eWorldType, PostEffectGroup> m_mapGroup;
  std::vector<MapValue> m_mapValues;
};

}  // namespace client
