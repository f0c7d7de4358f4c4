// ConcomitantEffectData: a companion: an effect, a sound, a material and a shake of the camera that go with an
// animation, like dust with a landing. One file tells all of them, and which animation of which model starts which.
#pragma once

#include <map>

#include "platform/base/math.h"
#include "resources/ResourceManager.h"

namespace client {

// By animation: the companion that it starts, or 0, and where that one's effect appears.
struct ConDataExt {
  std::vector<int32_t> Anim;
  std::vector<Vec3> Pos;
};

class ConcomitantEffectData {
 public:
  int32_t m_cedID = 0;
  std::string m_strName = "伴随事件";
  bool m_bDependObject = false;  // it ends with the figure

  // Each part begins after its delay and lasts that many seconds. Without a name it isn't stored.
  int32_t m_uEffectID = 0;
  std::string m_strEffectName;
  float m_fEffectDelayTime = 0, m_fEDestroyTime = 50;
  bool m_bFollower = false;  // the effect goes with the figure

  int32_t m_AudioID = 0;
  std::string m_strAudioName;
  float m_fAudioDelayTime = 0, m_fADestroyTime = 2;

  int32_t m_uMatID = 0;
  std::string m_strMaterialName;
  float m_fMaterialDelayDestroyTime = 5;

  int32_t m_uShake = 0;  // 1: it shakes
  float m_fShakeEndTime = 1;

  // These warn of a name without its resource.
  void setEffectName(std::string name);
  void setAudioName(std::string name);
  void setMaterialName(std::string name);

  void LoadData(KerrowStream& stream);
  void SaveData(KerrowStream& stream) const;

  // By model resource and by ConcomitantEffectManager::ConComitantCurState.
  static inline std::map<int32_t, std::map<int32_t, ConDataExt>> s_AllAnimConcomitant;
  static inline std::map<int32_t, std::shared_ptr<const ConcomitantEffectData>> s_AlldicConcomitant;
};

class ConcomitantResource final : public Resource {
 public:
  using Resource::Resource;

  // Replaces the models and companions of the same numbers. A damaged file throws and changes nothing.
  static void _LoadStream(KerrowStream& stream);
  static void Clear();

  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_bLoaded; }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override;

 private:
  bool m_bLoaded = false;
};

class ConcomitantResourceManager final : public ResourceManager {
 public:
  ConcomitantResourceManager() : ResourceManager(eResType::eConcomitant, "ccevent") { m_fCacheTime = kKeep; }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override {
    return std::make_shared<ConcomitantResource>(resInfo);
  }
};

}  // namespace client
