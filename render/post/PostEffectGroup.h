// PostEffectGroup: the post effects of one camera world, and which types it allows.
#pragma once

#include <map>
#include <set>
#include <vector>

#include "render/post/PostEffect.h"

namespace client {

// What editors note for one pass of an effect. No script reads it.
struct POSTEFFECTINFO {
  using Constants = OrderedMap<std::string, std::vector<float>>;

  int32_t uPassId = 0;
  std::vector<int32_t> vTexInfo;
  float uTargetW = 1, uTargetH = 1;
  Constants vertexConsts, fragmentConsts;

  // "0^tex^0^12&0^target^1^1&0^float4^_Tint^f^1^0^0^1&".
  std::string ToString() const;
};

class PostEffectGroup {
 public:
  static constexpr int32_t MAX_POSTEFFECTNUM = 100, MAX_PASSNUM = 20;

  // The object that carries the world's camera, for the effects that are added from now on.
  void SetCameraRoot(SceneObject* root) { m_root = root; }

  // One that is there stays as it is, but gets its script if it has none.
  PostEffect& AddPostEffect(ePostEffectType peId);
  void RemovePostEffect(ePostEffectType peId);
  PostEffect* GetPostEffect(ePostEffectType peId);
  std::vector<ePostEffectType> Types() const;
  // Also for an effect that is added later.
  void SetPostEffectAllow(ePostEffectType peId, bool b);

  void SetPostEffectConst(ePostEffectType peId, int32_t passId, const std::string& name, std::vector<float> data,
                          bool bFrag);
  // By the effect's place among those of the group, in the order of their types. None beyond the limits.
  POSTEFFECTINFO* GetPostEffectInfo(int32_t peIndex, int32_t passId);

 private:
  Ref<SceneObject> m_root;
  std::map<ePostEffectType, PostEffect> m_mapPostEffect;
  std::set<ePostEffectType> m_forbidden;
  std::map<std::pair<int32_t, int32_t>, POSTEFFECTINFO> m_vvPostEffectInfo;
};

}  // namespace client
