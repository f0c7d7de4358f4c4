// The clips by which floating numbers rise, swell and fade, and the table "floatstring", which gives each effect's
// name its clip.
#pragma once

#include "components/animation/AnimationClipData.h"
#include "objects/tables/ObjectTable.h"
#include "resources/Resource.h"
#include "resources/ResourceManager.h"

namespace client {

// The file: a version, a count, and so many clips.
struct FloatStringClipData {
  uint32_t m_version = 1;
  std::vector<AnimationClipData> m_ListData;

  // Damaged data throws.
  void Read(KerrowStream& lf);
  void Save(KerrowStream& lf) const;
};

class FloatStringResource final : public Resource {
 public:
  using Resource::Resource;

  // The last of that name, or none. It outlasts the resource.
  std::shared_ptr<const AnimationClipData> FindClip(std::string_view name) const;

  void DestroyGameObject(const Value& obj) override;  // it has no instances
  bool IsLoadBytes() const override { return true; }
  bool IsLoaded() const override { return m_aAnimationClipData != nullptr; }

 protected:
  bool _LoadByCustom() override;
  void _DestoryRes() override { m_aAnimationClipData = nullptr; }

 private:
  std::shared_ptr<const FloatStringClipData> m_aAnimationClipData;
};

class FloatStringResourceManager final : public ResourceManager {
 public:
  FloatStringResourceManager() : ResourceManager(eResType::eFloatString, "floatstring") { m_fCacheTime = kKeep; }

 protected:
  ResourcePtr CreateResource(const ResInfoPtr& resInfo) override {
    return std::make_shared<FloatStringResource>(resInfo);
  }
};

struct FLOATSTRING_STRUCT {
  std::string strEffectName, strResName;
};

class FloatStringCsv final : public ObjectTable<FloatStringCsv, eAllCSV::eFloatString> {
 public:
  static constexpr int32_t idx_strEffectName = 0, idx_strResName = 1;
  OrderedMap<std::string, FLOATSTRING_STRUCT> m_MapCsv;  // by the effect's name

  // The last row that names this clip, or nullptr.
  const FLOATSTRING_STRUCT* GetInfoByResName(const std::string& resName) const { return m_mapResNameCSV.find(resName); }

  void ClearCsv() override;
  void _Load() override;
  void _Save(bool bClearOldData) override;

 private:
  OrderedMap<std::string, FLOATSTRING_STRUCT> m_mapResNameCSV;
};

}  // namespace client
