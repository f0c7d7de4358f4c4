// SpriteResource: one animation of a sprite figure: a bundle with the controller that shows it from each side. Its row
// tells which animation it is, and where the figure's anchor lies.
#pragma once

#include <string_view>
#include <vector>

#include "platform/base/math.h"
#include "resources/Resource.h"

namespace platform {
class AnimatorOverride;
}

namespace client {

// Points of the drawn directions, in units of the world. Their texts hold pixels, and end each point with "|". A point
// with too few numbers is (0, 0), and a number that is none is 0.
struct SPRITEEXDATA {
  float x = 0, y = 0, time = 0;
  static void StringToDataList(std::string_view str, std::vector<SPRITEEXDATA>& vData);  // "10_20_0.1|"
};
struct SPRITEFOOTINFO {
  float x = 0, y = 0;
  static void StringToDataList(std::string_view str, std::vector<SPRITEFOOTINFO>& vData);  // "10_20|"
  static std::string DataListToString(const std::vector<SPRITEFOOTINFO>& vData);
};

class SpriteResource final : public Resource {
 public:
  explicit SpriteResource(ResInfoPtr resinfo);

  int32_t GetAnimationIndex() const { return GetResInfo()->m_ResExr >> 24; }
  const std::vector<SPRITEEXDATA>& GetExInfo() const { return m_vData; }

  bool IsLoadAssetBundle() const override { return true; }
  bool IsLoaded() const override { return m_rac != nullptr; }

 protected:
  bool _LoadByCustom() override { return IsLoaded(); }
  void SetGameObject(Object* obj) override;
  void _DestoryRes() override;
  // All share the controller.
  Value InstantiateGameObject(int32_t layer) override;
  void ComBinGameobject1(const Value&, int32_t) override {}
  void UnComBinGameobject1(const Value&) override {}

 private:
  Ref<AnimatorOverride> m_rac;
  std::vector<Ref<Object>> m_assets;  // with its clips, sprites and pictures
  std::vector<SPRITEEXDATA> m_vData;
};

}  // namespace client
