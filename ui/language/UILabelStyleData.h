// Label styles: how a language wants single labels placed and drawn, because its words are longer or its letters other.
// These are the records; UILabelStyleManager keeps those of the current language.
#pragma once

#include <string>
#include <vector>

#include "platform/base/ordered_map.h"
#include "platform/object/object.h"
#include "ui/base/UIEnum.h"

namespace platform {
class Transform;
}

namespace client {

class KerrowStream;
class TextWidget;
class UILabel;
class UILabelExt;

CLIENT_ENUM(eUILabelStylePropType, eLable, eLabelEx);

// Everything about one label but its text.
struct UILabelStylePropData {
  eUILabelStylePropType eType = eUILabelStylePropType::eLable;
  Vec3 mPos;
  Quat mRot{1, 0, 0, 0};
  bool mTrueFont = true;  // a dynamic font; bitmap fonts can't be given
  std::string mFontName;  // as views name it; empty: no font at all
  int32_t fontSize = 0;
  eAlignment alignment = eAlignment::eA_Automatic;
  eOverflow overflowMethod = eOverflow::eShrinkContent;
  bool overflowEllipsis = false;
  int32_t spacingX = 0, spacingY = 0;
  bool useFloatSpacing = false;
  float floatSpacingX = 0, floatSpacingY = 0;

  Color color = Color::white();
  bool grayState = false;
  ePivot pivot = ePivot::eCenter;
  int32_t width = 100, height = 100, depth = 0;
  float aspectRatio = 1;
  bool autoResizeBoxCollider = false;

  // Of a UILabel.
  eEffect effectStyle = eEffect::eNone;
  Color effectColor{0, 0, 0, 0.5f};
  Vec2 effectDistance{1, 1};
  bool applyGradient = false;
  Color gradientTop = Color::white(), gradientBottom{0.7f, 0.7f, 0.7f, 1};
  int32_t overflowWidth = 0;

  // Of a UILabelExt.
  bool EffectShadow = false, EffectOutline = false, EffectGradient = false;
  bool EffectCenter = false;  // streams don't hold it
  Color EffectShaodwColor, EffectOutlineColor;
  int32_t EffectShadowDensityX = 0, EffectShadowDensityY = 0, EffectOutlineDensityX = 0, EffectOutlineDensityY = 0;
  Vec2 EffectShadowDistance, EffectShadowSize, EffectOutlineSize;
  Color EffectGradientColorUp, EffectGradientColorCenter, EffectGradientColorDown;
  float EffectCenterPos = 0;

  // To the label of its kind on that object, and from whichever is there.
  void Apply(const Transform& label) const;
  void Collect(const Transform& label);
  // The names of the fields in which the other differs; all for none.
  std::vector<std::string> differences(const UILabelStylePropData* other) const;

  void ReadFromStreamData(KerrowStream& stream);
  void SaveToStreamData(KerrowStream& stream) const;
  static void describe(ClassOf<UILabelStylePropData>& c);

 private:
  // False: nothing more is to be applied.
  bool applyFont(TextWidget& label) const;
  void applyFormat(TextWidget& label) const;
  void applyWidget(TextWidget& label) const;
  void ApplyNor(UILabel& label) const;
  void ApplyExt(UILabelExt& label) const;
};

struct UILabelStyleMainData {
  static constexpr int32_t s_curVersion = 1;

  int32_t m_version = s_curVersion;
  int32_t m_hashID = 0;  // of the path
  UILabelStylePropData m_styleInfo;
  std::string m_objPath;  // streams don't hold it

  static void describe(ClassOf<UILabelStyleMainData>& c);
};

// All styles of a language.
struct UILabelStyleSysData {
  OrderedMap<int32_t, UILabelStyleMainData> m_allLabelDatas;  // by hash

  // Both throw when they meet damage. Of two records with one hash the later counts.
  static UILabelStyleSysData ReadFromStreamData(KerrowStream& stream);
  static UILabelStyleSysData ReadFromJson(std::string_view text);
  void SaveToStreamData(KerrowStream& stream) const;
  std::string ToJson() const;
};

}  // namespace client
